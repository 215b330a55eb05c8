#include <gtest/gtest.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/screens/legacy_ui/controls/slider.h"
#include "client/screens/legacy_ui/controls/tab_widget.h"
#include "client/screens/legacy_ui/input/input_events.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "tests/legacy_ui/sample_list.h"
#include "tests/support/random_fingers.h"

namespace KestrowLib {
namespace {

using engine::Vec2;
using test_support::NameList;

/// Notes what the finger does on it.
class Notebook : public Widget {
public:
    static void Describe(engine::ClassBuilder<Notebook>& type) { type.Base<Widget>(); }
    std::string notes;
    bool letsGo = false;

protected:
    void OnTouchBegan(const UITypes::InputData& data) override {
        Widget::OnTouchBegan(data);
        notes += "began ";
    }
    bool OnTouchLongPress(const UITypes::InputData& data) override {
        Widget::OnTouchLongPress(data);
        notes += "long ";
        return letsGo;
    }
    void OnTouchEnded(const UITypes::InputData& data) override {
        Widget::OnTouchEnded(data);
        notes += "ended ";
    }
};

class Touches : public testing::Test {
protected:
    Touches() { screen.Step(); }
    ~Touches() override { EXPECT_EQ(screen.errors, std::vector<std::string>()); }

    Button& AddButton(Vec2 place, int& clicks) {
        auto& button = *screen.Add("templates/widgets/button_gold", place).Get<Button>();
        button.OnTouched += Button::Callback::Free([&clicks](Button&) { ++clicks; });
        screen.Step(2);
        return button;
    }
    /// From the list's first row to another one.
    bool Scrolls(NameList& list) {
        const std::string first = list.First().Data()->name;
        const Vec2 place = list.Transform().Position().Xy() + Vec2{-150, 0};
        for (int i = 0; i < 6; ++i) {
            screen.Press(place + Vec2{0, -200});
            for (int step = 1; step < 8; ++step) screen.MoveTo(place + Vec2{0, -200 + 60.f * float(step)});
            screen.Release(place + Vec2{0, 220});
        }
        return list.First().Data()->name != first;
    }

    test_support::GameScreen screen{270, 480};  // quickly drawn
};

TEST_F(Touches, AreLongOnce) {
    engine::SceneObject& object = screen.Add("templates/widgets/list_row", {});
    auto& notebook = object.Add<Notebook>();
    screen.Run(0.3);
    screen.Press({});
    screen.Run(0.4);
    EXPECT_EQ(notebook.notes, "began ");
    screen.Run(1);
    EXPECT_EQ(notebook.notes, "began long ");
    screen.Release({});
    EXPECT_EQ(notebook.notes, "began long ended ");
    notebook.notes.clear();
    notebook.letsGo = true;
    screen.Press({});
    screen.Run(1);
    screen.Release({});
    EXPECT_EQ(notebook.notes, "began long ");
}

/// Asked whether a widget may have a touch, it says so much later.
struct SlowJudge : virtual engine::Tracked {
    SlowJudge() { Events::GlobalEventManager::AddListener<&SlowJudge::OnTouch>(this); }
    void OnTouch(const HandleInputValidateEvent& event) { question = event; }
    std::optional<HandleInputValidateEvent> question;
};

TEST_F(Touches, HeedNoLateAnswer) {
    auto& notebook = screen.Add("templates/widgets/list_row", {}).Add<Notebook>();
    screen.Run(0.3);
    const SlowJudge judge;
    screen.Press({});
    ASSERT_TRUE(judge.question);
    judge.question->Validate(true);
    EXPECT_EQ(notebook.notes, "");
    screen.Release({});
}

TEST_F(Touches, OfADoubleTapNeverMeanWhatTheFirstHasUncovered) {
    int below = 0, above = 0;
    AddButton({}, below);
    Button& cover = AddButton({}, above);
    cover.OnTouched += Button::Callback::Free([](Button& button) { button.Object().SetActive(false); });
    for (int tap = 0; tap < 2; ++tap) {
        screen.Press({});
        screen.Release({});
        screen.Run(0.2);
    }
    screen.Run(0.3);
    EXPECT_EQ(above, 1);
    EXPECT_EQ(below, 0);
    screen.Tap({});
    EXPECT_EQ(below, 1);
}

TEST_F(Touches, BelongToTheFirstFinger) {
    int first = 0, second = 0;
    const Button& held = AddButton({-150, 0}, first);
    AddButton({150, 0}, second);
    screen.Press({-150, 0}, 0);
    screen.Press({150, 0}, 1);
    EXPECT_TRUE(held.Selected());
    screen.Release({150, 0}, 1);
    screen.Release({-150, 0}, 0);
    screen.Run(0.3);
    EXPECT_EQ(first, 1);
    EXPECT_EQ(second, 0);
    screen.Tap({150, 0});
    EXPECT_EQ(second, 1);
}

/// The list is dragged, and a question comes up in front of it.
TEST_F(Touches, LeaveNoListBehindThatDoesNotMove) {
    NameList& list = NameList::Add(screen, 200);
    screen.Press({-150, -200});
    for (int i = 1; i < 8; ++i) screen.MoveTo({-150, -200 + 20.f * float(i)});
    EXPECT_TRUE(list.IsDragging());
    Node::ShowDialog("Title", "Text", {}, {.locale = false});
    screen.Run(0.6);
    EXPECT_FALSE(list.IsDragging());
    screen.Release({-150, 0});
    const auto* question = Node::FindPopup<PopupGeneric>();
    ASSERT_TRUE(question);
    screen.Tap(question->ButtonAccept()->Object());
    screen.Run(0.6);
    EXPECT_TRUE(Scrolls(list));
}

/// Whatever the player does: no popup that can't be closed, no button that doesn't click, no list that doesn't move.
TEST_F(Touches, OfAnyKindLeaveEverythingUsable) {
    int clicks = 0;
    NameList& list = NameList::Add(screen, 10'000);
    list.Transform().SetLocalScale({0.6f, 0.6f, 1});
    Button& button = AddButton({-200, 520}, clicks);
    screen.Add("templates/widgets/slider", {0, 420}).Get<Slider>();
    screen.Add("templates/widgets/check_box", {200, 520});
    screen.Add("templates/widgets/text_field", {0, -450});
    screen.Add("templates/widgets/tabs", {0, -560});
    engine::Random random(5);
    test_support::RandomFingers fingers(7);
    for (int frame = 0; frame < 2400; ++frame) {
        fingers.Step();
        const int wish = random.Below(600);
        if (wish == 0) Node::ShowMessage("Hello", {.title = "Title"});
        if (wish == 1) Node::ShowDialog("Title", "Text", {}, {.locale = false});
        if (wish == 2) Node::ShowErrorMessage("Wrong", FeedbackType::Error, false);
        screen.Step();
    }
    fingers.LetGo();
    screen.Run(1);
    for (int i = 0; i < 20 && !PopupStack::Current().popups.empty(); ++i) {
        Popup* const top = PopupStack::Current().popups.back().Get();
        const Button* const close = top->GetChildButton("ButtonClose");
        screen.Tap(close ? close->Transform().Position().Xy() : Vec2{0, 600});
        screen.Run(0.6);
    }
    EXPECT_TRUE(PopupStack::Current().popups.empty());
    clicks = 0;
    screen.Tap(button.Object());
    EXPECT_EQ(clicks, 1);
    list.ScrollToBegin();
    screen.Step(2);
    EXPECT_TRUE(Scrolls(list));
}

}  // namespace
}  // namespace KestrowLib
