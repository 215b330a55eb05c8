/*
 * Ties the names used in data to the members of the tween configs. Those that end at a value start
 * with AddFields, which brings duration and to; shakes, punches and paths have no such value and
 * so name duration themselves. No values are checked here.
 */
#include "client/screens/fx/sequences/tween_configs.h"

namespace Kestrow::SDK::Tweening::Config {

void Rotation3DTweenConfig::Describe(engine::ClassBuilder<Rotation3DTweenConfig>& type) {
    AddFields(type);
    type.Field("rotateMode", &Rotation3DTweenConfig::rotateMode);
}

// Adds no field of its own, but is needed: the inherited Describe takes a builder of
// ToTweenConfig<engine::Color> and couldn't be handed this one.
void ColorTweenConfig::Describe(engine::ClassBuilder<ColorTweenConfig>& type) { AddFields(type); }

void ShakeTweenConfig::Describe(engine::ClassBuilder<ShakeTweenConfig>& type) {
    type.Field("duration", &ShakeTweenConfig::duration)
        .Field("strength", &ShakeTweenConfig::strength)
        .Field("vibrato", &ShakeTweenConfig::vibrato)
        .Field("randomness", &ShakeTweenConfig::randomness)
        .Field("snapping", &ShakeTweenConfig::snapping)
        .Field("fadeOut", &ShakeTweenConfig::fadeOut);
}

void Punch3DTweenConfig::Describe(engine::ClassBuilder<Punch3DTweenConfig>& type) {
    type.Field("duration", &Punch3DTweenConfig::duration)
        .Field("punch", &Punch3DTweenConfig::punch)
        .Field("vibrato", &Punch3DTweenConfig::vibrato)
        .Field("elasticity", &Punch3DTweenConfig::elasticity)
        .Field("snapping", &Punch3DTweenConfig::snapping);
}

void PathTweenConfig::Describe(engine::ClassBuilder<PathTweenConfig>& type) {
    type.Field("duration", &PathTweenConfig::duration)
        .Field("wayPoints", &PathTweenConfig::wayPoints)
        .Field("pathType", &PathTweenConfig::pathType)
        .Field("pathMode", &PathTweenConfig::pathMode)
        .Field("resolution", &PathTweenConfig::resolution);
}

}  // namespace Kestrow::SDK::Tweening::Config
