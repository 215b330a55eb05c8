#pragma once

#include <string_view>

#include "engine/text/text_style.h"

namespace engine {

/// The direction of the first letter that has one; Auto for digits and signs alone.
TextDirection DirectionOf(std::u16string_view text);

}  // namespace engine
