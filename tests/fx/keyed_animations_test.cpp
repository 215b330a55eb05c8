/*
 * Exercises the older motion components: notifies fired by pictures and clips, animations played
 * by key, particle bursts, sparkles and splines. Each test writes a small scene as JSON, loads it,
 * lets time pass in steps of 0.05 seconds, and reads positions, flags and logs back. Lengths and
 * delays in the JSON are chosen to fall clearly before or after the moments at which a test looks,
 * so changing a time there usually means changing a Run as well. The animation and particle
 * managers are reached through static calls, and the fixture starts the services before each test
 * and removes them after it.
 */
#include <gtest/gtest.h>

#include "client/screens/fx/splines/follow_spline_action.h"
#include "client/screens/fx/splines/spline_followers.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/effects/move_particles.h"
#include "client/screens/legacy_ui/effects/particles_behavior.h"
#include "client/screens/legacy_ui/effects/shine_spawner.h"
#include "client/screens/legacy_ui/keyed/anim_notify_kinds.h"
#include "client/screens/legacy_ui/keyed/editor_components.h"
#include "client/screens/legacy_ui/keyed/keyed_animation_player.h"
#include "client/subsystems.h"
#include "engine/anim/clip_player.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;

class OlderMotion : public testing::Test {
protected:
    OlderMotion() { test_support::StartServices({}); }
    ~OlderMotion() override { IOC::ActiveContainer::RemoveAll(); }

    // Wraps the text of one object into a scene and returns that object as the first root. The
    // asset name is the same each time, so a test loads one scene.
    SceneObject& Load(const std::string& object) {
        app.AddAsset("scenes/test.json", R"({"objects": [)" + object + "]}");
        return *app->Scenes().LoadNow("test")->Roots().front();
    }
    void Run(float seconds) {
        // The slack of 0.001 takes up the rounding of the summed floats. Run(0.5f) makes ten steps
        // even if the sum stands a hair below 0.5 after the tenth.
        for (float passed = 0; passed < seconds - 0.001f; passed += 0.05f) app->Step(0.05);
    }

    // Registers the types once, before the first fixture exists, since the scenes refer to them by
    // name.
    static inline const bool areTypesKnown = (RegisterTypes(), true);
    test_support::TestApplication app;
};

/// A die whose third picture says "hit".
constexpr const char* Die = R"({"class": "SpriteAnimation", "clips": [
    {"name": "Roll", "framesPerSecond": 10, "wrapMode": "Once", "frames": [{}, {}, {"event": "Hit"}, {}]},
    {"name": "Wait", "framesPerSecond": 10, "frames": [{}, {}, {}, {}, {}]}]})";

// Follows a chain of notifies. The third picture fires "hit", which needs two rolls to light the
// spark and then triggers the notifies tagged "off"; that hides the shadow, although its own name
// "never" isn't fired. The end of a roll fires "later" after a delay, and this switches the tagged
// notify off.
TEST_F(OlderMotion, NotifiesFireByNameCountAndTag) {
    app.AddAsset("fx/die.json", Die);
    SceneObject& die = Load(R"({"name": "Die", "components": [
        {"class": "SpriteAnimator", "library": "fx/die"},
        {"class": "AnimNotifyActivate", "notifyName": "hit", "target": "Spark", "triggerThreshold": 2, "postTriggerTags": "off,,off"},
        {"class": "AnimNotifyActivate", "tag": "off", "notifyName": "never", "target": "Shadow", "activate": false},
        {"class": "AnimNotifyDelayEvent", "notifyName": "manager.anim.end.2d", "delayedEventName": "later", "delay": 0.5},
        {"class": "AnimNotifyEnableNotify", "notifyName": "later", "targetTags": "off"},
        {"class": "AnimationEventManager"}],
        "children": [{"name": "Spark", "active": false}, {"name": "Shadow"}]})");
    std::string heard;
    auto& manager = *die.Get<AnimationEventManager>();
    manager.OnTriggerEvent.AddListener(
        {die, [&](const std::string& name, AnimationEventManager&) { heard += name + " "; }});
    // Four pictures at ten a second last 0.4 seconds, so 0.5 covers the end of the clip. The event
    // delayed by another 0.5 isn't due before 0.9, which is why `heard` has only two names after
    // the first roll.
    const auto roll = [&] {
        die.Get<engine::SpriteAnimator>()->Play();
        Run(0.5f);
    };
    roll();
    EXPECT_EQ(heard, "hit manager.anim.end.2d ");
    EXPECT_FALSE(die.FindChild("Spark")->IsActive()) << "only each second time";
    // The second "hit" comes at about 0.7 seconds, before the delayed event can switch off the
    // notify that hides the shadow. A longer clip or a shorter delay could turn this order round.
    roll();
    EXPECT_TRUE(die.FindChild("Spark")->IsActive());
    EXPECT_FALSE(die.FindChild("Shadow")->IsActive()) << "the notify with the tag follows";
    Run(0.6f);
    // Tags are found whatever their case, as names are: the clip says "Hit" and the notify "hit".
    EXPECT_FALSE(manager.FindNotifies<AnimNotify>("OFF").front()->IsEnabled());
    EXPECT_TRUE(app.errors.empty());
}

