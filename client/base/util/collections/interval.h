#pragma once

#include <string>

#include "engine/culture/culture.h"

namespace KestrowLib {

enum class IntervalBounds { Open, Closed };

/// All values from one to another; a closed end belongs to it: Interval(0, 99999).Contains(value).
template <class T>
class Interval {
public:
    Interval(T min, T max, IntervalBounds minBound = IntervalBounds::Closed,
             IntervalBounds maxBound = IntervalBounds::Closed)
        : min_(std::move(min)), max_(std::move(max)), minBound_(minBound), maxBound_(maxBound) {}

    const T& Min() const { return min_; }
    const T& Max() const { return max_; }

    bool Contains(const T& value) const { return ContainsMin(value) && ContainsMax(value); }
    /// Each end by itself.
    bool ContainsMin(const T& value) const {
        return minBound_ == IntervalBounds::Closed ? min_ <= value : min_ < value;
    }
    bool ContainsMax(const T& value) const {
        return maxBound_ == IntervalBounds::Closed ? value <= max_ : value < max_;
    }

    /// "[0..99999]", with "(" and ")" at open ends.
    std::string ToString() const {
        const engine::Culture culture = engine::Culture::Invariant();
        return (minBound_ == IntervalBounds::Closed ? "[" : "(") + culture.Format(min_) + ".." + culture.Format(max_) +
               (maxBound_ == IntervalBounds::Closed ? "]" : ")");
    }

private:
    T min_, max_;
    IntervalBounds minBound_, maxBound_;
};

}  // namespace KestrowLib
