/*
 * Builds the general panel of the admin tools and keeps its choices in Prefs, from where they are
 * applied again in later runs. UseChoices brings back the resolution of pictures at the start;
 * OnOpen builds the rows section by section and keeps references to those that later handlers read
 * or write. Frame then rewrites the information and the list of changes about once a second. The
 * static setters both store a choice and apply it to the running game, so they also work without
 * an open panel, and ResetChoices goes through them for pictures and theme.
 */
#include "client/features/admin/general_menu.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/features/admin/server_choice.h"
#include "client/features/admin/tool_choices.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/game_client/game_report.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/native/keyboard.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/device_report.h"
#include "client/shell/neighbours/i_device_services.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/theme/theme_manager.h"
#include "engine/culture/regex.h"
#include "engine/files/preferences.h"
#include "engine/gfx/picture_detail.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

constexpr double SecondsBetweenInfos = 1;
constexpr const char* Themes[] = {"defaultTheme", "christmas", "halloween", "sanvalentin"};

/// In the order of PlatformResolution.
struct Resolution {
    const char *name, *platform;
    float scale;  ///< of packaged pictures
};
constexpr Resolution Resolutions[] = {{"RES_4x", "4x", 2}, {"RES_2x", "2x", 1}, {"RES_1x", "1x", 0.5f}};

/// For the pictures of the content server.
struct ChosenResolution : ISpriteToolkit {
    std::string CurrentPlatform() const override { return AdminGameMenu::GetSpritePlatform(); }
};

// Preset 0 is listed as "defaultTheme" but stands for the theme "default"; preset 2 gives
// "halloween". PresetOf finds no "default" in the list and returns 0, so the two still fit
// together. The preset has to be below the length of Themes.
std::string ThemeOf(int preset) { return preset <= 0 ? "default" : Themes[preset]; }
int PresetOf(const std::string& theme) {
    const auto found = std::ranges::find(Themes, theme);
    return found == std::end(Themes) ? 0 : int(found - std::begin(Themes));
}

void RefreshMusic() {
    if (auto* const scene = CurrentScene::Get()) scene->BaseScene().RefreshBackgroundMusic();
}

// Lines of the information

std::string CampaignLines() {
    const auto& campaigns = Kestrow::SDK::Services::Campaign::CampaignManagerService::Get().Manager();
    // Null when no decision is being handled; the text then says "NONE".
    const auto* const knock = campaigns.CurrentKnockData();
    std::string text =
        Fmt("\n - AlreadyKnocking: {0}\n - Current Decision: {1}\n - Queued Decisions: {2}", knock != nullptr,
            knock ? knock->DecisionPoint : "NONE", std::int64_t(campaigns.QueuedDecisions().size()));
    for (const auto& queued : campaigns.QueuedDecisions()) text += "\n   - " + queued->DecisionPoint;
    return text;
}

// Reads MySelf() without a check, so it may be called only when there is a player;
// GenerateInfoText sees to that.
std::string PlayerLines() {
    const IGameClient& client = IGameClient::Current();
    const UserVariables& player = *client.PlayerVariables();
    return Fmt("\n - KestrowId: {0}\n - PlayerId: {1}\n - Coins: {2}\n - Credits: {3}", client.GetPlayerKestrowId(),
               client.MySelf()->id, player.Coins, player.Credits) +
           Fmt("\n - Country: {0}\n - RealName: {1}\n - NickName: {2}\n - EconomicLogType: {3}", player.Country,
               player.RealName, client.GetPlayerName(), player.EconomicLogType);
}

/// The start has asked for it; nobody waits here.
std::string AdvertisingId() {
    const auto service = IOC::ActiveContainer::Resolve<IAdvertisingIdService>();
    const engine::Task<std::string> known = service->RequestAdvertisingIdentifier("Analytics");
    // Takes the result only from a task that has already succeeded; one that is pending or has
    // failed leaves the line empty.
    return known.Status() == engine::TaskStatus::Succeeded ? known.Result() : std::string();
}

engine::Preferences& DeviceChoices() { return engine::Application::Current().Get<engine::Preferences>(); }

}  // namespace

void AdminGameMenu::Describe(engine::ClassBuilder<AdminGameMenu>& type) { type.Base<AdminMenuWidget>(); }

// Constructor and destructor are defined here because the header only declares ServerChoice, and
// the unique_ptr needs the complete type to delete it.
AdminGameMenu::AdminGameMenu() = default;
AdminGameMenu::~AdminGameMenu() = default;

