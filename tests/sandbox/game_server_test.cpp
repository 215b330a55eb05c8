#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "sandbox/game_server/random_mishaps.h"
#include "sandbox/lobby/residents.h"
#include "sandbox/tournaments/tournaments.h"
#include "tests/sandbox/server_with_players.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using testing::ElementsAre;
using testing::HasSubstr;

class GameServerTest : public ServerWithPlayers {
protected:
    /// By a link of the host, who waits at an own table.
    Player& Accept(const std::string& name, const std::string& host) {
        Player& player = Follow(name, server->CodeFor(*server->People().Find(host)));
        player.Send("room.inviteresponse", {{"inviter", host}, {"response", true}});
        Until([&] { return player.IsPlaying(); });
        player.Ask("game.clientReady", {{"id", std::int64_t(1)}});
        return player;
    }
    void Make(Player& host, std::int32_t seats, bool isPrivate = true) {
        host.Send("room.new", {{"numUsers", seats}, {"coinsl", std::int64_t(300)}, {"private", isPrivate}});
        Until([&] { return host.IsPlaying(); });
        host.Ask("game.clientReady", {{"id", std::int64_t(1)}});
    }
    void Cut(const std::string& name) {
        server->Network().Cut(*server->Network().FindUser(name));
        Pass(std::chrono::seconds(1));
    }
    Player& SitDown(const std::string& name, const std::string& token, const std::string& mode = "tandrelRudivirod") {
        Player& player = Enter(name);
        player.Send("room.play", {{"mode", mode}, {"TANDRELRUDIVIROD_ROOM_TOKEN", token}});
        Until([&] { return player.IsPlaying(); });
        player.Ask("game.clientReady", {{"id", std::int64_t(1)}});
        return player;
    }
    /// "ada" opens a private table to "bob", and their match begins.
    void PlayPrivately(Player& ada, Player& bob) {
        ada.Send("room.new",
                 {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}, {"invitees", Texts{"bob"}}});
        Until([&] { return ada.IsPlaying(); });
        bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Until([&] { return bob.IsPlaying(); });
        for (Player* const player : {&ada, &bob}) player->Ask("game.clientReady", {{"id", std::int64_t(1)}});
        Until([&] { return ada.State() != "NEW_GAME"; });
    }
    rules::Match& MatchOf(const std::string& name) {
        return server->FindMatch(*server->People().Find(name))->TheMatch();
    }
};

TEST_F(GameServerTest, LetsPeopleIntoTheLobby) {
    Player& ada = Enter("ada");
    EXPECT_THAT(ada.Heard(), ElementsAre("connection", "login", "userVariablesUpdate uc ben"));
    ada.Send("lobby.clientready");
    ada.Send("lobby.ping");
    Pass(milliseconds(20));
    EXPECT_THAT(ada.Heard(), ElementsAre("roomJoin", "lobby.userVariables", "lobby.benefits", "lobby.pong"));
    EXPECT_FALSE(ada.client->LastJoinedRoom()->isGame);
    EXPECT_EQ(ada.Answer("lobby.userVariables").GetLong("id"), ada.Own().GetArray("uc").GetLong(3));

    EXPECT_THAT(Enter("ada", "wrong").Heard(), ElementsAre("connection", "loginError"));
    EXPECT_THAT(Enter("ada").Heard(), ElementsAre("connection", "login", "userVariablesUpdate uc ben"));
    EXPECT_FALSE(ada.client->IsConnected()) << "one login at a time";
}

TEST_F(GameServerTest, GivesStrangersNoNamesOfFriends) {
    Residents residents(*server);
    std::set<std::string> strangers;
    for (int i = 0; i < 30; ++i) {
        Player& player = SitDown("guest" + std::to_string(i), "FOUR");
        Until([&] { return player.client->LastJoinedRoom()->users.size() == 4; });
        for (const auto& [id, user] : player.client->LastJoinedRoom()->users) strangers.insert(user->name);
    }
    EXPECT_GT(strangers.size(), 50u);
    for (const std::int64_t resident : residents.Lively())
        EXPECT_FALSE(strangers.contains(server->People().Find(resident)->nickname));
}

/// Somebody may have had more friends at an earlier start.
TEST_F(GameServerTest, KnowsAResidentWithoutMakingAllBeforeThem) {
    constexpr std::int64_t Late = Accounts::kLastPlayer + 60'000;
    EXPECT_EQ(Residents(*server).Find(Late)->id, Late);
    EXPECT_FALSE(server->People().Find(Late - 1));
}

/// They come though they wait at an open game, and as often as they are asked. Earlier versions had higher ids.
TEST_F(GameServerTest, CallsStrangersWhomSomebodyHasMetAtATable) {
    Restart({.openGames = 30});
    Residents residents(*server);
    Player& ada = Enter("ada");
    const Account& own = *server->People().Find("ada");
    for (const std::int64_t id : {1'000'000'005, 1'000'000'057}) {
        ada.Send("lobby.profile", {{"id", id}});
        Pass(milliseconds(50));
        ASSERT_EQ(ada.Answer("lobby.profile").GetLong("id"), id);
        ada.Send("room.invite", {{"invitees", Texts{ada.Answer("lobby.profile").GetString("n")}}});
        for (const char* const next : {"room.repeat", "room.lobby"}) {
            std::int32_t table = -1;
            Until([&] {
                residents.Update();
                const MatchRoom* const match = server->FindMatch(own);
                const bool isTogether = match && match->FindPlayer(id);
                if (isTogether) table = match->Room()->id;
                return isTogether;
            });
            ada.Send(next);
            Until([&] { return !server->FindMatch(own) || server->FindMatch(own)->Room()->id != table; });
        }
    }
}

