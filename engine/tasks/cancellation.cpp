/*
 * Marks the state that a source shares with its tokens as cancelled and runs the callbacks
 * registered there; what is registered later runs at once.
 */
#include "engine/tasks/cancellation.h"

#include <algorithm>

#include "engine/tasks/scheduler.h"

namespace engine {

std::uint64_t CancellationToken::Register(std::function<void()> onCancel) const {
    if (!state_) return 0;
    if (state_->cancelled) {
        onCancel();
        return 0;
    }
    state_->callbacks.emplace_back(++state_->lastId, std::move(onCancel));
    return state_->lastId;
}

void CancellationToken::Unregister(std::uint64_t registration) const {
    if (state_) std::erase_if(state_->callbacks, [&](const auto& entry) { return entry.first == registration; });
}

CancellationSource::CancellationSource() : state_(std::make_shared<CancellationToken::State>()) {}

CancellationSource& CancellationSource::operator=(CancellationSource&& other) noexcept {
    if (this == &other) return *this;
    Cancel();
    state_ = std::exchange(other.state_, nullptr);
    return *this;
}

void CancellationSource::Cancel() {
    if (!state_ || state_->cancelled) return;
    state_->cancelled = true;
    // The flag is set and the list is taken out first, so a callback may register or unregister
    // without disturbing this loop.
    const auto callbacks = std::exchange(state_->callbacks, {});
    for (const auto& [id, callback] : callbacks) callback();
}

void CancellationSource::CancelAfter(float seconds) {
    // A pending delay holds the state weakly and doesn't keep it alive; the state cancelled is the
    // one held now, even if the source moves on.
    TaskScheduler::Current().Call(seconds, [weak = std::weak_ptr(state_)] {
        const auto state = weak.lock();
        if (!state) return;
        CancellationSource source;
        source.state_ = state;
        source.Cancel();
    });
}

}  // namespace engine
