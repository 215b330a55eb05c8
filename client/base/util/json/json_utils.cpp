/*
 * Lays out JSON in one pass over the characters, without parsing it, so broken JSON is formatted
 * too.
 */
#include "client/base/util/json/json_utils.h"

#include <algorithm>

namespace JsonUtils {

std::string FormatJson(std::string_view text) {
    std::string out;
    std::size_t depth = 0;
    bool inText = false, escaped = false;
    const auto newLine = [&] { out.append("\n").append(depth * 4, ' '); };

    for (const char c : text) {
        if (c == '"' && !escaped) inText = !inText;
        // A backslash escapes only when it isn't escaped itself: in "\\" the second one clears the
        // flag, and the quote after it ends the string.
        escaped = c == '\\' && !escaped;
        if (inText || c == '"') {
            out += c;
            continue;
        }
        if (c == '}' || c == ']') {
            // Depth is unsigned, so a surplus closing bracket has to leave it at 0 instead of
            // wrapping round.
            depth -= std::min<std::size_t>(depth, 1);
            newLine();
        }
        out += c;
        if (c == '{' || c == '[') ++depth;
        if (c == '{' || c == '[' || c == ',') newLine();
        if (c == ':') out += ' ';
    }
    return out;
}

}  // namespace JsonUtils
