#include "client/base/util/engine/color_extensions.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/text/cipher_ext.h"

namespace Kestrow::SDK::Extensions::ColorExtensions {
namespace {

using engine::Color;

int ToByte(float channel) { return int(std::nearbyint(std::clamp(channel, 0.f, 1.f) * 255)); }

/// -1 when these aren't two hexadecimal digits.
int ParseByte(std::string_view digits) {
    int value = 0;
    const auto end = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    return digits.size() == 2 && digits[0] != '-' && end.ptr == digits.data() + 2 ? value : -1;
}

}  // namespace

std::string ColorToHex(const Color& color) {
    const char bytes[] = {char(ToByte(color.r)), char(ToByte(color.g)), char(ToByte(color.b))};
    return Converters::HexConverter::ToString({bytes, sizeof bytes});
}

Color HexToColor(std::string_view hex, const Color& defaultColor) {
    int channels[4] = {0, 0, 0, 255};
    const std::size_t count = hex.size() == 8 ? 4 : 3;
    for (std::size_t i = 0; i < count; ++i) {
        channels[i] = i * 2 < hex.size() ? ParseByte(hex.substr(i * 2, 2)) : -1;
        if (channels[i] >= 0) continue;
        Diagnostics::CoreLogger::Core().Warning()("Failed to convert hex string {0} to color: {1}", hex,
                                                  "it is no text of hexadecimal digits");
        return defaultColor;
    }
    return {channels[0] / 255.f, channels[1] / 255.f, channels[2] / 255.f, channels[3] / 255.f};
}

Color HexToColorHTML(std::string_view hex, const Color& defaultColor) {
    return hex.empty() ? defaultColor : HexToColor(TrimHexColor(hex), defaultColor);
}

std::string_view TrimHexColor(std::string_view hex) {
    if (hex.starts_with("0x")) return hex.substr(2);
    return hex.substr(std::min(hex.find_first_not_of('#'), hex.size()));
}

bool EqualBytes(const Color& a, const Color& b) { return ColorToHex(a) == ColorToHex(b) && ToByte(a.a) == ToByte(b.a); }

Color MakeDarker(const Color& color, float factor) {
    const float kept = std::clamp(factor, 0.f, 1.f);
    return {color.r * kept, color.g * kept, color.b * kept, color.a};
}

}  // namespace Kestrow::SDK::Extensions::ColorExtensions
