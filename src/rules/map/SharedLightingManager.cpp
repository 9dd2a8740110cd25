/*
 * Keeps a grid of cells with their opacity, fog, occlusion and colour, and works out which of them
 * a light reaches. ResetState or LearnFrom must size and fill the grid before a light is added.
 * AddShadowLight then passes sectors of visible angles outwards from cell to cell, turns what is
 * left of them into occlusion, and colours the cells from that. The visibility queries read the
 * stored result without casting anything. The platform side is optional and is told of fog and
 * colours as they change here.
 */
#include "rules/map/SharedLightingManager.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/IPlatformLightingManager.h"
#include "rules/match/IGameManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/SharedMathExtensions.h"

namespace zandrel {

namespace {

constexpr float SQRT2 = 1.4142135F;

int Sign(int value) {
    return value > 0 ? 1 : value < 0 ? -1 : 0;
}

}  // namespace

SharedLightingManager::SharedLightingManager(SharedGameManager& shared, GridManager& grids,
                                             IPlatformLightingManager* platform)
    : sharedGameManager(shared), gridManager(grids), platformLightingManager(platform) {}

// Cells lie row after row: with width 10, cell (3, 2) is at index 23. The pointer holds only until
// the grid is assigned anew.
LightGridData* SharedLightingManager::Fetch(int x, int y) {
    if (x < 0 || x >= width || y < 0 || y >= height) return nullptr;
    return &grid[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
}

void SharedLightingManager::InitializeLightingGrid() {
    width = gridManager.GetGridWidth();
    height = gridManager.GetGridHeight();
    grid.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), LightGridData{});
}

void SharedLightingManager::ScanOpacityGrid() {
    for (int x = 0; x < width; ++x) {
        for (int y = 0; y < height; ++y) {
            const bool opaque = IsArrayPositionOpaque(x, y);
            SetOpacityAndFogAtArrayPosition(x, y, opaque, IsFogAreaAtArrayPosition(x, y) && !opaque);
        }
    }
}

// The order matters: the scan needs the grid at its size, and Darken reads the fog marks that the
// scan leaves.
void SharedLightingManager::ResetState(bool lightingOn) {
    InitializeLightingGrid();
    ScanOpacityGrid();
    Darken(lightingOn);
}

// Takes over the scanned cells of another manager, which spares asking about the object on each
// cell. This is done only when its size equals that of the current map; otherwise the map is
// scanned.
void SharedLightingManager::LearnFrom(const SharedLightingManager& other, bool lightingOn) {
    const bool isOfThisMap = other.width == gridManager.GetGridWidth() && other.height == gridManager.GetGridHeight();
    if (!isOfThisMap) return ResetState(lightingOn);
    width = other.width;
    height = other.height;
    grid = other.grid;
    // Only what stands on the cells is kept. Light, occlusion and the memory of having been seen
    // go back to their defaults.
    for (LightGridData& cell : grid)
        cell = {.opaque = cell.opaque, .showFog = cell.showFog};
    Darken(lightingOn);
}

// With lighting on, everything is hidden until a light reaches it.
void SharedLightingManager::Darken(bool lightingOn) {
    xRayVisionEnabled = false;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            LightGridData& cell = *Fetch(x, y);
            // With lighting off, the occlusion keeps the default of a fresh cell.
            if (lightingOn) cell.occlusion = 1;
            if (!platformLightingManager) continue;
            platformLightingManager->SetFogEnabled(x, y, lightingOn && cell.showFog);
            if (lightingOn) platformLightingManager->SetFogColor(x, y, SharedColor::BLACK);
        }
    }
}

// --- What stands on the cells --------------------------------------------------------------------------------------

bool SharedLightingManager::IsFogAreaAtArrayPosition(int x, int y) const {
    // The terrain type is in the low byte; the higher bits must be masked off before the
    // comparison.
    return static_cast<TerrainType>(gridManager.terrainGrid.GetValueUsingArrayPosition(x, y) & 0xFFU) ==
           TerrainType::CASTLE_FLOOR;
}

bool SharedLightingManager::IsArrayPositionOpaque(int x, int y) const {
    // An id of 0 means that nothing stands here, so the platform is not asked.
    const std::uint16_t id = gridManager.currentGrid.GetValueUsingArrayPosition(x, y);
    return id != 0 && sharedGameManager.platformGameManager.IsObjectOpaque(id);
}

bool SharedLightingManager::IsPositionOpaque(KessVec2 position) const {
    const std::uint16_t id = gridManager.GetValueAtPosition(position);
    // Without platform lighting nothing counts as opaque here, unlike in IsArrayPositionOpaque.
    return id != 0 && platformLightingManager && sharedGameManager.platformGameManager.IsObjectOpaque(id);
}

