#include <gtest/gtest.h>

#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

/// A screen of 100 by 100 units, each a pixel.
void ShowSquare(test_support::TestApplication& app) {
    app->Get<Screen>().Set(100, 100, 0);
    SceneObject& camera = SceneObject::Create("camera");
    camera.SetTag("MainCamera");
    camera.Add<Camera>().SetHalfHeight(50);
}

TEST(Touch, AGateStopsItAsLongAsItsOwnerLives) {
    test_support::TestApplication app;
    ShowSquare(app);
    std::string taps;
    for (const auto& [name, x] : {std::pair("play ", -20.f), std::pair("shop ", 20.f)}) {
        SceneObject& object = SceneObject::Create(name);
        object.Transform().SetPosition({x, 0, 0});
        object.Add<TouchArea>().SetSize({30, 30});
        object.Add<TapButton>().OnTap(Delegate<void()>::Free([&taps, name = name] { taps += name; }));
    }
    auto& input = app->Get<Input>();
    const auto tapBoth = [&] {
        for (const float x : {30.f, 70.f}) {
            input.Press(0, {x, 50});
            app.Step();
            input.Release(0, {x, 50});
            app.Step();
        }
        return std::exchange(taps, "");
    };

    SceneObject& step = SceneObject::Create("step of a tutorial");
    app->Get<TouchSystem>().SetGate({step, [](const SceneObject& touched) { return touched.Name() == "play "; }});
    EXPECT_EQ(tapBoth(), "play ");
    step.DestroyNow();
    EXPECT_EQ(tapBoth(), "play shop ");
}

/// Whatever opens or closes with the first one.
TEST(Touch, TheSecondHalfOfADoubleTapTapsNothingThatHasComeSince) {
    test_support::TestApplication app;
    ShowSquare(app);
    std::string taps;
    const auto add = [&](const char* name, auto onTap) -> SceneObject& {
        SceneObject& object = SceneObject::Create(name);
        object.Add<TouchArea>().SetSize({30, 30});
        object.Add<TapButton>().OnTap(Delegate<void()>::Free([&taps, name, onTap] {
            taps += name;
            onTap();
        }));
        return object;
    };
    SceneObject* window = nullptr;
    add("open ", [&] { window->SetActive(true); });
    window = &add("buy ", [&] { window->SetActive(false); });
    window->SetActive(false);
    const auto tap = [&](int times, int restingFrames, double secondsToOpen = 1.0 / 60) {
        for (int i = 0; i < times; ++i) {
            const Vec2 place{50 + 4 * float(i), 50};
            app->Get<Input>().Press(0, place);
            app.Step(1, secondsToOpen);
            app.Step(2);
            app->Get<Input>().Release(0, place);
            app.Step(restingFrames);
        }
        app.Step(20);
        return std::exchange(taps, "");
    };
    EXPECT_EQ(tap(2, 7), "open ");
    EXPECT_EQ(tap(2, 7), "buy ");
    EXPECT_EQ(tap(3, 3), "open ") << "a finger that drums";
    EXPECT_EQ(tap(3, 3), "buy ");
    EXPECT_EQ(tap(2, 7, 0.25), "open ") << "on a phone that takes its time";
    EXPECT_EQ(tap(2, 7), "buy ");
    EXPECT_EQ(tap(2, 17), "open buy ") << "two taps of a quick player";
    window->Destroy();
    window = &add("more ", [] {});
    app.Step();
    EXPECT_EQ(tap(2, 7), "more more ");
}

TEST(Touch, ACancelledPressLeavesNothingBehind) {
    test_support::TestApplication app;
    app->Get<Screen>().Set(100, 100, 0);
    SceneObject& camera = SceneObject::Create("camera");
    camera.SetTag("MainCamera");
    camera.Add<Camera>();
    SceneObject& object = SceneObject::Create("button");
    object.Add<TouchArea>().SetSize({1000, 1000});
    int taps = 0;
    object.Add<TapButton>().OnTap(Delegate<void()>::Free([&] { ++taps; }));
    auto& input = app->Get<Input>();

    input.Press(0, {50, 50});
    app.Step(30);
    const float pressedScale = object.Transform().LocalScale().x;
    EXPECT_LT(pressedScale, 1);
    input.CancelAll();
    input.Press(0, {50, 50});  // back at once
    app.Step();
    EXPECT_EQ(taps, 0);
    app.Step();
    input.Release(0, {50, 50});
    app.Step(30);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(object.Transform().LocalScale().x, 1);

    input.Press(0, {50, 50});
    app.Step(30);
    input.CancelAll();
    app.Step(30);
    EXPECT_EQ(object.Transform().LocalScale().x, 1);
    EXPECT_EQ(taps, 1);
}

}  // namespace
}  // namespace engine