TEST_F(OlderMotion, KeysPlayOnTheObjectAndEaseBack) {
    app.AddAsset("fx/die.json", Die);
    SceneObject& die = Load(
        R"({"name": "Die", "position": [5, 0], "components": [{"class": "SpriteAnimator", "library": "fx/die"},
        {"class": "AnimationPlayer"}, {"class": "AnimationInstance"}]})");
    auto& player = *die.Get<AnimationPlayer>();
    EXPECT_FALSE(player.PlayAnimation("roll")) << "nobody knows any animation";
    // Kept on an object of its own so that the test can destroy it at the end without touching the
    // player.
    auto& bundle = SceneObject::Create("bundle").Add<AnimBundle>();
    bundle.AnimationBank = {{.AnimationKey = "Roll", .ClipName = "Roll"}, {.AnimationKey = "Wait", .ClipName = "Wait"}};
    EXPECT_TRUE(AnimationManager::Instance()->RegisterBank(std::make_shared<AnimationBankFromBundle>(bundle)));
    EXPECT_TRUE(player.PlayAnimation("roll"));
    EXPECT_TRUE(player.IsPlaying("ROLL"));
    EXPECT_EQ(die.Get<engine::SpriteAnimator>()->CurrentClip()->name, "Roll");
    // Stands in for an animation that moves the object. Its place of rest is 5, where it stood
    // when the animation began.
    die.Transform().SetLocalPosition({50, 0});
    player.StopAnimation();
    // A new animation may begin while the object still eases back, and it must not take the place
    // on the way for the new place of rest. The object is at 5 again 0.3 seconds later.
    EXPECT_TRUE(player.PlayAnimation("Wait")) << "while the other one eases back";
    Run(0.3f);
    EXPECT_TRUE(player.IsPlaying("Wait"));
    EXPECT_NEAR(die.Transform().LocalPosition().x, 5, 0.01f);
    // Plays, moves the object away and stops. With `force` it is back at rest at once; without, it
    // needs some steps.
    const auto playAndStop = [&](bool force) {
        EXPECT_TRUE(player.PlayAnimation("Roll"));
        die.Transform().SetLocalPosition({50, 0});
        player.StopAnimation(force);
    };
    playAndStop(true);
    EXPECT_EQ(die.Transform().LocalPosition().x, 5) << "stopped while it was away";
    playAndStop(false);
    app->Step(0.05);
    // Interrupts the way back with a second play and stop. The object is still beyond 5 a step
    // later, and switching it off then puts it at exactly 5: the first place of rest was kept, not
    // one from the middle of the way.
    playAndStop(false);  // on its way back
    app->Step(0.05);
    EXPECT_GT(die.Transform().LocalPosition().x, 5);
    die.SetActive(false);
    EXPECT_EQ(die.Transform().LocalPosition().x, 5);
    die.SetActive(true);
    die.Transform().SetLocalPosition({70, 0});
    // A stop with nothing playing must leave the object alone, or it would jump back to an old
    // place of rest.
    player.StopAnimation(true);
    EXPECT_EQ(die.Transform().LocalPosition().x, 70) << "nothing plays: it may be anywhere";
    // The manager still holds the bank, but the bank doesn't keep the bundle's animations alive.
    bundle.Object().DestroyNow();
    EXPECT_FALSE(player.PlayAnimation("Wait")) << "its animations went with the bundle";
}

