#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace engine {

struct Sprite;
class Texture;

/// All pictures of a folder and its sub-folders, on as few textures as possible. A picture's name is that of its file
/// without extension. The folder's file "sprites.json" says more about those that need it; lengths are in pixels of the
/// picture at its own size:
///
///     {"card": {"borders": [40, 40, 40, 40]},        left, bottom, right, top
///      "pawn": {"pivot": [0.5, 0]},                  from the lower left, 0 to 1; else the centre
///      "table": {"pixelsPerUnit": 0.2},              else the options'
///      "fence": {"tiled": true}}                     repeats without a seam
class SpriteAtlas {
public:
    struct Options {
        /// Pixels of the screen for each pixel of an SVG at its own size: then it is sharp. Sprites keep their size in
        /// units at any scale.
        float scale = 1;
        float pixelsPerUnit = 1;
        /// A file that keeps the drawn pictures, so that the next start needn't draw them again. Empty: none.
        std::string cacheFile;
    };

    /// Pictures that can't be read are logged and left out.
    SpriteAtlas(const std::string& folder, const Options& options);

    /// None when there is no such sprite. Names keep their case.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    /// In the order of their names.
    const std::vector<std::shared_ptr<const Sprite>>& Sprites() const { return sprites_; }
    const std::vector<std::shared_ptr<const Texture>>& Textures() const { return textures_; }

private:
    std::vector<std::shared_ptr<const Sprite>> sprites_;
    std::vector<std::shared_ptr<const Texture>> textures_;
    std::jthread saving_;  // of the cache file, which the first frame needn't wait for
};

}  // namespace engine
