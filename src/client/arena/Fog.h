#pragma once

#include <vector>

#include "engine/draw/Cell.h"
#include "engine/draw/Drawable.h"

namespace zandrel {

/// Darkens the ground that the player does not see, softly from cell to cell and from one moment to the next.
class Fog final : public Drawable {
public:
    Fog();

    /// Nothing is dark then. The cells are those of the map, whose middle is the cell 0, 0.
    void SetSize(int width, int height);
    bool Contains(Cell cell) const { return area.Contains(cell); }
    /// From 0 to 1; ignored outside.
    void SetDarkness(Cell cell, float newDarkness);
    /// How bright things are that stand in the cell; 1 outside of the fog.
    float BrightnessAt(Cell cell) const;

    void OnFrame() override;
    Rectangle Bounds() const override;
    void Draw(QuadList& quads) const override;

private:
    float DarknessAt(Cell cell) const;
    std::size_t Place(Cell cell) const;

    CellArea area;
    std::vector<float> darkness;
    std::vector<float> shown;  // follows it
};

}  // namespace zandrel
