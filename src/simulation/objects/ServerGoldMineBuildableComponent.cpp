/*
 * Runs a mine in one of two ways, chosen at each half-second update. Either a countdown throws
 * gold loot on the ground around it, or the mine adds gold to its own GOLD statistic and pays its
 * owner through EarnForOwner. When damage brings it to zero health, the owner is charged for the
 * GOLD it holds.
 */
#include "simulation/objects/ServerGoldMineBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/math/KessMath.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

constexpr int TICKS_BETWEEN_DROPS = 12;  // half seconds
constexpr float TIME_OF_FASTER_DROPS = 120;
constexpr float GOLD_PER_DROP = 2;
constexpr float GOLD_SPAWN_DISTANCE = 2;

}  // namespace

void ServerGoldMineBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    goldLootTickTimer = TICKS_BETWEEN_DROPS;
}

void ServerGoldMineBuildableComponent::HalfSecondUpdate() {
    if (Shared().MinesDropGoldOverTime()) {
        if (--goldLootTickTimer > 0) return;
        const bool isFast = Zandrel().GetModeElapsedTime() >= TIME_OF_FASTER_DROPS;
        // The pace is chosen at a drop, so a wait already running keeps its length: 12 updates are
        // 6 seconds, 6 are 3.
        goldLootTickTimer = isFast ? TICKS_BETWEEN_DROPS / 2 : TICKS_BETWEEN_DROPS;
        DropGold();
    } else {
        const float gold = Data().chestGoldPerHalfSecond;
        Numbers().ChangeStatistic(StatisticType::GOLD, gold);
        EarnForOwner(static_cast<int>(gold));
    }
}

void ServerGoldMineBuildableComponent::DropGold() {
    // Picks a random direction on a circle of radius 2 around the mine's middle; angle 0 gives the
    // offset (2.5, 0.5).
    const auto angle = static_cast<float>(Shared().simpleRNG.GetUniform()) * KessMath::TWO_PI;
    // The mine covers four cells, and its position is the lower left one.
    const KessVec2 offset = KessMath::Polar(angle) * GOLD_SPAWN_DISTANCE + KessVec2{0.5F, 0.5F};
    Zandrel().objectManager->CreateLoot({{StatisticType::GOLD, GOLD_PER_DROP}}, Position() + offset);
}

void ServerGoldMineBuildableComponent::EarnForOwner(int gold) {
    // Owner 0 means that nobody owns the mine.
    if (ownerID == 0) return;
    const auto board =
        Shared().sharedLeaderBoardManager->ModifyScoreAndGenerateLeaderboardEventIfNecessary(ownerID, gold);
    if (board) Zandrel().networkManager->SendEventToAllPlayers(*board);
    // The score above changes even when the owner has no player component to hold the gold.
    if (const PlayerComponent* owner = Zandrel().GetPlayerComponent(ownerID)) {
        owner->objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(StatisticType::GOLD,
                                                                           static_cast<float>(gold));
    }
}

float ServerGoldMineBuildableComponent::HitForDamage(int /*attackerID*/, float damage) {
    if (!Data().CanGoldMinesBeDamaged()) return Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    const float health = LoseHealthAndGoAtZero(damage);
    // A mine holding 40 gold passes -40, which lowers both the owner's score and their gold.
    if (health == 0) EarnForOwner(-static_cast<int>(Numbers().GetStatisticValueIfExists(StatisticType::GOLD, 0)));
    return health;
}

}  // namespace zandrel
