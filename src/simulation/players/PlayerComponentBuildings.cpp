// What a player builds, and how it looks after that.

#include <algorithm>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/InteractionCompleteEvent.h"
#include "protocol/events/UpgradeObjectEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Measured between the two positions, not between edges; exactly 2 is still near enough. Repairs
// asked for through ConsumePlayerUpgradeObject obey it too.
constexpr float UPGRADE_DISTANCE = 2;

}  // namespace

int PlayerComponent::RemoveAllOwnedObjectsOfType(ObjectType type) {
    // UNINITIALIZED stands for no object, so nothing is looked up and the result is 0.
    const std::vector<ZandrelObject*>* group = type == ObjectType::UNINITIALIZED ? nullptr : GetOwnedObjects(type);
    if (!group) return 0;
    // Copied before the first removal, so that the loop does not depend on a group that may change
    // under it. The filter keeps objects of another type in the same group out of it.
    std::vector<ZandrelObject*> owned;
    std::copy_if(group->begin(), group->end(), std::back_inserter(owned),
                 [&](const ZandrelObject* object) { return object->objectType == type; });
    for (ZandrelObject* object : owned)
        Zandrel().objectManager->RemoveObjectFromScene(*object);
    return static_cast<int>(owned.size());
}

// --- Upgrades ------------------------------------------------------------------------------------------------------

void PlayerComponent::ConsumePlayerUpgradeObject(const UpgradeObjectEvent& event) {
    // One request serves two purposes: a damaged building is repaired, and only a whole one is
    // upgraded. An object that is already gone is ignored without a warning.
    ZandrelObject* object = Zandrel().GetServerObject(event.serverObjectID);
    if (!object) return;
    if (!Shared().ShouldObjectsBeUpgradeable()) {
        WarnOnce("PlayerComponent ConsumePlayerUpgradeObject game mode does not allow upgrades: {0}",
                 NameOf(Shared().currentGameMode));
        return;
    }
    ObjectNetworkHandler* building = object->networkHandler;
    if (KessVec2::Distance(gameObject->transform.position, object->transform.position) > UPGRADE_DISTANCE) return;
    if (!building || !Data().IsUpgradeable(object->objectType)) return;
    // An owner id of 0 counts as belonging to everybody, so any player near enough may repair or
    // upgrade such a building.
    const bool isMine = building->ownerID == actorNumber || building->ownerID == 0;
    // Without the test for NO_TEAM_ID, two players without a team would pass as team mates.
    const bool isOurs =
        building->teamID != SharedGameManager::NO_TEAM_ID && building->teamID == objectNetworkHandler->teamID;
    if (!isMine && !isOurs) return;

    SharedAbilityHandler& numbers = *building->sharedAbilityHandler;
    const int level = building->GetMetaLevel();
    // Full health is that of the building's current level, so a building has to be whole for its
    // level before it can rise to the next.
    if (numbers.GetStatisticValueIfExists(StatisticType::HEALTH, 0) <
        Data().GetStartHealthForObjectType(object->objectType, level)) {
        return RepairObjectIfNecessaryAndPossible(*object, *building);
    }
    if (numbers.baseMetaLevel >= Data().maxInBattleUpgradeLevel) return;  // nobody pays for nothing
    const std::vector<StatisticValue> costs = Data().GetUpgradeCostsFor(object->objectType, level);
    // An empty list of costs means that there is no upgrade, not that it is free.
    if (costs.empty() || !objectNetworkHandler->sharedAbilityHandler->CanAffordCosts(costs)) return;
    // Every check lies above this line, so payment and upgrade happen together or not at all.
    objectNetworkHandler->PayCosts(costs);
    numbers.UpgradeMetaLevel(1);
}

// --- Repairs -------------------------------------------------------------------------------------------------------

/// A damaged building and what its repair costs.
struct PlayerComponent::Repair {
    // Apart from the maximum these are references to what the caller holds, so a Repair must not
    // outlive the call that made it.
    ServerBuildableComponent& building;
    const SharedAbilityHandler& buildingNumbers;
    SharedAbilityHandler& payer;
    float maxHealth;
    const std::vector<StatisticValue>& costs;

    // Read afresh on each call, since the payment loop relies on seeing what RepairObject has just
    // changed.
    float Health() const { return buildingNumbers.GetStatisticValueIfExists(StatisticType::HEALTH, 0); }

    /// A share of the mana that it cost, for a share of its health.
    bool PayWithMana() const {
        const float fullCost = StatisticValueTools::GetStatisticValueByType(costs, StatisticType::MANA);
        // With 150 of 200 health and a full cost of 40 mana, 50 / 200 * 40 = 10 is required. A
        // player with only 4 mana spends those and restores 200 * 4 / 40 = 20 health.
        const float required = (maxHealth - Health()) / maxHealth * fullCost;
        const float available = payer.GetStatisticValueIfExists(StatisticType::MANA, 0);
        // A building without a mana cost requires 0 and stops here, which also keeps the division
        // by the full cost below from dividing by zero.
        if (!(required > 0) || !(available > 0)) return false;
        const float spent = std::min(required, available);
        payer.ChangeStatistic(StatisticType::MANA, -spent);
        building.RepairObject(maxHealth * spent / fullCost, maxHealth);
        return true;
    }

