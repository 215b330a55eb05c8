#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

/// Texts are UTF-8 everywhere; limits and positions of the game count UTF-16 units. What isn't valid UTF-8 or UTF-16
/// reads as U+FFFD, never as an error.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::size_t Utf16Length(std::string_view text);

/// End of the visible character (a letter with its accents, a whole emoji) that begins at a byte of the text.
std::size_t VisibleCharacterEnd(std::string_view text, std::size_t start);

/// The longest beginning with at most `limit` UTF-16 units that doesn't split a visible character.
std::string_view CutToUtf16Length(std::string_view text, std::size_t limit);

/// Without the blanks, tabs and line breaks at both ends.
std::string_view Trim(std::string_view text);

/// The text with the letters folded so that texts that differ in case alone become equal, in any language.
std::string FoldCase(std::string_view text);

}  // namespace engine
