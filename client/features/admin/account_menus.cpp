#include "client/features/admin/account_menus.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/admin/debug_info.h"
#include "client/features/game_client/game_client.h"
#include "client/match/model/neighbours/admin_qa_menu_events.h"
#include "client/servers/net/facade/kill_connection_signal.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/user_settings_manager.h"
#include "client/shell/app/log_out.h"
#include "engine/files/preferences.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;

constexpr int ResolveSeconds = 30;

void HideWindow(const engine::Component& panel) {
    if (auto* const window = panel.Object().GetInAncestors<AdminMenu>()) window->Show(false);
}

engine::Preferences& DevicePreferences() { return engine::Application::Current().Get<engine::Preferences>(); }

}  // namespace

// QA

void AdminQaMenu::Describe(engine::ClassBuilder<AdminQaMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminQaMenu::signals_);
}

void AdminQaMenu::OnOpen() {
    const IGameClient& client = IGameClient::Current();
    rows_.Title("Who plays");
    SetInfoLabel("GameName", ProjectSettings::GetGameName());
    if (client.PlayerVariables()) {
        SetInfoLabel("KestrowId", std::to_string(client.GetPlayerKestrowId()));
        SetInfoLabel("Nickname", client.GetPlayerName());
    }
    rows_.Add("Log out").WithButton("Log out", {*this, [this] { Logout(); }});
    if (RoomInfo::Current().Rookie)
        rows_.Add("This is a match for beginners").WithButton("Leave", {*this, [this] { LeaveRookie(); }});

    rows_.Title("The game");
    rows_.Add("Show what the game does")
        .WithSwitch(false, {*this, [this](bool isOn) {
                                TandrelRudivirod::Presentation::Helpers::DebugInfo::MakeReady();
                                TandrelRudivirod::Presentation::Helpers::DebugToggleSignal signal;
                                signal.Enabled = isOn;
                                signals_->Publish(signal);
                            }});
    rows_.Add("The line to the game server").WithButton("Drop", {*this, [this] {
                                                                     signals_->Publish(KillConnectionSignal());
                                                                 }});
    rows_.Add("The older panel").WithButton("Open", {*this, [this] {
                                                         HideWindow(*this);
                                                         GameClient::Get()->Admin().OpenAdminMenu();
                                                     }});
    AddMatch();
}

void AdminQaMenu::SetInfoLabel(const std::string& header, const std::string& body) {
    rows_.Add("- " + header + ": " + body).WithButton("Copy", engine::Delegate<void()>::Free([body] {
                                                          engine::SystemPort::Current().SetClipboard(body);
                                                      }));
}

void AdminQaMenu::AddMatch() {
    using TandrelRudivirod::Domain::GameFramework::AdminQaMenuEvents;
    using TandrelRudivirod::Domain::GameFramework::GameMode;
    const auto isOn = DevicePreferences().GetInt("LudoModeActive") == 1;
    rows_.Add("Matches by the rules of Ludo").WithSwitch(isOn, engine::Delegate<void(bool)>::Free([](bool isLudo) {
                                                             DevicePreferences().Set("LudoModeActive", isLudo ? 1 : 0);
                                                             AdminQaMenuEvents::OnLudoGameModeChanged.InvokeSafe(
                                                                 isLudo ? GameMode::Ludo : GameMode::Rudivirod);
                                                         }));
}

void AdminQaMenu::Logout() {
    HideWindow(*this);
    LogOut();
}

void AdminQaMenu::LeaveRookie() {
    HideWindow(*this);
    if (!RoomInfo::Current().Rookie) return;
    ICampaigns::Current().SetLastGameResult("GAME_LEAVE");
    GameRequests::RequestExitRoom(false);
}

// Connection

void AdminConnectionMenu::Describe(engine::ClassBuilder<AdminConnectionMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminConnectionMenu::data_).Inject(&AdminConnectionMenu::platforms_);
}

void AdminConnectionMenu::OnOpen() {
    provider_ = &rows_.Add("Platform").WithChoice({"Facebook", "Google Play", "Apple", "Huawei", "Twitter"}, 0);
    rows_.Add("Make one account of both").WithButton("Merge", {*this, [this] { Merge(); }});
    rows_.Add("Log in there anew").WithButton("Refresh", {*this, [this] { Refresh(); }});
    delete_ = &rows_.Add("").WithButton("Delete", {*this, [this] {
                                                       if (auto* const platform = GetCurrentLoginPlatformService())
                                                           platform->DeleteAccount();
                                                       UpdateDeleteStatus();
                                                   }});
    cancel_ = &rows_.Add("").WithButton("Keep", {*this, [this] { Cancel(); }});
    UpdateDeleteStatus();
}

LoginPlatform AdminConnectionMenu::Chosen() const {
    constexpr LoginPlatform Platforms[] = {LoginPlatform::Facebook, LoginPlatform::GooglePlay, LoginPlatform::Apple,
                                           LoginPlatform::Huawei, LoginPlatform::None};
    return Platforms[std::max(0, provider_->Choice().Value())];
}

