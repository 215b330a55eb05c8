/*
 * Joins the admin tools to the program through one constant at the end, which hands over the
 * functions that register types, add services and start. StartServices makes one static
 * AdminWindow the current IAdminMenu, and the window passes its calls on to static functions of
 * the menus. On a login event the window decides whether the tools may run: they are either made
 * ready or stopped.
 */
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/bucket.h"
#include "client/features/admin/account_menus.h"
#include "client/features/admin/debug_info.h"
#include "client/features/admin/diagnostics_menus.h"
#include "client/features/admin/general_menu.h"
#include "client/features/admin/integration_settings.h"
#include "client/features/admin/log_menus.h"
#include "client/features/admin/net/net_admin_server.h"
#include "client/features/admin/pawn_labels.h"
#include "client/features/admin/picture_sample.h"
#include "client/features/admin/remote_menu.h"
#include "client/features/admin/samples_menu.h"
#include "client/features/admin/tester_menus.h"
#include "client/features/game_client/game_client.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

using namespace KestrowLib;

class AdminWindow : public IAdminMenu {
public:
    void Init(engine::Delegate<void()> isInCi) override { AdminMenu::Init(std::move(isInCi)); }
    // The permission is asked here first, so force does not get round it.
    void Open(bool full, bool force) override {
        if (AdminMenu::CanShowMenuButton()) AdminMenu::Open(full, force);
    }
    // AdminMenu hears of the login before the permission is asked. Without permission the tools
    // are stopped and nothing below is restored. Without settings only the connection and the log
    // profile are skipped.
    void OnLogin(const Events::AppLoginEvent&) {
        AdminMenu::OnLogin();
        if (!AdminMenu::CanShowMenuButton()) return StopTools();
        auto* const settings = Settings::DebugUserSettings::Instance();
        if (settings && settings->AdminServerAutoConnect)
            AdminRemoteClientMenu::Connect(settings->AdminServerHost, settings->AdminServerPort);
        // The last profile comes back only while no category is enabled, so categories that are
        // already on are left as they are.
        if (settings && KWLog::EnabledCategories().empty()) settings->UseLastProfile();
        TandrelRudivirod::Presentation::Helpers::PawnLabels::MakeReady();
    }
    /// Those that an administrator has left on.
    static void StopTools() {
        // None of the three is asked whether it is running, so each has to bear a stop while idle.
        AdminRemoteClientMenu::Disconnect();
        GameClient::Get()->Admin().StopAdminServer();
        TandrelRudivirod::Presentation::Helpers::DebugInfo::Hide();
    }
    bool IsShowing() const override { return AdminMenu::IsShowing(); }
    bool IsInputBlocked(engine::Vec2 pixel) const override { return AdminMenu::IsInputBlocked(pixel); }
    bool ShowsWidgetInfoOnLongPress() const override { return AdminGameMenu::ShouldShowWidgetInfoOnLongPress(); }
    // This and the next one need no check here: AdminStoreMenu asks for the permission itself.
    bool UsePurchaseFailed() const override { return AdminStoreMenu::UsePurchaseFailed(); }
    bool UseTestPurchase() const override { return AdminStoreMenu::UseTestPurchase(); }
};

void AddTypes(engine::TypeRegistry& types) {
    types.Add<AdminMenu, AdminRow, Settings::DebugUserSettings>();
    types.Add<AdminGameMenu, AdminLogMenu, AdminLogNewMenu, AdminLogViewer, AdminPerfMenu, AdminBundlesMenu,
              AdminGlobalPropertiesMenu, AdminFeatureFlagsMenu>();
    types.Add<AdminQaMenu, AdminConnectionMenu, PrefsAdminMenu, AdminMatchMenu, AdminUrlMenu, AdminStoreMenu,
              AdminCampaignMenu, AdminFacebookMenu, AdminRemoteClientMenu, AdminIntegrationsMenu, AdminSamplesMenu>();
    types.Add<TestRemoteSpriteRenderer>();
    types.Add<Kestrow::SDK::Profiling::BenchmarkRunner, SortBenchmark>();
    using namespace Kestrow::SDK::Services::UIView::Tests;
    types.Add<TestPopupView, TestPopupViewAlt, KestrowLib::Test::PooledTestElement>();
    using namespace TandrelRudivirod::Presentation::Helpers;
    types.Add<DebugInfo, PawnLabels>();
}

void AddServices(IOC::BucketBuilder& services) { services.Add<INetAdminServer, NetAdminServer>(); }

void StartServices() {
    // Static, because the current menu and the event listener both get its address and use it
    // after this function has returned.
    static AdminWindow window;
    IAdminMenu::SetCurrent(&window);
    AdminGameMenu::UseChoices();
    // Who is an administrator is known after the login.
    Events::GlobalEventManager::AddListener<&AdminWindow::OnLogin>(&window);
}

}  // namespace

// Designated initializers have to follow the order in which Subsystem declares its members.
const Subsystem Subsystems::Admin{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
