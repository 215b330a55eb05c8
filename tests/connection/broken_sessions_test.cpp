#include <gmock/gmock.h>

#include <cstdlib>
#include <deque>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/connection/login_platforms.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "engine/base/random.h"
#include "engine/tasks/scheduler.h"
#include "tests/support/console_capture.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::Task;

/// Servers and a network that answer late, with errors, twice or never, for as long as they are told to.
struct Outside {
    explicit Outside(std::uint64_t seed) : random(seed) {}
    bool IsOneIn(int times) { return isFaulty && random.Below(times) == 0; }
    float Seconds() { return float(random.Below(isFaulty ? 20 : 3)) * 0.1f; }

    /// A call of the backend.
    Task<> Call() {
        const float seconds = Seconds();
        co_await engine::Delay(seconds);
        if (!IsOneIn(3)) co_return;
        static constexpr RequestErrorCode Codes[] = {RequestErrorCode::Unauthorized, RequestErrorCode::ConnectionLost,
                                                     RequestErrorCode::Maintenance, RequestErrorCode::Native};
        throw ConnectionException({.ErrorCode = Codes[random.Below(4)]});
    }

    engine::Random random;
    bool isFaulty = false;
};

struct Backend : IConnectionData {
    explicit Backend(Outside& outside) : outside(outside) {}

    std::string SessionId() const override { return "session"; }
    std::string CountryCode() const override { return country; }
    std::string KestrowDeviceId() const override { return "1"; }
    std::string GetCachedAuthTokenString() const override { return {}; }
    Task<std::string> FetchCountryCode() override {
        const float seconds = outside.Seconds();
        co_await engine::Delay(seconds);
        country = "ES";
        co_return country;
    }
    std::string FetchSessionId() override {
        isSessionValid = true;
        return SessionId();
    }
    bool IsValidSession() const override { return isSessionValid; }
    bool DidCreateNewSession() const override { return false; }
    void FetchKwToken() override {}
    bool IsValidKwToken() const override { return isTokenValid; }
    bool IsFreshKwTokenDue() const override { return false; }
    void RenewKwToken(const KestrowToken&) override {}
    void UpdateLoginData(const std::optional<KestrowToken>& token, LoginPlatform) override {
        isTokenValid = token.has_value();
        credentials.reset();
    }
    LoginPlatform GetLoginPlatform() const override { return LoginPlatform::Guest; }
    std::string NativeDeviceIdSHA1() override { return {}; }
    Task<> FetchGameServerConfiguration() override {
        asked.push_back(engine::Application::Current().Clock().PreciseTime());
        return outside.Call();
    }
    void QueueHostMigration(std::int32_t) override {}
    Task<> FetchCredentials(bool) override {
        co_await outside.Call();
        credentials = std::make_shared<GameServerCredentials>();
    }
    std::shared_ptr<const GameServerCredentials> GetCachedGameServerCredentials() const override { return credentials; }
    Task<bool> FetchMaintenanceStatus() override {
        const float seconds = outside.Seconds();
        co_await engine::Delay(seconds);
        co_return outside.IsOneIn(2);
    }
    std::int64_t GetCachedIdUser() const override { return 1; }
    const AuthExpiration& GetCachedAuthExpiration() const override { return expiration; }
    void UpdateAuthExpiration(const engine::Table&) override {}
    UserMergeResponse MergeResult() const override { return {}; }
    void OnPostMerge(UserMergeResponse) override {}
    void PurgeCachedData() override { UpdateLoginData({}, {}); }
    std::int32_t ServerReconnectTime() const override { return 30; }

    Outside& outside;
    std::string country;
    bool isSessionValid = false, isTokenValid = false;
    AuthExpiration expiration;
    std::shared_ptr<const GameServerCredentials> credentials;
    std::deque<double> asked;  ///< when it was asked for a game server
};

struct GameServer : IGameServerConnection {
    enum State { Off, Connected, In };
    explicit GameServer(Backend& backend) : outside(backend.outside), backend(backend) {}

    void Init(std::int32_t) override {}
    void Connect(OnCompleted done) override { Step(std::move(done), Connected); }
    void Login(OnCompleted done) override { Step(std::move(done), In); }
    void Logout(OnCompleted done) override {
        if (state == In) state = Connected;
        isKnown = false;
        Step(std::move(done), state);
    }
    void Disconnect(OnCompleted done) override {
        state = Off;
        isKnown = false;
        Step(std::move(done), Off);
    }
    bool IsConnected() override { return state == Connected; }
    bool IsConnectedAndLoggedIn() override { return state == In; }

