/*
 * Plays the scene in which lightning strikes a pawn. Play lifts both pawns to a front layer,
 * animates the killer, strikes after 0.3 seconds together with the victim's animation, and puts
 * the pawns back 0.8 seconds later. Lift notes in lifted_ what PutBack needs to restore them.
 */
#include "client/board/pawns/death_lightning.h"

#include "client/board/camera/camera_shaker.h"
#include "client/fx/players/animation_player.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using Kestrow::SDK::Animation::AnimationId;

namespace {

void Animate(const SceneObject* pawn, AnimationId animation) {
    if (!pawn) return;
    for (auto* player : pawn->GetAllInTree<Kestrow::SDK::Animation::SkeletonAnimationPlayer>())
        player->Play(animation, false);
}

}  // namespace

void DeathLightning::Describe(ClassBuilder<DeathLightning>& type) {
    type.Base<AnimationSequence>()
        .Inject(&DeathLightning::sounds_)
        .Field("bolt", &DeathLightning::bolt_)
        .Field("wave", &DeathLightning::wave_)
        .Field("smoke", &DeathLightning::smoke_);
}

engine::Task<> DeathLightning::Play(std::vector<Kestrow::SDK::Animation::TimelineActor> actors) {
    // An earlier run may have stopped halfway. Its pawns must be back before Lift notes their
    // layers, or it would note "FrontFX" as their own.
    PutBack();
    run_ = engine::CancellationSource();
    const engine::CancellationToken run = run_.Token();
    const Ref<SceneObject> victim = Find(actors, "Victim"), killer = Find(actors, "Killer");
    // A fade left from the last strike would go on changing the alpha set here.
    for (const auto& part : {bolt_, wave_}) {
        engine::KillTweensOf(*part);
        part->SetAlpha(0);
    }
    // Orders count up through lifted_: with two figures the victim gets 1 and 2, and the killer
    // goes on from 3.
    Lift(victim.Get());
    Lift(killer.Get());
    Animate(killer.Get(), AnimationId::KILLSTATE);
    co_await engine::Delay(0.3f, run);
    Strike();
    Animate(victim.Get(), AnimationId::DIESTATEA);
    co_await engine::Delay(0.8f, run);
    PutBack();
}

void DeathLightning::OnDie() {
    PutBack();
    AnimationSequence::OnDie();
}

void DeathLightning::Lift(const SceneObject* pawn) {
    if (!pawn) return;
    for (auto* figure : pawn->GetAllInTree<engine::SkeletonPlayer>()) {
        // Must come before the setters, which overwrite both values.
        lifted_.push_back({figure, figure->SortingLayer(), figure->SortingOrder()});
        figure->SetSortingLayer("FrontFX");
        figure->SetSortingOrder(int(lifted_.size()));
    }
}

void DeathLightning::PutBack() {
    // The exchange empties the list, so calling this again does nothing.
    for (const Lifted& lifted : std::exchange(lifted_, {})) {
        if (!lifted.figure) continue;
        lifted.figure->SetSortingLayer(lifted.layer);
        lifted.figure->SetSortingOrder(lifted.order);
    }
}

void DeathLightning::Strike() {
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::Thunderbolt);
    if (auto* shaker = Get<CameraShaker>()) shaker->Shake();
    bolt_->SetAlpha(1);
    bolt_->Transform().SetLocalScale({1, 0.2f, 1});
    engine::ScaleTo(bolt_->Transform(), {1, 1, 1}, 0.08f).SetEase(engine::Ease::OutQuad);
    // The bolt is gone after 0.2 + 0.2 = 0.4 seconds and the wave after 0.45, both within the 0.8
    // that Play waits.
    engine::FadeTo(*bolt_, 0, 0.2f).SetDelay(0.2f);
    wave_->SetAlpha(1);
    wave_->Transform().SetLocalScale({0.1f, 0.06f, 1});
    engine::ScaleTo(wave_->Transform(), {1.1f, 0.6f, 1}, 0.45f).SetEase(engine::Ease::OutCubic);
    engine::FadeTo(*wave_, 0, 0.45f).SetEase(engine::Ease::InQuad);
    smoke_->Emit(8);
}

}  // namespace TandrelRudivirod::Presentation