/// Strangers take free seats also while they think about an invitation to them.
TEST_F(GameServerTest, SeatsNobodyTwice) {
    std::int64_t firstToCome = 0;
    for (const bool isInvited : {false, true}) {
        Restart({});
        Residents residents(*server);
        Player& ada = SitDown("ada", "FOUR");
        const MatchRoom& match = *server->FindMatch(*server->People().Find("ada"));
        Pass(milliseconds(1'000));
        if (isInvited) ada.Send("room.invite", {{"invitees", Texts{server->FindPerson(firstToCome)->nickname}}});
        Until([&] {
            residents.Update();
            return !match.HasFreeSeat();
        });
        const std::vector<std::int64_t> people = match.People();
        EXPECT_EQ(std::set(people.begin(), people.end()).size(), 4u);
        firstToCome = people[1];
    }
}

TEST_F(GameServerTest, FillsATableAndStartsWhenAllAreReady) {
    Player& ada = Enter("ada");
    ada.Heard();
    ada.Send("room.play", {{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "THREE"}});
    Pass(milliseconds(20));
    EXPECT_THAT(ada.Heard(), ElementsAre("room.play", "roomJoin", "playerStatus", "userVariablesUpdate playerZone",
                                         "newPlayer", "lobby.userVariables"))
        << "with the stake paid";
    Texts names;
    for (const auto& entry : ada.client->LastJoinedRoom()->variables) names.push_back(entry.key);
    EXPECT_THAT(names, ElementsAre("r", "$GS", "config", "step", "board", "status", "lastTurnTimer", "autoMove"));

    Player& bob = SitDown("bob", "THREE");
    Pass(milliseconds(5'000));
    EXPECT_EQ(ada.Answer("playerStatus").GetArray("players").Size(), 3u) << "a bot takes the last seat";
    EXPECT_EQ(ada.Answer("game.clientReady").GetArray("userCRList").Size(), 2u);
    EXPECT_EQ(ada.State(), "NEW_GAME") << "ada is not ready";

    ada.Heard();
    ada.Ask("game.clientReady", {{"id", std::int64_t(1)}});
    Pass(milliseconds(20));
    EXPECT_EQ(bob.Answer("game.clientReady").GetArray("userCRList").Size(), 3u);
    EXPECT_EQ(bob.State(), "PREPARING_MOVE");
    EXPECT_THAT(ada.Heard()[1], "roomVariablesUpdate $GS step status lastTurnTimer");
}

TEST_F(GameServerTest, TellsAStepInTheOrderThatClientsNeed) {
    Player& ada = SitDown("ada", "TWO");
    rules::Match& match = MatchOf("ada");
    Until([&] { return ada.IsOnTurn() && ada.IsAnswered(); });
    while (match.Current().state != rules::State::Moving) {
        Until([&] { return ada.IsOnTurn() && ada.IsAnswered(); });
        ada.Heard();
        ada.Act();
        Until([&] { return ada.IsAnswered(); });
    }
    EXPECT_THAT(ada.Heard(),
                ElementsAre("roomVariablesUpdate step status lastTurnTimer",
                            "userVariablesUpdate currentDiceRollToMovement", "tandrelRudivirod.acceptDice"));
    ada.Act();
    Until([&] { return ada.IsAnswered(); });
    EXPECT_THAT(ada.Heard()[0], HasSubstr("roomVariablesUpdate step board status"));
}

struct Kind {
    const char* mode;
    const char* token;
};

TEST_F(GameServerTest, PlaysWholeMatchesThatClientsCanFollow) {
    for (const Kind& kind : {Kind{"tandrelRudivirod", "THREE"}, {"tandrelLudo", "PAIRS"}}) {
        SCOPED_TRACE(std::string(kind.mode) + " " + kind.token);
        Restart({.botDelay = milliseconds(0), .botPace = 0});
        Player& ada = SitDown("ada", kind.token, kind.mode);
        Player& bob = SitDown("bob", kind.token, kind.mode);
        Until(
            [&] {
                ada.Act();
                bob.Act();
                return ada.Answer("winners") && bob.Answer("winners");
            },
            milliseconds(600'000));
        EXPECT_EQ(ada.refusals + bob.refusals, 0);
        EXPECT_EQ(ada.State(), "FINISH");
        const auto results = ada.Answer("winners").GetArray("matchResult");
        EXPECT_EQ(results.Size(), ada.Status().GetArray("players").Size());
        std::int64_t winners = 0;
        for (const auto& result : results) winners += result.If<GameServerObject>()->GetBool("isWinner");
        EXPECT_EQ(winners, kind.token == std::string("PAIRS") ? 2 : 1);

        ada.Send("room.lobby", {{"notPlaying", false}});
        bob.Send("room.lobby", {{"notPlaying", false}});
        Until([&] { return !ada.IsPlaying() && !bob.IsPlaying(); });
        EXPECT_EQ(server->Matches(), 0u);
        EXPECT_EQ(ada.Answer("lobby.userVariables").Get<std::vector<std::int32_t>>("g")[0], 1);
    }
}

TEST_F(GameServerTest, RefusesWhatIsNotThePlayersToDo) {
    Player& ada = SitDown("ada", "TWO");
    Player& bob = SitDown("bob", "TWO");
    Until([&] { return ada.IsOnTurn() || bob.IsOnTurn(); });
    Player& onTurn = ada.IsOnTurn() ? ada : bob;
    Player& other = ada.IsOnTurn() ? bob : ada;
    const int step = onTurn.Variable<std::int32_t>("step");

    const struct {
        Player& player;
        const char* command;
        GameServerObject params;
    } requests[] = {
        {other, "tandrelRudivirod.acceptDice", {{"diceIndex", 0}}},
        {onTurn, "tandrelRudivirod.acceptDice", {{"diceIndex", 7}}},
        {onTurn, "tandrelRudivirod.acceptDice", {}},
        {onTurn, "tandrelRudivirod.endTurn", {}},
        {onTurn,
         "tandrelRudivirod.move",
         {{"diceValues", std::vector<std::int32_t>{5}}, {"zone", 900}, {"pawnId", -900}}},
        {onTurn, "tandrelRudivirod.move", {{"diceValues", "5"}}},
        {onTurn, "tandrelRudivirod.rolledDice", {}},
        {onTurn, "tandrelRudivirod.destroyRookie", {}},
        {onTurn, "game.acceptWin", {{"accept", true}}},
        {onTurn, "game.manualAbsent", {{"manualAbsent", 1}}},
        {onTurn, "tandrelRudivirod.unheardOf", {}},
    };
    for (const auto& [player, command, params] : requests) {
        SCOPED_TRACE(command);
        player.Ask(command, params);
        Until([&] { return player.IsAnswered(); });
        EXPECT_FALSE(player.Answer(command).GetObject("error").GetString("message").empty());
    }
    onTurn.client->Send(engine::ExtensionRequest{
        "tandrelRudivirod.acceptDice", {{"diceIndex", 0}, {"sp", step - 1}}, onTurn.client->LastJoinedRoom()});
    Pass(milliseconds(20));
    EXPECT_EQ(onTurn.Variable<std::int32_t>("step"), step);
}

TEST_F(GameServerTest, PlaysForAnAbsentPlayerUntilItIsBack) {
    Player& ada = SitDown("ada", "TWO");
    Until([&] { return ada.IsOnTurn() && ada.IsAnswered(); });
    ada.Heard();
    Until([&] { return ada.Variable<bool>("autoMove"); });
    const Texts heard = ada.Heard();
    EXPECT_THAT(heard, ElementsAre("playerStatus", "roomVariablesUpdate autoMove", "game.manualAbsent"));

    // Its turn goes on without it, and so does the next one.
    Until([&] { return !ada.IsOnTurn(); });
    EXPECT_FALSE(ada.Variable<bool>("autoMove"));
    Until([&] { return ada.IsOnTurn(); });
    EXPECT_TRUE(ada.Variable<bool>("autoMove"));

    ada.Ask("game.manualAbsent", {{"manualAbsent", false}});
    Until([&] { return ada.IsAnswered(); });
    const int step = ada.Variable<std::int32_t>("step");
    EXPECT_FALSE(ada.Variable<bool>("autoMove"));
    Pass(milliseconds(15'000));
    EXPECT_EQ(ada.Variable<std::int32_t>("step"), step) << "it is up to ada again";
}

TEST_F(GameServerTest, KeepsTheSeatOfALostPlayer) {
    SitDown("ada", "TWO");
    Player& ada = *players[0];
    Until([&] { return ada.IsOnTurn() && ada.IsAnswered(); });
    const auto zone = ada.Own().GetInt("playerZone");
    server->Network().Cut(*server->Network().FindUser("ada"));
    Pass(milliseconds(1'000));

    Player& again = Enter("ada");
    EXPECT_THAT(again.Heard(),
                ElementsAre("connection", "login", "userVariablesUpdate uc ben", "roomJoin", "playerStatus",
                            "userVariablesUpdate playerZone",
                            "userVariablesUpdate availableDiceRollToMovements currentDiceRollToMovement"));
    EXPECT_EQ(again.Own().GetInt("playerZone"), zone);
    again.Send("lobby.clientready");
    Pass(milliseconds(20));
    EXPECT_TRUE(again.IsPlaying());
    again.Act();
    Until([&] { return again.IsAnswered(); });
    EXPECT_EQ(again.refusals, 0);
}

TEST_F(GameServerTest, OffersTheWinToWhoIsLeftAlone) {
    Player& ada = SitDown("ada", "TWO");
    Player& bob = SitDown("bob", "TWO");
    Until([&] { return ada.State() != "NEW_GAME"; });
    ada.Heard();
    bob.Send("room.lobby", {{"notPlaying", false}});
    Until([&] { return !bob.IsPlaying(); });
    EXPECT_THAT(ada.Heard(), ElementsAre("userExitRoom", "playerStatus"));
    EXPECT_TRUE(ada.Answer("playerStatus").GetArray("players").GetObject(0).GetBool("canAcceptWin"));

    // The server may have played for bob before it hears this.
    const GameServerObject accepted{{"accept", true}, {"sp", ada.Variable<std::int32_t>("step") - 1}};
    ada.client->Send(engine::ExtensionRequest{"game.acceptWin", accepted, ada.client->LastJoinedRoom()});
    Pass(milliseconds(20));
    EXPECT_EQ(ada.State(), "FINISH");
    EXPECT_EQ(ada.Status().GetString("action"), "REMOVE_PLAYER");
    EXPECT_TRUE(ada.Answer("winners").GetArray("matchResult").GetObject(0).GetBool("isWinner"));
}

/// Nobody can tell from the last matches whether it is worth it.
TEST_F(GameServerTest, DoublesOrTakesWinningsByChance) {
    constexpr int Matches = 60;
    std::vector<bool> results;
    for (int i = 0; i < Matches; ++i) {
        Player& ada = SitDown("ada" + std::to_string(i), "TWO");
        Player& bob = SitDown("bob" + std::to_string(i), "TWO");
        Until([&] { return ada.State() != "NEW_GAME"; });
        bob.Send("room.lobby", {{"notPlaying", false}});
        Until([&] { return !bob.IsPlaying(); });
        ada.Ask("game.acceptWin", {{"accept", true}});
        Until([&] { return ada.IsAnswered(); });
        ada.Ask("doubleOrNothing.execute", {{"play", true}, {"attempts", 1}});
        Until([&] { return ada.IsAnswered(); });
        results.push_back(ada.Answer("doubleOrNothing.execute").GetBool("result"));
        players.clear();
    }
    EXPECT_NEAR(std::ranges::count(results, true), Matches / 2, 15);
    for (const int distance : {1, 2}) {
        int same = 0;
        for (int i = distance; i < Matches; ++i) same += results[std::size_t(i)] == results[std::size_t(i - distance)];
        EXPECT_NEAR(same, Matches / 2, 15) << distance;
    }
}

TEST_F(GameServerTest, TellsAPlayerWhoWasAwayHowItEnded) {
    Restart({.botPace = 0});
    Player& ada = SitDown("ada", "TWO");
    Player& bob = SitDown("bob", "TWO");
    Until([&] { return ada.State() != "NEW_GAME"; });
    server->Network().Cut(*server->Network().FindUser("ada"));
    Until(
        [&] {
            bob.Act();
            return bool(bob.Answer("winners"));
        },
        milliseconds(600'000));
    EXPECT_EQ(Enter("ada").Answer("winners"), bob.Answer("winners"));
}

/// Nobody sits down there who wasn't asked: no bot, and nobody who knows its name.
TEST_F(GameServerTest, LeavesPrivateGamesToThoseWhoAreInvited) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    Player& eve = Enter("eve");
    ada.Send("room.new", {{"numUsers", 2},
                          {"coinsl", std::int64_t(300)},
                          {"private", true},
                          {"gameMode", "tandrelLudo"},
                          {"invitees", Texts{"bob"}}});
    Until([&] { return ada.IsPlaying(); });
    eve.Send("room.join", {{"nameRoom", ada.client->LastJoinedRoom()->name}});
    Pass(milliseconds(50'000));
    EXPECT_FALSE(eve.IsPlaying());
    EXPECT_EQ(ada.Answer("playerStatus").GetArray("players").Size(), 1u);
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    Until([&] { return bob.IsPlaying(); });
    EXPECT_EQ(MatchOf("ada").Options().game, rules::Game::Ludo) << "as ada wanted it";
}

/// Nobody plays for coins that were spent while the table waited, and nobody loses them without a match.
TEST_F(GameServerTest, KeepsTheStakeApartFromTheSeatToTheEnd) {
    Player& ada = Enter("ada");
    Account& account = *server->People().Find("ada");
    account.coins = 300;
    for (const char* const table : {"the first", "another"}) {
        ada.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
        Pass(milliseconds(100));
        EXPECT_TRUE(ada.IsPlaying()) << table;
        EXPECT_EQ(account.coins, 0) << table;
    }
    ada.Send("room.lobby");
    Pass(milliseconds(100));
    EXPECT_EQ(account.coins, 300);

    Player& bob = SitDown("bob", "TWO");
    Until([&] { return bob.State() != "NEW_GAME"; });
    const Account inMatch = *server->People().Find("bob");
    EXPECT_EQ(inMatch.coins, 9'900);
    bob.Send("room.lobby");
    Pass(milliseconds(100));
    const Account hasLeft = *server->People().Find("bob");
    for (const auto& [known, coins] : {std::pair(inMatch, 10'000), std::pair(hasLeft, 9'900)}) {
        Restart({});  // before the match has ended
        server->People().Add(known);
        Enter("bob");
        EXPECT_EQ(server->People().Find("bob")->coins, coins);
    }
}

/// The server may hear of it when the match runs. Whoever could know how it goes pays, whatever their client says.
TEST_F(GameServerTest, GivesTheStakeBackToWhoeverLeftBeforeTheMatch) {
    const struct {
        const char* name;
        std::function<void(Player&)> meanwhile;
        std::int64_t coins;
    } cases[] = {
        {"who isn't there", [](Player&) {}, 10'000},
        {"who rolls", [](Player& player) { player.Act(); }, 9'900},
        {"who comes back", [](Player& player) { player.Ask("game.clientReady"); }, 9'900},
        {"who lets others play", [this](Player& player) { Until([&] { return !player.IsOnTurn(); }); }, 9'900}};
    for (const auto& [name, meanwhile, coins] : cases) {
        SCOPED_TRACE(name);
        Player& player = SitDown(name, "TWO");
        Until([&] { return player.IsOnTurn() && player.State() == "PREPARING_MOVE"; });
        meanwhile(player);
        Pass(milliseconds(100));
        for (int i = 0; i < 2; ++i) player.Send("room.lobby", {{"notPlaying", true}});
        Pass(milliseconds(100));
        EXPECT_FALSE(player.IsPlaying());
        EXPECT_EQ(server->People().Find(name)->coins, coins);
    }
    // The line stood still as they came: the same moment brings the word that begins the match, and the way out.
    Player& late = Enter("late");
    late.Send("room.play", {{"numUsers", 2}});
    Until([&] { return late.IsPlaying() && late.client->LastJoinedRoom()->users.size() == 2; });
    late.Ask("game.clientReady");
    late.Send("room.lobby", {{"notPlaying", true}});
    Until([&] { return !late.IsPlaying(); });
    EXPECT_EQ(server->People().Find("late")->coins, 10'000);
}

/// Else friends could make coins: one leaves, the other wins.
TEST_F(GameServerTest, PaysWinnersNoMoreThanWasStaked) {
    for (const std::string table : {"TWO", "THREE", "FOUR", "PAIRS"}) {
        SCOPED_TRACE(table);
        Restart({.botDelay = std::chrono::hours(1),
                 .botPace = 0,
                 .matchStarted = [this](const Account& account) { Shorten(MatchOf(account.user)); },
                 .raisedReward = [](const Account&, const std::string&, std::int64_t reward) { return 2 * reward; }});
        Player& leaving = SitDown("ada", table);
        const std::int64_t seats = leaving.client->LastJoinedRoom()->maxUsers;
        std::vector<Player*> others;
        for (std::int64_t i = 1; i < seats; ++i) others.push_back(&SitDown("guest" + std::to_string(i), table));
        Until([&] { return leaving.State() != "NEW_GAME"; });
        leaving.Send("room.lobby", {{"notPlaying", true}});
        Until([&] { return !leaving.IsPlaying(); });
        const std::int64_t pot = others[0]->Variable<GameServerObject>("r").GetLong("bal");
        EXPECT_EQ(pot, 100 * (seats - 1)) << "is told";

        if (seats == 2) others[0]->Ask("game.acceptWin", {{"accept", true}});
        const auto isOver = [&] {
            for (Player* const player : others) player->Act();
            return bool(others[0]->Answer("winners"));
        };
        Until(isOver, milliseconds(600'000));
        const std::int64_t prize = table == "PAIRS" ? pot / 2 : pot;
        std::int64_t sum = server->People().Find("ada")->coins;
        for (const auto& each : others[0]->Answer("winners").GetArray("matchResult")) {
            const auto& result = *each.If<GameServerObject>();
            const Account* const player = server->People().Find(result.GetLong("idUser"));
            const bool hasWon = result.GetBool("isWinner") && player->user != "ada";
            EXPECT_EQ(result.GetLong("coins"), hasWon ? prize : 0);
            if (player->user == "ada") continue;
            EXPECT_EQ(player->coins, 9'900 + result.GetLong("coins"));
            sum += player->coins;
        }
        EXPECT_LE(sum, 10'000 * seats);
        others[0]->Ask("doubleOrNothing.status");
        Until([&] { return others[0]->IsAnswered(); });
        const std::int64_t won = server->People().Find("guest1")->coins - 9'900;
        EXPECT_EQ(others[0]->Answer("doubleOrNothing.status").GetLong("nextWinl"), won);
    }
}

/// Nobody pays another stake than the one they were told, or more than they have.
TEST_F(GameServerTest, SeatsTheInvitedOnlyWhereTheyWereInvited) {
    Restart({.botDelay = std::chrono::hours(1)});
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    Account& inviter = *server->People().Find("ada");
    const auto meet = [&](const std::string& meanwhile, const GameServerObject& params, std::int64_t coins) {
        inviter.coins = coins;
        ada.Send("room.invite", {{"invitees", Texts{"bob"}}});
        ada.Send(meanwhile, params);
        Pass(milliseconds(100));
        bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Pass(milliseconds(100));
        return bob.IsPlaying();
    };
    const GameServerObject dearTable{{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TWO_MOUNTAIN"}};
    inviter.experience = 1'000;
    EXPECT_FALSE(meet("room.play", dearTable, 10'000));
    EXPECT_TRUE(ada.IsPlaying());
    ada.Send("room.lobby");
    Pass(milliseconds(100));
    EXPECT_FALSE(meet("lobby.ping", {}, 99));
    EXPECT_FALSE(ada.IsPlaying());
    EXPECT_TRUE(meet("lobby.ping", {}, 100));
    EXPECT_TRUE(ada.IsPlaying());
}

/// From one private table to the other: the stake comes along. Nobody leaves a match that has begun meanwhile.
TEST_F(GameServerTest, SeatsWhoeverWaitsForAFriendElsewhere) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    Account& guest = *server->People().Find("bob");
    const auto accept = [&] {
        ada.Send("room.invite", {{"invitees", Texts{"bob"}}});
        Pass(milliseconds(50));
        bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Pass(milliseconds(50));
        return server->FindMatch(guest) == server->FindMatch(*server->People().Find("ada"));
    };
    ada.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(500)}, {"private", true}});
    for (const std::int64_t coins : {499, 500}) {
        guest.coins = coins;
        Make(bob, 2);
        EXPECT_EQ(accept(), coins == 500);
        EXPECT_EQ(guest.coins + guest.stake, coins);
        bob.Send("room.lobby");
        Pass(milliseconds(50));
    }
    guest.coins = 10'000;
    Make(bob, 2);
    Accept("eve", "bob");
    Until([&] { return bob.State() != "NEW_GAME"; });
    EXPECT_FALSE(accept());
    EXPECT_TRUE(server->FindMatch(guest)->IsRunning());
}

/// The others are asked, and one who would rather wait keeps the table as it is.
TEST_F(GameServerTest, BeginsEarlyWhenAllWhoWaitAgree) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    const auto sit = [this](Player& player) {
        Until([&] { return player.IsPlaying(); });
        player.Ask("game.clientReady", {{"id", std::int64_t(1)}});
    };
    ada.Send("room.new",
             {{"numUsers", 4}, {"coinsl", std::int64_t(300)}, {"private", true}, {"invitees", Texts{"bob"}}});
    sit(ada);
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    sit(bob);
    const auto hasHeard = [](Player& player, const std::string& event) {
        return std::ranges::count(player.Heard(), event) > 0;
    };
    bob.Ask("game.start");
    Until([&] { return hasHeard(bob, "game.startcancel"); });
    for (const bool agrees : {false, true}) {
        ada.Ask("game.start");
        Until([&] { return hasHeard(bob, "game.start"); });
        EXPECT_EQ(MatchOf("ada").Current().state, rules::State::NewGame);
        bob.Ask("game.confirm", {{"confirm", agrees}});
        if (!agrees) Until([&] { return hasHeard(ada, "game.startcancel"); });
    }
    Until([&] { return MatchOf("ada").Current().state != rules::State::NewGame; });
    EXPECT_EQ(ada.Answer("playerStatus").GetArray("players").Size(), 4u);
}

TEST_F(GameServerTest, PutsTheChosenPartnerOpposite) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    ada.Send("room.new", {{"numUsers", 4},
                          {"pairs", true},
                          {"coinsl", std::int64_t(300)},
                          {"private", true},
                          {"invitees", Texts{"bob"}}});
    Until([&] { return ada.IsPlaying(); });
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    Until([&] { return bob.IsPlaying(); });
    const auto zone = [](Player& player) { return player.Own().GetInt("playerZone"); };
    const int neighbour = zone(bob);
    ASSERT_NE(neighbour, (zone(ada) + 2) % 4);
    ada.Ask("game.partner", {{"id", server->People().Find("bob")->id}});
    Until([&] { return zone(bob) != neighbour; });
    EXPECT_EQ(zone(bob), (zone(ada) + 2) % 4);
}

TEST_F(GameServerTest, BringsThoseTogetherWhoPlayAgain) {
    Restart({.tables = {{"TWO", {}}}});
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    ada.Send("room.repeat");
    Pass(milliseconds(100));
    EXPECT_FALSE(ada.IsPlaying()) << "there was no match";
    PlayPrivately(ada, bob);
    const std::int32_t first = ada.client->LastJoinedRoom()->id;
    server->Network().Cut(*server->Network().FindUser("bob"));
    Player& again = Enter("bob");
    for (Player* const player : {&ada, &again}) {
        player->Send("room.repeat");
        Until([&] { return player->IsPlaying() && player->client->LastJoinedRoom()->id != first; });
    }
    EXPECT_EQ(ada.client->LastJoinedRoom()->id, again.client->LastJoinedRoom()->id);
    EXPECT_EQ(ada.Variable<GameServerObject>("r").GetLong("bel"), 300);
    EXPECT_TRUE(ada.Variable<GameServerObject>("r").GetBool("private"));
}

/// In whatever order they come, and from wherever.
TEST_F(GameServerTest, KeepsPairsTogetherWhoPlayAgain) {
    const Texts names{"ada", "bob", "dan", "eve"};
    const std::vector<std::pair<Texts, bool>> cases{{{"eve", "ada", "dan", "bob"}, false},
                                                    {{"bob", "dan", "ada", "eve"}, false},
                                                    {{"eve", "ada", "dan", "bob"}, true}};
    for (const auto& [order, areCalled] : cases) {
        SCOPED_TRACE(testing::PrintToString(order) + (areCalled ? " from the lobby" : ""));
        Restart({});
        std::map<std::string, Player*> all;
        for (const std::string& name : names) all[name] = &Enter(name);
        all["ada"]->Send("room.new",
                         {{"numUsers", 4}, {"pairs", true}, {"coinsl", std::int64_t(300)}, {"invitees", names}});
        Pass(milliseconds(50));
        for (const std::string& name : names) {
            all[name]->Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
            Until([&] { return all[name]->IsPlaying(); });
        }
        for (const std::string& name : names) all[name]->Ask("game.clientReady", {{"id", std::int64_t(1)}});
        const auto partner = [&](const std::string& name) {
            const int opposite = (all[name]->Own().GetInt("playerZone") + 2) % 4;
            return *std::ranges::find(names, opposite,
                                      [&](auto& each) { return all[each]->Own().GetInt("playerZone"); });
        };
        Until([&] { return MatchOf("ada").Current().state != rules::State::NewGame; });
        const std::string former = partner("ada");
        MatchOf("ada").WinByDefault(0);
        for (const std::string& name : order)
            if (areCalled && name != order.front()) all[name]->Send("room.lobby");
        Pass(milliseconds(50));
        for (const std::string& name : order) {
            if (areCalled && name != order.front())
                all[name]->Send("room.inviteresponse", {{"inviter", order.front()}, {"response", true}});
            else
                all[name]->Send("room.repeat");
            Pass(milliseconds(50));
        }
        EXPECT_EQ(partner("ada"), former);
    }
}

/// Nobody else finds the table.
TEST_F(GameServerTest, AsksThoseWhoPlayedAPrivateGameToComeAgain) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    PlayPrivately(ada, bob);
    const std::int32_t first = ada.client->LastJoinedRoom()->id;
    const auto isElsewhere = [first](const Player& player) {
        return player.IsPlaying() && player.client->LastJoinedRoom()->id != first;
    };
    ada.Send("room.repeat");
    Until([&] { return isElsewhere(ada); });
    bob.Send("room.lobby");
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    Until([&] { return isElsewhere(bob); });
    EXPECT_EQ(ada.client->LastJoinedRoom()->id, bob.client->LastJoinedRoom()->id);
}

/// Without waiting for whoever still looks at the results. Nobody is asked whom the player has blocked.
TEST_F(GameServerTest, AsksStrangersToComeAgainToAnOwnTable) {
    Residents residents(*server);
    Player& ada = Enter("ada");
    Enter("bob");
    ada.Send("room.new", {{"numUsers", 4}, {"coinsl", std::int64_t(300)}, {"invitees", Texts{"bob"}}});
    Pass(milliseconds(50));
    players.back()->Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    const Account& own = *server->People().Find("ada");
    Until([&] { return server->FindMatch(own) && !server->FindMatch(own)->HasFreeSeat(); });
    const std::vector<std::int64_t> met = server->FindMatch(own)->People();
    for (const auto& player : players) player->Ask("game.clientReady", {{"id", std::int64_t(1)}});
    Until([&] { return ada.State() != "NEW_GAME"; });
    MatchOf("ada").WinByDefault(0);
    server->Options().mayReach = [&](std::int64_t from, std::int64_t) { return from != met[2]; };
    ada.Send("lobby.profile", {{"id", met[2]}});
    ada.Send("room.repeat");
    Pass(milliseconds(50));
    Until([&] {
        residents.Update();
        return server->FindMatch(own)->People().size() > 1;
    });
    EXPECT_EQ(server->FindMatch(own)->People(), (std::vector{own.id, met[3]}));
}

TEST_F(GameServerTest, TakesFriendsToANewTableWhoAreCalledFromTheResults) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    PlayPrivately(ada, bob);
    const std::int32_t first = ada.client->LastJoinedRoom()->id;
    bob.Send("room.lobby");
    Until([&] { return !bob.IsPlaying(); });
    ada.Ask("game.acceptWin", {{"accept", true}});
    Until([&] { return ada.State() == "FINISH"; });
    ada.Send("room.invite", {{"invitees", Texts{"bob"}}});
    Pass(milliseconds(50));
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    Until([&] { return bob.IsPlaying() && ada.client->LastJoinedRoom()->id != first; });
    EXPECT_EQ(ada.client->LastJoinedRoom()->id, bob.client->LastJoinedRoom()->id);
}

/// Those who come by a link are asked like all others, and nobody pays a stake that they haven't read of.
TEST_F(GameServerTest, AsksWhoComesByALinkToPlayWithItsMaker) {
    Player& ada = Enter("ada");
    const Account& maker = *server->People().Find("ada");
    const std::string code = server->CodeFor(maker);
    Player& early = Follow("bob", code);
    EXPECT_EQ(early.Answer("room.match").GetString("inviter"), "ada") << "who is still making the game";
    EXPECT_FALSE(early.Answer("room.invite"));
    ada.Send("room.new", {{"numUsers", 3}, {"coinsl", std::int64_t(9'000)}});
    Until([&] { return bool(early.Answer("room.invite")); });
    Player& late = Follow("eve", code);
    for (Player* const each : {&early, &late}) {
        const GameServerObject question = each->Answer("room.invite");
        EXPECT_EQ(question.GetString("inviter"), "ada");
        EXPECT_EQ(question.GetLong("coinsl"), 9'000);
        EXPECT_FALSE(each->IsPlaying());
        each->Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Until([&] { return each->IsPlaying(); });
        EXPECT_EQ(ada.client->LastJoinedRoom()->id, each->client->LastJoinedRoom()->id);
    }
    EXPECT_TRUE(Follow("max", code).Answer("room.match").GetObject("error")) << "there is no seat any more";
    ada.Send("room.lobby");
    Pass(milliseconds(50));
    EXPECT_TRUE(Follow("kim", code).Answer("room.match").GetObject("error")) << "ada waits nowhere";
    EXPECT_TRUE(Follow("ida", "1234").Answer("room.match").GetObject("error"));
}

/// The first match has a guide of its own.
TEST_F(GameServerTest, LetsNewGuestsLearnToPlayBeforeTheyFollowALink) {
    Restart({.leadsNewGuests = true});
    Player& ada = Enter("ada");
    ada.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    Until([&] { return ada.IsPlaying(); });
    Player& bob = Follow("bob", server->CodeFor(*server->People().Find("ada")));
    EXPECT_FALSE(bob.Answer("room.invite"));
    server->People().Find("bob")->gamesPlayed = 1;
    Player& dan = Follow("dan", server->CodeFor(*server->People().Find("ada")));
    dan.Send("room.play", {{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TUTORIAL"}});
    Until([&] { return dan.IsPlaying(); });
    EXPECT_FALSE(dan.Answer("room.invite"));
    for (Player* const player : {&bob, &dan}) {  // who has played, and who has seen enough
        player->Send("room.lobby");
        Pass(milliseconds(50));
        EXPECT_EQ(player->Answer("room.invite").GetString("inviter"), "ada");
    }
}

/// Somebody who sits at a table for strangers, or for the two of a cup's match, calls nobody there.
TEST_F(GameServerTest, LeadsNobodyByALinkToATableOfStrangers) {
    Restart({.botDelay = std::chrono::hours(1)});
    Player& ada = Enter("ada");
    const std::string code = server->CodeFor(*server->People().Find("ada"));
    ada.Send("room.play", {{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TWO"}});
    Until([&] { return ada.IsPlaying(); });
    Player& bob = Follow("bob", code);
    EXPECT_TRUE(bob.Answer("room.match").GetObject("error"));
    EXPECT_FALSE(bob.Answer("room.invite"));
}

/// A phone puts the game to sleep meanwhile.
TEST_F(GameServerTest, KeepsThePrivateTableOfWhoeverWritesToAFriend) {
    Player* ada = &Enter("ada");
    ada->Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    Until([&] { return ada->IsPlaying(); });
    ada->Ask("game.clientReady", {{"id", std::int64_t(1)}});
    const std::string code = server->CodeFor(*server->People().Find("ada"));
    Pass(milliseconds(50));
    const auto cutAda = [this] { server->Network().Cut(*server->Network().FindUser("ada")); };
    cutAda();
    Pass(std::chrono::seconds(59));
    Player& bob = Follow("bob", code);
    bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
    Until([&] { return bob.IsPlaying(); });
    bob.Ask("game.clientReady", {{"id", std::int64_t(2)}});
    Pass(milliseconds(50));
    EXPECT_EQ(bob.State(), "NEW_GAME") << "not without the friend";
    ada = &Enter("ada");
    Until([&] { return bob.State() != "NEW_GAME"; });
    EXPECT_EQ(ada->client->LastJoinedRoom()->id, bob.client->LastJoinedRoom()->id);

    ada->Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    Pass(milliseconds(50));
    ASSERT_TRUE(server->FindMatch(*server->People().Find("ada")));
    cutAda();
    for (int minute = 0; minute < 12; ++minute) Pass(std::chrono::seconds(59));
    EXPECT_FALSE(server->FindMatch(*server->People().Find("ada"))) << "nobody waits for ever";
    EXPECT_EQ(server->People().Find("ada")->coins, 9'700) << "only the first match was played";
}

/// Only whoever has made the table keeps a seat against others.
TEST_F(GameServerTest, GivesTheSeatOfALostFriendToTheNext) {
    Player& ada = Enter("ada");
    ada.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(300)}, {"private", true}});
    Until([&] { return ada.IsPlaying(); });
    for (const std::string name : {"bob", "eve"}) {
        Player& friendly = Enter(name);
        ada.Send("room.invite", {{"invitees", Texts{name}}});
        Pass(milliseconds(50));
        friendly.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Until([&] { return friendly.IsPlaying(); });
        server->Network().Cut(*server->Network().FindUser(name));
        Pass(std::chrono::seconds(1));
        EXPECT_EQ(ada.Answer("playerStatus").GetArray("players").Size(), 1u) << name;
        EXPECT_EQ(server->People().Find(name)->coins, 10'000);
    }
}

/// Nobody waits for their answer, and the bots in their place are told apart.
TEST_F(GameServerTest, BeginsEarlyWithoutThoseWhoAreLost) {
    Player& ada = Enter("ada");
    Make(ada, 4);
    for (const char* const lost : {"bob", "dan"}) Accept(lost, "ada");
    Player& eve = Accept("eve", "ada");
    for (const char* const lost : {"bob", "dan"}) Cut(lost);
    ada.Ask("game.start");
    Pass(milliseconds(50));
    eve.Ask("game.confirm", {{"confirm", true}});
    Until([&] { return ada.State() != "NEW_GAME"; });
    std::set<std::string> names;
    const GameServerArray all = ada.Answer("playerStatus").GetArray("players");
    for (std::size_t i = 0; i < all.Size(); ++i) names.insert(all.GetObject(i).GetString("nickname"));
    EXPECT_EQ(names.size(), 4u) << testing::PrintToString(names);
    EXPECT_EQ(server->People().Find("bob")->coins, 10'000);
}

TEST_F(GameServerTest, GivesBotsNamesOfTheirOwnAlsoAfterSomebodyHasLeft) {
    Player& ada = SitDown("ada", "FOUR");
    Player& bob = SitDown("bob", "FOUR");
    const auto users = [&]() -> const auto& { return bob.client->LastJoinedRoom()->users; };
    Until([&] { return users().size() == 3; });
    ada.Send("room.lobby");
    Until([&] { return users().size() == 4; });
    std::set<std::string> names;
    for (const auto& [id, user] : users()) names.insert(user->name);
    EXPECT_EQ(names.size(), 4u) << testing::PrintToString(names);
}

/// The first time bots had the other seats, which nobody else takes at a private table.
TEST_F(GameServerTest, LetsWhoPlaysAgainBeginEarly) {
    Player& ada = Enter("ada");
    Make(ada, 3);
    Player& bob = Accept("bob", "ada");
    for (int match = 0; match < 2; ++match) {
        ada.Ask("game.start");
        Pass(milliseconds(50));
        bob.Ask("game.confirm", {{"confirm", true}});
        Until([&] { return ada.State() != "NEW_GAME"; });
        for (Player* const player : {&ada, &bob}) {
            player->Send("room.repeat");
            Until([&] { return player->State() == "NEW_GAME"; });
            player->Ask("game.clientReady", {{"id", std::int64_t(1)}});
        }
    }
}

/// They write to a friend for a while. Bots that came meanwhile could play with nobody.
TEST_F(GameServerTest, KeepsThePublicTableOfWhoeverSharesItsLink) {
    for (const bool isSharedFirst : {false, true}) {
        SCOPED_TRACE(isSharedFirst);
        Restart({});
        Player& ada = Enter("ada");
        const Account& host = *server->People().Find("ada");
        std::string code = isSharedFirst ? server->CodeFor(host) : "";
        Make(ada, 2, false);
        if (!isSharedFirst) code = server->CodeFor(host);
        Pass(std::chrono::seconds(60));
        Cut("ada");
        Pass(std::chrono::seconds(150));
        EXPECT_EQ(Follow("bob", code).Answer("room.invite").GetString("inviter"), "ada");
        Pass(std::chrono::seconds(60));
        EXPECT_FALSE(server->FindMatch(host)) << "nobody waits for ever";
    }
}

/// Also at a table where bots sit down otherwise, and when they play again.
TEST_F(GameServerTest, LeavesTheSeatToWhoeverThinksAboutAnInvitation) {
    Player& ada = Enter("ada");
    Player& bob = Enter("bob");
    Make(ada, 2, false);
    ada.Send("room.invite", {{"invitees", Texts{"bob"}}});
    for (const bool isAgain : {false, true}) {
        SCOPED_TRACE(isAgain);
        if (isAgain) {
            bob.Send("room.lobby");
            ada.Send("room.repeat");
        }
        Pass(std::chrono::seconds(15));
        bob.Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Until([&] { return bob.IsPlaying() && bob.client->LastJoinedRoom()->id == ada.client->LastJoinedRoom()->id; });
        ASSERT_TRUE(bob.IsPlaying());
        for (Player* const player : {&ada, &bob}) player->Ask("game.clientReady", {{"id", std::int64_t(1)}});
        Until([&] { return ada.State() != "NEW_GAME"; });
    }
}

/// Nobody else could begin, or call others to a private table.
TEST_F(GameServerTest, PassesATableOnWhenItsHostLeaves) {
    Player& ada = Enter("ada");
    Make(ada, 3);
    Player& bob = Accept("bob", "ada");
    ada.Send("room.lobby");
    Pass(milliseconds(50));
    Player& eve = Accept("eve", "bob");
    bob.Ask("game.start");
    Pass(milliseconds(50));
    eve.Ask("game.confirm", {{"confirm", true}});
    Until([&] { return bob.State() != "NEW_GAME"; });
    EXPECT_EQ(bob.Variable<GameServerObject>("r").GetInt("o"), bob.client->MySelf()->id);
}

TEST_F(GameServerTest, FollowsALinkOnceAndBeforeItIsForgotten) {
    Player& ada = Enter("ada");
    const std::string code = server->CodeFor(*server->People().Find("ada"));
    Follow("dan", code);
    Player& eve = Follow("eve", code);
    eve.Send("room.play", {{"mode", "tandrelRudivirod"}, {"TANDRELRUDIVIROD_ROOM_TOKEN", "TWO"}});
    Until([&] { return eve.IsPlaying(); });
    Cut("dan");
    Make(ada, 3);
    eve.Send("room.lobby");
    Pass(milliseconds(50));
    EXPECT_EQ(eve.Answer("room.invite").GetString("inviter"), "ada") << "after the match that eve played meanwhile";

    Accept("bob", "ada");
    Player& again = Follow("bob", code);  // comes back to the game in the same way
    EXPECT_EQ(again.Answer("room.invite").GetString("inviter"), "ada");
    ada.Send("room.lobby");
    again.Send("room.lobby");
    Pass(std::chrono::hours(1));
    Player& late = Enter("dan");
    late.Send("lobby.clientready");
    Pass(milliseconds(50));
    for (const Player* const player : {&again, &late})
        EXPECT_FALSE(player->Answer("room.match")) << "that a game is gone which nobody has asked for";
}

/// The table is full, and its match can't begin: the guest loses no fee by it.
TEST_F(GameServerTest, LetsTheCupAwaitWhoWaitsForALostHost) {
    Tournaments cup(*server);
    Make(Enter("ada"), 2);
    Cut("ada");
    Player& bob = Accept("bob", "ada");
    bob.Send("tournament.join");
    for (int second = 0; second < 590; ++second) {
        Pass(std::chrono::seconds(1));
        cup.Update();
    }
    bob.Send("tournament.next");
    Pass(milliseconds(50));
    EXPECT_TRUE(bob.Answer("tournament.next").GetBool("playing"));
    EXPECT_EQ(server->People().Find("bob")->cupFee, Tournaments::Cost);
}

/// Longer than at other tables, where strangers are as welcome.
TEST_F(GameServerTest, KeepsTheOtherSeatOfAMatchInTheCupForAMinute) {
    Tournaments cup(*server);
    for (const char* const name : {"ada", "bob", "dan", "eve", "ida", "kim", "max", "zoe"})
        Enter(name).Send("tournament.join");
    for (int second = 0; second < 61; ++second) {
        Pass(std::chrono::seconds(1));
        cup.Update();
    }
    Player& ada = *players[0];
    ada.Send("room.playTournament");
    Until([&] { return ada.IsPlaying(); });
    ASSERT_TRUE(ada.IsPlaying());
    Pass(std::chrono::seconds(55));
    EXPECT_EQ(ada.client->LastJoinedRoom()->users.size(), 1u);
    Pass(std::chrono::seconds(10));
    EXPECT_EQ(ada.client->LastJoinedRoom()->users.size(), 2u);
}

/// Whoever has closed the game may open it again to play something else.
TEST_F(GameServerTest, AsksALostGuestOnceMore) {
    Player& ada = Enter("ada");
    ada.Send("room.new", {{"numUsers", 2}, {"coinsl", std::int64_t(9'000)}, {"private", true}});
    Until([&] { return ada.IsPlaying(); });
    ada.Ask("game.clientReady", {{"id", std::int64_t(1)}});
    const std::string code = server->CodeFor(*server->People().Find("ada"));
    Player* bob = &Follow("bob", code);
    const Account& guest = *server->People().Find("bob");
    for (const bool isBack : {false, true}) {
        SCOPED_TRACE(isBack);
        ASSERT_TRUE(bob->Answer("room.invite"));
        EXPECT_EQ(bob->Answer("room.invite").GetLong("coinsl"), 9'000);
        EXPECT_FALSE(bob->IsPlaying());
        EXPECT_EQ(guest.coins, 10'000);
        bob->Send("room.inviteresponse", {{"inviter", "ada"}, {"response", true}});
        Until([&] { return bob->IsPlaying(); });
        if (isBack) break;
        bob->client->Disconnect();
        Pass(std::chrono::minutes(1) / 2);
        bob = &Follow("bob", "");
    }
    bob->Ask("game.clientReady", {{"id", std::int64_t(2)}});
    Until([&] { return ada.State() != "NEW_GAME"; });
    EXPECT_EQ(guest.coins, 1'000);
    bob = &Follow("bob", code);
    EXPECT_TRUE(bob->IsPlaying());
    bob->Send("room.lobby");
    Pass(milliseconds(50));
    EXPECT_FALSE(bob->Answer("room.match")) << "this link has led to the match already";
}

TEST_F(GameServerTest, RaisesTheBetOfThoseWhoAreThereAndCanPay) {
    Restart({.botDelay = std::chrono::hours(1)});
    Player &ada = SitDown("ada", "THREE"), &bob = SitDown("bob", "THREE"), &eve = SitDown("eve", "THREE");
    Until([&] { return ada.State() != "NEW_GAME"; });
    const auto coins = [this](const char* name) -> std::int64_t& { return server->People().Find(name)->coins; };
    const auto bet = [&] { return bob.Variable<GameServerObject>("r").GetLong("bel"); };
    const auto propose = [&](Player& player) { player.Ask("game.increaseBet", {{"coins", bet()}}); };
    const auto agree = [&](Player& player) {
        player.Ask("game.increaseBetResponse", {{"accept", true}});
        Pass(milliseconds(50));
    };
    /// Over, and the stake stays as it is.
    const auto hasLapsed = [&] {
        const auto proposal = bob.Variable<GameServerObject>("increaseBet");
        return !proposal.GetBool("waiting") && !proposal.GetBool("allowed") && bet() == 100;
    };
    propose(ada);
    agree(bob);
    for (int minute = 0; minute < 3; ++minute) {
        EXPECT_FALSE(hasLapsed());
        Pass(std::chrono::seconds(59));
    }
    Pass(std::chrono::seconds(5));
    EXPECT_TRUE(hasLapsed()) << "somebody hasn't answered";

    propose(ada);
    Pass(milliseconds(50));
    const std::int64_t before = std::exchange(coins("ada"), 20);
    agree(bob);
    agree(eve);
    EXPECT_TRUE(hasLapsed()) << "the money has gone elsewhere meanwhile";
    EXPECT_EQ(coins("ada"), 20);
    coins("ada") = before;

    propose(eve);
    Pass(milliseconds(50));
    eve.Send("room.lobby");
    Pass(milliseconds(50));
    EXPECT_TRUE(hasLapsed()) << "whoever wanted it has left";

    propose(ada);
    agree(bob);
    Until([&] { return bet() == 200; });
    EXPECT_EQ(coins("ada"), before - 100);
    EXPECT_EQ(coins("eve"), before) << "who has left pays nothing more";
    EXPECT_EQ(bob.Variable<GameServerObject>("r").GetLong("bal"), 500) << "and nobody wins that";

    propose(ada);
    Pass(milliseconds(50));
    MatchOf("ada").WinByDefault(ada.Own().GetInt("playerZone"));
    agree(bob);
    EXPECT_EQ(bet(), 200) << "the match is over";
}

TEST_F(GameServerTest, RaisesNoBetWithABotThatHasNearlyLost) {
    Player& ada = SitDown("ada", "TWO");
    Until([&] { return ada.IsOnTurn(); });
    rules::Match& match = MatchOf("ada");
    const rules::SquareId goal = match.Places().Rules().board.Goal(ada.Own().GetInt("playerZone"));
    for (const int pawnsInGoal : {3, 0}) {
        rules::MatchOptions options = match.Options();
        options.placed.clear();
        for (int pawn = 0; pawn < pawnsInGoal; ++pawn) options.placed.push_back({{pawn, goal.zone}, goal});
        match = rules::Match(options, rules::Dice(1));
        match.Start();
        ada.Ask("game.increaseBet", {{"coins", ada.Variable<GameServerObject>("r").GetLong("bel")}});
        Pass(std::chrono::seconds(2));
        EXPECT_EQ(ada.Variable<GameServerObject>("increaseBet").GetBool("allowed"), pawnsInGoal == 0);
    }
}

TEST_F(GameServerTest, KnowsItsAdministrators) {
    Restart({.admins = {"ada", "2"}});
    for (const auto& [name, isAdmin] : {std::pair("ada", true), std::pair("bob", true), std::pair("eve", false)})
        EXPECT_EQ(Enter(name).client->MySelf()->isAdmin, isAdmin) << name;
}

TEST_F(GameServerTest, SellsRerolls) {
    Restart({.tables = {{"REROLL", {.rerollPrices = {60, 60}}}}});
    Player& ada = SitDown("ada", "REROLL");
    const auto buy = [&] {
        Until([&] {
            if (ada.State() != "PREPARING_MOVE") ada.Act();
            return ada.IsOnTurn() && ada.State() == "PREPARING_MOVE" && ada.IsAnswered();
        });
        ada.Ask("tandrelRudivirod.rolledDice");
        Until([&] { return ada.IsAnswered(); });
        EXPECT_TRUE(ada.Variable<GameServerObject>("lastTurnTimer").GetBool("isReroll"));
        ada.Ask("tandrelRudivirod.acceptDice", {{"diceIndex", 1}});
        Until([&] { return ada.IsAnswered(); });
    };
    buy();
    EXPECT_EQ(ada.refusals, 0);
    EXPECT_EQ(server->People().Find("ada")->credits, 40);
    EXPECT_EQ(ada.Answer("lobby.userVariables").GetInt("cr"), 40);
    buy();
    EXPECT_EQ(ada.refusals, 1) << "the credits don't reach";
}

TEST_F(GameServerTest, GivesHalfTheTimeAtFastTables) {
    Restart({.tables = {{"FAST", {.isFast = true}}}, .turnTime = milliseconds(8'000)});
    Player& ada = SitDown("ada", "FAST");
    Until([&] { return ada.IsOnTurn(); });
    EXPECT_EQ(ada.Variable<GameServerObject>("lastTurnTimer").GetInt("timerDuration"), 4'000);
}

TEST_F(GameServerTest, CanMakeMistakesForClientsToLearnFrom) {
    Mishap next = Mishap::None;
    Restart({.botPace = 0, .mishap = [&](const std::string&) { return std::exchange(next, Mishap::None); }});
    Player& ada = SitDown("ada", "TWO");
    Until([&] { return ada.IsOnTurn() && ada.IsAnswered(); });
    const auto ask = [&](Mishap mishap) {
        next = mishap;
        ada.Heard();
        ada.Ask("game.manualAbsent", {{"manualAbsent", false}});
        Pass(milliseconds(20));
        return ada.Heard();
    };
    EXPECT_THAT(ask(Mishap::AnswerIsLost), ElementsAre());
    EXPECT_THAT(ask(Mishap::AnswerIsLate), ElementsAre());
    Pass(milliseconds(6'000));
    EXPECT_THAT(ada.Heard(), ElementsAre("game.manualAbsent"));
    ask(Mishap::AnswerLacksParams);
    EXPECT_FALSE(ada.Answer("game.manualAbsent"));
    ask(Mishap::RefusedWithoutReason);
    EXPECT_TRUE(ada.Answer("game.manualAbsent").GetObject("error").IsEmpty());
    ask(Mishap::Refused);
    EXPECT_FALSE(ada.Answer("game.manualAbsent").GetObject("error").IsEmpty());
    next = Mishap::StepIsOld;
    ada.Ask("tandrelRudivirod.acceptDice", {{"diceIndex", 0}});
    Pass(milliseconds(20));
    EXPECT_FALSE(ada.Answer("tandrelRudivirod.acceptDice").GetObject("error").IsEmpty());
    ada.Heard();
    EXPECT_THAT(ask(Mishap::SpectatorLeaves), ElementsAre("game.manualAbsent", "userEnterRoom", "userExitRoom"));
    EXPECT_THAT(ask(Mishap::OpponentLeaves), ElementsAre("game.manualAbsent", "userExitRoom", "playerStatus"));
    EXPECT_THAT(ask(Mishap::ConnectionBreaks), ElementsAre("connectionLost"));
}

TEST_F(GameServerTest, BringsAMatchToItsEndWhateverHappens) {
    for (std::uint32_t seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE(seed);
        Restart({.seed = seed, .turnTime = milliseconds(8'000), .botPace = 0});
        Player* ada = &SitDown("ada", "TWO", seed % 2 ? "tandrelRudivirod" : "tandrelLudo");
        server->Options().mishap = RandomMishaps(0.2, seed);
        bool hasEnded = false;
        Until(
            [&] {
                if (!ada->client->IsConnected()) ada = &Enter("ada");
                hasEnded = ada->IsPlaying() && ada->State() == "FINISH";
                if (ada->IsPlaying() && ada->Variable<bool>("autoMove") && ada->IsAnswered()) {
                    ada->Ask("game.manualAbsent", {{"manualAbsent", false}});
                }
                ada->Act();
                return hasEnded || !server->Matches();
            },
            milliseconds(3'600'000));
        EXPECT_TRUE(hasEnded);
    }
}

}  // namespace
}  // namespace sandbox
