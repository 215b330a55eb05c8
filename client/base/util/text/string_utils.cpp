/*
 * Small helpers that check, format and create text. Formatting and capitals follow the current
 * culture, and the digits of a new identifier come from the random source of the running
 * application.
 */
#include "client/base/util/text/string_utils.h"

#include <algorithm>
#include <array>

#include "client/base/core/extensions/misc_ext.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/culture/regex.h"
#include "engine/culture/unicode.h"

namespace KestrowLib {

bool StringUtils::IsShortUrl(std::string_view url) {
    static constexpr std::array Shorteners = {"bit.ly", "goo.gl", "tinyurl.com", "ow.ly", "is.gd", "buff.ly"};
    return std::any_of(Shorteners.begin(), Shorteners.end(),
                       [&](const char* host) { return Extensions::MiscExt::ContainsIgnoreCase(url, host); });
}

std::string StringUtils::ToSafeString(const engine::Value& value) {
    return value.IsNothing() ? "null" : engine::Culture::Current().Format(value);
}

std::string StringUtils::Capitalize(std::string_view s) {
    // The first visible character can be longer than one byte, so its end is looked up; an empty
    // text has none to look up.
    const std::size_t first = s.empty() ? 0 : engine::VisibleCharacterEnd(s, 0);
    return engine::Culture::Current().ToUpper(s.substr(0, first)).append(s.substr(first));
}

std::string StringUtils::NewGuid() {
    constexpr std::string_view Digits = "0123456789abcdef";
    // Each x becomes a random digit, 30 in all. The fixed 4 and a mark a random (version 4) UUID.
    std::string guid = "xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
    for (char& c : guid)
        if (c == 'x') c = Digits[std::size_t(engine::Application::Current().Random().Below(16))];
    return guid;
}

bool Utils::ValidateEmail(std::string_view email) {
    static const engine::Regex address(R"([A-Z0-9a-z._%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,4})");
    return address.IsMatch(email);
}

}  // namespace KestrowLib
