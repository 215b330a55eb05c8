/*
 * Works out how many bytes a picture takes from its format number and its dimensions. A texture of
 * the engine is first mapped to one of two format numbers, whose bits per pixel come from the
 * table, and the header's GetSize multiplies them out. TextureSharedPointer reports the result as
 * its size.
 */
#include "client/screens/content/downloads/texture_extensions.h"

#include <algorithm>
#include <vector>

namespace Kestrow::SDK::Graphics {
namespace {

constexpr int OneByte = 1, FourBytes = 4;  // the two formats of this program's own textures

struct TextureFormats {
    int bits;
    std::vector<int> formats;
};

// Grouped by bits per pixel; a format number should stand in one row, since the search takes the
// first match.
const std::vector<TextureFormats>& AllFormats() {
    static const std::vector<TextureFormats> all = {{8, {OneByte, 31, 43, 44}},
                                                    {16, {2, 7, 9, 13, 15, 33}},
                                                    {24, {3}},
                                                    {64, {17, 19}},
                                                    {128, {20}},
                                                    {6, {30, 49}},
                                                    {12, {32, 34, 45, 48}},
                                                    {4, {41, 42, 50}},
                                                    {13, {46}},
                                                    {2, {51}},
                                                    {1, {52, 53}}};
    return all;
}

}  // namespace

int TextureExtensions::BitsPerPixel(int format) {
    for (const auto& [bits, formats] : AllFormats())
        if (std::ranges::find(formats, format) != formats.end()) return bits;
    // Formats without a row count as 32 bits, and FourBytes relies on that: 4 is in no row.
    return 32;
}

std::int64_t TextureExtensions::GetSize(const engine::Texture& texture) {
    // A Color texture of 256 x 256 gives 32 * 256 * 256 / 8 = 262144 bytes; with another format it
    // counts as 65536.
    const int format = texture.Format() == engine::TextureFormat::Color ? FourBytes : OneByte;
    return GetSize(format, texture.Width(), texture.Height());
}

}  // namespace Kestrow::SDK::Graphics
