#pragma once

#include <vector>

#include "client/map/MapPen.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

/// Something that maps show: the ground, the poison, who is where.
class MapLayer {
public:
    virtual ~MapLayer() = default;
    virtual void DrawOn(const MapPen& map) const = 0;
};

/// Fills its rectangle with a map of the arena.
class MapView final : public Graphic {
public:
    /// From back to front; they outlive the view.
    std::vector<const MapLayer*> layers;
    /// Moves `centre` there, or as near as it can without showing what lies beyond.
    void CenterAround(Vector2 place, const Rectangle& whole);
    /// What of the arena lies in the middle, and how many cells fill the height.
    Vector2 centre;
    float cellsHigh = 40;
    /// How much larger than on the small map marks are drawn.
    float markScale = 1;

    /// The place in the arena that a point of the scene covers.
    Vector2 ToArena(Vector2 point) const;

    void Draw(QuadList& quads, float alpha) const override;

private:
    float UnitsPerCell() const { return rect.Height() / cellsHigh; }
};

}  // namespace zandrel
