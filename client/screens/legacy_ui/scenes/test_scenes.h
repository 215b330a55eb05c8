#pragma once

#include "client/screens/legacy_ui/scenes/sprite_scene.h"

// Run scenes that are no part of the game: stages on which older widgets and popups are tried out.

namespace Kestrow::SDK::Scripts::Scenes {

class GameRootScene : public KestrowLib::SpriteScene {
public:
    SceneType GetSceneType() const override { return SceneType::Test; }
};

/// By another name in some scene files.
class DummyGameScene : public GameRootScene {};

}  // namespace Kestrow::SDK::Scripts::Scenes
