// What kind of thing an object type is. The answers are copied from the definitions into a flat table once, since every
// filter, every step and every update asks for them.

#include "ObjectData.pb.h"

#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/ModeRules.h"
#include "rules/match/SharedGameManager.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

// Sorts object types into kinds and derives broader questions, such as who uses statuses or
// statistics, from them. KindFlags.inc is one list expanded three times with different KIND_FLAG
// macros: as members of this struct, as the GameData predicates, and as the copying in ReadKinds.
// The constructor runs ReadKinds, and KindOf then serves the generated predicates and
// GetFilterBits from the table. The questions about gold and mines depend on the current game mode
// instead and are looked up on each call.
struct GameData::Kind {
#define KIND_FLAG(predicate, field) bool predicate = false;
#include "rules/configuration/KindFlags.inc"
#undef KIND_FLAG
    std::uint16_t filterBits = 0;
};

GameData::GameData(SharedGameManager& owner) : sharedGameManager(owner) {
    ReadKinds();
    ResetState();
}

// Defined here because Kind is complete only in this file, and destroying the table needs the
// complete type.
GameData::~GameData() = default;

const GameData::Kind& GameData::KindOf(ObjectType type) const {
    static const Kind unknown;
    // A negative type turns into a huge index here, so the single bound check below catches both
    // ends. Such types get `unknown`, which has no flag and no filter bit.
    const auto place = static_cast<std::size_t>(type);
    return place < kinds.size() ? kinds[place] : unknown;
}

// The member and the method share the name given in the list, so each generated predicate returns
// the flag of the same name.
#define KIND_FLAG(predicate, field)                   \
    bool GameData::predicate(ObjectType type) const { \
        return KindOf(type).predicate;                \
    }
#include "rules/configuration/KindFlags.inc"
#undef KIND_FLAG

std::uint16_t GameData::GetFilterBits(ObjectType type) const {
    // Resources are told by their kind, not by a definition.
    return static_cast<std::uint16_t>(KindOf(type).filterBits | (IsResourceType(type) ? PhysicsMaskBits::RESOURCE : 0));
}

void GameData::ReadKinds() {
    namespace Bits = PhysicsMaskBits;
    // One more than the highest enumerator, so that it can be used as an index itself. Numbers
    // without a definition keep the empty Kind.
    kinds.assign(static_cast<std::size_t>(::ObjectType::ObjectType_MAX) + 1, Kind{});
    for (std::size_t type = 0; type < kinds.size(); ++type) {
        const auto* definition = Configuration().FindObjectData(static_cast<ObjectType>(type));
        if (!definition) continue;
        Kind& kind = kinds[type];
#define KIND_FLAG(predicate, field) kind.predicate = definition->field();
#include "rules/configuration/KindFlags.inc"
#undef KIND_FLAG
        // Joining with | promotes to int, hence the cast back to the 16 bits of the mask.
        const auto add = [&](bool belongs, std::uint16_t category) {
            if (belongs) kind.filterBits = static_cast<std::uint16_t>(kind.filterBits | category);
        };
        // The bits are taken from the flags just copied, so this has to come after the expansion
        // above. One type can carry several: a damageable player gets PLAYER and DAMAGEABLE.
        add(kind.IsSensorType, Bits::SENSOR);
        add(kind.IsTerrainTileType, Bits::TERRAIN);
        add(kind.IsAIOpponentType, Bits::AI_OPPONENT);
        add(kind.IsAIObjectType, Bits::AI_OBJECT);
        add(kind.IsBulletType, Bits::BULLET);
        add(kind.IsBulletObstacleType, Bits::BULLET_OBSTACLE);
        add(kind.IsBulletPassThroughType, Bits::BULLET_PASS_THROUGH);
        add(kind.IsPlayerType, Bits::PLAYER);
        add(kind.IsDamageableObjectType, Bits::DAMAGEABLE);
        add(kind.IsMeleeDamageableObjectType, Bits::MELEE_DAMAGEABLE);
        add(kind.IsRepairableObjectType, Bits::REPAIRABLE);
        add(kind.IsDroppedItem, Bits::DROPPED_ITEM);
        add(kind.IsInGameChest, Bits::CHEST);
        add(kind.IsMechanicalObjectType, Bits::MECHANICAL);
    }
}

bool GameData::IsResourceType(ObjectType type) const {
    return type == ObjectType::TREE || type == ObjectType::ROCK || type == ObjectType::LOOT;
}

// Both sides have to be 2, so a 2x1 or 3x3 object is not meant.
bool GameData::Is2x2GridObjectType(ObjectType type) const {
    const CellSize covered = CellsCovered(type);
    return covered.width == 2 && covered.height == 2;
}

