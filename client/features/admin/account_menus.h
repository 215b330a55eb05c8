#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/features/admin/admin_menu.h"
#include "client/match/model/neighbours/admin_qa_menu_events.h"
#include "client/servers/connection/login_platforms.h"

// Panels that act on the player's login, account and match. Those that act on the game behind the window hide it.

namespace KestrowLib {

/// "QA": who plays, more to see, and ways to break things.
class AdminQaMenu : public AdminMenuCategory<AdminQaMenu>,
                    public TandrelRudivirod::Domain::GameFramework::AdminQaMenuEvents {
public:
    static constexpr const char *MENU_TITLE = "QA", *MENU_TEMPLATE = "AdminMenu/Menus/AdminQaMenu";

    static void Describe(engine::ClassBuilder<AdminQaMenu>& type);

    /// Matches aren't as they were delivered.
    static bool HasChanges();
    static void ResetChoices();

    void OnOpen() override;

private:
    void SetInfoLabel(const std::string& header, const std::string& body);
    void AddGame();
    void AddMatch();
    void Logout();
    void LeaveRookie();

    IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

/// "Connection Tester": merges, renewed logins, and accounts that are to be deleted.
class AdminConnectionMenu : public AdminMenuCategory<AdminConnectionMenu> {
public:
    static constexpr const char *MENU_TITLE = "Connection Tester",
                                *MENU_TEMPLATE = "AdminMenu/Menus/AdminConnectionMenu";

    static void Describe(engine::ClassBuilder<AdminConnectionMenu>& type);
    void OnOpen() override;

private:
    LoginPlatform Chosen() const;
    void Merge();
    void Refresh();
    void UpdateDeleteStatus();
    ILoginPlatformService* GetCurrentLoginPlatformService();
    engine::Task<> Cancel();

    IOC::ServiceBridge<IConnectionData> data_;
    IOC::ServiceBridge<ILoginPlatformProviderService> platforms_;
    engine::Ref<AdminRow> provider_, delete_, cancel_;
};

/// "Remote Prefs": back to the beginning, on the device or at the servers.
class PrefsAdminMenu : public AdminMenuCategory<PrefsAdminMenu> {
public:
    static constexpr const char *MENU_TITLE = "Remote Prefs", *MENU_TEMPLATE = "AdminMenu/Menus/PrefsAdminMenu";
    static constexpr bool ADMIN_ONLY = true;

    static void Describe(engine::ClassBuilder<PrefsAdminMenu>& type);
    void OnOpen() override;

private:
    engine::Task<> ResetLobbyTutorial();
    engine::Task<> ResetAllSettings();
    void CleanLocalFeatureFlags();
    /// The server throws the player out when it is done.
    void AskServer(const char* action, const std::string& what, AdminRow& row);

    engine::Ref<AdminRow> tutorial_, all_, features_, user_, login_;
};

/// "Match": asks the game server for a certain one.
class AdminMatchMenu : public AdminMenuCategory<AdminMatchMenu> {
public:
    static constexpr const char *MENU_TITLE = "Match", *MENU_TEMPLATE = "AdminMenu/Menus/AdminMatchMenu";

    static void Describe(engine::ClassBuilder<AdminMatchMenu>& type);
    void OnOpen() override;

private:
    engine::Ref<AdminRow> match_;
};

/// "Url tester": where a short address leads.
class AdminUrlMenu : public AdminMenuCategory<AdminUrlMenu> {
public:
    static constexpr const char *MENU_TITLE = "Url tester", *MENU_TEMPLATE = "AdminMenu/Menus/AdminUrlMenu";

    static void Describe(engine::ClassBuilder<AdminUrlMenu>& type);
    void OnOpen() override;

private:
    void Resolve();

    engine::Ref<AdminRow> address_, answer_;
};

}  // namespace KestrowLib
