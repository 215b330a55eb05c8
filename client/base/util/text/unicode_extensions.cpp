/*
 * Turns characters that arrive written out into UTF-8: backslash escapes through a pattern, HTML
 * references in one pass from left to right. HtmlDecode lets EntityAt find a reference, then hands
 * numbers to DecodeNumber and names to the table. Decoded text goes to the output and isn't read
 * again, so "&amp;lt;" ends as "&lt;".
 */
#include "client/base/util/text/unicode_extensions.h"

#include <charconv>
#include <optional>

#include "client/base/util/text/html_entities.h"
#include "engine/culture/number_text.h"
#include "engine/culture/regex.h"
#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Extensions {
namespace {

constexpr char32_t LastCharacter = 0x10FFFF;

bool IsHighSurrogate(char32_t code) { return code >= 0xD800 && code < 0xDC00; }
bool IsLowSurrogate(char32_t code) { return code >= 0xDC00 && code < 0xE000; }

// Takes all of the digits or nothing. from_chars accepts a minus sign, hence the check of the
// first character; it comes last because empty digits have already failed by then.
std::optional<std::int64_t> ParseHex(std::string_view digits) {
    std::int64_t number = 0;
    const char* const end = digits.data() + digits.size();
    const auto read = std::from_chars(digits.data(), end, number, 16);
    if (read.ec != std::errc() || read.ptr != end || digits[0] == '-') return {};
    return number;
}

/// The number in "#65" or "#x41", when it is that of a character or of half of one.
std::optional<char32_t> ParseNumber(std::string_view entity) {
    // Callers must pass at least two characters. "#x" alone leaves no digits, and ParseHex then
    // gives nothing.
    const bool isHex = entity[1] == 'x' || entity[1] == 'X';
    const auto number = isHex ? ParseHex(entity.substr(2)) : engine::ParseInt64(entity.substr(1));
    if (!number || *number <= 0 || *number > std::int64_t(LastCharacter)) return {};
    return char32_t(*number);
}

// Codes from 0x10000 on need two UTF-16 units: 0x1F600 less 0x10000 is 0xF600, which gives 0xD800
// + 0x3D and 0xDC00 + 0x200, so D83D DE00.
std::string ToText(char32_t code) {
    if (code < 0x10000) return engine::ToUtf8(std::u16string(1, char16_t(code)));
    code -= 0x10000;
    return engine::ToUtf8(std::u16string{char16_t(0xD800 + (code >> 10)), char16_t(0xDC00 + (code & 0x3FF))});
}

/// What stands between "&" and ";" at the start of the text; nothing when it doesn't begin so.
std::optional<std::string_view> EntityAt(std::string_view text) {
    // The search starts behind the "&" itself. Another "&" before the ";" means that this one
    // begins no reference: in "& b &lt;" only the second does.
    const std::size_t end = text.find_first_of(";&", 1);
    if (!text.starts_with('&') || end == text.npos || text[end] == '&') return {};
    return text.substr(1, end - 1);
}

/// The character that the number stands for, and the text after it. Some senders write the two halves of a character
/// one after the other.
struct Decoded {
    std::string character;
    std::string_view rest;
};
std::optional<Decoded> DecodeNumber(std::string_view entity, std::string_view rest) {
    const auto code = ParseNumber(entity);
    // The second half of a character means nothing without the first, which would have consumed it
    // below.
    if (!code || IsLowSurrogate(*code)) return {};
    if (!IsHighSurrogate(*code)) return Decoded{ToText(*code), rest};
    const auto next = EntityAt(rest);
    const auto low = next && next->size() >= 2 && next->starts_with('#') ? ParseNumber(*next) : std::nullopt;
    if (!low || !IsLowSurrogate(*low)) return {};
    // "&#55357;&#56832;" is D83D and DE00: 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. The 2 skips
    // the "&" and ";" around the second number.
    return Decoded{ToText(0x10000 + ((*code - 0xD800) << 10) + (*low - 0xDC00)), rest.substr(next->size() + 2)};
}

}  // namespace

std::string UnicodeExtensions::FromUnicodeToString(std::string_view input) {
    // Neighbours are read together: an emoji is written as two escapes.
    static const engine::Regex escapes(R"((?:\\[uU][0-9A-F]{4})+)");
    return escapes.Replace(input, [](const engine::Regex::Groups& groups) {
        std::u16string units;
        // Each escape takes six characters, and its digits start at the third. The pattern lets
        // only hexadecimal digits through, so ParseHex has an answer here.
        for (std::size_t at = 2; at < groups[0].size(); at += 6) units += char16_t(*ParseHex(groups[0].substr(at, 4)));
        return engine::ToUtf8(units);
    });
}

std::string HttpUtility::HtmlDecode(std::string_view s) {
    std::string out;
    while (!s.empty()) {
        const std::size_t ampersand = std::min(s.find('&'), s.size());
        out += s.substr(0, ampersand);
        s.remove_prefix(ampersand);
        const auto entity = EntityAt(s);
        if (!entity) {
            // Either the text is used up, or its "&" begins no reference. Copying that one
            // character keeps the loop moving.
            out += s.substr(0, 1);
            s.remove_prefix(std::min<std::size_t>(s.size(), 1));
            continue;
        }
        const std::string_view rest = s.substr(entity->size() + 2);
        if (entity->size() >= 2 && entity->starts_with('#')) {
            const auto decoded = DecodeNumber(*entity, rest);
            out += decoded ? decoded->character : "&";
            s = decoded ? decoded->rest : s.substr(2);
        } else {
            // Zero means that the name is unknown; the reference is then copied with its "&" and
            // ";".
            const char16_t character = HtmlEntities::Lookup(*entity);
            out += character ? ToText(character) : std::string(s.substr(0, entity->size() + 2));
            s = rest;
        }
    }
    return out;
}

}  // namespace Kestrow::SDK::Extensions