/// A template of its own for each, two at once in step, and everything as before when they end.
TEST_F(OlderMotion, InstancesShareTheirPicturesAndLeaveNothingBehind) {
    app.AddAsset("fx/die.json", Die);
    app.AddAsset("fx/shown.json", R"({"objects": [{"name": "Shown", "components": [
        {"class": "SpriteAnimator"}, {"class": "AnimationInstance", "type": "SpriteAnimation"}]}]})");
    // "Wait" brings a template that is made for each player; "Broken" has neither clip nor
    // template, so playing it must fail with an error.
    SceneObject& pair = Load(R"({"name": "Pair", "components": [{"class": "AnimBundle", "animationBank": [
        {"animationKey": "Wait", "library": "fx/die", "clipName": "Wait", "animationInstancePrefab": "fx/shown"},
        {"animationKey": "Broken"}]}],
        "children": [{"name": "One", "components": [{"class": "SpriteRenderer"}, {"class": "AnimationPlayer"}]},
                     {"name": "Two", "components": [{"class": "AnimationPlayer"}]}]})");
    auto& manager = *AnimationManager::Instance();
    const auto bank = std::make_shared<AnimationBankFromBundle>(*pair.Get<AnimBundle>());
    EXPECT_TRUE(manager.RegisterBanks({bank}));
    // The same bank a second time adds nothing, and the result says so.
    EXPECT_FALSE(manager.RegisterBanks({bank}));
    SceneObject& one = *pair.FindChild("One");
    auto &first = *one.Get<AnimationPlayer>(), &second = *pair.FindChild("Two")->Get<AnimationPlayer>();
    EXPECT_TRUE(first.PlayAnimation("wait"));
    // The object's own picture is hidden while the instance shows the animation in its place.
    EXPECT_FALSE(one.Get<engine::SpriteRenderer>()->IsEnabled());
    Run(0.35f);
    // Begins 0.35 seconds after the first player and still lands on the same picture, because
    // players of one key keep in step. The check that the picture isn't the first one keeps two
    // fresh starts from passing as a match.
    EXPECT_TRUE(second.PlayAnimation("Wait"));
    const auto frame = [](const AnimationPlayer& player) {
        return player.CurrentAnimInstance()->GetAnimator()->CurrentFrame();
    };
    EXPECT_EQ(frame(second), frame(first));
    EXPECT_GT(frame(first), 0);
    // Comes on top of the running animation instead of replacing it, so there are two instances
    // below the object.
    EXPECT_TRUE(first.PlayChildAnimation("Wait"));
    EXPECT_EQ(one.Children().size(), 2u);
    first.StopAnimation();
    EXPECT_FALSE(one.Get<engine::SpriteRenderer>()->IsEnabled()) << "not before it has eased back";
    // Once it has eased back, both instances are gone and the object's own picture shows again.
    Run(0.3f);
    EXPECT_TRUE(one.Children().empty());
    EXPECT_TRUE(one.Get<engine::SpriteRenderer>()->IsEnabled());
    // Switching the object off ends its animation too; the instance is gone a step later.
    second.Object().SetActive(false);
    app->Step(0.05);
    EXPECT_TRUE(second.Object().Children().empty());
    EXPECT_TRUE(app.errors.empty());
    EXPECT_FALSE(first.PlayAnimation("Broken"));
    EXPECT_EQ(app.errors.size(), 1u) << "nothing can show it";
}