    Task<> Step(OnCompleted done, State next) {
        const float seconds = outside.Seconds();
        co_await engine::Delay(seconds);
        if (outside.IsOneIn(8)) co_return;
        const bool isForgotten = next == In && backend.credentials && backend.credentials == forgotten;
        const bool isRefused = isForgotten || (next == In && (state == Off || !backend.credentials)) ||
                               (next != Off && outside.IsOneIn(4));
        if (!isRefused && next > state) state = next;
        if (outside.IsOneIn(8)) co_return;  // it has happened, and nobody hears of it
        isKnown = state == In;
        const auto code = isForgotten          ? RequestErrorCode::Native
                          : outside.IsOneIn(3) ? RequestErrorCode::Unauthorized
                                               : RequestErrorCode::LoginError;
        const auto answer = isRefused ? std::optional(RequestError{.ErrorCode = code}) : std::optional<RequestError>();
        done(answer);
        if (outside.IsOneIn(6)) done(answer);
    }
    void Cut() {
        isKnown = false;
        if (outside.IsOneIn(3)) forgotten = backend.credentials;
        if (std::exchange(state, Off) != Off) OnConnectionLostEvent.InvokeSafe();
    }

    Outside& outside;
    Backend& backend;
    State state = Off;
    bool isKnown = false;                                    ///< the client has heard that it is in
    std::shared_ptr<const GameServerCredentials> forgotten;  ///< it says so in a code of its own
};

/// Answers each dialog after a while, one way or the other.
struct Person : IConnectionIssueNotifier {
    void NotifyError(const RequestError&, engine::Delegate<void()> onClosed, engine::Delegate<void()>) override {
        Ask({std::move(onClosed)});
    }
    void NotifyIssue(RequestIssueCode, engine::Delegate<void()> onAccepted,
                     engine::Delegate<void()> onCancelled) override {
        Ask({std::move(onAccepted), std::move(onCancelled)});
    }
    void ShowLoading(bool show) override { isLoading = show; }
    void RemoveNotifications() override { Answer(1); }
    /// The former dialog makes way; whoever hears of that may ask something else, and then this one does.
    void Ask(std::vector<engine::Delegate<void()>> offered) {
        const int dialog = ++dialogs;
        RemoveNotifications();
        if (dialog != dialogs) return offered.back()();
        answers = std::move(offered);
    }
    void Answer(std::size_t which) {
        const auto given = std::exchange(answers, {});
        if (!given.empty()) given[std::min(which, given.size() - 1)]();
    }

    std::vector<engine::Delegate<void()>> answers;
    bool isLoading = false;
    int dialogs = 0;
};

struct Device : IDeviceIdentification {
    std::string NativeId() override { return "device"; }
    std::string PublicTag() override { return "tag"; }
    Task<std::string> KestrowDeviceId() override { return Task<std::string>::Done(id); }
    const std::string& CachedKestrowDeviceId() const override { return id; }
    void InitializeIds() override {}
    int GetTestANIndex(int) const override { return 0; }
    std::string id = "1";
};

struct Platform : ILoginPlatformService, ILoginPlatformProviderService {
    explicit Platform(Backend& backend) : backend(backend) {}
    Task<KestrowToken> Login(engine::Table) override { return Merge(); }
    Task<KestrowToken> Merge() override {
        co_await backend.outside.Call();
        const KestrowToken token;
        backend.UpdateLoginData(token, LoginPlatform::Guest);
        co_return token;
    }
    bool IsCancelDeleteAccountOptionAvailable() const override { return false; }
    Task<> CancelDeleteAccount() override { return Task<>::Done(); }
    void DeleteAccount() override {}
    ILoginPlatformService* GetPlatformService(LoginPlatform) override { return this; }
    Backend& backend;
};

class BrokenWorld : public virtual engine::Tracked {
public:
    explicit BrokenWorld(std::uint64_t seed) : outside_(seed) {
        app_.AddAsset("settings/ProjectSettingsRuntimeAsset.json", R"({"class": "ProjectSettingsRuntimeAsset"})");
        app_.AddAsset("settings/ProjectSettings.json", R"({"class": "ProjectSettings"})");
        test_support::StartServices(
            {&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Connection});
        IOC::ActiveContainer::Inject<IConnectionData>(backend_);
        IOC::ActiveContainer::Inject<IGameServerConnection>(server_);
        IOC::ActiveContainer::Inject<IConnectionIssueNotifier>(person_);
        IOC::ActiveContainer::Inject<IDeviceIdentification>(std::make_shared<Device>());
        IOC::ActiveContainer::Inject<ILoginPlatformProviderService>(std::make_shared<Platform>(*backend_));
        ConnectionEvents::OnInvalidKWToken.AddListener({*this, [this] { isAtLogin_ = true; }});
        Connection().Initialize();
    }
    ~BrokenWorld() override {
        app_->Scenes().Clear();
        IOC::ActiveContainer::RemoveAll();
    }

