#include "client/shell/scenes/current_scene.h"

#include "client/shell/scenes/base_scene.h"

namespace KestrowLib {

void CurrentScene::Set(Core::ScenesLogic::IScene* scene) {
    scene_ = scene;
    ICurrentScene::SetCurrent(scene ? &scene->BaseScene() : nullptr);
}

}  // namespace KestrowLib
