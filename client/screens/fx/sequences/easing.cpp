/*
 * Computes eased values for motions without a tween. Ease asks PartOfTheWay for the share of the
 * way, which comes from the engine's easings or, for Spring, Expo and Elastic, from the formulas
 * here, and then mixes start and end by it.
 */
#include "client/screens/fx/sequences/easing.h"

#include <algorithm>
#include <cmath>

#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/engine/math_kw.h"
#include "engine/anim/ease.h"
#include "engine/math/vec.h"

namespace Kestrow::SDK::Tweening {

std::vector<engine::EnumValue> EnumNames(EasingFunction*) { return NAMES_OF_LIST(TWEENING_EASING_FUNCTIONS); }

namespace {

// The order matches that of the easing functions, where In, Out and InOut follow each other:
// PartOfTheWay casts a remainder of 0 to 2 to it.
enum Form { In, Out, InOut };

/// The form of an "in" function: turned around, or both in half the way each.
template <class Function>
float Shape(Form form, float t, Function in) {
    // With Expo and InOut, a t of 0.25 gives 2^-5 / 2, about 0.016, and 0.75 gives its mirror
    // image, about 0.984.
    if (form == In) return in(t);
    if (form == Out) return 1 - in(1 - t);
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

/// Never quite at its ends.
float Expo(float t) { return std::pow(2.f, 10 * (t - 1)); }

float Elastic(float t) {
    constexpr float Period = 0.3f, Phase = Period / 4;
    return -Expo(t) * std::sin((t - 1 - Phase) * 2 * engine::Pi / Period);
}

// Begins at 0 and ends at 1 but swings beyond in between: at 0.5 it is about 1.05.
float Spring(float t) {
    t = std::clamp(t, 0.f, 1.f);
    const float swing = std::sin(t * engine::Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f);
    return (swing + t) * (1 + 1.2f * (1 - t));
}

float PartOfTheWay(EasingFunction function, float t) {
    if (function == EasingFunction::Linear) return std::clamp(t, 0.f, 1.f);
    if (function == EasingFunction::Spring) return Spring(t);
    // Three forms per family: EaseOutCubic is 7, less 3 is 4, so family 1 (InCubic) and form 1
    // (Out). New functions in the middle of the list would shift this.
    const int number = int(function) - int(EasingFunction::EaseInQuad);
    if (number < 0 || function > EasingFunction::EaseInOutElastic) return 1;

    using engine::Ease;
    constexpr Ease Families[] = {Ease::InQuad, Ease::InCubic, Ease::InQuart,  Ease::InQuint, Ease::InSine,
                                 Ease::Linear, Ease::InCirc,  Ease::InBounce, Ease::InBack,  Ease::Linear};
    const Form form = Form(number % 3);
    if (function >= EasingFunction::EaseInElastic) {
        const bool isAtEnd = form == InOut ? MathKw::Near(2 * t, 2.f) : MathKw::Near(t, 1.f);
        return t == 0 ? 0 : isAtEnd ? 1 : Shape(form, t, Elastic);
    }
    // Linear marks the families without an engine counterpart. For the others, the engine's Out
    // and InOut have to follow right after In.
    const Ease family = Families[number / 3];
    if (family == Ease::Linear) return Shape(form, t, Expo);
    return engine::Apply(Ease(int(family) + form), t);
}

}  // namespace

float Easing::Ease(EasingFunction function, float start, float end, float value) {
    const float part = PartOfTheWay(function, value);
    // The sum may miss the end by rounding: from 1e8 to 1 in floats, it would give 0.
    return part == 1 ? end : start + (end - start) * part;  // exactly
}

}  // namespace Kestrow::SDK::Tweening
