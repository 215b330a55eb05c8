#pragma once

#include <algorithm>

#include "engine/math/vec.h"

namespace engine {

/// Axis-aligned rectangle; (x, y) is the corner with the smallest coordinates, y goes up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect FromMinMax(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    static constexpr Rect FromCenter(Vec2 center, Vec2 size) {
        return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
    }

    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    constexpr bool Overlaps(const Rect& o) const {
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    constexpr bool operator==(const Rect&) const = default;
};

/// Axis-aligned box in the world: centre and full size.
struct Bounds {
    Vec3 center;
    Vec3 size;

    static constexpr Bounds FromMinMax(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, max - min}; }

    constexpr Vec3 Min() const { return center - size * 0.5f; }
    constexpr Vec3 Max() const { return center + size * 0.5f; }
    constexpr Rect Flat() const { return Rect::FromCenter(center.Xy(), size.Xy()); }
    constexpr bool Contains(Vec3 p) const {
        const Vec3 a = Min(), b = Max();
        return p.x >= a.x && p.y >= a.y && p.z >= a.z && p.x <= b.x && p.y <= b.y && p.z <= b.z;
    }
    constexpr bool Intersects(const Bounds& o) const {
        const Vec3 a = Min(), b = Max(), c = o.Min(), d = o.Max();
        return a.x <= d.x && b.x >= c.x && a.y <= d.y && b.y >= c.y && a.z <= d.z && b.z >= c.z;
    }
    constexpr Bounds Union(const Bounds& o) const {
        const Vec3 a = Min(), b = Max(), c = o.Min(), d = o.Max();
        return FromMinMax({std::min(a.x, c.x), std::min(a.y, c.y), std::min(a.z, c.z)},
                          {std::max(b.x, d.x), std::max(b.y, d.y), std::max(b.z, d.z)});
    }
    constexpr bool operator==(const Bounds&) const = default;
};

}  // namespace engine
