#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/status_provider.h"
#include "client/match/model/service/i_game_service.h"

namespace TandrelRudivirod::Domain::Providers {

/// Who sits where, and whose turn that makes it. What it points to is good until the next player status.
class IPlayerStatusProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<const Models::PlayerStatus> Status() const = 0;

    /// False when nobody is on turn or the local player only watches.
    virtual bool IsLocalTurn() const = 0;
    virtual bool IsLocalTurn(int zone) const = 0;
    /// -1 while the local player isn't seated.
    virtual int GetLocalPlayerZone() const = 0;
    /// -1 when nobody is on turn.
    virtual int GetCurrentPlayerZone() const = 0;

    /// None when there is no such player.
    virtual const KestrowLib::PlayerStatusDataWrapper* GetCurrentPlayerPlaying() const = 0;
    virtual const KestrowLib::PlayerStatusDataWrapper* GetPlayerWithPosition(int position) const = 0;
    virtual const KestrowLib::PlayerStatusDataWrapper* GetPlayerWithId(std::int64_t kestrowId) const = 0;

    virtual void OnPlayerStatusReceived(std::shared_ptr<const Models::PlayerStatus> status) = 0;
    /// Another room has been joined: nobody is known to sit there yet.
    virtual void ForgetSeats() = 0;
};

class PlayerStatusProvider : public MatchProvider<IPlayerStatusProvider, Signals::RoomVars::PlayerStatusChangedSignal> {
public:
    static void Describe(engine::ClassBuilder<PlayerStatusProvider>& type);

    std::shared_ptr<const Models::PlayerStatus> Status() const override { return signal_.Status; }
    bool IsLocalTurn() const override { return IsLocalTurn(GetCurrentPlayerZone()); }
    bool IsLocalTurn(int zone) const override { return zone >= 0 && zone == GetLocalPlayerZone(); }
    int GetLocalPlayerZone() const override;
    int GetCurrentPlayerZone() const override;
    const KestrowLib::PlayerStatusDataWrapper* GetCurrentPlayerPlaying() const override {
        return GetPlayerWithPosition(GetCurrentPlayerZone());
    }
    const KestrowLib::PlayerStatusDataWrapper* GetPlayerWithPosition(int position) const override;
    const KestrowLib::PlayerStatusDataWrapper* GetPlayerWithId(std::int64_t kestrowId) const override;
    void OnPlayerStatusReceived(std::shared_ptr<const Models::PlayerStatus> status) override {
        signal_.Status = std::move(status);
        Publish();
    }
    void ForgetSeats() override {
        signal_.Status = nullptr;
        localPlayerZone_ = -1;
    }
    void Dispose() override { localPlayerZone_ = -1; }

private:
    KestrowLib::IOC::ServiceBridge<IStatusProvider> status_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::GameFramework::Gameplay::IGameService> game_;
    mutable int localPlayerZone_ = -1;
};

}  // namespace TandrelRudivirod::Domain::Providers
