/*
 * Runs a whole client without a screen against a sandbox server that lives in the same fixture,
 * and checks requests, room and user variables, and what happens when the line breaks. The fixture
 * logs in first; a test then normally sits down and lets MatchPlayer act until the state it needs
 * is reached. Messages travel while the client runs, which is why the tests wait with Until or
 * call Run before they look. The mishap option of the server decides the fate of a command and
 * doubles as a record of what was sent.
 */
#include <gmock/gmock.h>

#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/providers/board_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/providers/user_provider.h"
#include "client/match/model/requests/game_room_requests.h"
#include "client/match/model/requests/pending_calls.h"
#include "client/match/model/service/room_variables.h"
#include "client/servers/net/transport/base_game_server_transport.h"
#include "tests/match/match_services.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/match_player.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using sandbox::Mishap;
using testing::ElementsAre;

/// A match that notes when it is asked to look at the server's status.
class FakeModes : public GameFramework::IGameModeLoader,
                  public Kestrow::SDK::Gameplay::IGameModeProvider,
                  public Kestrow::SDK::Gameplay::IGameMode {
public:
    GameMode SelectedGameMode() const override { return selected; }
    void SetSelectedGameMode(GameMode mode) override { selected = mode; }
    // One object is loader, provider and mode at once, so whoever asks for the current mode ends
    // up at the counter below.
    IGameModeProvider& GetGameModeProvider() override { return *this; }
    // The interface wants a mutable mode from a const method. The cast is valid because the
    // fixture creates the object as non-const.
    IGameMode* CurrentGameMode() const override { return const_cast<FakeModes*>(this); }
    void Init() override {}
    void Delete() override {}
    void UpdateState() override { ++updates; }
    void Unregister() override {}

    GameMode selected = GameMode::Rudivirod;
    int updates = 0;
};

/// In the lobby of a server whose bots don't think.
class GameRoom : public testing::Test {
protected:
    GameRoom() : client({.botDelay = {}, .botPace = 0}, {&Subsystems::Match}, Requests::AddMatchRequests) {
        // Both injections come before MatchPlayer is made and before the login, so that these find
        // the fixed connection data and the fake modes in the container.
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        KestrowLib::IOC::ActiveContainer::Inject<GameFramework::IGameModeLoader>(modes);
        player = std::make_unique<MatchPlayer>(1);
        client.LogIn();
    }
    template <class Service>
    Service& Get() {
        return client.Get<Service>();
    }
    void SitDown(const std::string& token = "TWO", GameMode mode = GameMode::Rudivirod) {
        player->SitDown(token, mode);
        // Sitting down is a request that takes time. Returning earlier would let a test go on
        // while the client is still in the lobby.
        Until([&] { return player->IsInMatch(); });
    }
    // ASSERT_TRUE leaves this helper and not the test that called it. After a timeout the test
    // goes on with the failure already noted.
    void Until(const std::function<bool()>& condition) { ASSERT_TRUE(client.Until(condition, 600)); }
    void PlayUntil(const std::function<bool()>& condition) {
        Until([&] {
            // The condition is looked at before acting, so the player does nothing more once it
            // holds and the test finds the match in just that state.
            if (condition()) return true;
            player->Act();
            return false;
        });
    }
    // The state alone would also hold during an opponent's turn. Waiting for the player's own
    // answer as well keeps an earlier request from mixing with those of the test.
    void PlayUntilState(Models::GameStateType state) {
        PlayUntil([&] {
            return player->IsAnswered() && Get<Providers::IPlayerStatusProvider>().IsLocalTurn() &&
                   Get<Providers::IStatusProvider>().IsInState(state);
        });
    }
    /// "yes", "no" or why not.
    std::string Answer(engine::Task<bool> request) {
        Until([&] { return request.IsDone(); });
        try {
            // Result throws again what ended the request. A refusal with a reason becomes its
            // text; other exceptions pass through and fail the test.
            return request.Result() ? "yes" : "no";
        } catch (const Requests::GameServerResultException& e) {
            return e.what();
        }
    }

    // Members are destroyed in reverse order, so the player goes first, while the modes and the
    // client still exist.
    test_support::ClientWithoutScreen client;
    std::shared_ptr<FakeModes> modes = std::make_shared<FakeModes>();
    std::unique_ptr<MatchPlayer> player;
};

