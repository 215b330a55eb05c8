#pragma once

#include <string>
#include <string_view>

namespace KestrowLib {

/// What a player has written, or is called, such that it stays in its own line: without breaks and other signs that
/// can't be seen, without towers of accents, and not endless.
std::string CleanWords(std::string_view words, std::size_t longest = 1000);

}  // namespace KestrowLib
