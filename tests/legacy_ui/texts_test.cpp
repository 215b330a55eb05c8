#include <gtest/gtest.h>

#include <set>

#include "client/screens/legacy_ui/texts/discrete_slider.h"
#include "client/screens/legacy_ui/texts/label.h"
#include "client/screens/legacy_ui/texts/loading_bar.h"
#include "client/screens/legacy_ui/texts/number_selector_widget.h"
#include "client/screens/legacy_ui/texts/range_spinner_widget.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using RichTextWidgets::Text;
using RichTextWidgets::TextNumberAnimated;

class Texts : public testing::Test {
protected:
    void Type(const char* text) {
        screen.app.Get<engine::Input>().Type(text);
        screen.Step();
    }
    void Press(engine::Key key) {
        screen.app.Get<engine::Input>().PressKey(key);
        screen.Step();
    }

    /// What only a template sets.
    template <class T>
    static void* FieldOf(T& component, const char* name) {
        const engine::Type& type = engine::TypeOf<T>();
        return type.FindMember(name)->address(type.Cast(&component));
    }

    test_support::GameScreen screen;
    test_support::PackagedTexts texts{"en_GB"};
};

TEST_F(Texts, AreCutAtWholeCharacters) {
    const struct {
        const char* text;
        int limit;
        const char* shown;
    } cases[] = {{"abcdefghijklmnop", 10, "abcdefghij..."},
                 {"abcdefghijklmnop", 11, "abcdefghij..."},
                 {"abcdefghijklmnop", 0, "abcdefghijklmnop"},
                 {"Владимир", 4, "Влад..."},
                 {"a😀b😀", 2, "a..."},
                 {"short", 10, "short"}};
    auto& text = SceneObject::Create("Text").Add<Text>();
    for (const auto& [long_, limit, shown] : cases) {
        text.SetMaxChars(0);
        text.SetText(long_);
        text.SetMaxChars(limit);
        EXPECT_EQ(text.GetText(), shown);
        text.SetText(long_);
        EXPECT_EQ(text.GetText(), shown);
    }
}

TEST_F(Texts, CountFromTheOldNumberToTheNew) {
    auto& number = SceneObject::Create("Number").Add<TextNumberAnimated>();
    int finished = 0;
    number.OnNextValueFinished += engine::Delegate<void()>(number, [&] { ++finished; });
    number.SetNextValue(2);
    screen.Step();
    EXPECT_EQ(number.GetText(), "0") << "the first count";
    number.ForceValue(1000);
    screen.Run(0.2);
    EXPECT_EQ(number.GetText(), "1,000");
    number.SetNextValue(3000);
    screen.Run(0.5);
    const std::string half = number.GetText();
    EXPECT_GT(half, "1,900");
    EXPECT_LT(half, "2,100");
    number.SetNextValue(3000);
    screen.Run(1);
    EXPECT_EQ(number.GetText(), "3,000");
    EXPECT_EQ(finished, 1);
}

/// Panels are filled before they are switched on.
TEST_F(Texts, ThatWereSetBeforeTheirPanelShowsAreThereThen) {
    SceneObject& panel = SceneObject::Create("Panel");
    panel.SetActive(false);
    auto& coins = SceneObject::Create("Coins", panel).Add<TextNumberAnimated>();
    coins.ForceValue(1000);
    auto& prize = SceneObject::Create("Prize", panel).Add<TextNumberAnimated>();
    prize.SetNextValue(50);
    auto& mail = *screen.Add("templates/widgets/text_field", {0, 0}, &panel).Get<RichTextWidgets::TextField>();
    mail.SetText("ada@example.org");
    SceneObject& nameObject = SceneObject::Create("Name", panel);
    auto& nameLabel = nameObject.Add<engine::TextRenderer>();
    nameLabel.SetText("Your name");
    auto& name = nameObject.Add<TextField>();
    name.SetText("Ada");

    panel.SetActive(true);
    screen.Step(2);
    EXPECT_EQ(coins.GetText(), "1,000");
    coins.SetNextValue(2000);
    screen.Step();
    EXPECT_EQ(coins.GetText(), "1,000") << "it counts from there";
    screen.Run(1.2);
    EXPECT_EQ(prize.GetText(), "50");
    EXPECT_EQ(mail.GetText(), "ada@example.org");
    EXPECT_EQ(mail.GetChildLabel("Text")->Text(), "ada@example.org");
    EXPECT_EQ(nameLabel.Text(), "Ada");
    name.SetText("");
    EXPECT_EQ(nameLabel.Text(), "Your name");
}

