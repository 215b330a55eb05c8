#pragma once

#include "client/base/core/game_names.h"
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/views/kit/button.h"

namespace TandrelRudivirod::Presentation {

class PlayerBoxMainPlayer;

/// The server plays for the player at this device. A button says so and takes the seat back.
class PlayerBoxAutoMove : public Actor {
public:
    static constexpr float WAIT_INTERACTION_TIME = 0.2f;  ///< seconds

    static void Describe(ClassBuilder<PlayerBoxAutoMove>& type);

    bool IsAutoMoveActive() const { return isAutoMoveActive_; }
    void SubscribeToLocalPlayerEvents();
    void StartTurn();
    void EndTurn();
    /// The player has taken the seat back in this turn: the button goes, unless they have lost it again.
    void CheckToDisable();

protected:
    void OnDie() override;

private:
    using Token = Kestrow::SDK::React::SignalToken;

    void Enable();
    void Disable();
    /// A tap that was meant for something else counts for nothing.
    engine::Task<> DelayManualDisableActivation();
    void CheckToEnable(bool isActive);
    void ShowButton();
    void OnAutoMoveRoomVarChanged(bool autoMove) { CheckToEnable(autoMove); }
    void ChangeAutoMoveState(const Domain::Signals::Game::ChangeAutoMoveStateSignal& signal);
    void ForceEnableWhenAutoMove(const Domain::Signals::Game::RecoveredFromBackgroundSignal&);
    void OnFinishedGame(const Domain::Signals::Game::FinishedGameSignal&);
    void OnAutoMoveButtonClicked();
    engine::Task<> SwitchOff();
    void Unsubscribe(Token& token);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Requests::IManualAbsentRequest> manualAbsent_;
    ServiceBridge<Domain::Providers::IAutoMoveProvider> autoMove_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::StateMachines::Game::IAutoMoveDataTransport> transport_;
    Ref<Kestrow::SDK::UI::Button> autoMoveButton_;
    Ref<SceneObject> arrowIndicator_;
    Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer> arrowIndicatorTween_;
    Ref<PlayerBoxMainPlayer> playerBox_;

    bool isAutoMoveActive_ = false;
    bool isTurnActive_ = false;
    bool canManuallyDisable_ = false;
    bool hasManuallyDeactivated_ = false;
    engine::CancellationSource switchOff_;
    Token finishedGame_, changeState_, recovered_;
};

}  // namespace TandrelRudivirod::Presentation
