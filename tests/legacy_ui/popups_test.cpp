#include <gtest/gtest.h>

#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_loading.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/popups/popup_update_version.h"
#include "client/servers/settings/prefs.h"
#include "engine/files/preferences.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::Vec2;

constexpr Vec2 Beside{0, 600};  // no popup is so high

class Popups : public testing::Test {
protected:
    Popups() { screen.Step(2); }

    template <class T>
    T* Open(const char* tag = "") {
        Node::OpenPopup<T>({}, {}, tag);
        screen.Run(0.6);
        return Node::FindPopup<T>(tag);
    }
    static int Count() { return int(PopupStack::Current().popups.size()); }
    Vec2 SizeInPixels(const Popup& popup) {
        const auto& place = static_cast<const engine::RectTransform&>(popup.Transform());
        const float pixel =
            engine::Camera::Main()->WorldView().height / float(screen.app.Get<engine::Screen>().Height());
        return place.Size() * (place.WorldScale().y / pixel);
    }

    test_support::GameScreen screen{270, 480};  // quickly drawn
};

TEST_F(Popups, LieOneAboveTheOtherAndCloseFromTheTop) {
    Node::ShowMessage("one", {.popupTag = "1"});
    screen.Run(0.6);
    Node::ShowDialog("Two", "two", {}, {.locale = false, .popupTag = "2"});
    screen.Run(0.6);
    Node::ShowErrorMessage("three", FeedbackType::Error, false);
    screen.Run(0.6);
    ASSERT_EQ(Count(), 3);
    const auto* message = Node::FindPopup<PopupSystem>();
    auto* question = Node::FindPopup<PopupGeneric>();
    EXPECT_GT(question->DefaultZ(), message->DefaultZ());
    EXPECT_GT(Node::FindPopup<PopupError>()->DefaultZ(), question->DefaultZ());

    // The tap is for the highest one only, wherever it is.
    screen.Tap(question->ButtonAccept()->Object());
    screen.Run(0.5);
    ASSERT_EQ(Count(), 2);
    EXPECT_FALSE(question->IsClosing());
    screen.Tap(question->ButtonAccept()->Object());
    screen.Run(0.5);
    EXPECT_EQ(Count(), 1);
    Node::CloseMesssage("1");
    screen.Run(0.5);
    EXPECT_EQ(Count(), 0);
    EXPECT_EQ(PopupStack::Current().depth, 0);
    EXPECT_TRUE(screen.errors.empty()) << screen.errors.front();
}

/// It is drawn in front of a window that was still loading when it came.
TEST_F(Popups, LetAQuestionBeAnsweredInFrontOfOneThatOpensLater) {
    Node::ShowDialog("Title", "Text", {}, {.locale = false});
    screen.Run(0.6);
    const auto lower = [](PopupLoading& popup) {
        Extensions::MiscExt::SetSortingLayerRecursively(popup, "Game popups");
    };
    Node::OpenPopup<PopupLoading>(NodePopups::PopupLoaded<PopupLoading>::Free(lower));
    screen.Run(0.6);
    ASSERT_EQ(Count(), 2);
    screen.Tap(Node::FindPopup<PopupGeneric>()->ButtonAccept()->Object());
    screen.Run(0.5);
    EXPECT_FALSE(Node::FindPopup<PopupGeneric>());
    EXPECT_TRUE(Node::FindPopup<PopupLoading>());
}

TEST_F(Popups, AreAsHighAsTheirTextsNeed) {
    const auto heightWith = [this](const std::string& text) {
        Node::ShowErrorMessage(text, FeedbackType::Error, false);
        screen.Run(0.6);
        auto& popup = *Node::FindPopup<PopupError>();
        const float height = popup.Transform().AsRect()->Size().y;
        popup.Close();
        screen.Run(0.5);
        return height;
    };
    const float usual = heightWith("The table is gone.");
    EXPECT_EQ(heightWith("The table is gone. Nothing is lost, and there are others."), usual);
    std::string words;
    for (int i = 0; i < 100; ++i) words += "Nothing ";
    EXPECT_GT(heightWith(words), usual * 1.3f);
}

