/*
 * Keeps idle objects sorted by type so that they can be handed out again, and reports when a type
 * piles up. The constructor reads the loaded configuration once and creates empty pools; nothing
 * adds or removes one later, so a pointer from GetPool stays good as long as the manager lives.
 * For a type without a pool, GetPool gives null and CheckPoolCount stays silent.
 */
#include "simulation/runtime/ServerObjectPoolManager.h"

#include "Configuration.pb.h"
#include "ObjectData.pb.h"

#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

constexpr std::size_t UNUSUAL_COUNT = 101;
constexpr std::size_t UNUSUAL_COUNT_OF_MAP_OBJECTS = 5001;

bool IsMapObject(ObjectType type) {
    switch (type) {
        case ObjectType::WALL:
        case ObjectType::TREE:
        case ObjectType::ROCK:
        case ObjectType::CASTLE_FLOOR:
        case ObjectType::TALL_GRASS:
        case ObjectType::LOOT:
        case ObjectType::WATER:
        case ObjectType::DECORATION_TILE_BLOCKER:
            return true;
        default:
            return false;
    }
}

}  // namespace

ServerObjectPoolManager::ServerObjectPoolManager(ZandrelManager& manager) : ServerManager(manager) {
    const auto& configuration = Shared().configurationManager->Configuration();
    for (const auto& entry : configuration.configdatas()) {
        if (entry.has_objectdata()) pools.try_emplace(entry.objectdata().objecttype());
    }
    // A type met in both lists gets one pool, because try_emplace leaves an existing entry alone.
    for (const auto& definition : configuration.objectdatas())
        pools.try_emplace(definition.objecttype());
}

OPool<ZandrelObject>* ServerObjectPoolManager::GetPool(ObjectType type) {
    const auto pool = pools.find(static_cast<int>(type));
    return pool == pools.end() ? nullptr : &pool->second;
}

bool ServerObjectPoolManager::HasPool(ObjectType type) const {
    return pools.contains(static_cast<int>(type));
}

void ServerObjectPoolManager::CheckPoolCount(ObjectType type) {
    const OPool<ZandrelObject>* pool = GetPool(type);
    if (!pool || pool->Count() < UNUSUAL_COUNT) return;
    // An ordinary type is reported from 101 objects on. Walls, dropped items and types with the
    // configured allowance stay quiet at 101 and are reported from 5001 on.
    const bool manyAreUsual = IsMapObject(type) || Data().IsDroppedItem(type) ||
                              Shared().configurationManager->GetObjectData(type).allowhighpoolcount();
    if (manyAreUsual && pool->Count() < UNUSUAL_COUNT_OF_MAP_OBJECTS) return;
    Log().Warn("ZandrelManager objectpool count is now: {0} for type: {1}", pool->Count(), NameOf(type));
}

}  // namespace zandrel
