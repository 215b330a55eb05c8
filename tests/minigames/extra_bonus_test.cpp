#include "client/features/rewards/wheel/extra_bonus.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/game_client/game_client.h"
#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "client/servers/connection/connection_helpers.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/gifts.h"
#include "tests/minigames/minigame_run.h"
#include "tests/support/read_toasts.h"

namespace KestrowLib {
namespace {

class ExtraBonusRun : public test_support::MinigameRun {
protected:
    DailyBonusRoulette* Wheel() {
        const auto wheels = app->Scenes().FindAll<DailyBonusRoulette>();
        return wheels.empty() ? nullptr : wheels.front();
    }
    bool IsMode(ExtraBonus::Mode mode) {
        return Until([mode] { return ExtraBonus::Current().CurrentMode() == mode; });
    }
    bool Spin() {
        return Doors::Current().Open("wheel") && Touch("SpinButton") && Touch("ButtonCollect", 40) &&
               Until([this] { return !Wheel(); });
    }
    /// As a present, once the free spin is used up.
    bool GetsTicket() {
        if (!IsMode(ExtraBonus::Mode::Free) || !Spin() || !IsMode(ExtraBonus::Mode::Payment)) return false;
        constexpr int FreeSpin = 62;
        backend.Gifts().Give(*backend.Players().FindByAccount(Account().id),
                             {{"description", "lobby.item"}, {"type", "ITEM"}, {"value", FreeSpin}});
        return Until([this] { return Tap("Collect"); }, 40) && IsMode(ExtraBonus::Mode::Reward);
    }
};

TEST_F(ExtraBonusRun, TheFreeWheelStopsOnWhatTheServerHasDrawn) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    EXPECT_EQ(Doors::Current().Badge("wheel"), 1);
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {4};  // 500 coins
    ASSERT_TRUE(Doors::Current().Open("wheel"));
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([&] { return Account().coins == before + 500; }));
    EXPECT_FALSE(Touch("SpinButton", 0.5)) << "one play at a time";
    EXPECT_TRUE(app->Scenes().FindObject("SpinParticles")) << "sparks fly while it turns";
    ASSERT_TRUE(Until([this] { return Find("ButtonCollect"); }, 40));
    EXPECT_FALSE(app->Scenes().FindObject("SpinParticles"));
    EXPECT_EQ(Wheel()->CurrentSlice()->SliceId(), 4);
    EXPECT_TRUE(AreCountersHeld()) << "the coins come with the prize";
    ASSERT_TRUE(Touch("ButtonCollect"));
    EXPECT_TRUE(Until([this] { return !AreCountersHeld() && !Wheel(); }));
    EXPECT_TRUE(Agree());
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Payment));
    EXPECT_EQ(Doors::Current().Badge("wheel"), 0);

    ServeAll();
    app.wallClock->now += 79'200'000;
    server.Options().clockStart += 79'200'000;
    EXPECT_TRUE(IsMode(ExtraBonus::Mode::Free)) << "the next day, though they come two hours earlier";
}

TEST_F(ExtraBonusRun, ItsTileWearsACrownWhileAGoldenSpinCanBeHad) {
    const auto hasCrown = [this] {
        const auto* const crown = app->Scenes().FindObject("Wheel/Premium");
        return crown && std::ranges::any_of(crown->GetAllInTree<engine::SpriteRenderer>(),
                                            [](const auto* shown) { return shown->IsEnabled() && shown->Alpha() > 0; });
    };
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free) && Spin() && IsMode(ExtraBonus::Mode::Payment));
    ASSERT_TRUE(Doors::Current().Open("rewards"));
    ASSERT_TRUE(Until(hasCrown));
    backend.Goods().Grant(*backend.Players().FindByAccount(Account().id), {62});
    ExtraBonus::Current().Refresh();
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Reward));
    EXPECT_TRUE(Until([&] { return !hasCrown(); }));
}

TEST_F(ExtraBonusRun, StarsCountInTheHeaderOnceTheWheelHasShownThem) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    const auto stars = [this] {
        const auto* const bar = app->Scenes().FindObject("Level/Now");
        return bar ? bar->Get<engine::TextRenderer>()->Text() : "nothing";
    };
    ASSERT_TRUE(Until([&] { return stars() == "0"; }));
    backend.Minigames().nextResults = {3};  // 20 stars
    ASSERT_TRUE(Doors::Current().Open("wheel"));
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return Find("ButtonCollect"); }, 40));
    EXPECT_EQ(stars(), "0");
    ASSERT_TRUE(Touch("ButtonCollect"));
    EXPECT_TRUE(Until([&] { return stars() == "20"; }, 3));
}

TEST_F(ExtraBonusRun, BringsCoinsInPlaceOfPartsToWhoeverHasAllThings) {
    auto& player = *backend.Players().FindByAccount(Account().id);
    while (const std::int32_t part = backend.Goods().NextPart(player))
        backend.Goods().Grant(player, {part % sandbox::GoodsCatalogue::PartOffset});
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {10};  // two parts
    ASSERT_TRUE(Doors::Current().Open("wheel"));
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return Find("ButtonCollect"); }, 40));
    EXPECT_EQ(Account().coins, before + 200);
}

