#pragma once

#include <string>

#include "client/screens/content/pictures/sprite_asset_loader.h"
#include "engine/scene/component.h"

namespace Kestrow::SDK::Sprites {

/// Has the renderer beside it show a sprite of an atlas that comes when it is needed, or without a tag a packaged one:
///   {"class": "SpriteRenderer"}, {"class": "SpriteBinding", "atlasTag": "modes", "spriteName": "pairs"}
///   icon_->Refresh("two");
class SpriteBinding : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<SpriteBinding>& type);

    /// At once when the atlas is there. An atlas without that sprite shows nothing.
    void Refresh(const std::string& spriteName);

    const std::string& AtlasTag() const { return atlasTag_; }
    /// What it shows, or is to show.
    std::string SpriteName() const;

protected:
    void Created() override;

private:
    void Request();
    void RefreshAtlas(const SpriteAssetLoader::Atlas& atlas);

    std::string atlasTag_, spriteName_;
    SpriteAssetLoader::Atlas atlas_;  // alive while it is shown
};

/// The packaged sprite that stands for a missing one.
namespace DefaultSprite {
std::shared_ptr<const engine::Sprite> Get();
}

}  // namespace Kestrow::SDK::Sprites
