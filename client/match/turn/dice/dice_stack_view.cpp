#include "client/match/turn/dice/dice_stack_view.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"

namespace TandrelRudivirod::Presentation::Dices {
namespace {

constexpr float DieWidth = 33;  ///< with the gap to the next

}  // namespace

void DiceStackView::Describe(ClassBuilder<DiceStackView>& type) {
    type.Base<Actor>()
        .Inject(&DiceStackView::stack_)
        .Field("stackedDie", &DiceStackView::template_)
        .Field("diceStackContainer", &DiceStackView::diceStackContainer_)
        .Field("overflowTmp", &DiceStackView::overflowTmp_)
        .Field("width", &DiceStackView::width_);
}

void DiceStackView::OnAwake() {
    Actor::OnAwake();
    stack_->DiceUpdated.AddListener<&DiceStackView::DiceUpdated>(this);
}

engine::Vec3 DiceStackView::NextPlace() const {
    const float next = DieWidth * (float(count_) + 0.5f);
    return diceStackContainer_->Transform().TransformPoint({std::min(next, width_ - DieWidth / 2), 0, 0});
}

void DiceStackView::DiceUpdated(const std::vector<Domain::Models::Dice>& stack) {
    if (!IsActive()) return;  // it is another player's
    SetCorrectAmountOfDice(int(stack.size()));
    SetDiceValues(stack);
}

engine::Task<> DiceStackView::SetCorrectAmountOfDice(int count) {
    count_ = count;
    while (int(stackedDice_.size()) < std::min(count, MAX_STACKED_DICE_AMOUNT)) {
        auto& die = KestrowLib::IOC::ActiveContainer::Instantiate(template_, diceStackContainer_.Get());
        stackedDice_.push_back(die.Get<StackedDie>());
    }
    for (std::size_t i = 0; i < stackedDice_.size() && count == count_; ++i) {
        if (int(i) < count)
            stackedDice_[i]->Show();
        else
            co_await stackedDice_[i]->Hide();
    }
}

void DiceStackView::SetDiceValues(const std::vector<Domain::Models::Dice>& stack) {
    const int count = int(stack.size());
    const int visible = std::min(count, MAX_STACKED_DICE_AMOUNT);
    if (overflowTmp_) {
        overflowTmp_->Object().SetActive(count > visible);
        overflowTmp_->SetText("+" + std::to_string(count - visible));
    }
    if (visible == 0) return;
    // They move together when they are many.
    const float step = std::min(DieWidth, width_ / float(visible));
    for (int i = 0; i < visible; ++i) {
        StackedDie& die = *stackedDice_[std::size_t(i)];
        die.SetValue(stack[std::size_t(count - 1 - i)].Value);
        die.Transform().SetLocalPosition({DieWidth / 2 + step * float(i), 0, 0});
    }
}

}  // namespace TandrelRudivirod::Presentation::Dices
