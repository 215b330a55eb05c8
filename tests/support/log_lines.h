#pragma once

#include <algorithm>
#include <string_view>

namespace test_support {

/// A line of the log without the calls that led to it, which the game names at its end: "… at Board::Step < main".
inline std::string_view WithoutCalls(std::string_view line) {
    const std::size_t calls = std::max(line.rfind(" at ") + 1, line.rfind(" as ") + 1);  // 0: there are none
    return calls > 0 && line.find(" < ", calls) != line.npos ? line.substr(0, calls - 1) : line;
}

}  // namespace test_support
