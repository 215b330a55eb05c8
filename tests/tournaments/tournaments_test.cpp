#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/requests/requests.h"
#include "engine/render/text_renderer.h"
#include "sandbox/tournaments/tournaments.h"
#include "tests/chat/other_player.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace KestrowLib::Tournaments {
namespace {

using Cup = sandbox::Tournaments;

struct TournamentsTest : testing::Test {
    void Start() {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.backend.Tournaments().times.pause = std::chrono::seconds(5);
        ASSERT_TRUE(game.Until([this] { return manager.HasNext(); }));
    }
    sandbox::Account& Player() { return *game.server.People().Find(IGameClient::Current().GetPlayerKestrowId()); }
    void Join() {
        Doors::Current().Open("cup");
        ASSERT_TRUE(game.Press("Register"));
        ASSERT_TRUE(game.Until([this] { return manager.OwnStanding().joined; }));
        IPopups::Current().Close("PopupTournamentInfo");
    }
    /// In large steps: nothing on the screen matters meanwhile.
    bool Later(const std::function<bool()>& condition, int seconds) {
        for (int i = 0; !condition() && i < 4 * seconds; ++i) {
            game.ServeAll();
            game.app.Step(1, 0.25);
            game.app.wallClock->now += 230;
        }
        return condition();
    }
    /// As soon as the round has begun.
    void SitDown() {
        ASSERT_TRUE(Later([] { return Doors::Current().Badge("cup") == 1; }, 80));
        manager.PlayTournamentRound();
        ASSERT_TRUE(game.Until([this] { return game.server.FindMatch(Player()) && game.IsIn("GameScene"); }));
    }
    /// The match itself is left out.
    void EndMatch(bool hasWon) { EndMatch(hasWon, Player()); }
    void EndMatch(bool hasWon, const sandbox::Account& account) {
        for (const auto& hear : game.server.Options().matchEnded) hear(account, hasWon);
    }
    void Leave() {
        GameRequests::RequestExitRoom(false);
        ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene"); }, 30));
    }
    bool IsTold() {
        return game.Until([] { return IPopups::Current().IsOpen("PopupTournamentResult"); }, 30);
    }
    std::string TextOf(const char* object) {
        const auto* const found = game.app->Scenes().FindObject(object);
        return found ? found->GetAllInTree<engine::TextRenderer>().front()->Text() : std::string();
    }

