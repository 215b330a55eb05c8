#include "client/features/rewards/double_or_nothing/flipper_widget.h"

#include <vector>

namespace KestrowLib {
namespace {

constexpr int Fields = 12;
constexpr float FieldDegrees = 360.f / Fields, MostDegrees = 40;
constexpr float SwingBack = 200, PerWheelSpeed = 2;  ///< degrees a second, and how much faster than the wheel
constexpr float SpeedOfSparks = 140;
constexpr int Sparks = 8;

}  // namespace

/// The wheel turns counter-clockwise, and takes the tip with it.
void FlipperWidget::Follow(engine::TurningBody& wheel) {
    wheel_ = &wheel;
    Hang(-MostDegrees, SwingBack, "Sparks");
    std::vector<float> borders;
    for (int i = 0; i < Fields; ++i) borders.push_back((float(i) + 0.5f) * FieldDegrees);
    wheel.SetPins(borders);
    wheel.OnPinPassed(engine::Delegate<void(int)>::Of<&FlipperWidget::OnBorder>(this));
}

void FlipperWidget::OnBorder(int) {
    Knock(PerWheelSpeed * wheel_->Speed());
    if (wheel_->Speed() > SpeedOfSparks) StrikeSparks(Sparks);
}

}  // namespace KestrowLib
