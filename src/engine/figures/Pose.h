#pragma once

#include <array>
#include <cstddef>

#include "engine/scene/Vector2.h"

namespace zandrel {

/// What a figure is put together from, in the order of drawing.
enum class FigurePart : std::size_t { FOOT_FAR, FOOT_NEAR, BODY, OFF_HAND, HEAD, HAND };
inline constexpr std::size_t NUM_FIGURE_PARTS = 6;

/// Where one part is, seen from where it rests.
struct Limb {
    Vector2 shift;    // in world units
    float turn = 0;   // in degrees, about its joint
    float swing = 0;  // in degrees, about the shoulders
    Vector2 scale{1, 1};
};

/// How a figure holds itself at one moment.
struct Pose {
    Limb& operator[](FigurePart part) { return parts[static_cast<std::size_t>(part)]; }
    const Limb& operator[](FigurePart part) const { return parts[static_cast<std::size_t>(part)]; }

    Limb whole;  // about the feet
    std::array<Limb, NUM_FIGURE_PARTS> parts;
    /// How far the trace of a blow has come, from 0 (none is seen) to 1.
    float slash = 0;
};

}  // namespace zandrel
