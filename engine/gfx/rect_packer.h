#pragma once

#include <optional>
#include <vector>

namespace engine {

/// Finds room for small rectangles in a large one, for atlases. Packs tightest when the highest come first.
class RectPacker {
public:
    struct Spot {
        int x = 0, y = 0;
    };

    RectPacker(int width, int height);

    /// Lower left corner of the place given to a rectangle, or nothing when it doesn't fit any more.
    std::optional<Spot> Add(int width, int height);
    /// Height used so far.
    int UsedHeight() const;

private:
    struct Step {
        int x, y, width;
    };

    int width_;
    int height_;
    std::vector<Step> skyline_;  // upper edge of what is taken, from left to right
};

}  // namespace engine
