#pragma once

#include <functional>

namespace KestrowLib {

/// A sort order in the making: "|" lets the next one decide what the first leaves open, "~" turns one round. Online
/// friends first, then by name:
///   std::sort(friends.begin(), friends.end(), [](const Friend& a, const Friend& b) {
///       return (~Comparison::Of(a.isOnline, b.isOnline) | Comparison::Of(a.name, b.name)).IsLT();
///   });
class Comparison {
public:
    template <class T>
    static Comparison Of(const T& a, const T& b) {
        return Comparison(a < b ? -1 : b < a ? 1 : 0);
    }

    /// Compares two elements by something that each has: On(&Friend::name).
    template <class Key>
    static auto On(Key key) {
        return [key](const auto& a, const auto& b) { return Of(std::invoke(key, a), std::invoke(key, b)); };
    }

    bool IsLT() const { return order_ < 0; }
    int Ord() const { return order_; }

    Comparison operator~() const { return Comparison(-order_); }
    Comparison operator|(Comparison next) const { return order_ ? *this : next; }

private:
    explicit Comparison(int order) : order_(order) {}
    int order_;
};

}  // namespace KestrowLib
