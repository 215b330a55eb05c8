#pragma once

#include "client/base/core/serialization/hashable.h"
#include "engine/math/vec.h"

namespace Kestrow::SDK::Serialization {

// Coordinates have the integer 0 as their default, which no float equals: they are written even when they are 0.

struct Vector2Hashable : Record<Vector2Hashable> {
    float x = 0, y = 0;

    engine::Vec2 Vector() const { return {x, y}; }

    static void Describe(ClassBuilder<Vector2Hashable>& type);
};

struct Vector3Hashable : Record<Vector3Hashable> {
    float x = 0, y = 0, z = 0;

    engine::Vec3 Vector() const { return {x, y, z}; }

    static void Describe(ClassBuilder<Vector3Hashable>& type);
};

}  // namespace Kestrow::SDK::Serialization
