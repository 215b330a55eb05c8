#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/listed.h"
#include "engine/base/tracked.h"
#include "engine/gfx/graphics_handle.h"

namespace engine {

struct Image;

enum class TextureFormat {
    Color,     ///< four bytes a pixel, colours multiplied by alpha
    Distance,  ///< one byte a pixel: glyphs
};

enum class TextureWrap { Clamp, Repeat };

/// A picture on the graphics side. The point (0, 0) is its lower left corner, and the first row of pixels is the
/// lowest.
class Texture : public virtual Tracked, public Listed<Texture> {
public:
    /// An empty one, to be filled by Update: an atlas.
    Texture(std::string name, TextureFormat format, int width, int height);
    Texture(std::string name, const Image& image);
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    /// PNG, JPEG or SVG, drawn `scale` times its own size. None, with a logged reason, when the file can't be read.
    static std::shared_ptr<Texture> Load(const std::string& path, float scale = 1);
    /// The texture of a packaged file or a bundle: "art/card" is art/card.png, .jpg or .svg. None when there is none.
    static std::shared_ptr<Texture> LoadPackaged(const std::string& path);
    /// One white pixel, to be tinted.
    static std::shared_ptr<Texture> White(std::string name = "White");

    /// In pixels, as far as this device can do and anybody should go.
    static int LargestSide();

    /// Replaces a rectangle that lies within the texture. Each row of `pixels` begins `rowLength` pixels after the one
    /// before; 0 = right after it.
    void Update(int x, int y, int width, int height, const std::uint8_t* pixels, int rowLength = 0);

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    int Width() const { return width_; }
    int Height() const { return height_; }
    TextureFormat Format() const { return format_; }
    std::size_t Bytes() const { return std::size_t(width_) * height_ * (format_ == TextureFormat::Color ? 4 : 1); }
    /// Clamped unless told otherwise.
    TextureWrap Wrap() const { return wrap_; }
    void SetWrap(TextureWrap wrap);

    const GraphicsHandle& Handle() const { return handle_; }

private:
    std::string name_;
    TextureFormat format_;
    TextureWrap wrap_ = TextureWrap::Clamp;
    int width_;
    int height_;
    GraphicsHandle handle_;
};

}  // namespace engine
