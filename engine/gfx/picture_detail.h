#pragma once

namespace engine {

/// How sharp the packaged pictures are drawn, see SpriteAtlas: `Application::Current().Get<PictureDetail>()`. The main
/// loop follows it.
struct PictureDetail {
    float scale = 0;  ///< pixels for each of the pictures' own; 0: as many as the screen can show
};

}  // namespace engine
