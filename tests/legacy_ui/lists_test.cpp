#include <gtest/gtest.h>

#include "client/screens/legacy_ui/lists/page_snapper.h"
#include "client/screens/legacy_ui/lists/scroll_zone.h"
#include "tests/legacy_ui/sample_list.h"
#include "tests/support/allocations.h"

namespace KestrowLib {
namespace {

using engine::Vec2;
using test_support::NameList;

class Lists : public testing::Test {
protected:
    Lists() { screen.Step(); }

    void Drag(Vec2 from, Vec2 to, int frames) {
        screen.Press(from);
        for (int i = 1; i <= frames; ++i) screen.MoveTo(from + (to - from) * (float(i) / float(frames)));
        screen.Release(to);
    }

    test_support::GameScreen screen{270, 480};  // quickly drawn
};

TEST_F(Lists, ShowManyItemsWithFewRows) {
    NameList& list = NameList::Add(screen, 1000);
    EXPECT_EQ(list.First().Data()->name, "Friend 0");
    for (int i = 0; i < 40; ++i) {
        Drag({-150, -200}, {-150, 300}, 6);
        screen.Run(0.2);
        ASSERT_LE(list.GetListElementViews().size(), 14u);
    }
    EXPECT_GT(list.StartDataIdx(), 100);
    int item = list.StartDataIdx();
    for (const auto* row : list.GetListElementViews())
        EXPECT_EQ(static_cast<const test_support::NameRow*>(row)->Data()->name, "Friend " + std::to_string(++item));
}

TEST_F(Lists, ReachBothEndsAndSpringBack) {
    NameList& list = NameList::Add(screen, 50);
    const float top = list.First().Transform().Position().y;
    screen.Press({-150, 0});
    for (int i = 1; i <= 20; ++i) screen.MoveTo({-150, -10.f * float(i)});
    EXPECT_LT(list.First().Transform().Position().y, top - 50);
    screen.Run(0.2);
    screen.Release({-150, -200});
    screen.Run(1);
    EXPECT_NEAR(list.First().Transform().Position().y, top, 2);

    list.ScrollToEnd();
    screen.Run(0.5);
    EXPECT_EQ(list.Last().Data()->name, "Friend 49");
    EXPECT_NEAR(list.Last().GetMaxBounds().Min().y, list.GetViewRectBounds().Min().y, 2);
    list.ScrollToBegin();
    screen.Run(0.5);
    EXPECT_EQ(list.First().Data()->name, "Friend 0");
    EXPECT_NEAR(list.First().Transform().Position().y, top, 2);
}

TEST_F(Lists, FollowTheirData) {
    NameList& list = NameList::Add(screen, 50);
    list.ScrollToEnd();
    screen.Step(2);
    const auto names = std::dynamic_pointer_cast<test_support::NamedList>(list.GetData());
    names->RemoveAll(
        [&](const test_support::Named& each) { return each.name != "Friend 3" && each.name != "Friend 4"; });
    names->NotifyChanged();
    screen.Run(1);
    ASSERT_EQ(list.GetListElementViews().size(), 2u);
    EXPECT_EQ(list.First().Data()->name, "Friend 3");
    names->Add(std::make_shared<test_support::Named>("New"));
    list.ShowLastDataInView();
    screen.Run(0.5);
    EXPECT_EQ(list.Last().Data()->name, "New");
    names->Clear();
    names->NotifyChanged();
    screen.Run(0.5);
    EXPECT_TRUE(list.GetListElementViews().empty());
    list.ScrollToEnd();
    list.UpdateListBackward(3);
    names->AddRange(test_support::MakeNames(50)->GetListData());
    names->NotifyChanged();
    screen.Run(0.5);
    EXPECT_EQ(list.First().Data()->name, "Friend 0") << "new ones are read from their beginning";
}

/// As the lines of a chat: each has its own height, and older ones are fetched while the player reads.
TEST_F(Lists, KeepWhatIsSeenWhereItIsWhenItemsComeOrGo) {
    NameList& list = NameList::Add(screen, 60);
    const auto names = std::dynamic_pointer_cast<test_support::NamedList>(list.GetData());
    const auto vary = [](const test_support::NamedList::Items& items) {
        for (std::size_t i = 0; i < items.size(); ++i) items[i]->height = 60 + float(i * 37 % 140);
    };
    vary(names->GetListData());
    list.ScrollToBegin();
    for (int i = 0; i < 5; ++i) Drag({-150, -200}, {-150, 250}, 8);
    screen.Press({-150, 0});  // it stops
    screen.Release({-150, 0});
    screen.Step();
    const auto seen = [&list] {
        for (auto* row : list.GetListElementViews())
            if (row->GetVisibilityRangeType() == UITypes::VisibilityRangeType::Visible)
                return std::pair(static_cast<test_support::NameRow*>(row)->Data()->name, row->Transform().Position().y);
        return std::pair(std::string(), 0.f);
    };
    const auto [name, place] = seen();
    ASSERT_NE(name, "Friend 0");

    auto older = test_support::MakeNames(100)->GetListData();
    for (const auto& each : older) each->name = "Older " + each->name;
    vary(older);
    names->InsertRange(0, older);
    names->NotifyChanged();
    screen.Run(0.5);
    EXPECT_EQ(seen(), std::pair(name, place));
    names->RemoveAll([](const test_support::Named& each) { return each.name.ends_with("1"); });
    names->NotifyChanged();
    screen.Run(0.5);
    EXPECT_EQ(seen(), std::pair(name, place));

    // They lie one below the other without gaps, however far the player goes back.
    for (int i = 0; i < 30; ++i) {
        Drag({-150, -200}, {-150, i % 3 ? -390.f : 250.f}, 8);
        screen.Run(0.3);
        const auto rows = list.GetListElementViews();
        for (std::size_t row = 1; row < rows.size(); ++row) {
            if (!rows[row - 1]->IsActive() || !rows[row]->IsActive()) continue;
            ASSERT_NEAR(rows[row - 1]->GetMaxBounds().Min().y - rows[row]->GetMaxBounds().Max().y, 12, 0.5);
        }
    }
}

/// Friends go offline while the player looks for one of them.
TEST_F(Lists, HoldWhenItemsGoWhileTheyMove) {
    NameList& list = NameList::Add(screen, 200);
    const auto names = std::dynamic_pointer_cast<test_support::NamedList>(list.GetData());
    list.ScrollToEnd();
    for (int left : {120, 40, 9, 3, 0, 50}) {
        Drag({-150, 250}, {-150, -250}, 4);  // towards the first one
        screen.Step(2);
        names->RemoveAll([&](const test_support::Named& each) { return names->IndexOf(&each) >= left; });
        if (names->Count() < left) names->AddRange(test_support::MakeNames(left)->GetListData());
        screen.Run(0.5);
        ASSERT_TRUE(screen.errors.empty()) << screen.errors.front();
        ASSERT_EQ(list.GetListElementViews().empty(), left == 0);
        if (left == 0) continue;
        EXPECT_LE(list.EndDataIdx(), left);
        EXPECT_EQ(list.Last().Data()->name, "Friend " + std::to_string(list.EndDataIdx() - 1));
    }
}

/// As on a page of tabs: what was asked for meanwhile is there when it comes.
TEST_F(Lists, GoWhereTheyWereSentWhileTheyWereOff) {
    engine::SceneObject& page = screen.Add("templates/widgets/card", {});
    page.SetActive(false);
    NameList& list = NameList::Add(screen, 100, &page);
    list.ScrollToEnd();
    screen.Step(3);
    page.SetActive(true);
    screen.Run(0.5);
    EXPECT_EQ(list.Last().Data()->name, "Friend 99");
    page.SetActive(false);
    list.ScrollToBegin();
    page.SetActive(true);
    screen.Run(0.5);
    EXPECT_EQ(list.First().Data()->name, "Friend 0");
    EXPECT_NEAR(list.First().GetMaxBounds().Max().y, list.GetViewRectBounds().Max().y, 1);
    EXPECT_LE(list.GetListElementViews().size(), 20u);
}

TEST_F(Lists, AskForNoMemoryWhileTheySlide) {
    NameList& list = NameList::Add(screen, 10'000);
    screen.app.SetDraw([] {});
    EXPECT_LE(list.GetListElementViews().size(), 14u);
    const auto countOf = [](const std::function<void()>& frames) {
        const std::uint64_t before = test_support::AllocationCount();
        frames();
        return test_support::AllocationCount() - before;
    };
    screen.Run(0.5);
    EXPECT_EQ(countOf([&] { screen.Step(60); }), 0u) << "at rest";
    screen.Press({-150, 0});
    for (int i = 0; i < 10; ++i) screen.MoveTo({-150, float(i * 4)});
    EXPECT_EQ(countOf([&] {
                  for (int i = 0; i < 10; ++i) screen.MoveTo({-150, float(40 - i * 2)});
              }),
              0u)
        << "while it is dragged, and no row comes";
}

/// A popup begins without any size, and some screens make it smaller than its template.
TEST_F(Lists, AreTheSameInPopupsAndAtAnyScale) {
    using test_support::CardPopup;
    for (const float scale : {1.f, 0.6f}) {
        CardPopup& popup = CardPopup::Make(screen, scale);
        NameList& list = NameList::Add(screen, 200, &popup.Object());
        popup.Open();
        for (int frame = 0; frame < 60; ++frame) {
            screen.Step();
            ASSERT_LE(list.GetListElementViews().size(), 20u) << "in frame " << frame;
        }
        const auto checkRows = [&] {
            const auto rows = list.GetListElementViews();
            ASSERT_GE(rows.size(), 7u);
            for (std::size_t i = 1; i < rows.size(); ++i) {
                const engine::Vec3 step =
                    rows[i - 1]->Transform().LocalPosition() - rows[i]->Transform().LocalPosition();
                ASSERT_NEAR(step.y, 104 + 12, 0.1) << "row " << i << " at scale " << scale;
            }
        };
        checkRows();
        EXPECT_NEAR(list.First().GetMaxBounds().Max().y, list.GetViewRectBounds().Max().y, 1);
        const int clicks = test_support::NameRow::clicks;
        screen.Tap({170 * scale, 200 * scale});
        EXPECT_EQ(test_support::NameRow::clicks, clicks + 1);

        const float before = list.First().Transform().Position().y;
        const auto finger = [scale](int step) { return Vec2{-150, 9 * float(step)} * scale; };
        screen.Press(finger(0));
        for (int step = 1; step <= 10; ++step) screen.MoveTo(finger(step));
        EXPECT_NEAR(list.First().Transform().Position().y, before + finger(10).y, 1) << "follows the finger";
        screen.Release(finger(10));
        list.ScrollToEnd();
        screen.Run(0.5);
        checkRows();
        EXPECT_EQ(list.Last().Data()->name, "Friend 199");
        screen.Tap({0, 460 * scale});  // where there are more rows, which nobody sees
        EXPECT_TRUE(popup.IsClosing());
        screen.Run(1);
    }
}

/// Also a row that was used in another popup before, higher or lower, or on the screen itself.
TEST_F(Lists, AreSeenInFrontOfWhatTheyLieOn) {
    using test_support::CardPopup;
    const auto place = [](const engine::Renderer& drawn) {
        return std::pair(drawn.SortingLayer(), drawn.SortingOrder());
    };
    const auto expectInFrontOf = [&](const NameList& list, const engine::Renderer& card) {
        ASSERT_FALSE(list.GetListElementViews().empty());
        for (const auto* row : list.GetListElementViews())
            for (const auto* drawn : row->Object().GetAllInTree<engine::Renderer>(true))
                ASSERT_EQ(place(*drawn), place(card)) << drawn->Object().Path();
    };
    const auto open = [&] {
        CardPopup& popup = CardPopup::Make(screen);
        NameList& list = NameList::Add(screen, 30, &popup.Object());
        popup.Open();
        screen.Run(1);
        expectInFrontOf(list, popup.Face());
        return engine::Ref<CardPopup>(&popup);
    };
    const auto lower = open(), upper = open();
    upper->Close();
    lower->Close();
    screen.Run(1);
    ASSERT_FALSE(lower || upper);
    const auto again = open();
    again->Close();
    screen.Run(1);
    const NameList& list = NameList::Add(screen, 30);
    const auto* row =
        screen.app.Assets().Load<engine::SceneObject>("templates/widgets/list_row")->Get<engine::Renderer>();
    expectInFrontOf(list, *row);
}

TEST_F(Lists, LetButtonsClickUnlessTheyScroll) {
    const NameList& list = NameList::Add(screen, 50);
    int before = test_support::NameRow::clicks;
    screen.Tap({170, 100});
    EXPECT_EQ(test_support::NameRow::clicks, before + 1);
    for (const auto* const row : list.GetListElementViews())
        dynamic_cast<const test_support::NameRow&>(*row).Get<engine::Renderer>()->SetEnabled(false);
    screen.Tap({170, 100});
    EXPECT_EQ(test_support::NameRow::clicks, before + 2) << "on a row that draws nothing itself";
    ++before;
    Drag({170, 100}, {170, 200}, 10);
    screen.Run(0.5);
    EXPECT_EQ(test_support::NameRow::clicks, before + 1);
}

TEST_F(Lists, AreStoppedByATapThatThenMeansNoneOfTheirButtons) {
    NameList& list = NameList::Add(screen, 50);
    const int before = test_support::NameRow::clicks;
    Drag({-150, -100}, {-150, 200}, 6);
    ASSERT_TRUE(list.IsMoving());
    screen.Tap({170, 100});
    EXPECT_FALSE(list.IsMoving());
    EXPECT_EQ(test_support::NameRow::clicks, before);
    list.Limit = NameList::ScrollLimitType::Clamped;
    Drag({-150, 200}, {-150, -200}, 6);
    screen.Step();
    screen.Tap({170, 100});
    EXPECT_EQ(test_support::NameRow::clicks, before + 1) << "it stands at its end";
}

/// As while a grid of cards is being built.
TEST_F(Lists, StandStillWhileTheyAreSwitchedOff) {
    NameList& list = NameList::Add(screen, 50);
    const float place = list.First().Transform().Position().y;
    list.SetEnabled(false);
    Drag({-150, -100}, {-150, 100}, 8);
    EXPECT_EQ(list.First().Transform().Position().y, place);
    screen.Tap({170, 100});
    const int before = test_support::NameRow::clicks;
    screen.Tap({170, 100});
    EXPECT_EQ(test_support::NameRow::clicks, before + 1) << "their buttons work";
}

/// Buttons that let drags pass.
TEST_F(Lists, TellATapFromADragOnTheirSafeButtons) {
    engine::SceneObject& stage = engine::SceneObject::Create("Stage");
    stage.Add<WidgetContainer>().EnableInput(true);
    engine::SceneObject& object = engine::SceneObject::Create("Safe", stage);
    object.Add<engine::ShapeRenderer>().SetSize({400, 200});
    auto& button = object.Add<ButtonScrollBar>();
    int clicks = 0;
    button.OnTouched += Button::Callback::Free([&](Button&) { ++clicks; });
    screen.Run(0.3);
    for (const double seconds : {0.0, 0.2}) {
        Drag({-100, 0}, {100, 0}, 10);
        screen.Run(0.3);
        EXPECT_EQ(std::exchange(clicks, 0), 0);
        screen.Press({-100, 0});
        screen.Run(seconds);
        EXPECT_EQ(button.Selected(), seconds > 0);
        screen.Release({-100, 0});
        screen.Run(0.3);
        EXPECT_EQ(std::exchange(clicks, 0), 1) << "after " << seconds;
        EXPECT_FALSE(button.Selected());
    }
}

TEST_F(Lists, TurnPages) {
    // The second time in a popup, which has no size yet when the pages are measured.
    for (const bool isInPopup : {false, true}) {
        auto* const popup = isInPopup ? &test_support::CardPopup::Make(screen) : nullptr;
        engine::SceneObject& object = screen.Add("templates/widgets/list", {}, popup ? &popup->Object() : nullptr);
        engine::SceneObject* content = object.Children()[0]->Children()[0].get();
        for (int i = 0; i < 3; ++i) screen.Add("templates/widgets/list_row", {float(i) * 640, 0}, content);
        auto& region = object.Add<UI::ScrollRegion>();
        region.Mode = UITypes::ScrollDirection::Horizontal;
        auto& pages = object.Add<PageSnapper>();
        if (popup) popup->Open();
        screen.Run(popup ? 1 : 0.05);
        EXPECT_EQ(pages.CurrentScreen(), 0);
        Drag({200, 0}, {50, 0}, 8);
        screen.Run(1.5);
        EXPECT_EQ(pages.CurrentScreen(), 1);
        Drag({200, 0}, {50, 0}, 60);
        screen.Run(1.5);
        EXPECT_EQ(pages.CurrentScreen(), 1);
        pages.MoveTo(7, true);
        screen.Run(1.5);
        EXPECT_EQ(pages.CurrentScreen(), 2);
        EXPECT_NEAR(pages.CurrentScreenTransform()->Position().x, 0, 21) << "a page is 40 less wide than the view";
        Drag({-200, 0}, {0, 0}, 8);
        screen.Run(1.5);
        EXPECT_EQ(pages.CurrentScreen(), 1);
        object.Destroy();
    }
}

/// Each takes the place of the first one, as far as the last ones let it.
TEST_F(Lists, TurnPagesThatShowMoreThanOneAtATime) {
    engine::SceneObject& object = screen.Add("templates/widgets/list", {});
    engine::SceneObject* content = object.Children()[0]->Children()[0].get();
    for (int i = 0; i < 6; ++i) {
        engine::SceneObject& page = engine::SceneObject::Create("Page", *content);
        page.Add<engine::ShapeRenderer>().SetSize({320, 100});
        page.Transform().SetLocalPosition({320.f * float(i), 0});
    }
    auto& region = object.Add<UI::ScrollRegion>();
    region.Mode = UITypes::ScrollDirection::Horizontal;
    region.Limit = UITypes::ScrollLimitType::Elastic;
    auto& pages = object.Add<PageSnapper>();
    screen.Step(2);
    for (const int page : {0, 1, 4, 5, 0}) {
        pages.MoveTo(page, false);
        EXPECT_NEAR(content->Children()[std::size_t(page)]->Transform().Position().x, page < 5 ? -160 : 160, 0.1);
        const float position = region.ScrollPosition().x;
        screen.Run(0.3);
        EXPECT_EQ(region.ScrollPosition().x, position) << "page " << page << " springs back";
        EXPECT_EQ(pages.CurrentScreen(), std::min(page, 4));
    }
}

/// A popup with three pages, and the tabs above them.
TEST_F(Lists, TurnPagesByTheTabsOfAPopup) {
    engine::SceneObject& object = engine::SceneObject::Create("Popup");
    object.MakeTransform<engine::RectTransform>().SetSize({680, 880});
    screen.Add("templates/widgets/card", {}, &object);
    engine::SceneObject& body = screen.Add("templates/widgets/list", {}, &object);
    body.SetName("Body");
    engine::SceneObject* content = body.Children()[0]->Children()[0].get();
    body.Add<UI::ScrollRegion>().Mode = UITypes::ScrollDirection::Horizontal;
    auto& pages = body.Add<PageSnapper>();
    for (int i = 0; i < 3; ++i) {
        screen.Add("templates/widgets/list_row", {float(i) * 640, 0}, content);
        pages.Tabs.emplace_back(&screen.Add("templates/widgets/button_plain", {float(i - 1) * 210, 380}, &object));
    }
    engine::SceneObject& arrow = engine::SceneObject::Create("Arrow", object);
    arrow.Add<engine::SpriteRenderer>();
    auto& popup = object.Add<PopupTabs>();
    popup.OnOpen += Popup::Callback::Free([](Popup& opened) { opened.IntroTween(); });
    popup.PreInit();
    popup.Open();
    screen.Run(1);
    for (const int page : {2, 0, 1}) {
        screen.Tap(*pages.Tabs[std::size_t(page)]);
        screen.Run(1.5);
        EXPECT_EQ(pages.CurrentScreen(), page);
        EXPECT_NEAR(arrow.Transform().LocalPosition().x, pages.Tabs[std::size_t(page)]->Transform().LocalPosition().x,
                    1);
    }
    EXPECT_TRUE(screen.errors.empty()) << screen.errors.front();
}

}  // namespace
}  // namespace KestrowLib
