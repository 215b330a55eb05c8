#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"

namespace engine {

/// "#RRGGBB" or "#RRGGBBAA", as tags and the servers write colours.
std::optional<Color> ReadColor(std::string_view text);

/// What the tags around a piece of text say. What they leave open comes from the text's style.
struct RichTextSpan {
    int start = 0;  ///< in UTF-16 units of the plain text; it ends where the next one starts
    std::optional<Color> color;
    std::optional<float> size;
    bool bold = false;
    bool italic = false;
};

/// A text with its tags taken out and its control characters replaced. Always has a span, at 0. What only looks like a
/// tag stays in the text.
struct RichText {
    std::u16string plain;
    std::vector<RichTextSpan> spans;

    void Parse(std::string_view text);
    /// Takes the text as it is, tags and all.
    void SetLiteral(std::string_view text);
};

}  // namespace engine