TEST_F(ExtraBonusRun, ATicketFromAPresentTurnsItOnce) {
    ASSERT_TRUE(GetsTicket());
    EXPECT_EQ(Doors::Current().Badge("wheel"), 1);
    ASSERT_TRUE(Spin());
    EXPECT_TRUE(IsMode(ExtraBonus::Mode::Payment));
    EXPECT_EQ(Doors::Current().Badge("wheel"), 0);
}

TEST_F(ExtraBonusRun, SaysOnceThatTheTicketCantBeUsed) {
    ASSERT_TRUE(GetsTicket());
    backend.Faults().Set("*", {.kind = sandbox::CallMishap::Kind::Refused, .delay = std::chrono::seconds(2)});
    ASSERT_TRUE(Doors::Current().Open("wheel"));
    const auto isTold = [] { return IPopups::Current().IsOpen("PopupSystem"); };
    ASSERT_TRUE(Until(isTold));
    IPopups::Current().Close("PopupSystem");
    ASSERT_TRUE(Until([&] { return !isTold(); }, 1));
    EXPECT_FALSE(Until(isTold));
}

TEST_F(ExtraBonusRun, IsAskedForAgainWhereItIsOffered) {
    backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    ExtraBonus::Current().Refresh();
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Disabled));
    backend.Faults().Clear();
    ASSERT_TRUE(Doors::Current().Open("rewards"));
    EXPECT_TRUE(IsMode(ExtraBonus::Mode::Free));
}

/// By itself, while the answer that the player waits for is on its way over a slow line.
TEST_F(ExtraBonusRun, OpensThoughItIsAskedForAgainMeanwhile) {
    backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused}, 1);
    ExtraBonus::Current().Refresh();
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Disabled));
    StartedGame::Run(8);
    backend.Faults().Set("*/extrabonus", {.delay = std::chrono::seconds(4)});
    ASSERT_TRUE(Doors::Current().Open("wheel"));
    EXPECT_TRUE(Until([this] { return Find("SpinButton"); }, 20));
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupSystem"));
}

/// Whether it is there or not: the cover has long gone, and the player has gone on.
TEST_F(ExtraBonusRun, DoesntOpenOverAMatchThatHasBegunMeanwhile) {
    using Mishap = sandbox::CallMishap;
    for (const auto kind : {Mishap::Kind::Refused, Mishap::Kind::None}) {
        backend.Faults().Set("*/extrabonus", {.kind = Mishap::Kind::Refused});
        ExtraBonus::Current().Refresh();
        ASSERT_TRUE(IsMode(ExtraBonus::Mode::Disabled));
        backend.Faults().Set("*/extrabonus", {.kind = kind, .delay = std::chrono::seconds(14)});
        ASSERT_TRUE(Doors::Current().Open("wheel"));
        StartedGame::Run(10.5);
        SitDown();
        ASSERT_TRUE(Until([this] { return IsIn("GameScene"); }));
        StartedGame::Run(6);
        EXPECT_FALSE(IPopups::Current().IsOpen("PopupDailyBonusRoulette"));
        EXPECT_FALSE(IPopups::Current().IsOpen("PopupSystem"));
        GameClient::Get()->RequestExitRoom(true);
        ASSERT_TRUE(ComesToLobby());
    }
}

/// Whoever logs in next may be somebody else.
TEST_F(ExtraBonusRun, EndsWithTheLoginAndBeginsWithTheNext) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    ConnectionHelpers::ForceDisconnect(false);
    ASSERT_TRUE(Until([this] { return IsIn("LoginScene"); }));
    EXPECT_EQ(ExtraBonus::Current().CurrentMode(), ExtraBonus::Mode::Disabled);
    const auto isFree = [this] {
        Tap("Guest");
        return ExtraBonus::Current().CurrentMode() == ExtraBonus::Mode::Free;
    };
    EXPECT_TRUE(Until(isFree));
}

TEST_F(ExtraBonusRun, AFailedPlayLosesNeitherTheSpinNorTheWayOut) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    FailPlays(true);
    Doors::Current().Open("wheel");
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return Wheel()->IsPlaying(); }));
    EXPECT_FALSE(Find("ButtonClose"));
    ASSERT_TRUE(Until([this] { return !Wheel()->IsPlaying() && Find("ButtonClose"); }, 40));
    EXPECT_FALSE(Find("ButtonCollect"));
    EXPECT_FALSE(AreCountersHeld());
    const auto isBright = [](const engine::SceneObject& part) {
        return part.Get<engine::SpriteRenderer>()->Color() == engine::Color::White();
    };
    EXPECT_TRUE(isBright(Find("SpinButton")->Object())) << "it invites to another try";
    FailPlays(false);
    ASSERT_TRUE(Touch("SpinButton"));
    EXPECT_TRUE(Until([this] { return Find("ButtonCollect"); }, 40));
}

