#include "client/servers/settings/project_settings.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/path_utils.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/settings/admin_game_menu_choices.h"
#include "client/servers/settings/i_facebook_settings_service.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/runtime_settings.h"
#include "engine/culture/culture.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;
using Settings::BackOfficeSettings;
using Utils::CombinePaths;

const ProjectSettingsRuntimeAsset& Build() { return ProjectSettingsRuntimeAsset::GetInstance(); }

std::string ToLower(const std::string& text) { return engine::Culture::Invariant().ToLower(text); }

/// Stays the same until the next start, though the choice may change.
struct ServersOfThisRun {
    std::optional<BackOfficeEnvironment> environment;
    std::string gameHost, adminHost;
};
ServersOfThisRun& Servers() { return engine::Application::Current().Get<ServersOfThisRun>(); }

/// What the shared libraries ask.
class ProjectFacts : public IProjectSettings {
public:
    std::string GetGameName() const override { return ProjectSettings::GetGameName(); }
    std::int32_t GetGameId() const override { return ProjectSettings::GetGameId(); }
    std::string GetDeviceLabel() const override { return ProjectSettings::GetDeviceLabel(); }
    std::string GetBackofficeEnvironmentLabel() const override {
        return ProjectSettings::GetBackofficeEnvironmentLabel();
    }
    std::string GetEnvironmentLabel() const override { return ProjectSettings::GetEnvironmentLabel(); }
    std::string GetGameHost() const override { return ProjectSettings::GetGameHost(); }
    std::int32_t GetGameVersion() const override { return ProjectSettings::GetGameVersion(); }
    std::string GetGameVersionLabel() const override { return ProjectSettings::GetGameVersionLabel(); }
    bool UsesLetterBox() const override {
        const auto* game = Settings::BaseGameSettings::Instance();
        return game && game->UsesLetterBox;
    }
    std::vector<std::string> LogCategories() const override { return ProjectSettings::LogCategories(); }
    bool UseHackyAABB() const override { return Settings::BaseGameSettings::Current().UseHackyAABB; }
};

}  // namespace

std::vector<engine::EnumValue> EnumNames(SpinnerType*) { return {{"None", 0}, {"Default", 1}, {"Game", 2}}; }

void ProjectSettings::Describe(engine::ClassBuilder<ProjectSettings>& type) {
    type.Base<engine::DataAsset>()
        .Field("subsystemLoaderClass", &ProjectSettings::subsystemLoaderClass_)
        .Field("buildType", &ProjectSettings::buildType_)
        .Field("requiredDiskSpace", &ProjectSettings::requiredDiskSpace_)
        .Field("logCategories", &ProjectSettings::logCategories_)
        .Field("defaultAdminEndpoint", &ProjectSettings::defaultAdminEndpoint_)
        .Field("defaultSpinnerPrefab", &ProjectSettings::defaultSpinnerPrefab_)
        .Field("gameSpinnerPrefab", &ProjectSettings::gameSpinnerPrefab_)
        .Field("shaderInventory", &ProjectSettings::shaderInventory_)
        .Field("atomInventory", &ProjectSettings::atomInventory_)
        .Field("defaultUIAudioPreset", &ProjectSettings::defaultUIAudioPreset_);
}

void ProjectSettings::MakeCurrent() {
    IProjectSettings::SetCurrent(&engine::Application::Current().Get<ProjectFacts>());
}

std::string ProjectSettings::GetGameName() { return Build().GameName(); }
std::int32_t ProjectSettings::GetGameId() { return Build().GameId(); }
std::int32_t ProjectSettings::GetGameVersion() { return Build().GameVersion(); }
std::string ProjectSettings::GetBundleVersion() { return Build().Version().ToBundleVersion(); }
std::int32_t ProjectSettings::GetBundleVersionCode() { return Build().VersionCode(); }

std::string ProjectSettings::GetGameVersionLabel() {
    const Settings::BuildSettings& build = Settings::BuildSettings::Current();
    return Fmt("v{0}.{1}-{2}.{3}.{4}", GetBundleVersion(), GetBundleVersionCode(), build.BuildNumber,
               build.BuildID.empty() ? "kw" : build.BuildID, GetBackofficeEnvironmentLabel());
}

bool ProjectSettings::HasVersionChanged(std::int32_t& prevVersion) {
    prevVersion = Prefs::Get(PREV_GAME_VERSION, -1);
    if (prevVersion != -1 && prevVersion == GetGameVersion()) return false;
    Prefs::Set(PREV_GAME_VERSION, GetGameVersion());
    return prevVersion != -1;
}

