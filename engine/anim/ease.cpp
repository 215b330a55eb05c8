#include "engine/anim/ease.h"

#include <cmath>
#include <iterator>

#include "engine/math/vec.h"

namespace engine {
namespace {

/// Each family as its "in" form; the others are its mirror images.
float In(int family, float t) {
    switch (family) {
        case 0:
            return 1 - std::cos(t * Pi / 2);
        case 1:
            return t * t;
        case 2:
            return t * t * t;
        case 3:
            return t * t * t * t;
        case 4:
            return t * t * t * t * t;
        case 5:
            return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
        case 6:
            return 1 - std::sqrt(1 - t * t);
        case 7:
            return t <= 0 || t >= 1 ? t : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case 8:
            return t * t * (2.70158f * t - 1.70158f);
        default: {
            float u = 1 - t;  // a ball that falls
            if (u < 1 / 2.75f) return 1 - 7.5625f * u * u;
            const float drop = u < 2 / 2.75f ? 1.5f : u < 2.5f / 2.75f ? 2.25f : 2.625f;
            const float rest = u < 2 / 2.75f ? 0.75f : u < 2.5f / 2.75f ? 0.9375f : 0.984375f;
            u -= drop / 2.75f;
            return 1 - (7.5625f * u * u + rest);
        }
    }
}

constexpr std::string_view Names[] = {"Linear",       "InSine",  "OutSine",  "InOutSine",  "InQuad",    "OutQuad",
                                      "InOutQuad",    "InCubic", "OutCubic", "InOutCubic", "InQuart",   "OutQuart",
                                      "InOutQuart",   "InQuint", "OutQuint", "InOutQuint", "InExpo",    "OutExpo",
                                      "InOutExpo",    "InCirc",  "OutCirc",  "InOutCirc",  "InElastic", "OutElastic",
                                      "InOutElastic", "InBack",  "OutBack",  "InOutBack",  "InBounce",  "OutBounce",
                                      "InOutBounce",  "Flash",   "InFlash",  "OutFlash",   "InOutFlash"};

}  // namespace

float Apply(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    if (ease >= Ease::Flash) {
        const float flash = 1 - std::abs(1 - 2 * t);
        const float weights[] = {1, t, 1 - t, flash};
        return flash * weights[int(ease) - int(Ease::Flash)];
    }
    if (ease == Ease::InOutBack) {  // goes as far beyond the ends as the others, in half the way
        constexpr float Overshoot = 1.70158f * 1.525f;
        const float u = t < 0.5f ? 2 * t : 2 - 2 * t;
        const float half = u * u * ((Overshoot + 1) * u - Overshoot) / 2;
        return t < 0.5f ? half : 1 - half;
    }
    const int family = (int(ease) - 1) / 3;
    switch ((int(ease) - 1) % 3) {
        case 0:
            return In(family, t);
        case 1:
            return 1 - In(family, 1 - t);
        default:
            return t < 0.5f ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
    }
}

std::vector<EnumValue> EnumNames(Ease*) {
    std::vector<EnumValue> names;
    for (const std::string_view name : Names) names.push_back({std::string(name), std::int64_t(names.size())});
    return names;
}

Ease EaseByName(std::string_view name) {
    for (std::size_t i = 0; i < std::size(Names); ++i)
        if (Names[i] == name) return Ease(i);
    return Ease::Linear;
}

}  // namespace engine