TEST_F(OlderMotion, AClipOfOneObjectPlaysASoundParticlesAndTheNextOne) {
    // The lid's curve has a slope of 50 at both ends, and 20 units in 0.4 seconds is just that, so
    // it rises in a straight line. The events at 0.2 and 0.4 seconds fire notifies on the object
    // that plays the clip.
    app.AddAsset("fx/open.json", R"({"class": "AnimationClip", "length": 0.4, "tracks": [
        {"target": "Lid", "member": "position.y", "curve": [{"time": 0}, {"time": 0.4, "value": 20, "in": 50, "out": 50}]},
        {"member": "SpriteAnimationAdapter.color.a", "curve": [{"time": 0, "value": 1}, {"time": 0.4, "value": 0.5}]}],
        "events": [{"time": 0.2, "member": "tiggerAnimNotify", "text": "spark"},
                   {"time": 0.4, "member": "tiggerAnimNotify", "text": "manager.anim.end.engine"}]})");
    app.AddAsset("fx/close.json", R"({"class": "AnimationClip", "length": 0.4, "tracks": [
        {"target": "Lid", "member": "position.y", "curve": [{"time": 0, "value": 20}, {"time": 0.4, "value": 0}]}]})");
    // The emitter has no burst of its own, so the particles counted below come from the notify.
    // "." means the object itself, and the end notify is written in another case on purpose of the
    // match.
    SceneObject& box = Load(R"({"name": "Box", "components": [
        {"class": "SpriteRenderer"}, {"class": "SpriteAnimationAdapter"},
        {"class": "ClipPlayer", "clips": ["fx/open", "fx/close"]}, {"class": "ParticleEmitter", "burst": 0},
        {"class": "AnimNotifyPlayParticles", "notifyName": "spark", "particles": ["."], "type": "Emit", "burstMin": 3, "burstMax": 3},
        {"class": "AnimNotifyPlayAnimClip", "notifyName": "MANAGER.anim.end.engine", "target": ".", "clipName": "close"},
        {"class": "AnimationEventManager"}], "children": [{"name": "Lid"}]})");
    auto& clips = *box.Get<engine::ClipPlayer>();
    EXPECT_TRUE(clips.Play());
    Run(0.3f);
    EXPECT_EQ(box.Get<engine::ParticleEmitter>()->Particles().size(), 3u);
    // At 0.45 seconds the clip has passed its end at 0.4, and its last event has started "close".
    // That clip has no track for the colour, so the alpha stays at the 0.5 where "open" left it.
    Run(0.15f);
    EXPECT_EQ(clips.Current(), "close");
    EXPECT_NEAR(box.Get<engine::SpriteRenderer>()->Alpha(), 0.5f, 0.01f);
    // The adapter scales the picture and not the object, so children such as the lid aren't scaled
    // with it. The renderer takes the first two of the three numbers.
    box.Get<SpriteAnimationAdapter>()->scale = {2, 3, 1};
    app->Step(0.05);
    EXPECT_EQ(box.Get<engine::SpriteRenderer>()->Scale(), (engine::Vec2{2, 3})) << "the lid keeps its size";
    Run(0.5f);
    EXPECT_FALSE(clips.IsPlaying());
    EXPECT_EQ(box.FindChild("Lid")->Transform().LocalPosition().y, 0);
    // Backwards, as a node's action.
    auto& node = box.Add<Node>();
    // The current clip is "close", which leads from 20 to 0. Played backwards it starts at its end
    // and leads to 20, and here the lid is at 20 as soon as the action is run, before any step.
    node.RunAction(NodeActionPlayAnimation::Create(&clips)->SetReverse(true));
    EXPECT_EQ(box.FindChild("Lid")->Transform().LocalPosition().y, 20);
    Run(0.6f);
    EXPECT_FALSE(node.HasRunningActions());
    EXPECT_TRUE(app.errors.empty());
}

