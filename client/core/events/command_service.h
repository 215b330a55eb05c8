#pragma once

#include "client/core/events/event_manager.h"
#include "client/core/ioc/service.h"

namespace KestrowLib::Events {

/// The event bus of what lives in the service container: the player's progress and balances, and what one feature wants
/// another to know.
///   commands_->Register(ManagedListener::Of<&Inventory::OnLevel>(this));   // void OnLevel(const
///   PlayerLevelUpdatedEvent&) commands_->Trigger(PlayerLevelUpdatedEvent(7));
class ICommandService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<ICommandService>& type);

    virtual void Register(ManagedListener listener) = 0;
    virtual void Unregister(const ManagedListener& listener) = 0;
    /// Calls the listeners of exactly this class of events at once.
    virtual void Trigger(const IManagedEvent& event) = 0;
};

class CommandService : public ICommandService {
public:
    void Register(ManagedListener listener) override { events_.AddListener(std::move(listener)); }
    void Unregister(const ManagedListener& listener) override { events_.RemoveListener(listener); }
    void Trigger(const IManagedEvent& event) override { events_.TriggerEvent(event); }

private:
    EventManager events_;
};

}  // namespace KestrowLib::Events
