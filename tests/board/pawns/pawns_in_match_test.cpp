#include <gmock/gmock.h>

#include "tests/support/match_on_screen.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;
using testing::IsEmpty;

// Somebody taps whatever the screen offers, also pawns that are on their way.
TEST(PawnsInMatch, StandWhereTheServerHasThemAtEveryEndOfTurn) {
    test_support::MatchOnScreen match;
    for (const GameMode mode : {GameMode::Rudivirod, GameMode::Ludo}) {
        match.SitDown("FOUR", mode);
        const auto playOn = [&] {
            match.TapEvery(20);
            return match.player.isFinished;
        };
        ASSERT_TRUE(match.client.Until(playOn, 7200));
        EXPECT_THAT(match.player.misplaced, IsEmpty());
        EXPECT_GT(match.player.movements, 100);
        EXPECT_GT(match.player.kills, 0);
        ASSERT_TRUE(match.Leave());
    }
    EXPECT_THAT(match.client.app.errors, IsEmpty());
}

}  // namespace
}  // namespace TandrelRudivirod::Domain
