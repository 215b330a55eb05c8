#include "client/features/rewards/popup_rewards.h"

#include <algorithm>

#include "client/features/lobby/doors.h"
#include "client/features/lobby/popup_door.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

constexpr int ColumnsUpright = 2, ColumnsLying = 4;
/// Around the tiles: on both sides together, and above and below.
constexpr engine::Vec2 Margin{60, 144};

}  // namespace

void PopupRewards::Describe(engine::ClassBuilder<PopupRewards>& type) {
    type.Base<Popup>().Field("tiles", &PopupRewards::tiles_).Field("grounds", &PopupRewards::grounds_);
}

void PopupRewards::OnStart() {
    Popup::OnStart();
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback(*this, [this](Button&) { Close(); });
    Doors::Current().OnChanged.AddListener<&PopupRewards::Arrange>(this);
    Arrange();
}

void PopupRewards::OnScreenSizeChanged() {
    Popup::OnScreenSizeChanged();
    Arrange();
}

void PopupRewards::Arrange() {
    auto* const card = Transform().AsRect();
    if (!tiles_ || !card) return;
    const auto& all = tiles_->Object().Children();
    const auto count = std::count_if(all.begin(), all.end(), [](const auto& tile) { return tile->IsActive(); });
    const bool isLying = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    const int columns = std::clamp(int(count), ColumnsUpright, isLying ? ColumnsLying : ColumnsUpright);
    const float step = tiles_->CellSize().x + tiles_->Spacing().x;
    card->SetSize({float(columns) * step - tiles_->Spacing().x + Margin.x, card->Size().y});
    tiles_->Rebuild();
    card->SetSize({card->Size().x, tiles_->Height() + Margin.y});
    PaintTiles();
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