TEST_F(GameRoom, IsPlayedToTheEndInBothModes) {
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        SitDown("FOUR", mode);
        EXPECT_EQ(modes->selected, mode);
        PlayUntil([&] { return player->GetResults().has_value(); });
        EXPECT_EQ(player->GetResults()->size(), 4u);
        EXPECT_TRUE(Get<Providers::IStatusProvider>().IsInState(Models::GameStateType::FINISH));
        EXPECT_EQ(player->failures, 0);
        EXPECT_GT(modes->updates, 0);
        // The next round waits for IsInMatch, which would hold at once if the player were still in
        // the finished match.
        player->GoToLobby();
        Until([&] { return !player->IsInMatch(); });
    }
}

TEST_F(GameRoom, CanBeAskedForWithoutTheLobby) {
    // The request ends when the client is in the room, so the next line needs no further waiting.
    EXPECT_EQ(Answer(Get<Requests::IPlayGameRequest>().SendAsync({"TWO", GameMode::Ludo})), "yes");
    EXPECT_TRUE(player->IsInMatch());
    EXPECT_EQ(modes->selected, GameMode::Ludo);
}

TEST_F(GameRoom, TellsWhatBecameOfARequest) {
    SitDown();
    // A refusal that gives a reason is thrown with its text. The other mishaps become a plain
    // false, also when no answer arrives in time, so a request comes to an end whatever the server
    // does.
    const std::pair<Mishap, const char*> cases[] = {
        {Mishap::None, "yes"},
        {Mishap::Refused, "Not now"},
        {Mishap::RefusedWithoutReason, "no"},
        {Mishap::AnswerLacksParams, "no"},
        {Mishap::AnswerNamesOtherRoom, "no"},
        {Mishap::AnswerIsLost, "no"},
        {Mishap::AnswerIsLate, "no"},
    };
    for (const auto& [mishap, answer] : cases) {
        // The hook is stored in the server's options and outlives this pass of the loop, so it
        // takes its own copy of the mishap.
        client.server.Options().mishap = [mishap = mishap](const std::string&) { return mishap; };
        EXPECT_EQ(Answer(Get<Requests::IManualAbsentRequest>().SendAsync(false)), answer) << int(mishap);
    }
}

TEST_F(GameRoom, SendsNothingThatTheServerDoesNotWaitFor) {
    auto& accept = Get<Requests::IAcceptDiceRequest>();
    EXPECT_EQ(Answer(Get<Requests::IEndTurnRequest>().SendAsync()), "yes") << "no status yet";
    SitDown();
    PlayUntilState(Models::GameStateType::PREPARING_MOVE);

    std::vector<std::string> sent;
    // From here on the server refuses whatever reaches it. A "yes" can therefore come from the
    // client alone, which shows that the move and the rolled dice were never sent. The accepted
    // dice do go out, hence the "no".
    client.server.Options().mishap = [&](const std::string& command) {
        sent.push_back(command);
        return Mishap::RefusedWithoutReason;
    };
    EXPECT_EQ(Answer(Get<Requests::IMoveRequest>().SendAsync({{5}, {0, 0}})), "yes");
    EXPECT_EQ(Answer(Get<Requests::IRolledDiceRequest>().SendAsync()), "yes") << "there are no re-rolls";
    accept.Reset();
    EXPECT_EQ(Answer(accept.SendAsync(0)), "no");
    EXPECT_THAT(sent, ElementsAre("tandrelRudivirod.acceptDice"));

    sent.clear();
    client.server.Options().mishap = [&](const std::string& command) {
        sent.push_back(command);
        return Mishap::None;
    };
    // The second call comes while the first is still on its way. Both end with "yes", yet the
    // server sees one command, so a double click can't accept a roll twice.
    const auto first = accept.SendAsync(0);
    EXPECT_EQ(Answer(accept.SendAsync(0)), "yes") << "a refused roll may be tried again";
    EXPECT_EQ(Answer(first), "yes");
    EXPECT_THAT(sent, ElementsAre("tandrelRudivirod.acceptDice")) << "once for each roll";
}