    test_support::StartedGame game;
    TournamentManager& manager = TournamentManager::Get();
};

TEST_F(TournamentsTest, LeadOverThreeRoundsToTheCup) {
    Start();
    const std::int64_t coins = Player().coins;
    Join();
    EXPECT_EQ(Player().coins, coins - Cup::Cost);
    for (int round = 0; round < 3; ++round) {
        SCOPED_TRACE(round);
        SitDown();
        EXPECT_EQ(manager.NextRound(), round);
        EndMatch(true);
        game.Run(1);
        EXPECT_FALSE(IPopups::Current().IsOpen("PopupTournamentResult"));  // not over a match
        Leave();
        ASSERT_TRUE(IsTold());
        const char* const news = round < 2 ? "View/PlayNext" : "View/Winner";  // it begins soon, or the cup is won
        if (round < 2) EXPECT_TRUE(game.Until([&] { return TextOf("View/Subtitle") == "It begins in 2 s."; }));
        EXPECT_TRUE(game.Until([&] { return game.app->Scenes().FindObject(news) != nullptr; })) << news;
        IPopups::Current().Close("PopupTournamentResult");
        if (round == 0) ASSERT_TRUE(game.Press("Collect")) << "the pawn that the victory has completed";
    }
    EXPECT_EQ(Player().coins, coins - Cup::Cost + Cup::PrizeCoins);
    EXPECT_EQ(Doors::Current().Badge("cup"), 0);
    Doors::Current().Open("cup");
    EXPECT_TRUE(game.Until([this] { return !manager.HasNext(); }));
    const std::int32_t final = manager.ActiveTournament()->Rounds.back().Id;
    const auto winner = [&]() -> std::int64_t {
        for (const TournamentGame& match : manager.GamesOf(final))
            for (const TournamentPlayer& player : match.Players)
                if (player.Winner) return player.IdUser;
        return 0;
    };
    EXPECT_TRUE(game.Until([&] { return winner() == Player().id; }));

    ASSERT_TRUE(game.Press("Panel/Winners"));
    EXPECT_TRUE(game.Until([&] { return TextOf("Player1/Star") == std::to_string(Player().Level()); }));
    EXPECT_TRUE(game.app->Scenes().FindObject("Player1/Crown"));
    ASSERT_TRUE(game.Press("Tabs/Tab")) << "the matches of the first round";
    const auto duel = [this] { return game.app->Scenes().FindObject("Line/Duel"); };
    ASSERT_TRUE(game.Until([&] { return duel() && duel()->FindChild("Player2/Crown"); }));
    EXPECT_NE(duel()->FindChild("Player1/Crown")->IsActive(), duel()->FindChild("Player2/Crown")->IsActive());
}

/// Longer than the round should take.
TEST_F(TournamentsTest, PromiseNoRoundWhileAFriendStillPlays) {
    Start();
    game.backend.Tournaments().times.round = std::chrono::seconds(30);
    const std::int64_t first = manager.ActiveTournament()->Rounds.front().Start;
    ASSERT_TRUE(Later([&] { return manager.ActiveTournament()->Rounds.front().Start != first; }, 80)) << "put off";
    Join();
    test_support::OtherPlayer(game).Send("tournament.join", {});
    SitDown();
    test_support::OtherPlayer friendly(game);
    friendly.Send("room.playTournament", {});
    EndMatch(true);
    Leave();
    ASSERT_TRUE(IsTold());
    const auto canPlay = [this] { return game.app->Scenes().FindObject("View/PlayNext") != nullptr; };
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(Later(canPlay, 20));
        friendly.Send("lobby.ping", {});
    }
    EXPECT_EQ(TextOf("View/Subtitle"), "");
    Doors::Current().Open("cup");
    ASSERT_TRUE(game.Until([&] { return TextOf("Panel/Status") == "You are in the second round."; }))
        << TextOf("Panel/Status");
    game.Run(1);
    EXPECT_FALSE(game.app->Scenes().FindObject("Panel/Duel")) << "with the opponent of the first one";
    EndMatch(true, *game.server.People().Find(friendly.Account()));
    EXPECT_TRUE(game.Until([&] { return TextOf("View/Subtitle") == "It begins in 2 s."; }));
    EXPECT_TRUE(game.Until(canPlay));
}

TEST_F(TournamentsTest, TellHowThePlayerStandsThoughAnAnswerIsLate) {
    Start();
    Join();
    for (const int round : {0, 1}) {
        SitDown();
        game.Run(6);  // the other matches of the round are over
        if (round == 1)
            game.server.Add("tournament.next",
                            [](auto&, const auto&) -> std::optional<engine::GameServerObject> { return std::nullopt; });
        EndMatch(true);
        Leave();
        ASSERT_TRUE(IsTold());
        IPopups::Current().Close("PopupTournamentResult");
        if (round == 0) ASSERT_TRUE(game.Press("Collect")) << "the pawn that the victory has completed";
    }
    Doors::Current().Open("cup");
    ASSERT_TRUE(game.Until([this] { return !TextOf("Panel/Status").empty(); }));
    EXPECT_EQ(TextOf("Panel/Status"), "You are in the third round.");
    game.server.Tell(Player(), "tournament.loseRound", {});
    EXPECT_TRUE(game.Until([this] { return TextOf("Panel/Status").starts_with("You are out this time."); }));
}

