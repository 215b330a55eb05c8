#include <gtest/gtest.h>

#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

TEST(Touch, AGateStopsItAsLongAsItsOwnerLives) {
    test_support::TestApplication app;
    app->Get<Screen>().Set(100, 100, 0);
    SceneObject& camera = SceneObject::Create("camera");
    camera.SetTag("MainCamera");
    camera.Add<Camera>().SetHalfHeight(50);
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
