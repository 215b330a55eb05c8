#include "client/screens/legacy_ui/node/node.h"

#include <gtest/gtest.h>

#include "client/screens/legacy_ui/input/widget.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;

SceneObject& AddChild(SceneObject& parent, const char* name) { return SceneObject::Create(name, parent); }

TEST(Node, FindsItsPartsByNameTheNearestLevelFirst) {
    test_support::TestApplication app;
    SceneObject& screen = SceneObject::Create("Screen");
    const Node& node = screen.Add<Node>();
    SceneObject& first = AddChild(screen, "First");
    SceneObject& deep = AddChild(first, "Title");
    SceneObject& title = AddChild(screen, "Title");
    SceneObject& body = AddChild(deep, "Body");
    SceneObject& text = AddChild(body, "Text");
    first.SetActive(false);

    EXPECT_EQ(node.GetChildSceneObject("Title"), &title);
    EXPECT_EQ(node.GetChildSceneObject("Text"), &text);
    EXPECT_EQ(node.GetChildSceneObject("Body/Text"), &text);
    EXPECT_EQ(node.GetChildSceneObject("Title", first), &deep);
    EXPECT_EQ(node.GetChildSceneObject("Nobody"), nullptr);
    EXPECT_EQ(node.GetChildLabel("Title"), nullptr);
    const engine::Ref<SceneObject> gone;
    EXPECT_EQ(node.GetChildSceneObject("Title", gone), nullptr) << "not another part of the same name";
    app->Scenes().Clear();
}

class Unlucky : public Node {
public:
    static void Describe(engine::ClassBuilder<Unlucky>& type) { type.Base<Node>(); }
    std::string hooks;

protected:
    void OnAwake() override {
        Transform().SetLocalPosition({3, 4});
        throw std::runtime_error("no luck");
    }
    void RegisterServerCommands() override { throw std::runtime_error("none here either"); }
    void OnStart() override { hooks += "start "; }
    void OnActiveChanged(bool enabled) override { hooks += enabled ? "on " : "off "; }
    void OnDie() override { hooks += "die "; }
};

/// A screen with a broken part still works, and whoever waits for the part hears of it.
TEST(Node, GoesOnWithItsLifeAfterAFailure) {
    test_support::TestApplication app;
    auto& node = SceneObject::Create("Unlucky").Add<Unlucky>();
    std::string heard;
    node.OnPostStart += Node::Callback::Free([&](Node&) { heard += "started "; });
    node.OnPostDie += Node::Callback::Free([&](Node& dying) {
        heard += static_cast<Unlucky&>(dying).hooks;
        EXPECT_FALSE(dying.IsAlive());
    });
    EXPECT_EQ(node.Initial().InitialPosition, engine::Vec3(3, 4));
    app.Step();
    node.Object().Destroy();
    app.Step();
    EXPECT_EQ(heard, "started on start off die ");
    EXPECT_FALSE(app.errors.empty());
    app->Scenes().Clear();
}

TEST(Node, IsLiftedOnce) {
    test_support::TestApplication app;
    SceneObject& screen = SceneObject::Create("Screen");
    auto& node = screen.Add<Node>();
    auto& low = AddChild(screen, "Low").Add<engine::SpriteRenderer>();
    auto& high = AddChild(screen, "High").Add<engine::SpriteRenderer>();
    low.SetSortingOrder(5);
    high.SetSortingOrder(100);
    node.SetDefaultZ(1000);
    node.UpdateSortingOrder();
    node.UpdateSortingOrder();
    EXPECT_EQ(low.SortingOrder(), 1005);
    EXPECT_EQ(high.SortingOrder(), 100);
    app->Scenes().Clear();
}

}  // namespace
}  // namespace KestrowLib