TEST_F(TournamentsTest, TellWhoeverWasAwayHowTheRoundWent) {
    Start();
    Join();
    SitDown();
    game.Run(5);
    auto& network = game.server.Network();
    network.faults.refusesConnections = true;
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    game.Run(5);
    EndMatch(true);
    game.Run(1);
    network.faults.refusesConnections = false;
    ASSERT_TRUE(game.ComesBack());
    game.Run(3);
    Leave();
    EXPECT_TRUE(IsTold());
}

/// For more than the time of a round, before it and in it.
TEST_F(TournamentsTest, WaitForAComputerThatSleeps) {
    Start();
    Join();
    for (int nap = 0; nap < 2; ++nap) {
        game.server.Options().clockStart += 3'600'000;
        game.app.wallClock->now += 3'600'000;
        game.Run(1);
        ASSERT_TRUE(Later([] { return Doors::Current().Badge("cup") == 1; }, 80)) << nap;
    }
    SitDown();
}

/// Both are at the table, but the screen is still on its way.
TEST_F(TournamentsTest, LetWhoeverLostTheLineBeforeTheMatchPlayIt) {
    Start();
    Join();
    ASSERT_TRUE(Later([] { return Doors::Current().Badge("cup") == 1; }, 80));
    manager.PlayTournamentRound();
    const auto isThere = [this] {
        const auto* const match = game.server.FindMatch(Player());
        return match && !match->HasFreeSeat() && !match->IsRunning();
    };
    ASSERT_TRUE(game.Until(isThere));
    auto& network = game.server.Network();
    network.faults.refusesConnections = true;
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    game.Run(5);
    network.faults.refusesConnections = false;
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([&] { return toasts.said == ILocales::Current().Get("PopupTournamentInfo.YourTurn"); }, 30));
    SitDown();
}

TEST_F(TournamentsTest, CallWhoeverHasJoinedAndIsElsewhere) {
    Start();
    Join();
    const test_support::ReadToasts toasts;
    EXPECT_TRUE(Later([&] { return !toasts.said.empty(); }, 80));
    EXPECT_TRUE(manager.CanPlay()) << toasts.said;
}

/// Which may take long. A line that breaks meanwhile is no reason to say it again.
TEST_F(TournamentsTest, CallWhoeverWaitsAtAnOwnTable) {
    struct : test_support::ReadToasts {
        void FireInfoToast(const std::string&, const std::string& message) override {
            calls += message == ILocales::Current().Get("PopupTournamentInfo.YourTurn");
        }
        int calls = 0;
    } toasts;
    Start();
    game.backend.Tournaments().times.round = std::chrono::seconds(300);
    Join();
    GameClient::Get()->Rooms().RequestNewRoom({.numUsers = 2, .coins = 300, .isPrivate = true});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }, 30));
    ASSERT_TRUE(Later([&] { return toasts.calls > 0; }, 80));
    auto& network = game.server.Network();
    for (int i = 0; i < 2; ++i) {
        network.faults.refusesConnections = true;
        network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
        game.Run(10);
        network.faults.refusesConnections = false;
        ASSERT_TRUE(game.ComesBack());
        game.Run(3);
    }
    EXPECT_EQ(toasts.calls, 1);
    Leave();
    game.Run(5);
    EXPECT_EQ(toasts.calls, 2) << "now the player can follow";
}

/// Also when that match takes longer than the round. The player hears of it at the table, at its results and in the
/// lobby.
TEST_F(TournamentsTest, WaitForThoseWhoStillPlayElsewhere) {
    Start();
    const std::int64_t first = manager.ActiveTournament()->Rounds.front().Start;
    game.backend.Tournaments().times.round = std::chrono::seconds(60);
    ASSERT_TRUE(Later([&] { return manager.ActiveTournament()->Rounds.front().Start != first; }, 80)) << "put off";
    Join();
    game.SitDown();
    const auto isPlaying = [this] {
        const auto* const match = game.server.FindMatch(Player());
        return match && match->IsRunning();
    };
    ASSERT_TRUE(game.Until(isPlaying, 30));
    game.server.Options().botPace = 20;
    test_support::ReadToasts toasts;
    const auto isTold = [&] { return toasts.said == ILocales::Current().Get("PopupTournamentInfo.YourTurn"); };
    ASSERT_TRUE(Later(isTold, 80));
    Later([] { return false; }, 100);
    ASSERT_TRUE(isPlaying());
    toasts.said.clear();
    game.server.FindMatch(Player())->LetBotLeave();
    EXPECT_TRUE(game.Until(isTold, 30)) << "at the results, from where one can play again";
    toasts.said.clear();
    ASSERT_TRUE(game.Press("Lobby"));
    EXPECT_TRUE(game.Until(isTold, 30));
    SitDown();
    EXPECT_TRUE(game.server.FindMatch(Player())->Token().starts_with("cup"));
}

