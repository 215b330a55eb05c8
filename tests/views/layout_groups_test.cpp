#include "client/screens/views/kit/layout_groups.h"

#include <gtest/gtest.h>

#include "client/subsystems.h"
#include "engine/scene/rect_transform.h"
#include "tests/support/test_application.h"

namespace {

using namespace Kestrow::SDK::UI::Layouts;

TEST(LayoutGroups, PutGridsBelowOneAnother) {
    RegisterTypes();
    test_support::TestApplication app;
    app.AddAsset("templates/page.json", R"({"objects": [{"name": "Page", "rect": {"size": [500, 10], "pivot": [0.5, 1]},
        "components": [{"class": "VerticalLayoutGroup", "spacing": 10, "paddingTop": 5, "paddingBottom": 7}],
        "children": [
            {"name": "Title", "rect": {"size": [300, 50]}},
            {"name": "Grid", "rect": {"size": [500, 0]}, "components": [
                {"class": "GridLayoutGroup", "columns": 3, "cellSize": [200, 100], "spacing": [20, 30]}],
             "children": [{"name": "A", "rect": {"size": [1, 1]}}, {"name": "B", "rect": {"size": [1, 1]}},
                          {"name": "C", "rect": {"size": [1, 1]}}]},
            {"name": "End", "rect": {"size": [300, 40]}}]}]})");
    engine::SceneObject& page = app->Scenes().Clone(*app->Assets().Load<engine::SceneObject>("templates/page"));
    app.Step(2);
    const auto place = [&](const char* name) { return page.FindDescendant(name)->Transform().Position().Xy(); };
    EXPECT_EQ(place("Title"), engine::Vec2(0, -30));
    EXPECT_EQ(place("A"), engine::Vec2(-110, -115)) << "two columns fit";
    EXPECT_EQ(place("B"), engine::Vec2(110, -115));
    EXPECT_EQ(place("C"), engine::Vec2(-110, -245));
    EXPECT_EQ(place("End"), engine::Vec2(0, -325));
    EXPECT_EQ(page.Get<LayoutGroup>()->Height(), 352);

    page.FindDescendant("B")->SetActive(false);
    page.FindDescendant("Grid")->Get<LayoutGroup>()->Rebuild();
    EXPECT_EQ(place("C"), engine::Vec2(110, -115));
    EXPECT_EQ(page.Get<LayoutGroup>()->Height(), 222);
}

TEST(LayoutGroups, FillRowsAlikeRatherThanLeaveOneAlone) {
    RegisterTypes();
    test_support::TestApplication app;
    app.AddAsset("templates/cards.json", R"({"objects": [{"name": "Cards", "rect": {"size": [720, 10]},
        "components": [{"class": "GridLayoutGroup", "columns": 9, "cellSize": [200, 100], "spacing": [20, 0],
                        "fill": true}],
        "children": [{"name": "A", "rect": {"size": [1, 1]}}, {"name": "B", "rect": {"size": [1, 1]}},
                     {"name": "C", "rect": {"size": [1, 1]}}, {"name": "D", "rect": {"size": [1, 1]}}]}]})");
    engine::SceneObject& cards = app->Scenes().Clone(*app->Assets().Load<engine::SceneObject>("templates/cards"));
    app.Step(2);
    const auto* const last = dynamic_cast<engine::RectTransform*>(&cards.FindDescendant("D")->Transform());
    EXPECT_EQ(last->Size(), engine::Vec2(350, 100)) << "three would fit, but two and two are even";
    cards.FindDescendant("A")->SetActive(false);
    cards.Get<LayoutGroup>()->Rebuild();
    EXPECT_FLOAT_EQ(last->Size().x, 680.f / 3);
}

}  // namespace
