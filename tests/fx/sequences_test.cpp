#include <gtest/gtest.h>

#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/fx/players/animation_presets.h"
#include "client/screens/fx/players/timeline_animation_player.h"
#include "client/screens/fx/sequences/easing.h"
#include "client/screens/fx/sequences/tween_configs.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/subsystems.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace Kestrow::SDK {
namespace {

using engine::SceneObject;
using Tweening::Sequencer::TweenSequencer;

class Sequences : public testing::Test {
protected:
    Sequences() { test_support::StartServices({}); }
    ~Sequences() override { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    /// A scene of one root object.
    SceneObject& Load(const std::string& object) {
        app.AddAsset("scenes/test.json", R"({"objects": [)" + object + "]}");
        return *app->Scenes().LoadNow("test")->Roots().front();
    }
    void Run(float seconds) {
        for (float passed = 0; passed < seconds - 0.001f; passed += 0.05f) app->Step(0.05);
    }

    static inline const bool areTypesKnown = (RegisterTypes(), true);
    test_support::TestApplication app;
};

/// A card grows, then moves and fades at once, then a badge shows; the way back hides it again.
constexpr const char* Card = R"({"name": "Card", "scale": 0, "components": [
    {"class": "TweenSequencer", "tweens": [
        {"target": ".", "duration": 0.5, "action": {"tweenType": "Scale"}},
        {"target": "Face", "duration": 0.5, "relative": true, "action": {"tweenType": "LocalMove", "positionOffset": [10, 0, 0]}},
        {"targetType": "CanvasGroup", "canvasGroupTarget": "Face", "join": true, "delay": 0.25, "duration": 0.25,
         "action": {"tweenType": "Fade"}},
        {"target": "Badge", "action": {"tweenType": "Show"}},
        {"target": "Nobody", "action": {"tweenType": "Scale"}},
        {"target": "Badge", "join": true, "duration": 0.5, "action": {"tweenType": "ScaleX", "targetScale": 3}}]}],
    "children": [{"name": "Face", "position": [1, 2], "components": [{"class": "CanvasGroup"}]},
                 {"name": "Badge", "active": false}]})";

TEST_F(Sequences, PlayTheirStepsInOrderWithJoinsDelaysAndCalls) {
    SceneObject& card = Load(Card);
    SceneObject &face = *card.FindChild("Face"), &badge = *card.FindChild("Badge");
    auto& sequencer = *card.Get<TweenSequencer>();
    std::string log;
    sequencer.Execute({card, [&](bool) { log += sequencer.IsPlaying() ? "early" : "done"; }});
    app->Step(0.05);
    Run(0.25);
    EXPECT_NEAR(card.Transform().LocalScale().x, 0.6f, 0.01f);
    EXPECT_EQ(face.Transform().LocalPosition().x, 1);
    Run(0.45f);
    EXPECT_NEAR(face.Transform().LocalPosition().x, 6, 0.1f);
    EXPECT_NEAR(face.Get<engine::CanvasGroup>()->Alpha(), 1, 0.01f) << "it joins a quarter of a second later";
    EXPECT_FALSE(badge.IsActive());
    Run(0.3f);
    EXPECT_TRUE(badge.IsActive());
    EXPECT_EQ(face.Get<engine::CanvasGroup>()->Alpha(), 0);
    EXPECT_EQ(log, "");
    Run(0.5f);
    EXPECT_EQ(badge.Transform().LocalScale(), (engine::Vec3{3, 1, 1}));
    EXPECT_EQ(log, "done");

    // Again: what moved relatively starts from where it stood at first.
    sequencer.Execute();
    EXPECT_EQ(face.Transform().LocalPosition().x, 1);
    EXPECT_EQ(card.Transform().LocalScale().x, 0);
    Run(2);
    EXPECT_EQ(face.Transform().LocalPosition().x, 11);
    sequencer.Restart();
    EXPECT_EQ(face.Transform().LocalPosition().x, 1);
}

