/*
 * Plays the pet's entrance and then sets the reward icons counting. Show waits until the boost
 * picture is active and loads it; the callback starts PlayPetBoostAnimation, which sends the frame
 * to an icon, bursts it and calls Finish. Finish works once, whoever calls it first, so the icons
 * don't depend on the animation getting to its end.
 */
#include "client/match/frame/results/pet_boost.h"

#include <algorithm>

#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Kestrow::Game::Animation::AnimationId;

constexpr float SecondsBeforeBoost = 0.5f;
// With the flight of 0.4 these make about 2.1 seconds from the loaded picture to Finish.
constexpr float APPEAR_ICON_DELAY = 1.2f, MOVE_ICON_DELAY = 0.5f;
constexpr float MOVE_AND_SCALE_DURATION = 0.4f, SCALE_MULTIPLIER = 0.4f;

}  // namespace

void PetBoost::Describe(ClassBuilder<PetBoost>& type) {
    using Self = PetBoost;
    type.Base<Actor>()
        .Field("protectorFrameObject", &Self::protectorFrameObject_)
        .Field("protectorBoostObject", &Self::protectorBoostObject_)
        .Field("explosionObject", &Self::explosionObject_)
        .Field("protectorFrameImage", &Self::protectorFrameImage_)
        .Field("protectorBoostImage", &Self::protectorBoostImage_)
        .Field("boostSkeleton", &Self::boostSkeleton_)
        .Field("bonusTextSkeleton", &Self::bonusTextSkeleton_)
        .Field("explosionSkeleton", &Self::explosionSkeleton_)
        .Field("boostAnimObj", &Self::boostAnimObj_);
}

engine::Task<> PetBoost::Show(std::string picture, Icons icons) {
    // Kept as a member because the animation needs them long after this call, from the picture's
    // callback.
    icons_ = std::move(icons);
    // Without both pictures there is nothing to play, but the icons still have to count.
    if (!protectorFrameImage_ || !protectorBoostImage_) co_return Finish(icons_);
    if (boostAnimObj_) boostAnimObj_->SetActive(true);
    protectorFrameImage_->Initialize();
    protectorBoostImage_->Initialize();
    protectorFrameImage_->SetSprite(picture, {}, true);
    protectorBoostImage_->Object().SetActive(true);
    const std::function<bool()> isSeen = [this] { return protectorBoostImage_ && protectorBoostImage_->IsActive(); };
    co_await engine::Until(isSeen);
    co_await engine::Delay(SecondsBeforeBoost);
    // The flag is ignored, so the animation also starts when the picture couldn't be loaded.
    protectorBoostImage_->SetSprite(picture, {*this, [this](bool) { PlayPetBoostAnimation(); }}, true);
}

void PetBoost::Play(const Ref<SceneObject>& figure, AnimationId animation) {
    auto* const player = figure ? figure->Get<Kestrow::SDK::Animation::IAnimationPlayer>() : nullptr;
    if (player) player->Play(animation);
}

engine::Task<> PetBoost::PlayPetBoostAnimation() {
    // Finish may have been called from outside while the picture was loading.
    if (isFinished_) co_return;
    if (protectorBoostObject_) protectorBoostObject_->SetLocalPosition({});
    Play(boostSkeleton_, AnimationId::SP_INTRO_BONUS);
    co_await engine::Delay(APPEAR_ICON_DELAY);
    // Checked after the wait, since the object can be gone by then. The icons get their count all
    // the same.
    if (!protectorFrameObject_) co_return Finish(icons_);
    protectorFrameObject_->SetLocalPosition({});
    Play(bonusTextSkeleton_, AnimationId::SHINE_BONUS_TEXT);
    co_await engine::Delay(MOVE_ICON_DELAY);

    // The first one in the caller's order that is on and has a pet's bonus. If there is none, the
    // frame flies to the origin.
    const auto raised = std::find_if(icons_.begin(), icons_.end(),
                                     [](const auto& icon) { return icon && icon->IsActive() && icon->HasBonus(); });
    const engine::Vec3 place = raised == icons_.end() ? engine::Vec3() : (*raised)->Transform().Position();
    // Relative to the present size: a scale of 1.5 shrinks to 0.6.
    const engine::Vec3 scale = protectorFrameObject_->LocalScale() * SCALE_MULTIPLIER;
    engine::MoveTo(*protectorFrameObject_, place, MOVE_AND_SCALE_DURATION).SetEase(engine::Ease::InOutSine);
    const engine::Tween shrinking = engine::ScaleTo(*protectorFrameObject_, scale, MOVE_AND_SCALE_DURATION);
    engine::Tween(shrinking).SetEase(engine::Ease::InOutSine);
    // Both tweens last equally long, so waiting for this one covers the flight as well.
    co_await shrinking.Done();
    Explode();
    Finish(icons_);
}

void PetBoost::Explode() {
    if (!explosionObject_ || !protectorFrameObject_) return;
    // The burst takes the place where the frame has landed, and only then is the frame switched
    // off.
    explosionObject_->SetPosition(protectorFrameObject_->Position());
    Play(explosionSkeleton_, AnimationId::EXPLOSION_BONUS);
    protectorFrameObject_->Object().SetActive(false);
    protectorBoostImage_->Object().SetActive(false);
}

void PetBoost::Finish(const Icons& icons) {
    // A second call, such as the animation's own after one from outside, ends here, so no icon
    // shows its bonus twice.
    if (std::exchange(isFinished_, true)) return;
    if (boostAnimObj_) boostAnimObj_->SetActive(false);
    for (const auto& icon : icons) {
        // Passes over icons that are off, such as those AddTopRewards had no reward for.
        if (!icon || !icon->IsActive()) continue;
        icon->ShowPetBonus();
        icon->StartCurrencyAnimation();
    }
}

}  // namespace TandrelRudivirod::Presentation