bool SharedLightingManager::IsGrassAreaAtWorldPosition(KessVec2 position) const {
    const Vector2i cell = gridManager.currentGrid.GetArrayPositionFromWorldPosition(position);
    return cell.x >= 0 && cell.x < width && cell.y >= 0 && cell.y < height &&
           sharedGameManager.IsGrassAreaAtArrayPosition(cell.x, cell.y);
}

void SharedLightingManager::SetOpacityAndFogAtArrayPosition(int x, int y, bool opaque, bool showFog) {
    LightGridData* cell = Fetch(x, y);
    if (!cell) return;
    cell->opaque = opaque;
    cell->showFog = showFog;
    // The cell keeps the fog mark as given, but the platform shows no fog on an opaque cell.
    if (platformLightingManager) platformLightingManager->SetFogEnabled(x, y, showFog && !opaque);
}

void SharedLightingManager::SetOpacityAtWorldPosition(KessVec2 position, bool opaque) {
    const Vector2i cell = GetArrayPositionFromWorldPosition(position);
    // Fog is worked out again from the terrain, which replaces a value set through
    // SetShowFogAtWorldPosition.
    SetOpacityAndFogAtArrayPosition(cell.x, cell.y, opaque, IsFogAreaAtArrayPosition(cell.x, cell.y));
}

void SharedLightingManager::SetShowFogAtWorldPosition(KessVec2 position, bool showFog) {
    const Vector2i cell = GetArrayPositionFromWorldPosition(position);
    SetOpacityAndFogAtArrayPosition(cell.x, cell.y, IsArrayPositionOpaque(cell.x, cell.y), showFog);
}

// Changes the mark alone: the fog stays as it was and the platform is not told.
void SharedLightingManager::SetGridOpacity(Vector2i cell, bool opaque) {
    if (LightGridData* found = Fetch(cell.x, cell.y)) {
        found->opaque = opaque;
    } else {
        sharedGameManager.Log().Error(
            "LightingManager trying to set opacity for world position not in lighting grid at position: {0}",
            cell.ToString());
    }
}

void SharedLightingManager::SetGridOpacity(KessVec2 position, bool opaque) {
    SetGridOpacity(gridManager.currentGrid.GetArrayPositionFromWorldPosition(position), opaque);
}

// --- The light -----------------------------------------------------------------------------------------------------

Vector2i SharedLightingManager::GetArrayPositionFromWorldPosition(KessVec2 position) const {
    // The world's origin lies in the middle of the grid: with width 9 it is column 4, and a world
    // x of 2.3 gives column 6.
    return Vector2i::Round(position) + Vector2i{(width - 1) / 2, (height - 1) / 2};
}

KessVec2 SharedLightingManager::GetFloatingPointArrayPositionFromWorldPosition(KessVec2 position) const {
    // Keeps the fraction, so that angles and distances start at the light itself. The middles of
    // cells are at whole numbers.
    return position + Vector2i::ToKessVec2({(width - 1) / 2, (height - 1) / 2});
}

// Both ends are included and cut to the grid: a light at 5.5 with range 3 covers columns 2 to 8.
// For a light far outside, the minimum passes the maximum and loops over the area do nothing.
SharedLightingManager::Area SharedLightingManager::AreaAround(KessVec2 light, int range) const {
    using SharedMathExtensions::FloorToInt;
    const auto reach = static_cast<float>(range);
    return {std::max(0, FloorToInt(light.x - reach)), std::min(width - 1, FloorToInt(light.x + reach)),
            std::max(0, FloorToInt(light.y - reach)), std::min(height - 1, FloorToInt(light.y + reach))};
}

void SharedLightingManager::ClearGrid(KessVec2 position, int range) {
    const Area area = AreaAround(GetFloatingPointArrayPositionFromWorldPosition(position), range);
    for (int x = area.minX; x <= area.maxX; ++x) {
        for (int y = area.minY; y <= area.maxY; ++y) {
            LightGridData& cell = *Fetch(x, y);
            // An unknown occlusion must stay unknown, since AddShadowLight treats such a cell as
            // fully lit.
            if (cell.occlusion != LightGridData::UNKNOWN_OCCLUSION) cell.occlusion = 1;
            cell.color = SharedColor::BLACK;
            cell.xrayActive = false;
        }
    }
}

