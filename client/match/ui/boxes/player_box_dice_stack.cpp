#include "client/match/ui/boxes/player_box_dice_stack.h"

namespace TandrelRudivirod::Presentation {

void PlayerBoxDiceStack::Describe(ClassBuilder<PlayerBoxDiceStack>& type) {
    type.Base<Actor>()
        .Inject(&PlayerBoxDiceStack::signals_)
        .Inject(&PlayerBoxDiceStack::stack_)
        .Field("diceStackView", &PlayerBoxDiceStack::diceStackView_);
}

void PlayerBoxDiceStack::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PlayerBoxDiceStack::OnFinishedMovement>(this);
    signals_->Subscribe<&PlayerBoxDiceStack::OnAutoMoveStarted>(this);
    signals_->Subscribe<&PlayerBoxDiceStack::OnFinishedDiceAnimation>(this);
}

}  // namespace TandrelRudivirod::Presentation
