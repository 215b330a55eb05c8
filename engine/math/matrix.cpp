#include "engine/math/matrix.h"

#include <cmath>

namespace engine {

Matrix Matrix::Transform(Vec3 position, const Rotation& rotation, Vec3 scale) {
    const Vec3 x = rotation * Vec3{scale.x, 0, 0};
    const Vec3 y = rotation * Vec3{0, scale.y, 0};
    const Vec3 z = rotation * Vec3{0, 0, scale.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix Matrix::Orthographic(const Rect& view) {
    Matrix result;
    result.m[0] = 2 / view.width;
    result.m[5] = 2 / view.height;
    result.m[10] = 0;
    result.m[12] = -2 * view.Center().x / view.width;
    result.m[13] = -2 * view.Center().y / view.height;
    return result;
}

Matrix Matrix::operator*(const Matrix& o) const {
    Matrix result;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int k = 0; k < 4; ++k) sum += m[k * 4 + row] * o.m[column * 4 + k];
            result.m[column * 4 + row] = sum;
        }
    }
    return result;
}

Vec3 Matrix::TransformPoint(Vec3 p) const { return TransformDirection(p) + Translation(); }

Vec3 Matrix::TransformDirection(Vec3 d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

Bounds Matrix::TransformBounds(const Bounds& bounds) const {
    Vec3 size;
    for (const Vec3 edge : {Vec3{bounds.size.x, 0}, Vec3{0, bounds.size.y}, Vec3{0, 0, bounds.size.z}}) {
        const Vec3 turned = TransformDirection(edge);
        size += {std::abs(turned.x), std::abs(turned.y), std::abs(turned.z)};
    }
    return {TransformPoint(bounds.center), size};
}

Matrix Matrix::AffineInverse() const {
    Vec3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    const bool flatX = x == Vec3{}, flatY = y == Vec3{}, flatZ = z == Vec3{};
    // A flattened axis gets any direction across the others, so that they still invert.
    if (flatZ) z = x.Cross(y).Normalized();
    if (flatY) y = z.Cross(x).Normalized();
    if (flatX) x = y.Cross(z).Normalized();
    const float determinant = x.Dot(y.Cross(z));
    if (determinant == 0) return {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
    Vec3 rowX = y.Cross(z) / determinant, rowY = z.Cross(x) / determinant, rowZ = x.Cross(y) / determinant;
    if (flatX) rowX = {};
    if (flatY) rowY = {};
    if (flatZ) rowZ = {};
    const Vec3 t = Translation();
    return {{rowX.x, rowY.x, rowZ.x, 0, rowX.y, rowY.y, rowZ.y, 0, rowX.z, rowY.z, rowZ.z, 0, -rowX.Dot(t),
             -rowY.Dot(t), -rowZ.Dot(t), 1}};
}

}  // namespace engine
