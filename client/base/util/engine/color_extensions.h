#pragma once

#include <string>
#include <string_view>

#include "engine/math/color.h"

/// Colours as texts of two hexadecimal digits for each channel.
namespace Kestrow::SDK::Extensions::ColorExtensions {

/// "RRGGBB": the alpha is left out.
std::string ColorToHex(const engine::Color& color);
/// "RRGGBB" or "RRGGBBAA". A text that can't be read is logged and gives the default.
engine::Color HexToColor(std::string_view hex, const engine::Color& defaultColor);
/// A colour with "#" or "0x" in front; an empty text gives the default and no line in the log.
engine::Color HexToColorHTML(std::string_view hex, const engine::Color& defaultColor);
std::string_view TrimHexColor(std::string_view hex);

/// Whether the two are the same once each channel is a byte.
bool EqualBytes(const engine::Color& a, const engine::Color& b);

/// Keeps the alpha; 0 is black, 1 the same colour.
engine::Color MakeDarker(const engine::Color& color, float factor);

}  // namespace Kestrow::SDK::Extensions::ColorExtensions