    /// One unit of each resource in turn, until it is whole or the player has no more.
    bool PayWithResources(float discount) const {
        int total = 0;
        for (const StatisticValue& cost : costs)
            total += RoundHalfToEven(cost.value);
        // Costs of 10 and 5 with a discount of 0.25 give 0.75 * 15 = 11.25, rounded up to 12
        // units. Each unit then restores a twelfth of the maximum health.
        const int units = SharedMathExtensions::CeilToInt((1 - discount) * static_cast<float>(total));
        // Nothing to pay means no repair, and it would also make the share per unit a division by
        // zero.
        if (units < 1) return false;
        std::vector<int> paidOf(costs.size());
        int paid = 0;
        for (bool goesOn = true; goesOn && paid < units && Health() < maxHealth;) {
            // Set again only by a payment, so a round in which no resource can pay ends the loop
            // instead of repeating it for ever.
            goesOn = false;
            for (std::size_t place = 0; place < costs.size(); ++place) {
                const StatisticValue& cost = costs[place];
                const bool canPay = payer.GetStatisticValueIfExists(cost.statisticType, 0) > 0;
                // No resource is asked for more once its own cost is reached. With costs of 10 and
                // 5 and 12 units from zero health, five rounds take one of each and two more take
                // only the first: 7 and 5.
                if (!canPay || static_cast<float>(paidOf[place]) >= cost.value) continue;
                payer.ChangeStatistic(cost.statisticType, -1);
                building.RepairObject(maxHealth / static_cast<float>(units), maxHealth);
                ++paidOf[place];
                ++paid;
                goesOn = true;
            }
        }
        return paid > 0;
    }
};

void PlayerComponent::RepairObjectIfNecessaryAndPossible(ZandrelObject& object, ObjectNetworkHandler& handler) {
    auto* building = object.GetComponent<ServerBuildableComponent>();
    const float maxHealth = Data().GetStartHealthForObjectType(object.objectType, handler.GetMetaLevel());
    // The price is that of the ability that the building came from, not an upgrade price.
    const std::vector<StatisticValue>* costs = Data().abilityCosts.Find(handler.sourceAbility);
    if (!building || !costs || maxHealth <= 0) return;
    const Repair repair{*building, *handler.sharedAbilityHandler, *objectNetworkHandler->sharedAbilityHandler,
                        maxHealth, *costs};
    // Tested before any payment, because callers other than the upgrade request may come with a
    // whole building.
    if (!(repair.Health() < maxHealth)) return;
    if (Data().manaResourceOnly) {
        if (!repair.PayWithMana()) return;
        objectNetworkHandler->OverrideSendManaNextUpdate();
    } else if (!repair.PayWithResources(Data().discountToRepair)) {
        return;
    }
    // Reached only after something was paid, even if the building is not whole yet. Those who see
    // the building are told, wherever the player stands.
    Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(
        InteractionCompleteEvent{gameObject->serverObjectID, object.serverObjectID}, object.transform.position);
}

// --- Counting ------------------------------------------------------------------------------------------------------

void PlayerComponent::HandleSuccessfulObjectBuild() {
    objectNetworkHandler->InformPlayerIfNecessary(gameObject->serverObjectID, true);
    IncrementNumItemsBuilt();
}

void PlayerComponent::IncrementNumItemsBuilt() {
    // The count rises for a spectator as well; only its publication in RefreshNumBuilds is held
    // back.
    ++numItemsBuilt;
    RefreshNumBuilds();
}

void PlayerComponent::RefreshNumBuilds() {
    if (sharedPlayerComponent->IsSpectator()) return;
    // Totals are set and not added, so calling this again changes nothing. The leaderboard takes
    // 16 bits, while the match result keeps the full number.
    Shared().sharedLeaderBoardManager->SetNumBuilt(static_cast<std::uint16_t>(actorNumber),
                                                   static_cast<std::uint16_t>(numItemsBuilt));
    sharedPlayerComponent->sharedPlayerData.playerMatchResult.numItemsBuilt = numItemsBuilt;
}

void PlayerComponent::DestroyOwnedObjectsOverLimitByType(ObjectType type) {
    const std::vector<ZandrelObject*>* group = GetOwnedObjects(type);
    const int limit = Data().GetOwnedLimitForType(type);
    // A limit of 0 means no limit, not that nothing may be owned.
    if (!group || limit == 0) return;
    const int surplus = static_cast<int>(group->size()) - limit;
    if (surplus <= 0) return;
    // Removal starts at the front of the group: with 7 objects and a limit of 5, the first 2 go.
    // They are copied first, as the group may change with each removal.
    const std::vector<ZandrelObject*> oldest(group->begin(), group->begin() + surplus);
    for (ZandrelObject* object : oldest)
        Zandrel().objectManager->RemoveObjectFromScene(*object);
}

}  // namespace zandrel
