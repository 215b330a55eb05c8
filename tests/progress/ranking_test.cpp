#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/progress/ranking/friends_ranking.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/render/text_renderer.h"
#include "sandbox/community/friends.h"
#include "sandbox/game_server/match_room.h"
#include "tests/progress/progress_game.h"

namespace KestrowLib {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

class RankingGame : public test_support::ProgressGame {
protected:
    /// As a player would; then it is closed again.
    bool Opens() {
        const auto isOpen = [] { return IPopups::Current().IsOpen("PopupRankingCrowns"); };
        if (!Doors::Current().Open("ranking") || !game.Until(isOpen, 5)) return false;
        Wait(1);
        IPopups::Current().Close("PopupRankingCrowns");
        return game.Until([&] { return !isOpen(); }, 5);
    }
    auto CallsOf(const std::string& end) {
        return std::ranges::count_if(game.backend.Calls(), [&](const auto& call) { return call.path.ends_with(end); });
    }
    void LogInAsSomebodyElse() {
        IConnectionStateService::Current().FullDisconnect(false);
        ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene"); }));
        Wait(1);
        ASSERT_TRUE(game.Tap("Guest"));
        ASSERT_TRUE(game.ComesToLobby());
    }
    bool SaysThatNobodyIsThere() {
        const auto* const notice = game.app->Scenes().FindObject("View/List/Empty");
        return notice && notice->IsActiveInHierarchy();
    }
    void PassTime(std::int64_t milliseconds) {
        game.app.wallClock->now += milliseconds;
        game.server.Options().clockStart += milliseconds;
    }
};

TEST_F(RankingGame, IsAskedForAgainWhenItIsOldAndWhollyWhenTheWeekIsOver) {
    Enter();
    Own().trophies = 1'000;
    ASSERT_TRUE(Opens());
    const RankingManager& ranking = RankingManager::Current();
    ASSERT_THAT(ranking.Data().Ranking, SizeIs(RankingManager::RANKING_ELEMENTS));
    EXPECT_EQ(ranking.Data().Ranking.front().IdUser, Own().id);
    ASSERT_TRUE(Opens());
    EXPECT_EQ(CallsOf("/ranking"), 2);
    PassTime(120'000);
    ASSERT_TRUE(Opens());
    EXPECT_EQ(CallsOf("/ranking"), 3);
    EXPECT_EQ(CallsOf("/leagues"), 1);

    PassTime((ranking.SecondsLeft() + 60) * 1000);
    ASSERT_TRUE(Opens());
    EXPECT_EQ(CallsOf("/leagues"), 2);
    EXPECT_EQ(ranking.Data().RankingLastWeek.front().IdUser, Own().id);
    EXPECT_EQ(ranking.Data().RankingLastWeek.front().WeekTrophies, 1'000);
    EXPECT_GT(ranking.SecondsLeft(), 0);
    EXPECT_EQ(game.server.Options().waitingGifts(Own()), 1);

    Own().trophies += 1'000;
    PassTime(120'000);
    ASSERT_TRUE(Opens());
    constexpr std::int64_t Week = 7 * 24 * 3600;
    PassTime((ranking.SecondsLeft() + Week + 60) * 1000);
    ASSERT_TRUE(Opens());
    EXPECT_EQ(game.server.Options().waitingGifts(Own()), 2) << "also for whoever was away for the whole week after";
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// Two defeats and a victory of ten trophies are ten, not four.
TEST_F(RankingGame, CountsOnFromWhatItShowsAfterDefeats) {
    Enter();
    constexpr std::int64_t Week = 7 * 86'400'000;
    const auto change = [this](std::int32_t trophies) {
        Own().trophies += trophies;
        for (const auto& hear : game.server.Options().matchEnded) hear(Own(), trophies > 0);
    };
    const auto trophiesIn = [&](const std::vector<UserRank>& ranking) {
        const auto own = std::ranges::find(ranking, Own().id, &UserRank::IdUser);
        return own == ranking.end() ? -1 : own->WeekTrophies;
    };
    change(50);
    PassTime(Week);
    for (const std::int32_t trophies : {-3, -3, 10}) change(trophies);
    ASSERT_TRUE(Opens());
    const PopupRankingCrownsData& data = RankingManager::Current().Data();
    EXPECT_EQ(trophiesIn(data.Ranking), 10);
    EXPECT_EQ(trophiesIn(data.RankingLastWeek), 50);
    PassTime(Week);
    ASSERT_TRUE(Opens());
    EXPECT_EQ(trophiesIn(data.Ranking), 0);
    EXPECT_EQ(trophiesIn(data.RankingLastWeek), 10);
}

/// A tap on a face in the list opens its card. What was won in earlier weeks counts for neither.
TEST_F(RankingGame, AgreesWithTheCardsOfThoseInIt) {
    Enter();
    Own().trophies = 1'000;
    for (const auto& hear : game.server.Options().matchEnded) hear(Own(), true);
    PassTime(7 * 86'400'000);
    ASSERT_TRUE(Opens());
    Own().trophies += 10;
    Own().gamesWon += 1;
    PassTime(120'000);
    ASSERT_TRUE(Opens());
    const std::vector<UserRank>& ranking = RankingManager::Current().Data().Ranking;
    const auto own = std::ranges::find(ranking, Own().id, &UserRank::IdUser);
    for (const UserRank& each : {ranking.front(), *own}) {
        IGameClient::Current().RequestUserProfile(each.IdUser);
        ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupUserProfile"); }, 5));
        Wait(1);
        const auto textOf = [this](const char* label) {
            return game.app->Scenes().FindObject(label)->Get<engine::TextRenderer>()->Text();
        };
        EXPECT_EQ(textOf("Stats/Trophies/Number"), std::to_string(each.WeekTrophies)) << each.Nickname;
        EXPECT_NE(textOf("Stats/Week/Won"), "Won: 0") << each.Nickname;
        IPopups::Current().Close("PopupUserProfile");
        ASSERT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupUserProfile"); }, 5));
    }
    EXPECT_EQ(own->WeekTrophies, 10);
    PassTime((RankingManager::Current().SecondsLeft() - 60) * 1000);
    std::vector<sandbox::Account> people{*sandbox::MatchRoom::FindStranger(1'000'000'022)};
    for (const UserRank& each : ranking) people.push_back(*game.server.People().Find(each.IdUser));
    for (const sandbox::Account& each : people)
        EXPECT_LE(game.server.Options().thisWeek(each).experience, each.experience)
            << each.nickname << ", whose card tells the level";
}

TEST_F(RankingGame, CanBeLookedAtWithoutResults) {
    Enter();
    RankingManager& ranking = RankingManager::Current();
    ranking.OpenMockedRank();
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    ASSERT_THAT(ranking.Data().Ranking, SizeIs(51));
    EXPECT_EQ(ranking.Data().Ranking.back().Nickname, "User51");
    EXPECT_EQ(ranking.Data().Ranking.back().WeekTrophies, 449);
    EXPECT_GT(ranking.SecondsLeft(), 0);
    IPopups::Current().Close("PopupRankingCrowns");
    ASSERT_TRUE(Opens());
    EXPECT_THAT(ranking.Data().Ranking, SizeIs(RankingManager::RANKING_ELEMENTS)) << "the real ones";
}

TEST_F(RankingGame, CanBeAskedForAgainAfterAFailure) {
    Enter();
    game.backend.Faults().Set("*/ranking", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    EXPECT_FALSE(Opens());
    game.backend.Faults().Clear();
    EXPECT_TRUE(Opens());
}

TEST_F(RankingGame, OpensForNobodyButWhoHasAskedForIt) {
    Enter();
    game.backend.Faults().Set("*/ranking", {.delay = std::chrono::seconds(15)});
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    Wait(1);
    LogInAsSomebodyElse();
    Wait(15);
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupRankingCrowns"));
}

TEST_F(RankingGame, DoesntLetTheNextPlayerWaitForTheFormerOnesAnswer) {
    Enter();
    game.backend.Faults().Set("*/ranking", {.delay = std::chrono::seconds(50)});
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    Wait(1);
    game.backend.Faults().Clear();
    LogInAsSomebodyElse();
    EXPECT_TRUE(Opens());
}

/// Three answers of four seconds: the cover is gone before they have come.
TEST_F(RankingGame, DoesntOpenOverAMatchThatHasBegunMeanwhile) {
    Enter();
    for (const char* const call : {"*/leagues", "*/ranking"})
        game.backend.Faults().Set(call, {.delay = std::chrono::seconds(4)});
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    Wait(10.5);
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }, 20));
    Wait(5);
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupRankingCrowns"));
}

/// In whichever tab, week after week, and also when the backend is overrun at that moment.
TEST_F(RankingGame, BringsTheNewListToWhoeverWaitsForIt) {
    Enter();
    Own().trophies = 1'000;
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    const RankingManager& ranking = RankingManager::Current();
    for (const char* const tab : {"ThisWeekTab", "FriendsTab"}) {
        SCOPED_TRACE(tab);
        ASSERT_TRUE(game.Press(tab));
        Wait(1);
        Own().trophies += 1'000;
        game.backend.Faults().Set("*/leagues", {.kind = sandbox::CallMishap::Kind::Refused});
        PassTime((ranking.SecondsLeft() - 2) * 1000);
        Wait(15);
        game.backend.Faults().Clear();
        EXPECT_TRUE(game.Until([&] { return ranking.SecondsLeft() > 60; }, 25));
        EXPECT_EQ(ranking.Data().RankingLastWeek.front().IdUser, Own().id);
        EXPECT_FALSE(IPopups::Current().IsOpen("PopupError")) << "nobody has asked";
    }
}

/// The backend tells of the new week while the game server's line stands still.
TEST_F(RankingGame, HasTheFriendsNewWeekOnceTheLineIsThereAgain) {
    Enter();
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 2; }));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    ASSERT_TRUE(game.Press("FriendsTab"));
    const std::vector<UserRank>& friends = FriendsRanking::Current().Ranking();
    ASSERT_TRUE(game.Until([&] { return friends.size() == 3; }));
    const std::int64_t best = friends[0].IdUser == Own().id ? friends[1].IdUser : friends[0].IdUser;
    const auto pointsOfBest = [&] { return std::ranges::find(friends, best, &UserRank::IdUser)->WeekTrophies; };
    const std::int32_t before = pointsOfBest();
    game.server.People().Find(best)->experience += 1'000;
    const RankingManager& ranking = RankingManager::Current();
    PassTime((ranking.SecondsLeft() - 1) * 1000);
    Wait(8);
    game.server.Network().faults.isStalled = true;
    EXPECT_TRUE(game.Until([&] { return ranking.SecondsLeft() > 60; }, 25));
    Wait(6);
    game.server.Network().faults.isStalled = false;
    EXPECT_TRUE(game.IsConnected());
    EXPECT_TRUE(game.Until([&] { return pointsOfBest() != before; }, 70));
}

TEST_F(RankingGame, StaysClosedWhenTheNewListComesLate) {
    Enter();
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    game.backend.Faults().Set("*/leagues", {.delay = std::chrono::seconds(4)});
    const RankingManager& ranking = RankingManager::Current();
    PassTime((ranking.SecondsLeft() - 1) * 1000);
    ASSERT_TRUE(game.Until([this] { return CallsOf("/leagues") == 2; }, 15));
    IPopups::Current().Close("PopupRankingCrowns");
    EXPECT_TRUE(game.Until([&] { return ranking.SecondsLeft() > 60; }));
    Wait(1);
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupRankingCrowns"));
}

TEST_F(RankingGame, ComesFromTheGameServerWhereTheSettingsSaySo) {
    game.ChangeServerProperties(R"("new_ranking_active": )", "false", 4);
    Enter();
    ASSERT_TRUE(Opens());
    const PopupRankingCrownsData& data = RankingManager::Current().Data();
    EXPECT_THAT(data.Ranking, SizeIs(11));
    EXPECT_THAT(data.RankingLastWeek, SizeIs(11));
    EXPECT_EQ(data.Ranking[10].Position, 11);
    EXPECT_GT(data.Ranking[10].Level, 0);
    EXPECT_EQ(CallsOf("/ranking"), 0);

    ASSERT_THAT(data.Ranking, testing::Each(testing::Field(&UserRank::IdUser, testing::Ne(Own().id))));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    const auto isOwnLineSeen = [this] {
        const auto* const own = game.app->Scenes().FindObject("Own");
        return own && own->IsActiveInHierarchy();
    };
    EXPECT_TRUE(game.Until(isOwnLineSeen, 5)) << "also of who isn't among the best";
}

TEST_F(RankingGame, HasAScreenOfItsOwnInTheOlderLobby) {
    game.ChooseOlderLobby();
    game.ChangeServerProperties(R"("new_ranking_active": )", "false", 4);
    game.Start();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && game.IsConnected(); }, 30));
    Wait(1);
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    const auto first = [this](const std::string& label) {
        const auto* const found = game.app->Scenes().FindObject("Players/1/" + label);
        return found ? found->Get<engine::TextRenderer>()->Text() : "";
    };
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRanking"); }, 5));
    const RankingManager& ranking = RankingManager::Current();
    const PopupRankingCrownsData& data = ranking.Data();
    ASSERT_THAT(data.Ranking, testing::Not(IsEmpty())) << "else it would say that nobody is there";
    EXPECT_TRUE(game.Until([&] { return first("LabelName") == data.Ranking[0].Nickname; }, 5));
    const std::string points = first("LabelWeekExp");
    game.server.Tell(Own(), "friend.offline", {{"idUser", data.Ranking[0].IdUser}});
    Wait(1);
    EXPECT_EQ(first("LabelWeekExp"), points) << "the list of friends has no points";
    const auto* const prize = game.app->Scenes().FindObject("Prize/LabelPrize");
    ASSERT_TRUE(prize);
    EXPECT_EQ(prize->Get<engine::TextRenderer>()->Text(), "5,000");

