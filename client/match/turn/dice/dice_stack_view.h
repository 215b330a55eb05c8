#pragma once

#include "client/match/model/rules/dice_stack.h"
#include "client/match/turn/dice/stacked_die.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Dices {

/// The row of small dice that a player of Ludo has yet to play, the newest first. Only where rolls pile up, so its
/// object sleeps in other games.
class DiceStackView : public Actor {
public:
    static constexpr int MAX_STACKED_DICE_AMOUNT = 9;

    static void Describe(ClassBuilder<DiceStackView>& type);

    /// Beside the last of them, in the world: where the next one can roll.
    engine::Vec3 NextPlace() const;

protected:
    void OnAwake() override;

private:
    void DiceUpdated(const std::vector<Domain::Models::Dice>& stack);
    /// So many dice are seen; they come and go one after the other.
    engine::Task<> SetCorrectAmountOfDice(int count);
    void SetDiceValues(const std::vector<Domain::Models::Dice>& stack);

    ServiceBridge<Domain::Systems::DiceStack::IDiceStack> stack_;
    std::shared_ptr<const SceneObject> template_;
    Ref<SceneObject> diceStackContainer_;
    Ref<engine::TextRenderer> overflowTmp_;  ///< how many more there are
    std::vector<Ref<StackedDie>> stackedDice_;
    float width_ = 178;  ///< of the row
    int count_ = 0;
};

}  // namespace TandrelRudivirod::Presentation::Dices
