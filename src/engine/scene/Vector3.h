#pragma once

#include <cmath>

#include "engine/scene/Vector2.h"

namespace zandrel {

/// A place in the scene. Nothing is drawn by its z, but cameras and parked objects have one, and distances count it.
struct Vector3 {
    constexpr Vector3() = default;
    constexpr Vector3(float ofX, float ofY, float ofZ = 0) : x(ofX), y(ofY), z(ofZ) {}
    constexpr Vector3(Vector2 flat, float ofZ = 0) : x(flat.x), y(flat.y), z(ofZ) {}

    float x = 0;
    float y = 0;
    float z = 0;

    constexpr Vector2 Flat() const { return {x, y}; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }

    Vector3& operator+=(Vector3 by) { return *this = *this + by; }
    Vector3& operator-=(Vector3 by) { return *this = *this - by; }
    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
    friend constexpr bool operator==(Vector3 a, Vector3 b) = default;
};

}  // namespace zandrel
