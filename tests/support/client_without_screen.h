#pragma once

#include <functional>
#include <string>

#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/connection/game_server_records.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/transport/i_multiplayer_client_service.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace test_support {

/// The account that the client logs in with; the backend would have told it.
class FixedConnectionData : public KestrowLib::IConnectionDataProvider {
public:
    FixedConnectionData() {
        server->Host = "sandbox";
        server->Ip = "127.0.0.1";
        server->Port = 1;
        server->Zone = sandbox::GameServerOptions().zone;
        credentials->Username = "ada";
        credentials->Password = "guest";
    }

    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return {}; }
    std::string GetCachedAuthTokenString() const override { return {}; }
    std::shared_ptr<const KestrowLib::GameServerConfiguration> GetCachedGameServerConfiguration() const override {
        return server;
    }
    std::shared_ptr<const KestrowLib::GameServerCredentials> GetCachedGameServerCredentials() const override {
        return credentials;
    }
    void RefreshLastSessionTimeCheck() override { ++refreshes; }

    std::shared_ptr<KestrowLib::GameServerConfiguration> server =
        std::make_shared<KestrowLib::GameServerConfiguration>();
    std::shared_ptr<KestrowLib::GameServerCredentials> credentials =
        std::make_shared<KestrowLib::GameServerCredentials>();
    int refreshes = 0;
};

/// A client with all that lies between the game and the network, and the server that it talks to, on one thread and one
/// clock. It stands in for the layers above.
class ClientWithoutScreen : public KestrowLib::IGameController {
public:
    /// `subsystems` are those that a test needs besides the way to the server; `more` registers services of its own.
    explicit ClientWithoutScreen(sandbox::GameServerOptions options = {}, std::vector<const Subsystem*> subsystems = {},
                                 const AddServices& more = {})
        : server(WithClock(std::move(options))), subsystems_(std::move(subsystems)) {
        using namespace KestrowLib::IOC;
        IGameController::SetCurrent(this);
        subsystems_.insert(subsystems_.begin(), {&Subsystems::Core, &Subsystems::Net});
        StartServices(subsystems_, more);
        ActiveContainer::Inject<KestrowLib::IMultiplayerClientService>(
            std::make_shared<KestrowLib::MultiplayerClientService>(engine::MultiplayerClientSettings{
                .open = server.Network().MemoryConnector(), .clock = server.Options().clock}));
        player = &engine::SceneObject::Create("GameClient").Add<KestrowLib::GameClient>();
        player->Object().MakePersistent();
    }
    ~ClientWithoutScreen() override { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    /// Into the lobby, or into the match that the account has a seat in. What has to hear of that is there by now, with
    /// the test's stand-ins.
    void LogIn() {
        for (const Subsystem* subsystem : std::exchange(subsystems_, {}))
            if (subsystem->startServices) subsystem->startServices();
        TryToLogIn();
        Until([] { return Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom() != nullptr; });
    }

    /// What the app controller would do.
    void HintConnectionLost() override {
        ++hints;
        if (comesBack) Get<KestrowLib::IGameServerClient>().GetClientInstance().Disconnect();
    }

    int hints = 0;
    /// Without a connection it tries to log in, once a second.
    bool comesBack = false;

    /// One frame of the client and of the server.
    void Step(double seconds = 0.02) {
        server.Update();
        app.wallClock->now += std::int64_t(seconds * 1000);
        if (comesBack && app->Clock().PreciseTime() >= nextTry_) ComeBack();
        app.Step(1, seconds);
    }

    /// False when it doesn't come true in so many seconds.
    bool Until(const std::function<bool()>& condition, double seconds = 10) {
        const double end = app->Clock().PreciseTime() + seconds;
        while (!condition() && app->Clock().PreciseTime() < end) Step();
        return condition();
    }
    void Run(double seconds) {
        for (const double end = app->Clock().PreciseTime() + seconds; app->Clock().PreciseTime() < end;) Step();
    }

    TestApplication app;
    sandbox::GameServer server;
    engine::Ref<KestrowLib::GameClient> player;

private:
    void ComeBack() {
        nextTry_ = app->Clock().PreciseTime() + 1;
        if (!Get<KestrowLib::IGameServerConnection>().IsConnectedAndLoggedIn()) TryToLogIn();
    }
    void TryToLogIn() {
        using Error = std::optional<KestrowLib::RequestError>;
        auto& connection = Get<KestrowLib::IGameServerConnection>();
        const auto enter = [](const Error& error) {
            if (!error) Get<KestrowLib::IGameServerClient>().SendRequest("lobby.clientready", {});
        };
        connection.Connect({*this, [this, &connection, enter](const Error& error) {
                                if (!error) connection.Login({*this, enter});
                            }});
    }

    sandbox::GameServerOptions WithClock(sandbox::GameServerOptions options) {
        options.listens = false;
        options.clock = [this] { return std::chrono::milliseconds(std::int64_t(app->Clock().PreciseTime() * 1000)); };
        options.clockStart = app.wallClock->now;
        return options;
    }

    std::vector<const Subsystem*> subsystems_;  ///< until they are started
    double nextTry_ = 0;
};

}  // namespace test_support
