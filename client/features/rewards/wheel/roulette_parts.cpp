// The fields of a wheel, and its pointer.

#include <cmath>

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/rewards/wheel/roulette.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "engine/app/application.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;

void RouletteSlice::Describe(engine::ClassBuilder<RouletteSlice>& type) {
    type.Base<Node>()
        .Field("normalColor", &RouletteSlice::normalColor_)
        .Field("currentColor", &RouletteSlice::currentColor_)
        .Field("selectedColor", &RouletteSlice::selectedColor_);
}

void RouletteSlice::Init(Roulette&, int id) {
    id_ = id;
    label_ = GetChildLabel("LabelSlice");
    sprite_ = Get<engine::SpriteRenderer>();
    labelPosition_ = GetChildLabel("LabelSlicePosition");
    if (labelPosition_) labelPosition_->SetText(std::to_string(id));
    lights_ = GetChildSceneObject("Lights");
    shadow_ = GetChildSceneObject("Shadow");
    SetActive(lights_, false);
    SetActive(shadow_, false);
    ShowPosition(false);
    UpdateSlice();
}

void RouletteSlice::ResetSlice() {
    isCurrent_ = isSelected_ = false;
    SetActive(lights_, false);
    SetActive(shadow_, false);
    UpdateSlice();
}

void RouletteSlice::UpdateSlice() {
    if (label_) label_->SetText(GetLabelText());
    ShowColor();
}

/// While it turns nothing else of it changes.
void RouletteSlice::ShowColor() {
    if (sprite_) sprite_->SetColor(GetSliceColor());
}

engine::Color RouletteSlice::GetSliceColor() const {
    const Colors& colors = isSelected_ ? selectedColor_ : isCurrent_ ? currentColor_ : normalColor_;
    return colors.empty() ? engine::Color::White() : colors[std::size_t(id_) % colors.size()];
}

void RouletteSlice::HighlightSelectedSlice() { SetActive(isSelected_ ? lights_ : shadow_, true); }

void RouletteSlice::SetCurrent(bool isCurrent) {
    isCurrent_ = isCurrent;
    ShowColor();
}

void RouletteSlice::SetSelected() {
    isSelected_ = true;
    UpdateSlice();
    OnSelected();
}

void RouletteSlice::ShowPosition(bool show) const {
    if (labelPosition_) labelPosition_->Object().SetActive(show);
}

// The pointer

void RouletteFlipper::Describe(engine::ClassBuilder<RouletteFlipper>& type) {
    type.Base<WheelPointer>()
        .Field("impactSound", &RouletteFlipper::impactSound_)
        .Field("impactSoundCommon", &RouletteFlipper::isImpactSoundCommon_)
        .Field("minBurst", &RouletteFlipper::minBurst_)
        .Field("maxBurst", &RouletteFlipper::maxBurst_)
        .Field("effectsTimeThreshold", &RouletteFlipper::effectsTimeThreshold_);
}

void RouletteFlipper::OnAwake() {
    WheelPointer::OnAwake();
    if (auto* const audio = AudioManager::Instance()) impact_ = audio->LoadSound(impactSound_, isImpactSoundCommon_);
}

void RouletteFlipper::OnDie() {
    AudioManager::Discard(impact_.Get());
    WheelPointer::OnDie();
}

/// The wheel wakes first.
void RouletteFlipper::Init(const Roulette& wheel) {
    wheel_ = &wheel;
    const float limit = wheel.FlipperLimit();
    Hang(wheel.IsClockwise() ? limit : -limit, std::abs(wheel.FlipperDrag()), "FlipperFX");
}

void RouletteFlipper::Animate() {
    constexpr float PerWheelSpeed = 3;
    if (wheel_) Knock(PerWheelSpeed * wheel_->Velocity());
}

void RouletteFlipper::Kick() {
    Animate();
    PlayFlipperFX();
}

void RouletteFlipper::PlayFlipperFX() {
    auto& app = engine::Application::Current();
    if (wheel_->IsHighPowerSpin()) StrikeSparks(app.Random().Between(minBurst_, maxBurst_));
    const double now = app.Clock().PreciseTime();
    if (now - lastEffectsTime_ <= double(effectsTimeThreshold_)) return;
    lastEffectsTime_ = now;
    if (auto* const audio = AudioManager::Instance()) audio->PlaySound(impact_.Get(), -1, false);
}

void RouletteFlipper::SetFlipperParticleGravity(float value) {
    if (sparks_) sparks_->SetGravityModifier(value);
}

}  // namespace KestrowLib
