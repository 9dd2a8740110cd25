// Statistics and costs by level, what items yield, and how players rise.

#include <algorithm>
#include <array>
#include <numeric>
#include <span>

#include "ConfigData.pb.h"

#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

// --- Start statistics ----------------------------------------------------------------------------------------------

const GameData::Statistics* GameData::FindStartStatistics(ObjectType type) const {
    // Gives the numbers that depend on type and level, draws random items, and turns points,
    // experience and medals into levels and ranks. Health and damage start from
    // GetStartStatisticForObjectType and are scaled by GetStatModifierForLevel. Items come from
    // shuffled bags, one for each dropped item type, so drawing changes state shared by the
    // callers. The tables of points, coins and medals are indexed by the level or rank to be
    // reached, and their last entry serves as an upper bound for the searches.
    return objectStartStats.Find(type);
}

// A missing value is -1 whether or not it is logged, so callers that must tell the difference have
// to test for it.
float GameData::GetStartStatisticForObjectType(ObjectType type, StatisticType statistic, bool quiet) const {
    const Statistics* statistics = FindStartStatistics(type);
    const float* value = statistics ? statistics->Find(statistic) : nullptr;
    if (value) return *value;
    if (quiet) return -1;
    // The two messages tell a known object that lacks the statistic from an unknown one.
    // UNINITIALIZED is passed over in silence.
    if (statistics) {
        sharedGameManager.Log().Warn(
            "GameData GetStartStatisticForObjectType() statistic not found:{0} for object: {1}", NameOf(statistic),
            NameOf(type));
    } else if (type != ObjectType::UNINITIALIZED) {
        sharedGameManager.Log().Warn("GameData GetStartStatisticForObjectType() object not found: {0}", NameOf(type));
    }
    return -1;
}

std::vector<StatisticValue> GameData::GetAllStartStatsForObjectType(ObjectType type) const {
    const Statistics& statistics = objectStartStats.At(type);
    std::vector<StatisticValue> values;
    values.reserve(statistics.Size());
    for (const auto& [statistic, value] : statistics)
        values.push_back({statistic, value});
    return values;
}

// Level 1 is the base with a modifier of 1. With statModifierPerLevel at 0.1, level 3 gives 1.2.
// Levels below 1 are logged and treated like level 1.
float GameData::GetStatModifierForLevel(int metaLevel) const {
    if (metaLevel >= 1) return 1 + static_cast<float>(metaLevel - 1) * statModifierPerLevel;
    sharedGameManager.Log().Error("GameData GetStatModifierForLevel called with invalid metaLevel: {0}", metaLevel);
    return 1;
}

float GameData::GetStartHealthForObjectType(ObjectType type, int metaLevel) const {
    // Reported here because the object type is known; the calculation goes on, and
    // GetStatModifierForLevel logs the level again and uses 1.
    if (metaLevel == 0) {
        sharedGameManager.Log().Error(
            "GameData GetStartHealthForObjectType called with object type: {0} and metaLevel 0", NameOf(type));
    }
    const float health =
        GetStartStatisticForObjectType(type, StatisticType::HEALTH, true) * GetStatModifierForLevel(metaLevel);
    const float multiplier = sharedGameManager.roomProperties.healthMultiplier;
    // A room multiplier of 0 counts as not set, otherwise everything would start without health. A
    // health of 200 with a level modifier of 1.2 and a multiplier of 1.5 gives 360.
    return multiplier != 0 ? health * multiplier : health;
}

float GameData::GetOneOverStartingHealth(ObjectType type, int metaLevel) const {
    const float health = GetStartHealthForObjectType(type, metaLevel);
    // The test avoids a division by zero. A health of 250 gives 0.004.
    return health == 0 ? 1 : 1 / health;
}

float GameData::GetDamageForObjectType(ObjectType type, int metaLevel) const {
    return GetStartStatisticForObjectType(type, StatisticType::DAMAGE) * GetStatModifierForLevel(metaLevel);
}

