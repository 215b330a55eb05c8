#pragma once

#include <string>

#include "engine/math/color.h"
#include "engine/math/vec.h"

namespace engine {

/// Which point of a text lies where it is placed.
enum class TextAnchor {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

/// Auto follows the first letter that has a direction.
enum class TextDirection { Auto, LeftToRight, RightToLeft };

/// How a text looks. Lengths are in the units of whoever draws it.
struct TextStyle {
    std::string font = "main";  ///< a role of the FontLibrary
    float size = 25;
    Color color = Color::White();
    bool bold = false;
    bool italic = false;

    TextAnchor anchor = TextAnchor::MiddleCenter;
    TextDirection direction = TextDirection::Auto;
    Vec2 space;             ///< lines wrap at its width; 0 = they don't. Its height only counts for the best fit
    int maxLines = 0;       ///< 0 = no limit; what comes after isn't shown
    float lineSpacing = 1;  ///< from one base line to the next, in line heights

    /// Chooses the largest size from here up to `size` at which the text keeps within its space and lines; 0 = always
    /// `size`.
    float minSize = 0;

    float outlineWidth = 0;  ///< outwards; the atlas allows up to a tenth of the size
    Color outlineColor = Color::Black();

    /// Tags mean something: <color=#RRGGBB> or with alpha #RRGGBBAA, <b>, <i>, <size=30>, each with its end </color>.
    /// Turn it off for names, chat and whatever else players wrote.
    bool richText = true;

    bool operator==(const TextStyle&) const = default;
};

}  // namespace engine
