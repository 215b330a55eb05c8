#pragma once

#include <string_view>
#include <vector>

#include "engine/types/type.h"

namespace engine {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
    // There and back: evenly, then less or more at the beginning, and most in the middle.
    Flash,
    InFlash,
    OutFlash,
    InOutFlash
};

std::vector<EnumValue> EnumNames(Ease*);

/// How far a motion is at the part `t` of its time, both from 0 to 1. Back and elastic go beyond the end for a while.
float Apply(Ease ease, float t);
/// "InOutQuad"; Linear for an unknown name.
Ease EaseByName(std::string_view name);

}  // namespace engine
