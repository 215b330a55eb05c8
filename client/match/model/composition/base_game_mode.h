#pragma once

#include <optional>

#include "client/base/core/behaviour/update_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/composition/match_state.h"

namespace Kestrow::SDK::Gameplay {

/// A match of whatever game, as the states that it goes through. It looks at the server's status in the late pass, once
/// for all that happened in the frame, and not while the connection is lost.
class BaseGameMode : public IGameMode, public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<BaseGameMode>& type);

    void UpdateState() final { isCheckDue_ = true; }
    void Unregister() final { Reset(); }
    void PostInjection() override;

protected:
    /// What the server's status makes of the match; nothing while there is none to look at.
    virtual std::optional<MatchState> FindState() const = 0;
    /// From here on the match can start again; no hook is called.
    void ForgetState();
    virtual void Reset();

    virtual void OnStartMatch() = 0;
    virtual void OnPostMatch() = 0;

private:
    void GoTo(MatchState state);
    void OnLateUpdate(float);
    void OnLostConnection() { isCheckDue_ = false; }

    KestrowLib::IOC::ServiceBridge<Services::Time::IUpdateService> update_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IOnlineSystemAnalytics> analytics_;
    MatchState currentState_ = MatchState::Invalid;
    bool isCheckDue_ = false;
};

}  // namespace Kestrow::SDK::Gameplay
