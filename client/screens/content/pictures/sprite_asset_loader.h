#pragma once

#include <memory>
#include <string>

#include "engine/base/delegate.h"
#include "engine/gfx/sprite_collection.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Sprites {

/// Atlases that don't come with the game, by their tags: content with that label, or else a bundle. None is kept alive
/// here, so that one lives for as long as somebody shows it.
class SpriteAssetLoader {
public:
    using Atlas = std::shared_ptr<const engine::SpriteCollection>;

    /// None when it isn't alive.
    static Atlas TryGetAtlasFromCache(const std::string& tag);
    /// None, with a line in the log, when nobody has it. Small screens get the variant with smaller pictures.
    static engine::Task<Atlas> LoadAtlasAsync(std::string tag);
    /// The same for whoever may die meanwhile.
    static void RequestAtlas(const std::string& tag, engine::Delegate<void(const Atlas&)> onLoaded);

private:
    struct Cache;
    static Cache& TheCache();
};

}  // namespace Kestrow::SDK::Sprites
