#pragma once

#include "schema/Types.h"

namespace zandrel {

// Relations between kinds of objects that no configuration changes.

struct CellSize {
    int width = 1;
    int height = 1;
};

/// The cells of the map that an object covers, from its own one to the east and north.
constexpr CellSize CellsCovered(ObjectType type) {
    switch (type) {
        case ObjectType::DECORATION_TILE_BLOCKER_2X1:
            return {2, 1};
        case ObjectType::DECORATION_TILE_BLOCKER_2X2:
        case ObjectType::INGAME_CHEST_AIRDROP:
        case ObjectType::MAIN_TOWER:
        case ObjectType::GOLDMINE:
            return {2, 2};
        default:
            return {1, 1};
    }
}

/// What a generator brings forth; none for every other kind.
constexpr ObjectType CreatureOfGenerator(ObjectType generator) {
    switch (generator) {
        case ObjectType::BARRACKS:
            return ObjectType::PIKEMAN;
        case ObjectType::SPIDER_WEB:
            return ObjectType::SPIDER;
        case ObjectType::RATS_NEST:
        case ObjectType::DEFENSE_SPAWNER:
            return ObjectType::RAT;
        case ObjectType::WATER_ELEMENTAL_POOL:
            return ObjectType::WATER_ELEMENTAL;
        case ObjectType::FALCONER:
            return ObjectType::BIRD_FALCON;
        default:
            return ObjectType::UNINITIALIZED;
    }
}

/// What lies in a chest of one rarity; none for the other chests.
constexpr ObjectType DroppedItemOfChest(ObjectType chest) {
    switch (chest) {
        case ObjectType::INGAME_CHEST_COMMON:
            return ObjectType::DROPPED_ITEM_COMMON;
        case ObjectType::INGAME_CHEST_RARE:
            return ObjectType::DROPPED_ITEM_RARE;
        case ObjectType::INGAME_CHEST_EPIC:
            return ObjectType::DROPPED_ITEM_EPIC;
        case ObjectType::INGAME_CHEST_LEGENDARY:
            return ObjectType::DROPPED_ITEM_LEGENDARY;
        case ObjectType::INGAME_CHEST_MYTHIC:
            return ObjectType::DROPPED_ITEM_MYTHIC;
        default:
            return ObjectType::UNINITIALIZED;
    }
}

/// In which dropped items an ability of the rarity lies.
constexpr ObjectType DroppedItemOfRarity(RarityType rarity) {
    switch (rarity) {
        case RarityType::LEVEL2:
        case RarityType::LEVEL3:
            return ObjectType::DROPPED_ITEM_RARE;
        case RarityType::LEVEL4:
        case RarityType::LEVEL5:
        case RarityType::LEVEL6:
            return ObjectType::DROPPED_ITEM_LEGENDARY;
        default:
            return ObjectType::DROPPED_ITEM_COMMON;
    }
}

}  // namespace zandrel
