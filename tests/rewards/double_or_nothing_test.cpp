#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/rewards/double_or_nothing/popup_double_or_nothing.h"
#include "client/servers/net/requests/requests.h"
#include "engine/audio/audio_source.h"
#include "engine/input/input.h"
#include "tests/rewards/rewards_game.h"
#include "tests/support/read_toasts.h"

namespace {

using namespace KestrowLib;

class StakesGame : public RewardsGame {
public:
    /// The player reads the results.
    bool WinsMatch() {
        Start();
        if (!ComesToLobby()) return false;
        SitDown();
        if (!Until([this] { return IsIn("GameScene") && server.FindMatch(Account()); }, 20)) return false;
        Wait(5);
        server.FindMatch(Account())->LetBotLeave();
        const bool isOver = Until([this] { return app->Scenes().FindObject("Double") != nullptr; }, 40);
        Wait(4);
        return isOver;
    }
    /// Opened with what the server offers.
    bool Offer(std::int64_t stake) {
        IPopups::Current().Open({.popup = "PopupDoubleOrNothing", .data = {{"winl", stake}, {"nextWinl", stake}}});
        Wait(1);
        return IsOpen();
    }
    bool IsOpen() { return IPopups::Current().IsOpen("PopupDoubleOrNothing"); }
    static std::string Music() {
        const auto* const music = IShouter::Current().GetCurrentMusic();
        return music && music->IsPlaying() ? music->Clip()->Name() : "";
    }
    static void Answer(bool hasWon, std::int64_t stake) {
        IPopups::Current().ShowData("PopupDoubleOrNothing", {{"result", hasWon}, {"winl", stake}, {"nextWinl", stake}});
    }
};

TEST(DoubleOrNothingTest, TurnsToWhatTheServerDecided) {
    StakesGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([&] { return game.Music() == "background"; }));
    ASSERT_TRUE(game.Offer(500));
    EXPECT_EQ(game.TextOf("LabelDouble"), "+500");
    EXPECT_EQ(game.Music(), "musicWheel");
    ASSERT_TRUE(game.Tap("ButtonPlay"));
    const auto pointer = [&] {
        return std::remainder(game.app->Scenes().FindObject("Flipper")->Transform().LocalRotation().Euler().z, 360.f);
    };
    EXPECT_TRUE(game.Until([&] { return pointer() < -5; }, 1)) << "the fields knock it aside";
    game.Answer(true, 1000);
    EXPECT_EQ(game.TextOf("LabelDouble"), "+500") << "the wheel still turns";
    ASSERT_TRUE(game.Until([&] { return game.TextOf("LabelDouble") == "+1,000"; }, 20));
    EXPECT_TRUE(game.Until([&] { return std::abs(pointer()) < 1; }, 1)) << "it has swung back";
    ASSERT_TRUE(game.Tap("ButtonPlay"));
    game.Answer(false, 0);
    ASSERT_TRUE(game.Until([&] { return game.Tap("ButtonExit"); }, 20));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_TRUE(game.Until([&] { return game.Music() == "background"; })) << game.Music();
}

/// From the results of a match that was won.
TEST(DoubleOrNothingTest, StakesWhatTheMatchHasBrought) {
    StakesGame game;
    ASSERT_TRUE(game.WinsMatch());
    ASSERT_TRUE(game.Tap("Double"));
    game.Wait(2);
    const std::int64_t coins = game.Account().coins;
    ASSERT_TRUE(game.Tap("ButtonPlay"));
    ASSERT_TRUE(game.Until([&] { return game.Account().coins != coins; }, 5));
    const std::int64_t change = game.Account().coins - coins;
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    game.Wait(2);
    EXPECT_TRUE(game.IsOpen()) << "the wheel still turns, and the results behind it don't hear the key";
    GameRequests::RequestDoubleOrNothingExecute(true, 1);
    game.Wait(1);
    EXPECT_EQ(game.Account().coins, coins + change) << "each turn counts once";
}

/// The server keeps the room of a match for a minute. Whoever had their phone in the pocket still sees the results.
TEST(DoubleOrNothingTest, SaysThatNothingIsLeftAfterALongPause) {
    StakesGame game;
    ASSERT_TRUE(game.WinsMatch());
    game.app->Pause(true);
    game.PassTime(120);
    game.app->Pause(false);
    ASSERT_TRUE(game.ComesBack());
    game.Wait(3);
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.Tap("Double"));
    EXPECT_TRUE(game.Until([&] { return !toasts.said.empty(); }, 2));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, 2));
}

TEST(DoubleOrNothingTest, KeepsNobodyWhenNobodyAnswers) {
    StakesGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Offer(500));
    ASSERT_TRUE(game.Tap("ButtonPlay"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, PopupDoubleOrNothing::SECONDS_TO_ANSWER + 2));
    ASSERT_TRUE(game.Offer(500));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }, PopupDoubleOrNothing::SECONDS_TO_DECIDE + 2));
}

}  // namespace
