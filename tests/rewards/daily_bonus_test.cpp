#include "client/features/rewards/daily/daily_bonus.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/daily/popup_daily_bonus.h"
#include "client/servers/net/requests/requests.h"
#include "tests/rewards/rewards_game.h"
#include "tests/support/read_toasts.h"

namespace {

using namespace KestrowLib;

class DailyBonusGame : public RewardsGame {
public:
    bool ComesToPresents() {
        return ComesToLobby() && Until([] { return !DailyBonusService::Current().State().DayInfo.empty(); });
    }
    bool IsOpen() { return IPopups::Current().IsOpen("PopupDailyBonus"); }
    void Open() {
        ASSERT_TRUE(Doors::Current().Open("dailyBonus"));
        Wait(1);
        ASSERT_TRUE(IsOpen());
    }
    std::string Days() {
        std::string days;
        for (const char* const day : {"Day1", "Day2", "Day3"})
            days += TextOf(std::string(day) + "/Title") + " " + TextOf(std::string(day) + "/Amount") + "; ";
        return days;
    }
};

TEST(DailyBonusTest, IsPaidOnceADay) {
    DailyBonusGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    const std::int64_t coins = game.Account().coins;
    EXPECT_EQ(Doors::Current().Badge("dailyBonus"), 1);
    game.Open();
    EXPECT_EQ(game.Days(), "Today 100; Tomorrow 150; Day 3 3; ");
    IPopups::Current().Open({.popup = "PopupDailyBonus"});
    EXPECT_TRUE(game.Until([&] { return game.app->Scenes().FindAll<PopupDailyBonus>().size() == 2; }, 2));
    EXPECT_TRUE(game.Until([&] { return game.app->Scenes().FindAll<PopupDailyBonus>().size() == 1; }, 2));
    ASSERT_TRUE(game.Tap("ButtonAccept"));
    DailyBonusService::Current().Collect();  // the second request of an impatient player
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    const auto& today = DailyBonusService::Current().State().DayInfo.front();
    EXPECT_EQ(game.Account().coins, coins + 100 + today.Friends * today.CoinsPerFriend);
    EXPECT_EQ(Doors::Current().Badge("dailyBonus"), 0);
    game.Open();
    EXPECT_EQ(game.Days(), "Day 1 ; Tomorrow 150; Day 3 3; ");
    EXPECT_FALSE(game.Tap("ButtonAccept"));
    ASSERT_TRUE(game.Tap("ButtonClose"));

    game.Wait(1);
    ASSERT_TRUE(Doors::Current().Open("rewards"));
    const auto countsDown = [&] {
        const auto* const timer = game.app->Scenes().FindObject("DailyBonus/Timer");
        return timer && timer->IsActive();
    };
    game.Wait(1);
    EXPECT_TRUE(countsDown());
    game.Sleep(1);
    EXPECT_TRUE(game.Until([&] { return !countsDown(); }));
    IPopups::Current().Close("PopupRewards");
    EXPECT_TRUE(game.Until([] { return Doors::Current().Badge("dailyBonus") == 1; })) << "nobody had to ask";
    game.Open();
    EXPECT_EQ(game.Days(), "Day 1 ; Today 150; Tomorrow 3; ");
    ASSERT_TRUE(game.Tap("ButtonClose"));
    game.Wait(1);
    game.Sleep(2);
    game.app->Pause(true);
    game.app->Pause(false);
    game.Wait(1);
    game.Open();
    EXPECT_EQ(game.Days(), "Today 100; Tomorrow 150; Day 3 3; ") << "a day was missed";
}

TEST(DailyBonusTest, SaysNothingOfAFailureWhenOnlyTheAnswerGetsLost) {
    DailyBonusGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    game.Open();
    const test_support::ReadToasts toasts;
    bool isLost = false;
    game.server.Network().faults.delay = [&](const auto&, const std::string& answer) {
        const bool isMeant = answer == "lobby.dailybonus" && !std::exchange(isLost, true);
        return isMeant ? std::nullopt : std::optional(std::chrono::milliseconds(0));
    };
    ASSERT_TRUE(game.Tap("ButtonAccept"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, 15));
    EXPECT_EQ(toasts.said, "");
}

/// The seventh present is the largest one. Whoever looks at it over midnight has an hour more.
TEST(DailyBonusTest, PaysWhatIsShownAlsoOnTheNextDay) {
    constexpr std::int64_t Day = 86'400'000, Minute = 60'000;
    for (const std::int64_t minutes : {5, 55, 65}) {
        SCOPED_TRACE(minutes);
        DailyBonusGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToPresents());
        const auto pass = [&game](std::int64_t time) {
            game.server.Options().clockStart += time;
            game.app.wallClock->now += time;
        };
        const std::int64_t now = game.server.Options().UnixTime();
        game.Record().more.Set("dailyBonus", engine::Table{{"day", 5}, {"taken", now / Day - 1}});
        pass(Day - now % Day - 10'000);
        game.Open();
        EXPECT_EQ(game.TextOf("Day7/Amount"), "800");
        pass(minutes * Minute);
        game.Wait(2);
        const bool isInTime = minutes < 60;
        EXPECT_EQ(game.TextOf("Day1/Amount"), isInTime ? "" : "100");
        EXPECT_EQ(game.TextOf("Day7/Amount"), "800");
        const std::int64_t coins = game.Account().coins;
        ASSERT_TRUE(game.Tap("ButtonAccept"));
        EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, 5));
        const std::int64_t paid = game.Account().coins - coins;
        EXPECT_EQ(paid / 100, isInTime ? 8 : 1) << paid;
        EXPECT_EQ(Doors::Current().Badge("dailyBonus"), isInTime ? 1 : 0) << "today's is there as well";
    }
}

