#include "client/features/rewards/wheel/roulette_canvas.h"

#include <cmath>

#include "engine/anim/tween.h"
#include "engine/app/application.h"

namespace KestrowLib {

namespace {

float Between(float from, float to, engine::Ease ease, float part) {
    return from + (to - from) * engine::Apply(ease, part);
}

}  // namespace

// The pointer

void RouletteCanvasFlipper::Init(engine::Ease away, engine::Ease back) {
    awayCurve_ = away;
    backCurve_ = back;
}

void RouletteCanvasFlipper::RotateAway(float degrees, float seconds) {
    constexpr float Sooner = 0.9f, Later = 1.1f;
    const float rest = length_ * (1 - part_);
    const float length = state_ == State::NotRotating    ? seconds
                         : state_ == State::RotatingAway ? rest * Sooner
                                                         : rest * Later;
    duration_ = seconds;
    Turn(State::RotatingAway, degrees, length);
}

void RouletteCanvasFlipper::Turn(State state, float degrees, float seconds) {
    engine::KillTweensOf(*this);
    state_ = state;
    length_ = seconds;
    const bool isAway = state == State::RotatingAway;
    const float from = away_;
    const auto turn = [this, from, degrees, isAway](float part) {
        part_ = isAway ? part : 1 - part;
        away_ = Between(from, degrees, isAway ? awayCurve_ : backCurve_, part);
        Transform().SetAngle(-away_);
    };
    const auto onEnd = [this, isAway] {
        isAway ? Turn(State::RotatingBack, 0, duration_) : void(state_ = State::NotRotating);
    };
    engine::Animate(*this, seconds, {}, turn).SetEase(engine::Ease::Linear).OnComplete(onEnd);
}

// The wheel

void RouletteCanvas::Describe(engine::ClassBuilder<RouletteCanvas>& type) {
    type.Base<Actor>()
        .Field("rouletteTransform", &RouletteCanvas::rouletteTransform_)
        .Field("flipper", &RouletteCanvas::flipper_)
        .Field("fullRotationsPerSpin", &RouletteCanvas::fullRotationsPerSpin_)
        .Field("spinDuration", &RouletteCanvas::spinDuration_)
        .Field("spinCurve", &RouletteCanvas::spinCurve_)
        .Field("randomAngleMultiplier", &RouletteCanvas::randomAngleMultiplier_)
        .Field("angleStart", &RouletteCanvas::angleStart_)
        .Field("angleEnd", &RouletteCanvas::angleEnd_)
        .Field("angleCurve", &RouletteCanvas::angleCurve_)
        .Field("durationStart", &RouletteCanvas::durationStart_)
        .Field("durationEnd", &RouletteCanvas::durationEnd_)
        .Field("durationCurve", &RouletteCanvas::durationCurve_)
        .Field("maxAngleRestart", &RouletteCanvas::maxAngleRestart_)
        .Field("rotateAwayCurve", &RouletteCanvas::rotateAwayCurve_)
        .Field("rotateBackCurve", &RouletteCanvas::rotateBackCurve_);
}

void RouletteCanvas::OnAwake() {
    Actor::OnAwake();
    if (flipper_) flipper_->Init(rotateAwayCurve_, rotateBackCurve_);
}

void RouletteCanvas::SetInitialAngle(float degrees) {
    startingAngle_ = currentAngle_ = degrees;
    if (rouletteTransform_) rouletteTransform_->SetAngle(degrees);
}

float RouletteCanvas::GetAngleFromSliceId(int slice) const {
    const float jitter = AnglePerSlice * randomAngleMultiplier_;
    return AnglePerSlice * float(slice) + startingAngle_ +
           engine::Application::Current().Random().Between(-jitter, jitter);
}

void RouletteCanvas::Spin(float angle, std::function<void()> onComplete) {
    if (!rouletteTransform_) return;
    engine::KillTweensOf(*this);
    const float from = std::remainder(currentAngle_, 360.f), to = 360.f * float(fullRotationsPerSpin_) + angle;
    const auto turn = [this, from, to](float part) {
        Turn(Between(from, to, spinCurve_, part), Between(angleStart_, angleEnd_, angleCurve_, part),
             Between(durationStart_, durationEnd_, durationCurve_, part));
    };
    auto tween = engine::Animate(*this, spinDuration_, {}, turn).SetEase(engine::Ease::Linear);
    if (onComplete) tween.OnComplete(std::move(onComplete));
}

/// Each edge of a slice that passes kicks the pointer.
void RouletteCanvas::Turn(float degrees, float kick, float kickSeconds) {
    constexpr float FlipperOffset = 2;
    const auto sector = [](float angle) {
        return std::floor((angle + FlipperOffset + AnglePerSlice / 2) / AnglePerSlice);
    };
    const bool passes = sector(degrees) != sector(currentAngle_);
    currentAngle_ = degrees;
    rouletteTransform_->SetAngle(degrees);
    if (!passes || !flipper_) return;
    if (!flipper_->IsRotating() || flipper_->Away() < maxAngleRestart_) flipper_->RotateAway(kick, kickSeconds);
}

}  // namespace KestrowLib
