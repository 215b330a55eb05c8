#include "client/features/lobby/doors.h"
#include "client/features/rewards/collections/collections_manager.h"
#include "client/features/rewards/collections/popup_collections.h"
#include "client/features/rewards/collections/user_collections.h"
#include "sandbox/goods/goods.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;
using TandrelRudivirod::Presentation::Ui::Popups::CollectionRow;

TEST(CollectionsTest, PayOnceForWhatIsComplete) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const std::int64_t coins = game.Account().coins;
    ASSERT_TRUE(game.Until([] { return Doors::Current().Badge("collections") == 3; })) << "the ordinary things of each";
    auto& collections = CollectionsManager::Current();
    UserCollectionsSettings::UpdateUserCollection("zuruvev.dicetype", false);
    const auto dice = collections.RequestCollection("zuruvev.dicetype");
    ASSERT_TRUE(game.Until([&] { return dice.IsDone(); }));
    EXPECT_EQ(dice.Result().CountCollected(), 2);
    EXPECT_EQ(dice.Result().Collectibles.size(), 5u);
    EXPECT_EQ(dice.Result().Collectibles.back().Type.Category, CollectibleType::CollectibleCategory::Rare);
    const auto isPrizeKnown = [] {
        return UserCollectionsSettings::GetUserCollection("zuruvev.dicetype")->HasRewardPending;
    };
    EXPECT_TRUE(isPrizeKnown());
    struct Listener : engine::Tracked {
        void OnPaid(const Collection& collection) { paid.push_back(collection.Uid); }
        std::vector<std::string> paid;
    } listener;
    collections.OnCollectionRewardUpdated.AddListener<&Listener::OnPaid>(&listener);
    const auto paid = collections.CollectRewards(dice.Result());
    ASSERT_TRUE(game.Until([&] { return paid.IsDone(); }));
    EXPECT_FALSE(paid.Result().HasPrizeAvailable() || isPrizeKnown());
    const auto again = collections.CollectRewards(dice.Result());
    ASSERT_TRUE(game.Until([&] { return again.IsDone(); }));
    EXPECT_EQ(again.Status(), engine::TaskStatus::Failed);
    EXPECT_EQ(listener.paid, std::vector<std::string>{"zuruvev.dicetype"});
    EXPECT_EQ(game.Account().coins, coins + 100);
    const auto elsewhere = collections.RequestCollection("../../user/friend");
    ASSERT_TRUE(game.Until([&] { return elsewhere.IsDone(); }));
    EXPECT_EQ(elsewhere.Status(), engine::TaskStatus::Failed);
    EXPECT_EQ(game.backend.Calls().back().path.find("/web/user/friend"), std::string::npos);
}

TEST(CollectionsTest, TakeThePrizeAwayAlsoWhenNobodyHearsThatItWasPaid) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return Doors::Current().Badge("collections") == 3; }));
    const std::int64_t coins = game.Account().coins;
    ASSERT_TRUE(Doors::Current().Open("collections"));
    const auto countPrizes = [&] {
        int count = 0;
        for (const auto* const row : game.app->Scenes().FindAll<CollectionRow>())
            count += row->Object().FindChild("Collect")->IsActive();
        return count;
    };
    ASSERT_TRUE(game.Until([&] { return countPrizes() == 3; }));
    game.backend.Faults().Set("/web/collections/*collect*", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(game.Tap("Collect"));
    EXPECT_TRUE(game.Until([&] { return countPrizes() == 2; }));
    EXPECT_GT(game.Account().coins, coins);
}

TEST(CollectionsTest, LetThePlayerGoBeforeAllHaveCome) {
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return Doors::Current().Badge("collections") == 3; }));
    game.Wait(1);  // the game looks for news itself at first
    const std::string each = "/web/collections/*/status/?*";
    game.backend.Faults().ForgetRequests();
    game.backend.Faults().Set(each, {.kind = sandbox::CallMishap::Kind::Refused});
    game.backend.Faults().Set(each + "*", {.kind = sandbox::CallMishap::Kind::Stalled}, 1);
    ASSERT_TRUE(Doors::Current().Open("collections"));
    ASSERT_TRUE(game.Until([&] { return game.backend.Faults().Requests(each) == 3; }));
    game.Wait(1);
    game.app.errors.clear();
    ASSERT_TRUE(game.Tap("Close"));
    game.Wait(1);
    EXPECT_FALSE(game.app->Scenes().FindFirst<TandrelRudivirod::Presentation::Ui::Popups::PopupCollections>(true));
    EXPECT_EQ(game.app.errors, std::vector<std::string>());
}

/// The titles of the notices that come, and what their bars say in the end.
std::string NextNotice(RewardsGame& game) {
    const auto find = [&](const char* name) { return game.app->Scenes().FindObject(name); };
    if (!game.Until([&] { return find("CollectionNotice"); }, 5)) return {};
    game.Wait(3);
    const std::string said =
        game.TextOf("CollectionNotice/LabelTitle") + " " + game.TextOf("CollectionNotice/ProgressBar/LabelBarProgress");
    game.Until([&] { return !find("CollectionNotice"); }, 10);
    return said;
}

TEST(CollectionsTest, TellWhatHasBecomeMoreSinceThePlayerLooked) {
    constexpr int NewDie = 43, OwnDie = 42, Ticket = 63;
    RewardsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_EQ(NextNotice(game), "") << "what players have from the start is no news";
    game.backend.Goods().Grant(game.Record(), {Ticket, OwnDie});
    EXPECT_EQ(NextNotice(game), "");
    game.backend.Goods().Grant(game.Record(), {NewDie});
    EXPECT_EQ(NextNotice(game), "Dice 3/5");
    game.backend.Goods().Grant(game.Record(), {Ticket});
    EXPECT_EQ(NextNotice(game), "") << "once";
}

}  // namespace
