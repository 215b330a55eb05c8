#pragma once

#include <vector>

#include "client/base/core/events/i_command_service.h"
#include "client/base/core/game_names.h"
#include "client/match/board/generation/board_layout.h"
#include "client/match/board/input/selectable_item.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Offers one movement of the chosen pawn: a gold sign beside the square where it ends, with the number of steps. A tap
/// on either chooses it.
class MovementIndicator : public Actor, public ISelectableItem {
public:
    using Direction = Domain::BoardGeneration::BoardPieceDirection;
    static void Describe(ClassBuilder<MovementIndicator>& type);

    void SetValues(const std::vector<int>& diceValues, bool kills);
    /// Beside the square, on that side of it; the angle is the square's own.
    void PlaceAt(engine::Vec3 square, Direction direction, float angle);
    engine::Rect GetBounds2D() const;
    void Show();
    void Hide();
    bool IsHidden() const { return hidden_; }
    const std::vector<int>& DiceValues() const { return diceValues_; }

    std::vector<TouchSpot> Spots() const override;
    std::vector<Ref<engine::Transform>> ClickCenters() const override { return {&Transform()}; }
    int Priority() const override { return 1; }
    float FirstCenter() const override { return 44; }
    std::string SelectionGroup() const override { return "MovementIndicator"; }
    void Select() override;
    void Unselect(bool) override {}

protected:
    void OnAwake() override;

private:
    void OnSelectedDice(const Domain::Signals::Game::SelectedDiceSignal&) { Hide(); }
    void OnAutoMoveStarted(const Domain::Signals::Game::AutoMoveStateStartedSignal&) { Hide(); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::Events::ICommandService> commands_;
    Ref<SceneObject> tail_;
    Ref<engine::TextRenderer> number_;
    Ref<SceneObject> deathIcon_;
    std::vector<int> diceValues_;
    engine::Vec3 square_;
    bool hidden_ = true;
};

}  // namespace TandrelRudivirod::Presentation