TEST_F(Texts, AreTypedIntoTheFieldThatWasTapped) {
    auto& field = *screen.Add("templates/widgets/text_field", {0, 0}).Get<RichTextWidgets::TextField>();
    screen.Step(2);
    const auto shown = [&] { return field.GetChildLabel("Text")->Text(); };
    EXPECT_EQ(shown(), "Tap to write");
    EXPECT_EQ(field.GetText(), "");
    Type("lost");
    EXPECT_EQ(field.GetText(), "");

    std::string sent;
    field.RegisterOnSubmitDelegate({field, [&](ITextField& submitted) { sent = submitted.GetText(); }});
    screen.Tap({0, 0});
    EXPECT_TRUE(field.IsKeyboardVisible());
    Type("Hi|");
    Type("😀é");
    EXPECT_EQ(shown(), "Hi|😀é|");
    Press(engine::Key::Backspace);
    Press(engine::Key::Backspace);
    EXPECT_EQ(field.GetText(), "Hi|");
    Press(engine::Key::Left);
    Type("!");
    EXPECT_EQ(shown(), "Hi|!|") << "it is written where the caret is drawn";
    Press(engine::Key::Enter);
    EXPECT_EQ(sent, "Hi|!");
    EXPECT_EQ(field.GetText(), "");
    EXPECT_TRUE(field.IsKeyboardVisible()) << "for the next line";

    field.HideKeyboard();
    screen.Step(2);
    EXPECT_EQ(shown(), "Tap to write") << "again";
    Type("lost");
    EXPECT_EQ(field.GetText(), "");
}

TEST_F(Texts, OfHintsNeverLookTyped) {
    auto& field = *screen.Add("templates/widgets/text_field", {0, 0}).Get<RichTextWidgets::TextField>();
    screen.Step(2);
    const engine::TextRenderer& label = *field.GetChildLabel("Text");
    const engine::Color written{0.8f, 0.2f, 0.2f, 1};
    field.SetTextColor(written);
    EXPECT_EQ(label.Text(), "Tap to write");
    EXPECT_NE(label.Color(), written);
    field.SetText("Ada");
    EXPECT_EQ(label.Color(), written);
    field.SetText("");
    EXPECT_EQ(label.Text(), "Tap to write");
    EXPECT_NE(label.Color(), written);
}

/// Also where the caret's sign is from another font than the letters.
TEST_F(Texts, StandStillWhileTheCaretBlinks) {
    auto& field = *screen.Add("templates/widgets/text_field", {0, 0}).Get<RichTextWidgets::TextField>();
    screen.Step(2);
    field.SetText("مرحبا");
    field.ShowKeyboard();
    screen.Step(2);
    const engine::TextRenderer& label = *field.GetChildLabel("Text");
    const engine::Rect place = label.LocalBounds();
    std::set<int> seen;
    for (int i = 0; i < 20; ++i) {
        screen.Run(0.1);
        seen.insert(label.VisibleLength());
        EXPECT_EQ(label.LocalBounds(), place);
    }
    EXPECT_EQ(seen, (std::set<int>{-1, 5})) << "with the caret and without";
}

TEST_F(Texts, StayInFieldsThatAButtonSends) {
    const char* const popups[] = {"PopupChangeNick", "PopupChangeNicknameGuest", "PopupLogin", "PopupSignUp"};
    int fields = 0;
    for (const char* popup : popups) {
        SceneObject& shown = screen.Add(std::string("Prefabs/Popups/") + popup, {0, 0});
        screen.Step(4);
        for (auto* field : Children::GetAllRecursive<RichTextWidgets::TextField>(shown, true)) {
            ++fields;
            field->ShowKeyboard();
            screen.Step(4);
            Type("Ada");
            Press(engine::Key::Enter);
            EXPECT_EQ(field->GetText(), "Ada") << popup;
            field->HideKeyboard();
            screen.Step(4);
        }
        shown.Destroy();
        screen.Step(2);
    }
    EXPECT_EQ(fields, 5);
}

