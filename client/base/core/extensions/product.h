#pragma once

#include <cstdint>
#include <limits>

namespace KestrowLib::Extensions::MiscExt {

/// Of numbers that a server says, however large they are: the largest or the smallest number in place of one beyond it.
constexpr std::int64_t Product(std::int64_t a, std::int64_t b) {
    std::int64_t product = 0;
    if (!__builtin_mul_overflow(a, b, &product)) return product;
    return (a < 0) == (b < 0) ? std::numeric_limits<std::int64_t>::max() : std::numeric_limits<std::int64_t>::min();
}

}  // namespace KestrowLib::Extensions::MiscExt
