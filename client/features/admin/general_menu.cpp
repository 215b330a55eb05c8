#include "client/features/admin/general_menu.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/game_client/game_server_info.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/native/keyboard.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/app/device_report.h"
#include "client/shell/theme/theme_manager.h"
#include "engine/culture/composite_format.h"
#include "engine/data/json.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

constexpr int ServerListSeconds = 30;
constexpr const char* DemoPrefix = "demo";
constexpr const char* Themes[] = {"defaultTheme", "christmas", "halloween", "sanvalentin"};

std::string ThemeOf(int preset) { return preset <= 0 ? "default" : Themes[preset]; }
int PresetOf(const std::string& theme) {
    const auto found = std::ranges::find(Themes, theme);
    return found == std::end(Themes) ? 0 : int(found - std::begin(Themes));
}

std::string Line(const char* format, const engine::ValueList& values) {
    return "\n" + engine::FormatText(engine::Culture::Invariant(), format, values);
}

}  // namespace

void AdminGameMenu::Describe(engine::ClassBuilder<AdminGameMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminGameMenu::OnOpen() {
    rows_.Add("All choices of these tools").WithButton("Reset", engine::Delegate<void()>::Free(&ResetAll));
    AddServers();
    AddLanguage();
    AddTheme();
    AddPages();
    rows_.Add("A long press tells a widget's name")
        .WithSwitch(ShouldShowWidgetInfoOnLongPress(),
                    engine::Delegate<void(bool)>::Free([](bool isOn) { Set(LONG_PRESS_INFO_PROP, isOn); }));
    const std::string info = GenerateInfoText();
    rows_.Add("How the game stands").WithButton("Copy", engine::Delegate<void()>::Free([info] {
                                                    engine::SystemPort::Current().SetClipboard(info);
                                                }));
    rows_.Add(info);
}

void AdminGameMenu::ResetAll() {
    for (const char* key : {ENV_PROP, HOST_URL_PROP, LONG_PRESS_INFO_PROP}) Prefs::DeleteKey(GetPropKey(key));
    ClearThemeOverride();
    IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->Reset();
    KWLog::EnableAll();
}

// The server

void AdminGameMenu::AddServers() {
    rows_.Title("Server");
    server_ = &rows_.Add("Which").WithChoice({}, 0).WithButton("Save", {*this, [this] { SaveEnvironment(); }});
    server_->Choice().OnValueChanged.AddListener<&AdminGameMenu::OnServerChosen>(this);
    host_ = &rows_.Add("Address").WithField("").WithButton("Reset", {*this, [this] { ResetEnvironment(); }});
    FetchServers();
}

void AdminGameMenu::FetchServers() {
    environments_ = {{"Production", ProjectSettings::GetGameHost(BackOfficeEnvironment::Production),
                      int(BackOfficeEnvironment::Production)},
                     {"Dev", "", int(BackOfficeEnvironment::Dev)}};
    const std::string& address = Settings::AdminMenuSettings::Current().BuildServer;
    if (address.empty()) return ReadServers("[]");
    const auto answered = [this, address](const WebResponse& response) {
        if (!response.HasError()) return ReadServers(response.Data());
        KWLog::E(CommonLogCategories::Admin)("Unable to retrieve demo environments from {0} - error: {1}", address,
                                             response.Error());
        ReadServers("[]");
    };
    HTTPClient::GetStatic(address, {*this, answered}, ServerListSeconds);
}

void AdminGameMenu::ReadServers(const std::string& answer) {
    const std::string current = ProjectSettings::GetGameHost();
    int chosen = EqualsIgnoreCase(current, environments_[0].host) ? 0 : 1;
    const auto list = engine::ParseJson(answer);
    const auto* servers = list ? list->If<engine::ValueList>() : nullptr;
    if (!servers)
        KWLog::E(CommonLogCategories::Admin)("Unable to retrieve demo environments: the answer is no list");
    else
        for (const engine::Value& item : *servers) {
            const auto* entry = item.If<engine::Table>();
            if (!entry) continue;
            const auto text = [entry](const char* name) {
                const auto* found = (*entry)[name].If<std::string>();
                return found ? *found : std::string();
            };
            const std::string name = text("name"), description = text("description");
            const bool isDemo = name.find(DemoPrefix) != std::string::npos;
            environments_.push_back({description.empty() ? name : name + " (" + description + ")", text("web"),
                                     int(isDemo ? BackOfficeEnvironment::Demo : BackOfficeEnvironment::Production)});
            if (chosen == 1 && EqualsIgnoreCase(environments_.back().host, current))
                chosen = int(environments_.size()) - 1;
        }
    std::vector<std::string> names;
    for (const Server& server : environments_) names.push_back(server.name);
    server_->Choice().SetOptions(names, chosen);
    host_->SetText(chosen == 1 ? current : ProjectSettings::GetGameHost(BackOfficeEnvironment::Dev));
    OnServerChosen(chosen);
}

/// Only that of a developer can be written by hand.
void AdminGameMenu::OnServerChosen(int chosen) {
    host_->Field().Object().Parent()->SetActive(environments_[std::size_t(chosen)].environment ==
                                                int(BackOfficeEnvironment::Dev));
}

void AdminGameMenu::SaveEnvironment() {
    const Server server = environments_[std::size_t(std::max(0, server_->Choice().Value()))];
    const std::string host = server.environment == int(BackOfficeEnvironment::Dev) ? host_->Text() : server.host;
    Prefs::DeleteAll();  // nobody takes the account of one server to another
    Set(ENV_PROP, server.environment);
    Set(HOST_URL_PROP, host);
    Prefs::Set(ProjectSettings::HOST_URL_PROP, host);
    IConnectionStateService::Current().FullDisconnect(false);
}

void AdminGameMenu::ResetEnvironment() {
    Prefs::DeleteKey(GetPropKey(ENV_PROP));
    Prefs::DeleteKey(GetPropKey(HOST_URL_PROP));
    Prefs::ClearPersistentStorage();
    IConnectionStateService::Current().FullDisconnect(false);
}

// Language and theme

void AdminGameMenu::AddLanguage() {
    rows_.Title("Looks");
    std::vector<std::string> cultures;
    for (const auto& known : LocaleCodes::LocaleCulturesFallbacks) cultures.emplace_back(known.culture);
    const auto found = std::ranges::find(cultures, Locales::Instance().LocaleCultureCode());
    const int chosen = found == cultures.end() ? 0 : int(found - cultures.begin());
    language_ =
        &rows_.Add("Language").WithChoice(cultures, chosen).WithButton("Save", {*this, [this] {
                                                                                    Locales::Instance().ReloadLocales(
                                                                                        language_->Choice().Text());
                                                                                }});
}

void AdminGameMenu::AddTheme() {
    const std::string& current = ThemeManager::Instance().CurrentTheme();
    theme_ = &rows_.Add("Theme").WithChoice({std::begin(Themes), std::end(Themes)}, PresetOf(current));
    theme_->Choice().OnValueChanged.AddListener({*this, [this](int preset) { ownTheme_->SetText(ThemeOf(preset)); }});
    theme_->WithButton("Reset", {*this, [this] {
                                     ClearThemeOverride();
                                     theme_->Choice().SetValue(0);
                                 }});
    ownTheme_ = &rows_.Add("Its name").WithField(current).WithButton("Save", {*this, [this] {
                                                                                  SetThemeOverride(ownTheme_->Text());
                                                                              }});
}

void AdminGameMenu::SetThemeOverride(const std::string& theme) {
    Set(THEME_PROP, theme);
    ThemeManager::Instance().UpdateTheme(theme);
}

void AdminGameMenu::ClearThemeOverride() {
    Prefs::DeleteKey(GetPropKey(THEME_PROP));
    ThemeManager::Instance().UpdateTheme("default");
}

// Links and pages

void AdminGameMenu::AddPages() {
    rows_.Title("Ways in");
    promo_ = &rows_.Add("Promotion").WithField("").WithButton("Connect", {*this, [this] { Reconnect(); }});
    page_ = &rows_.Add("Web page").WithField("").WithButton("Open", {*this, [this] { OpenPage(page_->Text()); }});
}

/// Asks for the address when there is none.
void AdminGameMenu::OpenPage(const std::string& address) {
    if (!address.empty())
        return void(IPopups::Current().Open({.popup = "PopupWebview", .data = engine::Table{{"url", address}}}));
    UI::Keyboard::Input("https://", {*this, [this](UI::KeyboardReturnType type, const std::string& text) {
                                         if (type == UI::KeyboardReturnType::Submit && !text.empty()) OpenPage(text);
                                     }});
}

void AdminGameMenu::Reconnect() {
    if (!promo_->Text().empty()) IDeepLinkingService::Current().SetPromo(promo_->Text());
    IGameClient::Current().Reconnect();
}

std::string AdminGameMenu::GenerateInfoText() {
    const IGameClient& client = IGameClient::Current();
    auto& server = IGameServerClient::Current();
    std::string text = DeviceReport(ProjectSettings::GetBackofficeEnvironmentLabel()).substr(1);
    text += Line(" - Game Host: {0}", {ProjectSettings::GetGameHost()});
    if (const UserVariables* const player = client.PlayerVariables())
        text += "\n\nPLAYER:" + Line(" - KestrowId: {0}", {client.GetPlayerKestrowId()}) +
                Line(" - Coins: {0}", {player->Coins}) + Line(" - Credits: {0}", {player->Credits}) +
                Line(" - NickName: {0}", {client.GetPlayerName()});
    const auto room = server.GetLastJoinedRoom();
    text += "\n\nGAME SERVER:" + Line(" - Connected: {0}", {client.IsTheoreticallyConnected()}) +
            Line(" - Debug: {0}", {GameServerInfo::IsGameServerDebug()}) +
            Line(" - Host: {0}:{1}", {GameServerInfo::GetGameServerIP(), GameServerInfo::GetGameServerPort()}) +
            Line(" - Version: {0}", {GameServerInfo::GetGameServerVersion()}) +
            Line(" - Zone: {0}", {GameServerInfo::GetGameServerZone()}) +
            Line(" - Connection mode: {0}", {GameServerInfo::GetGameServerConnectionMode()}) +
            Line(" - Room: {0}", {room ? room->name : "---"});
    return text;
}

}  // namespace KestrowLib
