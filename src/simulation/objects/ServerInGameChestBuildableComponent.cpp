/*
 * Runs a chest from spawn through breaking to refilling. The component data gives protection and
 * the item bonus, OnSpawnOld takes the items from the creation event, and AfterSpawn works out the
 * loot from chest type and game mode. The hit that brings health to 0 calls Break, which spills
 * both, opens the way and sets the refill time. HalfSecondUpdate then counts down to
 * RegenerateChest, which makes the chest whole with new items and the same loot.
 */
#include "simulation/objects/ServerInGameChestBuildableComponent.h"

#include <array>

#include "ComponentData.pb.h"

#include "protocol/events/CreateObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

struct ChestLoot {
    float gold;
    float powerOrbs;
};

ChestLoot LootOf(ObjectType chest) {
    switch (chest) {
        case ObjectType::INGAME_CHEST_RARE:
            return {5, 2};
        case ObjectType::INGAME_CHEST_EPIC:
        case ObjectType::INGAME_CHEST_LEGENDARY:
        case ObjectType::INGAME_CHEST_MYTHIC:
            return {10, 3};
        case ObjectType::INGAME_CHEST_AIRDROP:
            return {20, 6};
        default:
            return {2, 1};
    }
}

/// Where the items fall. No offset means anywhere near.
constexpr KessVec2 AT_THE_CHEST{0.001F, 0.001F};
// A fifth item and those after it get a zero offset. The chest's own place is a hair off zero so
// that it is not taken for that.
constexpr std::array<KessVec2, 4> PLACES_OF_ITEMS{KessVec2{1, 1}, KessVec2{1, 0}, KessVec2{0, 1}, AT_THE_CHEST};

// Rolls run from 1 to 10: half give level 1, three in ten level 5 and two in ten level 10. With
// the bonus of 5 they run from 6 to 15, so level 1 drops out and seven in ten give level 10.
int LevelOfRoll(int roll) {
    if (roll < 6) return 1;
    return roll < 9 ? 5 : 10;
}

}  // namespace

void ServerInGameChestBuildableComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    protectionTime = data.ingamechestcomponent().protectiontime();
    hasFourLoot = data.ingamechestcomponent().hasfourloot();
}

void ServerInGameChestBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    subItems = gameObject->creationEvent->subItems;
    isBroken = false;
    timeToRegenerateInSeconds = 0;
    spawnServerTime = Zandrel().serverTime;
}

void ServerInGameChestBuildableComponent::AfterSpawn() {
    const ChestLoot loot = LootOf(Type());
    lootStatistics.clear();
    if (Shared().IsDefenseMode()) lootStatistics.push_back({StatisticType::GOLD, loot.gold});
    if (Shared().UsePowerOrbs()) lootStatistics.push_back({StatisticType::POWER_ORBS, loot.powerOrbs});
}

void ServerInGameChestBuildableComponent::OnDespawn() {
    ServerBuildableComponent::OnDespawn();
    subItems.clear();
    lootStatistics.clear();
}

bool ServerInGameChestBuildableComponent::IsProtected() const {
    // Counted from the spawn; a protection time of 0 turns it off.
    return protectionTime > 0 && Zandrel().serverTime - spawnServerTime < protectionTime;
}

float ServerInGameChestBuildableComponent::HitForDamage(int attackerID, float damage) {
    if (IsProtected()) return Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    const float health = LoseHealth(damage);
    // isBroken keeps hits on a chest at 0 health from spilling it again.
    if (health == 0 && !isBroken) Break(attackerID);
    return health;
}

void ServerInGameChestBuildableComponent::Break(int attackerID) {
    isBroken = true;
    SpillLoot();
    SpillItems();
    MakePassable();
    // With 0 here HalfSecondUpdate has nothing to count and the chest stays broken.
    timeToRegenerateInSeconds = Data().regenerateChestSeconds;
    if (Shared().currentGameState == NetworkGameState::PLAYING) CreditBreaker(attackerID);
}

// Power orbs fall one by one, so that several players can take some.
void ServerInGameChestBuildableComponent::SpillLoot() {
    if (lootStatistics.empty()) return;
    // Works on a copy, since the list serves again after a refill.
    std::vector<StatisticValue> loot = lootStatistics;
    int copies = 1;
    // Orbs are in front when the mode adds no gold: an epic chest then drops 3 loot objects of 1
    // orb. With gold in front it drops one object with 10 gold and 3 orbs.
    if (loot.front().statisticType == StatisticType::POWER_ORBS) {
        copies = static_cast<int>(loot.front().value);
        loot.front().value = 1;
    }
    Zandrel().objectManager->CreateCopiesOfLoot(loot, Position(), copies);
}

void ServerInGameChestBuildableComponent::SpillItems() {
    if (!Shared().ShouldAbilitiesExistInGame()) return;
    constexpr int BONUS_OF_FOUR_LOOT = 5;
    const ConfigurationManager& configuration = *Shared().configurationManager;
    for (std::size_t place = 0; place < subItems.size(); ++place) {
        const int roll = Shared().simpleRNG.GetIntFromInclusiveRange(1, 10) + (hasFourLoot ? BONUS_OF_FOUR_LOOT : 0);
        KessVec2 offset = place < PLACES_OF_ITEMS.size() ? PLACES_OF_ITEMS[place] : KessVec2::ZERO;
        if (subItems.size() == 1) offset = AT_THE_CHEST;
        Zandrel().objectManager->CreateDroppedItem(
            subItems[place], Position(), offset, LevelOfRoll(roll),
            Data().GetNumUsesForAbility(configuration.GetAbilityType(subItems[place])));
    }
}

void ServerInGameChestBuildableComponent::CreditBreaker(int attackerID) {
    PlayerComponent* breaker = Zandrel().GetPlayerComponent(attackerID);
    const auto id = static_cast<std::uint16_t>(attackerID);
    // The attacker may be an object rather than a player; then its owner gets the credit, if there
    // is one.
    if (!breaker) {
        const ObjectNetworkHandler* tool = Zandrel().GetObjectNetworkHandlerForObjectID(id);
        if (tool) breaker = Zandrel().GetPlayerComponent(tool->ownerID);
    }
    if (breaker) ++breaker->sharedPlayerComponent->sharedPlayerData.playerMatchResult.numCratesOpened;
}

void ServerInGameChestBuildableComponent::HalfSecondUpdate() {
    if (timeToRegenerateInSeconds <= 0) return;
    timeToRegenerateInSeconds -= 0.5F;
    // Steps of half a second round the wait up: 1.2 goes to 0.7, 0.2, -0.3 and refills on the
    // third update.
    if (timeToRegenerateInSeconds <= 0) RegenerateChest();
}

void ServerInGameChestBuildableComponent::RegenerateChest() {
    isBroken = false;
    timeToRegenerateInSeconds = 0;
    Numbers().SetStatisticValue(StatisticType::HEALTH, StartStatistic(StatisticType::HEALTH));
    subItems = Data().GetRandomContentForInGameChest(Type());
    MakeSolid();
}

}  // namespace zandrel
