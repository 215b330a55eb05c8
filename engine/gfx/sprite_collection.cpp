/*
 * Reads a packaged JSON file that cuts one picture into named sprites, and finds sprites by name.
 * Load gives up without a table, a texture name or the texture itself, but a bad entry in the list
 * costs just that entry. The sprites that Load adds share one texture. FindBundledSprite asks the
 * collections of the bundles in OpenBundles in turn and takes the first hit.
 */
#include "engine/gfx/sprite_collection.h"

#include <array>

#include "engine/assets/content_bundle.h"
#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

/// Of a list; `otherwise` when it isn't there or too short.
template <std::size_t Count>
std::array<float, Count> Numbers(const Value& value, std::array<float, Count> otherwise) {
    const auto* list = value.If<ValueList>();
    // A longer list is turned down as well: a pivot [1, 0, 0] gives the default.
    if (!list || list->size() != Count) return otherwise;
    for (std::size_t i = 0; i < Count; ++i) otherwise[i] = float((*list)[i].ToDouble());
    return otherwise;
}

std::shared_ptr<const Sprite> ReadSprite(const Table& data, const std::shared_ptr<const Texture>& texture,
                                         float pixelsPerUnit) {
    const auto* name = data["name"].If<std::string>();
    const auto [x, y, width, height] = Numbers<4>(data["rect"], {});
    // A missing rect is all zeros and fails on the width. Touching the edge is allowed: in a
    // picture 256 wide, x 200 fits with width 56 but not 57.
    const bool isWithin = x >= 0 && y >= 0 && width > 0 && height > 0 && x + width <= float(texture->Width()) &&
                          y + height <= float(texture->Height());
    if (!name || !isWithin) return nullptr;
    const auto sprite = std::make_shared<Sprite>();
    sprite->name = *name;
    sprite->texture = texture;
    sprite->rect = {x, y, width, height};
    const auto [pivotX, pivotY] = Numbers<2>(data["pivot"], {0.5f, 0.5f});
    sprite->pivot = {pivotX, pivotY};
    const auto [left, bottom, right, top] = Numbers<4>(data["borders"], {});
    sprite->borders = {left, bottom, right, top};
    const auto own = float(data["pixelsPerUnit"].ToDouble());
    // The sprite's own value counts when above 0, else the collection's, for which Load passes 1
    // if that isn't above 0 either.
    sprite->pixelsPerUnit = own > 0 ? own : pixelsPerUnit;
    return sprite;
}

}  // namespace

std::shared_ptr<SpriteCollection> SpriteCollection::Load(const std::string& path) {
    const auto text = ReadPackagedFile(path + ".json");
    if (!text) return nullptr;
    const auto document = ParseJson(*text);
    const auto* data = document ? document->If<Table>() : nullptr;
    const auto* picture = data ? (*data)["texture"].If<std::string>() : nullptr;
    if (!picture) {
        LogError(path + ".json: expected {\"texture\": …, \"sprites\": […]}");
        return nullptr;
    }
    // The picture's path starts from the JSON file's folder: ui/cards with cards.png gives
    // ui/cards.png. Without a slash, npos + 1 wraps to 0 and the folder part is empty.
    const auto texture = Texture::LoadPackaged(path.substr(0, path.rfind('/') + 1) + *picture);
    if (!texture) {
        LogError(path + ".json: there is no picture '" + *picture + "'");
        return nullptr;
    }
    const auto collection = std::make_shared<SpriteCollection>(path.substr(path.rfind('/') + 1));
    if (const auto* shader = (*data)["shader"].If<std::string>()) collection->shader_ = *shader;
    const auto pixelsPerUnit = float((*data)["pixelsPerUnit"].ToDouble());
    const auto* sprites = (*data)["sprites"].If<ValueList>();
    // Without a list the loop runs over an empty one, and the collection is returned with no
    // sprites.
    for (const Value& entry : sprites ? *sprites : ValueList()) {
        const auto* values = entry.If<Table>();
        auto sprite = values ? ReadSprite(*values, texture, pixelsPerUnit > 0 ? pixelsPerUnit : 1) : nullptr;
        if (sprite)
            collection->Add(std::move(sprite));
        else
            LogError(path + ".json: a sprite without a name, or outside the picture, is left out");
    }
    return collection;
}

std::shared_ptr<const Sprite> SpriteCollection::Find(std::string_view name) const {
    // Of equal names the first in sprites_ is found.
    for (const auto& sprite : sprites_)
        if (sprite->name == name) return sprite;
    return nullptr;
}

std::shared_ptr<const Sprite> FindBundledSprite(std::string_view name) {
    for (ContentBundle* bundle : Application::Current().Get<OpenBundles>().All())
        for (const auto& collection : bundle->Collections())
            if (auto sprite = collection->Find(name)) return sprite;
    return nullptr;
}

}  // namespace engine
