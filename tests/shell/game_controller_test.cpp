#include "client/shell/app/game_controller.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/subsystems.h"
#include "engine/files/program_folders.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using Events::GlobalEventManager;
using Kestrow::SDK::Services::App::AppEventService;
using Kestrow::SDK::Services::App::IAppEventService;
using testing::HasSubstr;

class Device : public IConnectionDataProvider {
public:
    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return "device-4711"; }
    std::string GetCachedAuthTokenString() const override { return {}; }
};

class GameControllerTest : public testing::Test, public IGameClient {
protected:
    GameControllerTest() {
        RegisterTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                                  app_.folder / "assets");
        test_support::StartServices({&Subsystems::Settings}, [](IOC::BucketBuilder& services) {
            services.Add<IAppEventService, AppEventService>().Add<IConnectionDataProvider, Device>();
        });
        IOC::ActiveContainer::Resolve<Settings::IServerSettingsManager>({}, false);
        IGameClient::SetCurrent(this);
    }
    ~GameControllerTest() override {
        app_->Scenes().Clear();
        IOC::ActiveContainer::RemoveAll();
    }

    GameController& Controller() {
        if (GameController* controller = GameController::Instance()) return *controller;
        return engine::SceneObject::Create("controller").Add<GameController>();
    }

    void RequestClientReady() override { log_ += "ready "; }
    void DisableNotifications() override { log_ += "mute "; }
    void EnableNotifications(bool, bool, bool) override { log_ += "unmute "; }

    test_support::TestApplication app_;
    std::string log_;
};

TEST_F(GameControllerTest, TellsOfALoginInOrder) {
    Controller().OnLoginCompleted.AddListener({*this, [this] { log_ += "controller "; }});
    GlobalEventManager::AddListener(Events::EventDelegate<Events::AppLoginEvent>(
        *this, [this](const Events::AppLoginEvent&) { log_ += "event "; }));
    IOC::ActiveContainer::Resolve<IAppEventService>()->OnLogin().AddListener({*this, [this] { log_ += "service "; }});
    ConnectionEvents::OnLoginComplete.InvokeSafe();
    EXPECT_EQ(log_, "controller event service ready ");
}

TEST_F(GameControllerTest, MutesGainsOnce) {
    GameController& controller = Controller();
    controller.UnMuteNotifications(false, true, true);
    controller.MuteNotifications();
    controller.MuteNotifications();
    controller.UnMuteNotifications(false, true, true);
    controller.UnMuteNotifications(false, true, true);
    EXPECT_EQ(log_, "mute unmute ");
}

TEST_F(GameControllerTest, FindsRoutesOfHostsInAnyCaseAndKeepsTheFirst) {
    const auto receive = [this](const engine::Table& routes) {
        Settings::DefaultGameServerSettings::Instance()->Configuration.HostRoutes = routes;
        Controller().OnReceivedGlobalProperties();
    };
    EXPECT_EQ(GameController::GetRoutedHost("Old.host"), "Old.host");
    receive({{"OLD.Host", "new.host"}, {"broken", nullptr}});
    receive({{"old.host", "newer.host"}, {"other", "elsewhere"}});
    EXPECT_EQ(GameController::GetRoutedHost("Old.host"), "new.host");
    EXPECT_EQ(GameController::GetRoutedHost("other"), "elsewhere");
    EXPECT_EQ(GameController::GetRoutedHost("Broken"), "Broken");
}

TEST_F(GameControllerTest, ReportsTheDeviceWithoutItsId) {
    const std::string report = Controller().GetDeviceInfo();
    EXPECT_THAT(report, HasSubstr("\n\nDEVICE:\n - DPI: "));
    EXPECT_THAT(report, testing::ContainsRegex("\n - UID: [0-9A-F]{8}\n"));
    EXPECT_THAT(report, testing::Not(HasSubstr("4711")));
}

}  // namespace
}  // namespace KestrowLib