TEST_F(GameRoom, EndsWhatIsPendingWithTheMatch) {
    SitDown();
    auto& request = Get<Requests::IManualAbsentRequest>();
    // Not awaited, so that the next call meets a request that is still open. It ends as Cancelled
    // below and not as answered, which confirms that it was.
    const auto pending = request.SendAsync(false);
    EXPECT_EQ(Answer(request.SendAsync(false)), "no") << "the first still waits";
    // The request interface is cast to reach Dispose. A cast to a reference throws if the service
    // doesn't implement IDisposable, so the test can't pass by skipping this step.
    dynamic_cast<engine::IDisposable&>(request).Dispose();
    EXPECT_EQ(pending.Status(), engine::TaskStatus::Cancelled);
    // Leaves time for an answer that nobody waits for any more.
    client.Run(0.1);
}

TEST_F(GameRoom, RefusesACommandWithoutARoomAtOnce) {
    // Takes the client's user out of the lobby without a new room to go to, so there is no room
    // left to send a command to.
    client.server.Network().LeaveRoom(*client.server.Network().FindUser("ada"),
                                      *client.server.Network().FindRoom("lobby"));
    client.Run(0.1);
    ASSERT_FALSE(Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom());
    // The client doesn't run between sending and asking, so the task must be done on return and
    // not after a timeout.
    EXPECT_TRUE(Get<Requests::IAcceptWinRequest>().SendAsync(true).IsDone());
}

// An opponent's movements on one's own screen would be played with one's own pawns.
TEST_F(GameRoom, ListensOnlyToItsOwnVariables) {
    client.server.Options().tellsVariablesToAll = true;
    SitDown();
    PlayUntilState(Models::GameStateType::PREPARING_MOVE);
    // Created after the playing, so that the offers of the turns so far aren't counted.
    Heard<Signals::UserVars::AvailableMovementsChangeSignal> offers;
    Heard<Signals::UserVariablesSignal> updates;
    auto& named = Get<Providers::IUserProvider>();
    auto& network = client.server.Network();
    for (const auto& [id, user] : Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom()->users) {
        if (user->isItMe) continue;
        network.SetUserVariables(*user, {{"availableDiceRollToMovements", engine::GameServerArray()}, {"user", 1}});
    }
    client.Run(0.1);
    // Counts can't be negative, so a sum of 0 means that neither signal was sent for the
    // opponent's variables.
    EXPECT_EQ(offers.count + updates.count, 0);
    network.SetUserVariables(*network.FindUser("ada"), {{"availableDiceRollToMovements", engine::GameServerArray()}});
    client.Run(0.1);
    EXPECT_EQ(offers.count, 1);
    EXPECT_EQ(updates.count, 1);
    // So far "user" was set for the opponent alone. Had the client taken it over, there would be a
    // current user here.
    EXPECT_FALSE(named.CurrentUser());
    network.SetUserVariables(*network.FindUser("ada"), {{"user", 1}});
    client.Run(0.1);
    EXPECT_EQ(named.CurrentUser(), Get<KestrowLib::IGameServerClient>().GetPlayerClientUser());
}

// After a pause everything is read again, also what was offered some turns ago.
TEST_F(GameRoom, IsTheSameWhenItIsReadAgain) {
    SitDown("FOUR");
    const auto& board = Get<Providers::IBoardProvider>();
    // Flattens the board into one pawn count per square, in a fixed order, so that two looks can
    // be compared as plain vectors.
    const auto look = [&] {
        std::vector<int> pawns;
        for (const auto& zone : board.Board()->Squares)
            for (const auto& square : zone) pawns.push_back(int(square.Pawns.size()));
        return pawns;
    };
    int step = 0, looks = 0;
    PlayUntil([&] {
        if (board.Board() && std::exchange(step, Get<Providers::IStepProvider>().Step()) != step) {
            const auto before = look();
            // Offers and last movements write to the board too. If old ones were applied on top of
            // a newer board, the counts would differ from those before.
            Get<GameFramework::IGameServiceController>().ForceUpdateRoomAndUserVariables();
            EXPECT_EQ(look(), before);
            ++looks;
        }
        // Stops at the first difference, before later steps bury it under more failures.
        return looks == 50 || HasFailure();
    });
}

