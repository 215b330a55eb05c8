#include "sandbox/rewards/chests.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/chests/chests_manager.h"
#include "client/features/rewards/chests/popup_promo.h"
#include "engine/input/input.h"
#include "engine/ports/video_ads.h"
#include "sandbox/goods/goods.h"
#include "tests/rewards/rewards_game.h"
#include "tests/support/read_toasts.h"
#include "tests/support/sounds.h"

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
            lastTitle = TextOf("View/Title");
            taken += Tap("Collect");
            Until([this] { return !Get<IShowGiftService>().IsPopUpOpen(); }, 3);
        }
        return taken;
    }

    std::string lastTitle;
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
    EXPECT_TRUE(test_support::IsHeard("coins_loop"));
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    game.Tap("Closed");
    EXPECT_TRUE(game.Until([] { return !test_support::IsHeard("coins_loop"); }, 3));
    EXPECT_EQ(game.TakeAll(), 6);
    EXPECT_EQ(game.Account().coins, coins + 300);
    EXPECT_EQ(Doors::Current().Badge("chests"), 0);
    ASSERT_TRUE(game.Tap("ButtonClose"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_TRUE(game.Until([] { return IGameClient::Current().NotifyVariablesUpdated(); })) << "the counters go on";
}

TEST(ChestsTest, HoldPartsOfWhatThePlayerHasNotYet) {
    constexpr int Wizard = 3, PartOfWizard = 1'003, PartOfSpring = 1'004;
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    sandbox::Goods& goods = game.backend.Goods();
    goods.Grant(game.Record(), {Wizard});
    const int partsOfWizard = goods.Count(game.Record(), PartOfWizard);
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    EXPECT_EQ(game.TakeAll(), 3);
    EXPECT_EQ(game.lastTitle, ILocales::Current().Get("CollectGiftPopup.Fragment")) << "no new pawn";
    EXPECT_EQ(goods.Count(game.Record(), PartOfWizard), partsOfWizard);
    EXPECT_EQ(goods.Count(game.Record(), PartOfSpring), 1);
}

TEST(ChestsTest, ComeNoMoreWhenTheyWereOpenedWithOthers) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return Doors::Current().Badge("chests") == 2; }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    EXPECT_EQ(game.TakeAll(), 6);
    ASSERT_TRUE(game.Tap("ButtonClose"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_FALSE(game.Until([&] { return game.IsOpen(); }, 5)) << "there is none";
}

TEST(ChestsTest, OpenOneByOneOrUntilNoneIsLeft) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    ChestsManager& chests = ChestsManager::Current();
    using Kind = ChestsManager::EquipmentType;
    EXPECT_EQ(ChestsManager::GetEquipmentType(Kind::PackPowerUp), "rudivirod.packpowerup");
    game.Bring(3);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    IPopups::Current().Close("PopupPromo");
    ASSERT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    const std::int64_t coins = game.Account().coins;
    const auto opened = chests.OpenChests(Kind::Chest, false);
    game.Wait(1);
    EXPECT_EQ(opened.Result().size(), 3u);
    EXPECT_EQ(game.Account().coins, coins + 150);
    EXPECT_EQ(chests.GetChestsQueue(Kind::Chest).size(), 2u);
    EXPECT_TRUE(chests.GetChestsQueue(Kind::Level).empty());

    const engine::Task<bool> first = chests.CheckForAllChests(), second = chests.CheckForAllChests();
    EXPECT_TRUE(second.IsDone() && second.Result()) << "that is going on already";
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    EXPECT_EQ(game.TakeAll(), 6);
    EXPECT_FALSE(first.IsDone());
    ASSERT_TRUE(game.Tap("ButtonClose"));
    EXPECT_TRUE(game.Until([&] { return first.IsDone(); }));
    EXPECT_EQ(chests.Count(), 0);
}

TEST(ChestsTest, AreOpenWhenOnlyTheAnswerGotLost) {
    ChestsGame game;
    const test_support::ReadToasts toasts;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const std::int64_t coins = game.Account().coins;
    const auto open = [&](sandbox::CallMishap::Kind kind) {
        game.Bring(1);
        if (!game.Until([&] { return game.IsOpen(); })) return false;
        game.Wait(1);
        game.backend.Faults().Set("*/open", {.kind = kind, .status = 500}, 1);
        return game.Tap("ButtonOpen") && game.Until([&] { return !game.IsOpen(); });
    };
    ASSERT_TRUE(open(sandbox::CallMishap::Kind::Dropped));
    EXPECT_EQ(toasts.said, ILocales::Current().Get("LostAnswer.Done"));
    EXPECT_EQ(game.Account().coins, coins + 150);
    ASSERT_TRUE(open(sandbox::CallMishap::Kind::Refused));
    EXPECT_EQ(toasts.said, ILocales::Current().Get("PopupPromo.Failed"));
    EXPECT_EQ(Doors::Current().Badge("chests"), 1);
}

TEST(ChestsTest, BelongToWhoGotThem) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    game.backend.Faults().Set("*/equipmentType", {.delay = std::chrono::seconds(15)}, 1);
    game.Bring(1);
    game.Wait(0.5);
    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    game.Wait(0.5);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_FALSE(game.Until([] { return Doors::Current().Badge("chests") > 0; }, 15));
}

