/*
 * Holds suspended coroutines until their frame, game time, condition or token lets them go on. The
 * wait functions build a request, and co_await hands it with the coroutine to the current
 * scheduler. Step() then goes through the entries of its phase in order of arrival, resuming the
 * due ones and putting the others back in place.
 */
#include "engine/tasks/scheduler.h"

#include <algorithm>

#include "engine/app/application.h"

namespace engine {
namespace {

/// Most waits of a resting game are, frame after frame.
bool IsEarly(const TaskScheduler::Request& request, const FrameClock& clock) {
    // Needs no call of the condition, so Step() can pass over such a wait without moving its
    // entry.
    return (clock.Frame() < request.firstFrame || clock.PreciseTime() < request.due) && !request.token.IsCancelled();
}

Task<> CallLater(float seconds, std::function<void()> function) {
    co_await Delay(seconds);
    function();
}

}  // namespace

TaskScheduler& TaskScheduler::Current() { return Application::Current().Tasks(); }

void TaskScheduler::Wait(Request request, std::shared_ptr<CoroutineFrame> waiter) {
    entries_.push_back({std::move(request), std::move(waiter)});
}

void TaskScheduler::Call(float seconds, std::function<void()> function) { CallLater(seconds, std::move(function)); }

bool TaskScheduler::IsDue(const Entry& entry) const {
    const Request& request = entry.request;
    // Both count as due because Resume() has to run: it destroys a stopped coroutine and lets a
    // cancelled wait throw.
    if (entry.waiter->IsStopped() || request.token.IsCancelled()) return true;
    return clock_.Frame() >= request.firstFrame && clock_.PreciseTime() >= request.due &&
           (!request.condition || request.condition());
}

void TaskScheduler::Step(FramePhase phase) {
    // A wait is judged when its turn comes: an earlier one may have changed what it waits for. What is added meanwhile
    // stands behind and gets its turn in the next step.
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count && i < entries_.size(); ++i) {
        if (!entries_[i].waiter || entries_[i].request.phase != phase) continue;
        if (IsEarly(entries_[i].request, clock_) && !entries_[i].waiter->IsStopped()) continue;
        // The move leaves a null waiter in the slot, which the erase below takes as the sign of a
        // finished wait.
        Entry entry = std::move(entries_[i]);  // a condition may add waits
        if (IsDue(entry))
            entry.waiter->Resume();
        else if (i < entries_.size())
            entries_[i] = std::move(entry);
    }
    std::erase_if(entries_, [](const Entry& entry) { return !entry.waiter; });
}

void TaskScheduler::Clear() {
    // Stopping one may begin another wait; those end too.
    while (!entries_.empty()) {
        const auto entries = std::exchange(entries_, {});
        for (const Entry& entry : entries)
            if (entry.waiter) entry.waiter->Stop();
    }
}

FrameWait::FrameWait(TaskScheduler::Request request) : request_(std::move(request)) {}
FrameWait::~FrameWait() = default;

bool FrameWait::Suspend(std::shared_ptr<CoroutineFrame> waiter) {
    // A condition that holds already lets the coroutine go on without waiting; Delay(0) has none
    // and waits for a task step.
    if (!waiter->IsStopped() && IsOver()) return false;
    // Suspend() may destroy the coroutine and this object with it, so the request goes to a local
    // first. The move empties its token, hence the copy for await_resume().
    token_ = request_.token;
    auto request = std::move(request_);
    if (waiter->Suspend()) TaskScheduler::Current().Wait(std::move(request), waiter);  // else this wait is gone
    return true;
}

FrameWait NextFrame(CancellationToken token) {
    // Begun in frame 7, it is due from frame 8 on, so this frame's task step can't end it.
    return FrameWait({.firstFrame = TaskScheduler::Current().Clock().Frame() + 1, .token = std::move(token)});
}

FrameWait Delay(float seconds, CancellationToken token) {
    const double due = TaskScheduler::Current().Clock().PreciseTime() + std::max(0.f, seconds);
    return FrameWait({.due = due, .token = std::move(token)});
}

FrameWait Until(std::function<bool()> condition, CancellationToken token) {
    return FrameWait({.condition = std::move(condition), .token = std::move(token)});
}

FrameWait UntilOrAfter(double seconds, std::function<bool()> condition) {
    const FrameClock& clock = TaskScheduler::Current().Clock();
    const double end = clock.RealTime() + seconds;
    return Until([condition = std::move(condition), &clock, end] { return condition() || clock.RealTime() >= end; });
}

FrameWait AfterLatePass(CancellationToken token) {
    return FrameWait({.phase = FramePhase::AfterLate, .token = std::move(token)});
}

FrameWait EndOfFrame(CancellationToken token) {
    return FrameWait({.phase = FramePhase::EndOfFrame, .token = std::move(token)});
}

}  // namespace engine
