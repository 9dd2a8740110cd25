/*
 * Provides the pair of floats on which the geometry is built, with arithmetic by value, lengths,
 * distances, turning and blending. The squared forms save the root where lengths are merely
 * compared. No operation checks its input, so a value that is not a number spreads through
 * whatever is calculated from it.
 */
#pragma once

#include <cmath>
#include <fmt/format.h>
#include <string>

namespace zandrel {

/// A point or direction in world units: x to the right, y up.
struct KessVec2 {
    // Declared here and defined below the struct, because a type is incomplete inside its own body
    // and cannot have a constexpr member of itself there.
    static const KessVec2 ZERO;

    float x = 0;
    float y = 0;

    float sqrMagnitude() const { return x * x + y * y; }
    float magnitude() const { return std::sqrt(sqrMagnitude()); }
    /// Not a number for the zero vector; callers test for that.
    KessVec2 normalized() const {
        const float length = magnitude();
        return {x / length, y / length};
    }
    std::string ToString() const { return fmt::format("x: {0} y: {1}", x, y); }

    friend KessVec2 operator+(KessVec2 a, KessVec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend KessVec2 operator-(KessVec2 a, KessVec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend KessVec2 operator-(KessVec2 a) { return {-a.x, -a.y}; }
    friend KessVec2 operator*(KessVec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend KessVec2 operator*(float factor, KessVec2 a) { return a * factor; }
    KessVec2& operator+=(KessVec2 other) { return *this = *this + other; }
    KessVec2& operator-=(KessVec2 other) { return *this = *this - other; }
    // Compares exactly, without tolerance. A vector that holds not-a-number differs even from
    // itself.
    friend bool operator==(KessVec2 a, KessVec2 b) = default;

    static float Dot(KessVec2 a, KessVec2 b) { return a.x * b.x + a.y * b.y; }
    static float SqrDistance(KessVec2 a, KessVec2 b) { return (a - b).sqrMagnitude(); }
    static float Distance(KessVec2 a, KessVec2 b) {
        return static_cast<float>(std::sqrt(static_cast<double>(SqrDistance(a, b))));
    }
    // Counterclockwise for positive angles, since y points up: a quarter turn takes (1, 0) to
    // about (0, 1).
    static KessVec2 Rotate(KessVec2 v, float radians) {
        const auto c = static_cast<float>(std::cos(static_cast<double>(radians)));
        const auto s = static_cast<float>(std::sin(static_cast<double>(radians)));
        return {v.x * c - v.y * s, v.y * c + v.x * s};
    }
    // Beyond the ends the given points come back untouched, free of rounding.
    static KessVec2 Lerp(KessVec2 from, KessVec2 to, float t) {
        if (t < 0) return from;
        return t > 1 ? to : from + (to - from) * t;
    }
};

inline constexpr KessVec2 KessVec2::ZERO{};

}  // namespace zandrel
