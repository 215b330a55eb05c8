#pragma once

#include <cstdint>
#include <vector>

#include "engine/types/type.h"

namespace Kestrow::SDK::Tweening {

#define TWEENING_EASING_FUNCTIONS                                                                                      \
    None, Linear, Spring, EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic,           \
        EaseInQuart, EaseOutQuart, EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine, \
        EaseInOutSine, EaseInExpo, EaseOutExpo, EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, EaseInBounce,   \
        EaseOutBounce, EaseInOutBounce, EaseInBack, EaseOutBack, EaseInOutBack, EaseInElastic, EaseOutElastic,         \
        EaseInOutElastic
/// How a motion speeds up and slows down. The numbers are stored in data.
enum class EasingFunction : std::int32_t { TWEENING_EASING_FUNCTIONS };
std::vector<engine::EnumValue> EnumNames(EasingFunction*);

namespace Easing {
/// Between start and end at the part `value` of the time, for what moves without a tween. All but Linear and Spring go
/// on beyond both ends. None, and an unknown function, are at the end at once.
float Ease(EasingFunction function, float start, float end, float value);
}  // namespace Easing

}  // namespace Kestrow::SDK::Tweening