bool GameData::IsMovingObjectType(ObjectType type) const {
    return IsPlayerType(type) || IsAIObjectType(type);
}

// A built object that cannot be damaged counts as a trap, so changing the damageable flag of a
// building also changes this answer.
bool GameData::IsTrap(ObjectType type) const {
    return IsBuiltObjectType(type) && !IsDamageableObjectType(type);
}

// Built objects qualify only if they have abilities; HEALING_TOTEM is let in by name.
bool GameData::UsesStatuses(ObjectType type) const {
    return IsMovingObjectType(type) || (IsBuiltObjectType(type) && HasAbilities(type)) ||
           type == ObjectType::HEALING_TOTEM;
}

// Widens UsesStatuses by two types. UsesAbilities gives the same answer, and UsesStatistics
// includes all of these, so a type added to UsesStatuses enters all four.
bool GameData::RequiresStatisticsUpdate(ObjectType type) const {
    return UsesStatuses(type) || type == ObjectType::MAIN_TOWER || type == ObjectType::DEFENSE_CRYSTAL;
}

bool GameData::UsesAbilities(ObjectType type) const {
    return RequiresStatisticsUpdate(type);
}

bool GameData::UsesStatistics(ObjectType type) const {
    // The listed types have statistics although the general conditions below need not hold for
    // them.
    switch (type) {
        case ObjectType::GOLDMINE:
        case ObjectType::TREE:
        case ObjectType::ROCK:
        case ObjectType::LOOT:
        case ObjectType::DECORATION_TILE_BLOCKER:
        case ObjectType::DECORATION_BREAKABLE:
        case ObjectType::DOOR_SENSOR:
        case ObjectType::DOOR_BLOCKER:
        case ObjectType::DEFENSE_SPAWNER:
        case ObjectType::POISON_CLOUD:
        case ObjectType::MARK:
            return true;
        default:
            return IsBuiltObjectType(type) || RequiresStatisticsUpdate(type) || IsInGameChest(type);
    }
}

// Opponents that stand on the game grid are left out.
bool GameData::IsLifestealCandidate(ObjectType type) const {
    return IsAIOpponentType(type) && !IsGameGridObjectType(type);
}

bool GameData::IsUpgradeable(ObjectType type) const {
    return IsMechanicalObjectType(type);
}

// The three rarity questions test for levels 1, 3 and 6 exactly; an item of another rarity fits
// none of them.
bool GameData::IsDroppedItemCommon(ObjectType type) const {
    return GetRarityType(type) == RarityType::LEVEL1;
}
bool GameData::IsDroppedItemRare(ObjectType type) const {
    return GetRarityType(type) == RarityType::LEVEL3;
}
bool GameData::IsDroppedItemLegendary(ObjectType type) const {
    return GetRarityType(type) == RarityType::LEVEL6;
}

bool GameData::CanGoldMinesBeDamaged() const {
    return RulesOf(sharedGameManager.currentGameMode).playersOwnMines;
}

bool GameData::CanCollectResources() const {
    return false;
}

// Modes that start with gold hand out waitingMinGold, a value that patches can change.
float GameData::PlayerInitialGold() const {
    return RulesOf(sharedGameManager.currentGameMode).startsWithGold ? waitingMinGold : 0;
}

ObjectType GameData::GetSpawnedObjectTypeFromGenerator(ObjectType generatorType) {
    return CreatureOfGenerator(generatorType);
}

// Types that stand for no terrain give UNINITIALIZED.
TerrainType GameData::GetTerrainTypeFromObjectType(ObjectType type) {
    switch (type) {
        case ObjectType::CASTLE_FLOOR:
            return TerrainType::CASTLE_FLOOR;
        case ObjectType::TALL_GRASS:
            return TerrainType::TALL_GRASS;
        case ObjectType::REGULAR_GRASS:
            return TerrainType::REGULAR_GRASS;
        case ObjectType::WATER:
            return TerrainType::WATER;
        case ObjectType::ROAD:
            return TerrainType::ROAD;
        case ObjectType::NO_BUILD_BLUE:
            return TerrainType::NO_BUILD_BLUE;
        case ObjectType::NO_BUILD_RED:
            return TerrainType::NO_BUILD_RED;
        default:
            return TerrainType::UNINITIALIZED;
    }
}

bool GameData::IsPermanentTerrainTile(TerrainType terrain) {
    return terrain == TerrainType::ROAD || terrain == TerrainType::NO_BUILD_BLUE ||
           terrain == TerrainType::NO_BUILD_RED;
}

}  // namespace zandrel