/// On this computer the servers have the same clock.
TEST(DailyBonusTest, ComesAgainSoonAfterAnEveningWithAClockThatWasAMonthAhead) {
    DailyBonusGame game;
    game.Sleep(30);
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    game.Open();
    ASSERT_TRUE(game.Tap("ButtonAccept"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    for (const char* const wheel : {"wheel", "hourly_coins", "hourly_credits"})
        sandbox::Kept(game.Record().more, "minigames").Set(wheel, game.server.Options().UnixTime());
    game.Kill();
    game.Sleep(-29);
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    game.Wait(3);
    EXPECT_EQ(Doors::Current().Badge("dailyBonus"), 1);
    EXPECT_EQ(Doors::Current().Badge("wheel"), 1);
    EXPECT_EQ(Doors::Current().Badge("shop"), 2);
}

TEST(DailyBonusTest, AnUnansweredWishLosesNothing) {
    DailyBonusGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    const std::int64_t coins = game.Account().coins;
    game.Open();
    game.server.Add("lobby.collectbonus", [](auto&, auto&) { return std::nullopt; });
    ASSERT_TRUE(game.Tap("ButtonAccept"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, 12)) << "nobody is locked in";
    EXPECT_EQ(game.Account().coins, coins);
    EXPECT_TRUE(DailyBonusService::Current().IsReady());
}

/// As other servers have it: five days, of which the last one stays.
TEST(DailyBonusTest, ReadsWhatServersSend) {
    const auto bonus = DailyBonus::CreateOrEmpty(ServerObject::FromJson(R"({"ncc": 5, "5DayRepeated": true, "db": [
        {"b": [{"t": 2, "de": "lobby.coins", "int": 100}, {"t": 2, "de": "lobby.credits", "int": 2}]},
        {"f": 4, "cf": 250}]})"));
    ASSERT_EQ(bonus.DayInfo.size(), 2u);
    EXPECT_EQ(bonus.DayInfo[0].ExtraCredits, 2);
    EXPECT_FALSE(bonus.DayInfo[0].IsToday);
    EXPECT_TRUE(bonus.DayInfo[1].IsToday);
    EXPECT_EQ(bonus.DayInfo[1].Friends * bonus.DayInfo[1].CoinsPerFriend, 1000);
    EXPECT_TRUE(bonus.IsLastRepeated);
    EXPECT_TRUE(DailyBonus::CreateOrEmpty({}).DayInfo.empty());
}

TEST(DailyBonusTest, ShowsThatWhatComesBesidesTheCoinsAreCredits) {
    DailyBonusGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    const engine::GameServerObject coins{{"de", "lobby.coins"}, {"int", 100}},
        credits{{"de", "lobby.credits"}, {"int", 2}};
    const engine::GameServerObject day{{"b", engine::GameServerArray::Of(coins, credits)}, {"f", 0}};
    const engine::GameServerObject bonus{{"ncc", std::int64_t(1)}, {"db", engine::GameServerArray::Of(day)}};
    game.server.Add("lobby.dailybonus", [bonus](auto&, auto&) { return std::optional(bonus); });
    game.Open();
    EXPECT_EQ(game.TextOf("Day1/Extra/Credits"), "+2");
    const auto* const picture = game.app->Scenes().FindObject("Day1/Extra/Icon");
    EXPECT_TRUE(picture && picture->IsActiveInHierarchy());
}

TEST(DailyBonusTest, CanBeTakenFromServersThatDoNotSayWhatItIs) {
    DailyBonusGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToPresents());
    game.server.Add("lobby.dailybonus", [](auto&, auto&) { return std::nullopt; });
    const engine::GameServerObject coins{{"de", "lobby.coins"}, {"int", 70}}, none{{"de", "lobby.coins"}, {"int", 0}};
    engine::GameServerArray extras;
    extras.Add(coins).Add(none);
    game.server.Tell(game.Account(), "lobby.dailybonus",
                     {{"ncc", game.server.Options().UnixTime() - 1000}, {"extraBenefits", extras}});
    ASSERT_TRUE(game.Until([] { return DailyBonusService::Current().State().DayInfo.empty(); }));
    game.Open();
    EXPECT_EQ(game.TextOf("PopupDailyBonus/Extra"), "More today: 70 coins");
    const std::int64_t before = game.Account().coins;
    ASSERT_TRUE(game.Tap("ButtonAccept"));
    EXPECT_TRUE(game.Until([&] { return game.Account().coins > before; }));
}

}  // namespace
