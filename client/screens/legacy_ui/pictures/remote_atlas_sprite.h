#pragma once

#include <string>

#include "client/screens/content/pictures/remote_atlas_manager.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

/// A sprite of the match screen that the room may dress anew: it takes the one of its name from the remote atlas, and
/// looks as the scene says until there is one. See RemoteAtlasManager for the names.
class RemoteAtlasSprite : public Node {
public:
    static void Describe(engine::ClassBuilder<RemoteAtlasSprite>& type);
    const std::string& SpriteName() const { return spriteName_; }

protected:
    void OnAwake() override {
        Node::OnAwake();
        if (RemoteAtlasManager::IsForGame(spriteName_))
            RemoteAtlasManager::RequestSprite(spriteName_,
                                              RemoteAtlasManager::OnSprite::Of<&RemoteAtlasSprite::Refresh>(this));
    }

private:
    void Refresh(const RemoteAtlasManager::SpritePtr& sprite) {
        if (auto* const renderer = Get<engine::SpriteRenderer>()) renderer->SetSprite(sprite);
    }

    std::string spriteName_;
};

}  // namespace KestrowLib
