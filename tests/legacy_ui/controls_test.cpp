#include <gtest/gtest.h>

#include "client/screens/legacy_ui/controls/power_bar.h"
#include "client/screens/legacy_ui/controls/pressed_button.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/controls/slider.h"
#include "client/screens/legacy_ui/controls/tab_widget.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "tests/support/game_screen.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using engine::Vec2;

class Controls : public testing::Test {
protected:
    Controls() { screen.Step(); }
    ~Controls() override { EXPECT_EQ(screen.errors, std::vector<std::string>()); }

    template <class T>
    T& Add(const char* name) {
        auto& control = *screen.Add(std::string("templates/widgets/") + name, {}).Get<T>();
        screen.Step(2);
        return control;
    }
    static SceneObject& AddObject(const char* name, Vec2 place = {}, SceneObject* parent = nullptr) {
        SceneObject& object = parent ? SceneObject::Create(name, *parent) : SceneObject::Create(name);
        object.Transform().SetLocalPosition(place);
        return object;
    }

    test_support::GameScreen screen;
};

TEST_F(Controls, ASliderFollowsTheFingerAndSnaps) {
    auto& slider = Add<Slider>("slider");
    const auto* label = slider.GetChildLabel("LabelValue");
    EXPECT_EQ(label->Text(), "0");
    slider.SetValue(99);
    EXPECT_EQ(label->Text(), "10");
    const Vec2 right = slider.GetChildTransform("ButtonKnob")->Position().Xy();
    EXPECT_GT(right.x, 150);
    int clicks = 0;
    slider.GetChildButton("ButtonKnob")->OnTouched = Button::Callback::Free([&](Button&) { ++clicks; });

    screen.Press(right);
    screen.MoveTo({0, 200});
    EXPECT_TRUE(slider.IsSliding());
    EXPECT_EQ(label->Text(), "5");
    screen.Release({0, 200});
    EXPECT_FALSE(slider.IsSliding());
    screen.Press(slider.GetChildTransform("ButtonKnob")->Position().Xy());
    screen.Release({-right.x, 0});
    EXPECT_EQ(label->Text(), "0") << "lifted further on than any frame has seen the finger";
    EXPECT_EQ(clicks, 0);

    slider.Continous = false;
    slider.Step = 0.25f;
    screen.Tap({-right.x * 0.4f, 0});
    EXPECT_NEAR(slider.Progress(), 0.25f, 1e-3);
}

/// The tap has brought the knob below the finger.
TEST_F(Controls, ASliderThatWasTappedCanBeDraggedAtOnce) {
    auto& slider = Add<Slider>("slider");
    screen.Press({});
    screen.Release({});
    screen.Press({});
    screen.MoveTo({50, 0});
    screen.MoveTo({100, 0});
    screen.Release({100, 0});
    EXPECT_GT(slider.Progress(), 0.7f);
}

/// A popup comes while the player drags the knob.
TEST_F(Controls, ASliderCanBeTouchedAgainAfterItsFingerWasTakenAway) {
    SceneObject& window = AddObject("Window");
    window.Add<WidgetContainer>().EnableInput(true);
    auto& slider = *screen.Add("templates/widgets/slider", {}, &window).Get<Slider>();
    screen.Step(2);
    const Vec2 knob = slider.GetChildTransform("ButtonKnob")->Position().Xy();
    screen.Press(knob);
    screen.MoveTo({0, 0});  // quickly: from the knob onto the track
    ASSERT_TRUE(slider.IsSliding());
    EXPECT_NEAR(slider.Progress(), 0.5f, 1e-3);
    Node::ShowMessage("Look here", {.popupTag = "news"});
    screen.Run(0.6);
    screen.Release({0, 0});
    Node::CloseMesssage("news");
    screen.Run(0.6);
    EXPECT_FALSE(slider.IsSliding());
    screen.Tap({-knob.x * 0.4f, 0});
    EXPECT_NE(slider.Progress(), 0.5f);
}

TEST_F(Controls, ABarGoesFromTheOldProgressToTheNewOne) {
    auto& bar = Add<ProgressBar>("progress_bar");
    int full = 0;
    bar.OnFillBarCompleted = engine::Delegate<void()>::Free([&] { ++full; });
    const auto shown = [&] { return bar.Get<CustomShader>()->GetParam("_Alpha")->FloatVal(); };
    bar.SetProgress(0.5f, true, 1);
    screen.Run(0.9);
    EXPECT_EQ(shown(), 0);
    screen.Run(0.3);
    EXPECT_GT(shown(), 0.1f);
    screen.Run(0.5);
    EXPECT_EQ(shown(), 0.5f);
    EXPECT_EQ(full, 0);
    bar.SetProgress(1, true);
    screen.Run(1.1);
    EXPECT_EQ(shown(), 1);
    EXPECT_EQ(full, 1);
}

