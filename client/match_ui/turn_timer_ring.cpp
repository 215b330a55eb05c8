#include "client/match_ui/turn_timer_ring.h"

#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

using Application::Shouter::ZuruvevShouterKeys;

void TurnTimerRing::Describe(ClassBuilder<TurnTimerRing>& type) {
    type.Base<Actor>()
        .Inject(&TurnTimerRing::sounds_)
        .Field("ring", &TurnTimerRing::ring_)
        .Field("normal", &TurnTimerRing::normal_)
        .Field("danger", &TurnTimerRing::danger_)
        .Field("warnsBySound", &TurnTimerRing::warnsBySound_);
}

void TurnTimerRing::OnStart() {
    Actor::OnStart();
    if (ring_) ring_->SetMode(engine::SpriteMode::Filled);
    if (!isRunning_) StopTimer();
}

void TurnTimerRing::OnDie() {
    Warn(false);
    Actor::OnDie();
}

void TurnTimerRing::StartTimer(float seconds) {
    Warn(false);
    seconds_ = left_ = seconds;
    isRunning_ = seconds > 0;
    if (ring_) ring_->SetFillAmount(isRunning_ ? 1.f : 0.f);
}

void TurnTimerRing::StopTimer() {
    isRunning_ = false;
    Warn(false);
    if (ring_) ring_->SetFillAmount(0);
}

void TurnTimerRing::Warn(bool warn) {
    if (isWarning_ == warn) return;
    isWarning_ = warn;
    if (ring_) ring_->SetSprite(warn && danger_ ? danger_ : normal_);
    if (!warnsBySound_) return;
    if (warn)
        sounds_->PlaySoundLoop(ZuruvevShouterKeys::TimeRunning);
    else
        sounds_->StopSoundLoop(ZuruvevShouterKeys::TimeRunning);
}

void TurnTimerRing::Frame() {
    if (!isRunning_) {
        Warn(false);
        return;
    }
    left_ -= engine::Application::Current().Clock().Delta();
    if (left_ <= 0) {
        StopTimer();
        Ended.InvokeSafe();
        return;
    }
    const float part = left_ / seconds_;
    if (ring_) ring_->SetFillAmount(part);
    if (part <= warningZone_) Warn(true);
}

}  // namespace TandrelRudivirod::Presentation
