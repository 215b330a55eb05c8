#pragma once

#include "client/match/turn/dice/dice_stack_view.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation {

/// Shows in a player's turn of Ludo which dice are still to be played.
class PlayerBoxDiceStack : public Actor {
public:
    static void Describe(ClassBuilder<PlayerBoxDiceStack>& type);

    void Active(bool active) { diceStackView_->Object().SetActive(active); }
    /// True counts a roll that the player has just tapped and the server doesn't know as accepted yet.
    void UpdateDice(bool wasAutoActive) { stack_->UpdateDice(wasAutoActive); }
    engine::Vec3 NextPlace() const { return diceStackView_->NextPlace(); }

protected:
    void OnStart() override;

private:
    void OnFinishedMovement(const Domain::Signals::Game::FinishedMovementSignal&) {
        if (diceStackView_->IsRunning()) UpdateDice(false);
    }
    /// Nobody tells the end of a movement that the server has stopped.
    void OnAutoMoveStarted(const Domain::Signals::Game::AutoMoveStateStartedSignal&) {
        if (diceStackView_->IsRunning()) UpdateDice(false);
    }
    void OnFinishedDiceAnimation(const Domain::Signals::Game::FinishedDiceAnimationSignal& signal) {
        if (diceStackView_->IsRunning()) UpdateDice(!signal.IsAutoActive);
    }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Systems::DiceStack::IDiceStack> stack_;
    Ref<Dices::DiceStackView> diceStackView_;
};

}  // namespace TandrelRudivirod::Presentation
