#include "engine/math/rotation.h"

#include <algorithm>

namespace engine {
namespace {

float Positive(float degrees) {
    const float turned = std::fmod(degrees, 360.f);
    return turned < 0 ? turned + 360.f : turned;
}

float Dot(const Rotation& a, const Rotation& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Rotation Blend(const Rotation& a, float s, const Rotation& b, float t) {
    return {a.x * s + b.x * t, a.y * s + b.y * t, a.z * s + b.z * t, a.w * s + b.w * t};
}

}  // namespace

Rotation Rotation::AroundAxis(Vec3 axis, float degrees) {
    const float half = degrees * DegreesToRadians / 2;
    const Vec3 v = axis.Normalized() * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Rotation Rotation::AroundZ(float degrees) { return AroundAxis({0, 0, 1}, degrees); }

Rotation Rotation::FromEuler(Vec3 degrees) {
    return AroundAxis({0, 1, 0}, degrees.y) * AroundAxis({1, 0, 0}, degrees.x) * AroundAxis({0, 0, 1}, degrees.z);
}

Rotation Rotation::LookAt(Vec3 forward, Vec3 up) {
    const Vec3 f = forward.Normalized();
    if (f == Vec3{}) return {};
    Vec3 right = up.Cross(f).Normalized();
    if (right == Vec3{}) right = Vec3{0, 0, 1}.Cross(f).Normalized();
    if (right == Vec3{}) right = {1, 0, 0};
    const Vec3 u = f.Cross(right);
    // Columns right, u, f of the rotation matrix, turned into a quaternion.
    const float trace = right.x + u.y + f.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(u.z - f.y) / s, (f.x - right.z) / s, (right.y - u.x) / s, s / 4};
    }
    if (right.x > u.y && right.x > f.z) {
        const float s = std::sqrt(1 + right.x - u.y - f.z) * 2;
        return {s / 4, (u.x + right.y) / s, (f.x + right.z) / s, (u.z - f.y) / s};
    }
    if (u.y > f.z) {
        const float s = std::sqrt(1 + u.y - right.x - f.z) * 2;
        return {(u.x + right.y) / s, s / 4, (f.y + u.z) / s, (f.x - right.z) / s};
    }
    const float s = std::sqrt(1 + f.z - right.x - u.y) * 2;
    return {(f.x + right.z) / s, (f.y + u.z) / s, s / 4, (right.y - u.x) / s};
}

Vec3 Rotation::Euler() const {
    const float sinX = std::clamp(2 * (w * x - y * z), -1.f, 1.f);
    Vec3 angles;
    angles.x = std::asin(sinX);
    if (std::abs(sinX) > 0.99999f) {
        angles.y = std::atan2(2 * (x * y + w * z) * (sinX > 0 ? 1.f : -1.f), 1 - 2 * (y * y + z * z));
        angles.z = 0;
    } else {
        angles.y = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y));
        angles.z = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z));
    }
    angles = angles * RadiansToDegrees;
    return {Positive(angles.x), Positive(angles.y), Positive(angles.z)};
}

Rotation Rotation::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Rotation{x / length, y / length, z / length, w / length} : Rotation{};
}

Rotation Rotation::operator*(const Rotation& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
            w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Rotation::operator*(Vec3 v) const {
    const Vec3 q{x, y, z};
    const Vec3 t = q.Cross(v) * 2;
    return v + t * w + q.Cross(t);
}

Rotation Rotation::Lerp(const Rotation& a, const Rotation& b, float t) {
    const float sign = Dot(a, b) < 0 ? -1.f : 1.f;
    return Blend(a, 1 - t, b, t * sign).Normalized();
}

Rotation Rotation::Slerp(const Rotation& a, const Rotation& b, float t) {
    float cosine = Dot(a, b);
    const float sign = cosine < 0 ? -1.f : 1.f;
    cosine *= sign;
    if (cosine > 0.9995f) return Lerp(a, b, t);
    const float angle = std::acos(cosine);
    const float sine = std::sin(angle);
    return Blend(a, std::sin((1 - t) * angle) / sine, b, sign * std::sin(t * angle) / sine);
}

}  // namespace engine
