#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <iterator>
#include <optional>
#include <ranges>

#include "client/base/util/collections/comparison.h"
#include "engine/app/application.h"

namespace KestrowLib::Extensions::EnumerableExt {

/// For what may be missing: a pointer to a list, such as the answer of Value::If.
template <std::ranges::range Range>
bool IsNotNullNorEmpty(const Range* e) {
    return e && !std::ranges::empty(*e);
}
/// The elements, none for a missing list: for (const Value& mode : NullToEmpty(answer["modes"].If<ValueList>())) …
template <std::ranges::range Range>
auto NullToEmpty(const Range* e) {
    using Elements = std::ranges::subrange<std::ranges::iterator_t<const Range>>;
    return e ? Elements(*e) : Elements();
}

/// Folds the elements into one value: acc = f(acc, index, element).
template <std::ranges::range Range, class A, class Function>
A Aggregate(const Range& enumerable, A acc, Function f) {
    for (int index = 0; const auto& element : enumerable) acc = f(std::move(acc), index++, element);
    return acc;
}

/// The place of the first equal element; -1 when there is none. Also finds what is no number (NaN).
template <std::ranges::range Range>
int IndexOf(const Range& source, const std::ranges::range_value_t<Range>& value) {
    const auto isEqual = [&](const auto& element) {
        if constexpr (std::floating_point<std::ranges::range_value_t<Range>>)
            if (std::isnan(value)) return std::isnan(element);
        return element == value;
    };
    const auto found = std::ranges::find_if(source, isEqual);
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

namespace KestrowLib::EnumerableUtils {

/// One element, then those of a range: for (const Pawn* pawn : Cons(chosen, others)) … The range is begun only once the
/// first element has been passed.
template <std::ranges::forward_range Tail>
class Cons {
public:
    using Value = std::ranges::range_value_t<Tail>;

    Cons(Value head, const Tail& tail) : head_(std::move(head)), tail_(&tail) {}
    Cons(Value head, const Tail&& tail) = delete;  // it would be gone before the walk

    class Iterator {
    public:
        explicit Iterator(const Cons& cons) : cons_(&cons) {}
        Value operator*() const { return at_ ? **at_ : cons_->head_; }
        Iterator& operator++() {
            at_ = at_ ? std::ranges::next(*at_) : std::ranges::begin(*cons_->tail_);
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return at_ && *at_ == std::ranges::end(*cons_->tail_); }

    private:
        const Cons* cons_;
        std::optional<std::ranges::iterator_t<const Tail>> at_;  ///< none at the first element
    };
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    Value head_;
    const Tail* tail_;
};

}  // namespace KestrowLib::EnumerableUtils