TEST_F(Controls, ABarCounts) {
    auto& bar = Add<ProgressBarMask>("progress_count");
    int full = 0;
    bar.OnProgressFull = engine::Delegate<void(bool)>::Free([&](bool) { ++full; });
    const auto* fill = bar.GetChildSprite("SpriteBarFill");
    bar.Init(10, 5);
    EXPECT_EQ(bar.GetChildLabel("LabelBarProgress")->Text(), "5/10");
    EXPECT_NEAR(fill->Size().x, 240, 0.1);
    bar.UpdateProgress(8, true);
    bar.UpdateProgress(5, true);
    screen.Run(1.2);
    EXPECT_EQ(bar.GetChildLabel("LabelBarProgress")->Text(), "5/10") << "it was taken back on the way";
    EXPECT_TRUE(bar.UpdateProgress(10, true));
    EXPECT_EQ(full, 0);
    screen.Run(1.2);
    EXPECT_EQ(bar.GetChildLabel("LabelBarProgress")->Text(), "10/10");
    EXPECT_NEAR(fill->Size().x, 400, 0.1);
    EXPECT_EQ(full, 1);
    bar.Init(200'000'001, 123'456'789);
    EXPECT_EQ(bar.GetChildLabel("LabelBarProgress")->Text(), "123456789/200000001") << "to the last coin";
}

/// Panels are filled before they are switched on.
TEST_F(Controls, ShowWhatTheyWereToldWhileTheyWereOff) {
    SceneObject& panel = AddObject("Panel");
    panel.SetActive(false);
    auto& bar = *screen.Add("templates/widgets/progress_count", {}, &panel).Get<ProgressBarMask>();
    bar.Init(10, 5);
    SceneObject& timer = AddObject("Timer", {}, &panel);
    auto& label = timer.Add<engine::TextRenderer>();
    timer.Add<TimerWidget>().Init(0, 1);
    panel.SetActive(true);
    screen.Step(2);
    EXPECT_EQ(bar.GetChildLabel("LabelBarProgress")->Text(), "5/10");
    EXPECT_NEAR(bar.GetChildSprite("SpriteBarFill")->Size().x, 240, 0.1);
    EXPECT_EQ(label.Text(), "00:00");
}

TEST_F(Controls, TheOldContentOfATabLeavesBeforeTheNewOneComes) {
    auto& tabs = Add<TabWidget>("tabs");
    const auto buttons = Children::GetAll<TabButton>(tabs);
    std::vector<bool> first;
    buttons[0]->Content()->OnTabChanged = engine::Delegate<void(bool)>::Free([&](bool on) { first.push_back(on); });
    screen.Run(0.5);
    EXPECT_EQ(first, (std::vector<bool>{false, true})) << "it begins as one that was away";
    EXPECT_EQ(tabs.CurrentTab(), buttons[0]);
    EXPECT_TRUE(buttons[0]->Content()->IsActive());
    EXPECT_NEAR(buttons[0]->Transform().LocalPosition().y, 10, 1e-3);

    buttons[2]->ToggleChecked();
    buttons[1]->ToggleChecked();
    screen.Run(0.1);
    EXPECT_LT(buttons[0]->Content()->Transform().LocalPosition().x, -50);
    EXPECT_FALSE(buttons[2]->Content()->IsActive());
    screen.Run(0.5);
    EXPECT_EQ(tabs.CurrentTab(), buttons[2]);
    EXPECT_FALSE(buttons[0]->Content()->IsActive());
    EXPECT_FALSE(buttons[1]->IsChecked());
    EXPECT_NEAR(buttons[2]->Content()->Transform().LocalPosition().x, 0, 1e-3);
}

/// Rows and pages are thrown away while the player looks at them.
TEST_F(Controls, TabsGoOnWhenAContentDiesDuringAChange) {
    auto& tabs = Add<TabWidget>("tabs");
    const auto buttons = Children::GetAll<TabButton>(tabs);
    screen.Run(0.5);
    for (const int next : {1, 2}) {
        TabContent* const dying = buttons[std::size_t(next == 1 ? 0 : 2)]->Content();  // the one that goes, or comes
        buttons[std::size_t(next)]->ToggleChecked();
        screen.Run(next == 1 ? 0.05 : 0.2);
        ASSERT_TRUE(tabs.InTransition());
        dying->Object().Destroy();
        screen.Run(0.5);
        EXPECT_EQ(tabs.CurrentTab(), buttons[std::size_t(next)]);
    }
    buttons[1]->ToggleChecked();
    screen.Run(0.5);
    EXPECT_TRUE(buttons[1]->Content()->IsActive());
}