    PassTime((ranking.SecondsLeft() - 2) * 1000);
    EXPECT_TRUE(game.Until([&] { return ranking.SecondsLeft() > 60; }, 20)) << "it counts down to the next one, too";
    IPopups::Current().Close("PopupRanking");
    EXPECT_TRUE(game.Until([] { return !IPopups::Current().IsOpen("PopupRanking"); }, 5));
}

TEST_F(RankingGame, HasFriendsInTheOrderOfTheirWeek) {
    Enter();
    game.server.Options().levelReached = {};  // ten thousand of them
    Own().experience = 1'000'000;
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 2; }));
    ASSERT_TRUE(game.Until([] { return IGameClient::Current().PlayerVariables()->WeekPoints == 1'000'000; }));
    FriendsRanking::Current().Request();
    ASSERT_TRUE(game.Until([] { return !FriendsRanking::Current().Ranking().empty(); }));
    const std::vector<UserRank>& ranking = FriendsRanking::Current().Ranking();
    ASSERT_THAT(ranking, SizeIs(3));
    EXPECT_EQ(ranking[0].IdUser, Own().id);
    EXPECT_GT(ranking[1].WeekTrophies, ranking[2].WeekTrophies);
    EXPECT_EQ(ranking[2].Position, 3);
}

/// Nobody leads for having played longest, and whoever stays away has won nothing.
TEST_F(RankingGame, BeginsAnewAmongFriendsEachWeek) {
    Enter();
    sandbox::Account& other = game.backend.Players().AccountOf(game.backend.Players().Find("a friend"));
    game.backend.Friends().Ties().Befriend(Own().id, other.id);
    FriendListManager::Get().RequestFriendList();
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 3; }));
    const auto win = [this](sandbox::Account& winner) {
        winner.experience += 30;
        for (const auto& hear : game.server.Options().matchEnded) hear(winner, true);
    };
    const auto points = [&](std::int64_t account) {
        PassTime(120'000);  // it keeps its answers for so long
        FriendsRanking::Current().Request();
        Wait(1);
        const auto rank = std::ranges::find(FriendsRanking::Current().Ranking(), account, &UserRank::IdUser);
        return rank == FriendsRanking::Current().Ranking().end() ? -1 : rank->WeekTrophies;
    };
    for (const auto& hear : game.server.Options().hasCome) hear(other);
    for (sandbox::Account* const each : {&Own(), &other, &other}) win(*each);
    Wait(1);
    EXPECT_EQ(points(Own().id), 30);
    EXPECT_EQ(points(other.id), 60);
    Own().experience += 100;  // by a minigame
    Wait(1);
    PassTime(7 * 86'400'000);
    Wait(1);
    EXPECT_EQ(points(Own().id), 0) << "though the game stayed open over midnight";
    win(Own());
    Wait(1);
    EXPECT_EQ(points(Own().id), 30);
    EXPECT_EQ(points(other.id), 0);
}

