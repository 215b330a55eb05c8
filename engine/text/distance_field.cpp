/*
 * Turns closed contours into bytes that tell how far each pixel is from the outline and on which
 * side. The constructor sizes a grid with a margin of the spread, then AddLine() lowers the
 * squared distance of pixels near each line and notes where rows cross it. Write() sums those
 * crossings from left to right to tell inside from outside.
 */
#include "engine/text/distance_field.h"

namespace engine {

DistanceField::DistanceField(const std::vector<std::vector<Vec2>>& contours, int scale, int spread) : spread_(spread) {
    Vec2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    for (const auto& contour : contours) {
        for (const Vec2 point : contour) {
            min = {std::min(min.x, point.x), std::min(min.y, point.y)};
            max = {std::max(max.x, point.x), std::max(max.y, point.y)};
        }
    }
    if (min.x >= max.x || min.y >= max.y) return;

    // For x from 0.25 to 1.5, scale 10 and spread 2, left is 0 and the width 17.
    left_ = int(std::floor(min.x * float(scale))) - spread;
    bottom_ = int(std::floor(min.y * float(scale))) - spread;
    width_ = int(std::ceil(max.x * float(scale))) + spread - left_;
    height_ = int(std::ceil(max.y * float(scale))) + spread - bottom_;
    distances_.assign(std::size_t(width_ * height_), float(spread * spread));
    // The extra column takes crossings to the right of the last pixel; Write() never reads it.
    turns_.assign(std::size_t((width_ + 1) * height_), 0);

    // From here on a pixel's middle has whole coordinates.
    const Vec2 origin{float(left_) + 0.5f, float(bottom_) + 0.5f};
    for (const auto& contour : contours) {
        for (std::size_t i = 0; i < contour.size(); ++i) {
            AddLine(contour[i] * float(scale) - origin, contour[(i + 1) % contour.size()] * float(scale) - origin);
        }
    }
}

void DistanceField::AddLine(Vec2 a, Vec2 b) {
    const Vec2 along = b - a;
    if (along == Vec2{}) return;
    // Divided by the squared length, so that the dot product in the loop is 0 at a and 1 at b.
    const Vec2 unit = along / along.SquaredLength();

    const auto first = [&](float p, float q) { return std::max(0, int(std::min(p, q)) - spread_); };
    const auto end = [&](float p, float q, int size) { return std::min(size, int(std::max(p, q)) + spread_ + 2); };
    const int firstX = first(a.x, b.x), endX = end(a.x, b.x, width_);
    for (int y = first(a.y, b.y); y < end(a.y, b.y, height_); ++y) {
        float* const row = &distances_[std::size_t(y * width_)];
        for (int x = firstX; x < endX; ++x) {
            const float toX = float(x) - a.x, toY = float(y) - a.y;
            // Chosen without std::min and std::clamp, whose references cost half of the speed.
            float t = toX * unit.x + toY * unit.y;
            t = t > 0 ? t : 0;
            t = t < 1 ? t : 1;
            const float missX = toX - t * along.x, missY = toY - t * along.y;
            const float distance = missX * missX + missY * missY, before = row[x];
            row[x] = distance < before ? distance : before;
        }
    }

    // Everything to the right of the line is one turn further inside, or outside.
    const int turn = a.y < b.y ? 1 : -1;
    // Rounding both ends up makes the range half open: y from 1 to 3 gives rows 1 and 2, so an
    // outline that passes upward through a corner is counted once there. A level line gives no
    // row, so along.y is never zero in the division.
    const int firstRow = int(std::ceil(std::min(a.y, b.y))), endRow = int(std::ceil(std::max(a.y, b.y)));
    for (int y = firstRow; y < endRow; ++y) {
        const float x = a.x + along.x * (float(y) - a.y) / along.y;
        turns_[std::size_t(y * (width_ + 1) + std::clamp(int(std::ceil(x)), 0, width_))] += turn;
    }
}

void DistanceField::Write(std::uint8_t* pixels, int rowLength) const {
    for (int y = 0; y < height_; ++y) {
        int winding = 0;
        for (int x = 0; x < width_; ++x) {
            winding += turns_[std::size_t(y * (width_ + 1) + x)];
            const float distance = std::sqrt(distances_[std::size_t(y * width_ + x)]) / float(spread_);
            // The outline is at 0.5. Half the spread inside gives 0.75, stored as 191; the full
            // spread outside gives 0. Winding other than zero is inside, so contours overlapping
            // in the same direction stay filled.
            const float value = 0.5f + (winding ? 0.5f : -0.5f) * std::min(distance, 1.f);
            pixels[y * rowLength + x] = std::uint8_t(std::lround(value * 255));
        }
    }
}

}  // namespace engine
