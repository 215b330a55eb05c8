/*
 * Adds up the item sizes once into running ends, which IndexAt searches by bisection and the other
 * lookups read by index. The stored ends leave out the leading padding. PlaceOf doesn't check its
 * index, so it needs a line that was laid out and holds that item.
 */
#include "client/screens/views/kit/scroll_line.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Kestrow::SDK::UI {
namespace {

constexpr float TrailingBias = 1.00001f;

}  // namespace

void ScrollLine::LayOut(std::vector<float> sizes, float leading, float spacing, float endlessFor) {
    leading_ = leading;
    spacing_ = spacing;
    const std::size_t count = sizes.size();
    groupLength_ = std::accumulate(sizes.begin(), sizes.end(), spacing * float(count));
    first_ = 0;
    std::size_t copies = 1;
    if (endlessFor >= 0) {
        // Sizes 100 and 50 with spacing 10 make a group of 160. Seen through 400, that gives more
        // = ceil(3 / 2) = 2, so 7 copies, the middle one beginning at item 6.
        const float group = groupLength_ - spacing;
        const bool isShort = group > 0 && group < endlessFor;
        const int more = isShort ? int(std::ceil(std::ceil(endlessFor / group) / 2)) : 0;
        first_ = int(count) * (more + 1);
        copies = std::size_t(2 * more + 3);
    }
    sizes_.clear();
    ends_.clear();
    float end = 0;
    for (std::size_t i = 0; i < count * copies; ++i) {
        sizes_.push_back(sizes[i % count]);
        ends_.push_back(end += sizes_.back() + (i > 0 ? spacing : 0));
    }
}

int ScrollLine::IndexAt(float position) const {
    const float bias = leading_ != 0 ? TrailingBias : 0;
    const auto isBefore = [&](float end) { return end + leading_ < position + bias; };
    return std::min(int(std::ranges::partition_point(ends_, isBefore) - ends_.begin()), Last());
}

float ScrollLine::PositionOf(int index, ScrollViewItemPosition pivot) const {
    if (ends_.empty()) return 0;
    index = std::max(index, 0);
    if (index == 0 && pivot == ScrollViewItemPosition::Previous) return 0;
    if (index >= int(ends_.size())) return ends_.size() < 2 ? 0 : ends_[ends_.size() - 2];
    if (pivot == ScrollViewItemPosition::Next) return ends_[std::size_t(index)] + leading_;
    // The start of the item: with ends 100 and 160, spacing 10 and leading 20, item 1 starts at
    // 130.
    return ends_[std::size_t(index - 1)] + spacing_ + leading_;
}

ScrollLine::Place ScrollLine::PlaceOf(int index) const {
    const float size = sizes_[std::size_t(index)];
    return {leading_ + ends_[std::size_t(index)] - size, size};
}

}  // namespace Kestrow::SDK::UI
