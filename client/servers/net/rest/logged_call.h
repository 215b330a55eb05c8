#pragma once

#include <string>

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/tasks/cancellation.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Backend {

/// What the call brings. When it fails the log says so, and whoever waits hears why; a call whose player has gone has
/// nothing to say:
///   const engine::Task<Chests> call = Logged(Backend::Get<Chests>(path), "Error receiving chests");
///   const Chests chests = co_await call;
template <class T>
engine::Task<T> Logged(engine::Task<T> call, std::string failure) {
    try {
        co_return co_await call;
    } catch (const engine::OperationCanceledException&) {
        throw;
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::HTTP)("{0}: {1}", failure, error.what());
        throw;
    }
}

}  // namespace KestrowLib::Backend
