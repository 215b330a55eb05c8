#pragma once

#include <cstdint>

#include "engine/gfx/texture.h"

/// What pictures take in memory. Formats go by the numbers that content lists have for them.
namespace Kestrow::SDK::Graphics::TextureExtensions {

int BitsPerPixel(int format);
inline std::int64_t GetSize(int format, int width, int height) {
    return std::int64_t(BitsPerPixel(format)) * width * height / 8;
}
std::int64_t GetSize(const engine::Texture& texture);

}  // namespace Kestrow::SDK::Graphics::TextureExtensions
