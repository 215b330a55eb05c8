#include <gmock/gmock.h>

#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/hourly/store_hourly_bonus.h"
#include "client/features/minigames/letters/letter_chooser.h"
#include "client/features/minigames/pages/game_suppliers_view.h"
#include "client/features/rewards/wheel/roulette_canvas.h"
#include "engine/scene/scene_reader.h"
#include "tests/minigames/minigame_run.h"
#include "tests/support/pretend_web.h"

namespace KestrowLib {
namespace {

/// What screens can be made of, each on a template of its own.
class MinigameParts : public test_support::MinigameRun {
protected:
    engine::SceneObject& Make(const std::string& name, const std::string& json) {
        test_support::WriteFile(app.folder / ("assets/" + name + ".json"), R"({"objects": [)" + json + "]}");
        return IOC::ActiveContainer::Instantiate(engine::LoadTemplate(name).get());
    }
    void Wait(double seconds) { StartedGame::Run(seconds); }
};

TEST_F(MinigameParts, LettersAreShownByTheirModeAndTouchedOnce) {
    Make("letter", R"({"name": "Letter", "components": [{"class": "LetterChooserTile"}]})").Destroy();
    engine::SceneObject& object = Make("letters", R"({"name": "Letters", "components": [
        {"class": "LetterChooser", "letterChooserTileExample": "letter"}]})");
    LetterChooser& chooser = *object.Get<LetterChooser>();
    const auto shown = [&] {
        std::string letters;
        for (const auto& child : object.Children())
            if (child->IsActive()) letters += child->Get<LetterChooserTile>()->Character();
        return letters;
    };
    chooser.InitLetters({"a", "y"}, {"b", "y"});
    EXPECT_EQ(shown(), "aby") << "one tile for each letter";
    chooser.SetChooserMode(LetterChooser::Mode::Consonants);
    EXPECT_EQ(shown(), "b");
    chooser.SetChooserMode(LetterChooser::Mode::Combined);
    chooser.InitLetters({"a", "e"}, {});
    EXPECT_EQ(shown(), "abye") << "those that were there stay";
    std::string chosen;
    chooser.OnChoosedLetter = {object, [&](LetterChooserTile& tile) { chosen += tile.Character(); }};
    Button& tile = *object.FindDescendant("Tile.E")->Get<Button>();
    tile.OnTouched(tile);
    EXPECT_EQ(chosen, "e");
}

TEST_F(MinigameParts, EachTweenedWheelStopsOnItsOwnSlice) {
    const char* const json = R"({"name": "Wheel", "components": [
        {"class": "RouletteCanvas", "rouletteTransform": "Disc", "flipper": "Flipper"}], "children": [
        {"name": "Disc"}, {"name": "Flipper", "components": [{"class": "RouletteCanvasFlipper"}]}]})";
    engine::SceneObject &first = Make("wheel1", json), &second = Make("wheel2", json);
    int ended = 0;
    const auto spin = [&ended](engine::SceneObject& wheel, int slice) {
        auto& canvas = *wheel.Get<RouletteCanvas>();
        canvas.Spin(canvas.GetAngleFromSliceId(slice), [&ended] { ++ended; });
    };
    const auto slice = [](engine::SceneObject& wheel) {
        const float angle = wheel.FindDescendant("Disc")->Transform().LocalRotation().Euler().z;
        return int(std::lround(angle / RouletteCanvas::AnglePerSlice)) % RouletteCanvas::NumSlices;
    };
    spin(first, 4);
    Wait(3);
    spin(second, 7);
    Wait(4.8);
    EXPECT_EQ(ended, 0);
    EXPECT_TRUE(Until([&] { return ended == 1; }, 0.5)) << "eight seconds each";
    EXPECT_EQ(slice(first), 4);
    EXPECT_TRUE(Until([&] { return ended == 2; }));
    EXPECT_EQ(slice(second), 7);
    EXPECT_TRUE(Until([&] { return !second.FindDescendant("Flipper")->Get<RouletteCanvasFlipper>()->IsRotating(); }));
    spin(first, 1);
    EXPECT_TRUE(Until([&] { return ended == 3; }));
    EXPECT_EQ(slice(first), 1) << "a second time";
}

