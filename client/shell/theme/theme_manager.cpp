#include "client/shell/theme/theme_manager.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/settings/admin_game_menu_choices.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/guest_login_settings.h"
#include "client/servers/settings/server/theme_settings.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/shell/neighbours/i_travel_content.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/assets/packaged_files.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::SafeInvoke;
using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;
using Kestrow::SDK::Scenes::SceneType;
using Settings::AssetType;
using Settings::DefaultGameServerSettings;
using Settings::ThemeSettings;

constexpr const char* DefaultTheme = "default";
constexpr const char* DefaultMusic = "Common/Audio/background-{0}";

constexpr const char* Background = "/bg";
constexpr const char* BackgroundV2 = "/bg_v2";
constexpr const char* Logo = "/logo";
constexpr const char* Folder = "/";

/// Pictures may still come in while the player is in the scene.
constexpr float LongestWait = 3;

const std::string& ActiveTheme() { return DefaultGameServerSettings::Current().Theme.Active; }

std::string Path(const std::string& name, const std::string& theme, const char* kind, bool isLocalized) {
    const std::string path =
        Extensions::MiscExt::Fmt("graphicsResources/mobile/{0}/themes/{1}/{2}", ProjectSettings::GetGameName(),
                                 theme.empty() ? ActiveTheme() : theme, name) +
        kind;
    return isLocalized ? path + "/" + ILocales::Current().LocaleCode() : path;
}

std::string LoginName(const std::string& otherwise) {
    const std::string& name = Settings::GuestLoginSettings::Current().LoginSceneBackgroundName;
    return name.empty() ? otherwise : name;
}

}  // namespace

void ThemeManager::Initialize() {
    Singleton::Initialize();
    IThemeManager::SetCurrent(this);
    NewGate(1);
    AddEventListener<&ThemeManager::OnTravelStarted>(this);
    AddEventListener<&ThemeManager::OnNewSceneLoaded>(this);
    currentTheme_ = ActiveTheme();
    if (SplashScreen::IsSplashVisible())
        SplashScreen::UpdateRemoteBg(GetBackgroundPath("splash"),
                                     IsDefaultTheme() || !ThemeSettings::Current().PreloadSplash);
    UpdateTheme(currentTheme_);
}

// Which theme

bool ThemeManager::IsDefaultTheme() const { return EqualsIgnoreCase(currentTheme_, DefaultTheme); }

void ThemeManager::UpdateTheme(const std::string& theme) {
    const bool isSame = EqualsIgnoreCase(currentTheme_, theme);
    ChangeCurrentThemeName(theme);
    currentBackgroundMusic_ = DefaultGameServerSettings::Current().Theme.Presets.GetThemeMusicOrDefault(
        currentTheme_, Extensions::MiscExt::Fmt(DefaultMusic, currentTheme_));
    if (isSame)
        gate_->Open();
    else
        RefreshTheme(true);
}

void ThemeManager::ChangeCurrentThemeName(const std::string& theme) {
    currentTheme_ = AdminGameMenuChoices::GetThemeOverride(theme);
}

std::string ThemeManager::GetThemeName(PredefinedThemes theme) {
    static constexpr const char* Names[] = {DefaultTheme, "christmas", "halloween", "sanvalentin"};
    return Names[std::size_t(theme)];
}

bool ThemeManager::ShouldThemeOverride() {
    return HasInstance() && !Instance().currentTheme_.empty() && CurrentScene::Get() &&
           !CurrentScene::Is(SceneType::Game);
}

std::string ThemeManager::FindBackgroundMusic() {
    if (!ShouldThemeOverride()) return {};
    const Settings::ThemePreset& music = Instance().currentBackgroundMusic_;
    if (music.IsRemote) return music.Music;
    const std::string file = IRedirector::Current().FindFile(music.Music) + ".ogg";
    return engine::PackagedFileExists(file) ? engine::PackagedFilePath(file) : "";
}

// Dressing the scene

void ThemeManager::OnTravelStarted(const Events::AppLifeCycleTravelStartedEvent&) { NewGate(1); }

std::shared_ptr<MultiGate> ThemeManager::NewGate(int knocks) {
    gate_ = std::make_shared<MultiGate>(knocks);
    const auto openLate = [gate = std::weak_ptr(gate_)] {
        if (const auto late = gate.lock()) late->Open();
    };
    engine::TaskScheduler::Current().Call(LongestWait, openLate);
    return gate_;
}

void ThemeManager::RefreshTheme(bool hasChanged) {
    Scene* scene = CurrentScene::Get();
    if (!scene || !scene->ShouldOverrideTheme()) return gate_->Open();
    if (scene->HandleTheme(*gate_)) return;
    const bool isNewer = dynamic_cast<Core::ScenesLogic::Scene*>(scene) != nullptr;
    // Without a theme it is the packaged pictures; but a login may have its own at any time, and what another theme has
    // put there must go. The newer lobby wears the server's theme, whatever is tried out.
    const bool isDressed = isNewer
                               ? CurrentScene::Is(SceneType::Lobby) && !EqualsIgnoreCase(ActiveTheme(), DefaultTheme)
                               : !IsDefaultTheme() || hasChanged || CurrentScene::Is(SceneType::Login);
    if (!isDressed)
        gate_->Open();
    else if (isNewer)
        DressLobby(scene->GetSceneName());
    else
        DressSpriteScene(*scene);
}

