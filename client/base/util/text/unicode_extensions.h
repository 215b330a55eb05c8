#pragma once

#include <string>
#include <string_view>

namespace Kestrow::SDK::Extensions::HttpUtility {
/// Reads "&amp;", "&#65;" and "&#x41;"; what is no reference to a character stays.
std::string HtmlDecode(std::string_view s);
}  // namespace Kestrow::SDK::Extensions::HttpUtility

/// Characters that arrive written out.
namespace Kestrow::SDK::Extensions::UnicodeExtensions {

/// Reads "\u00E9" as é; escapes with small letters stay as they are.
std::string FromUnicodeToString(std::string_view input);

inline std::string FromHtmlEncodeToString(std::string_view input) { return HttpUtility::HtmlDecode(input); }

}  // namespace Kestrow::SDK::Extensions::UnicodeExtensions
