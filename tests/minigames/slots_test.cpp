#include <gmock/gmock.h>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/minigames/slots/minigame_slots.h"
#include "client/features/minigames/slots/minigame_slots_ui.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/input/button.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/minigames/minigame_run.h"
#include "tests/support/read_toasts.h"

namespace KestrowLib::Minigames {
namespace {

using testing::ElementsAre, testing::IsEmpty;

TEST(SlotsBets, ArePartsOfTheBalanceWithinTheirBounds) {
    struct Case {
        double percentage;
        std::int64_t coins;
        std::optional<std::int64_t> minBet, maxBet;
        std::int64_t bet;
    };
    for (const Case& one :
         {Case{1, 2000, 50, 150, 50}, Case{5, 2000, 50, 150, 100}, Case{10, 2000, 50, 150, 150},
          Case{5, 12'345, {}, 5000, 615}, Case{2.5, 10'000, {}, 5000, 200}, Case{3.5, 10'000, {}, 5000, 400},
          Case{50, 99, {}, 5000, 0}, Case{50, 99, 10, 5000, 10}, Case{5, 10'000, 10, {}, 500}}) {
        MinigameClient::Response config;
        config.Extract.Coins = one.coins;
        config.Config.MinBet = one.minBet;
        config.Config.MaxBet = one.maxBet;
        EXPECT_EQ(MinigameSlotsClient::GetBetWrapper(one.percentage, config).Bet, one.bet) << one.percentage;
    }
}

class SlotsRun : public test_support::MinigameRun {
protected:
    void SetUp() override {
        MinigameRun::SetUp();
        ASSERT_TRUE(Doors::Current().Open("slots"));
        ASSERT_TRUE(Until([this] { return Machine(); }));
    }
    MinigameSlotsUi* Machine() {
        const auto machines = app->Scenes().FindAll<MinigameSlotsUi>();
        return machines.empty() ? nullptr : machines.front();
    }
    std::vector<int> Line() {
        std::vector<int> symbols;
        for (auto* const reel : Machine()->Object().GetAllInTree<MinigameSlotsColumnWidget>(true))
            symbols.push_back(reel->IsRunning() ? -1 : reel->Symbol());
        return symbols;
    }
    /// What it says that the player has.
    std::string ShownCoins() {
        return app->Scenes().FindObject("Balance")->FindChild("Coins")->Get<engine::TextRenderer>()->Text();
    }
    bool IsSpinning() {
        const std::vector<int> line = Line();
        return std::ranges::find(line, -1) != line.end();
    }
};

TEST_F(SlotsRun, TheReelsStopOnWhatTheServerHasDrawn) {
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {1, -1};  // three crowns, for 25 times the bet
    ASSERT_TRUE(Touch("ButtonMore"));
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    EXPECT_LT(Player().Coins, before) << "it is spent at once";
    const std::string spent = Extensions::MiscExt::ToStringLocaleShortened(Player().Coins);
    EXPECT_EQ(ShownCoins(), spent);
    ASSERT_TRUE(Until([&] { return Account().coins > before; }));
    EXPECT_EQ(ShownCoins(), spent);
    EXPECT_TRUE(AreCountersHeld()) << "the coins come when the reels stand";
    ASSERT_TRUE(Until([this] { return !IsSpinning(); }));
    EXPECT_THAT(Line(), ElementsAre(2, 2, 2));
    EXPECT_TRUE(Until([] { return !AreCountersHeld(); }));
    EXPECT_TRUE(Agree());
    EXPECT_EQ(ShownCoins(), Extensions::MiscExt::ToStringLocaleShortened(Account().coins));

    ASSERT_TRUE(Touch("ButtonSpinStop"));
    ASSERT_TRUE(Touch("ButtonSpinStop")) << "stops it early, which may be before the answer";
    const double started = app->Clock().PreciseTime();
    ASSERT_TRUE(Until([this] { return !IsSpinning(); }));
    EXPECT_LT(app->Clock().PreciseTime() - started, 0.6);
    EXPECT_NE(Line(), std::vector<int>(3, Line().front()));
    const auto* const prize = app->Scenes().FindObject("LabelPrizeAmount");
    EXPECT_EQ(prize ? prize->Get<engine::TextRenderer>()->Text() : "nothing", "0");
    EXPECT_TRUE(Agree());
}

/// The answer knows the balance of the spin, which is older than what the game server has told since.
TEST_F(SlotsRun, ASpinThatIsSlowToAnswerTakesNothingThatCameMeanwhile) {
    backend.Minigames().nextResults = {-1};
    backend.Faults().Set("*/play", {.delay = std::chrono::seconds(2)}, 1);
    const std::int64_t before = Account().coins;
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    ASSERT_TRUE(Until([&] { return Account().coins < before; }));
    Account().coins += 70;
    ASSERT_TRUE(Agree());
    ASSERT_TRUE(IsSpinning());
    ASSERT_TRUE(Until([this] { return !IsSpinning(); }));
    EXPECT_TRUE(Agree());
}

TEST_F(SlotsRun, AFailedSpinGivesTheBetBackAndLetsThePlayerGoOn) {
    const std::int64_t before = Account().coins;
    FailPlays(true);
    ASSERT_TRUE(Touch("ButtonAutoSpin"));
    ASSERT_TRUE(Until([this] { return IsSpinning(); }));
    ASSERT_TRUE(Until([this] { return !IsSpinning(); }));
    EXPECT_FALSE(Machine()->IsAutoPlaying());
    EXPECT_EQ(Player().Coins, before);
    EXPECT_TRUE(Until([] { return !AreCountersHeld(); }));
    FailPlays(false);
    EXPECT_TRUE(Touch("ButtonSpinStop"));
    EXPECT_TRUE(Until([&] { return Account().coins != before; }));
}

/// A play that was carried out counts, whatever became of the answer.
TEST_F(SlotsRun, SaysWhatBecameOfASpinWithoutAnAnswer) {
    const test_support::ReadToasts toasts;
    const auto says = [&](const char* key) {
        return Until([&] { return toasts.said == ILocales::Current().Get(key); });
    };
    const std::int64_t before = Account().coins;
    backend.Minigames().nextResults = {-1};
    backend.Faults().Set("*/play", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    EXPECT_TRUE(says("LostAnswer.Done"));
    EXPECT_LT(Account().coins, before);
    EXPECT_TRUE(Agree());
    FailPlays(true);
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    EXPECT_TRUE(says("LostAnswer.NotDone"));
    EXPECT_TRUE(Agree());
    FailPlays(false);
    backend.Faults().Set("*", {.kind = sandbox::CallMishap::Kind::Dropped});
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    EXPECT_TRUE(says("LostAnswer.Unknown"));
}

TEST_F(SlotsRun, PlaysByItselfUntilTheCoinsAreGone) {
    backend.Minigames().nextResults.assign(50, -1);
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(Touch("ButtonMore"));
    ASSERT_TRUE(Touch("ButtonAutoSpin"));
    ASSERT_TRUE(Until([this] { return !Machine() || !Machine()->IsAutoPlaying(); }, 120));
    EXPECT_GE(Account().coins, 0);
    EXPECT_EQ(50 - int(backend.Minigames().nextResults.size()), 10) << "each spin costs a tenth of what there was";
    EXPECT_TRUE(Agree());
}

TEST_F(SlotsRun, PlaysByItselfOnlyWhereItIsSeen) {
    backend.Minigames().nextResults.assign(50, -1);
    const std::int64_t before = Account().coins;
    ASSERT_TRUE(Touch("ButtonAutoSpin"));
    ASSERT_TRUE(Until([&] { return backend.Minigames().nextResults.size() == 47; }));
    EXPECT_GE(Account().coins, before * 9 / 10) << "the first offer is a modest one";
    IPopups::Current().Open({.popup = "PopupQuizz"});
    ASSERT_TRUE(Until([this] { return !Machine()->IsAutoPlaying(); }));
    EXPECT_LE(50 - backend.Minigames().nextResults.size(), 4U);
}

TEST_F(SlotsRun, MotionsHurryTheReelsOnlyWhileItPlaysByItself) {
    backend.Minigames().nextResults.assign(5, -1);
    const auto spin = [this](const char* button) {
        EXPECT_TRUE(Touch(button));
        EXPECT_TRUE(Until([this] { return IsSpinning(); }));
        Machine()->QuickStopAutoPush();
        const double started = app->Clock().PreciseTime();
        EXPECT_TRUE(Until([this] { return !IsSpinning(); }));
        return app->Clock().PreciseTime() - started;
    };
    EXPECT_GT(spin("ButtonSpinStop"), 1);
    EXPECT_LT(spin("ButtonAutoSpin"), 0.6);
}

TEST_F(SlotsRun, WhoLeavesWhileItSpinsHasWhatTheServerSays) {
    backend.Minigames().nextResults = {0};
    ASSERT_TRUE(Touch("ButtonSpinStop"));
    ASSERT_TRUE(Touch("ButtonClose"));
    ASSERT_TRUE(Until([this] { return !Machine(); }));
    EXPECT_TRUE(Until([] { return !AreCountersHeld(); }));
    EXPECT_TRUE(Agree());
    EXPECT_TRUE(Doors::Current().Open("slots")) << "a second time";
}

/// Of the answers about the bets one is still to come then, and another was a refusal.
TEST_F(SlotsRun, WhoLeavesWhileItLoadsLeavesNoFailureBehind) {
    ASSERT_TRUE(Touch("ButtonClose"));
    ASSERT_TRUE(Until([this] { return !Machine(); }));
    int asked = 0, refused = 0;
    backend.Options().mishap = [&](const sandbox::BackendCall& call) -> sandbox::CallMishap {
        if (!call.path.ends_with("/config") || !call.query.Contains("bet")) return {};
        if (asked++ == 0) return {.delay = std::chrono::seconds(5)};
        ++refused;
        return {.kind = sandbox::CallMishap::Kind::Refused, .status = 503};
    };
    ASSERT_TRUE(Doors::Current().Open("slots"));
    ASSERT_TRUE(Until([&] { return refused > 0; }));
    StartedGame::Run(0.5);
    app.errors.clear();
    ASSERT_TRUE(Touch("ButtonClose"));
    ASSERT_TRUE(Until([this] { return !Machine(); }));
    StartedGame::Run(6);
    EXPECT_THAT(app.errors, IsEmpty());
}

TEST_F(SlotsRun, LeaveTheTurnOfAMatchToThePlayer) {
    ASSERT_TRUE(Touch("ButtonClose"));
    SitDown();
    const auto isInFront = [this](const char* sceneName, const char* path) {
        const engine::Scene* const scene = app->Scenes().Find(sceneName);
        const engine::SceneObject* const object = scene ? scene->Find(path) : nullptr;
        if (!object || !object->IsActiveInHierarchy()) return false;
        const engine::Vec3 middle = object->Transform().TransformPoint(engine::Vec2());
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(middle);
        return app->Get<engine::TouchSystem>().FindUnder(place) == object->Get<engine::TouchArea>();
    };
    constexpr const char* Hint = "Front/Safe/Hint";
    const auto canRoll = [&] {
        constexpr const char* Plate = "Front/Safe/Hint/Plate";
        return isInFront("match", Plate) &&
               app->Scenes().Find("match")->Find(Plate)->Get<engine::TapButton>()->IsInteractable();
    };
    ASSERT_TRUE(Until(canRoll, 60));
    ASSERT_TRUE(Doors::Current().Open("slots"));
    ASSERT_TRUE(Until([this] { return Machine() && Find("ButtonSpinStop"); }));
    StartedGame::Run(0.5);
    EXPECT_TRUE(canRoll()) << "in front of the machine's dim";

    const auto placeOf = [](const engine::SceneObject& object) {
        const auto& rectangle = static_cast<const engine::RectTransform&>(object.Transform());
        return engine::Rect::FromMinMax(rectangle.TransformPoint(rectangle.LocalRect().Min()).Xy(),
                                        rectangle.TransformPoint(rectangle.LocalRect().Max()).Xy());
    };
    for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2048, 1536}, engine::Vec2{720, 1280}}) {
        app->Get<engine::Screen>().Set(int(size.x), int(size.y), 0);
        StartedGame::Run(0.5);
        const engine::Rect machine = placeOf(*app->Scenes().FindObject("PopupMiniGame"));
        EXPECT_FALSE(machine.Overlaps(placeOf(*app->Scenes().Find("match")->Find(Hint)))) << size.x;
        EXPECT_TRUE(engine::Camera::Main()->WorldView().Contains(machine.Max())) << size.x;
    }

    EXPECT_TRUE(Until([&] { return isInFront("EndGamePopup", "Root/Ground/View/Lobby"); }, 120))
        << "whoever only plays the reels loses, and finds the way out";
    for (int i = 0; i < 10; ++i) {
        StartedGame::Run(1);
        EXPECT_TRUE(isInFront("EndGamePopup", "Root/Ground/View/Lobby")) << "others play on";
    }
}

}  // namespace
}  // namespace KestrowLib::Minigames
