#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/gfx/sprite.h"

namespace engine {

/// Sprites of one texture by their names: those of a bundle, or cut from a picture while the game runs.
///
/// The file "collections/shop.json", beside which the picture "collections/shop.png" lies:
///
///     {"texture": "shop", "pixelsPerUnit": 2, "shader": "glow",
///      "sprites": [{"name": "coin", "rect": [0, 0, 64, 64],       in pixels from the lower left corner
///                   "pivot": [0.5, 0], "borders": [8, 8, 8, 8]}]}
class SpriteCollection : public virtual Tracked {
public:
    using Sprites = std::vector<std::shared_ptr<const Sprite>>;

    explicit SpriteCollection(std::string name, Sprites sprites = {})
        : name_(std::move(name)), sprites_(std::move(sprites)) {}
    /// None, with a logged reason, when the file or its picture can't be read. A sprite that doesn't lie within the
    /// picture is logged and left out.
    static std::shared_ptr<SpriteCollection> Load(const std::string& path);

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    /// In the order of the file.
    const Sprites& Definitions() const { return sprites_; }
    /// None when there is no such sprite. Names keep their case.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    bool Contains(std::string_view name) const { return Find(name) != nullptr; }
    void Add(std::shared_ptr<const Sprite> sprite) { sprites_.push_back(std::move(sprite)); }

    /// Of what its sprites are drawn with; empty for the usual one.
    const std::string& Shader() const { return shader_; }

private:
    std::string name_;
    std::string shader_;
    Sprites sprites_;
};

/// Of a bundle that is open now, see ContentBundle. None when no collection in them has it.
std::shared_ptr<const Sprite> FindBundledSprite(std::string_view name);

}  // namespace engine
