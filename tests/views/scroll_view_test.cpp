#include "client/screens/views/kit/scroll_view.h"

#include <gmock/gmock.h>

#include "client/screens/views/kit/button.h"
#include "client/screens/views/kit/scroll_coordination.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/allocations.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace Kestrow::SDK::UI {
namespace {

struct Row : ScrollViewItem<Row> {
    static void Describe(engine::ClassBuilder<Row>& type) { type.Base<ScrollViewItem>(); }
    int shown = -1;
};

/// A list of numbers on a screen of 100 by 100 units.
class ListTest : public testing::Test, public IScrollViewController {
protected:
    ListTest() {
        RegisterTypes();
        app.AddAsset("settings/ProjectSettings.json", R"({"class": "ProjectSettings"})");
        app.AddAsset("settings/ProjectSettingsRuntimeAsset.json", R"({"class": "ProjectSettingsRuntimeAsset"})");
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Fx, &Subsystems::Views});
        app->Get<engine::Screen>().Set(100, 100, 0);
        engine::SceneObject& camera = engine::SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.Add<engine::Camera>().SetHalfHeight(50);
        engine::SceneObject& original = engine::SceneObject::Create("row");
        row = &original.Add<Row>();
        original.SetActive(false);
        engine::SceneObject& object = engine::SceneObject::Create("list");
        object.SetActive(false);
        object.MakeTransform<engine::RectTransform>().SetSizeDelta({100, 100});
        object.Add<engine::TouchArea>();
        object.Add<engine::ScrollArea>();
        list = &object.Add<ScrollView>();
    }
    ~ListTest() override {
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }
    void Show(int items) {
        count = items;
        list->Controller = this;
        list->RefreshData(0);
        list->Object().SetActive(true);
        app.Step(2);
    }

    int Count(const BaseScrollView&) const override { return count; }
    float Size(const BaseScrollView&, int dataIndex) const override { return dataIndex % 2 ? 30 : 20; }
    IScrollViewItem& GetViewItem(BaseScrollView& scrollView, int dataIndex, int) override {
        Row& item = scrollView.GetViewItem<Row>(*row);
        item.shown = dataIndex;
        return item;
    }
    std::vector<int> Shown() const {
        std::vector<int> data;
        for (const auto& item : list->VisibleViewItems()) data.push_back(dynamic_cast<Row&>(*item).shown);
        return data;
    }
    void Drag(engine::Vec2 by, int frames = 5) {
        auto& input = app->Get<engine::Input>();
        engine::Vec2 place{50, 50};
        input.Press(0, place);
        app.Step();
        for (int i = 0; i < frames; ++i) {
            place += by / float(frames);
            input.Move(0, place);
            app.Step();
        }
        input.Release(0, place);
        app.Step();
    }

    test_support::TestApplication app;
    int count = 0;
    engine::Ref<Row> row;
    engine::Ref<ScrollView> list;
};

