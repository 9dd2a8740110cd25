#pragma once

#include <string>

#include "rules/math/KessVec2.h"

namespace zandrel {

/// The angles from `alpha` to `alpha` + `theta`, in radians. A sector without width is empty. Angles are plain numbers:
/// nothing here wraps around a full turn unless asked to.
struct Sector {
    float getBeta() const { return alpha + theta; }
    bool IsEmpty() const { return theta <= 0; }
    void clear() { alpha = theta = 0; }
    void setFullCircle();
    void copy(const Sector& other) { *this = other; }
    /// As wide as `coneAngle`, with the direction in its middle.
    void setCone(KessVec2 direction, float coneAngle, bool normalize);

    /// From the direction of `a` to that of `b`, seen from the centre; empty when `b` does not come after `a`.
    void setFromCoords(KessVec2 center, KessVec2 a, KessVec2 b, bool normalize);
    void setIntersection(const Sector& a, const Sector& b);
    /// Closes a gap between the two.
    void setUnion(const Sector& a, const Sector& b);
    /// In degrees.
    std::string ToString() const;

    float alpha = 0;
    float theta = 0;
};

}  // namespace zandrel
