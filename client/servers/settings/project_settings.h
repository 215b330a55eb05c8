#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/servers/settings/base_settings.h"
#include "client/servers/settings/environment.h"

namespace KestrowLib {

enum class SpinnerType : std::int32_t { None, Default, Game };
std::vector<engine::EnumValue> EnumNames(SpinnerType*);

/// What was fixed when the game was built, for everybody to ask: who the game is, where it runs and whose servers it
/// talks to. For the rules and features of the game see the groups in client/settings/project:
///   ProjectSettings::GetGameName(), Settings::BaseGameSettings::Current().IsHorizontal
/// Administrators can choose another back office and host. Both hold from the next start on.
class ProjectSettings : public BaseSettings<ProjectSettings> {
public:
    static void Describe(engine::ClassBuilder<ProjectSettings>& type);
    /// Lets the shared libraries know the game, too. Call it first: the log begins with it.
    static void MakeCurrent();

    static constexpr const char* STARTUP_SCENE_NAME = "StartupScene";
    static constexpr const char* TRANSITION_SCENE_NAME = "TransitionScene";
    static constexpr const char* ENTRY_SCENE_NAME = "EntryScene";
    static constexpr const char* LOGIN_SCENE_NAME = "LoginScene";
    static constexpr const char* LOGIN_SCENE_THEME_NAME = "login";
    static constexpr const char* LOBBY_SCENE_NAME = "LobbyScene";
    static constexpr const char* LOBBY_SCENE_THEME_NAME = "lobby";
    static constexpr const char* GAME_SCENE_NAME = "GameScene";
    static constexpr const char* GAME_SCENE_THEME_NAME = "game";
    static constexpr const char* SPLASH_SCREEN_ASSET = "Splash/splash-game";
    /// Where the content server has the pictures of a game, and the sorts of them below that.
    static constexpr const char* CDN_GR_BASE_PATH = "graphicsResources/mobile/{0}";
    static constexpr const char* CDN_GAME_ICONS_PATH = "icons/{0}";
    static constexpr const char* CDN_GAME_WELCOME_PATH = "welcome/{0}";
    static constexpr const char* CDN_GAME_ITEMS_PATH = "items/{0}";
    /// Keys of the preferences: where the admin tools also keep a chosen host, and the last version seen.
    static constexpr const char* HOST_URL_PROP = "hosturl";
    static constexpr const char* PREV_GAME_VERSION = "kw.game.prev.version";

    // The game and its versions.

    static std::string GetGameName();
    static std::int32_t GetGameId();
    static std::int32_t GetGameVersion();
    /// "1.2.3".
    static std::string GetBundleVersion();
    static std::int32_t GetBundleVersionCode();
    /// "v1.2.3.45-6.kw.DEV".
    static std::string GetGameVersionLabel();
    /// True in the first run after an update, once. `prevVersion` is -1 in the very first run.
    static bool HasVersionChanged(std::int32_t& prevVersion);
    static BuildType GetBuildType() { return GetInstance().buildType_; }

    // The platform. Some of these throw an UnknownPlatformException, see EnvironmentUtils.

    static KestrowLib::Environment Environment();
    static std::string GetEnvironmentLabel();
    static DeviceType Device();
    static std::string GetDeviceLabel();
    static std::string GetPaymentPlatform();
    static std::string GetPaymentEndpoint();

    // The servers.

    static BackOfficeEnvironment GetBackOfficeEnvironment();
    static std::string GetBackofficeEnvironmentLabel();
    static bool IsProd() { return GetBackOfficeEnvironment() == BackOfficeEnvironment::Production; }
    static bool IsDemo() { return GetBackOfficeEnvironment() == BackOfficeEnvironment::Demo; }
    static bool IsDev() { return GetBackOfficeEnvironment() == BackOfficeEnvironment::Dev; }
    /// Backend paths are appended to it as they are.
    static std::string GetGameHost();
    /// As the game was built, whatever administrators have chosen.
    static std::string GetGameHost(BackOfficeEnvironment environment);
    static std::string GetAdminHost();
    static std::string GetFacebookAppId();

    // Paths on the content server, without its address.

    /// "common", or the game's own.
    static std::string GetResourceFolder(bool common);
    static std::string GetCDNGameUrl(const std::string& gameName);
    static std::string GetCDNIconUrl(const std::string& gameName, const std::string& icon);
    static std::string GetCDNWelcomeUrl(const std::string& gameName, const std::string& icon);
    static std::string GetCDNCurrentGameUrl();
    static std::string GetCDNCurrentGameResourceUrl(const std::string& resource);
    static std::string GetCDNItemURL(const std::string& item);

    // What most of the game asks the settings for.

    static bool HasGameMissionSystem();
    static bool GameHasGenericCurrencies();
    static engine::Color GetLetterBoxColor();

    // The game's own assets, by their paths.

    static const std::string& GetSpinner(SpinnerType type);
    /// In whatever case; empty for an unknown one.
    static std::string FindShader(const std::string& name);
    static const std::string& DefaultUIAudioPreset() { return GetInstance().defaultUIAudioPreset_; }
    static const std::string& AtomInventory() { return GetInstance().atomInventory_; }

    /// The log categories that "all" means.
    static const std::vector<std::string>& LogCategories() { return GetInstance().logCategories_; }
    /// The class that fills the service container, see IOC::Loader.
    static const std::string& SubsystemLoaderClass() { return GetInstance().subsystemLoaderClass_; }
    /// Free megabytes without which the game doesn't start.
    static std::int64_t RequiredDiskSpace() { return GetInstance().requiredDiskSpace_; }

private:
    std::string subsystemLoaderClass_;
    BuildType buildType_ = BuildType::Develop;
    std::int64_t requiredDiskSpace_ = 0;
    std::vector<std::string> logCategories_;
    std::string defaultAdminEndpoint_;
    std::string defaultSpinnerPrefab_, gameSpinnerPrefab_;
    std::map<std::string, std::string> shaderInventory_;
    std::string atomInventory_, defaultUIAudioPreset_;
};

}  // namespace KestrowLib