void SharedLightingManager::AddShadowLight(KessVec2 position, int range, const SharedColor& color) {
    const KessVec2 light = GetFloatingPointArrayPositionFromWorldPosition(position);
    const Area area = AreaAround(light, range);
    // Must come before the loop below, which reads the occlusion that this leaves in the cells.
    CastShadows(light, range, area);

    constexpr int XRAY_RANGE = 4;
    constexpr float XRAY_LIGHT = 0.7F;
    const Vector2i center = Vector2i::Round(light);
    const auto squaredRange = static_cast<float>(range * range);
    for (int y = area.minY; y <= area.maxY; ++y) {
        for (int x = area.minX; x <= area.maxX; ++x) {
            LightGridData& cell = *Fetch(x, y);
            const float squaredDistance = KessVec2::SqrDistance(light, Vector2i::ToKessVec2({x, y}));
            // Falls with the square of the distance: at range 10, a cell 5 away gets 1 - 25 / 100
            // = 0.75. The corners of the square area lie beyond the range and are held at 0.
            const float strength = std::max(0.0F, 1 - squaredDistance / squaredRange);
            float lit = cell.occlusion == LightGridData::UNKNOWN_OCCLUSION ? 1 : strength * (1 - cell.occlusion);
            // Both comparisons are strict, so this reaches three cells each way, a square of 7 by
            // 7. Cells in shadow get at least 0.7 of the strength there.
            if (xRayVisionEnabled && std::abs(center.x - x) < XRAY_RANGE && std::abs(center.y - y) < XRAY_RANGE) {
                cell.xrayActive = true;
                lit = std::max(lit, XRAY_LIGHT * strength);
            }
            // An opaque cell always has occlusion 1 after the casting and would be black; it is
            // lit by distance alone, so that the walls show.
            const float value = cell.opaque ? strength : lit;
            cell.color = {color.r * value, color.g * value, color.b * value, 1};
            if (platformLightingManager) {
                // The fog's alpha is the part of the light that is missing: a value of 0.75 leaves
                // fog of 0.25.
                platformLightingManager->SetFogColor(x, y, {color.r, color.g, color.b, 1 - value});
            }
        }
    }
}

// Ring after ring around the light, so that the neighbours towards the light are known before a cell. The half on the
// left measures angles from 0 to a full turn, the one on the right from minus to plus half a turn: neither meets the
// jump of its own measure.
void SharedLightingManager::CastShadows(KessVec2 light, int range, const Area& area) {
    const Vector2i center = Vector2i::Round(light);
    // A ring holds the cells with the same sum of column and row distance. On a circle that sum is
    // greatest on the diagonal, at the range times the root of two, so range 10 needs 14 rings.
    const int rings = RoundHalfToEven(static_cast<float>(range) * SQRT2);
    UpdateOcclusion(center.x, center.y, light, true, area);
    // Both halves include the light's own column. The second pass must measure it anew, because
    // the cells on the right intersect their sectors with those of that column.
    for (const bool isLeft : {true, false}) {
        for (int ring = 1; ring <= rings; ++ring) {
            // Keeps both distances within the range: with range 10, ring 14 runs from j = 4 to 10.
            for (int j = std::max(0, ring - range); j <= std::min(ring, range); ++j) {
                const int other = ring - j;
                if (isLeft) {
                    UpdateOcclusion(center.x - other, center.y - j, light, true, area);
                    // At j = 0 this would be the same cell as the line before.
                    if (j > 0) UpdateOcclusion(center.x - other, center.y + j, light, true, area);
                } else {
                    UpdateOcclusion(center.x + j, center.y - other, light, false, area);
                    if (j > 0) UpdateOcclusion(center.x + other, center.y + j, light, false, area);
                }
            }
        }
    }
}

void SharedLightingManager::UpdateOcclusion(int x, int y, KessVec2 light, bool normalize, const Area& area) {
    // The area lies inside the grid, so Fetch cannot give null after this test.
    if (x < area.minX || x > area.maxX || y < area.minY || y > area.maxY) return;
    CalculateOcclusion(*Fetch(x, y), x, y, light, normalize);
}