void AdminGameMenu::UseChoices() {
    // The scale and the sprite toolkit are not stored themselves, so a kept choice has to be
    // applied again in each run. SetSpritePlatform also writes the key; without this check the
    // resolution that merely fits the screen would be stored as if somebody had chosen it.
    if (Prefs::HasKey(GetPropKey(SPRITE_PLATFORM_PROP))) SetSpritePlatform(GetSpritePlatformEnum());
    ServerChoice::ForgetLoginOfFormerServer();
}

void AdminGameMenu::OnOpen() {
    // Starts with an empty label; Frame writes the changes into it.
    changes_ = &rows_.Add("").WithButton("Reset", engine::Delegate<void()>::Free(&ToolChoices::Reset));
    servers_ = std::make_unique<ServerChoice>(rows_);
    AddLooks();
    AddTheme();
    AddPages();
    rows_.Add("A long press tells a widget's name")
        .WithSwitch(Get(LONG_PRESS_INFO_PROP, false),
                    engine::Delegate<void(bool)>::Free([](bool isOn) { Set(LONG_PRESS_INFO_PROP, isOn); }));
    rows_.Add("All certificates are welcome: kept, without effect")
        .WithSwitch(SSLAcceptAll(),
                    engine::Delegate<void(bool)>::Free([](bool isOn) { Set(SSL_ACCEPT_ALL_PROP, isOn); }));
    const auto copy = [] {
        // Generates the text anew when pressed, so it may be fresher than the row below, and takes
        // out the bold tags, which are meant for the label only.
        engine::SystemPort::Current().SetClipboard(engine::Regex("</?b>").Replace(GenerateInfoText(), ""));
    };
    rows_.Add("How the game stands").WithButton("Copy", engine::Delegate<void()>::Free(copy));
    info_ = &rows_.Add(GenerateInfoText());
}

void AdminGameMenu::Frame() {
    const double now = engine::RealSeconds();
    // OnOpen sets info_ last, so once it is there changes_ is there too. As nextInfo_ starts at 0,
    // the first frame after the first opening passes and fills both labels.
    if (!info_ || now < nextInfo_) return;
    nextInfo_ = now + SecondsBetweenInfos;
    const std::string info = GenerateInfoText(), changes = ToolChoices::Describe();
    // Arranges the rows again only when one of the two texts differs from what is shown.
    if (info == info_->Label() && changes == changes_->Label()) return;
    info_->SetLabel(info);
    changes_->SetLabel(changes);
    rows_.Arrange();
}

// The stored choice counts only while IsForTester() holds; for others the answer is false,
// whatever an earlier run has kept.
bool AdminGameMenu::ShouldShowWidgetInfoOnLongPress() {
    return AdminMenu::IsForTester() && Get(LONG_PRESS_INFO_PROP, false);
}

bool AdminGameMenu::SSLAcceptAll() { return AdminMenu::IsForTester() && Get(SSL_ACCEPT_ALL_PROP, false); }

std::vector<std::string> AdminGameMenu::Changes() {
    std::vector<std::string> changes;
    const std::pair<const char*, const char*> kept[] = {{ENV_PROP, "environment"},
                                                        {HOST_URL_PROP, "server"},
                                                        {LONG_PRESS_INFO_PROP, "long presses"},
                                                        {SSL_ACCEPT_ALL_PROP, "certificates"},
                                                        {SPRITE_PLATFORM_PROP, "pictures"},
                                                        {THEME_PROP, "theme"}};
    // A missing key and a stored "False" both count as unchanged, so a switch that holds "False"
    // isn't listed.
    for (const auto& [key, name] : kept)
        if (const auto value = Prefs::GetText(GetPropKey(key)); value && *value != "False") changes.push_back(name);
    return changes;
}

void AdminGameMenu::ResetChoices() {
    ServerChoice::Forget();
    // These two are read from Prefs at each query, so deleting the keys is enough. Pictures and
    // theme also have state in the running game, which is why they go through their own functions
    // below.
    for (const char* const key : {LONG_PRESS_INFO_PROP, SSL_ACCEPT_ALL_PROP}) Prefs::DeleteKey(GetPropKey(key));
    SetSpritePlatform({});
    ClearThemeOverride();
}

// Language, pictures and theme