TEST_F(Sequences, EndTheWaitsOfARunThatWasStoppedReplacedOrDestroyed) {
    SceneObject& card = Load(Card);
    auto& sequencer = *card.Get<TweenSequencer>();
    const auto replaced = sequencer.ExecuteAsync();
    Run(0.2f);
    const auto stopped = sequencer.ExecuteAsync();
    EXPECT_TRUE(replaced.IsDone());
    Run(0.2f);
    sequencer.Stop();
    EXPECT_TRUE(stopped.IsDone());
    const float stays = card.Transform().LocalScale().x;
    Run(0.2f);
    EXPECT_EQ(card.Transform().LocalScale().x, stays);
    const auto died = sequencer.ExecuteAsync();
    card.DestroyNow();
    EXPECT_TRUE(died.IsDone());
}

TEST_F(Sequences, GoRoundAndThereAndBack) {
    const auto load = [&](const std::string& loops) -> SceneObject& {
        return Load(
            R"({"name": "Ring", "components": [{"class": "TweenSequencer", "playOnAwake": true, "loop": true, )" +
            loops + R"(, "tweens": [
            {"target": ".", "duration": 0.5, "action": {"tweenType": "LocalMove", "positionOffset": [10, 0, 0]}},
            {"target": ".", "duration": 0.5, "action": {"tweenType": "Scale", "targetScale": 2}}]}]})");
    };
    SceneObject& restarting = load(R"("loopType": "Restart")");
    Run(1.25f);
    EXPECT_NEAR(restarting.Transform().LocalPosition().x, 5, 0.1f);
    EXPECT_EQ(restarting.Transform().LocalScale().x, 1) << "each turn begins as the first did";
    Run(100);
    EXPECT_TRUE(restarting.Get<TweenSequencer>()->IsPlaying());

    SceneObject& swinging = load(R"("loopType": "Yoyo", "loopNum": 2)");
    Run(1.25f);
    EXPECT_NEAR(swinging.Transform().LocalScale().x, 1.5f, 0.01f);
    EXPECT_EQ(swinging.Transform().LocalPosition().x, 10);
    Run(0.5f);
    EXPECT_NEAR(swinging.Transform().LocalPosition().x, 5, 0.1f);
    Run(0.5f);
    EXPECT_EQ(swinging.Transform().LocalPosition().x, 0);
    EXPECT_FALSE(swinging.Get<TweenSequencer>()->IsPlaying());

    SceneObject& going = load(R"("loopType": "Incremental", "loopNum": 3)");
    Run(3.1f);
    EXPECT_EQ(going.Transform().LocalPosition().x, 30);
    EXPECT_EQ(going.Transform().LocalScale().x, 4);
}

TEST_F(Sequences, AnAssetServesManyObjects) {
    app.AddAsset("fx/grow.json", R"({"class": "TweenSequencerAsset", "tweens": [
        {"duration": 0.2, "relative": true, "action": {"tweenType": "Scale", "targetScale": 5}},
        {"targetType": "SpriteRenderer", "action": {"tweenType": "Color"}}]})");
    const auto asset = app->Assets().Load<Tweening::Sequencer::TweenSequencerAsset>("fx/grow");
    SceneObject& object = SceneObject::Create("coin");
    TweenSequencer::BindAssetToGameObject(object, asset).Execute();
    EXPECT_TRUE(object.FindChild("[grow]-TweenSequencer"));
    Run(0.3f);
    EXPECT_EQ(object.Transform().LocalScale().x, 5) << "not relative";
}

TEST_F(Sequences, TextsAreWrittenByVisibleCharacters) {
    SceneObject& object = SceneObject::Create("text");
    auto& text = object.Add<engine::TextRenderer>();
    text.SetText("ABCDEF");
    engine::TextTo(text, "<b>é👍🏽</b>xy", 1);
    Run(0.5f);
    EXPECT_EQ(text.Text(), "<b>é👍🏽CDEF");
    Run(0.6f);
    EXPECT_EQ(text.Text(), "<b>é👍🏽</b>xy");
}