TEST_F(ExtraBonusRun, ASpinWhoseAnswerGotLostIsPlayedOnceAndIsOver) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    const test_support::ReadToasts toasts;
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {4};  // 500 coins
    backend.Faults().Set("*/play", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    Doors::Current().Open("wheel");
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return !Wheel(); }, 40));
    EXPECT_EQ(toasts.said, ILocales::Current().Get("LostAnswer.Done"));
    EXPECT_EQ(Account().coins, before + 500);
    EXPECT_TRUE(Agree());
    EXPECT_TRUE(IsMode(ExtraBonus::Mode::Payment));
}

TEST_F(ExtraBonusRun, ATicketWhoseAnswerGotLostIsUsedUpAlsoWhenThereAreOthers) {
    for (int i = 0; i < 2; ++i) backend.Goods().Grant(*backend.Players().FindByAccount(Account().id), {62});
    const test_support::ReadToasts toasts;
    ExtraBonus::TryOpenNoCurrencyRoulette(ExtraBonus::RewardTicket);
    ASSERT_TRUE(Until([this] { return Find("SpinButton"); }));
    backend.Faults().Set("*/ticket/*", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(Touch("SpinButton"));
    EXPECT_TRUE(Until([&] { return !toasts.said.empty(); }, 20));
    EXPECT_EQ(toasts.said, ILocales::Current().Get("LostAnswer.Done"));
}

TEST_F(ExtraBonusRun, KeepsNobodyWhoWaitsForASilentServer) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {4};  // 500 coins
    Doors::Current().Open("wheel");
    ASSERT_TRUE(Until([this] { return Find("SpinButton"); }));
    backend.Faults().Set("*/play", {.kind = sandbox::CallMishap::Kind::Stalled});
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return Wheel()->IsPlaying(); }));
    ASSERT_TRUE(Touch("ButtonClose", 12));
    EXPECT_TRUE(Until([this] { return !Wheel() && !AreCountersHeld(); }));
    EXPECT_EQ(Account().coins, before + 500);
    EXPECT_TRUE(Agree());
}

TEST_F(ExtraBonusRun, WhoLeavesWhileItTurnsStillHasThePrize) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    backend.Minigames().nextResults = {6};  // 2,000 coins
    Doors::Current().Open("wheel");
    ASSERT_TRUE(Touch("SpinButton"));
    StartedGame::Run(1);
    SitDown();
    ASSERT_TRUE(Until([this] { return !Wheel(); }));
    EXPECT_FALSE(AreCountersHeld());
    EXPECT_TRUE(Agree());
}

TEST_F(ExtraBonusRun, ABoughtSpinIsPlayedWithTheTicketThatWasBought) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    ExtraBonus::TryOpenVipRoulette(true);
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    EXPECT_FALSE(Wheel()->IsPlaying());
    backend.Minigames().nextResults = {2};  // 2,500 coins
    const std::int64_t before = Account().coins;
    player->Answer(0);
    ASSERT_TRUE(Until([this] { return Tap("Confirm"); }, 30));
    ASSERT_TRUE(Until([this] { return Find("ButtonCollect"); }, 40));
    EXPECT_EQ(Account().coins, before + 2'500);
    ASSERT_TRUE(Touch("ButtonCollect"));
    EXPECT_TRUE(Touch("SpinButton")) << "two more spins were in the pack";
    EXPECT_TRUE(Until([this] { return Wheel()->IsPlaying(); }));
    EXPECT_TRUE(player->question.empty());
}

/// As after the results of a match.
TEST_F(ExtraBonusRun, TheWheelThatIsPaidForHasItsMusicAlsoWhereItIsSilent) {
    const auto plays = [](const char* name) {
        const auto* const music = IShouter::Current().GetCurrentMusic();
        return music && music->IsPlaying() && music->Clip()->Name() == name;
    };
    ASSERT_TRUE(Until([&] { return plays("background"); }));
    IShouter::Current().EnableMusic(false);
    ExtraBonus::TryOpenVipRoulette(true);
    EXPECT_TRUE(Until([&] { return plays("musicWheel"); }));
    IPopups::Current().Close("PopupDailyBonusRoulette");
    EXPECT_TRUE(Until([&] { return plays("background"); }));
}

TEST_F(ExtraBonusRun, NobodyPaysTwiceForTheSameSpin) {
    ASSERT_TRUE(IsMode(ExtraBonus::Mode::Free));
    ExtraBonus::TryOpenVipRoulette(true);
    ASSERT_TRUE(Touch("SpinButton"));
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    backend.Faults().Set("*/equipmentTypeSummary", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    player->Answer(0);
    ASSERT_TRUE(Until([this] { return Tap("Confirm"); }, 30));
    EXPECT_FALSE(Until([this] { return Wheel()->IsPlaying(); }, 5)) << "the ticket isn't known";
    backend.Faults().Clear();
    ASSERT_TRUE(Touch("SpinButton"));
    EXPECT_TRUE(Until([this] { return Wheel()->IsPlaying(); }));
    EXPECT_TRUE(player->question.empty());
}

}  // namespace
}  // namespace KestrowLib