void AdminGameMenu::AddLooks() {
    rows_.Title("Looks");
    std::vector<std::string> cultures{"The device's"};
    for (const auto& known : LocaleCodes::LocaleCulturesFallbacks) cultures.emplace_back(known.culture);
    // Entry 0 stands for the device's language, and is also chosen when the stored culture isn't
    // in the list.
    const auto found = std::ranges::find(cultures, DeviceChoices().GetText(Locales::LOCALE_CURRENT_PREF));
    language_ = &rows_.Add("Language")
                     .WithChoice(cultures, found == cultures.end() ? 0 : int(found - cultures.begin()))
                     .WithButton("Save", *this, [this] { SaveLocale(); });

    std::vector<std::string> resolutions{"The screen's"};
    for (const Resolution& known : Resolutions) resolutions.emplace_back(known.name);
    rows_.Add("Pictures")
        .WithChoice(resolutions, Get(SPRITE_PLATFORM_PROP, -1) + 1)
        .Choice()
        .OnValueChanged.AddListener(engine::Delegate<void(int)>::Free([](int chosen) {
            // The list is shifted by one against the enum, because entry 0 is "The screen's": a
            // missing choice, read as -1, shows entry 0, and RES_1x, stored as 2, shows entry 3.
            // Here the shift is undone, and entry 0 becomes no choice at all.
            SetSpritePlatform(chosen > 0 ? std::optional(PlatformResolution(chosen - 1)) : std::nullopt);
        }));
}

void AdminGameMenu::SaveLocale() {
    const bool isDevices = language_->Choice().Value() <= 0;
    const std::string chosen = isDevices ? KestrowPlugin::KWPlugin::GetDeviceLocale() : language_->Choice().Text();
    // The device may report a culture in a form of its own, so it is validated first; a chosen one
    // comes from the list of known cultures and is passed as it is.
    Locales::Instance().ReloadLocales(isDevices ? LocaleCodes::ValidateCultureName(chosen) : chosen);
    // Without the key AddLooks shows "The device's" at the next opening. It is deleted after the
    // reload, so that a value written there would go as well.
    if (isDevices) DeviceChoices().Delete(Locales::LOCALE_CURRENT_PREF);
    // Texts that hold a number or a name are written when their screen comes.
    if (ICurrentScene::Current().IsLobby()) ITraveler::Current().TravelToScene("RecoverLobbyHelper");
}

// Looks for the screen's platform by its name, such as "2x", and takes the position in Resolutions
// as the enum value; an unknown name gives RES_1x.
AdminGameMenu::PlatformResolution AdminGameMenu::CurrentScreenSpritePlatformEnum() {
    const auto fitting =
        std::ranges::find(Resolutions, ScreenUtils::ResolveScreenSpritePlatform(), &Resolution::platform);
    return fitting == std::end(Resolutions) ? PlatformResolution::RES_1x
                                            : PlatformResolution(fitting - std::begin(Resolutions));
}

AdminGameMenu::PlatformResolution AdminGameMenu::GetSpritePlatformEnum() {
    const int choice = Get(SPRITE_PLATFORM_PROP, -1);
    // A stored number outside the table, such as 3, is treated like no choice. GetSpritePlatform
    // relies on this, as it uses the result as an index without checking again.
    const bool isChosen = choice >= 0 && choice < int(std::size(Resolutions));
    return isChosen ? PlatformResolution(choice) : CurrentScreenSpritePlatformEnum();
}

std::string AdminGameMenu::GetSpritePlatform() { return Resolutions[int(GetSpritePlatformEnum())].platform; }

/// Packaged pictures follow at once; those of the content server as they are fetched.
void AdminGameMenu::SetSpritePlatform(std::optional<PlatformResolution> choice) {
    if (choice)
        Set(SPRITE_PLATFORM_PROP, int(*choice));
    else
        Prefs::DeleteKey(GetPropKey(SPRITE_PLATFORM_PROP));
    auto& app = engine::Application::Current();
    // With RES_2x the stored number is 1, the scale 1 and the toolkit a ChosenResolution. Without
    // a choice the key is gone, the scale is 0 and the toolkit null.
    app.Get<engine::PictureDetail>().scale = choice ? Resolutions[int(*choice)].scale : 0;
    // ChosenResolution asks GetSpritePlatform each time, which reads Prefs, so it holds nothing
    // that a later choice would have to update. The application owns the object, so the pointer
    // outlives this call.
    ISpriteToolkit::SetCurrent(choice ? &app.Get<ChosenResolution>() : nullptr);
}

