#pragma once

#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/match/providers/player_status_provider.h"
#include "client/turn/signals/turn_signals.h"
#include "engine/input/button.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Says below the board what happens next: brightly when it is for the player at this device to act. "Roll the dice" is
/// a button, which rolls them; only that looks like one.
class MatchHint : public Actor {
public:
    static void Describe(ClassBuilder<MatchHint>& type);

protected:
    void OnStart() override;

private:
    enum class Look { Wait, Choose, Button };
    /// Nothing without a key.
    void Say(const std::string& textKey, Look look = Look::Wait, const engine::ValueList& arguments = {});
    void AskToRoll();
    void SayThatNoPawnMoves() { Say("Match.NoMove"); }
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&) { AskToRoll(); }
    void OnSelectablePawns(const Domain::Signals::Game::SelectablePawnsSignal& signal);
    void OnSelectedPawn(const Domain::Signals::Game::SelectedPawnSignal& signal);
    void OnNoPawns(const Domain::Signals::Game::NoSelectablePawnsSignal&) { SayThatNoPawnMoves(); }
    void OnDiceClicked(const Domain::Signals::Game::DiceClickedSignal&) { Say(""); }
    /// Dice that were paid for roll without a tap.
    void OnReRoll(const Domain::StateMachines::Game::Signals::RejectedDiceSignal&) { Say(""); }
    void OnMovement(const Domain::Signals::Game::EnteredMovementSignal&) { Say(""); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    Ref<engine::SpriteRenderer> plate_;
    Ref<KestrowLib::LocalizedLabel> text_;
    Ref<engine::TapButton> button_;
    std::shared_ptr<const engine::Sprite> act_, choose_, wait_;
};

}  // namespace TandrelRudivirod::Presentation