TEST_F(Texts, OpenTheKeyboardAsSoonAsTheDeviceCan) {
    auto& field = *screen.Add("templates/widgets/text_field", {0, 0}).Get<RichTextWidgets::TextField>();
    field.ShowKeyboard();
    EXPECT_FALSE(field.IsKeyboardVisible());
    screen.Step(4);
    EXPECT_TRUE(field.IsKeyboardVisible());
    Type("a");
    EXPECT_EQ(field.GetText(), "a");
}

/// Somebody who wants to close a chat must not wait for it forever.
TEST_F(Texts, DontWaitForAKeyboardThatNeverSaysThatItIsThere) {
    auto& field = *screen.Add("templates/widgets/text_field", {0, 0}).Get<RichTextWidgets::TextField>();
    screen.Step(4);
    field.Object().Get<KestrowPlugin::MobileInputReceiver>()->OnShow = nullptr;
    field.ShowKeyboard();
    EXPECT_TRUE(field.IsKeyboardChangingVisibility());
    screen.Run(1.5);
    EXPECT_FALSE(field.IsKeyboardChangingVisibility());
}

TEST_F(Texts, OneFieldAtATimeTakesWhatIsTyped) {
    auto& first = *screen.Add("templates/widgets/text_field", {0, 200}).Get<RichTextWidgets::TextField>();
    auto& second = *screen.Add("templates/widgets/text_field", {0, -200}).Get<RichTextWidgets::TextField>();
    screen.Step(2);
    for (int round = 0; round < 2; ++round) {
        screen.Tap({0, 200});
        Type("a");
        screen.Tap({0, -200});
        Type("b");
    }
    EXPECT_EQ(first.GetText(), "aa");
    EXPECT_EQ(second.GetText(), "bb");
    EXPECT_FALSE(first.IsKeyboardVisible());
}

TEST_F(Texts, OlderFieldsShowTheirPlaceholderAgainAndCloseTheKeyboard) {
    SceneObject& object = SceneObject::Create("Name");
    auto& label = object.Add<engine::TextRenderer>();
    label.SetText("Your name");
    auto& field = object.Add<TextField>();
    screen.Step(2);
    field.SetText("ab");
    EXPECT_EQ(label.Text(), "ab");
    field.SetText("");
    EXPECT_EQ(label.Text(), "Your name");
    field.RequestFocus();
    screen.Step(2);
    EXPECT_EQ(label.Text(), "|");
    screen.Tap({0, 500});
    EXPECT_FALSE(field.IsKeyboardVisible());
    EXPECT_EQ(label.Text(), "Your name");
}

TEST_F(Texts, OlderFieldsKeepATextOfWhichTheyShowOneEnd) {
    for (const bool hasEllipsis : {true, false}) {
        SceneObject& object = SceneObject::Create("Name");
        auto& label = object.Add<engine::TextRenderer>();
        auto& field = object.Add<TextField>();
        *static_cast<int*>(FieldOf(field, "maxChars")) = 10;
        *static_cast<bool*>(FieldOf(field, "EndEllipsis")) = hasEllipsis;
        screen.Step(2);
        field.SetText("abcdefghijklmnop");
        EXPECT_EQ(label.Text(), hasEllipsis ? "abcdef... " : "  ...ghijklmnop");
        EXPECT_EQ(field.GetText(), "abcdefghijklmnop");
    }
}

