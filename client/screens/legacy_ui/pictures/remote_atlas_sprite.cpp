#include "client/screens/legacy_ui/pictures/remote_atlas_sprite.h"

namespace KestrowLib {

void RemoteAtlasSprite::Describe(engine::ClassBuilder<RemoteAtlasSprite>& type) {
    type.Base<Node>().Field("spriteName", &RemoteAtlasSprite::spriteName_);
}

}  // namespace KestrowLib
