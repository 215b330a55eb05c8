#pragma once

#include "client/shell/scenes/i_scene.h"

namespace KestrowLib {

/// Where the scene that is on enters itself when it wakes. There is none while a travel replaces it.
///   if (auto* scene = CurrentScene::Get()) scene->OpenInbox();
class CurrentScene {
public:
    using SceneType = Kestrow::SDK::Scenes::SceneType;

    static Core::ScenesLogic::IScene* Get() { return scene_.Get(); }
    /// Also makes it known to the folders below, as their ICurrentScene.
    static void Set(Core::ScenesLogic::IScene* scene);

    /// False without a scene.
    static bool Is(SceneType type) { return scene_ && Includes(scene_->GetSceneType(), type); }

    /// The type of the scene which the last travel left; the leaving scene says so.
    static SceneType PreviousType() { return previousType_; }
    static void SetPreviousType(SceneType type) { previousType_ = type; }

private:
    static inline engine::Ref<Core::ScenesLogic::IScene> scene_;
    static inline SceneType previousType_ = SceneType::None;
};

}  // namespace KestrowLib
