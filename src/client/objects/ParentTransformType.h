#pragma once

namespace zandrel {

/// Below which object of the scene the things of one kind are kept.
enum class ParentTransformType {
    NONE = 0,
    ABILITY_OBJECT = 1,
    AI = 2,
    BULLET = 3,
    GOLD_MINE = 4,
    LOOT = 5,
    PLAYER = 6,
    RESOURCE = 7,
    TERRAIN = 8,
    TURRET = 9,
    WALL = 10,
    MARK = 11,
};

}  // namespace zandrel
