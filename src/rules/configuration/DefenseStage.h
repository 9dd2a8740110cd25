#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/RewardSet.h"
#include "schema/Types.h"

namespace zandrel {

/// What one spawner releases in one wave.
struct DefenseSpawnerConfig {
    ObjectType creepType = ObjectType::UNINITIALIZED;
    int amount = 0;
    int level = 0;
    int burst = 0;
    float cooldown = 0;  // seconds
};

/// Slot i configures the i-th spawner of the stage's map; an empty slot gives it nothing.
struct DefenseWave {
    std::vector<std::optional<DefenseSpawnerConfig>> spawners;
    RewardSet rewardPerPlayer;
};

struct DefenseStage {
    std::string id;
    std::string mapName;
    std::string mapId;  // when a map set has this id, its file wins over `mapName`
    std::vector<DefenseWave> waves;
};

/// The built-in stages, in the order in which the client lists them.
std::vector<DefenseStage> BuiltInDefenseStages();

}  // namespace zandrel
