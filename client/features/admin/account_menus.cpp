#include "client/features/admin/account_menus.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/admin/debug_info.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/features/admin/pawn_labels.h"
#include "client/features/game_client/game_client.h"
#include "client/features/tutorial/tutorial_user_settings.h"
#include "client/servers/connection/device_identification.h"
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
constexpr double SaveSeconds = 20;

using TandrelRudivirod::Presentation::Helpers::PawnLabels;

constexpr const char* LudoMode = "LudoModeActive";

engine::Preferences& DevicePreferences() { return engine::Application::Current().Get<engine::Preferences>(); }

void ActivateLudoMode(bool isLudo) {
    using TandrelRudivirod::Domain::GameFramework::GameMode;
    DevicePreferences().Set(LudoMode, isLudo ? 1 : 0);
    AdminQaMenu::OnLudoGameModeChanged.InvokeSafe(isLudo ? GameMode::Ludo : GameMode::Rudivirod);
}

void LogUnsupported(LoginPlatform platform) {
    CoreLogger::Admin().Info()(platform == LoginPlatform::Huawei ? ":Just in huawei builds: "
                                                                 : ": Nothing happen yet: ");
}

}  // namespace

// QA

void AdminQaMenu::Describe(engine::ClassBuilder<AdminQaMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminQaMenu::signals_);
}

void AdminQaMenu::OnOpen() {
    const IGameClient& client = IGameClient::Current();
    rows_.Title("Who plays");
    SetInfoLabel("GameName", ProjectSettings::GetGameName());
    // The id itself would let others log in as this device's guest.
    SetInfoLabel("Device", IOC::ActiveContainer::Resolve<IDeviceIdentification>()->PublicTag());
    if (const auto me = client.MySelf()) {
        SetInfoLabel("KestrowId", std::to_string(client.GetPlayerKestrowId()));
        SetInfoLabel("PlayerId", std::to_string(me->id));
        SetInfoLabel("Nickname", client.GetPlayerName());
    }
    rows_.Add("Log out").WithButton("Log out", *this, [this] { Logout(); });
    if (RoomInfo::Current().Rookie)
        rows_.Add("This is a match for beginners").WithButton("Leave", *this, [this] { LeaveRookie(); });
    AddGame();
    if (ProjectSettings::GetGameName().find("rudivirod") != std::string::npos) AddMatch();
}

void AdminQaMenu::AddGame() {
    rows_.Title("The game");
    rows_.Add("What it writes to its log").WithButton("Read", *this, [this] {
        if (auto* const window = Object().GetInAncestors<AdminMenu>())
            window->OpenCategoryLater("AdminMenu/Menus/AdminLogViewer");
    });
    rows_.Add("Show what the game does").WithSwitch(false, *this, [this](bool isOn) {
        TandrelRudivirod::Presentation::Helpers::DebugInfo::MakeReady();
        TandrelRudivirod::Presentation::Helpers::DebugToggleSignal signal;
        signal.Enabled = isOn;
        signals_->Publish(signal);
    });
    rows_.Add("The line to the game server").WithButton("Drop", *this, [this] {
        signals_->Publish(KillConnectionSignal());
    });
    rows_.Add("The older panel").WithButton("Open", *this, [this] {
        HideWindow();
        GameClient::Get()->Admin().OpenAdminMenu();
    });
}

void AdminQaMenu::SetInfoLabel(const std::string& header, const std::string& body) {
    const auto copy = [body] { engine::SystemPort::Current().SetClipboard(body); };
    rows_.Add("- " + header + ": " + body).WithButton("Copy", engine::Delegate<void()>::Free(copy));
}

void AdminQaMenu::AddMatch() {
    rows_.Title("Matches");
    const std::pair<const char*, const char*> labels[] = {{PawnLabels::PawnId, "Pawns say which they are"},
                                                          {PawnLabels::PawnState, "Pawns say what they do"},
                                                          {PawnLabels::PawnLayer, "Pawns say where they are drawn"}};
    for (const auto& [key, text] : labels) {
        const auto keep = [key = key](bool isOn) {
            DevicePreferences().Set(key, isOn ? 1 : 0);
            PawnLabels::MakeReady();
        };
        rows_.Add(text).WithSwitch(DevicePreferences().GetInt(key) == 1, engine::Delegate<void(bool)>::Free(keep));
    }
    rows_.Add("They go by the rules of Ludo")
        .WithSwitch(DevicePreferences().GetInt(LudoMode) == 1, engine::Delegate<void(bool)>::Free(&ActivateLudoMode));
}

bool AdminQaMenu::HasChanges() { return PawnLabels::AreOn() || DevicePreferences().GetInt(LudoMode) == 1; }

void AdminQaMenu::ResetChoices() {
    for (const char* const key : {PawnLabels::PawnId, PawnLabels::PawnState, PawnLabels::PawnLayer})
        DevicePreferences().Delete(key);
    if (DevicePreferences().GetInt(LudoMode) == 1) ActivateLudoMode(false);
}

void AdminQaMenu::Logout() {
    HideWindow();
    LogOut();
}

