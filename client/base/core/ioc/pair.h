#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

namespace Kestrow::SDK::Containers {

/// 32-bit floats as keys of a map: compared exactly, and both zeros are one key.
struct FloatComparer {
    bool operator()(float x, float y) const { return x == y; }
    std::size_t operator()(float x) const { return std::uint32_t(GetHashCode(x)); }

    static std::int32_t GetHashCode(float x) {
        return x == 0 || std::isnan(x) ? 0 : std::bit_cast<std::int32_t>(x);  // equal values must hash alike
    }
};

/// The hash of one part of a Pair or Tuple3.
template <class T>
std::int32_t HashOf(const T& value) {
    if constexpr (std::is_same_v<T, float>) {
        return FloatComparer::GetHashCode(value);
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        const auto bits = std::uint64_t(value);
        return std::int32_t(sizeof(T) == 8 ? std::uint32_t(bits) ^ std::uint32_t(bits >> 32) : std::uint32_t(bits));
    } else {
        return std::int32_t(std::hash<T>()(value));
    }
}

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

    A first_;
    B second_;
};

/// Two values to fill in place. It is no key: nothing compares it.
template <class A, class B>
struct PairMutable {
    A First{};
    B Second{};
};

/// Three values, equal when all of them are.
template <class A, class B, class C>
struct Tuple3 {
    A First{};
    B Second{};
    C Third{};

    bool operator==(const Tuple3&) const = default;
    std::int32_t GetHashCode() const {
        return std::int32_t(std::uint32_t(HashOf(First)) + std::uint32_t(HashOf(Second)) +
                            std::uint32_t(HashOf(Third)));
    }
};

}  // namespace Kestrow::SDK::Containers

template <class A, class B>
struct std::hash<Kestrow::SDK::Containers::Pair<A, B>> {
    std::size_t operator()(const Kestrow::SDK::Containers::Pair<A, B>& pair) const {
        return std::size_t(std::uint32_t(pair.GetHashCode()));
    }
};
