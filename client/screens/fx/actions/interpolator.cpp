/*
 * Turns the elapsed part of a motion's time into the part of the way covered, through easing
 * formulas without state that changes. The one-argument Eval of each curve gives the raw progress,
 * and the three-argument one stretches it between two values. One shared instance of each curve is
 * built at program start, and a table ties its name to it for the lookup by name. Curve parameters
 * are fixed at construction, so any number of motions can use one instance at the same time.
 */
#include "client/screens/fx/actions/interpolator.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace KestrowLib {
namespace {

constexpr float RoughPi = 3.1415f;  // that of the elastic curves

// The elastic and bounce curves return t itself this close to 0 or 1, since their formulas need
// not land exactly there. ElasticOut with period 1 would otherwise finish at 1 - 1/1024.
bool IsAtAnEnd(float t, float margin) { return std::abs(t) < margin || std::abs(t - 1) < margin; }

// Four parabolas that meet at height 1, because 7.5625 is 2.75 squared. The second spans 1/2.75 to
// 2/2.75 around 1.5/2.75: at its edges it gives 0.25 + 0.75 = 1, and in the middle it dips to
// 0.75. The later dips only reach 0.9375 and 0.984375. Changing one constant alone tears the
// joints apart.
float BounceAt(float t) {
    if (t < 1 / 2.75f) return 7.5625f * t * t;
    const auto hop = [t](float middle, float height) { return 7.5625f * (t - middle) * (t - middle) + height; };
    if (t < 2 / 2.75f) return hop(1.5f / 2.75f, 0.75f);
    if (double(t) < 2.5 / 2.75) return hop(2.25f / 2.75f, 0.9375f);
    return hop(2.625f / 2.75f, 0.984375f);
}

}  // namespace

float Interpolator::Eval(float start, float end, float t) const {
    // Progress is not clamped, so curves that overshoot carry the value past start or end. An
    // overflowing difference or a NaN start falls back to end.
    const float value = start + (end - start) * Eval(t);
    return std::isfinite(value) ? value : end;
}

// The polynomial 6t^5 - 15t^4 + 10t^3 has zero slope at both ends and gives 0.5 at 0.5. The clamp
// also covers a t outside 0 to 1: at 1.2 the polynomial has reached about 1.1, and 1 is returned.
float Interpolator::Fade::Eval(float t) const { return std::clamp(t * t * t * (t * (6 * t - 15) + 10), 0.f, 1.f); }

// Caches what Rise needs: for 2 and 10, min_ is 1/1024 and scale_ is 1024/1023. scale_ reads min_,
// so min_ must stay declared before it. A value of 1 or a power of 0 would make min_ 1 and the
// divisor zero.
Interpolator::Exp::Exp(float value, float power)
    : value_(value), power_(power), min_(float(std::pow(double(value), -double(power)))), scale_(1 / (1 - min_)) {}

// A bare power never reaches 0, so min_ is subtracted and the rest stretched back to 1. With 2 and
// 10, Rise(-0.5) is (1/32 - 1/1024) * 1024/1023, about 0.03.
float Interpolator::Exp::Rise(float t) const {
    return (float(std::pow(double(value_), double(t * power_))) - min_) * scale_;
}

float Interpolator::Exp::Eval(float t) const {
    return t <= 0.5f ? 0.5f * Rise(2 * t - 1) : 0.5f * (2 - Rise(-(2 * t - 1)));
}

// Half a cosine wave, slow at both ends: 0.25 gives about 0.146. SinIn and SinOut take a quarter
// wave each and give about 0.293 and 0.707 at 0.5.
float Interpolator::Sin::Eval(float t) const { return float(-0.5 * (std::cos(std::numbers::pi * double(t)) - 1)); }
float Interpolator::SinIn::Eval(float t) const { return float(1 - std::cos(double(t) * std::numbers::pi / 2)); }
float Interpolator::SinOut::Eval(float t) const { return float(std::sin(double(t) * std::numbers::pi / 2)); }

// Each half is a cubic on its own unit span, and both give 0.5 where they join, whatever the
// overshoot. With the default overshoot, t = 0.25 gives about -0.1 and t = 0.75 about 1.1.
float Interpolator::Back::Eval(float t) const {
    const float a = overshoot_ * 1.525f;
    const float u = 2 * t;
    if (u < 1) return 0.5f * u * u * ((a + 1) * u - a);
    const float w = u - 2;
    return 0.5f * (w * w * ((a + 1) * w + a) + 2);
}

