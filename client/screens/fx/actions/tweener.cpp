/*
 * Computes eased values from a time without keeping any state. EaseIn and EaseOut share one table
 * of slow beginnings, which EaseOut reads backwards and upside down.
 */
#include "client/screens/fx/actions/tweener.h"

#include <cmath>

#include "engine/anim/ease.h"
#include "engine/base/errors.h"
#include "engine/math/vec.h"

namespace KestrowLib::Tweener {
namespace {

/// The slow beginning of each function, for the part `u` of the time; their slow ends are the same turned around.
float Begin(EasingFunction function, float u) {
    using engine::Apply, engine::Ease;
    switch (function) {
        case EasingFunction::Sine:
            return Apply(Ease::InSine, u);
        case EasingFunction::Expo:
            // The power alone would start at 1/1024.
            return u == 0 ? 0 : std::pow(2.f, 10 * (u - 1));
        case EasingFunction::Circ:
            return Apply(Ease::InCirc, u);
        case EasingFunction::Quad:
            return Apply(Ease::InQuad, u);
        case EasingFunction::Cubic:
            return Apply(Ease::InCubic, u);
        case EasingFunction::Quart:
            return Apply(Ease::InQuart, u);
        case EasingFunction::Quint:
            return Apply(Ease::InQuint, u);
        case EasingFunction::Elastic:
            // The swing lasts 0.3 of the time, and 1.075 is 1 plus a quarter of that, which puts a
            // crest at the end.
            return u == 1 ? 1 : -std::pow(2.f, 10 * (u - 1)) * std::sin((u - 1.075f) * 2 * engine::Pi / 0.3f);
        case EasingFunction::Bounce:
            return Apply(Ease::InBounce, u);
        case EasingFunction::Back:
            return Apply(Ease::InBack, u);
        default:
            throw engine::EngineException("There is no easing function " + std::to_string(int(function)));
    }
}

}  // namespace

float EaseIn(EasingFunction function, float t, float b, float c, float d) {
    // Step and Linear must be dealt with before Begin, which throws for them.
    if (function == EasingFunction::Step) return t > 0.5f ? 1 : 0;
    if (function == EasingFunction::Linear) return t;
    if (function == EasingFunction::Bounce) b = 0;  // it has always been so, and callers rely on it
    return b + c * Begin(function, t / d);
}

float EaseOut(EasingFunction function, float t, float b, float c, float d) {
    if (function == EasingFunction::Step || function == EasingFunction::Linear) return EaseIn(function, t);
    // Lands on the exact end and avoids 0/0 when both times are 0.
    if (t == d) return b + c;
    // Expo halfway, from 10 by 32: 1 - 1/32 of the way is 31, so the result is 41.
    return b + c * (1 - Begin(function, 1 - t / d));
}

// A t outside 0 to 1 is not clamped and goes past the ends.
float Lerp(float start, float end, float t) {
    const float value = start + (end - start) * t;
    return std::isfinite(value) ? value : end;
}

}  // namespace KestrowLib::Tweener
