#pragma once

#include <cmath>

namespace engine {

constexpr float Pi = 3.14159265358979323846f;
constexpr float DegreesToRadians = Pi / 180.f;
constexpr float RadiansToDegrees = 180.f / Pi;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float SquaredLength() const { return x * x + y * y; }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x_, float y_, float z_ = 0) : x(x_), y(y_), z(z_) {}
    constexpr Vec3(Vec2 v, float z_ = 0) : x(v.x), y(v.y), z(z_) {}

    constexpr Vec2 Xy() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr float Dot(Vec3 o) const { return x * o.x + y * o.y + z * o.z; }
    constexpr Vec3 Cross(Vec3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    constexpr float SquaredLength() const { return Dot(*this); }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vec3 Normalized() const {
        const float length = Length();
        return length > 0 ? *this / length : Vec3{};
    }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr bool operator==(const Vec4&) const = default;
};

inline constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
inline constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }

}  // namespace engine
