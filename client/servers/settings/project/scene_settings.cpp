#include "client/servers/settings/project/scene_settings.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/settings/server/feature_service.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

void SceneItemSettings::Describe(ClassBuilder<SceneItemSettings>& type) {
    type.Field("name", &SceneItemSettings::SceneName)
        .Field("enable", &SceneItemSettings::Enable)
        .Field("downloadable", &SceneItemSettings::Downloadable)
        .Field("additiveScenes", &SceneItemSettings::AdditiveScenes)
        .Field("bg_music", &SceneItemSettings::BackgroundMusic)
        .Field("bg_vol", &SceneItemSettings::DefaultBackgroundVolume)
        .Field("platforms", &SceneItemSettings::Platforms);
}

void SceneSettings::Describe(ClassBuilder<SceneSettings>& type) {
    type.With(NameAttribute("Scenes"))
        .Field("build_id", &SceneSettings::buildId_)
        .Field("scene_startup", &SceneSettings::StartupScene, Empty())
        .Field("scene_transition", &SceneSettings::TransitionScene, Empty())
        .Field("scene_entry", &SceneSettings::EntryScene, Empty())
        .Field("scene_login", &SceneSettings::LoginScene, Empty())
        .Field("lobby_scene_name", &SceneSettings::lobbySceneName_, Empty())
        .Field("alt_lobby_scene_name", &SceneSettings::altLobbySceneName_)
        .Field("special_scene_name", &SceneSettings::specialSceneName_, Empty())
        .Field("game_scene_name", &SceneSettings::GameSceneName, Empty())
        .Field("game_suppliers_scene_name", &SceneSettings::gameSuppliersSceneName_, Empty())
        .Field("tablet_scene_name", &SceneSettings::TabletGameSceneName, Empty())
        .Field("aspect_4x3_scene_name", &SceneSettings::AspectRatio4x3GameSceneName, Empty())
        .Field("game_camera", &SceneSettings::gameCameraName_, Empty())
        .Field("scenes", &SceneSettings::Scenes);
}

const std::string& SceneSettings::LobbySceneName() const {
    return !altLobbySceneName_.empty() && UseAltLobbyScene() ? altLobbySceneName_ : lobbySceneName_;
}

bool SceneSettings::UseAltLobbyScene() const {
    return IOC::ActiveContainer::Resolve<IFeatureService>()->IsEnabled("alt.lobby.enabled");
}

bool SceneSettings::HasLevelBar() const {
    return !UseAltLobbyScene() && IOC::ActiveContainer::Resolve<IFeatureService>()->IsEnabled("pets.enabled");
}

const SceneItemSettings* SceneSettings::GetSceneSettings(const std::string& sceneName) const {
    for (const SceneItemSettings& scene : Scenes)
        if (scene.Enable && EqualsIgnoreCase(scene.SceneName, sceneName)) return &scene;
    return nullptr;
}

std::vector<std::string> SceneSettings::GetAdditiveScenesName(const std::string& sceneName) const {
    std::vector<std::string> names;
    for (const SceneItemSettings& scene : Scenes) {
        if (!scene.Enable || !EqualsIgnoreCase(scene.SceneName, sceneName)) continue;
        for (const AdditiveSceneItemSettings& additive : scene.AdditiveScenes) names.push_back(additive.SceneName);
    }
    return names;
}

void SceneNameSettings::Describe(ClassBuilder<SceneNameSettings>& type) {
    type.Field("name", &SceneNameSettings::SceneName, HashableField(nullptr));
}

void AdditiveSceneItemSettings::Describe(ClassBuilder<AdditiveSceneItemSettings>& type) {
    type.Field("name", &AdditiveSceneItemSettings::SceneName).Field("enable", &AdditiveSceneItemSettings::Enable);
}

}  // namespace KestrowLib::Settings
