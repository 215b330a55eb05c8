#pragma once

#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <type_traits>
#include <utility>

namespace Kestrow::SDK::Containers {

/// Two values that serve as one key: equal by value, and two NaN are equal.
template <class A, class B>
class Pair {
public:
    Pair(A first, B second) : first_(std::move(first)), second_(std::move(second)) {}

    const A& First() const { return first_; }
    const B& Second() const { return second_; }

    friend bool operator==(const Pair& a, const Pair& b) {
        return IsSame(a.first_, b.first_) && IsSame(a.second_, b.second_);
    }
    std::int32_t GetHashCode() const { return HashOf(first_) ^ HashOf(second_); }

private:
    template <class T>
    static bool IsSame(const T& a, const T& b) {
        if constexpr (std::is_floating_point_v<T>)
            return a == b || (std::isnan(a) && std::isnan(b));
        else
            return a == b;
    }

    template <class T>
    static std::int32_t HashOf(const T& value) {
        if constexpr (std::is_same_v<T, float>) {
            if (value == 0 || std::isnan(value)) return 0;  // equal values must hash alike: both zeros, every NaN
            std::int32_t bits;
            std::memcpy(&bits, &value, sizeof bits);
            return bits;
        } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
            const auto bits = std::uint64_t(value);
            return std::int32_t(sizeof(T) == 8 ? std::uint32_t(bits) ^ std::uint32_t(bits >> 32) : std::uint32_t(bits));
        } else {
            return std::int32_t(std::hash<T>()(value));
        }
    }

    A first_;
    B second_;
};

}  // namespace Kestrow::SDK::Containers

template <class A, class B>
struct std::hash<Kestrow::SDK::Containers::Pair<A, B>> {
    std::size_t operator()(const Kestrow::SDK::Containers::Pair<A, B>& pair) const {
        return std::size_t(std::uint32_t(pair.GetHashCode()));
    }
};