// A sine whose swing doubles with each tenth of the time. Period is the length of one full swing
// as a part of the run, and it must not be 0. Shifting by a quarter of it puts a crest at t = 1.
float Interpolator::ElasticIn::Eval(float t) const {
    if (IsAtAnEnd(t, 0.001f)) return t;
    const float w = t - 1;
    return -(std::pow(2.f, 10 * w) * std::sin((w - Period / 4) * 2 * RoughPi / Period));
}

// ElasticIn turned around, with the swing dying out around 1. With period 1, t = 0.5 gives 1/32 +
// 1 = 1.03125.
float Interpolator::ElasticOut::Eval(float t) const {
    if (IsAtAnEnd(t, 0.001f)) return t;
    return std::pow(2.f, -10 * t) * std::sin((t - Period / 4) * 2 * RoughPi / Period) + 1;
}

float Interpolator::BounceIn::Eval(float t) const { return IsAtAnEnd(t, 0.001f) ? t : 1 - BounceAt(1 - t); }
float Interpolator::BounceOut::Eval(float t) const { return IsAtAnEnd(t, 0.001f) ? t : BounceAt(t); }

using Curve = Interpolator;

// Filled during static initialisation. A static object of another source file may be built earlier
// and would then copy an empty pointer, as a NodeAction does with LinearInst for its default
// curve.
const Curve::Ptr Curve::Exp10 = std::make_shared<Exp>(2.f, 10.f);
const Curve::Ptr Curve::Exp10In = std::make_shared<ExpIn>(2.f, 10.f);
const Curve::Ptr Curve::Exp10Out = std::make_shared<ExpOut>(2.f, 10.f);
// A smaller power bends less: halfway through, Exp5In is at about 0.15 where Exp10In is at 0.03.
const Curve::Ptr Curve::Exp5 = std::make_shared<Exp>(2.f, 5.f);
const Curve::Ptr Curve::Exp5In = std::make_shared<ExpIn>(2.f, 5.f);
const Curve::Ptr Curve::Exp5Out = std::make_shared<ExpOut>(2.f, 5.f);
const Curve::Ptr Curve::FadeInst = std::make_shared<Fade>();
const Curve::Ptr Curve::LinearInst = std::make_shared<Linear>();
const Curve::Ptr Curve::BounceInst = std::make_shared<Bounce>();
const Curve::Ptr Curve::BounceInInst = std::make_shared<BounceIn>();
const Curve::Ptr Curve::BounceOutInst = std::make_shared<BounceOut>();
const Curve::Ptr Curve::SinInst = std::make_shared<Sin>();
const Curve::Ptr Curve::SinInInst = std::make_shared<SinIn>();
const Curve::Ptr Curve::SinOutInst = std::make_shared<SinOut>();
const Curve::Ptr Curve::ElasticInst = std::make_shared<Elastic>(1.f);
const Curve::Ptr Curve::ElasticInInst = std::make_shared<ElasticIn>(1.f);
const Curve::Ptr Curve::ElasticOutInst = std::make_shared<ElasticOut>(1.f);
// The number in these names is the period: 05 stands for 0.5, two full swings in a run, and 2 for
// half a swing.
const Curve::Ptr Curve::Elastic05Inst = std::make_shared<Elastic>(0.5f);
const Curve::Ptr Curve::Elastic05InInst = std::make_shared<ElasticIn>(0.5f);
const Curve::Ptr Curve::Elastic05OutInst = std::make_shared<ElasticOut>(0.5f);
const Curve::Ptr Curve::Elastic06Inst = std::make_shared<Elastic>(0.6f);
const Curve::Ptr Curve::Elastic06InInst = std::make_shared<ElasticIn>(0.6f);
const Curve::Ptr Curve::Elastic06OutInst = std::make_shared<ElasticOut>(0.6f);
const Curve::Ptr Curve::Elastic07Inst = std::make_shared<Elastic>(0.7f);
const Curve::Ptr Curve::Elastic07InInst = std::make_shared<ElasticIn>(0.7f);
const Curve::Ptr Curve::Elastic07OutInst = std::make_shared<ElasticOut>(0.7f);
const Curve::Ptr Curve::Elastic08Inst = std::make_shared<Elastic>(0.8f);
const Curve::Ptr Curve::Elastic08InInst = std::make_shared<ElasticIn>(0.8f);
const Curve::Ptr Curve::Elastic08OutInst = std::make_shared<ElasticOut>(0.8f);
const Curve::Ptr Curve::Elastic2Inst = std::make_shared<Elastic>(2.f);
const Curve::Ptr Curve::Elastic2InInst = std::make_shared<ElasticIn>(2.f);
const Curve::Ptr Curve::Elastic2OutInst = std::make_shared<ElasticOut>(2.f);
const Curve::Ptr Curve::BackInst = std::make_shared<Back>();
const Curve::Ptr Curve::BackInInst = std::make_shared<BackIn>();
const Curve::Ptr Curve::BackOutInst = std::make_shared<BackOut>();

