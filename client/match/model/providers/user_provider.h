#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/service/game_service_signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// The local player at the game server, from the moment on when the server names it in a variable of its own.
class IUserProvider : public IMatchProvider {
public:
    /// None before.
    virtual engine::GameServerUserPtr CurrentUser() const = 0;
};

class UserProvider : public IUserProvider, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<UserProvider>& type);

    static constexpr const char* VarId = "user";

    void PostInjection() override { updates_ = signals_->Subscribe<&UserProvider::OnUserVariables>(this); }
    engine::GameServerUserPtr CurrentUser() const override { return currentUser_; }
    void Dispose() override { signals_->Unsubscribe(updates_); }

private:
    void OnUserVariables(const Signals::UserVariablesSignal& signal);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    Kestrow::SDK::React::SignalToken updates_;
    engine::GameServerUserPtr currentUser_;
};

}  // namespace TandrelRudivirod::Domain::Providers
