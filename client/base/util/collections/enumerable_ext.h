#pragma once

#include <algorithm>
#include <iterator>
#include <ranges>

#include "client/base/util/collections/comparison.h"
#include "engine/app/application.h"

namespace KestrowLib::Extensions::EnumerableExt {

/// The place of the first equal element; -1 when there is none.
template <std::ranges::range Range>
int IndexOf(const Range& source, const std::ranges::range_value_t<Range>& value) {
    const auto found = std::ranges::find(source, value);
    return found == std::ranges::end(source) ? -1 : int(std::ranges::distance(std::ranges::begin(source), found));
}

/// The least element by a comparison of two, the first of equal ones; the default for an empty range only.
template <std::ranges::forward_range Range, class Compare>
std::ranges::range_value_t<Range> MinByOrDef(const Range& e, std::ranges::range_value_t<Range> def, Compare cmp) {
    const auto least = std::ranges::min_element(e, [&](const auto& a, const auto& b) { return cmp(a, b).IsLT(); });
    return least == std::ranges::end(e) ? def : *least;
}
/// By something that each element has.
template <std::ranges::forward_range Range, class Key>
std::ranges::range_value_t<Range> MinOnOrDef(const Range& e, std::ranges::range_value_t<Range> def, Key key) {
    return MinByOrDef(e, std::move(def), Comparison::On(std::move(key)));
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