TEST_F(OlderMotion, ParticlesBeginAnewWhileTheLastOnesFly) {
    SceneObject& die = Load(R"({"name": "Die", "components": [
        {"class": "ParticleEmitter", "burst": 3, "rate": 0, "life": [9, 9]},
        {"class": "AnimNotifyPlayParticles", "notifyName": "again", "particles": ["."], "stopOnPlay": true},
        {"class": "AnimNotifyPlayParticles", "notifyName": "on", "particles": ["."]},
        {"class": "AnimationEventManager"}]})");
    const auto particlesAfter = [&](const char* name) {
        die.Get<AnimationEventManager>()->TiggerAnimNotify(name);
        return die.Get<engine::ParticleEmitter>()->Particles().size();
    };
    // Particles live 9 seconds, so none is lost between the calls. The first burst makes 3; "on"
    // changes nothing because the emitter is running; "again" stops and restarts it, and the 3 new
    // ones join the old to make 6.
    EXPECT_EQ(particlesAfter("again"), 3u);
    EXPECT_EQ(particlesAfter("on"), 3u) << "they play already";
    EXPECT_EQ(particlesAfter("again"), 6u);
}

TEST_F(OlderMotion, BurstsOfAPoolComeBackWhenTheyAreOver) {
    app.AddAsset("Prefabs/coins.json",
                 R"({"objects": [{"name": "Coins", "active": false, "components": [
        {"class": "ParticleEmitter", "burst": 3, "life": [9, 9], "speed": [0, 0]},
        {"class": "MoveParticles", "lifeTime": 1, "moveSpeed": 100, "destinationObject": ["Counter"]}]}]})");
    // Lies 100 units away, which at a speed of 100 takes the whole life time of 1 second.
    SceneObject& counter =
        Load(R"({"name": "Counter", "position": [100, 0], "components": [{"class": "ShapeRenderer"}]})");
    // Starts with two and may hold two at most, so although the kind is AutoGrow it can't grow.
    // Asking again for the same prefab gives the same handle, not a second pool.
    const auto handle = ParticlesManagerStatic::InitPool("Prefabs/coins", 2, 2, PoolBehaviorType::AutoGrow);
    EXPECT_EQ(ParticlesManagerStatic::InitPool("Prefabs/coins", 2, 2, PoolBehaviorType::AutoGrow), handle);
    // Twenty spawns from a pool of two work only if each burst returns when its second is over;
    // otherwise the third would already get null.
    for (int gain = 0; gain < 20; ++gain) {
        SceneObject* const coins = ParticlesManagerStatic::Spawn(handle);
        ASSERT_TRUE(coins) << gain;
        Run(1.2f);
    }
    // The burst flies to the counter, and clearing up after it must not take the target along.
    EXPECT_FALSE(counter.IsDestroyed());
    // The two calls are evaluated one after the other, take both members and leave the pool empty
    // for the next line.
    EXPECT_TRUE(ParticlesManagerStatic::Spawn(handle) && ParticlesManagerStatic::Spawn(handle));
    EXPECT_FALSE(ParticlesManagerStatic::Spawn(handle)) << "both are under way";
}

/// Those of the settings: one that repeats stays until somebody takes it back, others until their last particle.
TEST_F(OlderMotion, BurstsOfTheManagerAreSeenToTheirEnd) {
    app.AddAsset("Prefabs/dust.json",
                 R"({"objects": [{"name": "Dust", "components": [{"class": "ParticleEmitter", "burst": 3}]}]})");
    // With room for a single member, the second spawn has to reuse the first emitter.
    app.AddAsset("Settings/ParticlesSettings.json", R"({"class": "ParticlesSettingsAsset", "poolMaxSize": 1,
        "entries": [{"prefab": {"Path": "Prefabs/dust", "Type": "Resources"}}]})");
    ParticlesManager& manager = *ParticlesManager::Instance();
    // Fetches the emitter by searching the scenes, which is clear only as long as there is just
    // one. The rate is 0, so each particle comes from the burst of 3.
    const auto spawn = [&](bool loop) -> engine::ParticleEmitter* {
        const auto parameters = std::make_shared<ParticlesParams>();
        parameters->loop = loop;
        parameters->duration = 0.5f;
        parameters->lifeTime = 1;
        parameters->rateOverTime = 0;
        manager.SpawnParticlesPrefabPooled("Prefabs/dust", {}, parameters);
        return app->Scenes().FindFirst<engine::ParticleEmitter>();
    };
    engine::ParticleEmitter* const repeating = spawn(true);
    ASSERT_TRUE(repeating);
    Run(0.4f);
    EXPECT_EQ(repeating->Particles().size(), 3u) << "it went off once";
    // Far beyond the duration of 0.5 seconds: one that loops never goes back by itself.
    Run(5);
    EXPECT_TRUE(repeating->IsRunning());
    manager.DestroyParticlesObjectPooled(repeating->Object());
    EXPECT_FALSE(repeating->IsRunning());
    engine::ParticleEmitter* const once = spawn(false);
    ASSERT_TRUE(once);
    // The emitter is used again, so its old particles must be cleared first.
    EXPECT_EQ(once->Particles().size(), 3u) << "none of its last use";
    // At 0.8 seconds the duration of 0.5 is over but the particles live for 1, so the emitter must
    // not go back to the pool yet. At 1.8 both are over.
    Run(0.8f);
    EXPECT_TRUE(once->IsRunning() && !once->Particles().empty());
    Run(1);
    EXPECT_FALSE(once->IsRunning());
}

