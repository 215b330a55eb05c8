#include <gtest/gtest.h>

#include "client/screens/legacy_ui/input/procedural_bounds.h"
#include "client/screens/legacy_ui/masking/masking_group.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/game_screen.h"

namespace KestrowLib::UI::Masking {
namespace {

using engine::SceneObject;
using engine::Vec2;

class Masks : public testing::Test {
protected:
    Masks() { screen.Step(); }
    ~Masks() override { EXPECT_EQ(screen.errors, std::vector<std::string>()); }

    static SceneObject& AddSquare(SceneObject& parent, Vec2 place, float size, const engine::Color& color, int order) {
        SceneObject& object = SceneObject::Create("Square", parent);
        object.Transform().SetLocalPosition(place);
        auto& shape = object.Add<engine::ShapeRenderer>();
        shape.SetSize({size, size});
        shape.SetColor(color);
        shape.SetSortingOrder(order);
        return object;
    }
    static MaskingGroup& AddGroup(SceneObject& object, const char* name) {
        auto& group = object.Add<MaskingGroup>();
        group.SetGroupID(name);
        group.Initialize();
        return group;
    }
    /// The red of the picture there, in the middle of which (0, 0) lies.
    bool IsRed(Vec2 place) {
        const engine::Image picture = screen.Picture();
        const std::uint8_t* pixel = picture.At(int(360 + place.x), int(640 + place.y));
        return pixel[0] > 200 && pixel[1] < 50;
    }

    test_support::GameScreen screen;
    const engine::Color red{1, 0, 0, 1}, white{1, 1, 1, 1};
};

TEST_F(Masks, ShowContentOnlyWithinTheirSurfaces) {
    SceneObject& list = SceneObject::Create("List");
    SceneObject& window = AddSquare(list, {}, 200, white, 1);
    window.Add<SceneObjectMaskSurface>();
    AddSquare(list, {100, 0}, 100, red, 5).Add<SceneObjectMaskContent>();  // half of it lies outside
    SceneObject& inner = AddSquare(window, {-50, 0}, 60, white, 2);        // a window in the window
    inner.Add<SceneObjectMaskSurface>();
    AddSquare(inner, {-30, 0}, 60, red, 6).Add<SceneObjectMaskContent>();
    AddGroup(list, "List");
    screen.Step(3);

    EXPECT_TRUE(inner.Get<SceneObjectMaskSurfaceMasked>());
    const std::pair<Vec2, bool> places[] = {{{80, 0}, true}, {{120, 0}, false}, {{-60, 0}, true}, {{-90, 0}, false}};
    for (const auto& [place, isShown] : places) EXPECT_EQ(IsRed(place), isShown) << place.x;
}

TEST_F(Masks, ShareTheirValuesByNameOrderAndLayer) {
    auto& manager = *MaskingManager::Instance();
    const auto first = manager.RequestMaskingGroup("A", 5, "UI", {}),
               same = manager.RequestMaskingGroup("A", 5, "UI", {});
    const auto higher = manager.RequestMaskingGroup("A", 7, "UI", {});
    const auto behind = manager.RequestMaskingGroup("B", 9, "Default", {});
    EXPECT_EQ(first, same);
    EXPECT_NE(first, higher);
    const auto other = manager.RequestMaskingGroup("BA", 8, "UI", {});
    EXPECT_NE(manager.RequestMaskingGroup("A", 8, "UI", {}), other) << "whatever its name ends with";
    EXPECT_THROW(manager.RequestMaskingGroup("A/B", 0, "UI", {}), GroupIDContainsEndTagException);

    behind->ExtraStencils = 2;
    manager.AcquireUpdateMutex();
    screen.Step();
    EXPECT_EQ(first->MaskingOrder(), -1);
    manager.ReleaseUpdateMutex();
    screen.Step();
    EXPECT_EQ(behind->MaskingOrder(), 0);
    EXPECT_EQ(first->MaskingOrder(), 3);
    EXPECT_EQ(higher->MaskingOrder(), 4);

    manager.ReleaseMaskingGroup(behind);
    screen.Step();
    EXPECT_EQ(first->MaskingOrder(), 0);
}

TEST_F(Masks, RowsJoinTheGroupOfTheirList) {
    SceneObject& list = SceneObject::Create("List");
    AddSquare(list, {}, 100, white, 1).Add<SceneObjectMaskSurface>();
    MaskingGroup& group = AddGroup(list, "Rows");
    SceneObject& row = AddSquare(list, {60, 0}, 100, red, 2);
    row.Add<SceneObjectMaskContent>();
    AddGroup(row, "Rows").OnSpawned();
    screen.Step(2);
    EXPECT_FALSE(row.Get<MaskingGroup>());
    EXPECT_EQ(group.SceneObjects().size(), 2u);
    EXPECT_TRUE(IsRed({40, 0}));
    EXPECT_FALSE(IsRed({80, 0}));

    // What arrives later on a masked row is masked like it.
    SceneObject& picture = AddSquare(row, {40, 40}, 20, red, 3);
    RenderService::MaskRenderer(*picture.Get<engine::Renderer>(), row);
    EXPECT_EQ(picture.Get<SceneObjectMask>()->Group, &group);

    // The row is used again in another list, which is drawn later.
    SceneObject& other = SceneObject::Create("Other");
    other.Transform().SetLocalPosition({0, 200, 0});
    AddSquare(other, {}, 100, white, 11).Add<SceneObjectMaskSurface>();
    MaskingGroup& otherGroup = AddGroup(other, "Other rows");
    row.SetParent(&other, false);
    for (auto* drawn : row.GetAllInTree<engine::Renderer>()) drawn->SetSortingOrder(12);
    MaskingGroup::Join(row);
    screen.Step(2);
    EXPECT_EQ(group.SceneObjects().size(), 1u);
    EXPECT_EQ(otherGroup.SceneObjects().size(), 3u);
    EXPECT_TRUE(IsRed({40, 200}));
    EXPECT_FALSE(IsRed({80, 200}));
}

TEST_F(Masks, BoundsAreWhatTheirWidgetsSay) {
    SceneObject& object = SceneObject::Create("Area");
    object.Transform().SetPosition({5, 5, 0});
    auto& area = object.Add<SimpleBounds>();
    area.Extense = {2, 1};
    EXPECT_TRUE(Extensions::MiscExt::Contains2D(area.GetMaxBounds(), {5.9f, 5.4f}));
    EXPECT_FALSE(Extensions::MiscExt::Contains2D(area.GetMaxBounds(), {6.1f, 5}));

    auto& corners = SceneObject::Create("Corners").Add<PolygonBounds>();
    corners.Polygon = {{-1, 0}, {3, 4}, {0, -2}};
    EXPECT_EQ(corners.GetBounds().size, engine::Vec3());  // until it is measured
    corners.RefreshBounds();
    EXPECT_EQ(corners.GetBounds().size, engine::Vec3(4, 6, 0));
    corners.UpdateTickRate = 2;
    corners.Polygon.pop_back();
    EXPECT_EQ(corners.GetBounds().size.y, 6);
    EXPECT_EQ(corners.GetBounds().size.y, 4);
}

}  // namespace
}  // namespace KestrowLib::UI::Masking
