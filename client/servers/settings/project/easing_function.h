#pragma once

#include <vector>

#include "engine/types/type.h"

namespace KestrowLib::Tweener {

/// The curves of older animations. Settings name them.
enum class EasingFunction { Step, Linear, Sine, Expo, Circ, Quad, Cubic, Quart, Quint, Elastic, Bounce, Back };

inline std::vector<engine::EnumValue> EnumNames(EasingFunction*) {
    return {{"Step", 0},  {"Linear", 1}, {"Sine", 2},  {"Expo", 3},    {"Circ", 4},    {"Quad", 5},
            {"Cubic", 6}, {"Quart", 7},  {"Quint", 8}, {"Elastic", 9}, {"Bounce", 10}, {"Back", 11}};
}

}  // namespace KestrowLib::Tweener