TEST_F(RankingGame, HasAllFriendsOnceTheLineIsThereAgain) {
    Enter();
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 2; }));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    game.server.Network().faults.isStalled = true;
    ASSERT_TRUE(game.Press("FriendsTab"));
    Wait(12);
    game.server.Network().faults.isStalled = false;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([] { return FriendsRanking::Current().Ranking().size() == 3; }));

    LogInAsSomebodyElse();
    EXPECT_THAT(FriendsRanking::Current().Ranking(), IsEmpty()) << "those were somebody else's";
}

TEST_F(RankingGame, SaysThatNobodyIsThereOnlyOnceItKnows) {
    Enter();
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 2; }));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    game.server.Network().faults.delay = [](const auto&, const std::string&) {
        return std::optional(std::chrono::milliseconds(2'000));
    };
    ASSERT_TRUE(game.Press("FriendsTab"));
    Wait(1);
    EXPECT_FALSE(SaysThatNobodyIsThere());
    Wait(4);
    EXPECT_TRUE(SaysThatNobodyIsThere()) << "three stand on the podium, and nobody else";
}

TEST_F(RankingGame, HasAllFriendsOnceTheirListHasCome) {
    game.backend.Faults().Set("*/user/friend", {.delay = std::chrono::seconds(9)});
    Enter();
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Press("FriendsTab"));
    Wait(1);
    ASSERT_TRUE(FriendListManager::Get().FriendList().empty());
    EXPECT_FALSE(SaysThatNobodyIsThere());
    EXPECT_TRUE(game.Until([] { return FriendsRanking::Current().Ranking().size() == 3; }, 12));
    EXPECT_TRUE(SaysThatNobodyIsThere());
}