/// Nobody has joined: the server puts the first round off.
TEST_F(TournamentsTest, AreFollowedAlsoByThoseWhoAreNotInThem) {
    Start();
    const auto start = [this] { return manager.ActiveTournament()->Rounds.front().Start; };
    const std::int64_t first = start();
    EXPECT_TRUE(Later([&] { return start() != first; }, 80));
}

/// Whoever leaves the match of a round is out, and finds that when coming back.
TEST_F(TournamentsTest, AreLostByThoseWhoLeave) {
    Start();
    Join();
    SitDown();
    EndMatch(true);
    Leave();
    ASSERT_TRUE(IsTold());
    IPopups::Current().Close("PopupTournamentResult");
    SitDown();
    ASSERT_TRUE(game.Until([this] { return game.server.FindMatch(Player())->IsRunning(); }));
    Leave();
    ASSERT_TRUE(IsTold());
    ASSERT_TRUE(game.Until([this] { return !manager.OwnStanding().playing; }));
    EXPECT_TRUE(manager.OwnStanding().joined);
    EXPECT_EQ(Doors::Current().Badge("cup"), 0);
}

TEST_F(TournamentsTest, SayNothingOfAResultThatThereIsNot) {
    Start();
    IPopups::Current().Open({.popup = "PopupTournamentResult", .data = {{"result", 3}}});
    ASSERT_TRUE(IsTold());
    EXPECT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupTournamentResult"); }));
}

