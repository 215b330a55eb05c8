#include "sandbox/rewards/chests.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/chests/chests_manager.h"
#include "sandbox/goods/goods.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;

class ChestsGame : public RewardsGame {
public:
    void Bring(int chests) {
        backend.Goods().Grant(Record(), std::vector<std::int32_t>(std::size_t(chests), sandbox::ChestItem));
    }
    bool IsOpen() { return IPopups::Current().IsOpen("PopupPromo"); }
    /// How many things came out.
    int TakeAll() {
        int taken = 0;
        while (Until([this] { return Get<IShowGiftService>().IsPopUpOpen(); }, 3)) {
            Wait(0.5);
            taken += Tap("Collect");
            Until([this] { return !Get<IShowGiftService>().IsPopUpOpen(); }, 3);
        }
        return taken;
    }
};

TEST(ChestsTest, ComeToThePlayerAndOpenOnce) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const std::int64_t coins = game.Account().coins;
    game.Bring(2);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    EXPECT_EQ(Doors::Current().Badge("chests"), 2);
    EXPECT_EQ(game.Account().coins, coins);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    game.Tap("Closed");
    EXPECT_EQ(game.TakeAll(), 6);
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_TRUE(game.Until([] { return IGameClient::Current().NotifyVariablesUpdated(); })) << "the counters go on";
    EXPECT_EQ(game.Account().coins, coins + 300);
    EXPECT_EQ(Doors::Current().Badge("chests"), 0);
}

TEST(ChestsTest, StayWhereTheyAreWhenTheyDontOpen) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.backend.Faults().Set("/web/game/chest/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 1);
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    ASSERT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(Doors::Current().Open("chests"));
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    EXPECT_EQ(game.TakeAll(), 3);
}

}  // namespace