TEST_F(MinigameParts, ThePresentOfTheShopIsGivenOnceAnHour) {
    const auto button = [this]() -> Kestrow::SDK::UI::Button* {
        const auto* const widget = app->Scenes().FindFirst<StoreHourlyBonusWidget>();
        return widget ? widget->Get<Kestrow::SDK::UI::Button>() : nullptr;
    };
    const auto canBeTaken = [&] { return button() && button()->IsActiveAndInteractable(); };
    const auto badge = [] { return Doors::Current().Badge("shop"); };
    EXPECT_TRUE(Until([&] { return badge() == 2; })) << "there is one of credits, too";
    backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    EXPECT_FALSE(Until(canBeTaken, 3));
    backend.Faults().Clear();
    ASSERT_TRUE(Tap("Home"));
    Wait(1);
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    const std::int64_t before = Account().coins;
    ASSERT_TRUE(Until(canBeTaken));
    button()->Click();
    button()->Click();
    ASSERT_TRUE(Until([&] { return Account().coins > before; }));
    Wait(2);
    EXPECT_EQ(Account().coins, before + 100);
    EXPECT_TRUE(Agree());
    EXPECT_FALSE(canBeTaken());
    EXPECT_EQ(badge(), 1);
    ServeAll();
    app.wallClock->now += 3'580'000;
    server.Options().clockStart += 3'580'000;
    KestrowLib::Events::GlobalEventManager::TriggerEvent(KestrowLib::Events::TouchStoreHourlyEvent());
    EXPECT_FALSE(Until(canBeTaken, 10));
    EXPECT_TRUE(Until(canBeTaken, 12)) << "an hour later";
    EXPECT_TRUE(Until([&] { return badge() == 2; }, 2));
}

TEST_F(MinigameParts, ThePresentOfTheShopIsThereAgainForWhoeverStays) {
    const auto isFree = [this] {
        const auto* const widget = app->Scenes().FindFirst<StoreHourlyBonusWidget>();
        const auto* const button = widget ? widget->Get<Kestrow::SDK::UI::Button>() : nullptr;
        return button && button->IsActiveAndInteractable();
    };
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    ASSERT_TRUE(Until(isFree));
    backend.Faults().Set("*/hourly_coins/*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    app->Scenes().FindFirst<StoreHourlyBonusWidget>()->Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_FALSE(Until(isFree, 3));
    for (int i = 0; i < 4; ++i) {
        ASSERT_TRUE(Tap("Home"));
        Wait(1);
        IStore::Current().OpenWithCurrency(CurrencyType::Coins);
        Wait(1);
    }
    const auto questions = [this] {
        return std::ranges::count_if(backend.Calls(),
                                     [](const auto& call) { return call.path.find("hourly_coins") != call.path.npos; });
    };
    const auto before = questions();
    Wait(20);
    EXPECT_LE(questions(), before + 2) << "whoever looks in often doesn't make it ask more often";
    backend.Faults().Clear();
    EXPECT_TRUE(Until(isFree, 12));
}

TEST_F(MinigameParts, TheBadgeOfTheShopIsThereAgainOnceTheBackendIs) {
    const auto badge = [] { return Doors::Current().Badge("shop"); };
    ASSERT_TRUE(Until([&] { return badge() == 2; }));
    backend.Faults().Set("*/extrabonus", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    KestrowLib::Events::GlobalEventManager::TriggerEvent(KestrowLib::Events::TouchStoreHourlyEvent());
    ASSERT_TRUE(Until([&] { return badge() == 0; }));
    backend.Faults().Clear();
    EXPECT_TRUE(Until([&] { return badge() == 2; }, 12));
}

TEST_F(MinigameParts, WhatASuppliersGameSaysIsTold) {
    const auto web = std::make_shared<test_support::PretendWeb>();
    engine::WebEngine::SetCurrent(web);
    struct Listener : engine::Tracked {
        void OnReady(const GameSuppliersGameReadyEvent& e) { rooms.push_back(e.Data["room"].ToInt64()); }
        std::vector<std::int64_t> rooms;
    } listener;
    const auto commands = IOC::ActiveContainer::Resolve<Events::ICommandService>();
    commands->Register<&Listener::OnReady>(&listener);
    engine::SceneObject& object = Make("supplier", R"({"name": "Supplier", "rect": {"size": [400, 400]}, "components": [
        {"class": "WidgetWebview", "webViewTemplate": "templates/web_view"},
        {"class": "GameSuppliersView", "referenceRectTransform": "."}]})");
    auto& view = *object.Get<GameSuppliersView>();
    view.ReloadView();
    view.Initialize(backend.Url("/content/pages/talk.html"));
    view.ShowWebView();
    ASSERT_TRUE(Until([&] { return !web->pages.empty(); }));
    web->Newest().Say("event?event=gameReady&data=%7B%22room%22%3A7%7D");
    web->Newest().Say("event?event=gameReady&data=%7B%22room%22%3A8%7D");
    EXPECT_TRUE(Until([&] { return listener.rooms == std::vector<std::int64_t>{7, 8}; }));
    object.Destroy();
    Wait(0.1);
    engine::WebEngine::SetCurrent(nullptr);
}

}  // namespace
}  // namespace KestrowLib
