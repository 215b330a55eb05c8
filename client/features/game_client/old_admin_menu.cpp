#include "client/features/game_client/old_admin_menu.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_report.h"
#include "client/features/game_client/game_server_info.h"
#include "client/screens/legacy_ui/node/children.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/device_report.h"
#include "engine/input/button.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

constexpr double SecondsBetweenReports = 0.25;

}  // namespace

void OldAdminMenu::Describe(engine::ClassBuilder<OldAdminMenu>& type) { type.Base<Component>(); }

void OldAdminMenu::Created() {
    OnButtonClick("ButtonHideShow", {*this, [this] { Toggle(); }});
    OnButtonClick("ButtonClose", {*this, [] { GameClient::Get()->Admin().SetEnableAdminMenu(false); }});
    OnButtonClick("ButtonGameServerLog", {*this, [this] {
                                              GameServerInfo::ToggleGameServerLog();
                                              UpdateButtonState();
                                          }});
    OnButtonClick("ButtonGameServerDebug", {*this, [this] {
                                                GameServerInfo::ToggleGameServerDebug();
                                                UpdateButtonState();
                                            }});
    OnButtonClick("ButtonAdminServer", {*this, [this] {
                                            AdminTools& tools = GameClient::Get()->Admin();
                                            tools.IsAdminServerActive() ? tools.StopAdminServer()
                                                                        : tools.StartAdminServer();
                                            UpdateButtonState();
                                        }});
    OnButtonClick("ButtonLogger", {*this, [this] {
                                       GameClient::Get()->Admin().ToggleRemoteLog();
                                       UpdateButtonState();
                                   }});
    OnButtonClick(
        "ButtonKillConnection",
        {*this, [] { GameClient::Get()->Commands().SendAdminCommand({.Type = AdminCommandType::KillConnection}); }});
    UpdateButtonState();
}

void OldAdminMenu::OnButtonClick(const char* button, engine::Delegate<void()> action) {
    if (auto* const found = Children::Get<engine::TapButton>(Object(), button)) found->OnTap(std::move(action));
}

void OldAdminMenu::UpdateButtonState() {
    const auto label = [this](const char* button, const std::string& text) {
        auto* const found = Children::Get<engine::TapButton>(Object(), button);
        auto* const shown = found ? Children::Get<engine::TextRenderer>(found->Object(), "Label") : nullptr;
        if (shown) shown->SetText(text);
    };
    label("ButtonHideShow", "Admin");
    label("ButtonClose", "Close");
    label("ButtonKillConnection", "Kill connection");
    const AdminTools& tools = GameClient::Get()->Admin();
    label("ButtonAdminServer", tools.IsAdminServerActive() ? "Stop Service" : "Start Service");
    label("ButtonLogger", tools.IsRemoteLogActive() ? "Stop Logger" : "Start Logger");
    if (auto* const logger = Children::Get<engine::TapButton>(Object(), "ButtonLogger"))
        logger->SetInteractable(tools.IsAdminServerActive());
    label("ButtonGameServerLog", GameServerInfo::IsGameServerLogEnabled() ? "Stop event log" : "Start event log");
    label("ButtonGameServerDebug", GameServerInfo::IsGameServerDebug() ? "Disable debug log" : "Enable debug log");
}

void OldAdminMenu::Toggle() {
    auto* const panel = Object().FindChild("MainPanel");
    if (panel) panel->SetActive(!panel->IsActive());
}

void OldAdminMenu::Frame() {
    auto* const info = Children::Get<engine::TextRenderer>(Object(), "LabelInfo");
    const double now = engine::RealSeconds();
    if (!info || !info->Object().IsActiveInHierarchy() || now < nextReport_) return;
    nextReport_ = now + SecondsBetweenReports;
    info->SetText(Report());
}

std::string OldAdminMenu::Report() {
    const std::string user = Fmt("\n - IdUser: {0}", IGameClient::Current().GetPlayerKestrowId());
    return "GENERAL:" + GameReport::General(user) + "\n\nTIME:" + GameServerInfo::GetGameServerTimes() +
           "\n\nDEVICE:" + DeviceLines() + Fmt("\n\nFACEBOOK:\n - AppId: {0}", ProjectSettings::GetFacebookAppId()) +
           "\n\nGAME SERVER:" + GameReport::GameServer();
}

}  // namespace KestrowLib