// The list names what is held back, so a statistic added later is sent unless it is entered here.
// The object type has no influence.
bool GameData::ShouldSendStatisticForObjectType(StatisticType statistic, ObjectType /*type*/) const {
    switch (statistic) {
        case StatisticType::MANA:
        case StatisticType::MANA_REGEN:
        case StatisticType::SPEED:
        case StatisticType::HEALTH_REGEN:
        case StatisticType::RADIUS:
        case StatisticType::RANGE:
        case StatisticType::DAMAGE:
        case StatisticType::SENSING_RANGE:
        case StatisticType::ANGLE:
        case StatisticType::DASH_TIME:
        case StatisticType::TRAP_HITS_REMAINING:
        case StatisticType::TRAP_VISIBLE_RADIUS:
        case StatisticType::TRAP_ACTIVE_RADIUS:
        case StatisticType::DASH_COOLDOWN:
        case StatisticType::ATTACK_CHARGE:
        case StatisticType::ATTACK_CHARGE_REGEN:
            return false;
        default:
            return true;
    }
}

// --- Limits and costs ----------------------------------------------------------------------------------------------

std::uint16_t GameData::GetOwnedLimitForType(ObjectType type) const {
    // A type without an entry gets 0, the same as one whose limit is set to 0.
    const std::uint16_t* limit = ownedObjectLimits.Find(type);
    return limit ? *limit : std::uint16_t{0};
}

// The price is the number of the next level: going from 1 to 2 costs 2 gold. An empty list means
// there is no upgrade to buy, because the type is not mechanical or has reached the highest level.
std::vector<StatisticValue> GameData::GetUpgradeCostsFor(ObjectType type, int currentLevel) const {
    if (!IsMechanicalObjectType(type) || currentLevel >= maxInBattleUpgradeLevel) return {};
    return {{StatisticType::GOLD, static_cast<float>(currentLevel + 1)}};
}

// Wood and stone give 5 mana each, up to 30 in total: 4 wood and 3 stone would be 35 and become
// 30. Other resources are dropped, and the list ends with a single mana entry even if that is 0.
void GameData::ConvertResourcesToManaIfRequired(std::vector<StatisticValue>& resources) const {
    constexpr float MANA_FOR_EACH = 5;
    constexpr float MOST_MANA = 30;
    if (!manaResourceOnly) return;
    float mana = 0;
    for (const StatisticValue& resource : resources) {
        const bool counts =
            resource.statisticType == StatisticType::WOOD || resource.statisticType == StatisticType::STONE;
        if (counts) mana += MANA_FOR_EACH * resource.value;
    }
    resources = {{StatisticType::MANA, std::min(mana, MOST_MANA)}};
}

// --- Items ---------------------------------------------------------------------------------------------------------

RarityType GameData::GetRarityType(MetaID id) const {
    return Configuration().GetConfigData(id).raritydata().raritytype();
}
RarityType GameData::GetRarityType(ObjectType type) const {
    return Configuration().GetConfigData(type).raritydata().raritytype();
}

ObjectType GameData::GetDroppedItemTypeForRarity(RarityType rarity) {
    return DroppedItemOfRarity(rarity);
}

MetaID GameData::GetRandomPossibleItemForDroppedItem(ObjectType droppedItemType) {
    // Only the general type needs its rarity drawn: 0.95 makes it legendary, 0.7 rare and 0.3
    // common. For the others no random number is used up here.
    if (droppedItemType == ObjectType::DROPPED_ITEM) {
        const auto drawn = static_cast<float>(sharedGameManager.simpleRNG.GetUniform());
        droppedItemType = drawn >= 0.9F   ? ObjectType::DROPPED_ITEM_LEGENDARY
                          : drawn >= 0.6F ? ObjectType::DROPPED_ITEM_RARE
                                          : ObjectType::DROPPED_ITEM_COMMON;
    }
    return GetRandomPossibleItemAvoidingRepeats(droppedItemType);
}

