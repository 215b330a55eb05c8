/*
 * Turns an object about its z axis and tells which pins went by the pointer and when a limit
 * stopped it. Frame works out the way from speed and drag, Turn keeps it within the limits and
 * sets the angle, and TellPassed then looks for the pins in between. angle_ counts on over full
 * turns; the transform gets it folded into -180 to 180.
 */
#include "engine/anim/turning_body.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"

namespace engine {
namespace {

constexpr float AtRest = 0.1f;  // degrees a second: nobody sees it turn

/// Whoever listens may take himself out, or add others.
template <class Argument>
void Tell(const std::vector<Delegate<void(Argument)>>& listeners, Argument argument) {
    // Index and copy hold even when a listener's call makes the list grow and move.
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        const auto listener = listeners[i];
        listener(argument);
    }
}

}  // namespace

void TurningBody::Describe(ClassBuilder<TurningBody>& type) {
    type.Base<Component>()
        .Field("speed", &TurningBody::speed_)
        .Field("drag", &TurningBody::drag_)
        .Field("pins", &TurningBody::pins_)
        .Field("pointer", &TurningBody::pointer_)
        .Field("limits", &TurningBody::limits_);
}

void TurningBody::Created() { angle_ = double(Transform().LocalRotation().Euler().z); }

void TurningBody::SetAngle(double angle) {
    angle_ = angle;
    Transform().SetAngle(float(std::remainder(angle, 360)));
}

void TurningBody::Turn(double degrees) {
    const double from = angle_, wanted = from + degrees;
    const bool isLimited = limits_.x < limits_.y;
    SetAngle(isLimited ? std::clamp<double>(wanted, limits_.x, limits_.y) : wanted);
    const bool isStopped = angle_ != wanted;
    // Cleared before anyone is told, so that a speed set by a listener stays.
    const float speed = isStopped ? std::exchange(speed_, 0.f) : speed_;
    if (angle_ != from) TellPassed(from, angle_);
    if (isStopped) Tell(stopped_, speed);
}

void TurningBody::TellPassed(double from, double to) {
    const double direction = to > from ? 1 : -1;
    // Taken out while listeners run: one that calls Turn gets a list of its own.
    auto passing = std::exchange(passing_, {});
    passing.clear();
    for (std::size_t i = 0; i < pins_.size(); ++i) {
        // How often it has been at the pointer: a count neither misses one between two steps nor tells it twice.
        const double first = double(pointer_) - double(pins_[i]);
        // Pin 90 with pointer 0 passes at 270: from 250 to 280 the count goes from 0 to 1.
        const auto turns = [first](double angle) { return std::floor((angle - first) / 360); };
        for (double turn = turns(std::max(from, to)); turn > turns(std::min(from, to)); --turn)
            passing.push_back({(turn * 360 + first) * direction, int(i)});
    }
    std::sort(passing.begin(), passing.end());
    for (const Passing& passed : passing) Tell(passed_, passed.pin);
    passing_ = std::move(passing);
}

void TurningBody::Frame() {
    if (speed_ == 0) return;
    const double seconds = Application::Current().Clock().Delta();
    const double kept = std::exp(-double(drag_) * seconds);
    // The sum of the falling speed over the step, so the way doesn't depend on the frame rate.
    const double way = drag_ > 0 ? double(speed_) * (1 - kept) / double(drag_) : double(speed_) * seconds;
    speed_ = float(double(speed_) * kept);
    if (std::abs(speed_) < AtRest) speed_ = 0;
    Turn(way);
}

}  // namespace engine
