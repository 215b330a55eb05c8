#include "client/features/rewards/popup_rewards.h"

#include "client/features/lobby/doors.h"
#include "client/features/lobby/popup_door.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

void PopupRewards::Describe(engine::ClassBuilder<PopupRewards>& type) {
    type.Base<PopupWithTiles>().Field("grounds", &PopupRewards::grounds_);
}

void PopupRewards::OnStart() {
    PopupWithTiles::OnStart();
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    Doors::Current().OnChanged.AddListener<&PopupRewards::Arrange>(this);
    Arrange();
}

void PopupRewards::Arrange() {
    FitCard();
    if (tiles_) PaintTiles();
}

void PopupRewards::PaintTiles() {
    bool hasFrame = false;
    std::size_t index = 0;
    for (const auto& tile : tiles_->Object().Children()) {
        const auto* const door = tile->IsActive() ? tile->Get<PopupDoor>() : nullptr;
        if (!door) continue;
        engine::SceneObject* const ground = tile->FindChild("Ground");
        if (ground && !grounds_.empty())
            ground->Get<engine::SpriteRenderer>()->SetSprite(grounds_[index++ % grounds_.size()]);
        engine::SceneObject* const frame = tile->FindChild("Frame");
        if (!frame) continue;
        const bool isFirst = !hasFrame && Doors::Current().Badge(door->Door()) > 0;
        frame->SetActive(isFirst);
        hasFrame = hasFrame || isFirst;
    }
}

}  // namespace KestrowLib
