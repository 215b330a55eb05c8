#pragma once

#include <memory>
#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/turn/dice/dice_behaviour.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation::Dices {

class ReRollManager;

/// The dice of one player's box. They never choose a value: the server rolled before the tap, and the turn flow hands
/// the values over. The box calls StartTurn, PrepareRollDices and EndTurn; all else comes as signals.
class DiceRollManager : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<DiceRollManager>& type);

    /// Waits until the box is shown.
    engine::Task<> StartTurn();
    void EndTurn();
    /// Lets the dice float and wait for a tap.
    void PrepareRollDices();
    void SetPlayerZone(int zone);
    /// For games that roll fewer dice than the box has.
    void KeepDice(std::size_t count);
    /// The box of the player at this device has one.
    void SetReRoll(ReRollManager& offer);
    void SetDiceSkin(const std::string& url);
    /// Whether these are the dice of the player who sits at this device.
    void SetMainPlayer(bool isMainPlayer) { isMainPlayer_ = isMainPlayer; }

    /// Of the dice buttons and the re-roll button.
    void ClickRollDicesAsLocalPlayer();
    void ReRollDices();
    /// The player doesn't want others.
    void KeepRolledDice();
    bool CanRollDices() const { return canRollDices_; }

    /// The local player tapped the dice.
    Kestrow::SDK::React::Event<> RollingDiceStarted;

protected:
    void OnStart() override;
    void OnDie() override;

private:
    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;

    bool IsLocalPlayerPlaying() const;
    void Subscribe();
    void Unsubscribe();
    void OnDiceValuesReceived(const Domain::Signals::Game::RolledDiceResultReceivedSignal& signal);
    engine::Task<> WaitForDiceAnimationToFinishAndPublish();
    void CheckForReRoll();
    void UpdateDiceValues(const Domain::Models::DiceRoll& roll);
    void UseDice(int value);
    void OnUsedDice(const Domain::Signals::Game::SelectedDiceSignal& signal);
    void OnMarkBothDiceUsed(const Domain::Signals::Game::MarkBothDiceUsedSignal&);
    void OnAutoMoveStarted(const Domain::Signals::Game::AutoMoveStateStartedSignal&);
    void OnAutoMoveChanged(const Domain::Signals::Game::ChangeAutoMoveStateSignal& signal);
    void OnRemotePlayerUseDice(const Domain::Signals::Game::EnteredMovementSignal& signal);
    void OnDiceActivationChanged(const Domain::Signals::Game::ChangeDiceActivationStateSignal& signal);
    engine::Routine UseAfterRoll(int value);

    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Domain::StateMachines::Game::IAutoMoveDataTransport> autoMove_;
    Bridge<Application::Shouter::ISoundManager> sounds_;
    Bridge<Domain::Providers::IConfigProvider> config_;
    Bridge<Domain::Providers::IPlayerStatusProvider> seats_;

    std::vector<engine::Ref<DiceBehaviour>> dices_;
    std::vector<engine::Ref<engine::TapButton>> diceButtons_;
    engine::Ref<ReRollManager> reRoll_;
    bool isMainPlayer_ = false;

    bool isDiceTurn_ = false;
    bool canRollDices_ = false;
    bool autoRoll_ = false;
    bool isThrown_ = false;  ///< the player tapped them, or paid for another throw
    float rollStartTime_ = 0;
    std::vector<Kestrow::SDK::React::SignalToken> subscriptions_;
    Kestrow::SDK::React::SignalToken enteredMovement_;
};

}  // namespace TandrelRudivirod::Presentation::Dices
