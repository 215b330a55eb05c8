#pragma once

#include "client/base/core/events/managed_event.h"
#include "client/base/core/ioc/service.h"

namespace KestrowLib::Events {

/// What a request is answered with.
class IEventResponse : public IManagedEvent {};

/// Any request, see IEventWithResponse.
class IEventRequest : public IManagedEvent {
public:
    /// Whoever handles the request calls this when it has finished, at once or later (then keep a copy of it, not the
    /// request). Only the first call counts.
    engine::Delegate<void()> Next;

private:
    friend class CommandService;
    virtual std::shared_ptr<const IEventResponse> MakeResponse() const = 0;
};

/// A record that asks for something and tells afterwards what came of it:
///   struct BuyRequest : IEventWithResponse<BoughtResponse> { BoughtResponse Response() const override; … };
template <std::derived_from<IEventResponse> TResponse>
class IEventWithResponse : public IEventRequest {
public:
    /// Asked for once the request has been handled.
    virtual TResponse Response() const = 0;

private:
    std::shared_ptr<const IEventResponse> MakeResponse() const final { return std::make_shared<TResponse>(Response()); }
};

/// A channel for records between services and screens, found through the container:
///   commands_->Register<&LevelLabel::OnLevel>(this);              // void OnLevel(const PlayerLevelUpdatedEvent&)
///   commands_->Trigger(PlayerLevelUpdatedEvent(12));
/// Listeners get events of exactly their class, the oldest listener first. What one throws is logged.
class ICommandService : public IOC::IService {
public:
    /// A container without one makes its own, so that whoever only tells needn't care.
    static void Describe(engine::ClassBuilder<ICommandService>& type);

    virtual void Register(ManagedListener listener) = 0;
    virtual void Unregister(const ManagedListener& listener) = 0;
    /// At once.
    virtual void Trigger(const IManagedEvent& e) = 0;
    /// Requests of one class are handled one after another, each after the response to the one before it was sent.
    /// One that nobody hears, or whose handler fails, is dropped without a response.
    virtual void Trigger(std::shared_ptr<IEventRequest> request) = 0;
    void Trigger(const IEventRequest&) = delete;  // it has to outlive the call

    template <auto Method, class Target>
    void Register(Target* target) {
        Register(ManagedListener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void Unregister(Target* target) {
        Unregister(ManagedListener::Of<Method>(target));
    }
};

}  // namespace KestrowLib::Events
