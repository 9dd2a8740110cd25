/*
 * Holds stateless helpers for angles, interpolation and plane geometry. The trigonometric ones
 * calculate in double and round to float once at the end. For turning, Polar makes a facing from
 * an angle, Rotate applies it and InvRotate takes it back, so one sine and cosine can serve many
 * points.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/Rounding.h"
#include "rules/math/KessVec2.h"

namespace zandrel::KessMath {

inline constexpr float PI = 3.1415927F;
inline constexpr float TWO_PI = 6.2831855F;
inline constexpr float INFINITE = std::numeric_limits<float>::infinity();
inline constexpr float DEG_TO_RAD = 0.017453292F;
inline constexpr float RAD_TO_DEG = 57.29578F;
inline constexpr float EPSILON = 0.000001F;

inline float Sin(float radians) {
    return static_cast<float>(std::sin(static_cast<double>(radians)));
}
inline float Cos(float radians) {
    return static_cast<float>(std::cos(static_cast<double>(radians)));
}
inline float Atan2(float y, float x) {
    return static_cast<float>(std::atan2(static_cast<double>(y), static_cast<double>(x)));
}
inline double RadianToDegree(double radians) {
    return radians * 57.29577951308232;
}
inline float Clamp01(float value) {
    return std::clamp(value, 0.0F, 1.0F);
}
// A t outside of 0 to 1 stops at the ends: from 10 to 20 with t 1.5 gives 20.
inline float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
// The quotient of two natural logarithms: 8 to base 2 gives 3. A base of 1 would divide by zero.
inline float Log(float value, float base) {
    return static_cast<float>(std::log(static_cast<double>(value)) / std::log(static_cast<double>(base)));
}

// Positive when b points to the left of a, negative to the right, 0 when they are parallel: (1, 0)
// and (0, 1) give 1.
inline float Cross(KessVec2 a, KessVec2 b) {
    return a.x * b.y - a.y * b.x;
}
inline KessVec2 Left(KessVec2 v) {
    return {-v.y, v.x};
}
inline KessVec2 Right(KessVec2 v) {
    return {v.y, -v.x};
}

// A facing is the unit vector of an angle. Points and directions turn between the world and a body by it.

inline KessVec2 Polar(float radians) {
    return {Cos(radians), Sin(radians)};
}
inline KessVec2 Rotate(KessVec2 v, KessVec2 facing) {
    return {v.x * facing.x - v.y * facing.y, v.y * facing.x + v.x * facing.y};
}
// Undoes Rotate only for a facing of length one; any other scales the result by its squared
// length.
inline KessVec2 InvRotate(KessVec2 v, KessVec2 facing) {
    return {v.x * facing.x + v.y * facing.y, v.y * facing.x - v.x * facing.y};
}
inline KessVec2 BodyToWorldPoint(KessVec2 position, KessVec2 facing, KessVec2 v) {
    return position + Rotate(v, facing);
}
// The position has to be taken off before turning, the reverse of the order in BodyToWorldPoint.
inline KessVec2 WorldToBodyPoint(KessVec2 position, KessVec2 facing, KessVec2 v) {
    return InvRotate(v - position, facing);
}

}  // namespace zandrel::KessMath