// A cell is seen through the part of its near edge that the cells before it let through.
void SharedLightingManager::CalculateOcclusion(LightGridData& cell, int x, int y, KessVec2 light, bool normalize) {
    if (cell.opaque) {
        // The empty sector is what casts the shadow: cells further out find nothing to intersect
        // with here.
        cell.lightSector.clear();
        cell.occlusion = 1;
        return;
    }
    const Vector2i toLight = Vector2i::Round(light) - Vector2i{x, y};
    const KessVec2 middle = Vector2i::ToKessVec2({x, y});
    // The halves point from the middle of the cell towards the light.
    const float halfX = toLight.x < 0 ? -0.5F : 0.5F;
    const float halfY = toLight.y < 0 ? -0.5F : 0.5F;
    KessVec2 from = middle;
    KessVec2 to = middle;
    // Picks the two corners that bound the cell as seen from the light, in the order of rising
    // angle. With the light at (0, 0), cell (0, 3) gives its near edge, from (0.5, 2.5) to (-0.5,
    // 2.5), and cell (3, 3) its diagonal, from (3.5, 2.5) to (2.5, 3.5).
    if (toLight.y != 0) {
        from += {-halfY, toLight.x != 0 ? halfX : halfY};
        to += {halfY, toLight.x != 0 ? -halfX : halfY};
    } else if (toLight.x != 0) {
        from += {halfX, halfX};
        to += {halfX, -halfX};
    }
    cell.lightSector.setFromCoords(light, from, to, normalize);
    // The light's cell and its four direct neighbours are open without asking anyone. The light's
    // own cell has no width, so its sector could let nothing through.
    if (std::abs(toLight.x) + std::abs(toLight.y) <= 1) {
        cell.occlusion = 0;
        return;
    }

    // The part of this cell's sector that one neighbour lets through. It is empty when the step is
    // zero, which would be the cell itself, or leads off the grid.
    const auto lightThrough = [&](int stepX, int stepY) {
        Sector through;
        const LightGridData* neighbour = stepX != 0 || stepY != 0 ? Fetch(x + stepX, y + stepY) : nullptr;
        if (neighbour) through.setIntersection(cell.lightSector, neighbour->lightSector);
        return through;
    };
    // For a light at (0, 0), cell (2, 1) looks through (1, 1) and (2, 0). Both are on the ring
    // before, so their sectors are already final.
    const Sector alongX = lightThrough(Sign(toLight.x), 0);
    const Sector alongY = lightThrough(0, Sign(toLight.y));
    // Must be taken before the union overwrites the sector.
    const float wholeWidth = cell.lightSector.theta;
    // The narrowed sector stays in the cell, and the next ring intersects with it; this is how a
    // shadow carries on outwards.
    cell.lightSector.setUnion(alongX, alongY);
    // If 5 of 20 degrees come through, the occlusion is 0.75.
    cell.occlusion = 1 - cell.lightSector.theta / wholeWidth;
    // A cell in full shadow has occlusion 1 and does not count as seen. ClearGrid leaves this mark
    // in place.
    if (cell.occlusion >= 0 && cell.occlusion < 1) cell.everSeen = true;
}

// --- What the player sees ------------------------------------------------------------------------------------------

bool SharedLightingManager::IsPositionVisibleToPlayer(KessVec2 position, KessVec2 playerPosition, bool testGrassOnly,
                                                      bool& hiddenByGrass) {
    // Set first, so that each return leaves the caller a definite answer.
    hiddenByGrass = false;
    const Vector2i place = gridManager.currentGrid.GetArrayPositionFromWorldPosition(position);
    const LightGridData* cell = Fetch(place.x, place.y);
    if (!cell) return false;
    // Grass hides only what is further away than the limit; at exactly that distance it is still
    // visible.
    if (sharedGameManager.IsGrassAreaAtArrayPosition(place.x, place.y) &&
        KessVec2::Distance(playerPosition, position) > sharedGameManager.gameData->grassVisibilityDistance) {
        hiddenByGrass = true;
        return false;
    }
    // Walls and cells without fog are not subject to occlusion.
    if (testGrassOnly || cell->opaque || !cell->showFog) return true;
    // Unknown counts as not visible here, although AddShadowLight lights such a cell fully.
    return cell->occlusion != LightGridData::UNKNOWN_OCCLUSION && cell->occlusion < LightGridData::EVERSEEN_OCCLUSION;
}

float SharedLightingManager::GetOcclusionAtWorldPosition(KessVec2 position) const {
    const Vector2i place = GetArrayPositionFromWorldPosition(position);
    const LightGridData* cell = Fetch(place.x, place.y);
    if (!cell) return LightGridData::UNKNOWN_OCCLUSION;
    // A cell without fog reports no occlusion, whatever the casting stored in it.
    return cell->showFog ? cell->occlusion : 0;
}

bool SharedLightingManager::GetXrayActiveAtPosition(KessVec2 position) const {
    const Vector2i place = GetArrayPositionFromWorldPosition(position);
    const LightGridData* cell = Fetch(place.x, place.y);
    // The mark in the cell lasts until ClearGrid or a new grid, so the switch is tested as well.
    return xRayVisionEnabled && cell && cell->xrayActive;
}

}  // namespace zandrel
