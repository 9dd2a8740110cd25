#pragma once

#include <cstdint>
#include <vector>

namespace zandrel {

/// How the defense stands: the health of each crystal, and the creeps of each spawner.
struct DefenseModeStatusEvent {
    std::vector<float> crystalHPs;
    std::vector<std::int32_t> creepsToSpawn;
    std::vector<std::int32_t> creepsAlive;

    static void Describe(auto& fields, auto& event) {
        fields("crystalHPs", event.crystalHPs);
        fields("creepsToSpawn", event.creepsToSpawn);
        fields("creepsAlive", event.creepsAlive);
    }
};

}  // namespace zandrel