TEST_F(Sequences, TimelinesPlayOneAfterAnotherAndTell) {
    SceneObject& popup = Load(R"({"name": "Popup", "components": [
        {"class": "TimelineAnimationPlayer", "playableDirectors": ["Intro", "Shine"]}], "children": [
        {"name": "Intro", "components": [{"class": "TimelineNotificationReceiver"},
            {"class": "PlayableDirector", "timeline": "sp_intro_bonus",
             "signals": [{"time": 0.1, "parameter": "bang"}, {"time": 0.2, "parameter": 7}],
             "tweens": [{"target": ".", "duration": 0.5, "action": {"tweenType": "Scale", "targetScale": 2}}]}]},
        {"name": "Shine", "components": [{"class": "PlayableDirector", "timeline": "SHINE_BONUS_TEXT",
             "tweens": [{"target": ".", "duration": 0.5, "action": {"tweenType": "Scale", "targetScale": 3}}]}]}]})");
    using Animation::AnimationId;
    std::string log;
    popup.FindChild("Intro")->Get<Animation::TimelineNotificationReceiver>()->OnAnimationEvent.AddListener(
        {popup, [&](const Animation::AnimationEvent& event) { log += event.Name + ":" + event.Data; }});
    auto& player = *popup.Get<Animation::TimelineAnimationPlayer>();
    player.Play(AnimationId::SP_INTRO_BONUS, false);
    player.PlayQueued(AnimationId::SHINE_BONUS_TEXT, true, 0);
    EXPECT_TRUE(player.IsPlaying(AnimationId::SP_INTRO_BONUS));
    Run(0.7f);
    EXPECT_EQ(log, "TimelineNotification:bang");
    EXPECT_FALSE(player.IsPlaying(AnimationId::SP_INTRO_BONUS));
    EXPECT_TRUE(player.IsPlaying(AnimationId::SHINE_BONUS_TEXT));
    player.PlayQueued(AnimationId::SP_INTRO_BONUS, false, 0);
    player.Stop({});
    EXPECT_FALSE(player.IsPlaying()) << "what waited is dropped";
    player.Play(AnimationId::DICEROLL, false);
    EXPECT_NE(app.errors.back().find("Error finding director for animation DICEROLL"), std::string::npos);
}

TEST_F(Sequences, AFigureTurnsIntoAnotherWithItsOwnAnimations) {
    using Animation::AnimationId;
    const auto skeleton = [&](const char* name, const char* animations) {
        app.AddAsset(std::string("skeletons/") + name + ".json",
                     std::string(R"({"height": 10, "parts": [{"name": "body"}], "animations": {)") + animations + "}}");
    };
    skeleton("pawn", R"("idleState": {"duration": 1, "tracks": {}}, "MoveState": {"duration": 1, "tracks": {}})");
    skeleton("ghost", R"("IDLESTATE": {"duration": 1, "tracks": {}}, "killstate": {"duration": 1, "tracks": {}})");
    app.AddAsset("fx/ghostly.json", R"({"class": "AnimationDataAsset", "data": ["killstate"]})");
    app.AddAsset("fx/looks.json", R"({"class": "AnimationDataCollectionAsset", "presets": [
        {"name": "ghost", "skeleton": "ghost", "animationDataAsset": "fx/ghostly"}]})");
    SceneObject& pawn = Load(R"({"name": "Pawn", "components": [{"class": "SkeletonPlayer", "skeleton": "pawn"},
        {"class": "SkeletonAnimationPlayer", "playOnWake": true, "animationId": "MOVESTATE", "loop": true},
        {"class": "SkeletonUIAnimationRuntimeHandler", "presets": "fx/looks"}]})");
    auto& player = *pawn.Get<Animation::SkeletonAnimationPlayer>();
    Run(0.1f);
    EXPECT_TRUE(player.IsPlaying(AnimationId::MOVESTATE));
    EXPECT_TRUE(pawn.Get<Animation::SkeletonUIAnimationRuntimeHandler>()->TrySetAnimationPreset("ghost"));
    player.Play(AnimationId::KILLSTATE, false);
    EXPECT_TRUE(player.IsPlaying(AnimationId::KILLSTATE));
    EXPECT_TRUE(app.errors.empty());
    player.Play(AnimationId::IDLESTATE, false);
    EXPECT_TRUE(player.IsPlaying(AnimationId::KILLSTATE)) << "the other one isn't on its list";
    EXPECT_EQ(app.errors.size(), 1u);
}

