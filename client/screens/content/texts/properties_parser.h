#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/value.h"

namespace KestrowLib {

/// Reads string tables: a line "key=text" for each entry, "#" at its very beginning for a comment. In a text, "\n" is a
/// line break and "\u00E9" a character (capital digits only). Lines without "=" say nothing; a later entry replaces an
/// earlier one of the same key.
namespace JavaPropertiesParser {

/// Texts by their keys, in order. The characters in `trimChars` are taken off both ends of keys and texts.
engine::Table ToDiccionary(std::string_view input, std::string_view trimChars = {}, bool keyToLower = false);
std::vector<std::string_view> ToLines(std::string_view input);
/// Takes out the backslashes with which other programs protect "=", "!", ":" and "#": the first of the line for each
/// that is found, wherever it stands.
std::string UnEscapeChars(std::string line);

}  // namespace JavaPropertiesParser

}  // namespace KestrowLib
