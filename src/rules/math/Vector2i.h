/*
 * Gives grids their whole-number cells and the conversions from and to world units, in which one
 * cell is one unit wide. Arithmetic works on each component, and equality together with the hash
 * at the end lets cells be keys of unordered containers.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <fmt/format.h>
#include <functional>
#include <string>

#include "core/Rounding.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

/// A cell, or a way from one cell to another.
struct Vector2i {
    static const Vector2i ZERO;
    static const Vector2i ONE;
    static const Vector2i UP;
    static const Vector2i DOWN;
    static const Vector2i LEFT;
    static const Vector2i RIGHT;

    /// The nearest cell, halves to the even one.
    static Vector2i Create(float x, float y) { return {Nearest(x), Nearest(y)}; }
    static Vector2i Round(KessVec2 v) { return Create(v.x, v.y); }
    static KessVec2 ToKessVec2(Vector2i v) { return {static_cast<float>(v.x), static_cast<float>(v.y)}; }
    // UP becomes RIGHT, and RIGHT becomes DOWN.
    static Vector2i Rotate90Clockwise(Vector2i v) { return {v.y, -v.x}; }
    static Vector2i Min(Vector2i a, Vector2i b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
    static Vector2i Max(Vector2i a, Vector2i b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

    // Turned into unsigned numbers first, so that negative or large cells wrap around instead of
    // overflowing. Different cells can share a value, as {1, 0} and {0, 33} both give 33, so
    // equality has to decide.
    std::uint32_t GetHashCode() const { return static_cast<std::uint32_t>(y) ^ (static_cast<std::uint32_t>(x) * 33U); }
    std::string ToString() const { return fmt::format("Vector2i({0} {1})", x, y); }

    // Sums are not checked for overflow. Create stays within 500 million either way, so even four
    // such cells added together fit an int.
    friend Vector2i operator+(Vector2i a, Vector2i b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2i operator-(Vector2i a, Vector2i b) { return {a.x - b.x, a.y - b.y}; }
    friend bool operator==(Vector2i a, Vector2i b) = default;

    int x = 0;
    int y = 0;

private:
    /// So far out no grid has cells, and what lies beside them can still be counted.
    static int Nearest(float value) { return std::clamp(RoundHalfToEven(value), -500'000'000, 500'000'000); }
};

inline constexpr Vector2i Vector2i::ZERO{0, 0};
inline constexpr Vector2i Vector2i::ONE{1, 1};
inline constexpr Vector2i Vector2i::UP{0, 1};
inline constexpr Vector2i Vector2i::DOWN{0, -1};
inline constexpr Vector2i Vector2i::LEFT{-1, 0};
inline constexpr Vector2i Vector2i::RIGHT{1, 0};

}  // namespace zandrel

// Must be visible wherever a standard unordered container uses cells as keys with its default
// hash.
template <>
struct std::hash<zandrel::Vector2i> {
    std::size_t operator()(zandrel::Vector2i v) const { return v.GetHashCode(); }
};
