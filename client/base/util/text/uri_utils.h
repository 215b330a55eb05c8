#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "client/base/util/text/uri.h"

namespace Kestrow::SDK::UriExtensions::UriUtils {

/// Whether static content comes from an address of its own instead of the one that the settings name.
constexpr bool UseStaticCDN() { return false; }
/// The base address of the static content, from the service container.
std::string GetCDNUrl();
/// The base address without slashes at its end, for a path to follow.
std::string GetCDNRoot();

/// As Uri::Parse, but says in the log what it couldn't read. An empty text is simply none.
std::optional<Uri> TryParseUri(std::string_view uri);
/// The query as keys and values; a later key replaces an earlier one. Pieces without exactly one "=" are left out.
std::map<std::string, std::string> TryParseQueryArgs(const Uri& uri, bool unescape = true);

/// "+" becomes a blank, "%2B" a plus.
std::string UnescapeUriString(std::string_view str);
/// For one value: everything but letters, digits and "-._~" is escaped.
std::string EscapeDataString(std::string_view str);
/// For a whole address: the characters that divide it into parts stay.
std::string EscapeUriString(std::string_view str);
/// Only what no address can have; what is escaped already stays. Links of others come with blanks and braces.
std::string EscapeWhatIsLeft(std::string_view address);

}  // namespace Kestrow::SDK::UriExtensions::UriUtils
