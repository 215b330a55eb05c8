#include "client/match_ui/player_box_dice_stack.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void PlayerBoxDiceStack::Describe(ClassBuilder<PlayerBoxDiceStack>& type) {
    type.Base<Actor>()
        .Inject(&PlayerBoxDiceStack::signals_)
        .Inject(&PlayerBoxDiceStack::stack_)
        .Field("diceStackView", &PlayerBoxDiceStack::diceStackView_)
        .Field("name", &PlayerBoxDiceStack::name_);
}

void PlayerBoxDiceStack::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PlayerBoxDiceStack::OnFinishedMovement>(this);
    signals_->Subscribe<&PlayerBoxDiceStack::OnFinishedDiceAnimation>(this);
}

engine::Task<> PlayerBoxDiceStack::Active(bool active) {
    isActive_ = active;
    diceStackView_->Object().SetActive(active);
    if (!active) {
        name_->SetActive(true);
        co_return;
    }
    co_await engine::NextFrame();  // the view listens from its first frame on
    stack_->DiceUpdated.AddListener<&PlayerBoxDiceStack::OnDiceUpdated>(this);
    UpdateDice(false);
}

void PlayerBoxDiceStack::UpdateDice(bool withPendingRoll) {
    if (isActive_) stack_->UpdateDice(withPendingRoll);
}

void PlayerBoxDiceStack::OnDiceUpdated(const std::vector<Domain::Models::Dice>& stack) {
    if (isActive_) name_->SetActive(stack.empty());
}

}  // namespace TandrelRudivirod::Presentation