/// Ends its videos as the test says.
struct Videos : engine::VideoAds {
    void Start(const std::string&, bool) override {}
    State StateOf(const std::string&) const override { return state; }
    void Show(const std::string&, engine::Delegate<void()>, engine::Delegate<void(Result)> onEnded) override {
        onEnded(results.front());
        results.erase(results.begin());
    }
    std::string Version() const override { return "test"; }

    State state = State::Ready;
    std::vector<Result> results;
};

TEST(ChestsTest, GiveAllOfItOnceMoreForAVideo) {
    using Result = engine::VideoAds::Result;
    const auto videos = std::make_shared<Videos>();
    engine::VideoAds::SetCurrent(videos);
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    const auto open = [&] {
        game.Bring(1);
        game.Until([&] { return game.IsOpen(); });
        game.Wait(1);
        return game.Tap("ButtonOpen") && game.TakeAll() == 3;
    };
    std::int64_t coins = game.Account().coins;
    videos->results = {Result::Skipped, Result::Finished};
    ASSERT_TRUE(open());
    EXPECT_TRUE(game.Tap("ButtonDouble"));
    game.Wait(1);
    EXPECT_EQ(game.Account().coins, coins + 150) << "whoever skips it gets nothing, and may try again";
    EXPECT_TRUE(game.Tap("ButtonDouble"));
    EXPECT_EQ(game.TakeAll(), 4) << "and the pawn that their parts make";
    EXPECT_EQ(game.Account().coins, coins + 300);
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));

    coins = game.Account().coins;
    videos->results = {Result::Failed};
    ASSERT_TRUE(open());
    EXPECT_TRUE(game.Tap("ButtonDouble"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_EQ(game.Account().coins, coins + 150);

    videos->state = engine::VideoAds::State::NoFill;
    ASSERT_TRUE(open());
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); })) << "there is nothing to offer";
    engine::VideoAds::SetCurrent(nullptr);
}

/// The call after the video fails, and another chest is opened before it is made again.
TEST(ChestsTest, GiveWhatAVideoHasEarnedHoweverLateItIs) {
    using Kind = sandbox::CallMishap::Kind;
    const auto videos = std::make_shared<Videos>();
    engine::VideoAds::SetCurrent(videos);
    const test_support::ReadToasts toasts;
    for (const Kind kind : {Kind::Refused, Kind::Cut}) {
        SCOPED_TRACE(int(kind));
        ChestsGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.Wait(2);
        const std::int64_t coins = game.Account().coins;
        const auto open = [&] {
            game.Bring(1);
            game.Until([&] { return game.IsOpen(); });
            game.Wait(1);
            return game.Tap("ButtonOpen") && game.TakeAll() == 3;
        };
        videos->results = {engine::VideoAds::Result::Finished};
        game.backend.Faults().Set("*/video/double", {.kind = kind}, 1);
        ASSERT_TRUE(open());
        EXPECT_TRUE(game.Tap("ButtonDouble"));
        EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
        EXPECT_EQ(toasts.said, ILocales::Current().Get("LostAnswer.Later"));
        ASSERT_TRUE(open());
        EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 450; }, 60));
        game.Wait(60);
        EXPECT_EQ(game.Account().coins, coins + 450);
    }
    engine::VideoAds::SetCurrent(nullptr);
}

TEST(ChestsTest, KeepNobodyWhoWaitsForASilentServer) {
    ChestsGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(2);
    auto& input = game.app->Get<engine::Input>();
    bool isHeardBehind = false;
    input.OnBack({game, [&] { return isHeardBehind = true; }});
    game.backend.Faults().Set("/web/game/chest/*", {.kind = sandbox::CallMishap::Kind::Stalled}, 1);
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    const auto* const close = game.app->Scenes().FindFirst<PopupPromo>()->GetChildSceneObject("ButtonClose");
    EXPECT_FALSE(close->IsActive());
    input.PressKey(engine::Key::Escape);
    game.Wait(1);
    EXPECT_TRUE(game.IsOpen());
    EXPECT_FALSE(isHeardBehind);
    ASSERT_TRUE(game.Until([&] { return close->IsActive(); }, 12));
    ASSERT_TRUE(game.Tap("ButtonClose"));
    EXPECT_TRUE(game.Until([&] { return !game.IsOpen(); }));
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
    ASSERT_TRUE(game.Tap("ButtonClose"));
    ASSERT_TRUE(game.Until([&] { return !game.IsOpen(); }));

    game.backend.Faults().Set("/web/game/chest/*", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    game.Bring(1);
    ASSERT_TRUE(game.Until([&] { return game.IsOpen(); }));
    game.Wait(1);
    ASSERT_TRUE(game.Tap("ButtonOpen"));
    ASSERT_TRUE(game.Until([&] { return !game.IsOpen(); }));
    EXPECT_TRUE(game.Until([] { return Doors::Current().Badge("chests") == 0; })) << "it is open, only nobody heard it";
}

}  // namespace
