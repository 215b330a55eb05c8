#pragma once

#include <functional>
#include <string>

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/tasks/cancellation.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Backend {

/// What the call brings. When it fails, the function logs it, and whoever waits hears why; a call that ended with its
/// player or with the program has nothing to say.
template <class T>
engine::Task<T> Logged(engine::Task<T> call, std::function<void(const std::exception&)> log) {
    try {
        co_return co_await call;
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception& error) {
        log(error);
        throw;
    }
}

/// The same with a line for the log:
///   const engine::Task<Chests> call = Logged(Backend::Get<Chests>(path), "Error receiving chests");
///   const Chests chests = co_await call;
template <class T>
engine::Task<T> Logged(engine::Task<T> call, std::string failure) {
    const auto log = [failure](const std::exception& error) {
        KWLog::E(CommonLogCategories::HTTP)("{0}: {1}", failure, error.what());
    };
    return Logged(std::move(call), std::function<void(const std::exception&)>(log));
}

}  // namespace KestrowLib::Backend