/// The first question is given up shortly before its answer comes, which the second one hears.
TEST_F(RankingGame, HasAllFriendsThoughAnAnswerComesLate) {
    Enter();
    ASSERT_TRUE(game.Until([] { return FriendListManager::Get().FriendList().size() == 2; }));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Until([] { return IPopups::Current().IsOpen("PopupRankingCrowns"); }, 5));
    game.server.Network().faults.delay = [delay = 6'000](const auto&, const std::string& command) mutable {
        const bool isOfFriend = command == "lobby.basicVariables";
        return std::optional(std::chrono::milliseconds(isOfFriend ? std::exchange(delay, 500) : 0));
    };
    ASSERT_TRUE(game.Press("FriendsTab"));
    Wait(5.7);
    ASSERT_TRUE(game.Press("FriendsTab"));
    EXPECT_TRUE(game.Until([] { return FriendsRanking::Current().Ranking().size() == 3; }, 3));
}

TEST_F(RankingGame, FollowsTheListOfFriends) {
    Enter();
    FriendListManager& friends = FriendListManager::Get();
    ASSERT_TRUE(game.Until([&] { return friends.FriendList().size() == 2; }));
    ASSERT_TRUE(Doors::Current().Open("ranking"));
    ASSERT_TRUE(game.Press("FriendsTab"));
    ASSERT_TRUE(game.Until([] { return FriendsRanking::Current().Ranking().size() == 3; }));
    friends.DeleteFriend(friends.FriendList().front().Id);
    EXPECT_TRUE(game.Until([] { return FriendsRanking::Current().Ranking().size() == 2; }, 5));
}

