#pragma once

#include <cstdint>

namespace engine {

/// Colour with straight alpha, each channel from 0 to 1.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;

    /// 0xRRGGBB, opaque.
    static constexpr Color Hex(std::uint32_t rgb, float alpha = 1) {
        return {float((rgb >> 16) & 255) / 255.f, float((rgb >> 8) & 255) / 255.f, float(rgb & 255) / 255.f, alpha};
    }
    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};

inline constexpr Color Lerp(const Color& a, const Color& b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

/// The same in one byte a channel, as meshes carry it.
struct Color32 {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color32() = default;
    constexpr Color32(std::uint8_t r_, std::uint8_t g_, std::uint8_t b_, std::uint8_t a_ = 255)
        : r(r_), g(g_), b(b_), a(a_) {}
    constexpr Color32(const Color& c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    constexpr operator Color() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr std::uint8_t Byte(float v) { return v > 0 ? v < 1 ? std::uint8_t(v * 255 + 0.5f) : 255 : 0; }
};

}  // namespace engine
