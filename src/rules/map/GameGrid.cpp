/*
 * Stores one 16-bit number per cell, row by row, and converts between the three kinds of
 * coordinates. World positions are scaled and rounded to XY coordinates, which are checked against
 * the grid and then shifted by the offsets to find the place in the array. Reads and writes by
 * world position go through the XY versions, so the bounds check sits there.
 */
#include "rules/map/GameGrid.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void GameGrid::InitializeWithSize(int gridWidth, int gridHeight, float cellSizeInUnits) {
    width = gridWidth;
    height = gridHeight;
    cells.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), 0);
    gridSizeInUnits = cellSizeInUnits;
    oneOverGridSizeInUnits = 1 / cellSizeInUnits;
    // The centre cell is XY 0. A width of 5 gives offset 2 and XY from -2 to 2, while a width of 4
    // gives offset 1 and XY from -1 to 2.
    xOffset = (width - 1) / 2;
    yOffset = (height - 1) / 2;
}

void GameGrid::Clear() {
    std::fill(cells.begin(), cells.end(), std::uint16_t{0});
}

// Counts occupied cells, not objects: one that fills four cells counts four times.
int GameGrid::Count() const {
    return static_cast<int>(std::count_if(cells.begin(), cells.end(), [](std::uint16_t cell) { return cell != 0; }));
}

void GameGrid::Copy(const GameGrid& other) {
    InitializeWithSize(other.width, other.height, other.gridSizeInUnits);
    cells = other.cells;
}

KessVec2 GameGrid::GetWorldPositionFromArrayPosition(Vector2i array) const {
    return GetWorldPositionFromXYCoordinate(GetXYCoordinateFromArrayPosition(array));
}

Vector2i GameGrid::GetArrayPositionFromWorldPosition(KessVec2 world) const {
    const KessVec2 scaled = world * oneOverGridSizeInUnits;
    constexpr float LARGEST = 2147483648.0F;
    // Written as a negation so that NaN, for which every comparison is false, lands here too. The
    // result is then array position 0, 0, which callers cannot tell from the real corner cell.
    if (!(std::abs(scaled.x) < LARGEST && std::abs(scaled.y) < LARGEST)) {
        sharedGameManager.Log().Error(
            "GameGrid GetArrayPositionFromWorldPosition overflowexception trying to convert worldposition: {0}",
            world.ToString());
        return {};
    }
    return GetArrayPositionFromXYCoordinate(Vector2i::Round(scaled));
}

KessVec2 GameGrid::GetWorldPositionFromXYCoordinate(Vector2i xy) const {
    return Vector2i::ToKessVec2(xy) * gridSizeInUnits;
}

Vector2i GameGrid::GetXYCoordinateFromWorldPosition(KessVec2 world) const {
    return Vector2i::Round(world * oneOverGridSizeInUnits);
}

// Positions far outside would overflow with the offset added.
bool GameGrid::IsWithinGrid(Vector2i xy) const {
    return xy.x >= -xOffset && xy.x < width - xOffset && xy.y >= -yOffset && xy.y < height - yOffset;
}

bool GameGrid::IsWithinGrid(KessVec2 world) const {
    return !std::isnan(world.x) && !std::isnan(world.y) && IsWithinGrid(GetXYCoordinateFromWorldPosition(world));
}

void GameGrid::Set(KessVec2 world, std::uint16_t value) {
    SetValueUsingXYCoordinate(GetXYCoordinateFromWorldPosition(world), value);
}

void GameGrid::SetValueUsingXYCoordinate(Vector2i xy, std::uint16_t value) {
    if (IsWithinGrid(xy)) cells[Place(GetArrayPositionFromXYCoordinate(xy))] = value;
}

bool GameGrid::Remove(Vector2i xy, std::uint16_t value) {
    // Zero means empty and is also what reads outside the grid give, so removing it would report
    // success where nothing stood.
    if (value == 0 || GetValueUsingXYCoordinate(xy) != value) return false;
    SetValueUsingXYCoordinate(xy, 0);
    return true;
}

std::uint16_t GameGrid::Get(KessVec2 world) const {
    return GetValueUsingXYCoordinate(GetXYCoordinateFromWorldPosition(world));
}

std::uint16_t GameGrid::GetValueUsingXYCoordinate(Vector2i xy) const {
    return IsWithinGrid(xy) ? cells[Place(GetArrayPositionFromXYCoordinate(xy))] : std::uint16_t{0};
}

std::uint16_t GameGrid::GetValueUsingArrayPosition(int x, int y) const {
    // Without the check an x equal to the width would read the first cell of the next row.
    return IsInside({x, y}) ? cells[Place({x, y})] : std::uint16_t{0};
}

}  // namespace zandrel
