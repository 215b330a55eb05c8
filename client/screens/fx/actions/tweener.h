#pragma once

#include "client/servers/settings/project/easing_function.h"

/// Shapes of motions for what computes its values itself: bars, scrolling lists, wheels. `t` of `d` seconds are over,
/// and the value goes from `b` by `c`. Step and Linear, whose ends are fixed, only look at `t`.
namespace KestrowLib::Tweener {

/// Slow at first. Bounce leaves `b` aside.
float EaseIn(EasingFunction function, float t, float b = 0, float c = 1, float d = 1);
/// Slow at the end.
float EaseOut(EasingFunction function, float t, float b = 0, float c = 1, float d = 1);
/// The end when there is no such number.
float Lerp(float start, float end, float t);

}  // namespace KestrowLib::Tweener
