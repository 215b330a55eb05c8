#include "client/features/rewards/popup_with_tiles.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

constexpr int ColumnsUpright = 2;
/// Around the tiles: on both sides together, and above and below.
constexpr engine::Vec2 Margin{60, 144};

}  // namespace

void PopupWithTiles::Describe(engine::ClassBuilder<PopupWithTiles>& type) {
    type.Base<Popup>().Field("tiles", &PopupWithTiles::tiles_);
}

void PopupWithTiles::OnScreenSizeChanged() {
    Popup::OnScreenSizeChanged();
    FitCard();
}

void PopupWithTiles::FitCard() {
    auto* const card = Transform().AsRect();
    if (!tiles_ || !card) return;
    const auto& all = tiles_->Object().Children();
    const auto count = std::count_if(all.begin(), all.end(), [](const auto& tile) { return tile->IsActive(); });
    const bool isLying = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    const int columns = std::clamp(int(count), ColumnsUpright, isLying ? tiles_->Columns() : ColumnsUpright);
    const float step = tiles_->CellSize().x + tiles_->Spacing().x;
    card->SetSize({float(columns) * step - tiles_->Spacing().x + Margin.x, card->Size().y});
    tiles_->Rebuild();
    card->SetSize({card->Size().x, tiles_->Height() + Margin.y});
}

}  // namespace KestrowLib