TEST_F(ListTest, ShowsTenThousandRowsWithAHandful) {
    Show(10'000);
    EXPECT_THAT(Shown(), testing::ElementsAre(0, 1, 2, 3));
    std::size_t rows = 0;
    list->OnViewCreated.AddListener(
        engine::Delegate<void(BaseScrollView&, IScrollViewItem&)>::Free([&](auto&, auto&) { ++rows; }));
    list->SetScrollPosition(list->ScrollSize() / 2);
    app.Step(2);
    const std::size_t before = rows;
    for (int i = 0; i < 500; ++i) {
        list->SetScrollPosition(list->ScrollPosition() + 13);
        app.Step();
        const auto shown = Shown();
        ASSERT_GE(shown.size(), 4u);
        for (std::size_t k = 1; k < shown.size(); ++k) ASSERT_EQ(shown[k], shown[k - 1] + 1);
    }
    EXPECT_LE(rows, before + 2) << "rows that left serve those that come";
    list->SetScrollPosition(1e9f);
    app.Step();
    EXPECT_EQ(Shown().back(), 9999);
    EXPECT_THAT(app.errors, testing::IsEmpty());
}

TEST_F(ListTest, FollowsTheFingerAndComesToRestBetweenItsEnds) {
    Show(100);
    Drag({0, 40});
    EXPECT_GT(list->ScrollPosition(), 25);
    app.Step(300);
    EXPECT_EQ(list->LinearVelocity(), 0);
    Drag({0, -90}, 2);
    Drag({0, -90}, 2);
    app.Step(600);
    EXPECT_NEAR(list->ScrollPosition(), 0, 0.01f);
    EXPECT_THAT(Shown(), testing::ElementsAre(0, 1, 2, 3));
}

TEST_F(ListTest, IsStoppedByATapThatThenMeansNoneOfItsButtons) {
    Show(100);
    engine::SceneObject& object = engine::SceneObject::Create("button", list->Object());
    object.Add<engine::TouchArea>().SetSize({100, 100});
    auto& button = object.Add<Button>();
    int clicks = 0;
    button.OnClick.AddListener({button, [&] { ++clicks; }});
    list->SetLinearVelocity(500);
    app.Step();
    Drag({});
    EXPECT_EQ(list->LinearVelocity(), 0);
    EXPECT_EQ(clicks, 0);
    Drag({});
    EXPECT_EQ(clicks, 1);
    list->SetLinearVelocity(120);  // one can aim by now
    app.Step();
    Drag({});
    EXPECT_EQ(list->LinearVelocity(), 0);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ListTest, GoesRoundWithoutAnEnd) {
    list->LoopingConfig.Enabled = true;
    for (const int items : {1, 2, 3, 30}) {
        SCOPED_TRACE(items);
        Show(items);
        EXPECT_THAT(Shown(), testing::Contains(0));
        for (int i = 0; i < 300; ++i) {
            list->SetScrollPosition(list->ScrollPosition() + (i < 150 ? 17.f : -23.f));
            app.Step();
            const auto shown = Shown();
            ASSERT_FALSE(shown.empty());
            for (std::size_t k = 1; k < shown.size(); ++k) ASSERT_EQ(shown[k], (shown[k - 1] + 1) % items);
        }
    }
    Show(0);
    app.Step(5);
    EXPECT_THAT(Shown(), testing::IsEmpty());
}

/// As long as the finger moves, however far that is, and no further when it has rested.
TEST_F(ListTest, GoesRoundUnderTheFinger) {
    list->LoopingConfig.Enabled = true;
    for (const int items : {4, 6}) {  // as long as the viewport, and longer
        SCOPED_TRACE(items);
        Show(items);
        auto& input = app->Get<engine::Input>();
        engine::Vec2 place{50, 50};
        input.Press(0, place);
        int passed = 0, first = Shown().front();
        for (int i = 0; i < 300; ++i) {
            input.Move(0, place += {0, 3});
            app.Step();
            passed += std::exchange(first, Shown().front()) != first;
        }
        EXPECT_NEAR(passed, 300 * 3 / 25, 2);
        app.Step(60);
        input.Release(0, place);
        const float rest = list->ScrollPosition();
        app.Step(10);
        EXPECT_NEAR(list->ScrollPosition(), rest, 1);
    }
}

/// Also if the way leads over the end of what is laid out.
TEST_F(ListTest, GoesToTheNextOrThePreviousOfItsKindWhereverItIs) {
    using enum ScrollViewLoopDirection;
    list->LoopingConfig.Enabled = true;
    for (const int items : {2, 6}) {  // half as long as the viewport, and longer
        Show(items);
        const auto first = [&] { return list->GetViewIndexAtPosition(list->ScrollPosition() + 1) % items; };
        for (const auto direction : {Previous, Next}) {
            for (int way = 1; way <= items; ++way) {
                SCOPED_TRACE(testing::Message() << way << " of " << items << " by " << int(direction));
                list->SetScrollPosition(direction == Next ? list->ScrollSize() : 0);
                app.Step();
                const int start = first(), target = (start + (direction == Next ? way : items - way)) % items;
                bool isThere = false;
                list->MoveToByTime(target, 0, 0, false, Tweening::EasingFunction::Linear, 0.5f, direction,
                                   [&] { isThere = true; });
                int passed = 0;
                for (int i = 0, last = start; i < 60; ++i) {
                    app.Step();
                    passed += std::exchange(last, first()) != last;
                }
                EXPECT_TRUE(isThere);
                EXPECT_EQ(first(), target);
                EXPECT_EQ(passed, way);
            }
        }
    }
}

TEST_F(ListTest, SnapsToItsItemsAndGivesTheInertiaBack) {
    list->SnappingConfig = {.Enabled = true, .WatchOffset = 0, .JumpToOffset = 0, .ViewCenterOffset = 0};
    Show(50);
    auto* area = list->Get<engine::ScrollArea>();
    list->SetScrollPosition(55);  // 20 + 30 + 5
    list->Snap();
    list->Snap();  // again before the first has ended
    app.Step(60);
    EXPECT_NEAR(list->ScrollPosition(), 50, 0.01f);
    EXPECT_TRUE(area->Inertia);
    list->SnapNext();
    app.Step(2);
    list->Object().SetActive(false);  // in the middle
    EXPECT_TRUE(area->Inertia);
    list->Object().SetActive(true);
    list->SnapPrevious();
    app.Step(60);
    EXPECT_TRUE(area->Inertia);
    bool isDone = false;
    list->MoveToByTime(10, 0, 0, false, Tweening::EasingFunction::EaseOutQuad, 0.2f, {}, [&] { isDone = true; });
    app.Step(60);
    EXPECT_TRUE(isDone);
    EXPECT_THAT(Shown(), testing::Contains(10));
    EXPECT_NEAR(list->ScrollPosition(), 250, 0.01f);
}

TEST_F(ListTest, GoesToTheNeighbourInTheDirectionOfAFlickHoweverAskewThatIs) {
    list->SnappingConfig = {.Enabled = true, .WatchOffset = 0, .JumpToOffset = 0, .ViewCenterOffset = 0};
    list->SwipeConfig.Enabled = true;
    Show(50);
    const auto placeAfter = [&](engine::Vec2 way) {
        Drag(way, 2);
        app.Step(60);
        return list->ScrollPosition();
    };
    EXPECT_NEAR(placeAfter({-40, 18}), 20, 0.01f);
    EXPECT_NEAR(placeAfter({40, 18}), 50, 0.01f);
    EXPECT_NEAR(placeAfter({-40, -18}), 20, 0.01f);

    app->Get<engine::Screen>().Set(100, 100, 240);
    EXPECT_NEAR(placeAfter({0, 28}), 20, 0.01f) << "a tap that slips by 3 mm";
    app->Get<engine::Screen>().Set(100, 100, 160);  // where as many pixels are a longer way
    auto& input = app->Get<engine::Input>();
    input.Press(0, {50, 50});
    for (const float y : {60.f, 77.f, 78.f}) {
        app.Step();
        input.Move(0, {50, y});
    }
    app.Step();
    input.Release(0, {50, 78});
    app.Step(60);
    EXPECT_NEAR(list->ScrollPosition(), 50, 0.01f) << "the finger slows before it leaves";
}

TEST_F(ListTest, HandsDragsAcrossItToTheAreaAroundIt) {
    engine::SceneObject& around = engine::SceneObject::Create("around");
    around.MakeTransform<engine::RectTransform>().SetSizeDelta({100, 100});
    auto& outer = around.Add<engine::ScrollArea>();
    std::tie(outer.Horizontal, outer.Vertical) = std::pair(true, false);
    auto& content = engine::SceneObject::Create("content", around).MakeTransform<engine::RectTransform>();
    content.SetSizeDelta({500, 100});
    outer.SetContent(content);
    outer.SetPosition({200, 0});
    list->Object().SetParent(&content.Object());
    list->Object().Add<ScrollConflictResolver>().SetParentScrollRect(&outer);
    Show(100);
    for (int again = 0; again < 2; ++again) {
        const float before = outer.Position().x;
        Drag({-40, 30});
        EXPECT_GT(outer.Position().x, before + 25);
        EXPECT_NE(outer.Velocity().x, 0) << "it flies on";
        EXPECT_EQ(list->ScrollPosition(), 0);
        app.Step(300);
        outer.SetPosition({200, 0});
        Drag({40, 40});  // as much along it
        EXPECT_GT(list->ScrollPosition(), 25);
        EXPECT_EQ(outer.Position().x, 200);
        app.Step(300);
        list->SetScrollPosition(0);
        app.Step();
    }
}

TEST_F(ListTest, AButtonIsDeafForAWhileAfterAClick) {
    engine::SceneObject& object = engine::SceneObject::Create("button");
    object.Add<engine::TouchArea>().SetSize({100, 100});
    auto& button = object.Add<Button>();
    button.CoolDownTime = 1;
    int clicks = 0;
    std::string heard;
    button.OnClick.AddListener({button, [&] { ++clicks; }});
    button.OnDown.AddListener({button, [&] { heard += "d"; }});
    button.OnUp.AddListener({button, [&] { heard += "u"; }});
    auto& input = app->Get<engine::Input>();
    const auto tap = [&](engine::Vec2 up) {
        input.Press(0, {50, 50});
        app.Step();
        input.Move(0, up);
        app.Step();
        input.Release(0, up);
        app.Step();
    };
    tap({50, 50});
    tap({50, 50});
    EXPECT_EQ(clicks, 1);
    app.Step(70);
    tap({50, 50});
    EXPECT_EQ(clicks, 2);
    app.Step(70);
    object.Get<engine::TouchArea>()->SetSize({10, 10});
    heard.clear();
    tap({58, 50});  // away from it before the finger is lifted
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(heard, "du");
}

}  // namespace
}  // namespace Kestrow::SDK::UI
