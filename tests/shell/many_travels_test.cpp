#include <gmock/gmock.h>

#include "tests/support/allocations.h"
#include "tests/support/match_on_screen.h"

namespace {

/// What a scene leaves behind would add up from match to match, until the phone ends the game.
TEST(ManyTravels, NeedNoMoreMemoryThanTheFirstThree) {
    using TandrelRudivirod::Domain::GameFramework::GameMode;
    test_support::MatchOnScreen match;
    const auto arrive = [&](const std::string& scene) {
        return match.client.Until([&] {
            return match.client.app->Scenes().Active().Name() == scene && !KestrowLib::Traveler::IsTraveling();
        });
    };
    std::uint64_t early = 0;
    for (int travel = 1; travel <= 50; ++travel) {
        if (travel % 2) {
            match.SitDown("TWO", travel % 4 == 1 ? GameMode::Rudivirod : GameMode::Ludo);
            ASSERT_TRUE(arrive("GameScene"));
        } else {
            match.Leave();
            ASSERT_TRUE(arrive("LobbyScene"));
        }
        match.client.Run(1);
        if (travel == 4) early = test_support::BytesInUse();
    }
    EXPECT_LT(test_support::BytesInUse(), early + 100'000);
    EXPECT_THAT(match.client.app.errors, testing::IsEmpty());
}

}  // namespace