TEST_F(OlderMotion, BurstsFlyWhereTheirLatestParametersSay) {
    SceneObject& screen = Load(R"({"name": "Screen", "children": [
        {"name": "Coins", "components": [{"class": "ParticleEmitter", "burst": 1, "speed": [0, 0]},
                                         {"class": "ParticlesBehavior"}]},
        {"name": "Left", "position": [-100, 0]}, {"name": "Right", "position": [100, 0]}]})");
    const SceneObject& coins = *screen.FindChild("Coins");
    // The same behaviour gets new parameters in the second round. It must head for the new target
    // and forget the one on the left.
    for (const char* name : {"Left", "Right"}) {
        const auto parameters = std::make_shared<ParticlesParams>();
        parameters->destinationObjectName = name;
        parameters->moveSpeed = 1000;
        parameters->rateOverTime = 0;
        coins.Get<ParticlesBehavior>()->SetParameters(parameters);
        coins.Get<ParticlesBehavior>()->StartBehavior();
        // 100 units at a speed of 1,000 take 0.1 seconds, so the particle has long arrived. The
        // last one in the list belongs to the latest burst.
        Run(0.5f);
        EXPECT_EQ(coins.Get<engine::ParticleEmitter>()->Particles().back().position.x,
                  screen.FindChild(name)->Transform().LocalPosition().x);
    }
}

TEST_F(OlderMotion, SparklesShowAtFreePointsAndSurviveTheirPlaces) {
    app.AddAsset("fx/shine.json", R"({"objects": [{"name": "Shine", "components": [{"class": "Shine"}]}]})");
    // Three sparkles in the pool, but only two points that can be used, since "Off" isn't active.
    SceneObject& screen = Load(
        R"({"name": "Screen", "components": [{"class": "ShineSpawner", "shineTemplate": "fx/shine",
        "spawnInterval": 0.1, "spawnPercentage": 1, "poolSize": 3, "spawnPoints": [
            {"location": "A", "randLifeTime": [1, 1]}, {"location": "B", "randLifeTime": [1, 1]}, {"location": "Off"}]}],
        "children": [{"name": "A"}, {"name": "B"}, {"name": "Off", "active": false}]})");
    Run(0.5f);
    // Five intervals have passed, yet each place has one sparkle: a point is free again only when
    // its sparkle is over.
    EXPECT_EQ(screen.FindChild("A")->Children().size(), 1u);
    EXPECT_EQ(screen.FindChild("B")->Children().size(), 1u);
    // Takes the sparkle below it along. The spawner has to cope with the lost place and the lost
    // sparkle and go on at "B".
    screen.FindChild("A")->DestroyNow();
    Run(3);
    EXPECT_TRUE(screen.FindChild("B")->Children().front()->IsActive()) << "it goes on with new ones";
    // Hiding the screen puts the sparkles out at once, and the spawner starts again when it is
    // shown.
    screen.SetActive(false);
    EXPECT_FALSE(screen.FindChild("B")->Children().front()->IsActive());
    screen.SetActive(true);
    Run(0.5f);
    EXPECT_TRUE(screen.FindChild("B")->Children().front()->IsActive()) << "and when its screen is shown again";
    EXPECT_TRUE(app.errors.empty());
}

