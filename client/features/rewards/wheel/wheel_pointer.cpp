#include "client/features/rewards/wheel/wheel_pointer.h"

#include <algorithm>
#include <cmath>

namespace KestrowLib {

void WheelPointer::Hang(float mostDegrees, float swingBack, std::string_view sparks) {
    mostDegrees_ = mostDegrees;
    swingBack_ = swingBack;
    sparks_ = GetChildWidget<engine::ParticleEmitter>(sparks);
    body_ = &Object().GetOrAdd<engine::TurningBody>();
    body_->SetLimits({std::min(mostDegrees, 0.f), std::max(mostDegrees, 0.f)});
    body_->OnLimit(engine::Delegate<void(float)>::Of<&WheelPointer::OnLimit>(this));
}

void WheelPointer::Knock(float speed) {
    if (body_) body_->SetSpeed(std::copysign(std::max(speed, swingBack_), mostDegrees_));
}

void WheelPointer::StrikeSparks(int count) {
    if (sparks_) sparks_->Emit(count);
}

void WheelPointer::OnLimit(float speed) {
    const bool isAway = (speed > 0) == (mostDegrees_ > 0);
    if (isAway) body_->SetSpeed(std::copysign(swingBack_, -mostDegrees_));
}

}  // namespace KestrowLib
