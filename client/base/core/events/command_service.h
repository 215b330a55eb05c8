/*
 * Puts requests of one class in line while plain events go straight to a private event manager.
 * Listeners to requests and to responses are registered with that same manager. A request leaves
 * its queue once its response was raised, or when nobody took it or its listener failed.
 */
#pragma once

#include <cstdint>
#include <deque>
#include <typeindex>
#include <unordered_map>

#include "client/base/core/events/event_manager.h"
#include "client/base/core/events/i_command_service.h"

namespace KestrowLib::Events {

class CommandService : public ICommandService {
public:
    using ICommandService::Register;
    using ICommandService::Trigger;
    using ICommandService::Unregister;
    void Register(ManagedListener listener) override { eventManager_.AddListener(std::move(listener)); }
    void Unregister(const ManagedListener& listener) override { eventManager_.RemoveListener(listener); }
    void Trigger(const IManagedEvent& e) override { eventManager_.TriggerEvent(e); }
    void Trigger(std::shared_ptr<IEventRequest> request) override;

private:
    struct Pending {
        std::uint64_t number;
        std::shared_ptr<IEventRequest> request;
        bool isAnswered = false;
    };
    using Queue = std::deque<Pending>;  ///< the first is being handled

    void Start(Queue& queue);
    void Finish(Queue& queue, std::uint64_t number);

    EventManager eventManager_;
    // Emptied queues stay in the map, since the Next of a request refers to its queue.
    std::unordered_map<std::type_index, Queue> responseQueue_;
    // Shared by all queues, so no two requests have the same number.
    std::uint64_t lastNumber_ = 0;
};

}  // namespace KestrowLib::Events