TEST_F(Popups, OfThisGameMayBeThoseOfAllGames) {
    EXPECT_TRUE(NamedPopups().Open({.popup = "PopupError", .ofThisGame = true}));
    screen.Run(0.6);
    EXPECT_EQ(Count(), 1);
    EXPECT_TRUE(screen.errors.empty()) << screen.errors.front();
}

/// Nobody could close it, and none with its tag came any more.
TEST_F(Popups, DoNotStayWhenTheyCannotBeSetUp) {
    int closed = 0;
    const auto fail = [](PopupError&) { throw std::runtime_error("The server's data make no sense"); };
    Node::OpenPopupUnique<PopupError>(NodePopups::PopupLoaded<PopupError>::Free(fail),
                                      Popup::Callback::Free([&](Popup&) { ++closed; }));
    screen.Run(0.1);
    EXPECT_EQ(Count(), 0);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(screen.errors.size(), 1u);
    EXPECT_TRUE(Node::OpenPopupUnique<PopupError>());
}

/// They stayed, or left the screen dark.
TEST_F(Popups, ComeAndGoAlsoWhenThoseWhoListenFail) {
    const auto fail = Popup::Callback::Free([](Popup&) { throw std::runtime_error("Listener"); });
    const auto setUp = [fail](PopupGeneric& popup) {
        popup.Closable = true;
        popup.OnOpen += fail;
        popup.OnClosed += fail;
    };
    for (const bool isDestroyed : {false, true}) {
        Node::OpenPopup<PopupGeneric>(NodePopups::PopupLoaded<PopupGeneric>::Free(setUp), fail);
        screen.Run(0.6);
        auto* const popup = Node::FindPopup<PopupGeneric>();
        ASSERT_TRUE(popup && popup->Dim());
        const engine::Ref<engine::SceneObject> shade = popup->Dim();
        if (isDestroyed)
            popup->Object().Destroy();
        else
            screen.Tap(Beside);
        screen.Run(0.6);
        EXPECT_EQ(Count(), 0);
        EXPECT_EQ(PopupStack::Current().visibleCount, 0);
        EXPECT_FALSE(shade);
    }
    auto& inView = *screen.Add(PopupRequest().root + "/PopupGeneric", {}).Get<PopupGeneric>();
    inView.OnOpen += fail;
    inView.OpenInView();
    EXPECT_TRUE(inView.IsInputEnabled());
}

/// They were tiny on phones that lie. One that is too high for them is as high as the screen.
TEST_F(Popups, AreAsLargeWhenThePhoneLies) {
    auto& size = screen.app.Get<engine::Screen>();
    const PopupGeneric* question = nullptr;
    for (const bool lies : {false, true, false}) {  // also for one that is open when the phone is turned
        size.Set(lies ? 480 : 270, lies ? 270 : 480, 0);
        if (!question) {
            Node::ShowDialog("Title", "Text", {}, {.locale = false});
            screen.Run(0.6);
            question = Node::FindPopup<PopupGeneric>();
        }
        screen.Run(0.1);
        EXPECT_NEAR(SizeInPixels(*question).x, 600 * 0.375, 1) << lies;
    }
    size.Set(480, 270, 0);
    static_cast<engine::RectTransform&>(question->Transform()).SetSizeDelta({600, 1100});
    size.Set(481, 270, 0);
    screen.Run(0.1);
    EXPECT_LT(SizeInPixels(*question).y, 270);
}

TEST_F(Popups, FitTheScreenAlsoWhenItIsTurnedWhileTheyCome) {
    auto& size = screen.app.Get<engine::Screen>();
    size.Set(480, 270, 0);
    screen.Step(2);
    Node::ShowDialog("Title", "Text", {}, {.locale = false});
    screen.Run(0.15);
    const PopupGeneric& question = *Node::FindPopup<PopupGeneric>();
    ASSERT_TRUE(question.IsOpening());
    size.Set(270, 480, 0);
    screen.Run(0.6);
    EXPECT_NEAR(SizeInPixels(question).x, 600 * 0.375, 1);
}