/// Whoever leads is asked for, also when others could be played with now.
TEST_F(RankingGame, HasTheBestOfManyFriends) {
    game.server.Options().friendsOfAll = 60;
    Enter();
    FriendListManager& friends = FriendListManager::Get();
    ASSERT_TRUE(game.Until([&] { return friends.FriendList().size() == 60; }));
    const auto away = std::ranges::find(friends.FriendList(), false, &FriendExtract::IsOnline);
    ASSERT_GE(away - friends.FriendList().begin(), std::ptrdiff_t(FriendsRanking::MostFriends));
    const FriendExtract best = *away;
    game.server.People().Find(best.Id)->experience = 900'000;
    friends.RequestFriendList();
    ASSERT_TRUE(game.Until([&] { return friends.FindFriend(best.Id)->Level > best.Level; }));
    FriendsRanking::Current().Request();
    ASSERT_TRUE(game.Until([] { return !FriendsRanking::Current().Ranking().empty(); }, 30));
    EXPECT_THAT(FriendsRanking::Current().Ranking(), SizeIs(FriendsRanking::MostFriends + 1));
    EXPECT_EQ(FriendsRanking::Current().Ranking()[0].IdUser, best.Id);
}

TEST(TrophiesLeague, HasThePrizesInTheOrderOfThePlaces) {
    const auto league = TrophiesLeague::CreateOrEmpty(ServerObject::FromJson(
        R"({"league": 3, "benefitsByPos": {"10": {"value": 10}, "2": {"value": 2}, "1": {"value": 1}}})"));
    std::vector<std::int64_t> values;
    for (const BenefitWrapper& benefit : league.BenefitsByPos) values.push_back(benefit.Value());
    EXPECT_THAT(values, testing::ElementsAre(1, 2, 10));
}

/// The backend and the game server tell of it in forms of their own.
TEST(RankingPrize, HasThePictureOfAThingWhoeverTellsOfIt) {
    const auto fromBackend = BenefitWrapper::CreateOrEmpty(ServerObject::FromJson(
        R"({"description": "lobby.item", "type": "ITEM", "item": {"storeGraphic": {"path": "dice/gold"}}})"));
    const auto fromGameServer = Core::Benefit::CreateOrEmpty(
        ServerObject::FromJson(R"({"de": "lobby.item", "t": 4, "item": {"storeGraphic": "dice/gold"}})"));
    for (const Core::IGive* const prize :
         {static_cast<const Core::IGive*>(&fromBackend), static_cast<const Core::IGive*>(&fromGameServer)})
        EXPECT_EQ(RankingPrize(prize).Picture, "dice/gold");
}

}  // namespace
}  // namespace KestrowLib
