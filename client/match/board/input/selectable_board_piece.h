#pragma once

#include "client/base/core/game_names.h"
#include "client/match/board/input/selectable_item.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A square that can be chosen by itself, once it is handed to the board's input.
class SelectableBoardPiece : public Actor, public ISelectableItem {
public:
    static void Describe(ClassBuilder<SelectableBoardPiece>& type);

    /// Called back each time it is chosen.
    void Initialize(engine::Delegate<void()> onSelected) { onSelectedBoardPiece_ = std::move(onSelected); }
    bool IsSelected() const { return isSelected_; }

    std::vector<Ref<engine::Transform>> ClickCenters() const override { return {&baseSprite_->Transform()}; }
    int Priority() const override { return 3; }
    float FirstCenter() const override { return baseSprite_->LocalBounds().width / 2; }
    std::string SelectionGroup() const override { return "SelectableBoardPiece"; }
    void Select() override;
    void Unselect(bool) override { isSelected_ = false; }

private:
    Ref<engine::SpriteRenderer> baseSprite_;
    engine::Delegate<void()> onSelectedBoardPiece_;
    bool isSelected_ = false;
};

}  // namespace TandrelRudivirod::Presentation