TEST_F(Popups, TellWhichButtonWasPressed) {
    std::vector<DialogResult> results;
    const auto note = Node::OnResult::Free([&](DialogResult result) { results.push_back(result); });
    for (const DialogResult wanted : {DialogResult::Accept, DialogResult::Cancel, DialogResult::Close}) {
        Node::ShowDialog("Title", "Text", note, {.locale = false});
        screen.Run(0.6);
        const auto* popup = Node::FindPopup<PopupGeneric>();
        ASSERT_TRUE(popup);
        screen.Tap((wanted == DialogResult::Accept   ? popup->ButtonAccept()
                    : wanted == DialogResult::Cancel ? popup->ButtonCancel()
                                                     : popup->ButtonClose())
                       ->Object());
        screen.Run(0.5);
        EXPECT_EQ(Count(), 0);
    }
    EXPECT_EQ(results, (std::vector{DialogResult::Accept, DialogResult::Cancel, DialogResult::Close}));
}

/// A double tap on "Buy" bought twice.
TEST_F(Popups, GiveOneAnswerToAHastyFinger) {
    int answers = 0;
    Node::ShowDialog("Buy", "Really?", Node::OnResult::Free([&](DialogResult) { ++answers; }), {.locale = false});
    screen.Run(0.6);
    const Vec2 button = Node::FindPopup<PopupGeneric>()->ButtonAccept()->Transform().Position().Xy();
    for (int tap = 0; tap < 3; ++tap) {
        screen.Press(button);
        screen.Step(2);
        screen.Release(button);
        screen.Run(0.14);
    }
    screen.Run(0.6);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(Count(), 0);
}

/// When the answer comes at once, the loading popup and its shade went on coming until they were gone all of a sudden.
TEST_F(Popups, TurnBackWhenTheyAreClosedWhileTheyCome) {
    Node::ShowLoading();
    screen.Run(0.2);
    const engine::Ref<PopupLoading> popup = Node::FindPopup<PopupLoading>();
    ASSERT_TRUE(popup);
    const engine::Ref<engine::SceneObject> shade = popup->Dim();
    ASSERT_TRUE(shade);
    const auto darkness = [&] { return shade->Get<engine::Renderer>()->Alpha(); };
    float opacity = popup->GetOpacity(), dark = darkness();
    EXPECT_GT(opacity, 0);
    EXPECT_LT(opacity, 0.4f);
    Node::CloseLoading();
    for (int frame = 0; popup && frame < 30; ++frame) {
        screen.Step();
        if (!popup || !shade) break;
        EXPECT_LE(popup->GetOpacity(), opacity + 1e-3f);
        EXPECT_LE(darkness(), dark + 1e-3f);
        opacity = popup->GetOpacity();
        dark = darkness();
    }
    EXPECT_FALSE(popup);
    EXPECT_EQ(Count(), 0);
}

TEST_F(Popups, CloseByTheBackKeyAndBeside) {
    auto* lower = Open<PopupLoading>("lower");
    auto* upper = Open<PopupLoading>("upper");
    upper->Closable = lower->Closable = true;
    EXPECT_TRUE(WidgetContainer::OfferBackButton());
    EXPECT_TRUE(upper->IsClosing());
    EXPECT_FALSE(lower->IsClosing());
    screen.Run(1);

    screen.Press({0, 0});  // from inside to outside is no tap beside it
    screen.MoveTo(Beside);
    screen.Release(Beside);
    EXPECT_FALSE(lower->IsClosing());
    screen.Tap(Beside);
    EXPECT_TRUE(lower->IsClosing());
    screen.Run(1);
    EXPECT_EQ(Count(), 0);
}

/// With a cross the back key is the cross, without one it does nothing.
TEST_F(Popups, ThatWantAnAnswerTakeTheBackKeyAsTheirCross) {
    for (const bool hasCross : {false, true}) {
        bool isAccepted = true;
        Node::ShowMessage("Link your account",
                          {.onAccept = engine::Delegate<void(bool)>::Free([&](bool accepts) { isAccepted = accepts; }),
                           .hasCloseButton = hasCross});
        screen.Run(1);
        EXPECT_TRUE(WidgetContainer::OfferBackButton());
        screen.Run(1);
        EXPECT_EQ(isAccepted, !hasCross);
        EXPECT_EQ(Count(), hasCross ? 0 : 1);
        for (Popup* const popup : Node::FindPopups<Popup>()) popup->Close();
        screen.Run(1);
    }
}

/// What has to be read stays until the game takes it away.
TEST_F(Popups, StayWhenTheyAreModal) {
    const engine::Ref<PopupError> error(Open<PopupError>());
    for (const bool isModal : {true, false}) {
        error->SetModal(isModal);
        for (const Vec2 point : {Beside, Vec2{0, 0}}) screen.Tap(point);
        EXPECT_EQ(!error || error->IsClosing(), !isModal);
    }
}