// Hands out the whole pool in random order before an item comes round again. The reference into
// the map lets the refill and the removal below last until the next call. After a refill the first
// item can equal the last one of the bag before.
MetaID GameData::GetRandomPossibleItemAvoidingRepeats(ObjectType droppedItemType) {
    std::vector<MetaID>& bag = shuffledItemsPerDroppedItemType[droppedItemType];
    if (bag.empty()) {
        const std::vector<MetaID>* pool = possibleItemsPerDroppedItemType.Find(droppedItemType);
        if (!pool || pool->empty()) {
            sharedGameManager.Log().Warn(
                "GetRandomPossibleItemAvoidDuplicates gameData.possibleItemsPerDroppedItemType does not have any items "
                "for {0}",
                NameOf(droppedItemType));
            return MetaID::UNINITIALIZED;
        }
        // A copy is shuffled and emptied, so the pool itself stays complete for the next refill.
        bag = *pool;
        sharedGameManager.ShuffleList(bag);
    }
    const MetaID item = bag.back();
    bag.pop_back();
    return item;
}

// Draws from the same bag as dropped items of that type, so a chest also moves their sequence on.
// A chest type with no item assigned gives an empty list.
std::vector<MetaID> GameData::GetRandomContentForInGameChest(ObjectType chestType) {
    const ObjectType item = DroppedItemOfChest(chestType);
    if (item == ObjectType::UNINITIALIZED) return {};
    return {GetRandomPossibleItemAvoidingRepeats(item)};
}

// --- Progression ---------------------------------------------------------------------------------------------------

namespace {

// By level or rank. The last entry of each is out of reach.
constexpr std::array<int, 12> UPGRADE_POINTS_TO_LEVEL{0, 0, 10, 20, 40, 70, 120, 190, 340, 670, 1270, 100'000'000};
// Has to be as long as the table of points, because GetUpgradeCost checks the level against that
// one and then reads both.
constexpr std::array<int, 12> UPGRADE_COINS_TO_LEVEL{0, 0, 10, 30, 70, 150, 300, 490, 910, 1360, 2260, 10'000'000};

bool IsInTable(std::span<const int> table, int index) {
    return index >= 0 && static_cast<std::size_t>(index) < table.size();
}

int HighestIn(std::span<const int> table) {
    return static_cast<int>(table.size()) - 1;
}

}  // namespace

// Has to stay in ascending order for GetRankForMedals. The first two entries are both 0, so a
// player without medals falls into rank 1 and not 0.
const std::array<int, 42> GameData::numMedalsToRank{
    0,    0,    20,   40,   60,   90,   120,  160,  200,  250,  300,  350,  400,  450,
    500,  550,  600,  650,  700,  750,  800,  900,  1000, 1100, 1200, 1300, 1400, 1600,
    1800, 2000, 2200, 2400, 2600, 2800, 3100, 3400, 3700, 4000, 4300, 4600, 5000, 10'000'000};

// Climbs while the next level is paid for, up to MAX_XP_LEVEL. Level 2 needs 100 and level 3 needs
// 300, so 250 gives level 2.
int GameData::GetMetaLevelForXP(std::int64_t metaXP) {
    int level = 1;
    while (level < MAX_XP_LEVEL && GetXPRequiredForLevel(level + 1) <= metaXP)
        ++level;
    return level;
}

std::int64_t GameData::GetXPRequiredForLevel(int level) {
    // Levels below 1 count as 1, which needs nothing. One level above the maximum is allowed, so
    // the end of the last level can still be asked for.
    const std::int64_t capped = std::clamp<std::int64_t>(level, 1, MAX_XP_LEVEL + 1);
    return 50 * capped * (capped - 1);
}

