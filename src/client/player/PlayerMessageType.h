#pragma once

namespace zandrel {

/// Why something that the player wanted does not happen. The HUD has a text for each.
enum class PlayerMessageType {
    UNINITIALIZED = 0,
    NOT_ENOUGH_MANA = 1,
    NOT_ENOUGH_ATTACK_CHARGE = 2,
    NOT_ENOUGH_RESOURCES = 3,
    NOT_ENOUGH_WOOD = 4,
    NOT_ENOUGH_STONE = 5,
    NOT_ENOUGH_GOLD = 6,
    BUILD_LIMIT_REACHED = 7,
    ABILITIES_FULL = 8,
    ABILITY_ALREADY_OWNED = 9,
    COOLDOWN = 10,
    RESOURCE_LIMIT_REACHED = 11,
    WOOD_LIMIT_REACHED = 12,
    STONE_LIMIT_REACHED = 13,
    MUST_BE_MOVING = 14,
    CANT_BE_UPGRADED = 15,
    UPGRADED = 16,
    CANT_DIG_HERE = 17,
};

}  // namespace zandrel