/// Whoever taps twice hasn't seen yet what the first tap has brought.
TEST_F(Popups, TellWhatWentWrongAlsoToHastyFingers) {
    Node::ShowErrorMessage("The server refuses", FeedbackType::Error, false);
    screen.Run(0.1);
    const engine::Ref<PopupError> error(Node::FindPopup<PopupError>());
    screen.Tap(Beside);
    EXPECT_TRUE(error && !error->IsClosing());
    screen.Tap(Beside);
    EXPECT_TRUE(!error || error->IsClosing());
}

/// The player presses one of its buttons and thinks better of it.
TEST_F(Popups, StayForAFingerThatSlidesOffThem) {
    auto* lower = Open<PopupLoading>("lower");
    lower->Closable = true;
    screen.Press(Beside);
    Open<PopupLoading>("upper");  // takes the finger away
    screen.Release(Beside);
    Node::ClosePopup<PopupLoading>("upper");
    screen.Run(1);
    ASSERT_EQ(Count(), 1);
    screen.Press({0, 0});
    screen.MoveTo(Beside);
    screen.Release(Beside);
    EXPECT_FALSE(lower->IsClosing());
}

/// A question that replaces another with the same tag, and a message that is closed while it is still on its way.
TEST_F(Popups, AreThereOnceForEachTag) {
    Node::ShowMessage("a", {.popupTag = "x"});
    Node::ShowMessage("b", {.popupTag = "x"});
    Node::ShowMessage("c", {.popupTag = "y"});
    screen.Run(0.6);
    EXPECT_EQ(Count(), 2);
    Node::ClosePopup<PopupSystem>();
    screen.Run(0.6);
    EXPECT_EQ(Count(), 0);

    Node::ShowLoading({.popupTag = "z"});
    Node::CloseLoading();
    EXPECT_TRUE(Node::IsLoadingShown());
    Node::CloseLoading("z");
    screen.Run(1.2);
    EXPECT_FALSE(Node::IsLoadingShown());
    EXPECT_EQ(Count(), 0);
}

TEST_F(Popups, WaitWhileSomethingMustNotBeInterrupted) {
    Node::StartQueuingPopups();
    for (const char* tag : {"1", "2", "3"}) EXPECT_TRUE(Node::OpenPopup<PopupError>({}, {}, tag));
    screen.Step(5);
    EXPECT_EQ(Count(), 0);
    Node::StopQueuingPopups();
    Node::StartQueuingPopups();  // quiet again after the first one
    screen.Step(5);
    EXPECT_EQ(Count(), 1);
    Node::StartDiscardingPopups();
    EXPECT_FALSE(Node::OpenPopup<PopupError>());
    Node::StopDiscardingPopups();
    screen.Step(5);
    EXPECT_EQ(Count(), 3);
}

/// What was closed before it had its turn is no longer wanted.
TEST_F(Popups, DontComeWhenTheyWereClosedWhileTheyWaited) {
    Node::StartQueuingPopups();
    Node::ShowLoading({.popupTag = "a"});
    Node::ShowLoading({.popupTag = "b"});
    Node::ShowMessage("message", {.popupTag = "a"});
    Node::CloseLoading("a");
    Node::StopQueuingPopups();
    screen.Run(1);
    EXPECT_FALSE(Node::FindPopup<PopupLoading>("a"));
    EXPECT_TRUE(Node::FindPopup<PopupLoading>("b"));
    EXPECT_TRUE(Node::FindPopup<PopupSystem>("a"));
}

/// Those that wait until nothing else is seen may be closed, or go with their scene, before that.
TEST_F(Popups, MayGoBeforeTheyHaveTheirTurn) {
    const auto* const first = Open<PopupLoading>();
    for (const bool isClosed : {true, false}) {
        Popup& waiting = engine::SceneObject::Create("Waiting").Add<PopupLoading>();
        waiting.IsStackable = true;
        waiting.PreInit();
        waiting.Open();
        screen.Step(2);
        EXPECT_FALSE(waiting.IsActive());
        isClosed ? waiting.Close() : waiting.Object().Destroy();
        screen.Step(3);
        EXPECT_EQ(Count(), 1);
    }
    EXPECT_FALSE(first->IsClosing());
    EXPECT_EQ(PopupStack::Current().visibleCount, 1);
}

