#pragma once

#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/match/providers/player_status_provider.h"
#include "client/turn/signals/turn_signals.h"
#include "engine/input/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Says below the board what happens next: gold when it is for the player at this device to act. "Roll the dice" is a
/// button, which rolls them.
class MatchHint : public Actor {
public:
    static void Describe(ClassBuilder<MatchHint>& type);

protected:
    void OnStart() override;

private:
    /// Nothing without a key.
    void Say(const std::string& textKey, bool isForPlayer, const engine::ValueList& arguments = {});
    void AskToRoll();
    void SayThatNoPawnMoves() { Say("Match.NoMove", false); }
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&) { AskToRoll(); }
    void OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal);
    void OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal);
    void OnNoPawns(const Domain::Signals::Game::NoSelectablePawnsSignal&) { SayThatNoPawnMoves(); }
    void OnDiceClicked(const Domain::Signals::Game::DiceClickedSignal&) { Say("", false); }
    /// Dice that were paid for roll without a tap.
    void OnReRoll(const Domain::StateMachines::Game::Signals::RejectedDiceSignal&) { Say("", false); }
    void OnMovement(const Domain::Signals::Game::EnteredMovementSignal&) { Say("", false); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    Ref<engine::SpriteRenderer> plate_;
    Ref<KestrowLib::LocalizedLabel> text_;
    Ref<engine::TapButton> button_;
    std::shared_ptr<const engine::Sprite> act_, wait_;
};

}  // namespace TandrelRudivirod::Presentation
