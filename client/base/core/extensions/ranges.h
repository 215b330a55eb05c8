#pragma once

#include <cmath>
#include <cstdint>
#include <numeric>
#include <ranges>
#include <vector>

/// Numbers and their limits, lists and their ends.
namespace KestrowLib::Extensions::MiscExt {

/// Takes a number from one range to its place in another one, also from outside the range.
inline float Remap(float value, float from1, float to1, float from2, float to2) {
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

inline bool NearEqual(double value, double other, double tolerance = 0.001) {
    return std::abs(value - other) < tolerance;
}

/// Both ends belong to it.
template <class Number>
constexpr bool InRange(Number value, Number a, Number b) {
    return a <= value && value <= b;
}
/// Whether the list has an element there.
template <std::ranges::sized_range List>
constexpr bool InRange(const List& l, std::int64_t index) {
    return index >= 0 && index < std::int64_t(std::ranges::size(l));
}

/// The default value of an empty list.
template <std::ranges::forward_range List>
std::ranges::range_value_t<List> GetFirstOrDefault(const List& l) {
    return std::ranges::empty(l) ? std::ranges::range_value_t<List>() : *std::ranges::begin(l);
}
template <std::ranges::bidirectional_range List>
std::ranges::range_value_t<List> GetLastOrDefault(const List& l) {
    return std::ranges::empty(l) ? std::ranges::range_value_t<List>() : *std::ranges::rbegin(l);
}

inline int Sum(const std::vector<int>& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }

}  // namespace KestrowLib::Extensions::MiscExt