void AdminQaMenu::LeaveRookie() {
    HideWindow();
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
    rows_.Add("Make one account of both").WithButton("Merge", *this, [this] { Merge(); });
    rows_.Add("Log in there anew").WithButton("Refresh", *this, [this] { Refresh(); });
    delete_ = &rows_.Add("").WithButton("Delete", *this, [this] {
        if (auto* const platform = GetCurrentLoginPlatformService()) platform->DeleteAccount();
        UpdateDeleteStatus();
    });
    cancel_ = &rows_.Add("").WithButton("Keep", *this, [this] { Cancel(); });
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
        LogUnsupported(platform);
    HideWindow();
}

void AdminConnectionMenu::Refresh() {
    const LoginPlatform platform = Chosen();
    if (platform == LoginPlatform::Facebook)
        FacebookController::Current().EnsureLoggedIn(
            engine::Delegate<void()>::Free([] { CoreLogger::Admin().Info()(": Ensure Facebook logged in done: "); }),
            "facebook.loginreminder", "PopupSystem.FacebookLoginReminder");
    else if (platform == LoginPlatform::GooglePlay)
        GooglePlayController::EnsureGooglePlayLoggedIn(
            engine::Delegate<void()>::Free([] { CoreLogger::Admin().Info()(": Ensure Google Play logged in done: "); }),
            "googleplay.loginreminder", "PopupSystem.GooglePlayLoginReminder");
    else
        LogUnsupported(platform);
    HideWindow();
}

ILoginPlatformService* AdminConnectionMenu::GetCurrentLoginPlatformService() {
    const LoginPlatform platform = data_->GetLoginPlatform();
    CoreLogger::Admin().Info()(": Login Platform Qualifier: {0}", platform);
    return platforms_->GetPlatformService(platform);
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
    tutorial_ = &rows_.Add("The tutorial begins anew").WithButton("Reset", *this, [this] { ResetLobbyTutorial(); });
    all_ = &rows_.Add("All settings as they were delivered").WithButton("Reset", *this, [this] { ResetAllSettings(); });
    features_ =
        &rows_.Add("Features as the server has them").WithButton("Reset", *this, [this] { CleanLocalFeatureFlags(); });
    rows_.Title("At the servers");
    user_ =
        &rows_.Add("The player begins anew").WithButton("Reset", *this, [this] { AskServer("reset", "User", *user_); });
    login_ = &rows_.Add("The last login was never").WithButton("Reset", *this, [this] {
        AskServer("resetLastLogin", "last Login", *login_);
    });
}

engine::Task<> PrefsAdminMenu::ResetLobbyTutorial() {
    tutorial_->EnableButton(false);
    tutorial_->SetColor(engine::Color::Hex(0xB5AAC9));
    tutorial_->SetLabel("Resetting... Wait!");
    if (auto* const settings = Settings::TutorialUserSettings::Instance()) {
        settings->Step = settings->StepInGame = 0;
        settings->NotifyPropertyChanged("Step");
    }
    const bool isSaved = co_await SaveSettings(SaveSeconds);
    tutorial_->SetColor(engine::Color::Hex(isSaved ? 0x7BE0AE : 0xFF8FB1));
    tutorial_->SetLabel(isSaved ? "Tutorial reset success" : "Tutorial reset failed! Check the logs");
    tutorial_->EnableButton(true);
}

engine::Task<> PrefsAdminMenu::ResetAllSettings() {
    all_->EnableButton(false);
    all_->SetLabel("Resetting... Wait!");
    IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SetToDefaults(true);
    if (auto* const tools = Settings::DebugUserSettings::Instance()) tools->Deserialize({});  // forgets its profiles
    const engine::Task<bool> save = SaveSettings(SaveSeconds);
    Prefs::DeleteAll();
    const bool isSaved = co_await save;
    all_->SetLabel(isSaved ? "Reset All: success" : "Reset All: failed");
    all_->EnableButton(true);
}

void PrefsAdminMenu::CleanLocalFeatureFlags() {
    features_->EnableButton(false);
    features_->SetLabel("Resetting... Wait!");
    IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->Reset();
    const auto sayDone = [this] {
        features_->SetLabel("Done");
        features_->EnableButton(true);
    };
    IGameClient::Current().SaveUserSettings({*this, sayDone});
}

void PrefsAdminMenu::AskServer(const char* action, const std::string& what, AdminRow& row) {
    GameRequests::RequestAdminAction(std::string(action));
    user_->EnableButton(false);
    login_->EnableButton(false);
    row.SetLabel("Resetting " + what + "... Please wait until you get disconnected!");
}

// Match and addresses

void AdminMatchMenu::Describe(engine::ClassBuilder<AdminMatchMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminMatchMenu::OnOpen() {
    match_ = &rows_.Add("Match").WithField("").WithButton("Play", *this, [this] {
        const std::string match = match_->Text();
        HideWindow();
        GameClient::Get()->Rooms().RequestRoomMatch(match);
    });
}

void AdminUrlMenu::Describe(engine::ClassBuilder<AdminUrlMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminUrlMenu::OnOpen() {
    address_ = &rows_.Add("Short address").WithField("").WithButton("Resolve", *this, [this] { Resolve(); });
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
