#pragma once

#include "engine/math/vec.h"

namespace engine {

/// A rotation in space, as a unit quaternion.
struct Rotation {
    float x = 0, y = 0, z = 0, w = 1;

    /// Degrees counter-clockwise about the view axis: the rotation that a 2D game uses nearly always.
    static Rotation AroundZ(float degrees);
    static Rotation AroundAxis(Vec3 axis, float degrees);
    /// Turns about z, then x, then y, in degrees.
    static Rotation FromEuler(Vec3 degrees);
    /// Looks along `forward` with `up` upwards.
    static Rotation LookAt(Vec3 forward, Vec3 up = {0, 1, 0});

    /// Each angle from 0 up to 360.
    Vec3 Euler() const;
    Rotation Inverse() const { return {-x, -y, -z, w}; }
    Rotation Normalized() const;
    Rotation operator*(const Rotation& o) const;
    Vec3 operator*(Vec3 v) const;
    bool operator==(const Rotation&) const = default;

    static Rotation Lerp(const Rotation& a, const Rotation& b, float t);
    static Rotation Slerp(const Rotation& a, const Rotation& b, float t);
};

}  // namespace engine
