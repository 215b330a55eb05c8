/*
 * Checks how a manager makes its effect widgets, starts and stops them by type, and restricts
 * touches while one of them shows. The fixture writes the effects and a screen as JSON assets,
 * loads the screen, and collects start and stop events in `heard` as "+Name" and "-Name". Touches
 * are tested by sending the same kind of validation event to whoever listens and reading the
 * verdict. Types, services and assets must be in place before the screen is loaded, because the
 * assets name their classes as text.
 */
#include <gtest/gtest.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/keyed/animation_widget.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/subsystems.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using Events::GlobalEventManager;

class Fireworks : public AnimationWidget {
public:
    static void Describe(engine::ClassBuilder<Fireworks>& type) { type.Base<AnimationWidget>(); }
};
class Curtain : public AnimationWidget {
public:
    static void Describe(engine::ClassBuilder<Curtain>& type) { type.Base<AnimationWidget>(); }
};

class AnimationWidgets : public testing::Test, public engine::Tracked {
protected:
    AnimationWidgets() {
        engine::TypeRegistry::Instance().Add<Curtain, Fireworks>();
        test_support::StartServices({});
        GlobalEventManager::AddListener<&AnimationWidgets::OnStart>(this);
        GlobalEventManager::AddListener<&AnimationWidgets::OnStop>(this);
        app.AddAsset("fx/curtain.json", R"({"objects": [{"name": "Curtain", "components": [{"class": "Curtain"}]}]})");
        // Only this effect names a widget of its own that may be touched while it shows; the
        // curtain names none and so restricts nothing.
        app.AddAsset("fx/fireworks.json", R"({"objects": [{"name": "Fireworks", "components": [
            {"class": "Fireworks", "inputWidgets": ["Skip"]}],
            "children": [{"name": "Skip", "components": [{"class": "Widget"}]}]}]})");
        // The order of the prefabs is the order in which they are made, which the first test
        // relies on: curtain first, fireworks a frame later.
        app.AddAsset("scenes/test.json", R"({"objects": [{"name": "Screen", "components": [
            {"class": "AnimationWidgetManager", "animationWidgetPrefabs": ["fx/curtain", "fx/fireworks"]}],
            "children": [{"name": "Button", "components": [{"class": "Widget"}]}]}]})");
        screen = app->Scenes().LoadNow("test")->Roots().front().get();
        manager = screen->Get<AnimationWidgetManager>();
    }
    ~AnimationWidgets() override { IOC::ActiveContainer::RemoveAll(); }

    void OnStart(const OnAnimationWidgetStartEvent& event) { heard += "+" + event.widget->Object().Name(); }
    void OnStop(const OnAnimationWidgetStopEvent& event) { heard += "-" + event.widget->Object().Name(); }
    /// While nobody has a say, everything can.
    bool CanBeTouched(const char* name) {
        // Stands until a listener calls the validator. The event is handled before TriggerEvent
        // returns, so the local can be read right after it.
        bool answer = true;
        HandleInputValidateEvent event;
        event.Widget = screen->FindDescendant(name)->Get<Widget>();
        event.EventValidator = {*this, [&](bool isValid) { answer = isValid; }};
        GlobalEventManager::TriggerEvent(event);
        return answer;
    }

    // A static member, so the types are registered once for the program and before any fixture is
    // built.
    static inline const bool areTypesKnown = (RegisterTypes(), true);
    test_support::TestApplication app;
    engine::SceneObject* screen;
    AnimationWidgetManager* manager;
    std::string heard;
};

TEST_F(AnimationWidgets, AreMadeOneInEachFrameAndWaitUnseen) {
    EXPECT_FALSE(manager->GetAnimationWidget<Curtain>());
    app.Step();
    EXPECT_TRUE(manager->GetAnimationWidget<Curtain>());
    EXPECT_FALSE(manager->GetAnimationWidget<Fireworks>());
    // Starting a widget that isn't made yet does nothing and isn't remembered: a frame later it
    // exists, but it isn't active and no start was heard.
    manager->StartWidget<Fireworks>();
    app.Step();
    EXPECT_TRUE(manager->GetAnimationWidget<Fireworks>());
    EXPECT_FALSE(manager->IsWidgetActive<Fireworks>());
    EXPECT_EQ(heard, "");
}

TEST_F(AnimationWidgets, KeepTheTouchesToTheirOwnWidgetsWhileTheyShow) {
    app.Step(3);
    manager->StartWidget<Curtain>();
    EXPECT_TRUE(CanBeTouched("Button")) << "it has no widgets of its own";
    // Two rounds for the two ways to end an effect: through the manager, and by closing the widget
    // itself. Both must give the touches back and report a stop.
    for (int time = 0; time < 2; ++time) {
        manager->StartWidget<Fireworks>();
        // A second start while it shows is ignored; `heard` has a single "+Fireworks" for each
        // round.
        manager->StartWidget<Fireworks>();
        EXPECT_FALSE(CanBeTouched("Button"));
        EXPECT_TRUE(CanBeTouched("Skip"));
        PopupStack::Current().visibleCount = 1;
        EXPECT_TRUE(CanBeTouched("Button")) << "it may be one of the popup's";
        // Put back by hand, or the popup would go on allowing touches in the next round.
        PopupStack::Current().visibleCount = 0;
        time == 0 ? manager->StopWidget<Fireworks>() : manager->GetAnimationWidget<Fireworks>()->Close();
        EXPECT_TRUE(CanBeTouched("Button"));
    }
    EXPECT_EQ(heard, "+Curtain+Fireworks-Fireworks+Fireworks-Fireworks");
}

}  // namespace
}  // namespace KestrowLib
