#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "core/Random.h"
#include "core/Ref.h"
#include "rules/map/GameGrid.h"
#include "rules/math/KessVec2.h"
#include "rules/math/Vector2i.h"
#include "schema/Types.h"

namespace zandrel {

class KessBody;
class SharedGameManager;
struct CastleTemplate;
struct SimpleObjectState;

/// The map of a match: which object stands on which cell, what terrain it has, and where its walls are.
class GridManager {
public:
    enum class TemplateTransformationOption { NONE, ALWAYS_FLIP_Y, RANDOM };

    GridManager(SharedGameManager& shared, int width, int height);

    void ResetWorldStateWithSize(int width, int height);
    void CreateBoundaryWalls();
    void ClearBoundaryWalls();
    void CleanUp();

    int GetGridWidth() const { return gameGridWidth; }
    int GetGridHeight() const { return gameGridHeight; }
    /// Chance that clients do not repeat.
    Random& GetUnsyncedRNG() { return unSyncedRNG; }

    /// The nearest cell centre within the map.
    KessVec2 SnapPointToGrid(KessVec2 point) const;
    KessVec2 ClampPointToBoundaries(KessVec2 point) const;
    bool IsWithinBoundary(KessVec2 point) const;
    std::uint16_t GetValueAtPosition(KessVec2 point) const { return currentGrid.Get(point); }
    int GetServerIDAtSnappedPosition(KessVec2 point) const;

    void AddObjectPositionToGrid(std::uint16_t serverID, ObjectType type, KessVec2 position);
    bool RemoveObjectPositionFromGrid(std::uint16_t serverID, ObjectType type, KessVec2 position);

    void AddTeamSpawnPosition(std::uint16_t teamID, KessVec2 position);
    std::optional<KessVec2> GetSpawnPositionForTeamID(std::uint16_t teamID);
    bool CanPlayerSpawnAt(KessVec2 position) const;
    /// Moves `center` to the nearest place that the test accepts; false when there is none within the distance.
    bool FindAvailablePositionNear(KessVec2& center, int maxDistance,
                                   const std::function<bool(KessVec2)>& accepts) const;

    /// Builds the map of a match: terrain, objects with their ids, spawn places, mines. Client and server draw and
    /// number alike.
    void PlacePrimaryTemplate(const CastleTemplate& castleTemplate, int numPlayers);

    // Maps by chance, which no match is played on.
    void GenerateRandomTerrainGrid();
    void GenerateRandomObjectGrid();

    /// Holds the id of the object that stands on the cell, 0 when it is free.
    GameGrid currentGrid;
    GameGrid terrainGrid;
    std::map<std::uint16_t, std::vector<KessVec2>> teamSpawnPositions;
    bool isLoadingTemplate = false;

private:
    struct PlacesFound {
        std::vector<Vector2i> placements;
        std::vector<Vector2i> mines;
    };

    void InitializeGrids(int width, int height);
    void ClearGridStructures();
    std::vector<Vector2i> FootprintOf(ObjectType type, KessVec2 position) const;
    PlacesFound PlaceCastleTemplateAndGetTemplateAndMinePositions(int xOffset, int yOffset,
                                                                  const CastleTemplate& castleTemplate,
                                                                  TemplateTransformationOption option);
    /// Calls `place` for each cell with a height from 0 to 1.
    void VisitRandomHeights(const std::function<void(int x, int y, float height)>& place);
    void PlaceEntry(const SimpleObjectState& entry, Vector2i cell, PlacesFound& found);
    void PlaceAreas(PlacesFound& places);
    void PlaceMines(const PlacesFound& places, int numPlayers);

    SharedGameManager& sharedGameManager;
    Random unSyncedRNG;
    float gridSizeInUnits = 1;
    float xBoundary = 0;
    float yBoundary = 0;
    int gameGridWidth = 0;
    int gameGridHeight = 0;
    std::vector<Ref<KessBody>> boundaryWallBodies;
};

}  // namespace zandrel