// The points for the single step to this level, not the sum of the steps before; an invalid level
// is logged and gives 0.
int GameData::GetNumberRequiredUpgradePointsForLevel(int level) const {
    if (IsInTable(UPGRADE_POINTS_TO_LEVEL, level)) return UPGRADE_POINTS_TO_LEVEL[static_cast<std::size_t>(level)];
    sharedGameManager.Log().Error(
        "GameData GetNumberRequiredUpgradePointsForLevel asked for points for level: {0} max level is: {1}", level,
        HighestIn(UPGRADE_POINTS_TO_LEVEL));
    return 0;
}

int GameData::GetNumberRequiredUpgradeCoinsForLevel(int level) const {
    if (IsInTable(UPGRADE_COINS_TO_LEVEL, level)) return UPGRADE_COINS_TO_LEVEL[static_cast<std::size_t>(level)];
    sharedGameManager.Log().Error(
        "GameData GetNumberRequiredUpgradeCoinsForLevel asked for coins for level: {0} max level is: {1}", level,
        HighestIn(UPGRADE_COINS_TO_LEVEL));
    return 0;
}

int GameData::GetTotalNumberRequiredUpgradePointsForLevel(int level) const {
    if (IsInTable(UPGRADE_POINTS_TO_LEVEL, level)) {
        // The end lies one behind `level`, so its own entry is included: level 4 gives 0 + 0 + 10
        // + 20 + 40 = 70.
        return std::accumulate(UPGRADE_POINTS_TO_LEVEL.begin(), UPGRADE_POINTS_TO_LEVEL.begin() + level + 1, 0);
    }
    sharedGameManager.Log().Error(
        "GameData GetTotalNumberRequiredUpgradePointsForLevel asked for points for level: {0} max level is: {1}", level,
        HighestIn(UPGRADE_POINTS_TO_LEVEL));
    return 0;
}

std::optional<GameData::UpgradeCost> GameData::GetUpgradeCost(int level) {
    // Levels 0 and 1 cost nothing to reach and the last entry is the bound, so only 2 to 10 have a
    // price. Level 5 costs 70 points and 150 coins.
    if (level < 2 || level >= HighestIn(UPGRADE_POINTS_TO_LEVEL)) return std::nullopt;
    return UpgradeCost{.points = UPGRADE_POINTS_TO_LEVEL[static_cast<std::size_t>(level)],
                       .coins = UPGRADE_COINS_TO_LEVEL[static_cast<std::size_t>(level)]};
}

int GameData::GetLevelFromSpentUpgradePoints(int spentPoints) {
    int total = 0;
    for (int level = 1; level < HighestIn(UPGRADE_POINTS_TO_LEVEL); ++level) {
        // `total` is now the sum needed for the next level. With 25 points spent, 10 is passed, 30
        // is not, and the answer is level 2.
        total += UPGRADE_POINTS_TO_LEVEL[static_cast<std::size_t>(level) + 1];
        if (spentPoints < total) return level;
    }
    return 1;
}

int GameData::GetRankForMedals(int medals) {
    for (std::size_t rank = 0; rank + 1 < numMedalsToRank.size(); ++rank) {
        // The lower bound belongs to the rank and the upper one to the next: 45 lies between 40
        // and 60 and gives rank 3. Negative medals fit nowhere and get rank 1 below.
        if (numMedalsToRank[rank] <= medals && medals < numMedalsToRank[rank + 1]) return static_cast<int>(rank);
    }
    return 1;
}

int GameData::GetMedalsRequiredForRank(int rank) const {
    if (IsInTable(numMedalsToRank, rank)) return numMedalsToRank[static_cast<std::size_t>(rank)];
    sharedGameManager.Log().Error("GameData GetMedalsRequiredForRank asked for medals for rank: {0} max rank is: {1}",
                                  rank, HighestIn(numMedalsToRank));
    return 0;
}

}  // namespace zandrel
