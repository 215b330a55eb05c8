/*
 * Builds small trees of scene objects and checks what the extension helpers read from them and
 * change in them: sorting, layers, bounds, rows, collecting, colours and rotation. The fixture
 * holds the application, and Show makes the visible nodes; objects created without a renderer are
 * gaps at which a helper has to stop or which it has to step over. Bounds are written as centre
 * and size, so the expected numbers follow from the rectangles shown. Statements within a test
 * build on each other, and moving one can change the numbers after it.
 */
#include <gmock/gmock.h>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/base/util/engine/component_ext.h"
#include "client/base/util/engine/component_extensions.h"
#include "client/base/util/engine/math_utils.h"
#include "client/base/util/engine/object_utils.h"
#include "client/base/util/engine/transform_ext.h"
#include "engine/audio/audio_source.h"
#include "engine/input/touch.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object_layers.h"
#include "tests/support/test_application.h"

namespace KestrowLib::Extensions {
namespace {

using engine::Bounds;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;

// GoogleTest makes a new fixture for each test, so each one starts with an application of its own.
class SceneObjects : public testing::Test {
protected:
    /// An object that shows a rectangle around its position.
    SceneObject& Show(const std::string& name, SceneObject* parent, Vec2 size, std::int32_t order = 0) {
        SceneObject& object = parent ? SceneObject::Create(name, *parent) : SceneObject::Create(name);
        auto& shape = object.Add<engine::ShapeRenderer>();
        shape.SetSize(size);
        shape.SetSortingOrder(order);
        return object;
    }
    test_support::TestApplication app;
};

TEST_F(SceneObjects, SortWholeTrees) {
    SceneObject& root = Show("root", nullptr, {1, 1});
    SceneObject& five = Show("five", &root, {1, 1}, 5);
    SceneObject& plain = SceneObject::Create("plain", root);
    SceneObject& hidden = Show("hidden", &plain, {1, 1}, -5);

    EXPECT_EQ(MiscExt::GetLowestSortingOrderInChildren(root), 0) << "nobody looks below what shows nothing";
    EXPECT_EQ(MiscExt::GetHighestSortingOrderInChildren(root), 5);
    // This walk does pass plain, which has no renderer, unlike the search for the lowest order
    // above: hidden goes from -5 to 995. The filter spares five, whose order is 5.
    MiscExt::IncSortingOrderRecursively(root, 1000, [](const auto& renderer) { return renderer.SortingOrder() != 5; });
    EXPECT_EQ(MiscExt::GetSortingOrder(root), 1000);
    EXPECT_EQ(MiscExt::GetSortingOrder(five), 5);
    EXPECT_EQ(MiscExt::GetSortingOrder(hidden), 995);

    // There is no renderer on plain to take the layer, so its own answer stays empty, but the walk
    // still reaches hidden below it.
    MiscExt::SetSortingLayerRecursively(plain, "Top");
    EXPECT_EQ(MiscExt::GetSortingLayer(hidden), "Top");
    EXPECT_EQ(MiscExt::GetSortingLayer(plain), "");
    // The search upwards skips plain and ends at root, which kept its layer and has order 1000 by
    // now. Root has no parent to ask and gets the fixed answers UI and -1.
    EXPECT_EQ(MiscExt::GetParentSortingLayer(hidden), "Default");
    EXPECT_EQ(MiscExt::GetParentSortingOrder(hidden), 1000);
    EXPECT_EQ(MiscExt::GetParentSortingLayer(root), "UI");
    EXPECT_EQ(MiscExt::GetParentSortingOrder(root), -1);

    MiscExt::SetLayerRecursively(root, "Overlay Tutorial");
    EXPECT_EQ(engine::ObjectLayers::NameOf(hidden.Layer()), "Overlay Tutorial");
    MiscExt::SetLayerRecursively(root, "Default");
    EXPECT_EQ(hidden.Layer(), 0);
}

TEST_F(SceneObjects, MeasureWhatIsDrawn) {
    SceneObject& root = Show("root", nullptr, {2, 2});
    Show("line", &root, {0, 100});
    Show("glow", &root, {50, 50});
    SceneObject& child = Show("child", &root, {2, 2});
    child.Transform().SetLocalPosition({3, 0});
    EXPECT_EQ(MiscExt::GetBounds(root), (Bounds{{}, {2, 2}}));
    // Root covers x from -1 to 1 and child from 2 to 4, together -1 to 4: centre 1.5, width 5. The
    // line has no width and is left out, or the height would be 100.
    EXPECT_EQ(MiscExt::GetMaxBounds(root, {"glow"}), (Bounds{{1.5f, 0}, {5, 2}}));
    EXPECT_EQ(MiscExt::GetBoundsAsRect(root, false), engine::Rect::FromCenter({}, {2, 2}));
    const engine::Transform* places[] = {&child.Transform(), &root.Transform()};
    // Positions count here and sizes do not: the two places are 0 and 3 on the x axis.
    EXPECT_EQ(MathUtils::GetAABB(places, nullptr), Bounds::FromMinMax({0, 0}, {3, 0}));
    // Root is not part of its own list, so child is what remains beside the two excluded names.
    EXPECT_THAT(MiscExt::GetBoundsList(root, {"glow", "line"}), ElementsAre(Bounds{{3, 0}, {2, 2}}));
    // An inactive child no longer counts, which leaves the square of root.
    child.SetActive(false);
    EXPECT_EQ(MiscExt::GetMaxBounds(root, {"glow"}), (Bounds{{}, {2, 2}}));

    root.Add<engine::TouchArea>().SetSize({5, 7});
    // With true the touch area alone decides, although glow is larger and not excluded. Without it
    // the answer is that of GetMaxBounds, which glow stretches to 50 by 50.
    EXPECT_EQ(ComponentExt::GetMaxBoundsIncludingCanvas(root, {}, true).size, Vec3(5, 7));
    EXPECT_EQ(ComponentExt::GetMaxBoundsIncludingCanvas(root), MiscExt::GetMaxBounds(root));

    SceneObject& empty = SceneObject::Create("empty");
    empty.Transform().SetPosition({7, 8});
    // An object that shows nothing still has a place, so GetBounds gives zero size at its
    // position, while GetMaxBounds falls back to default bounds.
    EXPECT_EQ(MiscExt::GetBounds(empty), (Bounds{{7, 8}, {}}));
    EXPECT_EQ(MiscExt::GetMaxBounds(empty), Bounds());
}

TEST_F(SceneObjects, HaveAnswersForThoseThatAreGone) {
    // A Ref can tell that its component was destroyed, where a plain pointer would dangle. The
    // helpers rely on this to give defaults after DestroyNow below.
    const engine::Ref<engine::ShapeRenderer> gone = Show("gone", nullptr, {1, 1}).Get<engine::ShapeRenderer>();
    EXPECT_EQ(ComponentExt::GetSortingLayer(gone), "Default");
    ComponentExt::SetVisible(gone, false);
    EXPECT_FALSE(gone->IsEnabled());
    gone->Object().DestroyNow();
    EXPECT_FALSE(ComponentExt::IsActive(gone));
    EXPECT_FALSE(ComponentExt::IsVisible(gone));
    EXPECT_EQ(ComponentExt::GetSortingLayer(gone), "Default");
    EXPECT_EQ(ComponentExt::GetSortingOrder(gone), 0);
    EXPECT_EQ(ComponentExt::GetMaxBounds(gone), Bounds());
    // These two calls have no result to check; they pass by not throwing on the dead reference.
    ComponentExt::SetActive(gone, true);
    TransformExt::SetCompOpacity(gone, 1);
}

TEST_F(SceneObjects, StandInRows) {
    SceneObject& row = SceneObject::Create("row");
    const TransformExt::RowLayout layout{.axis = {0, 1}, .padding = {0, 10}};
    SceneObject& first = Show("first", nullptr, {1, 100});
    TransformExt::AppendChildExt(row, first, layout, true);
    EXPECT_EQ(first.Transform().LocalPosition(), Vec3(0, -50)) << "its upper edge begins the row";
    SceneObject& above = Show("above", nullptr, {1, 50});
    SceneObject& below = Show("below", nullptr, {1, 50});
    TransformExt::AppendChildExt(row, above, layout, false);
    TransformExt::AppendChildExt(row, below, layout, true);
    // The first object reaches from 0 down to -100. The centre of above lies 10 of padding and 25
    // of half height over 0, at 35; below lies as far under -100, at -135.
    EXPECT_EQ(above.Transform().LocalPosition(), Vec3(0, 35));
    EXPECT_EQ(below.Transform().LocalPosition(), Vec3(0, -135));
    EXPECT_EQ(above.SiblingIndex(), 0u);
    EXPECT_EQ(below.SiblingIndex(), 2u);
    // Already in the row, below is moved and not added twice: above ends at 35 + 25 = 60, and 10 +
    // 25 more make 95.
    TransformExt::AppendChildExt(row, below, layout, false, 0);
    EXPECT_EQ(below.Transform().LocalPosition(), Vec3(0, 35 + 60)) << "before what is above";
}

TEST_F(SceneObjects, AreCollectedFromTheirTree) {
    SceneObject& root = SceneObject::Create("root");
    SceneObject& off = SceneObject::Create("off", root);
    SceneObject::Create("below", off);
    SceneObject& last = SceneObject::Create("last", root);
    off.SetActive(false);
    int calls = 0;
    // The callback throws each time, yet the test expects two calls and a complete list: a failing
    // callback must not end the walk.
    const auto onAdded = engine::Delegate<void(SceneObject&)>::Free([&](SceneObject&) {
        ++calls;
        throw std::runtime_error("a broken caller");
    });
    // Being inactive, off takes its child below out of the list as well; with false all four
    // objects are found.
    EXPECT_THAT(TransformExt::GetSceneObjects(root, true, onAdded), ElementsAre(&root, &last));
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(TransformExt::GetSceneObjects(root, false).size(), 4u);

    using namespace Kestrow::SDK::Behaviour::Extensions::ComponentExtensions;
    EXPECT_TRUE(IsRoot(root) && !IsRoot(last) && !IsRoot(nullptr));
    EXPECT_EQ(GetSceneObjectPath(last), "root/last");
    auto* const sound = GetOrAddComponent<engine::AudioSource>(last);
    EXPECT_EQ(GetOrAddComponent<engine::AudioSource>(last), sound);
    EXPECT_FALSE(GetOrAddComponent<engine::AudioSource>(nullptr));
    EXPECT_FALSE(MiscExt::isPlayingSafe(sound));
    // Without true the component stays until the application steps; with true, as further down, it
    // is gone at once.
    DeleteComponents<engine::AudioSource>(last);
    EXPECT_TRUE(HasComponent<engine::AudioSource>(last));
    app.Step();
    EXPECT_FALSE(HasComponent<engine::AudioSource>(last));
    last.Add<engine::AudioSource>();
    DeleteComponents<engine::AudioSource>(last, true);
    EXPECT_FALSE(HasComponent<engine::AudioSource>(last));

    const engine::Ref<engine::ShapeRenderer> shape(&last.Add<engine::ShapeRenderer>());
    // An object is named by its path, a shape by the name of its object, and a sound by the path
    // and its clip.
    EXPECT_EQ(Utils::GetDisplayName(&last), "root/last");
    EXPECT_EQ(Utils::GetDisplayName(shape.Get()), "last");
    EXPECT_EQ(Utils::GetDisplayName(&last.Add<engine::AudioSource>()), "root/last:No clip");
    // The delay of 1 is not over after Step(30) but is after a further Step(32). The last call
    // then gets a dead reference and returns false.
    EXPECT_TRUE(Utils::Destroy(shape.Get(), 1));
    app.Step(30);
    EXPECT_TRUE(shape);
    app.Step(32);
    EXPECT_FALSE(shape);
    EXPECT_FALSE(Utils::Destroy(shape.Get()));
}

TEST_F(SceneObjects, AreColouredAsTrees) {
    SceneObject& root = Show("root", nullptr, {1, 1});
    auto& below = *Show("below", &root, {1, 1}).Get<engine::ShapeRenderer>();
    below.SetColor({1, 0, 0, 0.5f});
    TransformExt::SetCompColor(root, {0, 1, 0, 1});
    // The new colour replaces red, green and blue but leaves the alpha of 0.5. SetCompOpacity does
    // change alpha, and 1.7 comes out as 1.
    EXPECT_EQ(below.Color(), (engine::Color{0, 1, 0, 0.5f}));
    TransformExt::SetCompOpacity(root, 1.7f);
    EXPECT_EQ(below.Color(), (engine::Color{0, 1, 0, 1}));
}

/// A widget of the older screens that says how large it is.
class Widget : public engine::Component, public IWidget, public IIgnoreBounds {
public:
    bool UseColliderIfExists() const override { return true; }
    // Differs from the 50 by 50 shape on the same object, so the test can tell which of the two
    // was used.
    Bounds GetWidgetBounds() const override { return {Transform().Position(), {4, 4}}; }
    // Makes GetMaxBounds and ChildrenWithBounds pass over the object, though it shows a shape.
    bool IgnoresBounds() const override { return true; }
};

TEST_F(SceneObjects, AskTheOlderWidgets) {
    SceneObject& root = Show("root", nullptr, {1, 1});
    // A tree without widgets gives no result at all, which differs from bounds of zero size.
    EXPECT_FALSE(ComponentExt::GetMaxWidgetBounds(root));
    SceneObject& between = SceneObject::Create("between", root);
    SceneObject& widget = Show("widget", &between, {50, 50});
    widget.Add<Widget>();
    Show("inner", &widget, {1, 1}).Add<Widget>();
    widget.Transform().SetPosition({10, 0});
    // The search goes through between, which is no widget itself, and takes the 4 by 4 that the
    // widget reports.
    EXPECT_EQ(ComponentExt::GetMaxWidgetBounds(root), (Bounds{{10, 0}, {4, 4}}));
    EXPECT_EQ(MiscExt::GetMaxBounds(root), (Bounds{{}, {1, 1}}));
    EXPECT_THAT(TransformExt::ChildrenWithBounds(between), ElementsAre());
}

TEST(Bounds2D, ContainPointsOnTheirEdges) {
    const Bounds box{{0, 0, 5}, {2, 2, 0}};
    // The box lies at depth 5 and the points at 0, so depth is not compared. Edges belong to the
    // box, but bounds without size do not contain even their own centre.
    EXPECT_TRUE(MiscExt::Contains2D(box, {1, -1}));
    EXPECT_FALSE(MiscExt::Contains2D(box, {1.1f, 0}));
    EXPECT_FALSE(MiscExt::Contains2D({}, {}));
    // From 0.5, half the width of 1 reaches exactly the edge at 1; from 0.6 it would reach 1.1.
    EXPECT_TRUE(MiscExt::ContainsOther2D(box, {{0.5f, 0}, {1, 2}}));
    EXPECT_FALSE(MiscExt::ContainsOther2D(box, {{0.6f, 0}, {1, 2}}));
    // Width 2 divided by 2 is 1. Where the scale is 0 the size becomes 0 instead of infinite, and
    // the centre keeps its depth of 5.
    EXPECT_EQ(ComponentExt::ScaleInverse({{0, 0, 5}, {2, 2, 2}}, {2, 0}), (Bounds{{0, 0, 5}, {1, 0, 0}}));
}

TEST_F(SceneObjects, Turn) {
    EXPECT_NEAR(MiscExt::AngleSigned({1, 0, 0}, {0, 1, 0}), 90, 1e-4);
    EXPECT_NEAR(MiscExt::AngleSigned({0, 1, 0}, {1, 0, 0}), -90, 1e-4);
    engine::Transform& transform = SceneObject::Create("a").Transform();
    TransformExtensions::LookAt2D(transform, {1, 0});
    // The negative x axis is the side that faces the target, so a target on the right takes half a
    // turn.
    EXPECT_NEAR(transform.WorldRotation().Euler().z, 180, 1e-3);
    TransformExtensions::LookAt2D(transform, {0, 1});
    // Facing upwards is a turn of -90 degrees. It swaps the width of 4 with the height of 2 and
    // carries the centre from 1, 0 to 0, -1.
    const Bounds turned = ComponentExt::TransformBounds(transform, {{1, 0}, {4, 2, 0}}, true);
    EXPECT_NEAR(turned.size.x, 2, 1e-4);
    EXPECT_NEAR(turned.size.y, 4, 1e-4);
    EXPECT_NEAR(turned.center.y, -1, 1e-4);
}

}  // namespace
}  // namespace KestrowLib::Extensions