/// Coins from a prize to a counter; the second step takes them there.
class FlyingCoins : public Sequences {
protected:
    FlyingCoins() {
        app.AddAsset("fx/flight.json", R"({"class": "TweenSequencerAsset", "tweens": [
            {"duration": 0.2, "action": {"tweenType": "Scale"}},
            {"duration": 0.4, "join": true, "action": {"tweenType": "MoveToTarget"}}]})");
        app.AddAsset("fx/coin.json", R"({"objects": [{"name": "Coin"}]})");
    }
    SceneObject& LoadHeader() {
        return Load(R"({"name": "Header", "components": [
            {"class": "ParticleTweener", "particleSprite": "fx/coin", "sequencer": "fx/flight", "useExternalDestination": true,
             "externalDestination": "Counter", "randomSpawnAmount": [5, 5], "randomSpawnOffset": [-3, 3],
             "spawnBehaviour": "MultipleFrames", "randomDurationMultiplier": [1.5, 2]}],
            "children": [{"name": "Counter", "position": [100, 50]}]})");
    }
};

TEST_F(FlyingCoins, FlyTwentyTimesWithTheSameHandful) {
    SceneObject& header = LoadHeader();
    auto& coins = *header.Get<VFX::Particles::ParticleTweener>();
    int arrived = 0, bursts = 0;
    coins.OnParticleComplete.AddListener({header, [&] { ++arrived; }});
    coins.OnAllParticleComplete.AddListener({header, [&] {
                                                 ++bursts;
                                                 EXPECT_EQ(arrived, 5 * bursts);
                                             }});
    for (int i = 0; i < 20; ++i) {
        coins.Emit();
        Run(0.1f);
        SceneObject* const coin = header.FindChild("Coin");
        ASSERT_TRUE(coin && coin->IsActive());
        EXPECT_LT(coin->Transform().Position().x, 4);
        Run(3);
    }
    EXPECT_EQ(bursts, 20);
    EXPECT_EQ(app->Scenes().FindObject("ParticleAttractor_Pool", true)->Children().size(), 5u);
    coins.Emit();
    Run(0.1f);
    header.DestroyNow();
    Run(1);
    EXPECT_TRUE(app.errors.empty());
}

/// A sound may wait for their end.
TEST_F(FlyingCoins, EndAlsoWhenTheyAreSwitchedOffWhileSomeAreStillToLeave) {
    SceneObject& header = LoadHeader();
    auto& coins = *header.Get<VFX::Particles::ParticleTweener>();
    int begun = 0, ended = 0;
    coins.OnBeforeEmit.AddListener({header, [&] { ++begun; }});
    coins.OnAllParticleComplete.AddListener({header, [&] { ++ended; }});
    coins.Emit();
    coins.Emit();
    Run(0.1f);
    EXPECT_EQ(ended, 0);
    header.SetActive(false);
    Run(3);
    EXPECT_EQ(begun, 2);
    EXPECT_EQ(ended, 2);
}

/// Whoever sends the next handful when one has arrived may find nothing to send.
TEST_F(FlyingCoins, EndAfterTheCallAlsoWhenThereAreNone) {
    SceneObject& header = Load(R"({"name": "Header", "components": [
        {"class": "ParticleTweener", "particleSprite": "fx/coin", "spawnBehaviour": "MultipleFrames"}]})");
    auto& coins = *header.Get<VFX::Particles::ParticleTweener>();
    int ended = 0;
    coins.OnAllParticleComplete.AddListener({header, [&] {
                                                 if (++ended == 1) coins.Emit();
                                             }});
    coins.Emit();
    EXPECT_EQ(ended, 0);
    app->Step(0.05);
    EXPECT_EQ(ended, 1);
    header.DestroyNow();
}

TEST_F(Sequences, EasingKeepsToItsOwnEnds) {
    using Tweening::EasingFunction;
    using Tweening::Easing::Ease;
    struct Case {
        EasingFunction function;
        float value, expected;
    };
    for (const Case& c : {Case{EasingFunction::None, 0.2f, 7}, Case{EasingFunction::Linear, 1.5f, 7},
                          Case{EasingFunction::EaseInQuad, 1.5f, 12}, Case{EasingFunction::EaseOutElastic, 0.99995f, 7},
                          Case{EasingFunction::EaseOutElastic, 0, 3}, Case{EasingFunction::Spring, 2, 7},
                          Case{EasingFunction::EaseInExpo, 0, 3 + 4 / 1024.f}, Case{EasingFunction(40), 0, 7},
                          Case{EasingFunction::EaseInOutCubic, 0.75f, 6.75f}})
        EXPECT_FLOAT_EQ(Ease(c.function, 3, 7, c.value), c.expected) << int(c.function) << " at " << c.value;
}

