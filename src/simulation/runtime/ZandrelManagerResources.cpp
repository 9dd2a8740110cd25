// Where a match gets its files from: always its host.

#include <unordered_set>

#include "core/LoggerBase.h"
#include "protocol/CastleTemplate.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// Hands the caller ownership of the template. A missing map is logged as an error and returned as
// a null pointer, so the caller has to test the result before using it.
std::unique_ptr<CastleTemplate> ZandrelManager::LoadCastleTemplate(const std::string& name) {
    Log().Info("ZandrelManager LoadCastleTemplate loading castle template {0}", name);
    auto castleTemplate = host.LoadCastleTemplate(name);
    if (!castleTemplate) Log().Error("ZandrelManager LoadCastleTemplate: there is no map {0}", name);
    return castleTemplate;
}

// A file that cannot be read is as good as none: the match goes on without it. A client that hosts the match reports
// what is missing by itself.

std::optional<std::string> ZandrelManager::LoadResourceTextFile(const std::string& assetPath) {
    // Stays empty unless the host delivers a text. If the call inside Guard is cut short, the
    // assignment does not happen, and the result is the same as for a missing file.
    std::optional<std::string> text;
    Guard(Log(), "ZandrelManager LoadResourceTextFile", [&] { text = host.LoadResourceTextFile(assetPath); });
    // An offline match returns the empty result without a log line.
    if (!text && !settings.offlineMode) {
        Log().Warn("ZandrelManager LoadResourceTextFile could not find the file at: {0}", assetPath);
    }
    return text;
}

std::optional<std::string> ZandrelManager::LoadResourceBytesFile(const std::string& assetPath) {
    std::optional<std::string> bytes;
    Guard(Log(), "ZandrelManager LoadResourceBytesFile", [&] { bytes = host.LoadResourceBytesFile(assetPath); });
    if (!bytes && !settings.offlineMode) {
        Log().Error("ZandrelManager LoadResourceBytesFile could not find the file at: {0}", assetPath);
    }
    return bytes;
}

// The host is called here without Guard, so an exception from it reaches the caller, unlike in the
// two loaders above.
std::optional<std::string> ZandrelManager::GetConfigurationBytes() {
    std::optional<std::string> bytes = host.LoadConfigurationResource();
    if (!bytes && !settings.offlineMode) {
        Log().Error("ZandrelManager LoadResourceBytesFile could not find the file at: GameData/Configuration.bytes");
    }
    return bytes;
}

void ZandrelManager::ForceCastleTemplate(const std::string& filename) {
    sharedGameManager->ForceCastleTemplate(filename);
}

namespace {

// UNINITIALIZED stands for terrain that is not written to a template. SaveCastleTemplate skips it,
// so a new terrain type that should survive saving needs a case here.
ObjectType ObjectForTerrain(TerrainType terrain) {
    switch (terrain) {
        case TerrainType::CASTLE_FLOOR:
            return ObjectType::CASTLE_FLOOR;
        case TerrainType::TALL_GRASS:
            return ObjectType::TALL_GRASS;
        case TerrainType::WATER:
            return ObjectType::WATER;
        case TerrainType::NO_BUILD_BLUE:
            return ObjectType::NO_BUILD_BLUE;
        case TerrainType::NO_BUILD_RED:
            return ObjectType::NO_BUILD_RED;
        default:
            return ObjectType::UNINITIALIZED;
    }
}

}  // namespace

// Builds the template from the two live grids: placed objects first, then terrain. Both go into
// the same castleObjects list and differ there by object type alone.
CastleTemplate ZandrelManager::SaveCastleTemplate() const {
    const GridManager& grids = *sharedGameManager->gridManager;
    CastleTemplate saved;
    saved.width = static_cast<std::uint16_t>(grids.GetGridWidth());
    saved.height = static_cast<std::uint16_t>(grids.GetGridHeight());
    // Walks one grid column by column with x and y rising, and asks typeOf what each cell value
    // means. This order is what makes the south-western cell of a large object the first one met.
    const auto saveCells = [&](const GameGrid& grid, auto typeOf) {
        for (int x = 0; x < grid.Width(); ++x) {
            for (int y = 0; y < grid.Height(); ++y) {
                const ObjectType type = typeOf(grid.GetValueUsingArrayPosition(x, y));
                if (type == ObjectType::UNINITIALIZED) continue;
                // Array positions start at zero, so they are turned back into the grid's own
                // coordinates before they are stored.
                const Vector2i cell = grid.GetXYCoordinateFromArrayPosition({x, y});
                SimpleObjectState entry;
                entry.x = static_cast<std::int16_t>(cell.x);
                entry.y = static_cast<std::int16_t>(cell.y);
                entry.objectType = type;
                saved.castleObjects.push_back(entry);
            }
        }
    };
    // What covers several cells is written once, at the south-western one, which comes first.
    std::unordered_set<std::uint16_t> savedObjects;
    // Id 0 marks an empty cell. An id whose object no longer exists is passed over in the same
    // way.
    saveCells(grids.currentGrid, [&](std::uint16_t id) {
        const ZandrelObject* object = id != 0 ? GetServerObject(id) : nullptr;
        // The insertion succeeds for the first cell of an id and fails for the later ones. If
        // object 7 covers (2,2) and (2,3), the first yields its type and the second UNINITIALIZED,
        // which is skipped.
        return object && savedObjects.insert(id).second ? object->objectType : ObjectType::UNINITIALIZED;
    });
    // The terrain type sits in the low byte of the cell, so the higher bits are masked off: 0x0302
    // is read as type 2.
    saveCells(grids.terrainGrid,
              [](std::uint16_t cell) { return ObjectForTerrain(static_cast<TerrainType>(cell & 0xFFU)); });
    return saved;
}

}  // namespace zandrel