Environment ProjectSettings::Environment() { return Build().Environment(); }
std::string ProjectSettings::GetEnvironmentLabel() { return Build().EnvironmentLabel(); }
DeviceType ProjectSettings::Device() { return Build().Device(); }
std::string ProjectSettings::GetDeviceLabel() { return DeviceTypeUtils::ToDeviceString(Device()); }
std::string ProjectSettings::GetPaymentPlatform() { return Build().PaymentPlatform(); }
std::string ProjectSettings::GetPaymentEndpoint() { return Build().PaymentEndpoint(); }

BackOfficeEnvironment ProjectSettings::GetBackOfficeEnvironment() {
    std::optional<BackOfficeEnvironment>& environment = Servers().environment;
    if (environment) return *environment;
    environment = Build().BackOfficeEnvironment();
    if (engine::Application::IsPlaying())
        environment = BackOfficeEnvironment(AdminGameMenuChoices::ValidateEnvironment(std::int32_t(*environment)));
    return *environment;
}

std::string ProjectSettings::GetBackofficeEnvironmentLabel() {
    return BackOfficeEnvironmentUtils::ToBackOfficeString(GetBackOfficeEnvironment());
}

std::string ProjectSettings::GetGameHost() {
    std::string& host = Servers().gameHost;
    if (host.empty()) host = AdminGameMenuChoices::ValidateHost(GetGameHost(GetBackOfficeEnvironment()));
    return host;
}

std::string ProjectSettings::GetGameHost(BackOfficeEnvironment environment) {
    const BackOfficeSettings& hosts = BackOfficeSettings::Current();
    if (environment == BackOfficeEnvironment::Demo) return hosts.GameHostDemo;
    if (environment == BackOfficeEnvironment::Dev) return hosts.GameHostDev;
    return hosts.GameHost;
}

std::string ProjectSettings::GetAdminHost() {
    std::string& host = Servers().adminHost;
    if (!host.empty()) return host;
    const BackOfficeSettings& hosts = BackOfficeSettings::Current();
    std::string built = IsProd() ? hosts.AdminHost : IsDemo() ? hosts.AdminHostDemo : hosts.AdminHostDev;
    if (built.empty())
        built = IsProd() ? GetInstance().defaultAdminEndpoint_ : GetGameHost(GetBackOfficeEnvironment()) + "/admin";
    host = AdminGameMenuChoices::ValidateHost(built);
    return host;
}

std::string ProjectSettings::GetFacebookAppId() {
    const auto ids = IOC::ActiveContainer::Resolve<IFacebookSettingsService>();
    return IsDev() ? ids->AppIdDev() : IsDemo() ? ids->AppIdDemo() : ids->AppId();
}

std::string ProjectSettings::GetResourceFolder(bool common) { return common ? "common" : GetGameName(); }

std::string ProjectSettings::GetCDNGameUrl(const std::string& gameName) {
    return Fmt(CDN_GR_BASE_PATH, ToLower(gameName));
}
std::string ProjectSettings::GetCDNIconUrl(const std::string& gameName, const std::string& icon) {
    return CombinePaths({GetCDNGameUrl(gameName), Fmt(CDN_GAME_ICONS_PATH, ToLower(icon))});
}
std::string ProjectSettings::GetCDNWelcomeUrl(const std::string& gameName, const std::string& icon) {
    return CombinePaths({GetCDNGameUrl(gameName), Fmt(CDN_GAME_WELCOME_PATH, ToLower(icon))});
}
std::string ProjectSettings::GetCDNCurrentGameUrl() { return GetCDNGameUrl(GetGameName()); }
std::string ProjectSettings::GetCDNCurrentGameResourceUrl(const std::string& resource) {
    return CombinePaths({GetCDNCurrentGameUrl(), ToLower(resource)});
}
std::string ProjectSettings::GetCDNItemURL(const std::string& item) {
    return CombinePaths({GetCDNGameUrl("common"), Fmt(CDN_GAME_ITEMS_PATH, item)});
}

bool ProjectSettings::HasGameMissionSystem() { return Settings::BaseGameSettings::Current().GameHasMissionSystem; }
bool ProjectSettings::GameHasGenericCurrencies() {
    return Settings::BaseGameSettings::Current().GameHasGenericCurrencies;
}
engine::Color ProjectSettings::GetLetterBoxColor() { return Settings::BaseGameSettings::Current().LetterBoxColor; }

const std::string& ProjectSettings::GetSpinner(SpinnerType type) {
    return type == SpinnerType::Game ? GetInstance().gameSpinnerPrefab_ : GetInstance().defaultSpinnerPrefab_;
}

std::string ProjectSettings::FindShader(const std::string& name) {
    for (const auto& [known, path] : GetInstance().shaderInventory_)
        if (Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(known, name)) return path;
    return {};
}

}  // namespace KestrowLib