TEST_F(GameRoom, GoesOnAfterANewLogin) {
    SitDown();
    PlayUntilState(Models::GameStateType::MOVING);
    auto& network = client.server.Network();
    // The server drops the connection; the client notices while it runs, and then is no longer in
    // a match.
    network.Cut(*network.FindUser("ada"));
    client.Run(0.1);
    EXPECT_FALSE(player->IsInMatch());
    // Created after the cut, so it counts what the new login brings: one status on entering the
    // room, then those of the continued play.
    Heard<Signals::RoomVars::StatusChangeSignal> statuses;
    client.LogIn();
    // Nobody sat down again: the login itself leads back to the running match.
    EXPECT_TRUE(player->IsInMatch());
    EXPECT_EQ(statuses.count, 1);
    PlayUntil([&] { return player->GetResults().has_value(); });
    EXPECT_GT(statuses.count, 50) << "the variables of the room that was joined again";
}

TEST_F(GameRoom, HearsTheLastWordsOfABrokenLine) {
    SitDown();
    auto& network = client.server.Network();
    // Client and server each have their own object for the room, so the server's is looked up by
    // name.
    const auto room = network.FindRoom(Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom()->name);
    network.SetRoomVariables(*room, {{"status", engine::GameServerObject{{"state", "FINISH"}}}});
    // The client doesn't run between the last update and the cut, so it finds both at once. The
    // update has to be read before the loss is handled, and the status must outlast leaving the
    // match.
    network.Cut(*network.FindUser("ada"));
    client.Run(0.1);
    EXPECT_FALSE(player->IsInMatch());
    EXPECT_TRUE(Get<Providers::IStatusProvider>().IsInState(Models::GameStateType::FINISH));
}

TEST_F(GameRoom, GoesOnAfterNewsOfNobody) {
    SitDown();
    auto& transport = dynamic_cast<KestrowLib::BaseGameServerTransport&>(Get<KestrowLib::IGameServerTransport>());
    // These commands carry a name and no parameters. Two of the four are reported as errors, the
    // other two are passed over, and the match must go on after all of them.
    for (const char* name : {"userEnterRoom", "userExitRoom", "roomJoin", "roomVariablesUpdate"})
        transport.AddServerCommand(KestrowLib::ServerCommand(name));
    client.Run(0.1);
    EXPECT_EQ(client.app.errors.size(), 2u) << "who entered, and where?";
    PlayUntilState(Models::GameStateType::MOVING);
}

TEST_F(GameRoom, ReadsVariablesInTheServersOrder) {
    std::vector<std::string> order;
    // A local class can't use the variables of the function around it, so the list is handed in by
    // reference.
    class Recorder : public virtual engine::Tracked {
    public:
        explicit Recorder(std::vector<std::string>& order) : order_(order) {
            auto& signals = test_support::ClientWithoutScreen::Get<Kestrow::SDK::React::ISignalBus>();
            signals.Subscribe<&Recorder::OnStatus>(this);
            signals.Subscribe<&Recorder::OnBoard>(this);
            signals.Subscribe<&Recorder::OnStep>(this);
        }

    private:
        void OnStatus(const Signals::RoomVars::StatusChangeSignal&) { order_.push_back("status"); }
        void OnBoard(const Signals::RoomVars::BoardChangeSignal&) { order_.push_back("board"); }
        void OnStep(const Signals::RoomVars::StepChangeSignal&) { order_.push_back("step"); }
        std::vector<std::string>& order_;
    } recorder(order);

    // A board whose square has a type that can't be read. It must cost one error and its own
    // signal, but not the variables that come after it.
    const engine::GameServerObject broken{
        {"squares", engine::GameServerArray::Of(engine::GameServerArray::Of(engine::GameServerObject{{"type", "?"}}))}};
    const auto room = std::make_shared<engine::GameServerRoom>(engine::GameServerRoom{
        .variables = {{"status", engine::GameServerObject()}, {"board", broken}, {"r", 1}, {"step", 4}}});
    GameFramework::RoomVariables variables(room);
    variables.UpdateVars();
    EXPECT_THAT(std::exchange(order, {}), ElementsAre("status", "step")) << "one that can't be read stops no other";
    // Now the step comes before the status, and the signals follow that order instead of a fixed
    // one. The unknown name is passed over without an error, so the board's stays the only one.
    variables.Update({{"step", 5}, {"unknown", 1}, {"status", engine::GameServerObject()}});
    EXPECT_THAT(order, ElementsAre("step", "status"));
    EXPECT_EQ(variables.Step(), 5);
    variables.DisposeProviders();
    EXPECT_EQ(variables.Step(), 0);
    EXPECT_EQ(client.app.errors.size(), 1u);
}

}  // namespace
}  // namespace TandrelRudivirod::Domain
