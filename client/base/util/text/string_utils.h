#pragma once

#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace KestrowLib::StringUtils {

/// Whether the address is that of a service that shortens links.
bool IsShortUrl(std::string_view url);

/// The value as text, "null" for nothing.
std::string ToSafeString(const engine::Value& value);

/// The first letter as a capital one.
std::string Capitalize(std::string_view s);

/// A name that nothing else has: "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewGuid();

}  // namespace KestrowLib::StringUtils

namespace KestrowLib::Utils {
/// Whether an e-mail address occurs in the text.
bool ValidateEmail(std::string_view email);
}  // namespace KestrowLib::Utils