void ThemeManager::DressSpriteScene(Scene& scene) {
    const std::string name = scene.GetSceneName();
    const std::string login = LoginName(name);
    if (CurrentScene::Is(SceneType::Login)) {
        const auto gate = NewGate(2);
        ShowPicture(scene, "GameBg", GetBackgroundPath(login), gate);
        ShowPicture(scene, "GameLogo", GetLogoPath(login), gate, true);
    } else if (CurrentScene::Is(SceneType::Lobby)) {
        const auto gate = NewGate(2);
        ShowPicture(scene, "Background", GetBackgroundPath(name), gate);
        ShowPicture(scene, "SpriteLogo", GetLogoPath(name), gate, true);
    } else if (CurrentScene::Is(SceneType::Game)) {
        ShowPicture(scene, "Background", GetBackgroundPath(name), NewGate(1));
    } else {
        gate_->Open();
    }
}

void ThemeManager::ShowPicture(Scene& scene, const std::string& child, const std::string& path,
                               const std::shared_ptr<MultiGate>& gate, bool isLocalized) {
    const engine::SceneObject* object = scene.Host().Object().FindDescendant(child);
    auto* picture = object ? object->Get<IRemotePicture>() : nullptr;
    const auto knock = [gate](bool) { gate->Knock(); };
    if (!picture) return knock(false);
    const auto onShown = engine::Delegate<void(bool)>::Free(knock);
    isLocalized ? picture->ShowLocalizedPicture(path, onShown) : picture->ShowPicture(path, onShown);
}

engine::Task<> ThemeManager::DressLobby(std::string name) {
    const auto gate = NewGate(1);
    try {
        co_await ITravelContent::Current().LoadRemoteAtlas(GetBackgroundPathStaticV2(name), {});
    } catch (const std::exception& error) {
        KWLog::W(CommonLogCategories::Scene)("The lobby stays without its theme: {0}", error);
    }
    gate->Knock();
}

// Paths

std::string ThemeManager::GetBackgroundPathStatic(const std::string& name, const std::string& theme, bool isLocalized) {
    return Path(name, theme, Background, isLocalized);
}
std::string ThemeManager::GetBackgroundPathStaticV2(const std::string& name, const std::string& theme,
                                                    bool isLocalized) {
    return Path(name, theme, BackgroundV2, isLocalized);
}
std::string ThemeManager::GetLogoPathStatic(const std::string& name, const std::string& theme, bool isLocalized) {
    return Path(name, theme, Logo, isLocalized);
}
std::string ThemeManager::GetResourcePathStatic(const std::string& name, const std::string& theme, bool isLocalized) {
    return Path(name, theme, Folder, isLocalized);
}

// Fetching ahead

void ThemeManager::StartupPreload(Callback onFinished) {
    Instance();
    const ThemeSettings& settings = ThemeSettings::Current();
    const bool isBlocking = settings.BlockingStartupPreload;
    const int knocks = (settings.PreloadLogin ? 3 : 1) + settings.PreloadLobby + settings.PreloadGame;
    const auto gate = std::make_shared<MultiGate>(knocks, isBlocking ? onFinished : Callback());
    const auto preload = [gate](const std::string& path) {
        const auto knock = [gate](bool) { gate->Knock(); };
        IOC::ActiveContainer::Resolve<IStartContent>()->PreloadPicture(path, engine::Delegate<void(bool)>::Free(knock));
    };
    if (settings.PreloadLogin) {
        const std::string login = LoginName("login");
        preload(GetBackgroundPathStatic(login));
        preload(GetLogoPathStatic(login, {}, true));
    }
    if (settings.PreloadLobby) preload(GetBackgroundPathStatic("lobby"));
    if (settings.PreloadGame) preload(GetBackgroundPathStatic("game"));
    ThemeSettings::StartupPreload(Callback::Free([gate] { gate->Knock(); }));
    if (!isBlocking) SafeInvoke(onFinished);
}

void ThemeManager::PreloadAsset(const Settings::PreloadAssetDefinition& asset,
                                engine::Delegate<void(bool)> onFinished) {
    static constexpr const char* Kinds[] = {nullptr, Background, Logo, Folder};
    if (std::size_t(asset.Type) >= std::size(Kinds)) return SafeInvoke(onFinished, false);
    const char* kind = Kinds[std::size_t(asset.Type)];
    IOC::ActiveContainer::Resolve<IStartContent>()->PreloadPicture(
        kind ? Path(asset.Path, {}, kind, asset.IsLocalized) : asset.Path, std::move(onFinished));
}

}  // namespace KestrowLib
