#pragma once

#include <memory>
#include <optional>
#include <string>

#include "client/base/core/behaviour/singleton.h"
#include "client/base/core/jobs/multi_gate.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/i_theme_manager.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

namespace Core::ScenesLogic {
class IScene;
}

enum class PredefinedThemes { defaultTheme, christmas, halloween, sanvalentin };

/// The dress that the server has chosen for the game: backgrounds, logos and music of a season, fetched from the
/// content server. Each scene is dressed after the travel into it; the travel waits for that, but not for long.
class ThemeManager : public SingletonDefault<ThemeManager>, public Settings::IThemeManager {
public:
    using Callback = engine::Delegate<void()>;

    /// "default" is no dress at all.
    const std::string& CurrentTheme() const { return currentTheme_; }
    bool IsDefaultTheme() const;
    /// The scene that is on is dressed.
    bool IsReady() const { return !gate_ || gate_->IsOpen(); }

    /// Another theme dresses the scene anew.
    void UpdateTheme(const std::string& theme);
    /// For the next scene only.
    void ChangeCurrentThemeName(const std::string& theme);
    void RefreshTheme(bool hasChanged = false);
    static std::string GetThemeName(PredefinedThemes theme);

    /// The theme has a say in this scene.
    static bool ShouldThemeOverride();
    /// The address of the music that it has for this scene; empty when the scene keeps its own.
    static std::string FindBackgroundMusic();

    // Paths on the content server. Without a theme those of the server's active one; localized ones end in the player's
    // language.

    std::string GetBackgroundPath(const std::string& name) const {
        return GetBackgroundPathStatic(name, currentTheme_);
    }
    std::string GetLogoPath(const std::string& name) const { return GetLogoPathStatic(name, currentTheme_); }
    static std::string GetBackgroundPathStatic(const std::string& name, const std::string& theme = {},
                                               bool isLocalized = false);
    /// The background of the newer lobby.
    static std::string GetBackgroundPathStaticV2(const std::string& name, const std::string& theme = {},
                                                 bool isLocalized = false);
    static std::string GetLogoPathStatic(const std::string& name, const std::string& theme = {},
                                         bool isLocalized = false);
    static std::string GetResourcePathStatic(const std::string& name, const std::string& theme = {},
                                             bool isLocalized = false);

    /// Fetches what the first scenes show. Calls back once: when all has come or failed, or at once where the server
    /// doesn't want the start to wait for it.
    static void StartupPreload(Callback onFinished);
    void PreloadAsset(const Settings::PreloadAssetDefinition& asset, engine::Delegate<void(bool)> onFinished) override;

protected:
    void Initialize() override;

private:
    using Scene = Core::ScenesLogic::IScene;

    void OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&);
    void OnNewSceneLoaded(const Events::AppLifeCycleTravelNewSceneLoadedEvent&) { RefreshTheme(); }
    /// Whoever dresses the scene now knocks this very gate: late answers of an earlier one open nothing.
    std::shared_ptr<MultiGate> NewGate(int knocks);
    void DressSpriteScene(Scene& scene);
    engine::Task<> DressLobby(std::string name);
    void ShowPicture(Scene& scene, const std::string& child, const std::string& path,
                     const std::shared_ptr<MultiGate>& gate, bool isLocalized = false);

    std::string currentTheme_;
    Settings::ThemePreset currentBackgroundMusic_;
    std::shared_ptr<MultiGate> gate_;
};

}  // namespace KestrowLib