TEST_F(Texts, SpinnersGoThroughTheValuesThatAreAllowed) {
    auto& spinner = *screen.Add("templates/widgets/range_spinner", {0, 0}).Get<RangeSpinnerWidget>();
    screen.Step(2);
    spinner.SetValues({1, 2, 5, 10});
    spinner.NewValueValidator = {spinner, [](std::int64_t value) { return value <= 5; }};
    spinner.TryUpdateMaxPossibleValue();
    EXPECT_EQ(spinner.CurrentValue(), 5);
    const auto isOn = [&](const char* button) { return !spinner.GetChildButton(button)->Disabled(); };
    EXPECT_FALSE(isOn("ButtonRight"));
    EXPECT_TRUE(isOn("ButtonLeft"));
    screen.Tap(*spinner.GetChildSceneObject("ButtonLeft"));
    EXPECT_EQ(spinner.GetChildLabel("LabelValue")->Text(), "2");
    *static_cast<bool*>(FieldOf(spinner, "CycleRight")) = true;
    spinner.TryUpdateMaxPossibleValue();
    EXPECT_TRUE(isOn("ButtonRight"));
    EXPECT_TRUE(spinner.TryStep(true));
    EXPECT_EQ(spinner.CurrentValue(), 1) << "after the highest that is allowed";
    spinner.TryStep(true);
    spinner.NewValueValidator = {spinner, [](std::int64_t) { return false; }};
    EXPECT_FALSE(spinner.TryStep(true));
    EXPECT_EQ(spinner.CurrentValue(), 2);
}

TEST_F(Texts, DiscreteSlidersStopAtTheirValues) {
    auto& slider = SceneObject::Create("Slider").Add<DiscreteSlider>();
    screen.Step(2);
    slider.SetValues({100, 500, 2500});
    slider.SetValue(100);
    EXPECT_EQ(slider.SliderValue(), 100) << "where it stood before";
    slider.SetValues({1, 2, 4});
    slider.SetProgress(0.3f);
    EXPECT_EQ(slider.SliderValue(), 2);
    slider.SetValue(3);
    EXPECT_EQ(slider.SliderValue(), 2);
    slider.SetValue(4);
    EXPECT_EQ(slider.Progress(), 1);
    EXPECT_THROW(slider.SetValues({1}), engine::EngineException);
}

TEST_F(Texts, LoadingBarsSayHowFarItIs) {
    SceneObject& object = SceneObject::Create("Bar");
    auto& label = SceneObject::Create("LoadingProgressLabel", object).Add<engine::TextRenderer>();
    auto& bar = object.Add<UI::Widgets::LoadingBar>();
    bar.UpdateProgress(1.7f);
    EXPECT_EQ(label.Text(), "100%");
}

TEST_F(Texts, WheelsComeFromTheirTemplate) {
    const auto made = UI::Widgets::NumberSelectorWidget::CreateWidget({0, 999}, &SceneObject::Create("Ticket"));
    screen.Step(3);
    const auto* selector = screen.app.Scenes().FindFirst<UI::Widgets::NumberSelectorWidget>();
    ASSERT_TRUE(selector);
    EXPECT_EQ(selector->Value(), 123);
    EXPECT_EQ(selector->Object().Parent()->Name(), "Ticket");
    selector->Object().Destroy();

    // The popup is closed before it comes.
    SceneObject& closed = SceneObject::Create("Ticket");
    const auto late = UI::Widgets::NumberSelectorWidget::CreateWidget({0, 999}, &closed);
    closed.DestroyNow();
    screen.Step(3);
    EXPECT_TRUE(late.IsDone());
    EXPECT_FALSE(screen.app.Scenes().FindFirst<UI::Widgets::NumberSelectorWidget>());
}

TEST_F(Texts, WheelsKeepTheirNumberWithinTheInterval) {
    auto& selector =
        *screen.Add("templates/widgets/numberselectorwidget", {0, 0}).Get<UI::Widgets::NumberSelectorWidget>();
    screen.Step(2);
    const auto turn = [&](int wheel, int digit) {
        selector.GetChildWidget<OptionButton>("number_" + std::to_string(wheel))->Select(digit);
        return selector.Value();
    };
    selector.Init({0, 99999});
    EXPECT_EQ(selector.Value(), 12345);
    EXPECT_EQ(turn(0, 0), 2345);
    selector.Init({-5, 50});
    screen.Step();
    EXPECT_EQ(turn(0, 9), 12);
    selector.Init({95, 99});
    screen.Step();
    EXPECT_EQ(turn(0, 9), 92) << "it has to get there wheel by wheel";
    EXPECT_EQ(turn(1, 7), 97);
    EXPECT_EQ(turn(1, 1), 97);
    selector.Init({0, std::numeric_limits<int>::max()});
    screen.Step();
    EXPECT_EQ(turn(0, 9), 1234567890);
}

}  // namespace
}  // namespace KestrowLib
