#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/screens/content/pictures/remote_atlas_manager.h"
#include "client/screens/content/pictures/remote_image.h"

namespace Kestrow::SDK::Sprites {

/// Lets the theme of the season dress the sprite beside it: it takes the one of this name as soon as the content server
/// has brought it, and stays as the scene has it when there is none.
///   {"class": "SpriteRenderer"}, {"class": "RemoteAtlasImageBinding", "spriteName": "background"}
class RemoteAtlasImageBinding : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<RemoteAtlasImageBinding>& type);

protected:
    void OnAwake() override;
    void LateFrame() override { Fit(); }

private:
    void Show(const KestrowLib::RemoteAtlasManager::SpritePtr& sprite);
    void Fit();

    std::string spriteName_;
    UI::AspectMode aspectMode_ = UI::AspectMode::None;  // within the parent; none: the rectangle stays
    engine::Vec2 fittedFor_;
};

}  // namespace Kestrow::SDK::Sprites
