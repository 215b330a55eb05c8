#pragma once

#include "client/turn/dice/dice_stack_view.h"
#include "client/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation {

/// Shows in a player's turn of Ludo which dice are still to be played. While there are some, they take the place of the
/// player's name.
class PlayerBoxDiceStack : public Actor {
public:
    static void Describe(ClassBuilder<PlayerBoxDiceStack>& type);

    engine::Task<> Active(bool active);
    /// True counts a roll that the player has just tapped and the server doesn't know as accepted yet.
    void UpdateDice(bool withPendingRoll);

protected:
    void OnStart() override;

private:
    void OnFinishedMovement(const Domain::Signals::Game::FinishedMovementSignal&) { UpdateDice(false); }
    void OnFinishedDiceAnimation(const Domain::Signals::Game::FinishedDiceAnimationSignal& signal) {
        UpdateDice(!signal.IsAutoActive);
    }
    void OnDiceUpdated(const std::vector<Domain::Models::Dice>& stack);

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Systems::DiceStack::IDiceStack> stack_;
    Ref<Dices::DiceStackView> diceStackView_;
    Ref<SceneObject> name_;
    bool isActive_ = false;
};

}  // namespace TandrelRudivirod::Presentation
