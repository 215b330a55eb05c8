#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

/// A picture in memory, ready for a texture: four bytes a pixel (red, green, blue, alpha), colours already multiplied
/// by alpha, the lowest row first. May be loaded on any thread.
struct Image {
    /// In pixels; larger files are refused. So are pictures of others from a smaller size on.
    static constexpr int MaxSide = 8192, MaxSideFromOutside = 4096;

    int width = 0;
    int height = 0;
    /// What the picture fills, from the upper left corner. An SVG seldom ends on a whole pixel.
    Vec2 content;
    std::vector<std::uint8_t> pixels;

    Image() = default;
    Image(int width_, int height_)
        : width(width_),
          height(height_),
          content(float(width_), float(height_)),
          pixels(std::size_t(width_) * height_ * 4) {}

    /// Reads PNG, JPEG or SVG; an SVG is drawn `scale` times its own size. Nothing, with a logged reason, when the file
    /// is missing or broken.
    static std::optional<Image> Load(const std::string& path, float scale = 1);
    /// The same for a file's content; `name` is for the log.
    static std::optional<Image> Decode(std::string_view file, const std::string& name, float scale = 1);
    /// For what isn't the game's own: reads PNG and JPEG alone, since an SVG can be made that is drawn for ever.
    /// Whatever the file holds, it is done soon and takes little more memory than the picture.
    static std::optional<Image> DecodeFromOutside(std::string_view file, const std::string& name);

    /// The content of a PNG file.
    std::optional<std::string> EncodePng() const;
    /// False, with a logged reason, when the file can't be written; an older one of that name stays as it was.
    bool SavePng(const std::string& path) const;

    std::uint8_t* At(int x, int y) { return &pixels[(std::size_t(y) * width + x) * 4]; }
    const std::uint8_t* At(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * 4]; }
};

}  // namespace engine
