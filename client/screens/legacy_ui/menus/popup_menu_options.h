#pragma once

#include <memory>
#include <vector>

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/settings/server/menu_metro_server_settings.h"

namespace KestrowLib {

/// The options menu of the older screens: tiles that the server describes, see MenuOptionWidget. The places of the
/// first and the second tile are those of the children "PosFirst" and "PosSecond", on upright screens
/// "PosFirstVertical" and "PosSecondVertical".
class PopupMenuOptions : public Popup {
public:
    using Rows = std::vector<Settings::MetroPropertiesRowHash>;

    static constexpr const char* METRO_PROPERTIES = "metro_properties_v2";

    static void Describe(engine::ClassBuilder<PopupMenuOptions>& type);

    /// Saves what the player has set.
    void Close() override;

    struct Tile {
        const Settings::MetroPropertiesCellHash* cell;
        engine::Vec2 place;
    };
    struct Grid {
        engine::Vec2 first;   ///< place of the first tile
        engine::Vec2 offset;  ///< to the right and down
    };
    // Where the tiles stand, of those that belong in the menu here and now.
    static std::vector<Tile> PlaceHorizontal(const Rows& rows, const Grid& grid);
    static std::vector<Tile> PlaceVertical(const Rows& rows, const Grid& grid);

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    std::vector<Tile> PlaceTiles() const;
    static int GetNumSpaces(const Rows& rows);
    engine::Vec2 PlaceOf(const char* child) const;
    Grid FindGrid() const;

    std::shared_ptr<engine::SceneObject> menuOptionWidget_;
};

}  // namespace KestrowLib
