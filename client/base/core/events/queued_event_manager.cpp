#include "client/base/core/events/queued_event_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/app/application.h"

namespace KestrowLib::Events {

bool QueuedEventManager::TriggerEvent(std::shared_ptr<const IManagedEvent> event) {
    if (TriggerEvent(*event)) return true;
    if (event->EventInfo().RejectIfNoListener) return false;
    unheard_.push_back(std::move(event));
    return true;
}

bool QueuedEventManager::QueueEvent(std::shared_ptr<const IManagedEvent> event) {
    const IManagedEvent& queued = *event;
    if (queued.EventInfo().RejectIfNoListener && !HasListener(typeid(queued))) return false;
    queue_.push_back(std::move(event));
    return true;
}

bool QueuedEventManager::IsEventQueued(const IManagedEvent& event) const {
    return std::any_of(queue_.begin(), queue_.end(), [&](const auto& waiting) { return waiting.get() == &event; });
}

void QueuedEventManager::Update() {
    float elapsed = 0;
    while (!queue_.empty()) {
        if (queueProcessTime_ > 0 && elapsed > queueProcessTime_) {
            KWLog::L(LogCategory())("Event Manager exceeded processing time limit: {0} > {1} ", elapsed,
                                    queueProcessTime_);
            return;
        }
        auto event = std::move(queue_.front());
        queue_.pop_front();
        TriggerEvent(std::move(event));
        if (queueProcessTime_ > 0) elapsed += engine::Application::Current().Clock().Delta();
    }
    queue_.swap(unheard_);
}

void QueuedEventManager::DumpEventInfo() const {
    const auto log = KWLog::L(LogCategory());
    if (!log) return;
    std::string text = "Event Manager Dump\nPending events\n";
    for (const auto& event : queue_) text += " - " + event->ToString() + "\n";
    text += "Delegates\n";
    for (const auto& [eventType, chain] : Listeners()) {
        text += "\n -> " + chain->front().listener.EventName() + ":\n";
        for (const Registration& registration : *chain) text += "    - " + registration.listener.ToString() + "\n";
    }
    log("{0}", text);
}

}  // namespace KestrowLib::Events
