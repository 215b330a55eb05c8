#include <gtest/gtest.h>

#include "engine/anim/animator.h"
#include "engine/anim/sprite_animator.h"
#include "engine/register_types.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

class Clips : public testing::Test {
protected:
    SceneObject& Load(const std::string& object) {
        app.AddAsset("scenes/test.json", R"({"objects": [)" + object + "]}");
        return *app->Scenes().LoadNow("test")->Roots().front();
    }
    static inline const bool areTypesKnown = (RegisterEngineTypes(), true);
    test_support::TestApplication app;
};

TEST_F(Clips, PicturesFollowAsTheirWrapModeSays) {
    app.AddAsset("fx/digits.json", R"({"class": "SpriteAnimation", "clips": [
        {"name": "Loop", "framesPerSecond": 10, "frames": [{}, {}, {}, {}]},
        {"name": "Section", "framesPerSecond": 10, "wrapMode": "LoopSection", "loopStart": 2, "frames": [{}, {}, {}, {}]},
        {"name": "Once", "framesPerSecond": 10, "wrapMode": "Once", "frames": [{"event": "a"}, {"event": "b"}, {}, {"event": "d"}]},
        {"name": "PingPong", "framesPerSecond": 10, "wrapMode": "PingPong", "frames": [{}, {}, {}, {}]}]})");
    auto& digits = *Load(R"({"name": "Digits", "components": [{"class": "SpriteAnimator", "library": "fx/digits"}]})")
                        .Get<SpriteAnimator>();
    std::string told;
    using Listener = SpriteAnimator::Listener;
    digits.OnEvent(Listener(digits, [&](const std::string& event) { told += event; }));
    digits.OnCompleted(Listener(digits, [&](const std::string& clip) { told += "." + clip; }));
    const auto frames = [&](const char* clip) {
        digits.Play(digits.FindClip(clip));
        std::string seen = std::to_string(digits.CurrentFrame());
        for (int i = 0; i < 7; ++i) {
            app.Step(1, 0.1);
            seen += std::to_string(digits.CurrentFrame());
        }
        return seen;
    };
    EXPECT_EQ(frames("Loop"), "01230123");
    EXPECT_EQ(frames("Section"), "01232323");
    EXPECT_EQ(frames("PingPong"), "01232101");
    EXPECT_EQ(told, "");
    EXPECT_EQ(frames("Once"), "01233333");
    EXPECT_EQ(told, "abd.Once");
    EXPECT_FALSE(digits.IsPlaying());

    // A long frame skips none of the events; a picture that is set doesn't tell its own.
    told.clear();
    digits.Play(digits.FindClip("Once"));
    digits.SetFrame(3);
    EXPECT_EQ(told, "a");
    digits.PlayFromFrame(digits.FindClip("Once"), 1);
    app.Step(1, 1);
    EXPECT_EQ(told, "abd.Once");
    digits.StopAndResetFrame();
    EXPECT_EQ(digits.CurrentFrame(), 0);
}

struct NotedState : AnimatorStateBehaviour {
    void OnStateEnter(Animator&, const std::string& state, int layer) override {
        log += "+" + state + std::to_string(layer);
    }
    void OnStateExit(Animator&, const std::string& state, int) override { log += "-" + state; }
    static inline std::string log;
};

TEST_F(Clips, AnAnimatorGoesWhereItsParametersLead) {
    TypeRegistry::Instance().Add<NotedState>();
    app.AddAsset("fx/rise.json", R"({"class": "AnimationClip", "length": 0.3, "tracks": [
        {"member": "position.y", "curve": [{"time": 0}, {"time": 0.3, "value": 9}]}]})");
    app.AddAsset("fx/door.json", R"({"class": "AnimatorStates", "layers": [{"states": [
        {"name": "Closed", "next": [{"to": "Opening", "when": "Open"}]},
        {"name": "Opening", "clip": "fx/rise", "behaviours": ["NotedState"], "next": [{"to": "Open"}]},
        {"name": "Open", "next": [{"to": "Closed", "unless": "Open"}, {"to": "Closed", "when": "Slam"}]}]}]})");
    auto& door =
        *Load(R"({"name": "Door", "components": [{"class": "Animator", "states": "fx/door"}]})").Get<Animator>();
    app.Step(5, 0.1);
    EXPECT_TRUE(door.IsInState("Closed"));
    door.SetBool("Open", true);
    app.Step(1, 0.1);
    EXPECT_TRUE(door.IsInState("Opening"));
    door.SetSpeed(0);
    app.Step(9, 0.1);
    EXPECT_TRUE(door.IsInState("Opening")) << "held";
    door.SetSpeed(1);
    app.Step(4, 0.1);
    EXPECT_TRUE(door.IsInState("Open"));
    EXPECT_EQ(door.Transform().LocalPosition().y, 9);
    EXPECT_EQ(NotedState::log, "+Opening0-Opening");

    door.SetTrigger("Slam");
    app.Step(1, 0.1);
    EXPECT_TRUE(door.IsInState("Closed"));
    app.Step(6, 0.1);
    EXPECT_TRUE(door.IsInState("Open")) << "the trigger was used up, and the door is to be open";
    door.SetBool("Open", false);
    app.Step(1, 0.1);
    EXPECT_TRUE(door.IsInState("Closed"));
    EXPECT_TRUE(app.errors.empty());
}

}  // namespace
}  // namespace engine
