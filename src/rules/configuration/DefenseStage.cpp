/*
 * Builds the built-in defense stages as plain data: stages hold waves, and waves hold spawner
 * slots and a reward for each player. Small helpers turn each table cell into a slot or a reward,
 * so that a wave reads as a row of creatures followed by its keys. Position carries meaning
 * throughout, because a slot belongs to the spawner with the same index.
 */
#include "rules/configuration/DefenseStage.h"

namespace zandrel {

namespace {

using enum ::ObjectType::ObjectType;
using Slot = std::optional<DefenseSpawnerConfig>;

// Marks a spawner that stays idle for a wave. It cannot simply be left out in the middle of a row,
// as the slots after it would move to other spawners.
constexpr std::nullopt_t NONE = std::nullopt;

// Sets one field and leaves the rest of the reward at the defaults of `RewardSet`.
RewardSet RegularKeys(std::uint16_t count) {
    RewardSet reward;
    reward.regularKeys = count;
    return reward;
}

RewardSet VictoryKeys(std::uint16_t count) {
    RewardSet reward;
    reward.victoryKeys = count;
    return reward;
}

// The arguments follow the member order of `DefenseSpawnerConfig`. Three of them are neighbouring
// ints, so swapping two compiles without complaint. In the order given below, `Creeps(RAT, 3, 2,
// 2, 8)` is 3 bursts of 2 level-2 rats, 6 in all, with 8 seconds between bursts.
Slot Creeps(ObjectType type, int amount, int level, int burst, float cooldown) {
    return DefenseSpawnerConfig{type, amount, level, burst, cooldown};
}

}  // namespace

// For each spawner: the creature, how many bursts, their level, how many in a burst, the seconds between bursts.
std::vector<DefenseStage> BuiltInDefenseStages() {
    // Each call builds a new list that the caller owns. Every wave fills four slots; the stage
    // "three" leaves its last one empty throughout. The four full stages pay 3, 4 and 5 regular
    // keys and then 1 victory key, while "trivial" has a single wave and gives no victory key. The
    // first wave of "easy" releases 3 + 0 + 6 + 3 = 12 creatures.
    return {
        {"easy",
         "TileMap_Defense_Small2_Set1",
         "defenseSmall",
         {
             {{Creeps(PIKEMAN, 3, 1, 1, 8), NONE, Creeps(RAT, 3, 2, 2, 8), Creeps(PIKEMAN, 3, 1, 1, 8)},
              RegularKeys(3)},
             {{Creeps(FIRE_ELEMENTAL, 2, 2, 1, 8), Creeps(PIKEMAN, 3, 2, 1, 8), Creeps(PIKEMAN, 3, 2, 1, 8),
               Creeps(FIRE_ELEMENTAL, 2, 2, 1, 8)},
              RegularKeys(4)},
             {{Creeps(CREEP_WARRIOR, 1, 1, 1, 20), Creeps(SPIDER, 5, 2, 2, 8), Creeps(SPIDER, 5, 2, 2, 8),
               Creeps(EARTH_ELEMENTAL, 4, 2, 1, 8)},
              RegularKeys(5)},
             {{Creeps(WRAITH, 4, 3, 2, 8), Creeps(FIRE_ELEMENTAL, 5, 2, 2, 8), Creeps(CREEP_ICE_PRINCESS, 1, 1, 1, 20),
               Creeps(EARTH_ELEMENTAL, 4, 2, 2, 8)},
              VictoryKeys(1)},
         }},
        {"valley",
         "TileMap_Defense_Valley_Set1",
         "defenseValley",
         {
             {{Creeps(PIKEMAN, 3, 1, 1, 8), Creeps(RAT, 3, 2, 2, 8), Creeps(PIKEMAN, 3, 1, 1, 8),
               Creeps(CREEP_NINJA, 1, 2, 1, 8)},
              RegularKeys(3)},
             {{Creeps(FIRE_ELEMENTAL, 2, 2, 1, 8), Creeps(PIKEMAN, 3, 2, 1, 8), Creeps(PIKEMAN, 3, 2, 1, 8),
               Creeps(FIRE_ELEMENTAL, 2, 2, 1, 8)},
              RegularKeys(4)},
             {{Creeps(EARTH_ELEMENTAL, 4, 2, 1, 8), Creeps(SPIDER, 5, 2, 2, 8), Creeps(CREEP_WARRIOR, 1, 1, 1, 20),
               Creeps(SPIDER, 5, 2, 2, 8)},
              RegularKeys(5)},
             {{Creeps(FIRE_ELEMENTAL, 5, 5, 2, 8), Creeps(EARTH_ELEMENTAL, 4, 3, 2, 8),
               Creeps(CREEP_ICE_PRINCESS, 1, 1, 1, 20), Creeps(WRAITH, 4, 4, 2, 8)},
              VictoryKeys(1)},
         }},
        {"three",
         "TileMap_Defense_Three_Set1",
         "defenseThree",
         {
             {{Creeps(FIRE_ELEMENTAL, 4, 1, 2, 8), Creeps(PIKEMAN, 4, 2, 1, 8), Creeps(FIRE_ELEMENTAL, 4, 1, 2, 8),
               NONE},
              RegularKeys(3)},
             {{Creeps(SPIDER, 5, 3, 2, 8), Creeps(CREEP_WARRIOR, 1, 1, 1, 20), Creeps(SPIDER, 5, 3, 2, 8), NONE},
              RegularKeys(4)},
             {{Creeps(WRAITH, 5, 3, 2, 8), Creeps(CREEP_NINJA, 1, 1, 1, 20), Creeps(FIRE_ELEMENTAL, 5, 3, 2, 8), NONE},
              RegularKeys(5)},
             {{Creeps(SPIDER, 5, 5, 3, 8), Creeps(CREEP_ICE_PRINCESS, 2, 3, 1, 8), Creeps(WATER_ELEMENTAL, 5, 5, 2, 8),
               NONE},
              VictoryKeys(1)},
         }},
        {"extreme",
         "TileMap_Defense_Lava_Set1",
         "defenseLava",
         {
             {{Creeps(FIRE_ELEMENTAL, 4, 3, 2, 8), Creeps(PIKEMAN, 4, 4, 1, 8), Creeps(PIKEMAN, 4, 4, 1, 8),
               Creeps(FIRE_ELEMENTAL, 4, 4, 2, 8)},
              RegularKeys(3)},
             {{Creeps(CREEP_WARRIOR, 2, 2, 1, 20), Creeps(SPIDER, 5, 6, 2, 8), Creeps(SPIDER, 5, 6, 2, 8),
               Creeps(EARTH_ELEMENTAL, 4, 4, 2, 8)},
              RegularKeys(4)},
             {{Creeps(WRAITH, 5, 4, 2, 8), Creeps(FIRE_ELEMENTAL, 5, 5, 2, 8), Creeps(CREEP_ICE_PRINCESS, 2, 1, 1, 20),
               Creeps(EARTH_ELEMENTAL, 5, 6, 2, 8)},
              RegularKeys(5)},
             {{Creeps(CREEP_WARRIOR, 2, 8, 1, 20), Creeps(SPIDER, 5, 8, 3, 8), Creeps(CREEP_ICE_PRINCESS, 2, 8, 1, 8),
               Creeps(WATER_ELEMENTAL, 5, 8, 2, 8)},
              VictoryKeys(1)},
         }},
        {"trivial",
         "TileMap_Defense_Small2_Set1_Test",
         "defenseTrivial",
         {
             {{Creeps(RAT, 1, 1, 1, 8), Creeps(RAT, 1, 1, 1, 8), NONE, NONE}, RegularKeys(3)},
         }},
    };
}

}  // namespace zandrel