namespace {

// Holds a reference to the shared pointer, not a copy. That lets the table be constexpr although
// the pointers are only filled at run time.
struct NamedCurve {
    const char* name;
    const Curve::Ptr& curve;
};

// GetInterpolatorTypeNames hands out this order, so an entry put in the middle moves all that
// follow; FadeInst is at index 6 now. A curve without an entry cannot be found by name.
constexpr NamedCurve SharedCurves[] = {{"Exp10", Curve::Exp10},
                                       {"Exp10In", Curve::Exp10In},
                                       {"Exp10Out", Curve::Exp10Out},
                                       {"Exp5", Curve::Exp5},
                                       {"Exp5In", Curve::Exp5In},
                                       {"Exp5Out", Curve::Exp5Out},
                                       {"FadeInst", Curve::FadeInst},
                                       {"LinearInst", Curve::LinearInst},
                                       {"BounceInst", Curve::BounceInst},
                                       {"BounceInInst", Curve::BounceInInst},
                                       {"BounceOutInst", Curve::BounceOutInst},
                                       {"SinInst", Curve::SinInst},
                                       {"SinInInst", Curve::SinInInst},
                                       {"SinOutInst", Curve::SinOutInst},
                                       {"ElasticInst", Curve::ElasticInst},
                                       {"ElasticInInst", Curve::ElasticInInst},
                                       {"ElasticOutInst", Curve::ElasticOutInst},
                                       {"Elastic05Inst", Curve::Elastic05Inst},
                                       {"Elastic05InInst", Curve::Elastic05InInst},
                                       {"Elastic05OutInst", Curve::Elastic05OutInst},
                                       {"Elastic06Inst", Curve::Elastic06Inst},
                                       {"Elastic06InInst", Curve::Elastic06InInst},
                                       {"Elastic06OutInst", Curve::Elastic06OutInst},
                                       {"Elastic07Inst", Curve::Elastic07Inst},
                                       {"Elastic07InInst", Curve::Elastic07InInst},
                                       {"Elastic07OutInst", Curve::Elastic07OutInst},
                                       {"Elastic08Inst", Curve::Elastic08Inst},
                                       {"Elastic08InInst", Curve::Elastic08InInst},
                                       {"Elastic08OutInst", Curve::Elastic08OutInst},
                                       {"Elastic2Inst", Curve::Elastic2Inst},
                                       {"Elastic2InInst", Curve::Elastic2InInst},
                                       {"Elastic2OutInst", Curve::Elastic2OutInst},
                                       {"BackInst", Curve::BackInst},
                                       {"BackInInst", Curve::BackInInst},
                                       {"BackOutInst", Curve::BackOutInst}};

}  // namespace

std::vector<std::string> Interpolator::GetInterpolatorTypeNames() {
    std::vector<std::string> names;
    for (const NamedCurve& shared : SharedCurves) names.emplace_back(shared.name);
    return names;
}

// The comparison is exact, including case. A null result passed on to NodeAction::SetInterpolator
// selects LinearInst.
Interpolator::Ptr Interpolator::GetFromTypeName(std::string_view name) {
    for (const NamedCurve& shared : SharedCurves)
        if (name == shared.name) return shared.curve;
    return nullptr;
}

}  // namespace KestrowLib
