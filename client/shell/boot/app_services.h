#pragma once

#include <string>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/react/event.h"

namespace Kestrow::SDK::Services::App {

/// What happens to the whole app, for the services:
///   appEvents_->OnPause().AddListener<&Messaging::OnPause>(this);
class IAppEventService : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IAppEventService>& type);

    virtual React::Event<bool>& OnPause() = 0;
    /// With the scene left and the one entered.
    virtual React::Event<const std::string&, const std::string&>& OnTravelCompleted() = 0;
    virtual React::Event<>& OnLogin() = 0;

    // For those who know: the app actor, the traveller, the app controller.
    virtual void NotifyOnPause(bool paused) = 0;
    virtual void NotifyOnTravelCompleted(const std::string& previous, const std::string& next) = 0;
    virtual void NotifyOnLogin() = 0;
};

class AppEventService : public IAppEventService {
public:
    React::Event<bool>& OnPause() override { return onPause_; }
    React::Event<const std::string&, const std::string&>& OnTravelCompleted() override { return onTravelCompleted_; }
    React::Event<>& OnLogin() override { return onLogin_; }

    void NotifyOnPause(bool paused) override { onPause_.InvokeSafe(paused); }
    void NotifyOnTravelCompleted(const std::string& previous, const std::string& next) override {
        onTravelCompleted_.InvokeSafe(previous, next);
    }
    void NotifyOnLogin() override { onLogin_.InvokeSafe(); }

private:
    React::Event<bool> onPause_;
    React::Event<const std::string&, const std::string&> onTravelCompleted_;
    React::Event<> onLogin_;
};

/// Tells the services when the system pauses the app, from Startup on.
class AppActor : public Behaviour::ActorSingleton<AppActor> {
public:
    static void Describe(engine::ClassBuilder<AppActor>& type);

protected:
    void OnPauseChanged(bool paused) override {
        ActorSingleton::OnPauseChanged(paused);
        appEvents_->NotifyOnPause(paused);
    }

private:
    KestrowLib::IOC::ServiceBridge<IAppEventService> appEvents_;
};

/// The steps of the start that concern the whole app.
class IAppService : public KestrowLib::IOC::IService {
public:
    /// As soon as the services are there.
    virtual void Startup() = 0;
    /// By the entry scene: the way to the game server begins.
    virtual void Entry() = 0;
};

class BaseAppService : public IAppService {
public:
    static void Describe(engine::ClassBuilder<BaseAppService>& type);
    void Startup() override;
    void Entry() override;

private:
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionStateService> connection_;
};

namespace Android {

/// For phones with this system, which need nothing of their own.
class AndroidAppService : public BaseAppService {};

}  // namespace Android
}  // namespace Kestrow::SDK::Services::App