/// A popup has no size when its controls are made.
TEST_F(Controls, HaveTheirPlacesInWindowsThatGrow) {
    auto& usual = Add<Slider>("slider");
    SceneObject& window = AddObject("Window");
    window.Add<WidgetContainer>().EnableInput(true);
    window.Transform().SetLocalScale({});
    const auto place = [](const engine::Component& control, const char* part) {
        return Children::Find(control, part)->Transform().To(control.Transform()).Translation();
    };
    auto& slider = *screen.Add("templates/widgets/slider", {}, &window).Get<Slider>();
    for (const float value : {0.f, 7.f, 10.f}) {
        usual.SetValue(value);
        slider.SetValue(value);
        EXPECT_EQ(place(slider, "ButtonKnob"), place(usual, "ButtonKnob")) << "at " << value;
    }
    window.Transform().SetLocalScale({0.5f, 0.5f, 1});
    usual.Object().Destroy();
    screen.Step(2);
    const Vec2 knob = slider.GetChildTransform("ButtonKnob")->Position().Xy();
    screen.Press(knob);
    screen.MoveTo({0, 200});
    EXPECT_NEAR(slider.Progress(), 0.5f, 1e-3);
    screen.Release({0, 200});
}

TEST_F(Controls, ACountdownMayBeStartedAgainAtItsEnd) {
    SceneObject& object = AddObject("Timer");
    auto& label = object.Add<engine::TextRenderer>();
    auto& timer = object.Add<TimerWidget>();
    const std::int64_t now = TimeUtils::CurrentTimeMillis();
    timer.Init(now, now + 90'500);
    EXPECT_EQ(label.Text(), "01:30");
    int ends = 0;
    timer.OnEnd = engine::Delegate<void()>::Free([&] {
        if (++ends == 1) timer.Init(now, now + 60'000'000);
    });
    timer.Init(now - 2000, now - 1000);
    screen.Step(3);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(timer.IsCounting());
}

TEST(Countdowns, TellEachSecondAndMayBeStartedAgainByTheLast) {
    test_support::TestApplication app;
    auto& timer = SceneObject::Create("Timer").Add<TimerWidget>();
    std::vector<std::int64_t> told;
    int ends = 0;
    timer.OnEnd = engine::Delegate<void()>::Free([&] { ++ends; });
    timer.OnUpdateSec = engine::Delegate<void(std::int64_t)>::Free([&](std::int64_t seconds) {
        told.push_back(seconds);
        if (told.size() == 2) timer.Init(app.wallClock->now, app.wallClock->now + 1500);
    });
    timer.Init(app.wallClock->now, app.wallClock->now + 2500);
    for (int i = 0; i < 50; ++i) {
        app.wallClock->now += 100;
        app.Step();
    }
    EXPECT_EQ(told, (std::vector<std::int64_t>{1, 0, 0}));
    EXPECT_EQ(ends, 1);
}

TEST_F(Controls, APowerBarTellsWhereItsKnobWasStopped) {
    SceneObject& all = AddObject("Power");
    AddObject("KnobStart", {0, 0}, &all);
    AddObject("KnobEndLow", {0, 100}, &all);
    SceneObject& knob = AddObject("SpriteKnob", {}, &all);
    knob.Add<engine::SpriteRenderer>();
    AddObject("ButtonAction", {}, &all).Add<Button>().UseMaxBounds = true;
    auto& bar = all.Add<PowerBar>();
    float power = -1;
    bar.OnPowerChoosen = PowerBar::Callback::Free([&](float chosen) { power = chosen; });
    bar.Play();
    screen.Run(0.5);
    EXPECT_NEAR(knob.Transform().LocalPosition().y, 50, 5);
    const Button& action = *bar.GetChildButton("ButtonAction");
    bar.GetChildButton("ButtonAction")->OnTouched(*bar.GetChildButton("ButtonAction"));
    EXPECT_NEAR(power, 0.5f, 0.05f);
    EXPECT_TRUE(action.Disabled());
}

}  // namespace
}  // namespace KestrowLib
