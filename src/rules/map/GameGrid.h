#pragma once

#include <cstdint>
#include <vector>

#include "rules/math/KessVec2.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

class SharedGameManager;

/// One number for each cell of the map. Cells have three kinds of coordinates: array positions from 0, XY coordinates
/// relative to the centre cell, and world positions, which become cells by rounding halves to even. Reads outside give
/// 0, writes outside do nothing, whatever the position is.
class GameGrid {
public:
    explicit GameGrid(SharedGameManager& shared) : sharedGameManager(shared) {}

    void InitializeWithSize(int gridWidth, int gridHeight, float cellSizeInUnits);
    void Clear();
    int Count() const;
    /// The size and all values of another grid.
    void Copy(const GameGrid& other);

    Vector2i GetArrayPositionFromXYCoordinate(Vector2i xy) const { return {xy.x + xOffset, xy.y + yOffset}; }
    Vector2i GetXYCoordinateFromArrayPosition(Vector2i array) const { return {array.x - xOffset, array.y - yOffset}; }
    KessVec2 GetWorldPositionFromArrayPosition(Vector2i array) const;
    Vector2i GetArrayPositionFromWorldPosition(KessVec2 world) const;
    KessVec2 GetWorldPositionFromArrayPositionWithExtraOffset(Vector2i array, Vector2i extra) const {
        return GetWorldPositionFromArrayPosition(array + extra);
    }
    Vector2i GetArrayPositionFromWorldPositionWithExtraOffset(KessVec2 world, Vector2i extra) const {
        return GetArrayPositionFromXYCoordinate(GetXYCoordinateFromWorldPosition(world)) - extra;
    }
    KessVec2 GetWorldPositionFromXYCoordinate(Vector2i xy) const;
    Vector2i GetXYCoordinateFromWorldPosition(KessVec2 world) const;

    bool IsWithinGrid(Vector2i xy) const;
    bool IsWithinGrid(KessVec2 world) const;
    void Set(KessVec2 world, std::uint16_t value);
    void SetValueUsingXYCoordinate(Vector2i xy, std::uint16_t value);
    void SetArrayValue(int x, int y, std::uint16_t value) {
        SetValueUsingXYCoordinate({x - xOffset, y - yOffset}, value);
    }
    /// Clears the cell only while it holds the value.
    bool Remove(Vector2i xy, std::uint16_t value);
    bool Remove(KessVec2 world, std::uint16_t value) { return Remove(GetXYCoordinateFromWorldPosition(world), value); }
    /// Whether anything stands there.
    bool Contains(Vector2i xy) const { return GetValueUsingXYCoordinate(xy) != 0; }
    bool Contains(KessVec2 world) const { return Get(world) != 0; }
    std::uint16_t Get(KessVec2 world) const;
    std::uint16_t GetValueUsingXYCoordinate(Vector2i xy) const;
    std::uint16_t GetValueUsingArrayPosition(int x, int y) const;

    int Width() const { return width; }
    int Height() const { return height; }

private:
    bool IsInside(Vector2i array) const { return array.x >= 0 && array.x < width && array.y >= 0 && array.y < height; }
    std::size_t Place(Vector2i array) const {
        return static_cast<std::size_t>(array.y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(array.x);
    }

    SharedGameManager& sharedGameManager;
    std::vector<std::uint16_t> cells;
    int width = 0;
    int height = 0;
    int xOffset = 0;
    int yOffset = 0;
    float gridSizeInUnits = 1;
    float oneOverGridSizeInUnits = 1;
};

}  // namespace zandrel