/// After a whole match against a bot, which the player only watches.
TEST_F(TournamentsTest, GoOnAsTheMatchWasPlayed) {
    Start();
    Join();
    std::optional<bool> hasWon;
    game.server.Options().matchEnded.push_back([&](const sandbox::Account& account, bool isWinner) {
        if (account.id == Player().id) hasWon = isWinner;
    });
    SitDown();
    ASSERT_TRUE(Later([&] { return hasWon.has_value(); }, 3'000));
    Leave();
    ASSERT_TRUE(IsTold());
    EXPECT_TRUE(game.Until([&] { return manager.OwnStanding().playing == *hasWon; }));
}

/// It costs something: a second tap counts only once the first one is answered, or lost.
TEST_F(TournamentsTest, AreJoinedOnce) {
    Start();
    int joins = 0;
    game.server.Add("tournament.join", [&](sandbox::Account&, const auto&) {
        ++joins;
        return std::optional<engine::GameServerObject>();
    });
    Doors::Current().Open("cup");
    ASSERT_TRUE(game.Until([&] { return joins > 0 || (game.Tap("Register") && joins > 0); }));
    manager.RequestTournamentData();
    game.Until([this] { return game.Tap("Register") && false; }, 3);
    EXPECT_EQ(joins, 1);
    EXPECT_TRUE(Later([&] { return joins > 1 || (game.Tap("Register") && joins > 1); }, 12));
}

/// It asks less and less often, and goes on when an answer is lost.
TEST_F(TournamentsTest, WaitPatientlyForALateRound) {
    Start();
    Join();
    int questions = 0;
    game.server.Add("tournament.next", [&](sandbox::Account&, const auto&) {
        ++questions;
        return std::optional<engine::GameServerObject>();
    });
    game.server.Add("tournament.info", [&](sandbox::Account&, const auto& params) {
        if (params.ContainsKey("idRound")) return std::optional<engine::GameServerObject>();
        const std::int64_t past = game.server.Options().UnixTime() - 1'000;
        const engine::GameServerObject round{{"id", 1}, {"start", past}, {"end", past + 1'000'000}, {"active", false}};
        const engine::GameServerObject late{{"rounds", engine::GameServerArray::Of(round)}};
        return questions == 2 ? std::nullopt : std::optional(engine::GameServerObject{{"tournament", late}});
    });
    manager.RequestTournamentData();
    Later([] { return false; }, 120);
    EXPECT_GE(questions, 5);
    EXPECT_LE(questions, 12);
}

/// Nobody is there who would hear the answer, and for each question in vain the backend is asked for maintenance.
TEST_F(TournamentsTest, AreNotAskedForOnTheLoginPage) {
    Start();
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
    game.Run(3);
    const auto calls = std::make_shared<int>();
    game.backend.Options().log = [calls](const std::string&) { ++*calls; };
    Later([] { return false; }, 60);
    EXPECT_EQ(*calls, 0);
}

/// Each answer says something else of the round that is played.
TEST_F(TournamentsTest, AskNoMoreOfAServerThatContradictsItself) {
    Start();
    Join();
    int questions = 0;
    game.server.Add("tournament.info", [&](sandbox::Account&, const auto& params) {
        const std::int64_t now = game.server.Options().UnixTime();
        engine::GameServerArray rounds;
        for (int id = 1; id <= 3; ++id)
            rounds.Add(engine::GameServerObject{
                {"id", id}, {"start", now}, {"end", now + 1'000'000}, {"active", ++questions % 2 == 0}});
        engine::GameServerObject answer{{"tournament", engine::GameServerObject{{"rounds", rounds}}}};
        if (params.ContainsKey("idRound")) answer.Put("idRound", params.GetInt("idRound"));
        return std::optional(answer);
    });
    manager.RequestTournamentData();
    game.Run(5);
    EXPECT_GT(questions, 0);
    EXPECT_LE(questions, 3 * 20);
}

TEST_F(TournamentsTest, AreWhatTheirMatchesLeadBackTo) {
    Start();
    Join();
    SitDown();
    EXPECT_TRUE(ICup::Current().IsPlaying());
    EXPECT_TRUE(game.Until([&] { return TextOf("Prize") == "2,000"; })) << TextOf("Prize");
    sandbox::MatchRoom& match = *game.server.FindMatch(Player());
    ASSERT_TRUE(game.Until([&] { return match.TheMatch().Current().state != sandbox::rules::State::NewGame; }, 30));
    match.LetBotLeave();
    ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("EndGamePopup") != nullptr; }, 30));
    EXPECT_EQ(TextOf("Again"), "Back to the cup");
    ASSERT_TRUE(game.Press("Again"));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene"); }, 30));
    ASSERT_TRUE(IsTold());
    IPopups::Current().Close("PopupTournamentResult");
    ASSERT_TRUE(game.Press("Collect")) << "the pawn that the victory has completed";
    EXPECT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupTournamentInfo"); }));
    EXPECT_FALSE(ICup::Current().IsPlaying());

    ASSERT_TRUE(GameClient::Get()->Rooms().RequestInvite({"Ada"}));
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }, 30));
    EXPECT_FALSE(ICup::Current().IsPlaying()) << "a friend's table has nothing to do with the cup";
}

/// The next servers know nothing of the cup.
TEST_F(TournamentsTest, CostNothingWhenTheServersEndBeforeThem) {
    Start();
    const std::int64_t coins = Player().coins;
    Join();
    EXPECT_LT(Player().coins, coins);
    sandbox::Tournaments next(game.server);
    manager.RequestTournamentData();
    EXPECT_TRUE(game.Until([&] { return Player().coins == coins; }));
}

}  // namespace
}  // namespace KestrowLib::Tournaments
