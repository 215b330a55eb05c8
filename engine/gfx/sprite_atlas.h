#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/gfx/sprite.h"

namespace engine {

struct SpriteAtlasOptions {
    /// Pixels of the screen for each pixel that the pictures were drawn in: SVGs come out sharp at this scale.
    float scale = 1;
    /// Of the pictures at their own size; the sprites keep their size in the world at every scale.
    float pixelsPerUnit = 100;
    /// Folder for the packed atlas, so that the next start needn't draw the pictures again. Empty: no cache.
    std::string cacheFolder;
};

/// All pictures of a folder and its sub-folders on as few textures as possible. A picture's name is its path below the
/// folder, without extension: "icons/coin".
///
/// An SVG says more about its sprite on its root element: data-pivot="0.5 0" (from the lower left, 0 to 1) and
/// data-borders="24 24 24 24" (left, bottom, right, top in its own pixels).
class SpriteAtlas {
public:
    /// Pictures that can't be read are logged and left out.
    static std::shared_ptr<SpriteAtlas> Load(const std::string& folder, const SpriteAtlasOptions& options = {});

    /// None when there is no such sprite. Names keep their case.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    /// In the order of their names.
    const std::vector<std::shared_ptr<const Sprite>>& Sprites() const { return sprites_; }
    const std::vector<std::shared_ptr<Texture>>& Textures() const { return textures_; }

private:
    std::vector<std::shared_ptr<const Sprite>> sprites_;
    std::vector<std::shared_ptr<Texture>> textures_;
};

}  // namespace engine
