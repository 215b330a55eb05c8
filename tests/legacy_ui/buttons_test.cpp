/*
 * Presses, slides and taps the buttons of the older screens, and checks when a touch counts as a
 * click. AddButton places a template and hooks the shared counter clicks to it, and the tests then
 * move the finger between Here, on the button, and Elsewhere, off it. Clicks arrive with a delay,
 * so time must pass between a release and the check. The later tests cover what is built on
 * buttons: prices, check boxes and rows of options.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/screens/legacy_ui/widgets/option_button.h"
#include "engine/input/button.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::Vec2;

// Far enough apart that a finger moved from one to the other leaves the button.
constexpr Vec2 Here{0, 0}, Elsewhere{0, 300};

class Buttons : public testing::Test {
protected:
    Buttons() { screen.Step(); }

    // Adds the counter with +=, so handlers that are already there stay. The template must have a
    // Button at its root, as the result of Get is used unchecked.
    Button& AddButton(const char* name = "button_gold", Vec2 place = Here) {
        auto& button = *screen.Add(std::string("templates/widgets/") + name, place).Get<Button>();
        button.OnTouched += Button::Callback::Free([this](Button&) { ++clicks; });
        screen.Step(2);
        return button;
    }

    test_support::GameScreen screen;
    int clicks = 0;
};

TEST_F(Buttons, ClickOnceTheyHaveSprungBack) {
    const Button& button = AddButton();
    const float full = button.Transform().LocalScale().x;
    screen.Press(Here);
    // Time for the button to shrink under the finger, which shows in its scale.
    screen.Run(0.2);
    EXPECT_LT(button.Transform().LocalScale().x, full);
    screen.Release(Here);
    // The release alone doesn't click: the count goes up during the next 0.2 s, while the button
    // grows back to full size.
    EXPECT_EQ(clicks, 0);
    screen.Run(0.2);
    EXPECT_EQ(clicks, 1);
    EXPECT_NEAR(button.Transform().LocalScale().x, full, 1e-4);
}

/// One that draws nothing has no size of its own.
TEST_F(Buttons, SayWhenNoFingerCanFindThem) {
    // The parent of a placed template is the container the older widgets live in; the bare objects
    // of this test need the same one.
    engine::SceneObject& stage = *screen.Add("templates/widgets/list_row", Elsewhere).Parent();
    engine::SceneObject& empty = engine::SceneObject::Create("Empty", stage);
    empty.Add<Button>();
    screen.Step();
    // The button has no renderer and so no area to hit, which is reported as an error under the
    // object's name.
    EXPECT_THAT(screen.errors, testing::ElementsAre(testing::HasSubstr("Empty can't be tapped")));

    screen.errors.clear();
    engine::SceneObject& around = engine::SceneObject::Create("Around", stage);
    screen.Add("templates/widgets/list_row", Here, &around);
    auto& button = around.Add<Button>();
    // Takes the area from the children, here the row inside, so an object that draws nothing
    // itself can still be tapped.
    button.UseMaxBounds = true;
    button.OnTouched += Button::Callback::Free([this](Button&) { ++clicks; });
    screen.Run(0.3);
    screen.Tap(around);
    EXPECT_EQ(clicks, 1);
    EXPECT_THAT(screen.errors, testing::IsEmpty());
}

/// A finger that slides off, a button that goes off, a popup that opens under the finger, a call that comes in.
TEST_F(Buttons, DontClickWhenTheTouchIsLost) {
    Button& button = AddButton();
    // Each entry loses the touch in its own way. The popup stands last, as nothing in the loop
    // takes it away before the next press.
    const std::function<void()> losses[] = {
        [&] { screen.MoveTo(Elsewhere); }, [&] { button.Disable(); }, [&] { button.Object().SetActive(false); },
        [&] { screen.app.Get<engine::Input>().CancelAll(); }, [&] { Node::ShowMessage("Hello"); }};
    for (const auto& lose : losses) {
        screen.Press(Here);
        EXPECT_TRUE(button.Selected());
        lose();
        screen.Run(0.5);
        EXPECT_FALSE(button.Selected());
        // The finger comes up over the button again, even after it had slid off, and still there
        // must be no click.
        screen.Release(Here);
        screen.Run(0.5);
        EXPECT_EQ(clicks, 0);
        // Undoes what a loss may have switched off, so that the next round starts with a button
        // that can be pressed.
        button.Object().SetActive(true);
        button.Enable();
        screen.Run(0.3);
    }
}

/// Takes the click from others, as long as it lives.
class Guard : public virtual engine::Tracked {
public:
    Guard() { Events::GlobalEventManager::AddListener<&Guard::OnClick>(this); }
    bool allows = false;

private:
    // Answers the question sent before a click goes through; with allows false, the handlers in
    // OnTouched are not called.
    void OnClick(const UI::Events::ButtonClickValidateEvent& event) { event.Validate(allows); }
};

TEST_F(Buttons, CanBeRefusedByOthers) {
    AddButton();
    Guard guard;
    screen.Tap(Here);
    EXPECT_EQ(clicks, 0);
    // The guard is asked anew at each tap, so the change takes effect at once.
    guard.allows = true;
    screen.Tap(Here);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Buttons, RestAfterAClickIfToldTo) {
    Button& button = AddButton();
    button.BlockBehaviour = BlockInputBehaviour::WidgetOnly;
    screen.Tap(Here);
    // Comes too soon after the first click and is dropped, not saved up: after 1 s of rest a third
    // tap brings the count to 2, not 3.
    screen.Tap(Here);
    EXPECT_EQ(clicks, 1);
    screen.Run(1);
    screen.Tap(Here);
    EXPECT_EQ(clicks, 2);
}

/// Whichever lies in front gets the touch, whether it belongs to an older or to a newer screen.
TEST_F(Buttons, ShareTheScreenWithNewerOnes) {
    AddButton();
    int newerTaps = 0;
    engine::SceneObject& canvas = engine::SceneObject::Create("Canvas");
    auto& layer = canvas.Add<engine::Canvas>();
    engine::SceneObject& newer = engine::SceneObject::Create("Newer", canvas);
    // Covers Here, so both buttons lie under the same tap and only their order decides.
    newer.MakeTransform<engine::RectTransform>().SetSize({200, 90});
    newer.Add<engine::TapButton>().OnTap(engine::Delegate<void()>::Free([&] { ++newerTaps; }));
    screen.Step();
    screen.Tap(Here);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(newerTaps, 1);
    // Moves the canvas behind the older button, which now gets the tap, while newerTaps stays at
    // 1.
    layer.SetSortingLayer("Background");
    screen.Tap(Here);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(newerTaps, 1);
}

TEST_F(Buttons, ShowTheirPriceAndTheirState) {
    Button& button = AddButton("button_price");
    button.SetPrice(CurrencyType::Coins, 20000);
    EXPECT_EQ(button.GetChildLabel("LabelPrice")->Text(), "20,000");
    // Points have no icon, so the sprite beside the price is hidden.
    button.SetPrice(CurrencyType::Points, 1);
    EXPECT_FALSE(button.GetChildSceneObject("SpritePrice")->IsActive());
    // An empty price removes it altogether, which is not the same as a price of 0.
    button.SetPrice(CurrencyType::Coins, {});
    EXPECT_FALSE(button.HasPrice());

    const auto sprite = [&] { return button.Get<engine::SpriteRenderer>()->Sprite()->name; };
    button.Disable();
    EXPECT_EQ(sprite(), "button_off");
    button.Enable();
    EXPECT_EQ(sprite(), "button_gold");
}

TEST_F(Buttons, TellTheirNewStateWhenTheyAreChecked) {
    // The cast is unchecked and holds only because this template carries a CheckBox.
    auto& box = static_cast<CheckBox&>(AddButton("check_box"));
    std::string seen;
    // Reads the state from inside the callback, which proves that the box changes before its
    // listeners are told.
    box.OnTouched += Button::Callback::Free([&](Button&) { seen += box.IsChecked() ? "on " : "off "; });
    screen.Tap(Here);
    screen.Tap(Here);
    EXPECT_EQ(seen, "on off ");
    // Two taps have left the box off. A touch that slides away must not turn it on.
    screen.Press(Here);
    screen.MoveTo(Elsewhere);
    screen.Release(Elsewhere);
    EXPECT_FALSE(box.IsChecked());
}

class Choice : public OptionButton::IOptionItem {
public:
    explicit Choice(std::string label) : label_(std::move(label)) {}
    engine::Value GetValue() const override { return label_; }
    std::string GetLabel() const override { return label_; }

private:
    std::string label_;
};

TEST_F(Buttons, ChooseFromARow) {
    auto& options = engine::SceneObject::Create("Options").Add<OptionButton>();
    std::string heard;
    options.OnChanged += engine::Delegate<void(int, const OptionButton::Item&)>::Free(
        [&](int, const OptionButton::Item& item) { heard += item->GetLabel(); });
    for (const char* label : {"a", "b", "c"}) options.Add(std::make_shared<Choice>(label));
    EXPECT_EQ(options.SlelectedItem()->GetLabel(), "a");
    // 3 is one past the last of three items. Afterwards "a" is still the choice and has been heard
    // just once.
    options.Select(3);
    EXPECT_EQ(heard, "a");
    // Refuses index 1, so Select(1) leaves the choice at 0 and "b" is never heard.
    options.OnValidateChanged.push_back(
        OptionButton::OnItemValidateChanged::Free([](int index, const OptionButton::Item&) { return index != 1; }));
    options.Select(1);
    EXPECT_EQ(options.SelectedIndex(), 0);
    // Counts back from the first item to the last, index 2, which adds "c".
    options.Select(-1);
    EXPECT_EQ(heard, "ac");
}

TEST_F(Buttons, OfARowThatEndsLeadNowhereFromItsEnds) {
    engine::SceneObject& row = engine::SceneObject::Create("Options");
    for (const char* name : {"ButtonLeft", "ButtonRight"}) engine::SceneObject::Create(name, row).Add<Button>();
    auto& options = row.Add<OptionButton>();
    // Switches cycle off through the engine's type information, looked up by name. The member must
    // exist and be a bool, as neither is checked.
    const engine::Type& type = engine::TypeOf<OptionButton>();
    *static_cast<bool*>(type.FindMember("cycle")->address(type.Cast(&options))) = false;
    const auto isOn = [&](const char* name) { return !options.GetChildButton(name)->Disabled(); };
    for (const char* label : {"a", "b"}) options.Add(std::make_shared<Choice>(label));
    options.Enable(false);
    // An item added while the row is disabled must not switch its buttons on, though there is now
    // more to the right.
    options.Add(std::make_shared<Choice>("c"));
    EXPECT_FALSE(isOn("ButtonRight"));
    options.Enable(true);
    // The first item is chosen: there is a way to the right, but none to the left, as this row
    // doesn't go round.
    EXPECT_TRUE(isOn("ButtonRight"));
    EXPECT_FALSE(isOn("ButtonLeft"));
}

}  // namespace
}  // namespace KestrowLib
