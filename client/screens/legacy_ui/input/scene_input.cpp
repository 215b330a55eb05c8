#include "client/screens/legacy_ui/input/scene_input.h"

#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {

bool SceneInput::IsBlocked() {
    auto* scene = CurrentScene::Get();
    return !scene || scene->IsInputBlocked() || !scene->BaseScene().IsSceneReady;
}

void SceneInput::Block(float seconds) {
    if (auto* scene = CurrentScene::Get()) scene->BlockInput(seconds);
}

void SceneInput::Acquire() {
    if (auto* scene = CurrentScene::Get()) scene->BlockInputMutex();
}

void SceneInput::Release() {
    if (auto* scene = CurrentScene::Get()) scene->UnblockInputMutex();
}

}  // namespace KestrowLib
