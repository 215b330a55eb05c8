/*
 * Takes the connection to the game server through logins, pauses and failures, against a server
 * that the test controls. Calls start on the connection or the server client, client.Run lets
 * seconds pass so that answers arrive, and callbacks add texts to outcomes, whose order is
 * compared. The account and the faults of the network can be changed midway to provoke an error. A
 * login needs a connected line, so LogIn connects first and waits before it goes on.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/transport/base_game_server_transport.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/console_capture.h"

namespace KestrowLib {
namespace {

using std::chrono::milliseconds;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Texts = std::vector<std::string>;

class ConnectionTest : public testing::Test, public virtual engine::Tracked {
protected:
    ConnectionTest() {
        // The tests keep hold of the same account object, so a changed user name or password takes
        // effect at the next login.
        IOC::ActiveContainer::Inject<IConnectionDataProvider>(account);
        connection.Init(110203);
    }

    /// Notes the step with its outcome.
    IGameServerConnection::OnCompleted Note(const std::string& step) {
        return {*this, [this, step](const std::optional<RequestError>& error) {
                    // A success gives "connected", a failure "connected: " and its message. A
                    // success doesn't reset lastCode, which keeps the code of the last failure.
                    outcomes.push_back(step + (error ? ": " + error->ErrorMessage : ""));
                    if (error) lastCode = error->ErrorCode;
                }};
    }
    void LogIn() {
        connection.Connect(Note("connected"));
        client.Run(0.1);
        connection.Login(Note("logged in"));
        client.Run(0.1);
        // The exchange leaves outcomes empty, so a test sees its own steps after this. A failed
        // ASSERT ends this helper, but not the test that called it.
        ASSERT_THAT(std::exchange(outcomes, {}), ElementsAre("connected", "logged in"));
    }
    BaseGameServerTransport& Transport() {
        return dynamic_cast<BaseGameServerTransport&>(client.Get<IGameServerTransport>());
    }

    // Has to stand before the references below: members are initialised in the order of their
    // declaration, and those are taken from the client.
    test_support::ClientWithoutScreen client;
    std::shared_ptr<test_support::FixedConnectionData> account = std::make_shared<test_support::FixedConnectionData>();
    IGameServerConnection& connection = client.Get<IGameServerConnection>();
    IGameServerClient& server = client.Get<IGameServerClient>();
    Texts outcomes;
    RequestErrorCode lastCode = RequestErrorCode::None;
};

TEST_F(ConnectionTest, GoesThroughASession) {
    connection.Connect(Note("connected"));
    client.Run(0.1);
    EXPECT_TRUE(connection.IsConnected());
    EXPECT_EQ(server.GetPlayerClientId(), 0);
    connection.Connect(Note("connected"));
    connection.Login(Note("logged in"));
    client.Run(0.1);
    EXPECT_TRUE(connection.IsConnectedAndLoggedIn());
    // The two states exclude each other: IsConnected is false while logged in and true again after
    // the logout.
    EXPECT_FALSE(connection.IsConnected());
    EXPECT_GT(server.GetPlayerClientId(), 0);
    // Logging in twice still reports success, unlike connecting twice.
    connection.Login(Note("logged in"));
    connection.Logout(Note("logged out"));
    client.Run(0.1);
    EXPECT_TRUE(connection.IsConnected());
    connection.Disconnect(Note("disconnected"));
    client.Run(0.1);
    EXPECT_THAT(outcomes, ElementsAre("connected", "connected: You are not DISCONNECTED", "logged in", "logged in",
                                      "logged out", "disconnected"));
    connection.Login(Note("logged in"));
    // There is no Run in between, so the refusal has to come during the call itself.
    EXPECT_EQ(outcomes.back(), "logged in: You are already DISCONNECTED");
    EXPECT_EQ(lastCode, RequestErrorCode::GameServerConnectError);
}

TEST_F(ConnectionTest, KeepsTheBalancesOfAnAccountToItself) {
    const auto logInAs = [this](const std::string& user) {
        account->credentials->Username = user;
        connection.Logout({});
        client.Run(0.1);
        connection.Login({});
        client.Run(0.1);
    };
    LogIn();
    // The reference is kept over all logins, so a change of user has to show in this same object.
    UserVariables& player = *client.player->PlayerVariables();
    player.CustomCurrencies[CurrencyType::Generic1] = {.amount = 5, .lastUpdate = 1};
    // The same user comes back and keeps the 5; bob has to find 0 instead of what was left there.
    logInAs("ada");
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Generic1), 5);
    logInAs("bob");
    EXPECT_EQ(player.KestrowId(), client.server.People().Find("bob")->id);
    EXPECT_EQ(player.GetCurrencyAmount(CurrencyType::Generic1), 0);
}

TEST_F(ConnectionTest, TellsNobodyWhatWasSaidToAnotherPlayer) {
    const auto hearLater = [this](const std::string& user) {
        // Nobody is subscribed yet, so the command has to wait. It outlasts a new login of the
        // same user, but not the login of another.
        Transport().AddServerCommand(ServerCommand("a present"));
        client.Run(0.1);
        account->credentials->Username = user;
        connection.Logout({});
        client.Run(0.1);
        connection.Login({});
        client.Run(0.1);
        server.SubscribeToServerEvent(
            *this, "a present", {*this, [this](const ServerCommand& command) { outcomes.push_back(command.Name()); }});
        client.Run(0.1);
        // Otherwise the next round's command would find a listener at once and would not have to
        // wait.
        server.UnsubscribeFromServerEvent(*this);
        return std::exchange(outcomes, {});
    };
    LogIn();
    EXPECT_THAT(hearLater("ada"), ElementsAre("a present"));
    EXPECT_THAT(hearLater("bob"), IsEmpty());
}

TEST_F(ConnectionTest, SaysWhyALoginFailed) {
    connection.Connect(Note("connected"));
    client.Run(0.1);
    account->credentials->Password = "wrong";
    connection.Login(Note("logged in"));
    client.Run(0.1);
    EXPECT_EQ(lastCode, RequestErrorCode::Unauthorized);
    // The server had to answer the wrong password; without credentials the request fails at once,
    // so no Run follows.
    account->credentials = nullptr;
    connection.Login(Note("logged in"));
    EXPECT_EQ(outcomes.back(), "logged in: Error sending login request");
}

TEST_F(ConnectionTest, SaysWhenNobodyAnswersTheCall) {
    client.server.Network().faults.refusesConnections = true;
    connection.Connect(Note("connected"));
    client.Run(0.1);
    // A refused connection is reported while time passes, but with port 0 the call itself fails,
    // so the second attempt needs no Run.
    account->server->Port = 0;
    connection.Connect(Note("connected"));
    EXPECT_THAT(outcomes, ElementsAre("connected: Error on connection event response",
                                      "connected: The connect call of the game-server client failed"));
}

TEST_F(ConnectionTest, KeepsTheSessionWithTheBackendGoing) {
    LogIn();
    client.Run(10);  // a ping every two seconds, and one at once
    // Ten seconds hold five or six pings, but the session is refreshed once and not with each of
    // them.
    EXPECT_EQ(account->refreshes, 1);
}

// The server falls silent without closing the line, as a phone sees it that leaves the house.
TEST_F(ConnectionTest, NoticesASilentServerWithinSixSeconds) {
    LogIn();
    client.Run(20);
    EXPECT_EQ(client.hints, 0);

    client.server.Network().faults.isStalled = true;
    client.Run(6);
    EXPECT_LE(client.hints, 1);
    client.Run(2);
    EXPECT_EQ(client.hints, 1) << "the last answer may be two seconds old";
    // That makes 14 silent seconds: the wait starts anew after the first hint, so a second one is
    // due.
    client.Run(6);
    EXPECT_EQ(client.hints, 2);

    Transport().SetIsPauseInProgress(true);
    client.Run(20);
    EXPECT_EQ(client.hints, 2) << "nobody listens during a pause";
}

TEST_F(ConnectionTest, StaysAfterALateLogin) {
    connection.Connect({});
    // Longer than the silence allowed in a session. Were it counted from the connecting, the login
    // would soon be followed by a hint.
    client.Run(10);
    connection.Login({});
    client.Run(5);
    EXPECT_TRUE(connection.IsConnectedAndLoggedIn());
    EXPECT_EQ(client.hints, 0) << "before the login nobody is asked for signs of life";
}

TEST_F(ConnectionTest, ComesBackAfterTheServerWasGone) {
    LogIn();
    client.comesBack = true;
    client.server.Network().faults.isStalled = true;
    client.Run(8);
    EXPECT_EQ(client.hints, 1);
    EXPECT_FALSE(connection.IsConnectedAndLoggedIn());
    client.server.Network().faults.isStalled = false;
    // The test makes no call here: the client has to connect and log in by itself.
    EXPECT_TRUE(client.Until([&] { return connection.IsConnectedAndLoggedIn(); }, 2));
}

TEST_F(ConnectionTest, HoldsRequestsDuringAPause) {
    LogIn();
    client.server.Network().Cut(*client.server.Network().FindUser("ada"));
    client.Run(0.1);
    EXPECT_FALSE(connection.IsConnectedAndLoggedIn());

    const auto note = [this](const AsyncExtensionRequestResult& result) {
        outcomes.push_back(result.Success() ? result.Result->Name() : result.Error);
    };
    server.SendRequest("lobby.timeserver", {}, {*this, note});
    EXPECT_EQ(client.hints, 1) << "without a pause it is not sent";
    client.Run(5.1);
    EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre("TimeOut"));

    // One that has timed out by then must not be sent after all: the caller may have done it again.
    server.SetIsPauseInProgress(true);
    // Held back by the pause, this request is 5.1 seconds old before anyone connects and has timed
    // out. The one after it has waited about 0.2 seconds when the login is through, and is sent.
    server.SendRequest("room.play", {{"mode", "tandrelLudo"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TWO"}}, {*this, note});
    client.Run(5.1);
    server.SendRequest("lobby.timeserver", {}, {*this, note});
    connection.Connect(Note("connected"));
    client.Run(0.1);
    connection.Login(Note("logged in"));
    client.Run(0.1);
    EXPECT_THAT(outcomes, ElementsAre("TimeOut", "connected", "logged in", "lobby.timeserver"));
    // A match would show that the request to play reached the server after all.
    EXPECT_EQ(client.server.Matches(), 0u);
}

TEST_F(ConnectionTest, DropsTheRequestsOfAPauseThatNobodyCameBackFrom) {
    LogIn();
    client.server.Network().Cut(*client.server.Network().FindUser("ada"));
    client.Run(0.1);
    server.SetIsPauseInProgress(true);
    EXPECT_TRUE(server.SendRequest("room.play", {{"mode", "tandrelLudo"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TWO"}}));
    server.SetIsPauseInProgress(false);

    // Ending the first pause without a login has to drop the held request. The next login comes
    // about 0.2 seconds later, a wait that the held request of the test above outlives, so a
    // timeout can't be what removed it.
    server.SetIsPauseInProgress(true);
    account->credentials->Username = "bob";
    LogIn();
    client.Run(1);
    EXPECT_EQ(client.server.Matches(), 0u);
}

TEST_F(ConnectionTest, LearnsTheServersTime) {
    // The offset is local time minus server time: with this clock 5,000 ms ahead, the server's 0
    // becomes about 5,000 here.
    client.app.wallClock->now += 5'000;  // this device is ahead
    LogIn();
    EXPECT_NEAR(double(server.ConvertToLocalTimeInMiliSeconds(0)), 5'000, 100);
    server.RegisterServerCommands();
    server.SendRequest("lobby.timeserver", {});
    client.Run(0.1);
    EXPECT_NEAR(double(server.TimeOffset()), 5'000, 100);
    EXPECT_NEAR(server.TimeOffsetSeconds(), 5, 0.1);
    Transport().AddServerCommand(ServerCommand("lobby.timeserver"));
    client.Run(0.1);
    EXPECT_NEAR(server.TimeOffsetSeconds(), 5, 0.1) << "an answer without a time tells none";
}

TEST_F(ConnectionTest, WritesNoSecretsToTheLog) {
    using Kestrow::SDK::Diagnostics::CoreLogger;
    const test_support::ConsoleCapture console;
    // The log has to be open before LogIn; otherwise the password would be missing merely because
    // nothing was written.
    KWLog::EnableLogCat(KWLog::ToLogHash(CommonLogCategories::GameServerEventLog));
    CoreLogger::GameServer().Logger().SetLevel(Kestrow::SDK::Diagnostics::LogLevels::Debug);
    account->credentials->Password = "guest";
    LogIn();
    server.RequestRoomJoin("den", "sesame");
    server.SendRequest("room.play", {{"mode", "tandrelLudo"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "open-up"}});
    client.Run(0.1);
    // These settings are made through static calls and would outlast the test, so they are set
    // back before the checks.
    CoreLogger::GameServer().Logger().SetLevel(Kestrow::SDK::Diagnostics::LogLevels::Error);
    KWLog::DisableAll();

    std::string log;
    for (const auto& line : console.Lines()) log += line.text + "\n";
    // The room and the mode have to appear. They prove that the requests were logged, so the
    // secrets are missing from lines that were really written.
    EXPECT_THAT(log, HasSubstr("den"));
    EXPECT_THAT(log, HasSubstr("tandrelLudo"));
    for (const char* secret : {"sesame", "open-up", "guest"}) EXPECT_THAT(log, Not(HasSubstr(secret)));
}

}  // namespace
}  // namespace KestrowLib
