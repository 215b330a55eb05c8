#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/environment.h"
#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct SceneNameSettings : Record<SceneNameSettings> {
    explicit SceneNameSettings(std::string name = {}) : SceneName(std::move(name)) {}
    static void Describe(ClassBuilder<SceneNameSettings>& type);
    std::string SceneName;
};

/// A scene that is loaded on top of another one.
struct AdditiveSceneItemSettings : Record<AdditiveSceneItemSettings> {
    static void Describe(ClassBuilder<AdditiveSceneItemSettings>& type);
    std::string SceneName;
    bool Enable = true;  ///< of the scene itself: it is loaded all the same
};

/// What a scene needs besides its file.
struct SceneItemSettings : Record<SceneItemSettings> {
    static void Describe(ClassBuilder<SceneItemSettings>& type);

    std::string SceneName;
    bool Enable = true;
    bool Downloadable = false;
    std::vector<AdditiveSceneItemSettings> AdditiveScenes;
    std::string BackgroundMusic;
    float DefaultBackgroundVolume = 0.3f;
    std::vector<Environment> Platforms;
};

class SceneSettings;
struct SceneSettingsChangedEvent : BaseSettingsChangedEvent<SceneSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The names of the scenes that the game travels between.
class SceneSettings : public ProjectSettingsGroup<SceneSettings, SceneSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<SceneSettings>& type);

    SceneNameSettings StartupScene{"StartupScene"};
    SceneNameSettings TransitionScene{"TransitionScene"};
    SceneNameSettings EntryScene{"EntryScene"};
    SceneNameSettings LoginScene{"LoginScene"};
    std::string GameSceneName = "GameScene";
    std::string TabletGameSceneName = "GameScene";
    std::string AspectRatio4x3GameSceneName = "GameScene";
    std::vector<SceneItemSettings> Scenes;

    /// The alternative lobby where there is one and the feature "alt.lobby.enabled" is on.
    const std::string& LobbySceneName() const;
    bool UseAltLobbyScene() const;
    /// The lobby has a bar that celebrates new levels by itself: the newer one, where players have pets.
    bool HasLevelBar() const;

    // Scenes by name, in whatever case. Only what is enabled counts.

    const SceneItemSettings* GetSceneSettings(const std::string& sceneName) const;
    std::vector<std::string> GetAdditiveScenesName(const std::string& sceneName) const;

private:
    std::string lobbySceneName_ = "LobbyScene";
    std::string altLobbySceneName_;
    // Kept for the tools that write the file.
    std::string buildId_, specialSceneName_ = "SpecialScene", gameSuppliersSceneName_ = "GSScene",
                          gameCameraName_ = "GameCamera";
};

}  // namespace KestrowLib::Settings