void AdminConnectionMenu::Merge() {
    const LoginPlatform platform = Chosen();
    if (platform == LoginPlatform::Facebook || platform == LoginPlatform::GooglePlay)
        IConnectionStateService::Current().Merge(platform);
    else
        CoreLogger::Admin().Info()(platform == LoginPlatform::Huawei ? ":Just in huawei builds: "
                                                                     : ": Nothing happen yet: ");
    HideWindow(*this);
}

void AdminConnectionMenu::Refresh() {
    const LoginPlatform platform = Chosen();
    if (platform == LoginPlatform::Facebook)
        FacebookController::Current().EnsureLoggedIn(
            engine::Delegate<void()>::Free([] { CoreLogger::Admin().Info()(": Ensure Facebook logged in done: "); }),
            "facebook.loginreminder", "PopupSystem.FacebookLoginReminder");
    else
        CoreLogger::Admin().Info()(": Nothing happen yet: ");
    HideWindow(*this);
}

ILoginPlatformService* AdminConnectionMenu::GetCurrentLoginPlatformService() {
    return platforms_->GetPlatformService(data_->GetLoginPlatform());
}

void AdminConnectionMenu::UpdateDeleteStatus() {
    const auto* const platform = GetCurrentLoginPlatformService();
    const bool canDelete = platform && platform->IsDeleteAccountOptionAvailable();
    const bool canKeep = platform && platform->IsCancelDeleteAccountOptionAvailable();
    delete_->SetLabel(std::string("The account can be deleted: ") + (canDelete ? "True" : "False"));
    cancel_->SetLabel(std::string("It is to be deleted, and can be kept: ") + (canKeep ? "True" : "False"));
    delete_->EnableButton(canDelete);
    cancel_->EnableButton(canKeep);
}

engine::Task<> AdminConnectionMenu::Cancel() {
    ILoginPlatformService* const platform = GetCurrentLoginPlatformService();
    if (!platform) co_return;
    try {
        co_await platform->CancelDeleteAccount();
    } catch (const std::exception& error) {
        CoreLogger::Admin().Info()(": Error: {0}", error.what());
    }
    UpdateDeleteStatus();
}

// Preferences

void PrefsAdminMenu::Describe(engine::ClassBuilder<PrefsAdminMenu>& type) { type.Base<AdminMenuWidget>(); }

void PrefsAdminMenu::OnOpen() {
    rows_.Title("On this device");
    all_ =
        &rows_.Add("All settings as they were delivered").WithButton("Reset", {*this, [this] { ResetAllSettings(); }});
    features_ = &rows_.Add("Features as the server has them").WithButton("Reset", {*this, [this] {
                                                                                       CleanLocalFeatureFlags();
                                                                                   }});
    rows_.Title("At the servers");
    user_ = &rows_.Add("The player begins anew").WithButton("Reset", {*this, [this] { AskServer("reset", *user_); }});
    login_ = &rows_.Add("The last login was never").WithButton("Reset", {*this, [this] {
                                                                             AskServer("resetLastLogin", *login_);
                                                                         }});
}

void PrefsAdminMenu::ResetAllSettings() {
    all_->EnableButton(false);
    all_->SetLabel("Resetting... Wait!");
    auto& settings = IOC::ActiveContainer::Resolve<IUserSettingsManager>().Service();
    settings.SetToDefaults(true);
    IGameClient::Current().SaveUserSettings({*this, [this] {
                                                 all_->SetLabel("Reset All: success");
                                                 all_->EnableButton(true);
                                             }});
    Prefs::DeleteAll();
}

void PrefsAdminMenu::CleanLocalFeatureFlags() {
    features_->EnableButton(false);
    features_->SetLabel("Resetting... Wait!");
    IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->Reset();
    IGameClient::Current().SaveUserSettings({*this, [this] {
                                                 features_->SetLabel("Done");
                                                 features_->EnableButton(true);
                                             }});
}

void PrefsAdminMenu::AskServer(const char* what, AdminRow& row) {
    GameRequests::RequestAdminAction(std::string(what));
    user_->EnableButton(false);
    login_->EnableButton(false);
    row.SetLabel("Resetting... Please wait until you get disconnected!");
}

// Match and addresses

void AdminMatchMenu::Describe(engine::ClassBuilder<AdminMatchMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminMatchMenu::OnOpen() {
    match_ =
        &rows_.Add("Match").WithField("").WithButton("Play", {*this, [this] {
                                                                  const std::string match = match_->Text();
                                                                  HideWindow(*this);
                                                                  GameClient::Get()->Rooms().RequestRoomMatch(match);
                                                              }});
}

void AdminUrlMenu::Describe(engine::ClassBuilder<AdminUrlMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminUrlMenu::OnOpen() {
    address_ = &rows_.Add("Short address").WithField("").WithButton("Resolve", {*this, [this] { Resolve(); }});
    answer_ = &rows_.Add("");
}

void AdminUrlMenu::Resolve() {
    if (address_->Text().empty()) return;
    const auto resolved = [this](const std::string& address) {
        answer_->SetLabel("Expanded URL: " + address);
        rows_.Arrange();
    };
    HTTPClient::ResolveUrl(address_->Text(), {*this, resolved}, ResolveSeconds);
}

}  // namespace KestrowLib
