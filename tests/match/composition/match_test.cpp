#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/composition/game_mode_loader.h"
#include "client/match/model/rules/dice_stack.h"
#include "client/match/model/service/room_variables.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

using namespace Models;
using KestrowLib::ConnectionEvents;
using KestrowLib::IOC::ActiveContainer;
using KestrowLib::IOC::BucketBuilder;
using Signals::RoomVariablesSignal;
using Signals::Game::FinishedGameSignal;
using Signals::Game::GoalReachedSignal;

class Analytics : public KestrowLib::IOnlineSystemAnalytics {
public:
    void LogEvent(const std::string& name, const engine::Table&) override { names += name + "\n"; }
    std::string names;
};

/// Stands for the turn flow and for whatever else joins matches.
class TurnModule : public MatchModule {
public:
    struct Turns : StateMachines::Game::IGameStateMachine {
        void StartMatch() override { ++matchesStarted; }
    };
    void AddServices(BucketBuilder& services, GameMode) override {
        services.Add<StateMachines::Game::IGameStateMachine, Turns>();
    }
    void OnMatchCreated() override { ++matchesCreated; }
    void OnMatchOver() override { ++matchesOver; }

    static inline int matchesCreated, matchesStarted, matchesOver;
};

class MatchTest : public MatchServices {
protected:
    MatchTest() {
        static const bool isRegistered = (engine::TypeRegistry::Instance().Add(engine::TypeOf<TurnModule>()), true);
        (void)isRegistered;
        TurnModule::matchesCreated = TurnModule::matchesStarted = TurnModule::matchesOver = 0;
        ActiveContainer::Inject<KestrowLib::IOnlineSystemAnalytics>(analytics);
        provider = &Get<IGameModeLoader>().GetGameModeProvider();
        provider->Init();
    }
    ~MatchTest() override { provider->Delete(); }

    IGameModeController& Match() { return Get<IGameModeController>(); }

    void Receive(GameStatus status) {
        Get<Providers::IStatusProvider>().OnStatusReceived(std::make_shared<GameStatus>(std::move(status)));
        Publish(RoomVariablesSignal());
        application.Step();
    }
    void Receive(GameStateType state) { Receive(GameStatus{.CurrentState = state}); }
    /// The status after the last pawn of zone 1 has moved into the goal.
    static GameStatus LastMoveIntoGoal() {
        LastMovement last{.Pawn = {.PawnId = {0, 1}}, .Movements = {{.ToSquare = {.Type = SquareType::END}}}};
        return {.CurrentAction = GameActionType::MOVE,
                .CurrentState = GameStateType::FINISH,
                .LastMovement = std::make_shared<LastMovement>(last)};
    }
    void SetUpBoard() {
        Get<Providers::IBoardProvider>().OnBoardReceived(std::make_shared<Board>(Board{.PawnsPerZone = 2}));
    }
    /// The local player against another one, who is user 5 of the game server.
    void Seat(bool canAcceptWin = false, int opponent = 5) {
        const auto seats = std::make_shared<PlayerStatus>();
        seats->Players = {{.PlayerId = 4, .Position = 0, .KestrowId = game->kestrowId, .CanAcceptWin = canAcceptWin},
                          {.PlayerId = opponent, .Position = 2, .KestrowId = 8}};
        Get<Providers::IPlayerStatusProvider>().OnPlayerStatusReceived(seats);
    }
    static engine::GameServerUserPtr User(int id, const std::string& name) {
        return std::make_shared<engine::GameServerUser>(engine::GameServerUser{.id = id, .name = name});
    }

    std::shared_ptr<Analytics> analytics = std::make_shared<Analytics>();
    Kestrow::SDK::Gameplay::IGameModeProvider* provider;
};

TEST_F(MatchTest, StartsOnceItsPawnsAndPlayersAreThere) {
    Receive(GameStateType::NEW_GAME);
    Receive(GameStateType::MOVING);
    Receive(GameStateType::PREPARING_MOVE);
    EXPECT_EQ(game->refreshes, 1);
    Match().PawnsCreatedCompletionSource.Complete();
    EXPECT_EQ(TurnModule::matchesStarted, 0);
    Match().PlayersCreatedCompletionSource.Complete();
    EXPECT_EQ(TurnModule::matchesStarted, 1);
    Receive(GameStateType::FINISH);
    EXPECT_EQ(analytics->names,
              "game_mode_match_state_changed\ngame_mode_match_state_changed_PreMatch\n"
              "game_mode_match_state_changed\ngame_mode_match_state_changed_InProgress\n"
              "game_mode_match_state_changed\ngame_mode_match_state_changed_PostMatch\n");
}

TEST_F(MatchTest, StaysAsItIsWhileTheConnectionIsLost) {
    Get<Providers::IStatusProvider>().OnStatusReceived(
        std::make_shared<GameStatus>(GameStatus{.CurrentState = GameStateType::MOVING}));
    Publish(RoomVariablesSignal());
    ConnectionEvents::OnLostConnection.Invoke();
    application.Step();
    EXPECT_EQ(game->refreshes, 0);
    ConnectionEvents::OnRecoveredConnection.Invoke();
    application.Step();
    EXPECT_EQ(game->refreshes, 1);
}

TEST_F(MatchTest, EndsWhenTheLastPawnHasArrived) {
    Heard<FinishedGameSignal> finished;
    SetUpBoard();
    Receive(GameStateType::NEW_GAME);
    Publish(Signals::UserExitSignal{.Id = 5, .User = User(5, "somebody who didn't want to wait")});
    Receive(GameStateType::MOVING);
    Publish(GoalReachedSignal{.PawnZone = 1});
    Receive(LastMoveIntoGoal());
    application.Step(10);
    EXPECT_EQ(finished.count, 0);
    Publish(GoalReachedSignal{.PawnZone = 1});
    EXPECT_EQ(finished.count, 1);
    EXPECT_EQ(TurnModule::matchesOver, 1);
    EXPECT_EQ(Match().TravelCompletionSource.Task().Status(), engine::TaskStatus::Cancelled);
    Receive(GameStateType::FINISH);
    EXPECT_EQ(finished.count, 1);
}

