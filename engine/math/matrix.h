#pragma once

#include <array>

#include "engine/math/rect.h"
#include "engine/math/rotation.h"

namespace engine {

/// 4 × 4 matrix, column after column as OpenGL reads it.
struct Matrix {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix Transform(Vec3 position, const Rotation& rotation, Vec3 scale);
    /// Maps the rectangle to the whole viewport; depth is dropped.
    static Matrix Orthographic(const Rect& view);

    Matrix operator*(const Matrix& o) const;
    Vec3 TransformPoint(Vec3 p) const;
    /// With rotation and scale, without the translation.
    Vec3 TransformDirection(Vec3 d) const;
    /// The box around what becomes of a box.
    Bounds TransformBounds(const Bounds& bounds) const;
    /// Inverse of an affine matrix. An axis scaled to nothing stays finite: it maps back to 0.
    Matrix AffineInverse() const;
    Vec3 Translation() const { return {m[12], m[13], m[14]}; }
    bool operator==(const Matrix&) const = default;
};

}  // namespace engine
