/*
 * Provides the arithmetic of plane vectors as small value operations; the compound operators are
 * built on the plain ones, so each rule stands in one place.
 */
#pragma once

#include <cmath>

namespace zandrel {

/// A place or a direction on the plane; x to the right, y up.
struct Vector2 {
    float x = 0;
    float y = 0;

    float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// The same direction with length 1; zero stays zero.
    Vector2 Normalized() const {
        const float length = Length();
        // Dividing by a length of 0 would give NaN. A vector so short that its square underflows
        // to 0 becomes zero as well.
        return length > 0 ? Vector2{x / length, y / length} : Vector2{};
    }

    Vector2& operator+=(Vector2 by) { return *this = *this + by; }
    Vector2& operator-=(Vector2 by) { return *this = *this - by; }
    Vector2& operator*=(float factor) { return *this = *this * factor; }
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
    // Works on each component, as a scale does, and is no dot product: (2, 3) * (4, 5) is (8, 15).
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend constexpr Vector2 operator*(float factor, Vector2 a) { return a * factor; }
    friend constexpr Vector2 operator/(Vector2 a, float divisor) { return {a.x / divisor, a.y / divisor}; }
    // Compares exactly, without a tolerance, so values that differ only by rounding are unequal.
    friend constexpr bool operator==(Vector2 a, Vector2 b) = default;
};

inline float Distance(Vector2 a, Vector2 b) {
    return (b - a).Length();
}

}  // namespace zandrel