TEST_F(MatchTest, EndsAtOnceWhenNoPawnIsOnItsWay) {
    Heard<FinishedGameSignal> finished;
    Receive(GameStateType::FINISH);
    EXPECT_EQ(finished.count, 1) << "there was no last move";

    provider->Init();
    SetUpBoard();
    Publish(GoalReachedSignal{.PawnZone = 1});
    Publish(GoalReachedSignal{.PawnZone = 1});
    Receive(LastMoveIntoGoal());
    EXPECT_EQ(finished.count, 2) << "the screen was ahead of the server";
}

TEST_F(MatchTest, DoesNotWaitForALostPawnForEver) {
    Heard<FinishedGameSignal> finished;
    SetUpBoard();
    Receive(LastMoveIntoGoal());
    application.Step(9, 1);
    EXPECT_EQ(finished.count, 0);
    application.Step(3, 1);
    EXPECT_EQ(finished.count, 1);
}

TEST_F(MatchTest, ClaimsTheWinOnceWhenTheOpponentHasLeft) {
    Heard<FinishedGameSignal> finished;
    Seat();
    game->room->users[5] = User(5, "Ada");
    Publish(Signals::UserExitSignal{.Id = 9, .User = User(9, "spectator")});
    Seat(true);
    EXPECT_EQ(game->winsClaimed, 0);

    Publish(Signals::UserExitSignal{.Id = 5, .User = User(5, "Ada")});
    Publish(Signals::UserEnterSignal{.Id = 6, .User = User(6, "Ada")});
    Seat(true);
    EXPECT_EQ(game->winsClaimed, 0) << "she is back";

    Publish(Signals::UserExitSignal{.Id = 5, .User = User(5, "Ada")});
    Seat(true);
    Seat(true);
    EXPECT_EQ(game->winsClaimed, 1);
    SetUpBoard();
    Receive(LastMoveIntoGoal());
    EXPECT_EQ(finished.count, 1);
}

TEST_F(MatchTest, ClaimsTheWinWheneverTheSeatsAreTold) {
    Publish(Signals::UserExitSignal{.Id = 5, .User = User(5, "Ada")});
    Seat(true);
    EXPECT_EQ(game->winsClaimed, 1);

    provider->Init();
    Seat();
    Seat(false, 0);  // her seat is empty before the news that she has left
    Publish(Signals::UserExitSignal{.Id = 5, .User = User(5, "Ada")});
    Seat(true, 0);
    EXPECT_EQ(game->winsClaimed, 2);
}

// A new room may tell its status only after the player has sat down.
TEST_F(MatchTest, DoesNotEndWithTheMatchBefore) {
    Receive(GameStateType::FINISH);
    Heard<FinishedGameSignal> finished;
    game->roomVariables = std::make_shared<RoomVariables>(game->room);
    provider->Init();
    application.Step(2);
    EXPECT_EQ(finished.count, 0);
    Receive(GameStateType::MOVING);
    EXPECT_EQ(game->refreshes, 1);
    Receive(GameStateType::FINISH);
    EXPECT_EQ(finished.count, 1);
}

TEST_F(MatchTest, KnowsItsRoom) {
    EXPECT_EQ(Match().GetCurrentGameType(), "OTHER");
    game->room->maxUsers = 2;
    EXPECT_EQ(Match().GetCurrentGameType(), "TWOPLAYERS");
    game->room->variables.Put("r", engine::GameServerObject{{"pairs", true}, {"bal", std::int64_t(500)}});
    EXPECT_EQ(Match().GetCurrentGameType(), "PAIRS");
    EXPECT_EQ(Match().GetRoomBagCoins(), 500);
    EXPECT_EQ(Match().GetCurrentPlayersAmount(), 0);
}

TEST_F(MatchTest, IsPutTogetherAnewEachTime) {
    EXPECT_EQ(dynamic_cast<GameModeController*>(provider->CurrentGameMode()),
              dynamic_cast<GameModeController*>(&Match()));
    EXPECT_THROW(Get<Systems::DiceStack::IDiceStack>(), std::exception);
    Receive(GameStateType::MOVING);
    const auto pawns = Match().PawnsCreatedCompletionSource;
    provider->Delete();
    provider->Delete();
    EXPECT_FALSE(provider->CurrentGameMode());
    EXPECT_EQ(pawns.Task().Status(), engine::TaskStatus::Cancelled);
    EXPECT_EQ(TurnModule::matchesStarted, 0);

    Get<IGameModeLoader>().SetSelectedGameMode(GameMode::Ludo);
    auto& ludo = Get<IGameModeLoader>().GetGameModeProvider();
    EXPECT_NE(&ludo, provider);
    ludo.Init();
    Get<Systems::DiceStack::IDiceStack>();
    EXPECT_EQ(TurnModule::matchesCreated, 2);
    ludo.Delete();
    EXPECT_TRUE(application.errors.empty());
}

TEST_F(MatchTest, HearsOfTheEndOfTheTravel) {
    Get<Providers::IAutoMoveProvider>().OnAutoMoveReceived(true);
    KestrowLib::SceneTravel::Complete("lobby", "match");
    EXPECT_TRUE(Match().TravelCompletionSource.IsDone());
    EXPECT_FALSE(Get<Providers::IAutoMoveProvider>().AutoMove());
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::GameFramework
