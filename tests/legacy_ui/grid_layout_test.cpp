#include "client/screens/legacy_ui/lists/grid_layout.h"

#include <gmock/gmock.h>

#include "client/subsystems.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

struct Grid {
    Grid() {
        RegisterTypes();
        grid = &engine::SceneObject::Create("grid").Add<GridLayout>();
    }
    void Add(engine::Vec2 size) {
        engine::SceneObject& child = engine::SceneObject::Create("child");
        child.SetParent(&grid->Object(), false);
        child.Add<engine::ShapeRenderer>().SetSize(size);
    }
    std::vector<engine::Vec2> Places() const {
        std::vector<engine::Vec2> places;
        for (const auto& child : grid->Object().Children()) places.push_back(child->Transform().LocalPosition().Xy());
        return places;
    }
    test_support::TestApplication app;
    engine::Ref<GridLayout> grid;
};

TEST(GridLayout, CentresEachChildInItsCell) {
    Grid test;
    for (int i = 0; i < 5; ++i) test.Add({i == 0 ? 40.f : 20.f, 10});
    test.grid->MaxCols = 2;
    test.grid->ColSpacing = 5;
    test.grid->AnchorX = test.grid->AnchorY = GridLayout::Anchor::TopOrLeft;
    test.grid->Layout();
    using Vec2 = engine::Vec2;
    EXPECT_THAT(test.Places(),
                testing::ElementsAre(Vec2(25, -5), Vec2(65, -5), Vec2(25, -15), Vec2(65, -15), Vec2(25, -25)));
    test.grid->RowOrientation = GridLayout::Orientation::Vertical;
    test.grid->Mode = UITypes::ScrollDirection::Vertical;
    test.grid->Layout();
    EXPECT_EQ(test.Places()[2], Vec2(25, -10)) << "only up and down";
}

TEST(GridLayout, LaysOutWhatIsInsideFirst) {
    Grid test;
    engine::SceneObject& plain = engine::SceneObject::Create("plain", test.grid->Object());
    auto& inner = engine::SceneObject::Create("inner", plain).Add<GridLayout>();
    engine::SceneObject::Create("leaf", inner.Object()).Add<engine::ShapeRenderer>();
    test.app.Step();
    std::string heard;
    inner.OnLayoutFinished = engine::Delegate<void()>::Free([&heard] { heard += "inner "; });
    test.grid->OnLayoutFinished = engine::Delegate<void()>::Free([&heard] { heard += "outer "; });
    test.grid->LayoutLaterChildren(3, false);
    EXPECT_EQ(heard, "");
    test.app.Step(6);
    EXPECT_EQ(heard, "inner outer ");
}

TEST(GridLayout, WaitsForTheOneThatIsDue) {
    Grid test;
    test.app.Step();
    std::string heard;
    const auto note = [&heard](char letter) {
        return engine::Delegate<void()>::Free([&heard, letter] { heard += letter; });
    };
    test.grid->LayoutLater(note('a'));
    test.grid->LayoutLater(note('b'));
    test.grid->Layout(note('c'));
    EXPECT_EQ(heard, "");
    test.app.Step(3);
    EXPECT_EQ(heard, "abc");
}

}  // namespace
}  // namespace KestrowLib
