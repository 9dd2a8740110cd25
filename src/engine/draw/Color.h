#pragma once

#include <algorithm>
#include <cstdint>

namespace zandrel {

/// A colour with its opacity, each from 0 to 1.
struct Color {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    /// Such as 0xFF8000 for orange.
    static constexpr Color Hex(std::uint32_t rgb, float alpha = 1) {
        return {static_cast<float>(rgb >> 16U & 0xFFU) / 255, static_cast<float>(rgb >> 8U & 0xFFU) / 255,
                static_cast<float>(rgb & 0xFFU) / 255, alpha};
    }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    friend constexpr Color operator*(const Color& x, const Color& y) {
        return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a};
    }
    friend constexpr bool operator==(const Color& x, const Color& y) = default;
};

inline constexpr Color WHITE{};
inline constexpr Color BLACK{0, 0, 0, 1};
inline constexpr Color CLEAR{0, 0, 0, 0};

/// The mixture at `t` from 0 (the first) to 1 (the second).
constexpr Color Mix(const Color& from, const Color& to, float t) {
    return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
            from.a + (to.a - from.a) * t};
}

/// A colour as the renderer takes it: red, green and blue already multiplied by the opacity.
struct Pigment {
    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;

    constexpr Pigment() = default;
    constexpr Pigment(const Color& color)
        : r(Byte(color.r * color.a)), g(Byte(color.g * color.a)), b(Byte(color.b * color.a)), a(Byte(color.a)) {}

    friend constexpr bool operator==(Pigment x, Pigment y) = default;

private:
    static constexpr std::uint8_t Byte(float share) {
        return static_cast<std::uint8_t>(std::clamp(share, 0.0F, 1.0F) * 255 + 0.5F);
    }
};

}  // namespace zandrel
