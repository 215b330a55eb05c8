#pragma once

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/gfx/sprite.h"

namespace KestrowLib {

/// What there is to collect and to win, with a tile for each. A tile is a line of the template, below "Tiles": it has a
/// PopupDoor, and is there as long as that is. A folder whose tile shows more than a picture and a number names a
/// template of its own there.
class PopupRewards : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupRewards>& type);

protected:
    void OnStart() override;
    void OnScreenSizeChanged() override;

private:
    /// As many beside each other as the screen has room for; the card ends below the last one.
    void Arrange();
    /// Neighbours differ in colour, and the first one with something to take has a frame.
    void PaintTiles();

    engine::Ref<Kestrow::SDK::UI::Layouts::GridLayoutGroup> tiles_;
    std::vector<std::shared_ptr<const engine::Sprite>> grounds_;  ///< of the pictures, in turn
};

}  // namespace KestrowLib
