#include <gtest/gtest.h>

#include "client/screens/legacy_ui/lists/page_snapper.h"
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

TEST_F(Lists, LetButtonsClickUnlessTheyScroll) {
    NameList::Add(screen, 50);
    const int before = test_support::NameRow::clicks;
    screen.Tap({170, 100});
    EXPECT_EQ(test_support::NameRow::clicks, before + 1);
    Drag({170, 100}, {170, 200}, 10);
    screen.Run(0.5);
    EXPECT_EQ(test_support::NameRow::clicks, before + 1);
}

TEST_F(Lists, TurnPages) {
    engine::SceneObject& object = screen.Add("templates/widgets/list", {});
    engine::SceneObject* content = object.Children()[0]->Children()[0].get();
    for (int i = 0; i < 3; ++i) screen.Add("templates/widgets/list_row", {float(i) * 640, 0}, content);
    auto& region = object.Add<UI::ScrollRegion>();
    region.Mode = UITypes::ScrollDirection::Horizontal;
    auto& pages = object.Add<PageSnapper>();
    screen.Step(3);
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
    Drag({-200, 0}, {0, 0}, 8);
    screen.Run(1.5);
    EXPECT_EQ(pages.CurrentScreen(), 1);
}

}  // namespace
}  // namespace KestrowLib