TEST_F(OlderMotion, SplinesLeadThroughTheirAnchors) {
    SceneObject& way = Load(R"({"name": "Way", "components": [{"class": "BSpline"}]})");
    auto& spline = *way.Get<BSpline>();
    // These come from the points a new spline has. A cubic curve starts at three times the
    // distance to its second point, so a velocity of 300 means that this point lies 100 away.
    EXPECT_EQ(spline.GetPoint(0.5f), (engine::Vec3{250, 10}));
    EXPECT_EQ(spline.GetVelocity(0), (engine::Vec3{300, 0}));
    spline.AddCurve();
    spline.SetControlPoint(2, {300, 50});
    // Mirrors the handles around the joint at point 3, which is at (400, 10). With point 2 at
    // (300, 50), point 4 has to be (2 * 400 - 300, 2 * 10 - 50) = (500, -30).
    spline.SetControlPointMode(3, BSpline::BSplineMode::Mirrored);
    EXPECT_EQ(spline.GetControlPoint(4), (engine::Vec3{500, -30}));
    spline.AddCurve();
    spline.AddCurve();
    // Curves share their joints, so four curves have 13 points, 0 to 12, and each takes a quarter
    // of the time. The second one runs from 0.25 to 0.5, which is why 0.3 belongs to curve 1.
    // Times beyond 1 stay at the last point.
    EXPECT_EQ(spline.GetCurveTime(1), (std::pair{0.25f, 0.5f}));
    EXPECT_EQ(spline.FitCurve(0.3f, true), 1);
    EXPECT_EQ(spline.GetPoint(1.7f), spline.GetControlPoint(12));

    SceneObject& walker = SceneObject::Create("walker");
    auto& node = walker.Add<Node>();
    // Follows only the first quarter of the spline, the whole first curve, and so ends at point 3.
    // The interpolator shoots past its end and comes back, so the place is checked after the 0.5
    // seconds are over.
    node.RunAction(
        NodeActionFollowSpline::Create(0.5f, &spline, false, 0, 0.25f)->SetInterpolator(Interpolator::BackOutInst));
    Run(0.6f);
    EXPECT_NEAR(walker.Transform().Position().x, spline.GetControlPoint(3).x, 0.01f);
}

TEST_F(OlderMotion, AStepFollowerRestsAtEachStop) {
    // Seven points make two curves that meet at 30 and end at 60, which gives two places to stop.
    SceneObject& way = Load(R"({"name": "Way", "components": [{"class": "BSpline",
        "points": [[0, 0], [10, 0], [20, 0], [30, 0], [40, 0], [50, 0], [60, 0]]}],
        "children": [{"name": "Marker", "components": [{"class": "BSplineStepFollow", "spline": "..", "duration": 0.2}]}]})");
    SceneObject& marker = *way.FindChild("Marker");
    auto& follower = *marker.Get<BSplineStepFollow>();
    std::string log;
    follower.OnPause.AddListener({way, [&](BSplineStepFollow&) { log += "pause "; }});
    follower.OnFinished.AddListener({way, [&](BSplineStepFollow&) { log += "finished "; }});
    follower.Play();
    // Five times as long as the 0.2 seconds of the step. That the marker is still at 30 shows that
    // it waits for Resume and doesn't go on by itself.
    Run(1);
    EXPECT_EQ(log, "pause ");
    EXPECT_EQ(marker.Transform().LocalPosition().x, 30);
    follower.Resume();
    Run(1);
    EXPECT_EQ(marker.Transform().LocalPosition().x, 60);
    // Arriving at the last point isn't the end yet. It takes one more Resume before the follower
    // reports that it has finished and counts as stopped.
    follower.Resume();
    Run(1);
    EXPECT_TRUE(log.ends_with("finished "));
    EXPECT_TRUE(follower.IsStopped());
}

}  // namespace
}  // namespace KestrowLib
