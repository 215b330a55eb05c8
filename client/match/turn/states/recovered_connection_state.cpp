/*
 * Brings the match back to the server's status. Play waits a frame, switches the dice on,
 * announces the recovery and then has the machine restore the turn. Only when that succeeds are
 * the dice of the player on turn shown.
 */
#include "client/match/turn/states/recovered_connection_state.h"

#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/match/turn/game_state_machine.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

void RecoveredConnectionState::Describe(engine::ClassBuilder<RecoveredConnectionState>& type) {
    type.Base<TurnState>().Inject(&RecoveredConnectionState::destroyRookie_);
}

void RecoveredConnectionState::Build(GameStateMachine& machine) { machine_ = &machine; }

engine::Task<> RecoveredConnectionState::Play(engine::CancellationToken run) {
    // The server's variables come together; the status is read before the others.
    co_await engine::NextFrame(run);
    if (IMatchTutorial::Current().IsTutorialActive()) DontWaitFor(destroyRookie_->SendAsync());
    MatchSignals::ChangeDiceActivationStateSignal dice;
    dice.Activate = true;
    signals_->Publish(dice);
    signals_->Publish(MatchSignals::RecoveredFromBackgroundSignal());
    // The turn goes on within this call, and this state is left.
    if (machine_->RestoreTurn()) ShowDice(status_->Status());
}

void RecoveredConnectionState::ShowDice(const Status& status) const {
    const Models::Player* player = status->GetCurrentPlayerPlaying();
    if (!player) return;
    const auto& pending = player->DiceContainer.PendingDiceRoll.DiceRoll;
    // A pending roll is shown only during PREPARING_MOVE. With two pending rolls there, the first
    // is shown; with none, or in any later state such as MOVING, it is the current roll.
    const bool isAccepted = status->CurrentState != Models::GameStateType::PREPARING_MOVE || pending.empty();
    // The pointer leads into the status, which is passed along with it.
    ShowRoll(status, isAccepted ? &player->DiceContainer.CurrentDiceRoll : &pending.front(), false);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
