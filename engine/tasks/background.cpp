/*
 * Runs queued work on a few threads. Run appends to waiting_ and wakes a thread; each thread stays
 * in Work, taking the oldest entry, while working_ counts those under way. Both are guarded by
 * lock_, and isIdle_ tells waiters when nothing is left.
 */
#include "engine/tasks/background.h"

#include <SDL_thread.h>

#include <algorithm>

namespace engine {

BackgroundThreads::BackgroundThreads() {
    // One core stays with the game.
    const unsigned cores = std::thread::hardware_concurrency();
    // Eight cores give three threads; one core, or an unknown number (0), gives one.
    for (unsigned i = 0; i < std::clamp(cores, 2u, 4u) - 1; ++i) threads_.emplace_back([this] { Work(); });
}

BackgroundThreads::~BackgroundThreads() { End({}); }

// Drops what hasn't begun, but doesn't interrupt what has; false if that outlasts the patience.
bool BackgroundThreads::End(std::chrono::milliseconds patience) {
    std::unique_lock guard(lock_);
    isEnding_ = true;
    waiting_.clear();
    hasWork_.notify_all();
    return isIdle_.wait_for(guard, patience, [this] { return working_ == 0; });
}

void BackgroundThreads::Run(std::function<void()> work) {
    {
        const std::lock_guard guard(lock_);
        waiting_.push_back(std::move(work));
    }
    hasWork_.notify_one();
}

void BackgroundThreads::WaitUntilIdle() {
    std::unique_lock guard(lock_);
    isIdle_.wait(guard, [this] { return waiting_.empty() && working_ == 0; });
}

void BackgroundThreads::Work() {
    std::unique_lock guard(lock_);
    while (true) {
        hasWork_.wait(guard, [this] { return isEnding_ || !waiting_.empty(); });
        if (isEnding_) break;
        const auto work = std::move(waiting_.front());
        waiting_.pop_front();
        ++working_;
        // Unlocked, so that the work may itself call Run.
        guard.unlock();
        work();
        guard.lock();
        if (--working_ == 0 && waiting_.empty()) isIdle_.notify_all();
    }
    SDL_TLSCleanup();  // its texts of errors, which pictures and sounds leave
}

}  // namespace engine
