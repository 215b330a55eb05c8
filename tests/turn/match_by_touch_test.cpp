#include <gmock/gmock.h>

#include "client/match/providers/players_provider.h"
#include "tests/support/match_on_screen.h"

namespace TandrelRudivirod::Presentation {
namespace {

using testing::IsEmpty;

struct Purse {
    int credits;
    int reRolls;  ///< that they pay for
};

class ReRoll : public testing::TestWithParam<Purse> {};

// The offer comes and goes with the rolls of a match. Whoever taps it pays and goes on with other dice.
TEST_P(ReRoll, IsBoughtByTouch) {
    sandbox::GameServerOptions options{.botDelay = {}, .botPace = 0};
    options.tables["TWO"].rerollPrices = {10, 20};
    test_support::MatchOnScreen match(std::move(options));
    match.client.server.People().Find("ada")->credits = GetParam().credits;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Rudivirod);

    int offers = 0, most = 0, atTheEnd = 0;
    bool wasOffered = false;
    const auto playOn = [&] {
        if (match.player.isPlaying) {
            const auto* seat = match.client.Get<Domain::Providers::IPlayersProvider>().GetReRollInfo(
                match.client.Get<Domain::Providers::IPlayerStatusProvider>().GetLocalPlayerZone());
            if (seat) most = std::max(most, seat->CurrentReroll);
            if (most < 2) atTheEnd = offers;
        }
        const auto* panel = match.Find("Front/Players/ReRoll/Panel");
        const bool isOffered = panel && panel->IsActiveInHierarchy();
        if (isOffered && !std::exchange(wasOffered, isOffered) && ++offers % 2 == 0) {
            panel->GetAllInTree<engine::TapButton>().front()->Tap();
        }
        wasOffered = isOffered;
        match.TapEvery(20);
        return match.player.isFinished;
    };
    ASSERT_TRUE(match.client.Until(playOn, 7200));
    EXPECT_EQ(most, GetParam().reRolls);
    EXPECT_EQ(offers, atTheEnd) << "none when both have been bought";
    EXPECT_EQ(match.player.absences, 0) << "no turn waits for an offer that isn't there";
    EXPECT_THAT(match.player.misplaced, IsEmpty());
    EXPECT_THAT(match.client.app.errors, IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Purses, ReRoll, testing::Values(Purse{100, 2}, Purse{25, 1}),
                         [](const auto& purse) { return std::to_string(purse.param.credits) + "Credits"; });

// The plate below the board is what most players tap first.
TEST(MatchHint, RollsTheDice) {
    test_support::MatchOnScreen match;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Rudivirod);
    const auto find = [&](const char* path) { return match.Find(path); };
    ASSERT_TRUE(match.client.Until([&] {
        const auto* plate = find("Front/Safe/Hint/Plate");
        return plate && plate->Get<engine::TapButton>()->IsInteractable();
    }));
    const auto* dice = find("Front/Players/Place0")->GetAllInTree<Dices::DiceRollManager>().front();
    ASSERT_TRUE(dice->CanRollDices());
    engine::TapButton& roll = *find("Front/Safe/Hint/Plate")->Get<engine::TapButton>();
    roll.Tap();
    EXPECT_FALSE(dice->CanRollDices());
    EXPECT_FALSE(roll.IsInteractable()) << "once for each roll";
}

TEST(ExitQuestion, KeepsAPlayerWhoMeantToStay) {
    test_support::MatchOnScreen match;
    match.SitDown("TWO", Domain::GameFramework::GameMode::Ludo);
    const auto tap = [&](const char* path) { match.Find(path)->Get<engine::TapButton>()->Tap(); };
    ASSERT_TRUE(match.client.Until([&] { return match.player.isPlaying; }));
    tap("Front/Safe/Exit");
    match.client.Run(1);
    EXPECT_FALSE(match.IsInFront());
    tap("Front/ExitQuestion/Panel/Card/Stay");
    match.client.Run(1);
    EXPECT_FALSE(match.IsInFront());
    tap("Front/Safe/Exit");
    tap("Front/ExitQuestion/Panel/Card/Leave");
    EXPECT_TRUE(match.client.Until([&] { return match.IsInFront(); }));
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
