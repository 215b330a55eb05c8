#include "client/features/rewards/wheel/roulette.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"

namespace KestrowLib {
namespace {

engine::Random& Chance() { return engine::Application::Current().Random(); }

/// Where a place in the part's own space lies on the body: counter-clockwise from the top.
float AngleOn(const engine::Transform& body, const engine::Transform& part, engine::Vec3 place = {}) {
    constexpr float Degrees = 180 / 3.14159265f;
    const engine::Vec3 onBody = part.To(body).TransformPoint(place);
    return std::atan2(-onBody.x, onBody.y) * Degrees;
}

}  // namespace

void Roulette::Describe(engine::ClassBuilder<Roulette>& type) {
    type.Base<Node>()
        .Field("playOnAwake", &Roulette::playOnAwake_)
        .Field("cwRotation", &Roulette::isClockwise_)
        .Field("slices", &Roulette::slices_)
        .Field("maxSlowDownTurns", &Roulette::maxSlowDownTurns_)
        .Field("defaultVelocity", &Roulette::defaultVelocity_)
        .Field("maxVelocity", &Roulette::maxVelocity_)
        .Field("minVelocity", &Roulette::minVelocity_)
        .Field("flipperDrag", &Roulette::flipperDrag_)
        .Field("flipperLimit", &Roulette::flipperLimit_);
}

void Roulette::OnAwake() {
    Node::OnAwake();
    engine::SceneObject* const body = GetChildSceneObject("RouletteBody");
    if (!body) return;
    body_ = &body->GetOrAdd<engine::TurningBody>();
    sliceList_ = Children::GetAllRecursive<RouletteSlice>(*body);
    if (sliceList_.size() > std::size_t(slices_)) sliceList_.resize(std::size_t(slices_));
    std::vector<float> pins;
    for (std::size_t i = 0; i < sliceList_.size(); ++i) {
        RouletteSlice& slice = *sliceList_[i];
        sliceAngles_.push_back(AngleOn(body->Transform(), slice.Transform(), {0, 1, 0}));
        if (const auto* const knob = slice.GetChildSceneObject("Knob" + std::to_string(i)))
            pins.push_back(AngleOn(body->Transform(), knob->Transform()));
        slice.Init(*this, int(i));
    }
    body_->SetPins(pins);
    body_->OnPinPassed(engine::Delegate<void(int)>::Of<&Roulette::OnPinPassed>(this));
    flipper_ = GetChildWidget<RouletteFlipper>("RouletteFlipper");
    if (flipper_) flipper_->Init(*this);
    FindCurrentSlice();
    if (!playOnAwake_) return;
    SetVelocity(defaultVelocity_);
    Play();
}

// Spins

void Roulette::Spin(int power, float accelerationSeconds) {
    constexpr float MostPower = 10, MostFactor = 6;
    if (power < 1) return;
    power_ = 1 + float(power - 1) * (MostFactor - 1) / (MostPower - 1);
    cruiseVelocity_ = power_ * maxVelocity_;
    velocity_ = elapsed_ = 0;
    state_ = AnimationState::Acceleration;
    accelerationTime_ = accelerationSeconds;
    targetSlice_ = -1;
    Play();
}

void Roulette::SpinRandom(int min, int max) {
    constexpr float Shortest = 1.5f, Longest = 3;  // seconds until it runs at full speed
    Spin(Chance().Between(min, max - 1), Chance().Between(Shortest, Longest));
}

void Roulette::StopAt(int sliceId) {
    const bool isStopping = targetSlice_ >= 0 && state_ != AnimationState::Constant;
    if (sliceId < 0 || sliceId >= int(sliceList_.size()) || isStopping) return;
    targetSlice_ = sliceId;
    if (cruiseVelocity_ <= 0) cruiseVelocity_ = std::max(velocity_, minVelocity_);  // it was never spun
    state_ = AnimationState::Stable;
}

void Roulette::StopAtRandom() { StopAt(Chance().Below(int(sliceList_.size()))); }

void Roulette::Play() {
    if (IsPlaying()) return;
    run_ = Run::Turning;
    for (RouletteSlice* const slice : sliceList_) slice->ResetSlice();
    OnSpined.InvokeSafe();
}

void Roulette::Stop() {
    if (!IsPlaying()) return;
    run_ = Run::Standing;
    velocity_ = 0;
    if (currentSlice_) currentSlice_->SetSelected();
    OnSliceSelected.InvokeSafe(currentSlice_);
    OnEndedSpinning.InvokeSafe();
}

void Roulette::Pause() {
    if (run_ == Run::Turning) run_ = Run::Paused;
}

void Roulette::Resume() {
    if (run_ == Run::Paused) run_ = Run::Turning;
}

void Roulette::SetVelocity(float velocity) {
    velocity_ = velocity;
    state_ = AnimationState::Constant;
}

// Motion

void Roulette::Frame() {
    if (run_ != Run::Turning || !body_) return;
    const float seconds = engine::Application::Current().Clock().Delta();
    if (state_ == AnimationState::Stable && targetSlice_ >= 0) BeginDeceleration();
    switch (state_) {
        case AnimationState::Acceleration:
            Accelerate(seconds);
            break;
        case AnimationState::Stable:
            Turn(cruiseVelocity_ * seconds);
            break;
        case AnimationState::Deceleration:
            Decelerate(seconds);
            break;
        case AnimationState::Constant:
            Turn(velocity_ * seconds);
            break;
    }
    FindCurrentSlice();
}

void Roulette::Accelerate(float seconds) {
    elapsed_ += seconds;
    const float rest = accelerationTime_ > 0 ? std::max(0.f, 1 - elapsed_ / accelerationTime_) : 0;
    velocity_ = cruiseVelocity_ * (1 - std::pow(rest, 5.f));
    Turn(velocity_ * seconds);
    if (rest > 0) return;
    state_ = AnimationState::Stable;
    OnSpinMax.InvokeSafe();
}

/// Some more rounds, and then not quite to the middle of the field.
void Roulette::BeginDeceleration() {
    constexpr float MostFactor = 6, Jitter = 0.2f;
    const float toSlice = SliceAngle(targetSlice_);
    const float turns = std::nearbyint(1 + (power_ - 1) / (MostFactor - 1) * float(maxSlowDownTurns_ - 1));
    targetAngle_ = (toSlice < 0 ? toSlice + 360 : toSlice) + 360 * std::max(turns, 0.f) +
                   Chance().Between(0.f, Jitter * 360 / float(slices_));
    turnedAngle_ = 0;
    state_ = AnimationState::Deceleration;
}

void Roulette::Decelerate(float seconds) {
    const float part = std::clamp(turnedAngle_ / targetAngle_, 0.f, 1.f);
    velocity_ = cruiseVelocity_ + (minVelocity_ - cruiseVelocity_) * part * part * part;
    const float step = std::min(velocity_ * seconds, targetAngle_ - turnedAngle_);
    turnedAngle_ += step;
    Turn(step);
    if (turnedAngle_ < targetAngle_) return;
    FindCurrentSlice();
    state_ = AnimationState::Stable;
    targetSlice_ = -1;
    Stop();
}

void Roulette::Turn(float degrees) { body_->Turn(isClockwise_ ? -double(degrees) : double(degrees)); }

float Roulette::SliceAngle(int sliceId) const {
    if (!body_ || sliceId < 0 || sliceId >= int(sliceAngles_.size())) return 0;
    const double angle = std::remainder(body_->Angle() + double(sliceAngles_[std::size_t(sliceId)]), 360);
    return float(isClockwise_ ? angle : -angle);
}

void Roulette::SnapTo(int sliceId) {
    if (body_) body_->SetAngle(body_->Angle() + double(isClockwise_ ? -SliceAngle(sliceId) : SliceAngle(sliceId)));
    FindCurrentSlice();
}

void Roulette::SnapToCurrent() {
    if (currentSlice_) SnapTo(currentSlice_->SliceId());
}

void Roulette::FindCurrentSlice() {
    int nearest = -1;
    float least = 360;
    for (int i = 0; i < int(sliceList_.size()); ++i) {
        const float distance = std::abs(SliceAngle(i));
        if (distance >= least) continue;
        least = distance;
        nearest = i;
    }
    if (nearest < 0) return;
    RouletteSlice* const previous = std::exchange(currentSlice_, sliceList_[std::size_t(nearest)]);
    if (!previous) return;
    if (previous != currentSlice_) previous->SetCurrent(false);
    if (!currentSlice_->IsCurrent()) currentSlice_->SetCurrent(true);
}

void Roulette::OnPinPassed(int) {
    if (IsPlaying() && flipper_) flipper_->Kick();
}

void Roulette::ShowPositions(bool show) {
    isShowingPositions_ = show;
    for (const RouletteSlice* const slice : sliceList_) slice->ShowPosition(show);
}

}  // namespace KestrowLib
