/*
 * Hands the statistics stored on a loot object to the player who walks over it, or to their whole
 * team where loot is shared. OnLootSensorTrigger takes a snapshot of them, and AwardLootToPlayer
 * runs once for a receiver: it raises the numbers, scores gold through ScoreGold and lets power
 * orbs heal through UsePowerOrbs. The receiver gets the values, while the leaderboard is scored
 * under the collector's ID. Loot that nobody takes is removed by HalfSecondUpdate.
 */
#include "simulation/objects/ServerLootBuildableComponent.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int LOOT_LIFETIME = 120;  // half seconds
constexpr float LOOT_PICKUP_RADIUS = 1;

}  // namespace

void ServerLootBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    lootTimer = 0;
}

void ServerLootBuildableComponent::AfterSpawn() {
    ListenToSensor(LOOT_PICKUP_RADIUS, [this](PhysicsComponent& visitor, int) { OnLootSensorTrigger(visitor); });
}

void ServerLootBuildableComponent::HalfSecondUpdate() {
    // Removal comes on update 121, a little over a minute after the spawn.
    if (lootTimer >= LOOT_LIFETIME) return RemoveBuildableObjectFromScene();
    ++lootTimer;
}

void ServerLootBuildableComponent::OnLootSensorTrigger(PhysicsComponent& visitor) {
    PlayerComponent* collector = visitor.playerComponent;
    if (!collector || !Zandrel().CanPickupLoot() || !visitor.IsPlayerType()) return;
    std::vector<StatisticValue> loot = Numbers().GetCurrentStatisticsToSend(Zandrel().serverTime, false);
    // Every object has this one; it is nothing to collect.
    std::erase_if(loot, [](const StatisticValue& statistic) {
        return statistic.statisticType == StatisticType::VISIBLE_RECENTLY_TIMER;
    });
    if (loot.empty()) {
        Log().Warn("ServerLootBuildableComponent Empty loot object picked up by player with ID: {0} objectType: {1}",
                   visitor.GetServerID(), NameOf(Type()));
        return;
    }
    const std::vector<PlayerComponent*>* team = nullptr;
    if (Shared().ShouldLootBeCollectedForTeammates()) {
        // Without a team list the loot goes to the collector alone, as when loot is not shared.
        team = Zandrel().serverTeamManager->GetPlayersOnTeam(collector->objectNetworkHandler->teamID);
    }
    // Shared loot counts as taken even if the whole team is at the limit; alone, the collector has
    // to gain something.
    bool isTaken = team != nullptr;
    if (team) {
        // Loops over a copy, so that the team list may change while awards are handed out.
        for (PlayerComponent* member : std::vector(*team))
            AwardLootToPlayer(*member, *collector, loot);
    } else {
        isTaken = AwardLootToPlayer(*collector, *collector, loot);
    }
    if (isTaken) GiveTo(*collector);
}

bool ServerLootBuildableComponent::AwardLootToPlayer(PlayerComponent& receiver, const PlayerComponent& collector,
                                                     const std::vector<StatisticValue>& loot) {
    bool statChanged = false;
    for (const StatisticValue& statistic : loot) {
        // The |= has no short circuit, so later entries are awarded even after an earlier one has
        // succeeded.
        statChanged |= AwardLootStatToPlayer(receiver, statistic);
        if (statistic.statisticType == StatisticType::GOLD && statChanged) {
            ScoreGold(receiver, collector, static_cast<int>(statistic.value));
        } else if (statistic.statisticType == StatisticType::POWER_ORBS) {
            UsePowerOrbs(receiver, statistic.value);
        }
    }
    return statChanged;
}

bool ServerLootBuildableComponent::AwardLootStatToPlayer(PlayerComponent& receiver, const StatisticValue& statistic) {
    SharedAbilityHandler& numbers = *receiver.objectNetworkHandler->sharedAbilityHandler;
    const float* limit = Data().playerMaxResourceStats.Find(statistic.statisticType);
    // Compares what the receiver has before the award: with a limit of 100, 99 still gets the full
    // amount added and 100 gets none. A statistic without a limit is accepted at once.
    if (limit && numbers.GetStatisticValueIfExists(statistic.statisticType, 0) >= *limit) return false;
    numbers.ChangeStatistic(statistic.statisticType, statistic.value);
    return true;
}

void ServerLootBuildableComponent::ScoreGold(PlayerComponent& receiver, const PlayerComponent& collector, int gold) {
    NetworkManager& network = *Zandrel().networkManager;
    const auto board = Shared().sharedLeaderBoardManager->ModifyScoreAndGenerateLeaderboardEventIfNecessary(
        collector.gameObject->serverObjectID, gold);
    if (board) network.SendEventToAllPlayers(*board);
    if (const auto teams = Shared().TeamPlayerEarnedGold(gold)) network.SendEventToAllPlayers(*teams);
    // Gold taken outside PLAYING still scores above but is left out of the match results.
    if (Shared().currentGameState != NetworkGameState::PLAYING) return;

    const auto count = [gold](const PlayerComponent& player) {
        player.sharedPlayerComponent->sharedPlayerData.playerMatchResult.numGoldCollected += gold;
    };
    count(receiver);
    const std::uint16_t teamID = receiver.objectNetworkHandler->teamID;
    if (!Shared().TeamsScoreGoldEarned() || teamID == SharedGameManager::NO_TEAM_ID) return;
    if (const auto* team = Zandrel().serverTeamManager->GetPlayersOnTeam(teamID)) {
        for (const PlayerComponent* member : *team) {
            // The receiver has been counted above.
            if (member != &receiver) count(*member);
        }
    }
}

void ServerLootBuildableComponent::UsePowerOrbs(PlayerComponent& receiver, float orbs) {
    ObjectNetworkHandler& handler = *receiver.objectNetworkHandler;
    SharedAbilityHandler& numbers = *handler.sharedAbilityHandler;
    // Orbs accepted by AwardLootStatToPlayer are already in this number. The level is updated
    // first because full health is looked up from it.
    handler.UpdateMetaLevelIfNecessary(
        static_cast<int>(numbers.GetStatisticValueIfExists(StatisticType::POWER_ORBS, 0)));
    const float fullHealth =
        Data().GetStartHealthForObjectType(receiver.gameObject->objectType, handler.GetMetaLevel());
    const float missing = fullHealth - numbers.GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    // With 80 healing an orb, 2 orbs offer 160; at 900 of 1000 health that is cut to the missing
    // 100.
    const float healing = std::min(Data().powerOrbHpHealing * orbs, missing);
    // Health above the full value makes the missing part negative, which would take health away.
    if (healing > 0) numbers.ChangeStatisticIfExists(StatisticType::HEALTH, healing);
}

}  // namespace zandrel
