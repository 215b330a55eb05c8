#include <gtest/gtest.h>

#include "engine/anim/skeleton_player.h"
#include "engine/anim/tween.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using test_support::TestApplication;

TEST(Tween, StartsFromTheValueAtItsFirstStep) {
    TestApplication app;
    Transform& place = SceneObject::Create("pawn").Transform();
    bool done = false;
    Tween move = MoveTo(place, {10, 0}, 1).SetEase(Ease::Linear).OnComplete([&] { done = true; });
    place.SetPosition({5, 0});
    app.Step(30);
    EXPECT_NEAR(place.Position().x, 7.5f, 0.01f);
    app.Step(31);
    EXPECT_EQ(place.Position().x, 10);
    EXPECT_TRUE(done);
    EXPECT_TRUE(move.IsComplete());
}

TEST(Tween, LoopsThereAndBackUntilItIsKilled) {
    TestApplication app;
    SceneObject& object = SceneObject::Create("ring");
    Tween pulse = ScaleTo(object.Transform(), {2, 2, 1}, 0.5f).SetEase(Ease::Linear).SetLoops(-1, LoopKind::Yoyo);
    app.Step(30 + 30 + 15);
    EXPECT_NEAR(object.Transform().LocalScale().x, 1.5f, 0.02f);
    KillTweensOf(object.Transform());
    EXPECT_FALSE(pulse.IsActive());
    EXPECT_TRUE(pulse.Done().IsDone());
    Tween other = ScaleTo(object.Transform(), {3, 3, 1}, 0.5f);
    object.DestroyNow();
    app.Step();
    EXPECT_FALSE(other.IsActive());
}

TEST(Tween, SequencesRunTheirPartsInOrder) {
    TestApplication app;
    Transform& a = SceneObject::Create("a").Transform();
    Transform& b = SceneObject::Create("b").Transform();
    std::string log;
    Transform& c = SceneObject::Create("c").Transform();
    TweenSequence sequence;
    sequence.Append(MoveTo(a, {1, 0}, 0.5f))
        .Join(MoveTo(b, {1, 0}, 0.25f))
        .AppendCall([&] { log += a.Position().x == 1 ? "moved " : "early "; })
        .Append(MoveTo(a, {0, 0}, 0.5f))
        .Insert(0.25f, MoveTo(c, {1, 0}, 0.25f));
    const Task<> done = sequence.Start().Done();
    app.Step(20);
    EXPECT_EQ(b.Position().x, 1);
    EXPECT_GT(c.Position().x, 0);
    EXPECT_LT(c.Position().x, 1);
    EXPECT_EQ(log, "");
    app.Step(42);
    EXPECT_EQ(log, "moved ");
    EXPECT_EQ(a.Position().x, 0);
    EXPECT_TRUE(done.IsDone());
}

TEST(Tween, SequencesLeaveOutKilledPartsAndCanRunAgain) {
    TestApplication app;
    Transform& a = SceneObject::Create("a").Transform();
    Transform& b = SceneObject::Create("b").Transform();
    int calls = 0;
    TweenSequence sequence;
    sequence.Append(MoveTo(a, {1, 0}, 0.5f)).Join(MoveTo(b, {1, 0}, 0.5f)).AppendCall([&] { ++calls; });
    sequence.AppendPause(0.5f);
    Tween all = sequence.Start();
    app.Step(15);
    KillTweensOf(b);
    const float stopped = b.Position().x;
    app.Step(25);
    EXPECT_EQ(a.Position().x, 1);
    EXPECT_EQ(b.Position().x, stopped);
    EXPECT_EQ(calls, 1);
    all.Restart();
    EXPECT_EQ(a.Position().x, 0);
    app.Step(40);
    EXPECT_EQ(a.Position().x, 1);
    EXPECT_EQ(calls, 2);
}

