#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

/// A shape as the distance of each pixel's middle from its edge, in pixels, positive inside.
class DistanceField {
public:
    /// The closed chains of lines around the shape, `scale` pixels for a length of 1. Distances are known up to
    /// `spread` pixels from the edge, and the picture reaches that far.
    DistanceField(const std::vector<std::vector<Vec2>>& contours, int scale, int spread);

    int Width() const { return width_; }  ///< 0 for a shape without any area
    int Height() const { return height_; }
    int Left() const { return left_; }  ///< of the lower left corner, in pixels from the point (0, 0)
    int Bottom() const { return bottom_; }

    /// As bytes from the lowest row up: 0 is `spread` pixels outside, 255 as far inside.
    void Write(std::uint8_t* pixels, int rowLength) const;

private:
    void AddLine(Vec2 a, Vec2 b);

    int spread_;
    int left_ = 0, bottom_ = 0, width_ = 0, height_ = 0;
    std::vector<float> distances_;  // squared, without sign
    std::vector<int> turns_;        // change of the winding number from one pixel to the next; one more for each row
};

}  // namespace engine
