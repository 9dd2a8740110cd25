/*
 * Converts positions between the engine's vectors and KessVec2 by copying x and y; a Vector3 loses
 * its z on the way.
 */
#pragma once

#include "engine/scene/Vector3.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

inline Vector2 ToEngine(KessVec2 position) {
    return {position.x, position.y};
}
inline KessVec2 ToKess(Vector2 position) {
    return {position.x, position.y};
}
inline KessVec2 ToKess(const Vector3& position) {
    return {position.x, position.y};
}

inline constexpr float DEGREES_PER_RADIAN = 57.29578F;

}  // namespace zandrel
