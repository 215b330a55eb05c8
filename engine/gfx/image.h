#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// A picture in memory, ready for a texture: four bytes a pixel (red, green, blue, alpha), colours already multiplied
/// by alpha, the bottom row first. Pictures may be loaded on any thread.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(std::size_t(width) * height * 4) {}

    /// Reads PNG, JPEG or SVG; an SVG is drawn `scale` times its own size. Nothing, with a logged reason, when the file
    /// is missing or broken.
    static std::optional<Image> Load(const std::string& path, float scale = 1);
    /// The same for a file's content; `name` is for the log.
    static std::optional<Image> Decode(std::span<const std::uint8_t> file, const std::string& name, float scale = 1);

    /// Writes beside the file, then renames over it. False, with a logged reason, when that fails.
    bool SavePng(const std::string& path) const;

    std::uint8_t* At(int x, int y) { return &pixels[(std::size_t(y) * width + x) * 4]; }
    const std::uint8_t* At(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * 4]; }
};

}  // namespace engine
