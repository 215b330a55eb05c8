#pragma once

#include <vector>

#include "engine/types/type_of.h"

namespace engine {

/// A value over time through a few keys, which a scene file lists: [{"time": 0}, {"time": 1, "value": 1}]. Smooth where
/// the keys' slopes say so; before the first and after the last key it stays as it is there.
struct CurveKey {
    static void Describe(ClassBuilder<CurveKey>& type) {
        type.Field("time", &CurveKey::time)
            .Field("value", &CurveKey::value)
            .Field("in", &CurveKey::in)
            .Field("out", &CurveKey::out);
    }

    float time = 0, value = 0;
    float in = 0, out = 0;  ///< slopes before and after the key
};
using AnimationCurve = std::vector<CurveKey>;

/// 0 for a curve without keys.
inline float Evaluate(const AnimationCurve& curve, float time) {
    if (curve.empty()) return 0;
    if (time <= curve.front().time) return curve.front().value;
    for (std::size_t i = 1; i < curve.size(); ++i) {
        const CurveKey &a = curve[i - 1], &b = curve[i];
        const float span = b.time - a.time;
        if (time >= b.time) continue;
        const float t = (time - a.time) / span, u = 1 - t;
        return u * u * (1 + 2 * t) * a.value + t * t * (3 - 2 * t) * b.value + u * u * t * span * a.out -
               t * t * u * span * b.in;
    }
    return curve.back().value;
}

}  // namespace engine
