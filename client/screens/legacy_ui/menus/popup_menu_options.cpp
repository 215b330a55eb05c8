#include "client/screens/legacy_ui/menus/popup_menu_options.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/lists/scroll_region.h"
#include "client/screens/legacy_ui/menus/menu_option_widget.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "engine/console/console.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

void PopupMenuOptions::Describe(engine::ClassBuilder<PopupMenuOptions>& type) {
    type.Base<Popup>().Field("menuOptionWidget", &PopupMenuOptions::menuOptionWidget_);
}

engine::Vec2 PopupMenuOptions::PlaceOf(const char* child) const {
    const engine::Transform* place = GetChildTransform(child);
    return place ? place->LocalPosition().Xy() : engine::Vec2();
}

namespace {

engine::Vec2 MiddleOf(const std::vector<engine::Vec2>& places) {
    if (places.empty()) return {};
    const auto [left, right] = std::ranges::minmax(places, {}, &engine::Vec2::x);
    const auto [low, high] = std::ranges::minmax(places, {}, &engine::Vec2::y);
    return {(left.x + right.x) / 2, (low.y + high.y) / 2};
}

}  // namespace

PopupMenuOptions::Grid PopupMenuOptions::FindGrid() const {
    const bool isHorizontal = Settings::BaseGameSettings::Current().IsHorizontal;
    const engine::Vec2 first = PlaceOf(isHorizontal ? "PosFirst" : "PosFirstVertical");
    const engine::Vec2 second = PlaceOf(isHorizontal ? "PosSecond" : "PosSecondVertical");
    return {first, {second.x - first.x, first.y - second.y}};
}

std::vector<PopupMenuOptions::Tile> PopupMenuOptions::PlaceTiles() const {
    const Rows& rows = Settings::MenuMetroServerSettings::Current().Rows;
    if (rows.empty()) return {};
    return Settings::BaseGameSettings::Current().IsHorizontal ? PlaceHorizontal(rows, FindGrid())
                                                              : PlaceVertical(rows, FindGrid());
}

/// The card was drawn for three lines of tiles; projects may have more.
void PopupMenuOptions::OnAwake() {
    constexpr float Lines = 3;
    Popup::OnAwake();
    auto* const card = Transform().AsRect();
    const std::vector<Tile> tiles = PlaceTiles();
    const float step = FindGrid().offset.y;
    if (!card || tiles.empty() || step <= 0) return;
    const auto [low, high] = std::ranges::minmax(tiles, {}, [](const Tile& tile) { return tile.place.y; });
    const float more = std::max(0.f, high.place.y - low.place.y - (Lines - 1) * step);
    card->SetSizeDelta(card->SizeDelta() + engine::Vec2{0, more});
}

void PopupMenuOptions::OnStart() {
    Popup::OnStart();
    OnChildTouched("ButtonClose", [this] { Close(); });
    const bool isHorizontal = Settings::BaseGameSettings::Current().IsHorizontal;
    if (auto* panel = GetChildWidget<UI::ScrollRegion>("ItemsVirtualPosition"))
        panel->Mode = isHorizontal ? UITypes::ScrollDirection::Horizontal : UITypes::ScrollDirection::Vertical;
    if (Settings::MenuMetroServerSettings::Current().Rows.empty()) {
        engine::LogError(std::string("No se han encontrado las propiedades en el admin para: ") + METRO_PROPERTIES);
        return;
    }
    if (auto* admin = GetChildButton("ButtonAdminMenu")) {
        admin->Object().SetActive(IGameClient::Current().IsPlayerAdmin());
        admin->OnTouched = Button::Callback(*this, [this](Button&) {
            IAdminMenu::Current().Open(true);
            Close();
        });
    }
    engine::SceneObject* const content = GetChildSceneObject("ItemsVirtualPosition/Content");
    if (!menuOptionWidget_ || !content) return;
    std::vector<engine::Vec2> places;
    for (const Tile& tile : PlaceTiles()) {
        engine::SceneObject& object = InstantiateObject(*menuOptionWidget_, content, tile.place);
        if (auto* widget = object.Get<MenuOptionWidget>()) widget->Init(*this, *tile.cell, FindGrid().offset.x);
        places.push_back(tile.place);
    }
    content->Transform().SetLocalPosition(-MiddleOf(places));
    if (auto* layer = Get<SortingLayer>()) layer->UpdateSortingLayers();
    UpdateSortingOrder();
}

/// Of all tiles for this screen and player, guests or not.
int PopupMenuOptions::GetNumSpaces(const Rows& rows) {
    int spaces = 0;
    for (const auto& row : rows)
        for (const auto& cell : row.Elements)
            if (cell.IsPlatformValid() && cell.IsValidScene() && cell.IsAdminValid())
                spaces += cell.ColumnSize * cell.RowSize;
    return spaces;
}

std::vector<PopupMenuOptions::Tile> PopupMenuOptions::PlaceHorizontal(const Rows& rows, const Grid& grid) {
    const int perRow = int(std::ceil(float(GetNumSpaces(rows)) / float(rows.size())));
    const float rowStep = rows.size() > 1 ? std::abs(2 * grid.first.y) / float(rows.size() - 1) : 0;
    std::vector<Tile> tiles;
    engine::Vec2 place = grid.first;
    int used = 0;
    for (const auto& row : rows) {
        for (const auto& cell : row.Elements) {
            if (!cell.IsValid()) continue;
            // A wide tile stands in the middle of its columns.
            const float half = grid.offset.x * 0.5f * float(cell.ColumnSize - 1);
            place.x += half;
            tiles.push_back({&cell, place});
            used += cell.ColumnSize;
            place.x += grid.offset.x + half;
            if (used < perRow) continue;
            used = 0;
            place = {grid.first.x, place.y - rowStep};
        }
    }
    return tiles;
}

std::vector<PopupMenuOptions::Tile> PopupMenuOptions::PlaceVertical(const Rows& rows, const Grid& grid) {
    const std::size_t perColumn = std::max<std::size_t>(1, rows.front().Elements.size());
    std::vector<Tile> tiles;
    for (const auto& row : rows)
        for (const auto& cell : row.Elements) {
            if (!cell.IsValid()) continue;
            const auto column = float(tiles.size() / perColumn), line = float(tiles.size() % perColumn);
            tiles.push_back({&cell, grid.first + engine::Vec2{column * grid.offset.y, -line * grid.offset.y}});
        }
    return tiles;
}

void PopupMenuOptions::Close() {
    IGameClient::Current().SaveUserSettings();
    Popup::Close();
}

}  // namespace KestrowLib
