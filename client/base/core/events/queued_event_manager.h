#pragma once

#include <deque>

#include "client/base/core/events/event_manager.h"

namespace KestrowLib::Events {

/// Can also keep events for later: whoever owns it calls Update once a frame.
class QueuedEventManager : public EventManager {
public:
    using EventManager::TriggerEvent;
    /// An event that may wait for its listener is kept when nobody listens; then the answer is true as well.
    bool TriggerEvent(std::shared_ptr<const IManagedEvent> event);

    /// False, and nothing is kept, when nobody listens now and the event doesn't wait for a listener.
    bool QueueEvent(std::shared_ptr<const IManagedEvent> event);
    /// This very object still waits.
    bool IsEventQueued(const IManagedEvent& event) const;

    /// Hands out all that waits, and what is queued meanwhile.
    void Update();
    /// Ends an Update once the frame's delta, counted once for each event, exceeds this many seconds; the rest waits
    /// for the next one. 0: no limit.
    void SetQueueProcessTime(float seconds) { queueProcessTime_ = seconds; }

    /// Writes to the log what waits and who listens, if the manager's category is on.
    void DumpEventInfo() const;

private:
    std::deque<std::shared_ptr<const IManagedEvent>> queue_;
    std::deque<std::shared_ptr<const IManagedEvent>> unheard_;  ///< offered again by the next Update
    float queueProcessTime_ = 0;
};

}  // namespace KestrowLib::Events
