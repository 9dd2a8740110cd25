#pragma once

#include <vector>

#include "engine/draw/Color.h"
#include "engine/draw/Drawable.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

/// Marks a part of the ground: light, with a clear edge. Its places are those of the world.
class HitAreaImage final : public Drawable {
public:
    HitAreaImage();

    void ShowBand(Vector2 from, Vector2 to, float width);
    void ShowCircle(Vector2 centre, float radius);
    /// What lies within the radius and no farther from the direction than that angle, in radians.
    void ShowSector(Vector2 centre, Vector2 direction, float radius, float halfAngle);
    void Hide() { corners.clear(); }
    bool IsShown() const { return !corners.empty(); }

    Color color = WHITE;

    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    void AddCurve(Vector2 centre, float radius, float fromAngle, float toAngle);
    /// The corner, moved inwards by the width of the edge.
    Vector2 Inner(std::size_t corner) const;

    std::vector<Vector2> corners;  // anticlockwise, and all of them seen from the first one
};

}  // namespace zandrel