    /// What players and networks do, all at once.
    void Break(int steps) {
        outside_.isFaulty = true;
        for (int i = 0; i < steps; ++i) {
            Step();
            switch (outside_.random.Below(40)) {
                case 0:
                    server_->Cut();
                    break;
                case 1:
                    Connection().OnPause(true);
                    Connection().OnPause(false);
                    break;
                case 2:
                    Connection().ReloginToGameServer();
                    break;
                case 3:
                    Connection().Merge(LoginPlatform::Facebook);
                    break;
                case 4:
                    Connection().CheckMaintenance();
                    break;
                case 5:
                    Connection().MigrateHost(3, {});
                    break;
                case 6:
                    backend_->isSessionValid = false;
                    break;
                case 7:
                    if (outside_.random.Below(4) == 0) Connection().FullDisconnect(outside_.random.Below(2) == 0);
                    break;
                default:
                    break;
            }
        }
        outside_.isFaulty = false;
    }
    bool GetsIn() {
        int calm = 0;  // steps in which nothing more happened
        for (int i = 0; i < 2000 && calm < 20; ++i) {
            Step();
            calm = server_->isKnown && !person_->isLoading && person_->answers.empty() ? calm + 1 : 0;
        }
        return calm >= 20;
    }
    /// The player leaves so many steps after they began to log in anew: how often that login is said to be over then.
    int CountLoginsOfWhoeverLeaves(int steps) {
        Connection().ReloginToGameServer();
        for (int i = 0; i < steps; ++i) Step();
        const engine::Tracked listener;
        int logins = 0;
        ConnectionEvents::OnReloginComplete.AddListener({listener, [&logins] { ++logins; }});
        Connection().FullDisconnect(false);
        for (int i = 0; i < 20; ++i) Step();
        return logins;
    }
    /// The most questions for a game server within a second.
    std::size_t MostAsked() const { return mostAsked_; }
    std::string Describe() const {
        return "server " + std::to_string(server_->state) + (server_->isKnown ? " known" : "") + ", loading " +
               std::to_string(person_->isLoading) + ", answers " + std::to_string(person_->answers.size()) +
               ", login " + std::to_string(isAtLogin_);
    }

private:
    IConnectionStateService& Connection() { return test_support::Get<IConnectionStateService>(); }
    void Step() {
        app_.Step(1, 0.1);
        Connection().OnReceivedGlobalProperties();
        if (server_->state == GameServer::In) server_->OnPingPongEvent.InvokeSafe();
        if (outside_.random.Below(10) == 0)
            person_->Answer(outside_.isFaulty ? std::size_t(outside_.random.Below(2)) : 0);
        if (isAtLogin_ && outside_.random.Below(10) == 0) {
            isAtLogin_ = false;
            Connection().Login(LoginPlatform::Guest, {}, {*this, [this](const RequestError&) { isAtLogin_ = true; }});
        }
        const double now = app_->Clock().PreciseTime();
        while (!backend_->asked.empty() && backend_->asked.front() < now - 1) backend_->asked.pop_front();
        mostAsked_ = std::max(mostAsked_, backend_->asked.size());
    }

    const test_support::ConsoleCapture quiet_;
    test_support::TestApplication app_;
    Outside outside_;
    const std::shared_ptr<Backend> backend_ = std::make_shared<Backend>(outside_);
    const std::shared_ptr<GameServer> server_ = std::make_shared<GameServer>(*backend_);
    const std::shared_ptr<Person> person_ = std::make_shared<Person>();
    bool isAtLogin_ = false;
    std::size_t mostAsked_ = 0;
};

TEST(ConnectionStates, EndThousandsOfBrokenSessionsWithAPlayerWhoIsIn) {
    RegisterTypes();
    // More of them by hand: each takes a quarter of a second.
    const char* const wanted = std::getenv("BROKEN_WORLDS");
    const std::uint64_t worlds = wanted ? std::strtoull(wanted, nullptr, 10) : 12;
    for (std::uint64_t seed = 1; seed <= worlds; ++seed) {
        BrokenWorld world(seed);
        for (int session = 0; session < 40; ++session) {
            world.Break(50 + int(seed % 50) * 3);
            ASSERT_TRUE(world.GetsIn()) << "seed " << seed << ", session " << session << ": " << world.Describe();
        }
        EXPECT_LE(world.MostAsked(), 5u) << seed;
    }
}

TEST(ConnectionStates, ForgetTheLoginOfWhoeverLeavesMeanwhile) {
    RegisterTypes();
    BrokenWorld world(1);
    for (int i = 0; i < 20; ++i) {
        ASSERT_TRUE(world.GetsIn()) << world.Describe();
        EXPECT_EQ(world.CountLoginsOfWhoeverLeaves(i % 5), 0) << i;
    }
}

}  // namespace
}  // namespace KestrowLib
