#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <type_traits>
#include <vector>

#include "engine/app/application.h"

namespace engine {

/// The threads beside the main one, for work that would hold up a frame.
class BackgroundThreads {
public:
    BackgroundThreads();
    /// What has begun is finished, what hasn't is dropped.
    ~BackgroundThreads();

    void Run(std::function<void()> work);
    /// Begins nothing more. False when something is still under way after that time: it may take for ever.
    bool End(std::chrono::milliseconds patience);
    /// For programs in which the same must happen in the same frame each time.
    void WaitUntilIdle();

private:
    void Work();

    std::mutex lock_;
    std::condition_variable hasWork_, isIdle_;
    int working_ = 0;
    std::deque<std::function<void()>> waiting_;
    bool isEnding_ = false;
    std::vector<std::jthread> threads_;
};

/// Runs a function on another thread; the caller goes on in the task step of a later frame. The function must touch
/// nothing that belongs to the main thread, and bring what it needs by value:
///   auto decode = [path] { return Image::Load(path); };
///   const auto image = co_await InBackground(decode);
template <class Work>
Task<std::invoke_result_t<Work>> InBackground(Work work) {
    struct Result {
        std::mutex lock;
        std::optional<std::invoke_result_t<Work>> value;
        std::exception_ptr error;
        bool isThere = false;
    };
    const auto result = std::make_shared<Result>();
    const std::function<void()> run = [result, work] {
        std::optional<std::invoke_result_t<Work>> value;
        std::exception_ptr error;
        try {
            value = work();
        } catch (...) {
            error = std::current_exception();
        }
        const std::lock_guard guard(result->lock);
        result->value = std::move(value);
        result->error = error;
        result->isThere = true;
    };
    Application::Current().Get<BackgroundThreads>().Run(run);
    const std::function<bool()> isThere = [result] {
        const std::lock_guard guard(result->lock);
        return result->isThere;
    };
    co_await Until(isThere);
    if (result->error) std::rethrow_exception(result->error);
    co_return std::move(*result->value);
}

}  // namespace engine