TEST(Tween, LeavesADeadTargetAlone) {
    TestApplication app;
    SceneObject& object = SceneObject::Create("pawn");
    bool completed = false;
    Tween move = MoveTo(object.Transform(), {1, 0}, 1).OnComplete([&] { completed = true; });
    app.Step(2);
    object.DestroyNow();
    app->Scenes().EndFrame();
    move.Rewind();
    move.Complete();
    EXPECT_FALSE(move.IsActive());
    EXPECT_FALSE(completed);
}

TEST(Tween, PathsTellEachPointOnceAndKeepAnEvenPace) {
    TestApplication app;
    Transform& pawn = SceneObject::Create("pawn").Transform();
    std::vector<int> points;
    FollowPath(pawn, {.points = {{1, 0}, {1, 3}, {5, 3}}, .onPoint = [&](int i) { points.push_back(i); }}, 0.8f)
        .SetEase(Ease::Linear);
    app.Step(24);
    EXPECT_NEAR(pawn.Position().y, 3, 0.01f);
    EXPECT_NEAR(pawn.Position().x, 1, 0.01f);
    app.Step(30);
    EXPECT_EQ(points, (std::vector<int>{0, 1, 2, 3}));
}

TEST(Skeleton, PlaysQueuesAndTells) {
    TestApplication app;
    app.AddAsset("skeletons/die.json", R"({"height": 10, "parts": [{"name": "face"}],
        "skins": {"gold": {"face": ""}},
        "animations": {"Roll": {"duration": 0.5, "tracks": {"face": {"angle": [[0, 0], [0.5, 360]]}},
                                "events": [[0.25, "click"]]},
                       "Wait": {"duration": 0.2, "tracks": {}}}})");
    auto& player = SceneObject::Create("die").Add<SkeletonPlayer>();
    player.SetSkeleton(app->Assets().Load<const Skeleton>("die"));
    std::string log;
    const auto note = Delegate<void(const std::string&)>::Free([&](const std::string& name) { log += name + " "; });
    player.OnCompleted(note);
    player.OnEvent(note);
    EXPECT_EQ(player.GetSkeleton()->DurationOf("Roll"), 0.5f);
    EXPECT_FALSE(player.Play("Jump"));
    EXPECT_TRUE(player.SetSkin("gold"));
    EXPECT_TRUE(player.Play("Roll"));
    EXPECT_TRUE(player.Queue("Wait", true));
    app.Step(33);
    EXPECT_EQ(log, "click Roll ");
    EXPECT_EQ(player.Current(), "Wait");
    player.Rest(0.1f);
    EXPECT_EQ(player.Current(), "");

    log.clear();
    player.SetSpeed(-1);
    player.Play("Roll");
    player.SetNormalizedTime(0.75f);
    app.Step(20);
    EXPECT_EQ(log, "click ");
    app.Step(5);
    EXPECT_EQ(log, "click Roll ");

    // Beside what plays, on a track of its own.
    player.SetSpeed(1);
    player.SetSkeleton(player.GetSkeleton());
    player.Play("Roll", true);
    app.Step(6);
    log.clear();
    EXPECT_FALSE(player.PlayOver(1, "Jump"));
    EXPECT_TRUE(player.PlayOver(1, "Wait"));
    EXPECT_TRUE(player.QueueOver(1, "Roll"));
    app.Step(30);
    EXPECT_EQ(log, "click Wait Roll click ") << "the one below goes on";
    player.RestOver(1);
    log.clear();
    app.Step(30);
    EXPECT_EQ(log, "click Roll ");

    // With a pause in between, also behind one that never ends, and behind nothing at all.
    log.clear();
    EXPECT_TRUE(player.Queue("Wait", false, 0.5f));
    EXPECT_TRUE(player.QueueOver(1, "Wait", false, 0.5f));
    app.Step(24);
    EXPECT_EQ(player.Current(), "") << "the turn is over, the pause isn't";
    EXPECT_EQ(log, "click Roll ");
    app.Step(60);
    EXPECT_EQ(log, "click Roll Wait Wait ");
    EXPECT_TRUE(app.errors.empty());
}

}  // namespace
}  // namespace engine
