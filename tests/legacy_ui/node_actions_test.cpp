#include <gtest/gtest.h>

#include "client/base/core/ioc/active_container.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;
using engine::Vec2;

constexpr double Frame = 0.1;

class NodeActions : public testing::Test {
protected:
    ~NodeActions() override { app->Scenes().Clear(); }

    void Step(int frames = 1) { app.Step(frames, Frame); }
    NodeActionHandler Note(const char* what) {
        return NodeActionHandler::Free([this, what](NodeAction&) { heard += what; });
    }
    engine::Delegate<void()> NoteCall(const char* what) {
        return engine::Delegate<void()>::Free([this, what] { heard += what; });
    }
    Vec2 Place() const { return node.Transform().LocalPosition().Xy(); }

    test_support::TestApplication app;
    Node& node = SceneObject::Create("Node").Add<Node>();
    std::string heard;
};

TEST_F(NodeActions, GoTheirWayInTheirTimeAndShape) {
    node.RunAction(NodeActionMoveTo::Create(1, {10, 20})->OnFinish(Note("end")));
    Step(5);
    EXPECT_NEAR(Place().x, 5, 1e-4);
    EXPECT_EQ(heard, "");
    Step(5);
    EXPECT_EQ(Place(), Vec2(10, 20));
    EXPECT_EQ(heard, "end");
    EXPECT_FALSE(node.HasRunningActions());

    // There and back, and the other way round.
    node.RunAction(NodeActionScaleTo::Create(1, 3)->SetPingPong(true));
    Step(5);
    EXPECT_NEAR(node.Transform().LocalScale().x, 3, 1e-4);
    Step(5);
    EXPECT_NEAR(node.Transform().LocalScale().x, 1, 1e-4);
    node.RunAction(NodeActionMoveTo::Create(1, {0, 0})->SetReverse(true));
    Step(2);
    EXPECT_NEAR(Place().x, 2, 1e-4);

    // A turn counts degrees: from 350 to 10 it is the long way.
    node.StopAllActions();
    node.Transform().SetAngle(350);
    node.RunAction(NodeActionRotateTo::Create(1, 10));
    Step(5);
    EXPECT_NEAR(node.Transform().LocalRotation().Euler().z, 180, 0.1);
}

TEST_F(NodeActions, RunInSequenceTogetherAndUntilTheFirst) {
    node.RunAction(NodeActionSequence::Create({NodeActionDelay::Create(0.2f), NodeActionInvoke::Create(NoteCall("a")),
                                               NodeActionInvoke::Create(NoteCall("b"))}));
    Step(2);
    EXPECT_EQ(heard, "");
    Step();
    EXPECT_EQ(heard, "a");
    Step();
    EXPECT_EQ(heard, "ab");
    EXPECT_FALSE(node.HasRunningActions());

    heard.clear();
    node.RunAction(NodeActionParallel::Create({NodeActionDelay::Create(0.1f)->OnFinish(Note("1")),
                                               NodeActionDelay::Create(0.2f)->OnFinish(Note("2"))})
                       ->OnFinish(Note("all")));
    Step();
    EXPECT_EQ(heard, "1");
    Step();
    EXPECT_EQ(heard, "12all");

    heard.clear();
    node.RunAction(NodeActionSpawn::Create({NodeActionDelay::Create(0.1f)->OnFinish(Note("1")),
                                            NodeActionDelay::Create(0.2f)->OnFinish(Note("2"))})
                       ->OnFinish(Note("first")));
    Step(3);
    EXPECT_EQ(heard, "1first");

    heard.clear();
    const auto round =
        NodeActionSequence::Create({NodeActionInvoke::Create(NoteCall("a")), NodeActionInvoke::Create(NoteCall("b"))});
    round->Repeat(true);
    round->OnFinish(Note("end"))->OnEnd(Note("."));
    node.RunAction(round);
    Step(5);
    EXPECT_EQ(heard, "ababa");
    node.StopAllActions();
    EXPECT_EQ(heard, "ababa.");
}

