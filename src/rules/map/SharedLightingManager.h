#pragma once

#include <vector>

#include "rules/map/Sector.h"
#include "rules/map/SharedColor.h"
#include "rules/math/KessVec2.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

class GridManager;
class IPlatformLightingManager;
class SharedGameManager;

/// One cell of a player's view.
struct LightGridData {
    static constexpr float UNKNOWN_OCCLUSION = -1;
    static constexpr float EVERSEEN_OCCLUSION = 0.5F;

    bool opaque = false;
    bool showFog = false;
    bool everSeen = false;
    /// 0 fully visible from the light, 1 fully hidden.
    float occlusion = UNKNOWN_OCCLUSION;
    bool xrayActive = false;  // at the last lighting
    SharedColor color;        // of the light that falls on it
    Sector lightSector;

    SharedColor getSharedColor() const { return opaque ? SharedColor::BLACK : color; }
};

/// What one player sees of the map: a light at the player that walls cast shadows into.
class SharedLightingManager {
public:
    SharedLightingManager(SharedGameManager& shared, GridManager& grids, IPlatformLightingManager* platform);

    void ResetState(bool lightingOn);
    /// The same, where what stands on the map is known from whoever has looked at it until now.
    void LearnFrom(const SharedLightingManager& other, bool lightingOn);
    void InitializeLightingGrid();
    void ScanOpacityGrid();
    /// None outside the map.
    LightGridData* Fetch(int x, int y);
    const LightGridData* Fetch(int x, int y) const { return const_cast<SharedLightingManager*>(this)->Fetch(x, y); }
    /// Then walls near the light leave things faintly lit; off after each reset.
    void SetXrayVision(bool enabled) { xRayVisionEnabled = enabled; }

    bool IsFogAreaAtArrayPosition(int x, int y) const;
    bool IsArrayPositionOpaque(int x, int y) const;
    /// For whoever is shown the fog.
    bool IsPositionOpaque(KessVec2 position) const;
    bool IsGrassAreaAtWorldPosition(KessVec2 position) const;
    void SetOpacityAndFogAtArrayPosition(int x, int y, bool opaque, bool showFog);
    void SetOpacityAtWorldPosition(KessVec2 position, bool opaque);
    void SetShowFogAtWorldPosition(KessVec2 position, bool showFog);
    /// The fog stays as it is.
    void SetGridOpacity(Vector2i cell, bool opaque);
    void SetGridOpacity(KessVec2 position, bool opaque);

    void ClearGrid(KessVec2 position, int range);
    void AddShadowLight(KessVec2 position, int range, const SharedColor& color);

    bool IsPositionVisibleToPlayer(KessVec2 position, KessVec2 playerPosition, bool testGrassOnly, bool& hiddenByGrass);
    /// 0 where there is no fog, `UNKNOWN_OCCLUSION` outside the map.
    float GetOcclusionAtWorldPosition(KessVec2 position) const;
    bool GetXrayActiveAtPosition(KessVec2 position) const;
    Vector2i GetArrayPositionFromWorldPosition(KessVec2 position) const;
    KessVec2 GetFloatingPointArrayPositionFromWorldPosition(KessVec2 position) const;

private:
    struct Area {
        int minX;
        int maxX;
        int minY;
        int maxY;
    };

    void Darken(bool lightingOn);
    Area AreaAround(KessVec2 light, int range) const;
    void CastShadows(KessVec2 light, int range, const Area& area);
    void UpdateOcclusion(int x, int y, KessVec2 light, bool normalize, const Area& area);
    void CalculateOcclusion(LightGridData& cell, int x, int y, KessVec2 light, bool normalize);

    SharedGameManager& sharedGameManager;
    GridManager& gridManager;
    IPlatformLightingManager* platformLightingManager;
    std::vector<LightGridData> grid;
    int width = 0;
    int height = 0;
    bool xRayVisionEnabled = false;
};

}  // namespace zandrel