/// However many there have been since the screen was free of them last.
TEST_F(Popups, LieAboveTheOneBefore) {
    const auto open = [] {
        Popup& popup = engine::SceneObject::Create("Popup").Add<PopupLoading>();
        popup.PreInit();
        return engine::Ref<Popup>(&popup);
    };
    auto last = open();
    for (int i = 0; i < 70; ++i) {
        auto next = open();
        ASSERT_GT(next->DefaultZ(), last->DefaultZ()) << "popup " << i + 2;
        if (i > 33) last->Object().DestroyNow();
        last = next;
    }
}

/// An error that comes while a finger rests on the screen has to be read first.
TEST_F(Popups, DontHeedAFingerThatWasThereBefore) {
    screen.Press(Beside);
    Node::ShowErrorMessage("wrong", FeedbackType::Error, false);
    screen.Run(1);
    screen.MoveTo({10, 610});
    screen.Release({10, 610});
    screen.Run(0.5);
    EXPECT_EQ(Count(), 1);
    screen.Tap(Beside);
    screen.Run(0.5);
    EXPECT_EQ(Count(), 0);
}

TEST_F(Popups, AskAlsoWithoutAScene) {
    std::string heard;
    const auto onPressed = [&](NativeDialog&, engine::TapButton&, int index) {
        heard += std::to_string(index);
        return index == 0;
    };
    NativeDialog::ShowDialog(NativeDialog::DialogLayouts::Horizontal, "Title", "Text",
                             NativeDialog::Callback::Free(onPressed),
                             engine::Delegate<void()>::Free([&] { heard += "closed"; }), {"Yes", "No"});
    screen.Step(2);
    EXPECT_TRUE(NativeDialog::IsShowing());
    screen.Tap({-138, -128});
    EXPECT_EQ(heard, "1");
    screen.Tap({138, -128});
    EXPECT_EQ(heard, "10closed");
    EXPECT_FALSE(NativeDialog::IsShowing());

    for (const auto& buttons : std::vector<std::vector<std::string>>{{"OK"}, {"OK", ""}}) {
        NativeDialog::ShowDialog(NativeDialog::DialogLayouts::Horizontal, "Title", "Text", {}, {}, buttons);
        screen.Step(2);
        screen.Tap({0, -128});
        EXPECT_FALSE(NativeDialog::IsShowing()) << "the only button stands in the middle";
    }
}

/// Also after the device has ended the program, which was only in the background.
TEST_F(Popups, AskNoMoreWhenThePlayerHasSaidSo) {
    int runs = 0;
    const auto ask = [&] {
        Node::CheckReminderAndRun("Really?", "sell", engine::Delegate<void()>::Free([&] { ++runs; }));
        screen.Run(0.6);
        return Node::FindPopup<PopupSystem>();
    };
    const auto isKept = [] {
        Prefs::Save();
        return engine::Preferences().Has("game.reminder.key.sell");
    };
    Node::ForgetReminder("sell");
    for (const bool isTicked : {false, true}) {
        const PopupSystem* const question = ask();
        ASSERT_TRUE(question);
        if (!isTicked) screen.Tap(question->GetChildCheckBox("CheckBoxRemember")->Object());
        screen.Tap(question->GetChildButton("ButtonBuy")->Object());
        screen.Run(0.5);
        EXPECT_EQ(isKept(), isTicked);
    }
    EXPECT_FALSE(ask());
    EXPECT_EQ(runs, 3);
    Node::ForgetReminder("sell");
    EXPECT_FALSE(isKept());
}

TEST_F(Popups, OfAnOldVersionOnlyLeadOut) {
    auto* popup = Open<PopupUpdateVersion>();
    popup->Init();
    screen.Tap(Beside);
    screen.Run(0.5);
    ASSERT_EQ(Count(), 1);
    EXPECT_FALSE(engine::Application::Current().IsQuitting());
    screen.Tap(popup->GetChildButton("ButtonExit")->Object());
    screen.Run(0.1);
    EXPECT_TRUE(engine::Application::Current().IsQuitting());
}

}  // namespace
}  // namespace KestrowLib
