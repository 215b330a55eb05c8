#pragma once

#include <string>
#include <string_view>

namespace JsonUtils {

/// A JSON text with line breaks and four blanks for each level, for people to read. The white space that it already has
/// stays.
std::string FormatJson(std::string_view text);

}  // namespace JsonUtils
