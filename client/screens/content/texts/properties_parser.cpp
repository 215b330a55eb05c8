#include "client/screens/content/texts/properties_parser.h"

#include <algorithm>

#include "client/base/util/text/unicode_extensions.h"
#include "engine/culture/culture.h"

namespace KestrowLib::JavaPropertiesParser {
namespace {

constexpr std::string_view PROTECTED[] = {"\\=", "\\!", "\\\\r", "\\:", "\\#"};

void ReadLineBreaks(std::string& line) {
    for (std::size_t at = line.find("\\n"); at != std::string::npos; at = line.find("\\n", at + 1))
        line.replace(at, 2, "\n");
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    const std::size_t start = text.find_first_not_of(characters);
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(characters) - start + 1);
}

}  // namespace

std::vector<std::string_view> ToLines(std::string_view input) {
    std::vector<std::string_view> lines;
    for (std::size_t start = 0;;) {
        const std::size_t end = input.find('\n', start);
        lines.push_back(input.substr(start, end - start));
        if (end == std::string_view::npos) return lines;
        start = end + 1;
    }
}

std::string UnEscapeChars(std::string line) {
    const auto isProtected = [&](std::string_view sequence) { return line.find(sequence) != std::string::npos; };
    while (std::ranges::any_of(PROTECTED, isProtected)) line.erase(line.find('\\'), 1);
    return line;
}

engine::Table ToDiccionary(std::string_view input, std::string_view trimChars, bool keyToLower) {
    const std::string text = Kestrow::SDK::Extensions::UnicodeExtensions::FromUnicodeToString(input);
    engine::Table entries;
    for (const std::string_view rawLine : ToLines(text)) {
        if (rawLine.empty() || rawLine[0] == '#') continue;
        std::string line(rawLine);
        if (line.find('\\') != std::string::npos) {
            ReadLineBreaks(line);
            line = UnEscapeChars(std::move(line));
        }
        const std::size_t separator = line.find('=');
        if (separator == std::string::npos) continue;
        const std::string_view key = Trim(std::string_view(line).substr(0, separator), trimChars);
        entries.Set(keyToLower ? engine::Culture::Invariant().ToLower(key) : std::string(key),
                    Trim(std::string_view(line).substr(separator + 1), trimChars));
    }
    return entries;
}

}  // namespace KestrowLib::JavaPropertiesParser
