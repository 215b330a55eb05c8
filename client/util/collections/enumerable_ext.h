#pragma once

#include <algorithm>
#include <iterator>
#include <ranges>

#include "engine/app/application.h"

namespace KestrowLib::Extensions::EnumerableExt {

/// The place of the first equal element; -1 when there is none.
template <std::ranges::range Range>
int IndexOf(const Range& source, const std::ranges::range_value_t<Range>& value) {
    const auto found = std::ranges::find(source, value);
    return found == std::ranges::end(source) ? -1 : int(std::ranges::distance(std::ranges::begin(source), found));
}

/// Any element with equal chance; the default value of an empty range.
template <std::ranges::sized_range Range>
std::ranges::range_value_t<Range> PickRandom(const Range& e, engine::Random& random) {
    if (std::ranges::empty(e)) return {};
    return *std::next(std::ranges::begin(e), random.Below(int(std::ranges::size(e))));
}
template <std::ranges::sized_range Range>
std::ranges::range_value_t<Range> PickRandom(const Range& e) {
    return PickRandom(e, engine::Application::Current().Random());
}

}  // namespace KestrowLib::Extensions::EnumerableExt