TEST_F(Sequences, AConfigMovesOneAxisAndLeavesTheOthersFree) {
    app.AddAsset("fx/up.json",
                 R"({"class": "Position1DTweenConfigAsset", "tweenConfig": {"to": 7.4, "snapping": true}})");
    const auto up = app->Assets().Load<Tweening::Config::Position1DTweenConfigAsset>("fx/up");
    engine::Transform& pawn = SceneObject::Create("pawn").Transform();
    Tweening::Extensions::TweenShortcuts::TweenMoveY(pawn, up->TweenConfig());
    Run(0.5f);
    pawn.SetPosition({4, 4, 4});
    Run(0.6f);
    EXPECT_EQ(pawn.Position(), (engine::Vec3{4, 7, 4}));
}

TEST_F(Sequences, ShaderValuesComeFromTheObjectBeforeItsPreset) {
    using KestrowLib::CustomShader;
    app.AddAsset("Presets/disabled.json", R"({"class": "ShaderPreset", "params": [
        {"name": "_Sat", "value": 0}, {"name": "_Alpha", "value": 0.5}, {"name": "_FirstColor", "value": "#FF0000"}]})");
    SceneObject& object = SceneObject::Create("button");
    auto& renderer = object.Add<engine::TextRenderer>();
    auto& shader = object.Add<CustomShader>();
    const auto alpha = shader.SetParam(std::make_shared<CustomShader::CustomParam>("_Alpha", 5.f, 0.f, 1.f));
    shader.SetPreset(KestrowLib::ShaderPreset::LoadOrNull("disabled"));
    const auto value = [&](const char* name) { return renderer.Parameters().Find<float>(name); };
    EXPECT_EQ(*value("_Alpha"), 1) << "its own value, kept in its range";
    EXPECT_EQ(*value("_Sat"), 0);
    EXPECT_EQ(renderer.Parameters().FindColor("_FirstColor")->g, 0);
    alpha->SetFloatVal(0.75f);
    EXPECT_EQ(*value("_Alpha"), 1) << "a range changes as a whole";
    alpha->SetRangeVal({0.25f, 0, 1});
    EXPECT_EQ(*value("_Alpha"), 0.25f);
    shader.SetPreset(nullptr);
    EXPECT_FALSE(value("_Sat"));
    EXPECT_EQ(*value("_Alpha"), 0.25f);
    EXPECT_EQ(shader.SetParam(std::make_shared<CustomShader::CustomParam>("_Alpha", 2.f, 0.f, 3.f)), alpha);
    EXPECT_EQ(*value("_Alpha"), 2);
    shader.SetParam(CustomShader::CustomParam::TextureOffset("_MainTex", {0.5f, 0}));
    shader.SetParam(CustomShader::CustomParam::TextureScale("_MainTex", {2, 3}));
    EXPECT_EQ(*renderer.Parameters().Find<engine::Vec4>("_MainTexArea"), (engine::Vec4{0.5f, 0, 2, 3}));
    EXPECT_FALSE(KestrowLib::ShaderPreset::LoadOrNull("unknown"));
}

/// As a bar of a popup that is filled before it opens.
TEST_F(Sequences, ShaderValuesThatWereSetEarlyCountMoreThanTheirFile) {
    using KestrowLib::CustomShader;
    SceneObject& bar = Load(R"({"name": "Bar", "active": false, "components": [{"class": "TextRenderer"},
        {"class": "CustomShader", "params": [{"name": "_Fill", "value": 1}, {"name": "_Sat", "value": 0.5}]}]})");
    const auto fill = bar.Get<CustomShader>()->SetParam(std::make_shared<CustomShader::CustomParam>("_Fill", 0.25f));
    bar.SetActive(true);
    const auto value = [&](const char* name) { return *bar.Get<engine::Renderer>()->Parameters().Find<float>(name); };
    EXPECT_EQ(value("_Fill"), 0.25f);
    EXPECT_EQ(value("_Sat"), 0.5f);
    fill->SetColorVal(engine::Color::White());
    EXPECT_EQ(fill->FloatVal(), 0.25f) << "it stays a number";
}

}  // namespace
}  // namespace Kestrow::SDK