/// One that fails, or whose target is gone, harms no other on the same node.
TEST_F(NodeActions, OutliveNeitherTheirTargetNorTheirFailure) {
    SceneObject& other = SceneObject::Create("Other");
    node.RunAction(NodeActionMoveTo::Create(1, {1, 1}));
    node.RunAction(NodeActionMoveTo::Create(1, {1, 1})->OnFinish(Note("finished"))->OnEnd(Note("ended")), other);
    node.RunAction(
        NodeActionInvoke::Create(engine::Delegate<void()>::Free([] { throw std::runtime_error("broken"); })));
    other.DestroyNow();
    Step(10);
    EXPECT_EQ(heard, "ended");
    EXPECT_EQ(Place(), Vec2(1, 1));
    EXPECT_FALSE(node.HasRunningActions());
    ASSERT_FALSE(app.errors.empty());
    EXPECT_NE(app.errors.back().find("Failed to update node action for node 'Node'"), std::string::npos);

    heard.clear();
    Node& third = SceneObject::Create("Third").Add<Node>();
    const auto move = NodeActionMoveTo::Create(0.1f, {1, 1});
    move->SetTargetObject(&third);
    node.RunAction(NodeActionSequence::Create(
        {NodeActionDelay::Create(0.2f), move, NodeActionInvoke::Create(NoteCall("the rest"))}));
    third.Object().DestroyNow();
    Step(5);
    EXPECT_EQ(heard, "the rest");

    const engine::Component* gone = nullptr;
    EXPECT_FALSE(node.RunAction(NodeActionFadeOut::Create(1), gone));
}

TEST_F(NodeActions, AdvanceOnceAFrameWhileOthersComeAndGo) {
    const auto goes = NodeActionDelay::Create(1), stays = NodeActionDelay::Create(1),
               comes = NodeActionDelay::Create(1);
    node.RunAction(goes);
    node.RunAction(NodeActionDelay::Create(0.1f)->OnFinish(NodeActionHandler::Free([&](NodeAction&) {
        node.StopAction(goes);
        node.RunAction(comes);
    })));
    node.RunAction(stays);
    Step();
    EXPECT_NEAR(stays->AccTime(), 0.1f, 1e-5);
    EXPECT_EQ(comes->AccTime(), 0);
    Step();
    EXPECT_NEAR(stays->AccTime(), 0.2f, 1e-5);
    EXPECT_NEAR(comes->AccTime(), 0.1f, 1e-5);
    EXPECT_EQ(goes->AccTime(), 0);

    const auto again = NodeActionDelay::Create(0.2f);
    again->OnFinish(NodeActionHandler::Free([&](NodeAction& ended) { node.RunAction(ended.shared_from_this()); }));
    node.RunAction(again);
    Step(3);
    EXPECT_NEAR(again->AccTime(), 0.1f, 1e-5);
    node.StopAction(again);
}

TEST_F(NodeActions, StandStillWhileTheirNodeIsOff) {
    node.RunAction(NodeActionMoveTo::Create(1, {10, 0}));
    Step(3);
    node.Object().SetActive(false);
    Step(20);
    EXPECT_NEAR(Place().x, 3, 1e-4);
    node.Object().SetActive(true);
    Step(7);
    EXPECT_EQ(Place().x, 10);
}

TEST_F(NodeActions, ShowAndHideANode) {
    const auto note = [this](const char* what) { return Node::Callback::Free([this, what](Node&) { heard += what; }); };
    node.ShowNode(false, 0.4f, note("first"));
    Step();
    node.ShowNode(false, 0.4f, note("second"));  // takes the place of the one before
    Step(10);
    EXPECT_EQ(heard, "second");
    EXPECT_FALSE(node.IsActive());
    node.ShowNode(false, 0.4f, note("!"));
    node.Fade(true, 0.4f, note("!"));
    EXPECT_EQ(heard, "second!!");
    node.ShowNode(true);
    EXPECT_TRUE(node.IsActive());
    Step(10);
    EXPECT_NEAR(node.Transform().LocalScale().x, 1, 1e-3);
}

}  // namespace
}  // namespace KestrowLib
