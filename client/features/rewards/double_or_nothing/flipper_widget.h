#pragma once

#include "client/features/rewards/wheel/wheel_pointer.h"

namespace KestrowLib {

/// The pointer of the wheel of double or nothing, whose pins are the borders between its fields. Its sparks are
/// "Sparks".
class FlipperWidget : public WheelPointer {
public:
    static void Describe(engine::ClassBuilder<FlipperWidget>& type) { type.Base<WheelPointer>(); }

    void Follow(engine::TurningBody& wheel);

private:
    void OnBorder(int);

    engine::Ref<engine::TurningBody> wheel_;
};

}  // namespace KestrowLib
