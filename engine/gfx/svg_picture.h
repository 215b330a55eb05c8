#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/vec.h"

namespace engine {

/// The text of an SVG, changed so that it is drawn at another scale on whole pixels.
struct SvgPicture {
    std::string text;
    int width = 0;  ///< in pixels, rounded up
    int height = 0;
    Vec2 size;  ///< exactly

    /// Nothing when it has no size.
    static std::optional<SvgPicture> Scale(std::string_view svg, float scale);
};

}  // namespace engine
