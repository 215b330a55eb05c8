#pragma once

#include "client/features/rewards/popup_with_tiles.h"
#include "engine/gfx/sprite.h"

namespace KestrowLib {

/// What there is to collect and to win, with a tile for each. A tile is a line of the template, below "Tiles": it has a
/// PopupDoor, and is there as long as that is. A folder whose tile shows more than a picture and a number names a
/// template of its own there.
class PopupRewards : public PopupWithTiles {
public:
    static void Describe(engine::ClassBuilder<PopupRewards>& type);

protected:
    void OnStart() override;

private:
    void Arrange();
    /// Neighbours differ in colour, and the first one with something to take has a frame.
    void PaintTiles();

    std::vector<std::shared_ptr<const engine::Sprite>> grounds_;  ///< of the pictures, in turn
};

}  // namespace KestrowLib
