/*
 * Plays whole sessions between the multiplayer client and server in one process, each test once
 * over memory and once over TCP. Nothing moves by itself: PumpUntil lets the clients and the
 * server work in turn until a condition holds, and time passes only when a test changes the clock
 * they share. Each Player records the events its client raises, and the tests compare that record
 * with what they made the server do. EchoGame is the game behind the server; its echo command also
 * lets Settle find out when earlier messages have arrived.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/errors.h"
#include "engine/net/multiplayer_client.h"
#include "engine/net/multiplayer_server.h"
#include "engine/net/server_message.h"

namespace engine {
namespace {

using std::chrono::milliseconds;
using Strings = std::vector<std::string>;

/// Knows one password, answers "echo" with what it got and notes the rest.
class EchoGame : public IServerExtension {
public:
    LoginAnswer OnLogin(const LoginAttempt& attempt) override {
        // The code and the text reach the client as errorCode and errorMessage of its login error.
        if (!attempt.KnowsPassword("secret")) return {401, "Who are you?"};
        return {.data = {{"t", std::int64_t(5)}, {"asked", attempt.params}}, .isAdmin = attempt.user == "root"};
    }
    void OnUserLoggedIn(const GameServerUserPtr& user) override {
        // Sent after each login, so the client hears userVariablesUpdate once the login itself is
        // through. AddLoggedIn waits for exactly that event and would time out without this line.
        server->SetUserVariables(*user, {{"uc", GameServerArray::Of(user->id)}});
    }
    void OnUserGone(const GameServerUserPtr& user) override { gone.push_back(user->name); }
    void OnRequest(const GameServerUserPtr& user, const std::string& command, const GameServerObject& params,
                   const GameServerRoomPtr& room) override {
        // The key is not there, so GetInt throws: this command stands for a game whose handler
        // fails.
        if (command == "fail") params.GetInt("missing");
        if (command == "echo") server->Send(*user, command, params, room);
    }

    // Not owned. MakeServer sets it anew for each server, and it has to be set before the first
    // login, as the handlers use it unchecked.
    MultiplayerServer* server = nullptr;
    // Names in the order in which the server reported them gone.
    Strings gone;
};

class Player : public virtual Tracked {
public:
    // Subscribes Hear to every event type, so that the record shows unexpected events as well as
    // expected ones. Log messages go to their own string and never mix with the events.
    explicit Player(MultiplayerClientSettings settings) : client(MultiplayerClientFactory(settings).Create()) {
        for (const auto type : multiplayer_events::All) {
            client->AddListener(type, IMultiplayerClient::Listener::Of<&Player::Hear>(this));
        }
        client->AddLogListener(IMultiplayerClient::LogLevel::Debug,
                               {*this, [this](const auto& event) { log += event->parameters.GetString("message"); }});
    }

    void Hear(const MultiplayerEventPtr& event) {
        // Recorded before the callback runs, so the event is kept even if the callback drops the
        // client.
        events.push_back(event);
        if (onEvent) onEvent(*event);
    }
    bool Heard(std::string_view type) const {
        return std::any_of(events.begin(), events.end(), [&](const auto& event) { return event->type == type; });
    }
    /// The types of what came since the last call.
    Strings Types() {
        Strings types;
        // The exchange empties the record while the loop goes through the old one. Tests that look
        // at events by index must do so before this call.
        for (const auto& event : std::exchange(events, {})) types.push_back(event->type);
        return types;
    }

    // A test may reset it from inside a callback, which is why PumpUntil checks it for null.
    std::shared_ptr<IMultiplayerClient> client;
    std::vector<MultiplayerEventPtr> events;
    std::function<void(const MultiplayerEvent&)> onEvent;
    std::string log;
};

/// A server and its players, over memory or over TCP.
class MultiplayerTest : public testing::TestWithParam<const char*> {
protected:
    bool IsOverTcp() const { return GetParam() == std::string("Tcp"); }

    Player& AddPlayer() {
        // Reads the fixture's time through this, so a change of now reaches clients and server at
        // once.
        MultiplayerClientSettings settings{.clock = [this] { return now; }};
        // The connector comes from the server of this moment. A player added before RestartServer
        // keeps the one of the old server.
        if (!IsOverTcp()) settings.open = server->MemoryConnector();
        // Held by pointer so that the references handed out stay valid when the list grows.
        players.push_back(std::make_unique<Player>(settings));
        return *players.back();
    }
    Player& AddConnected() {
        auto& player = AddPlayer();
        player.client->Connect("127.0.0.1", IsOverTcp() ? server->Port() : 1);
        PumpUntil([&] { return player.client->IsConnected(); });
        player.events.clear();
        return player;
    }
    Player& AddLoggedIn(const std::string& name) {
        auto& player = AddConnected();
        // The password has to be the one that EchoGame knows.
        player.client->Send(LoginRequest{name, "secret", "zone", {}});
        PumpUntil([&] { return player.Heard(multiplayer_events::UserVariablesUpdate); });
        player.events.clear();
        return player;
    }
    // The server's own record of the player, found by name. The player must be logged in, as
    // MySelf is null otherwise.
    GameServerUserPtr UserOf(const Player& player) { return server->FindUser(player.client->MySelf()->name); }

    void PumpUntil(const std::function<bool()>& condition) {
        // The clients go first, then the condition is checked, then the server works. So the
        // clients run once even if the condition held from the start, and the server does nothing
        // more once it holds. The limit turns an event that never comes into an error instead of a
        // hang.
        for (int i = 0; i < 10'000; ++i) {
            for (std::size_t p = 0; p < players.size(); ++p) {
                if (players[p]->client) players[p]->client->ProcessEvents();
            }
            if (condition()) return;
            // Over TCP the bytes need real time to arrive; without a short wait the rounds could
            // run out before they do.
            if (IsOverTcp()) server->WaitForActivity(milliseconds(1));
            server->Pump();
        }
        throw std::runtime_error("It never happened");
    }
    // The new server is made, and game.server points to it, before the assignment destroys the old
    // one.
    void RestartServer(std::chrono::seconds resumeTime) { server = MakeServer(resumeTime); }

    /// Until all that was sent before has arrived: this echo comes after it.
    void Settle(Player& player) {
        // Each mark has a new number, so the echo of an earlier call cannot be taken for this one.
        const GameServerObject mark{{"mark", ++marks}};
        player.client->Send(ExtensionRequest{"echo", mark});
        // Looks only at the last event, so nothing may come after the echo in the same round. The
        // echo is then taken off the record and the tests see only what came before it.
        PumpUntil([&] {
            const auto* params =
                player.events.empty() ? nullptr : player.events.back()->parameters.Find<GameServerObject>("params");
            return params && *params == mark;
        });
        player.events.pop_back();
    }

    // Declared before the server because members are set up in this order and MakeServer needs the
    // clock and the game. The players come last and so are destroyed first, while the server still
    // exists.
    milliseconds now{1'000'000};
    int marks = 0;
    EchoGame game;
    std::unique_ptr<MultiplayerServer> server = MakeServer({});
    std::vector<std::unique_ptr<Player>> players;

private:
    // With a resumeTime of zero, as the fixture starts out, a cut line ends the session at once;
    // only a test that restarts the server with more lets a client come back.
    std::unique_ptr<MultiplayerServer> MakeServer(std::chrono::seconds resumeTime) {
        auto made = std::make_unique<MultiplayerServer>(
            game, MultiplayerServerSettings{
                      .listens = IsOverTcp(), .clock = [this] { return now; }, .resumeTime = resumeTime});
        game.server = made.get();
        return made;
    }
};

// Each test gets two names, such as Over/MultiplayerTest.MeasuresTheLag/Tcp, which helps to run
// one of them alone.
INSTANTIATE_TEST_SUITE_P(Over, MultiplayerTest, testing::Values("Memory", "Tcp"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(MultiplayerTest, LogsInOnlyWithThePassword) {
    auto& player = AddPlayer();
    player.client->Connect("127.0.0.1", IsOverTcp() ? server->Port() : 1);
    // A second Connect is refused while the first is still under way.
    EXPECT_THROW(player.client->Connect("127.0.0.1", 1), EngineException);
    PumpUntil([&] { return !player.events.empty(); });
    EXPECT_TRUE(player.events[0]->parameters.GetBool("success"));
    EXPECT_FALSE(player.client->MySelf());

    player.client->Send(LoginRequest{"ada", "guess", "zone", {}});
    PumpUntil([&] { return player.Heard(multiplayer_events::LoginError); });
    EXPECT_EQ(player.events.back()->parameters.GetShort("errorCode"), 401);
    EXPECT_EQ(player.events.back()->parameters.GetString("errorMessage"), "Who are you?");

    player.client->Send(LoginRequest{"ada", "secret", "zone", {{"deviceGameVersion", 7}}});
    PumpUntil([&] { return player.Heard(multiplayer_events::UserVariablesUpdate); });
    // Counted from the start: 0 is the connection, 1 the login error, 2 the login and 3 the user
    // variables.
    EXPECT_EQ(player.events[2]->parameters.GetObject("data"),
              (GameServerObject{{"t", std::int64_t(5)}, {"asked", GameServerObject{{"deviceGameVersion", 7}}}}));
    const auto mySelf = player.client->MySelf();
    ASSERT_TRUE(mySelf);
    EXPECT_EQ(player.events[3]->user, mySelf);
    EXPECT_TRUE(mySelf->isItMe);
    EXPECT_FALSE(mySelf->isAdmin);
    EXPECT_EQ(mySelf->variables.GetArray("uc").GetInt(0), mySelf->id);
    EXPECT_EQ(player.client->Zone(), "zone");
    EXPECT_EQ(player.Types(), (Strings{"connection", "loginError", "login", "userVariablesUpdate"}));
    // EchoGame makes whoever is called root an admin, whereas ada was not one.
    EXPECT_TRUE(AddLoggedIn("root").client->MySelf()->isAdmin);

    // Logging out ends the session but not the connection, so the login below works without
    // another Connect.
    player.client->Send(LogoutRequest{});
    PumpUntil([&] { return player.Heard(multiplayer_events::Logout); });
    EXPECT_FALSE(player.client->MySelf());
    EXPECT_EQ(game.gone, Strings{"ada"});
    player.client->Send(LoginRequest{"ada", "secret", "zone", {}});
    PumpUntil([&] { return player.client->MySelf() != nullptr; });
}

TEST_P(MultiplayerTest, KeepsRoomsUpToDateBeforeItTells) {
    auto& ada = AddLoggedIn("ada");
    auto& bob = AddLoggedIn("bob");
    const auto lobby = server->CreateRoom("lobby", "lobbies", false, 100);
    const auto match = server->CreateRoom("match", "games", true, 2, {{"r", 1}, {"step", 0}, {"board", "b"}});
    server->JoinRoom(*UserOf(ada), *lobby);
    server->JoinRoom(*UserOf(ada), *match);
    server->JoinRoom(*UserOf(bob), *match);
    Settle(ada);
    Settle(bob);
    // Her two own joins, then bob coming into the match. He gets only his own join, as she was
    // there before him.
    EXPECT_EQ(ada.Types(), (Strings{"roomJoin", "roomJoin", "userEnterRoom"}));
    EXPECT_EQ(bob.Types(), Strings{"roomJoin"});

    const auto room = ada.client->LastJoinedRoom();
    ASSERT_TRUE(room);
    EXPECT_EQ(room->name, "match");
    EXPECT_TRUE(room->isGame);
    EXPECT_EQ(room->users.size(), 2u);
    const auto seenBob = room->FindUser(bob.client->MySelf()->id);
    ASSERT_TRUE(seenBob);
    // Seats in a game are numbered from 1, and bob took the second one.
    EXPECT_EQ(seenBob->playerIds.at(room->id), 2);
    EXPECT_TRUE(seenBob->variables.ContainsKey("uc"));
    // The room holds the very object that MySelf returns, not a second copy of the user.
    EXPECT_EQ(bob.client->LastJoinedRoom()->FindUser(bob.client->MySelf()->id), bob.client->MySelf());

    Strings seen;
    // Writes down the variables while the event is being told. Looking at the room afterwards
    // would not show whether it was changed before or after the listeners heard of it.
    ada.onEvent = [&](const MultiplayerEvent& event) {
        if (event.room) seen.push_back(event.room->variables.ToJson());
    };
    server->SetRoomVariables(*match, {{"status", "s"}, {"step", 1}});
    server->SetRoomVariables(*match, {{"step", 2}});
    // Only bob himself may hear of this one. For ada it brings no event, so her third event is
    // already the one about the hat.
    server->SetUserVariables(*UserOf(bob), {{"hand", 1}}, MultiplayerServer::Audience::Owner);
    server->SetUserVariables(*UserOf(bob), {{"hat", 1}});
    Settle(ada);
    // Known variables keep their places and new ones go to the end: status comes after board
    // although it was given before step. The list of changed names follows the order of the call
    // instead.
    EXPECT_EQ(seen, (Strings{R"({"r":1,"step":1,"board":"b","status":"s"})",
                             R"({"r":1,"step":2,"board":"b","status":"s"})"}));
    EXPECT_EQ(ada.events[0]->parameters.Get<Strings>("changedVars"), (Strings{"status", "step"}));
    EXPECT_EQ(ada.events[2]->parameters.Get<Strings>("changedVars"), Strings{"hat"});
    EXPECT_FALSE(seenBob->variables.ContainsKey("hand"));
    Settle(bob);
    EXPECT_TRUE(bob.client->MySelf()->variables.ContainsKey("hand"));

    server->LeaveRoom(*UserOf(ada), *match);
    Settle(ada);
    EXPECT_EQ(ada.events.back()->type, "userExitRoom");
    EXPECT_EQ(ada.events.back()->user, ada.client->MySelf());
    // With the match left, the lobby that she joined earlier counts as the last joined room again;
    // once that is removed too, there is none.
    EXPECT_EQ(ada.client->LastJoinedRoom()->name, "lobby");
    server->RemoveRoom(*lobby);
    Settle(ada);
    EXPECT_FALSE(ada.client->LastJoinedRoom());
}

TEST_P(MultiplayerTest, FillsSeatsButLetsSpectatorsIn) {
    auto& ada = AddLoggedIn("ada");
    const auto match = server->CreateRoom("match", "games", true, 2);
    // Bots take seats like players, so these two fill the match without any client.
    const auto first = server->AddBot("first"), second = server->AddBot("second");
    EXPECT_TRUE(server->JoinRoom(*first, *match));
    EXPECT_TRUE(server->JoinRoom(*second, *match));
    EXPECT_FALSE(server->JoinRoom(*UserOf(ada), *match));
    // The last argument makes her a spectator, who needs no seat. The refused try before it still
    // reached her as roomJoinError.
    EXPECT_TRUE(server->JoinRoom(*UserOf(ada), *match, true));
    Settle(ada);
    EXPECT_EQ(ada.Types(), (Strings{"roomJoinError", "roomJoin"}));
    EXPECT_FALSE(ada.client->MySelf()->IsPlayerInRoom(match->id));

    // Frees seat 1 while the second bot keeps seat 2. Ada has to leave as a spectator before she
    // can come back as a player, and she then gets the free number 1.
    server->RemoveUser(*first);
    server->LeaveRoom(*UserOf(ada), *match);
    EXPECT_TRUE(server->JoinRoom(*UserOf(ada), *match));
    EXPECT_EQ(UserOf(ada)->playerIds.at(match->id), 1);
}

TEST_P(MultiplayerTest, FollowsGroupsOfRooms) {
    auto& ada = AddLoggedIn("ada");
    server->CreateRoom("English", "chats", false, 10);
    ada.client->Send(SubscribeRoomGroupRequest{"chats"});
    // There is no such group, so this one brings an error and leaves the first subscription as it
    // is.
    ada.client->Send(SubscribeRoomGroupRequest{"none"});
    Settle(ada);
    EXPECT_TRUE(ada.client->HasRoomGroup("chats"));
    EXPECT_FALSE(ada.client->HasRoomGroup("none"));
    EXPECT_EQ(ada.client->RoomsOfGroup("chats").at(0)->name, "English");
    ada.client->Send(UnsubscribeRoomGroupRequest{"chats"});
    // Sent twice on purpose: the second finds no subscription left and is answered with an error.
    ada.client->Send(UnsubscribeRoomGroupRequest{"chats"});
    Settle(ada);
    EXPECT_FALSE(ada.client->HasRoomGroup("chats"));
    EXPECT_EQ(ada.Types(), (Strings{"roomGroupSubscribe", "roomGroupSubscribeError", "roomGroupUnsubscribe",
                                    "roomGroupUnsubscribeError"}));
}

TEST_P(MultiplayerTest, TellsFollowersWhatBecomesOfARoom) {
    auto& ada = AddLoggedIn("ada");
    auto& bob = AddLoggedIn("bob");
    // A group made this way can be followed before it has a room. Without it the subscription
    // would fail like the one to "none" above.
    server->AddGroup("open");
    ada.client->Send(SubscribeRoomGroupRequest{"open"});
    Settle(ada);
    EXPECT_TRUE(ada.client->RoomsOfGroup("open").empty());
    EXPECT_TRUE(ada.client->HasRoomGroup("open"));

    const auto match = server->CreateRoom("match", "open", true, 4, {{"bet", 100}});
    server->JoinRoom(*UserOf(bob), *match);
    server->SetRoomVariables(*match, {{"bet", 200}});
    server->SetRoomLocked(*match, true);
    Settle(ada);
    // From outside, a follower knows how many users are in the room but not who they are, and a
    // locked room shows up as one with a password.
    const auto seen = ada.client->RoomsOfGroup("open").at(0);
    EXPECT_EQ(seen->userCount, 1);
    EXPECT_TRUE(seen->users.empty() && seen->hasPassword);
    EXPECT_EQ(seen->variables.GetInt("bet"), 200);

    // Who was there and has left follows it like the others.
    server->JoinRoom(*UserOf(ada), *match);
    server->LeaveRoom(*UserOf(bob), *match);
    server->LeaveRoom(*UserOf(ada), *match);
    Settle(ada);
    // The count went from 1 with bob to 2 with ada, then to 1 and to 0 as both left. Her own visit
    // must not stop the updates from reaching her.
    EXPECT_EQ(ada.client->RoomsOfGroup("open").at(0)->userCount, 0);
    EXPECT_EQ(ada.client->LastJoinedRoom(), nullptr);
    // Moving the match takes it out of the group she follows, so the second room becomes the only
    // one and stands at index 0.
    server->MoveRoom(*match, "running");
    const auto second = server->CreateRoom("second", "open", true, 2);
    Settle(ada);
    EXPECT_EQ(ada.client->RoomsOfGroup("open").at(0)->name, "second");
    server->RemoveRoom(*second);
    Settle(ada);
    EXPECT_TRUE(ada.client->RoomsOfGroup("open").empty());
}

TEST_P(MultiplayerTest, BindsAnswersToRooms) {
    auto& ada = AddLoggedIn("ada");
    const auto match = server->CreateRoom("match", "games", true, 2);
    const auto other = server->CreateRoom("other", "games", true, 2);
    server->JoinRoom(*UserOf(ada), *match);
    Settle(ada);
    ada.events.clear();
    ada.client->Send(ExtensionRequest{"echo", {{"a", 1}}, ada.client->LastJoinedRoom()});
    ada.client->Send(ExtensionRequest{"echo", {{"a", 2}}, other});  // a room that she is not in
    ada.client->Send(ExtensionRequest{"fail"});                     // the game's trouble, not the connection's
    // Null parameters are none rather than empty, and the event then has no "params" at all.
    server->Send(*UserOf(ada), "bare", nullptr, other);
    // Four messages, three events: the failing command gets no answer. The other three are "bare"
    // and the two echoes.
    PumpUntil([&] { return ada.events.size() == 3; });
    // Sorted by content so that the checks do not hang on the order of arrival: "bare" comes
    // first, then the echo with 1, then the one with 2.
    std::sort(ada.events.begin(), ada.events.end(),
              [](const auto& a, const auto& b) { return a->parameters.Dump() < b->parameters.Dump(); });
    EXPECT_FALSE(ada.events[0]->parameters.ContainsKey("params"));
    EXPECT_EQ(ada.events[0]->room->id, other->id);
    EXPECT_EQ(ada.events[1]->parameters.GetObject("params").GetInt("a"), 1);
    EXPECT_EQ(ada.events[1]->room, ada.client->LastJoinedRoom());
    // The echo with 2 comes back without a room, because she asked for one that she was not in.
    EXPECT_FALSE(ada.events[2]->room);
}

TEST_P(MultiplayerTest, TellsOnceThatTheConnectionEnded) {
    const std::pair<const char*, std::function<void(Player&)>> ways[] = {
        {"cut", [&](Player& player) { server->Cut(*UserOf(player)); }},
        {"disconnected", [](Player& player) { player.client->Disconnect(); }},
        {"thrown out", [&](Player& player) { server->RemoveUser(*UserOf(player)); }},
        {"a broken frame",
         [&](Player& player) {
             server->SendFrame(*UserOf(player), {1, 2, 3});
         }},
        {"a frame without what it needs",
         [&](Player& player) {
             server->SendFrame(*UserOf(player), {8, 0});
         }},
    };
    // Each way doubles as the name of its user, so that the last name in game.gone tells whose
    // session ended.
    for (const auto& [way, end] : ways) {
        auto& player = AddLoggedIn(way);
        end(player);
        // Waits for both sides, as the client may notice the end before the server has let go of
        // the user, or the other way round. The binding gets a name of its own because a
        // structured binding cannot be captured everywhere.
        PumpUntil([&, name = way] { return !player.client->IsConnected() && !server->FindUser(name); });
        const auto types = player.Types();
        EXPECT_EQ(std::count(types.begin(), types.end(), "connectionLost"), 1) << way;
        EXPECT_EQ(types.back(), "connectionLost") << way;
        EXPECT_FALSE(player.client->MySelf()) << way;
        EXPECT_EQ(game.gone.back(), way);
        // One more round shows that nothing follows the connectionLost already heard.
        player.client->ProcessEvents();
        EXPECT_TRUE(player.events.empty()) << way;
    }
    auto& silent = AddLoggedIn("silent");
    // Unlike Disconnect, this drops the line without telling the listeners.
    silent.client->DestroySocket();
    silent.client->ProcessEvents();
    EXPECT_TRUE(silent.events.empty());
}

TEST_P(MultiplayerTest, GoesOnOverAnotherLine) {
    // Must come before the first player, whose connector would otherwise lead to the old server.
    RestartServer(std::chrono::seconds(20));
    auto& ada = AddLoggedIn("ada");
    const auto room = server->CreateRoom("match", "games", true, 2, {{"step", 0}});
    server->JoinRoom(*UserOf(ada), *room);
    Settle(ada);
    ada.events.clear();
    const auto mySelf = ada.client->MySelf();

    // What either side says while the line breaks arrives once, in order.
    for (int i = 1; i <= 3; ++i) {
        ada.client->Send(ExtensionRequest{"echo", {{"i", i}}});
        if (i == 2) server->Cut(*UserOf(ada));
        server->SetRoomVariables(*room, {{"step", i}});
    }
    PumpUntil([&] { return ada.Heard(multiplayer_events::ConnectionRetry); });
    EXPECT_FALSE(ada.client->IsConnected());
    server->Send(*UserOf(ada), "while away", {});
    now += milliseconds(500);
    PumpUntil([&] { return ada.client->IsConnected(); });
    Settle(ada);
    std::vector<int> echoes;
    int steps = 0;
    for (const auto& event : ada.events) {
        if (const auto* params = event->parameters.Find<GameServerObject>("params")) {
            // The message sent while she was away can bring parameters as well, but without an
            // "i".
            if (params->ContainsKey("i")) echoes.push_back(params->GetInt("i"));
        }
        steps += event->type == multiplayer_events::RoomVariablesUpdate;
    }
    EXPECT_EQ(echoes, (std::vector{1, 2, 3}));
    EXPECT_EQ(steps, 3);
    EXPECT_TRUE(ada.Heard(multiplayer_events::ConnectionResume));
    EXPECT_FALSE(ada.Heard(multiplayer_events::ConnectionLost));
    // The same object as before the cut: she resumed her session and did not log in anew, and the
    // game never heard that she was gone.
    EXPECT_EQ(ada.client->MySelf(), mySelf);
    EXPECT_EQ(ada.client->LastJoinedRoom()->variables.GetInt("step"), 3);
    EXPECT_TRUE(game.gone.empty());

    // Too late: both sides give up.
    server->Cut(*UserOf(ada));
    server->Pump();
    PumpUntil([&] { return !ada.client->IsConnected(); });
    // Set only after she has noticed the cut. It keeps her from coming back while the clock runs
    // past the 20 seconds of resume time by one millisecond.
    server->faults.refusesConnections = true;
    now += milliseconds(20'001);
    PumpUntil([&] { return ada.Heard(multiplayer_events::ConnectionLost) && !game.gone.empty(); });

    // Who leaves on purpose is not waited for.
    server->faults.refusesConnections = false;
    game.gone.clear();
    auto& bob = AddLoggedIn("bob");
    // The clock stands still from here on, so the game hears of bob's leaving without the resume
    // time running out.
    bob.client->Disconnect();
    bob.client->DestroySocket();
    PumpUntil([&] { return !game.gone.empty(); });
}

TEST_P(MultiplayerTest, NoticesThatThereIsNoServer) {
    server->faults.refusesConnections = true;
    auto& player = AddPlayer();
    const int port = IsOverTcp() ? server->Port() : 1;
    player.client->Connect("127.0.0.1", port);
    PumpUntil([&] { return player.Heard(multiplayer_events::Connection); });
    EXPECT_FALSE(player.events.back()->parameters.GetBool("success"));

    // The try now gets no answer at all. One round brings nothing, and only the clock passing ten
    // seconds ends it with an event.
    server->faults.isStalled = true;
    player.events.clear();
    player.client->Connect("127.0.0.1", port);
    player.client->ProcessEvents();
    EXPECT_TRUE(player.events.empty());
    now += milliseconds(10'001);
    PumpUntil([&] { return player.Heard(multiplayer_events::Connection); });

    // The faults went with the old server, so this failure comes from the address alone: the port
    // and the memory connector both belong to a server that is gone.
    RestartServer({});  // elsewhere
    player.events.clear();
    player.client->Connect("127.0.0.1", port);
    PumpUntil([&] { return player.Heard(multiplayer_events::Connection); });
    EXPECT_FALSE(player.events.back()->parameters.GetBool("success"));
}

TEST_P(MultiplayerTest, MeasuresTheLag) {
    auto& player = AddLoggedIn("ada");
    EXPECT_FALSE(player.client->IsLagMonitorRunning());
    player.client->EnableLagMonitor(2);
    // This round sends the first ping, and the clock moves before the answer is read. The lag is
    // thus exactly the 300 ms in between.
    player.client->ProcessEvents();
    now += milliseconds(300);
    PumpUntil([&] { return player.Heard(multiplayer_events::PingPong); });
    EXPECT_EQ(player.events.back()->parameters.GetInt("lagValue"), 300);
    player.events.clear();

    // 300 + 1,699 is 1,999 ms after the first ping, one short of the interval of 2 seconds, so
    // none is due yet.
    now += milliseconds(1'699);
    Settle(player);
    EXPECT_TRUE(player.events.empty());
    // The next millisecond makes a ping due, but the server leaves it unanswered. Echoes still
    // work, so Settle can show that no event came of it. Two seconds later the monitor must have
    // sent another.
    server->faults.ignoresPings = true;
    now += milliseconds(1);
    Settle(player);
    EXPECT_TRUE(player.events.empty());
    server->faults.ignoresPings = false;
    now += milliseconds(2'000);
    PumpUntil([&] { return player.Heard(multiplayer_events::PingPong); });
}

TEST_P(MultiplayerTest, ServerEndsDeadAndDoubleSessions) {
    auto& stranger = AddConnected();
    auto& ada = AddLoggedIn("ada");
    now += milliseconds(20'000);
    // Her echo counts as a sign of life. After the second jump the stranger has been quiet for 40
    // seconds and ada for 20, so only the stranger is cut off.
    Settle(ada);
    now += milliseconds(20'000);
    PumpUntil([&] { return !stranger.client->IsConnected(); });
    EXPECT_TRUE(ada.client->IsConnected());

    // The same name again ends the older session and not the new one. The stranger never logged
    // in, so ada is the only name the game hears of.
    auto& again = AddLoggedIn("ada");
    PumpUntil([&] { return !ada.client->IsConnected(); });
    EXPECT_TRUE(again.client->IsConnected());
    EXPECT_EQ(game.gone, Strings{"ada"});
    now += milliseconds(31'000);
    PumpUntil([&] { return !again.client->IsConnected(); });
}

TEST_P(MultiplayerTest, DelaysAndLosesAnswersWhenTold) {
    auto& ada = AddLoggedIn("ada");
    server->faults.delay = [](const GameServerUser&, const std::string& command) {
        // An empty optional loses the message and a value holds it back for that time. It is
        // spelled out because both returns need the same type for the lambda's own to be deduced.
        if (command == "lost") return std::optional<milliseconds>();
        return std::optional(milliseconds(command == "late" ? 6'000 : 0));
    };
    for (const char* command : {"lost", "late", "prompt"}) server->Send(*UserOf(ada), command, {});
    PumpUntil([&] { return !ada.events.empty(); });
    // The prompt one overtakes the late one, although it was sent after it.
    EXPECT_EQ(ada.events[0]->parameters.GetString("cmd"), "prompt");
    now += milliseconds(6'000);
    PumpUntil([&] { return ada.events.size() == 2; });
    EXPECT_EQ(ada.events[1]->parameters.GetString("cmd"), "late");
}

TEST_P(MultiplayerTest, FallsSilentWhenAListenerDropsIt) {
    auto& ada = AddLoggedIn("ada");
    // Watches the client without keeping it alive, so that the player's pointer remains the one
    // that decides.
    const std::weak_ptr<IMultiplayerClient> watched = ada.client;
    for (int i = 0; i < 3; ++i) server->Send(*UserOf(ada), "event", {{"i", i}});
    ada.onEvent = [&](const MultiplayerEvent&) {
        ada.client.reset();
        EXPECT_TRUE(watched.lock()->IsConnected());  // still there for the rest of the call
    };
    PumpUntil([&] { return watched.expired(); });
    // Two more events were on their way when the first one dropped the client, and neither may
    // reach the player.
    EXPECT_EQ(ada.events.size(), 1u);
    EXPECT_EQ(ada.events[0]->parameters.GetObject("params").GetInt("i"), 0);
}

TEST_P(MultiplayerTest, ListenersMayChangeOrFail) {
    auto& ada = AddLoggedIn("ada");
    Strings heard;
    // The listeners outlive this call, so they keep copies of the name and the action and refer
    // only to heard, which lives as long as the test.
    const auto listen = [&](const char* name, std::function<void()> act) {
        ada.client->AddListener(multiplayer_events::AdminMessage, {ada, [&heard, name, act](const auto&) {
                                                                       heard.push_back(name);
                                                                       act();
                                                                   }});
    };
    listen("thrower", [] { throw std::runtime_error("oops"); });
    listen("adder", [&] { listen("added", [] {}); });
    server->SendAdminMessage(*UserOf(ada), "one");
    Settle(ada);
    // A listener added during an event does not hear that same event, and one that throws does not
    // keep the next from hearing it. The exception ends up in the log.
    EXPECT_EQ(heard, (Strings{"thrower", "adder"}));
    EXPECT_NE(ada.log.find("oops"), std::string::npos);
    heard.clear();
    listen("remover", [&] { ada.client->RemoveAllListeners(); });
    listen("too late", [] {});
    server->SendAdminMessage(*UserOf(ada), "two");
    // Settle would wait in vain here: the remover took away Hear as well, and no echo would be
    // recorded any more.
    PumpUntil([&] { return !heard.empty(); });
    // The "added" is the one from the first message. The one added just now stays silent, as does
    // "too late", since all were removed before their turn.
    EXPECT_EQ(heard, (Strings{"thrower", "adder", "added", "remover"}));
}

TEST_P(MultiplayerTest, LogsCommandsButNotWhatTheyCarry) {
    auto& ada = AddLoggedIn("ada");
    ada.client->Send(ExtensionRequest{"room.play", {{"token", "t0ken"}}});
    ada.client->Disconnect();
    PumpUntil([&] { return !ada.client->IsConnected(); });
    // Sent after the connection has ended: a request that cannot go out must not put its password
    // or parameters into the log either.
    ada.client->Send(LoginRequest{"ada", "secret", "zone", {{"affiliate", "t0ken"}}});
    ada.client->ProcessEvents();
    EXPECT_NE(ada.log.find("room.play"), std::string::npos);
    EXPECT_NE(ada.log.find("login"), std::string::npos);
    for (const char* secret : {"t0ken", "secret"}) EXPECT_EQ(ada.log.find(secret), std::string::npos);
}

}  // namespace
}  // namespace engine