void AdminGameMenu::AddTheme() {
    const std::string& current = ThemeManager::Instance().CurrentTheme();
    theme_ = &rows_.Add("Theme").WithChoice({std::begin(Themes), std::end(Themes)}, PresetOf(current));
    // Picking a preset only writes its name into the field below; nothing is stored or applied
    // before "Save" is pressed there. ownTheme_ is set further down, so the list mustn't change
    // before this function is through.
    theme_->Choice().OnValueChanged.AddListener({*this, [this](int preset) { ownTheme_->SetText(ThemeOf(preset)); }});
    theme_->WithButton("Reset", *this, [this] {
        ClearThemeOverride();
        theme_->Choice().SetValue(PresetOf(ThemeManager::Instance().CurrentTheme()));
    });
    // Any name can be typed, also one that isn't among the presets; the list then shows preset 0
    // at the next opening, while this field shows the name.
    ownTheme_ = &rows_.Add("Its name").WithField(current).WithButton("Save", *this, [this] {
        SetThemeOverride(ownTheme_->Text());
    });
}

void AdminGameMenu::SetThemeOverride(const std::string& theme) {
    Set(THEME_PROP, theme);
    ThemeManager::Instance().UpdateTheme(theme);
    RefreshMusic();
}

void AdminGameMenu::ClearThemeOverride() {
    Prefs::DeleteKey(GetPropKey(THEME_PROP));
    ThemeManager::Instance().UpdateTheme("default");
    RefreshMusic();
}

// Links and pages

void AdminGameMenu::AddPages() {
    rows_.Title("Ways in");
    promo_ = &rows_.Add("Promotion").WithField("").WithButton("Connect", *this, [this] { Reconnect(); });
    page_ = &rows_.Add("Web page").WithField("").WithButton("Open", *this, [this] { OpenPage(page_->Text()); });
    // The defaults of WebViewOptions are the initial positions of the switches.
    const WebViewOptions usual;
    // The first text of each entry is the key under which OpenPage passes the switch to the popup,
    // so it can't be renamed here alone.
    const std::tuple<const char*, const char*, bool> options[] = {
        {"transparent", "The game shows through", usual.transparent},
        {"showCloseButton", "With a button that closes it", usual.showCloseButton},
        {"showDim", "The game behind it is dim", usual.showDim},
        {"fullscreen", "As large as the screen", usual.fullscreen}};
    for (const auto& [key, label, isOn] : options)
        pageOptions_[key] = &rows_.Add(std::string("   ") + label).WithSwitch(isOn, {});
}

/// Asks for the address when there is none.
void AdminGameMenu::OpenPage(const std::string& address) {
    const auto onTyped = [this](UI::KeyboardReturnType type, const std::string& text) {
        // Calls OpenPage again only with a text, so the keyboard doesn't come a second time; any
        // other way of ending the input, or an empty one, does nothing.
        if (type == UI::KeyboardReturnType::Submit && !text.empty()) OpenPage(text);
    };
    if (address.empty()) return UI::Keyboard::Input("https://", {*this, onTyped});
    engine::Table data{{"url", address}};
    // Needs the rows that AddPages has made: the lookup of "showCloseButton" below would insert an
    // empty reference if it were missing.
    for (const auto& [key, row] : pageOptions_) data.Set(key, row->IsOn());
    data.Set("enableEscapeKey", !pageOptions_["showCloseButton"]->IsOn());  // there has to be a way out
    HideWindow();
    IPopups::Current().Open({.popup = "PopupWebview", .data = data});
}

void AdminGameMenu::Reconnect() {
    // The promotion has to be set before the reconnect begins; an empty field leaves the one
    // already set as it is.
    if (!promo_->Text().empty()) IDeepLinkingService::Current().SetPromo(promo_->Text());
    IGameClient::Current().Reconnect();
}

std::string AdminGameMenu::GenerateInfoText() {
    const auto title = [](const char* name) { return Fmt("\n\n<b>{0}:</b>", name); };
    // Each title begins with two line breaks, which the first one drops. Campaigns and player
    // appear only when there are any, since their lines read objects that don't exist before.
    return title("GENERAL").substr(2) +
           GameReport::General(Fmt("\n - Version Code: {0}", ProjectSettings::GetBundleVersionCode())) +
           (ICampaigns::HasCurrent() ? title("CAMPAIGNS") + CampaignLines() : "") +
           (IGameClient::Current().MySelf() ? title("PLAYER") + PlayerLines() : "") + title("DEVICE") + DeviceLines() +
           Fmt("\n - AdvertisingId: {0}", AdvertisingId()) + title("GAME SERVER") + GameReport::GameServer();
}

}  // namespace KestrowLib
