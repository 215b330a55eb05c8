/*
 * Places rectangles by a skyline, a row of steps that covers the full width without gaps. Add
 * tries the steps' left edges, takes the lowest resting height, the leftmost among equals, and
 * then raises the skyline there. Space shut in below a new step isn't offered again.
 */
#include "engine/gfx/rect_packer.h"

#include <algorithm>
#include <iterator>

namespace engine {

RectPacker::RectPacker(int width, int height) : width_(width), height_(height), skyline_{{0, 0, width}} {}

std::optional<RectPacker::Spot> RectPacker::Add(int width, int height) {
    std::optional<Spot> best;
    std::size_t bestStep = 0;
    for (std::size_t first = 0; first < skyline_.size() && skyline_[first].x + width <= width_; ++first) {
        int y = 0;
        for (std::size_t i = first; i < skyline_.size() && skyline_[i].x < skyline_[first].x + width; ++i) {
            y = std::max(y, skyline_[i].y);
        }
        if (y + height > height_ || (best && y >= best->y)) continue;
        best = Spot{skyline_[first].x, y};
        bestStep = first;
    }
    if (!best) return best;

    // The new step takes the place of those below it; the last of them may stick out to the right.
    const int right = best->x + width;
    auto next = skyline_.begin() + std::ptrdiff_t(bestStep);
    while (next != skyline_.end() && next->x + next->width <= right) next = skyline_.erase(next);
    // With steps 0 to 4 at height 5 and 4 to 10 at height 0, a 5 by 2 rectangle lands at (4, 0)
    // and leaves the last step from 9 to 10.
    if (next != skyline_.end() && next->x < right) {
        next->width -= right - next->x;
        next->x = right;
    }
    skyline_.insert(next, {best->x, best->y + height, width});
    return best;
}

int RectPacker::UsedHeight() const {
    const auto highest = std::max_element(skyline_.begin(), skyline_.end(), [](auto& a, auto& b) { return a.y < b.y; });
    return highest->y;
}

}  // namespace engine
