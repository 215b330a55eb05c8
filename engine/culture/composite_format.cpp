#include "engine/culture/composite_format.h"

#include <charconv>

#include "engine/culture/unicode.h"

namespace engine {
namespace {

constexpr int WidestPlace = 1000;

/// One place: what stands between the braces of "{0,6:N2}".
struct Place {
    std::size_t index = 0;
    int width = 0;  ///< negative: text to the left, blanks to the right
    std::string_view format;
};

std::optional<Place> ReadPlace(std::string_view text) {
    Place place;
    const std::size_t colon = std::min(text.find(':'), text.size());
    if (colon < text.size()) place.format = text.substr(colon + 1);
    const char* const end = text.data() + colon;
    const auto index = std::from_chars(text.data(), end, place.index);
    if (index.ec != std::errc()) return {};
    const char* next = std::find_if(index.ptr, end, [](char c) { return c != ' '; });
    if (next != end && *next == ',') {
        next = std::find_if(next + 1, end, [](char c) { return c != ' '; });
        const auto width = std::from_chars(next, end, place.width);
        if (width.ec != std::errc() || std::abs(place.width) > WidestPlace) return {};
        next = std::find_if(width.ptr, end, [](char c) { return c != ' '; });
    }
    return next == end ? std::optional(place) : std::nullopt;
}

void AppendPadded(std::string& out, const std::string& text, int width) {
    const std::size_t wanted = std::size_t(std::abs(width)), length = width ? Utf16Length(text) : 0;
    const std::size_t blanks = wanted > length ? wanted - length : 0;
    if (width > 0) out.append(blanks, ' ');
    out += text;
    if (width < 0) out.append(blanks, ' ');
}

[[noreturn]] void Fail(std::string_view format) {
    throw FormatException("The text can't be filled in: " + std::string(format));
}

}  // namespace

std::string FormatText(const Culture& culture, std::string_view format, std::span<const Value> arguments) {
    std::string out;
    out.reserve(format.size() + 16 * arguments.size());
    for (std::size_t i = 0; i < format.size();) {
        const std::size_t brace = std::min(format.find_first_of("{}", i), format.size());
        out += format.substr(i, brace - i);
        if (brace == format.size()) break;
        if (format.substr(brace + 1).starts_with(format[brace])) {
            out += format[brace];
            i = brace + 2;
            continue;
        }
        const std::size_t end = format.find('}', brace);
        if (format[brace] == '}' || end == format.npos) Fail(format);
        const auto place = ReadPlace(format.substr(brace + 1, end - brace - 1));
        if (!place || place->index >= arguments.size()) Fail(format);
        AppendPadded(out, culture.Format(arguments[place->index], place->format), place->width);
        i = end + 1;
    }
    return out;
}

std::optional<std::string> TryFormatText(const Culture& culture, std::string_view format,
                                         std::span<const Value> arguments) try {
    return FormatText(culture, format, arguments);
} catch (const FormatException&) {
    return {};
}

}  // namespace engine
