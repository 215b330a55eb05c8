#pragma once

#include <string>
#include <string_view>

/// Characters that arrive written out.
namespace Kestrow::SDK::Extensions::UnicodeExtensions {

/// Reads "\u00E9" as é; escapes with small letters stay as they are.
std::string FromUnicodeToString(std::string_view input);

/// Reads "&amp;", "&#65;" and "&#x41;"; what is no reference to a character stays.
std::string FromHtmlEncodeToString(std::string_view input);

}  // namespace Kestrow::SDK::Extensions::UnicodeExtensions
