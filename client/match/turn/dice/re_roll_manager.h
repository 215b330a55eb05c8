#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/players_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/input/button.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Dices {

/// Shows how long an offer lasts, and keeps the dice when its time is over.
class IReRollTimer : public virtual engine::Tracked {
public:
    virtual void StartReRollTimer(float seconds) = 0;
    virtual void StopReRollTimer() = 0;
};

/// The offer to throw the dice again for credits, on the local player's box. The server has rolled beforehand and runs
/// the time; taking the offer accepts the next roll.
class ReRollManager : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ReRollManager>& type);

    void EndTurn() { Withdraw(); }
    /// The dice have fallen.
    void CheckForReRoll();
    /// When the player is short of them, the store may offer some.
    bool EnoughCreditsForReRoll() const;
    void ReRoll();
    /// True keeps the dice.
    void PublishReRollDecision(bool reject);
    void SetTimer(IReRollTimer& timer) { timer_ = &timer; }
    void CloseOffer() { offer_->ActiveReRollTimer = false; }
    void SetPlayerZone(int zone) { playerZone_ = zone; }
    /// The player wants to roll again.
    void OnTap(engine::Delegate<void()> handler) {
        if (button_) button_->OnTap(std::move(handler));
    }

    /// -1 when there is none to pay.
    int GetCurrentReRollPrice(int zone) const { return GetPrice(zone, 0); }
    int GetNextReRollPrice(int zone) const { return GetPrice(zone, 1); }

protected:
    void OnStart() override;
    void OnDie() override;

private:
    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;

    int GetPrice(int zone, int later) const;
    void Enable(bool open);
    void ShowPrice(int price);
    /// What the player has to pay with.
    void ShowBalance();
    void OnTimerChanged(const Domain::Signals::RoomVars::LastTimerChangedSignal& signal);
    void OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal&) { Withdraw(); }
    void OnAutoMoveStarted(const Domain::Signals::Game::AutoMoveStateStartedSignal&) { Withdraw(); }
    void OnStartedGame(const Domain::Signals::Game::StartedGameSignal&);
    void OnDiceClicked(const Domain::Signals::Game::DiceClickedSignal&);
    /// The line is lost, or back: what has been rolled is kept.
    void OnInterrupted(const Domain::Signals::Game::ChangeDiceActivationStateSignal&) {
        isRollKept_ = true;
        Withdraw();
    }
    void Withdraw();

    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Domain::Providers::IDiceIndexProvider> diceIndex_;
    Bridge<Domain::Providers::IReRollStateProvider> offer_;
    Bridge<Domain::Providers::IPlayersProvider> players_;
    Bridge<Domain::Providers::IAvailableMovementsProvider> movements_;
    Bridge<Domain::Providers::IConfigProvider> config_;
    Bridge<Domain::Requests::IAcceptDiceRequest> acceptDice_;

    engine::Ref<engine::SceneObject> panel_;  ///< shown while the offer is open
    engine::Ref<engine::TextRenderer> price_, balance_;
    engine::Ref<engine::TapButton> button_;
    engine::Ref<IReRollTimer> timer_;
    int playerZone_ = -1;
    bool isRollKept_ = false;
    bool isTimeAwaited_ = false;  ///< the server hasn't told it since the player tapped the dice
    float rollStartTime_ = 0;     ///< when the player tapped them, or paid for others
};

}  // namespace TandrelRudivirod::Presentation::Dices
