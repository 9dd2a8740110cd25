/*
 * Carries what placed objects have in common from entering the scene to leaving it: their place in
 * the grids, their owner, their health and what they leave behind. OnAddedToScene fetches the
 * components, resets the state, enters the map and then sets the owner; OnDespawn undoes this and
 * pays out loot or a refund. In between, derived kinds use the protected helpers to react to hits
 * and visitors. Most helpers read through objectNetworkHandler or physicsComponent without a
 * check, so they need Awake to have run on an object that has these.
 */
#include "simulation/objects/ServerBuildableComponent.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/InteractionCompleteEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/configuration/TerrainType.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/SensorComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Ground that a piece of terrain covers rather than stands on.
bool IsCover(ObjectType type) {
    // When one of these goes, LeaveMap puts TILE_1 in its cell.
    return type == ObjectType::CASTLE_FLOOR || type == ObjectType::TALL_GRASS || type == ObjectType::WATER;
}

bool IsTerrainCell(ObjectType type) {
    return IsCover(type) || type == ObjectType::NO_BUILD_BLUE || type == ObjectType::NO_BUILD_RED;
}

/// A whole number of at least 1.
float ShareOf(float cost, double fraction) {
    // Halves go to the even number: half of 5 is 2.5 and gives 2. A tenth of 3 rounds to 0 and is
    // raised to 1.
    return static_cast<float>(std::max(RoundHalfToEven(fraction * static_cast<double>(cost)), 1));
}

}  // namespace

// --- A life --------------------------------------------------------------------------------------------------------

void ServerBuildableComponent::OnSpawn() {
    teamID = gameObject->teamID;
}

void ServerBuildableComponent::Awake() {
    physicsComponent = gameObject->physics;
    objectNetworkHandler = gameObject->networkHandler;
}

void ServerBuildableComponent::OnAddedToScene() {
    // Comes first because the steps below already use the component pointers.
    Awake();
    OnSpawnOld();
    // The owner is not known yet here: ResetState has cleared it and SetOwnerID follows, so a kind
    // must not rely on ownerID in AfterSpawn itself.
    AfterSpawn();
    // Objects without a creation event belong to nobody, which is owner 0.
    const std::uint16_t owner = gameObject->creationEvent ? gameObject->creationEvent->ownerID : std::uint16_t{0};
    SetOwnerID(owner, Zandrel().GetPlayerComponent(owner));
}

void ServerBuildableComponent::OnSpawnOld() {
    // Virtual, so a kind's own values are ready before AfterSpawn and SetOwnerID.
    ResetState();
    if (IsOnMap()) EnterMap();
}

void ServerBuildableComponent::ResetState() {
    teamID = 0;
    ownerID = 0;
    ownerPC = nullptr;
}

void ServerBuildableComponent::SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent) {
    ownerID = newID;
    ownerPC = ownerPlayerComponent;
}

void ServerBuildableComponent::OnDespawn() {
    // Ended first, so no visitor can trigger an object that is being taken apart.
    triggered.End();
    untriggered.End();
    // The cell is given up before loot is created on the same position.
    if (IsOnMap()) LeaveMap();
    LeaveSomethingBehind();
    // While the whole state changes, single deletions are not announced.
    if (!Zandrel().changingState && objectNetworkHandler) {
        objectNetworkHandler->SendDeletionEvent(DeleteObjectEvent{gameObject->serverObjectID, Zandrel().serverTime});
    }
}

void ServerBuildableComponent::RemoveBuildableObjectFromScene() {
    Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
}

// --- The map -------------------------------------------------------------------------------------------------------

bool ServerBuildableComponent::IsOnMap() const {
    return Data().IsTerrainObjectType(Type()) || Data().IsGameGridObjectType(Type());
}

void ServerBuildableComponent::EnterMap() {
    GridManager& grids = *Shared().gridManager;
    Zandrel().SetLightingOpacityForAllPlayersAtPosition(Position(), Data().IsObjectTypeOpaque(Type()));
    // Ordinary objects are entered under their ID. Terrain is only a value in its own grid, one
    // for each cell.
    if (!IsTerrainCell(Type())) return grids.AddObjectPositionToGrid(gameObject->serverObjectID, Type(), Position());
    grids.terrainGrid.Set(Position(), static_cast<std::uint16_t>(GameData::GetTerrainTypeFromObjectType(Type())));
    if (Type() == ObjectType::CASTLE_FLOOR) Zandrel().SetShowFogForAllPlayersAtPosition(Position(), true);
}

void ServerBuildableComponent::LeaveMap() {
    GridManager& grids = *Shared().gridManager;
    Zandrel().SetLightingOpacityForAllPlayersAtPosition(Position(), false);
    if (IsCover(Type())) {
        // What the cell held before was overwritten in EnterMap, so the ground becomes TILE_1
        // whatever it was.
        grids.terrainGrid.Set(Position(), static_cast<std::uint16_t>(TerrainType::TILE_1));
    } else {
        grids.RemoveObjectPositionFromGrid(gameObject->serverObjectID, Type(), Position());
    }
    if (Type() == ObjectType::CASTLE_FLOOR) Zandrel().SetShowFogForAllPlayersAtPosition(Position(), false);
}

// --- Loot and refunds ----------------------------------------------------------------------------------------------

void ServerBuildableComponent::LeaveSomethingBehind() {
    const bool isCollectable = Type() == ObjectType::LOOT || Data().IsDroppedItem(Type());
    // Collectables and terrain leave nothing, and a change of state must not scatter loot over the
    // arena.
    if (isCollectable || Data().IsTerrainObjectType(Type()) || Zandrel().changingState) return;
    if (ownerID == 0) {
        // Things of nobody drop loot, except for this one kind.
        if (Type() != ObjectType::PICKUP_TRIDENT) CreateBuildableLoot();
        return;
    }
    PlayerComponent* owner = Zandrel().GetPlayerComponent(ownerID);
    // An owner who has left or is not alive gets no refund, and no loot appears either.
    if (!owner || owner->sharedPlayerComponent->playerState != PlayerState::ALIVE) return;
    // In defense mode the owner is paid directly; in other modes the loot lies on the ground for
    // whoever comes.
    if (Shared().IsDefenseMode()) {
        RefundBuildCostToOwner(*owner);
    } else {
        CreateBuildableLoot();
    }
}

void ServerBuildableComponent::CreateBuildableLoot() {
    const NetworkGameState state = Shared().currentGameState;
    // Loot appears only while players can still move about and use it.
    if (state != NetworkGameState::WAITING_FOR_PLAYERS && state != NetworkGameState::PLAYING) return;
    ServerObjectManager& objects = *Zandrel().objectManager;
    if (Type() == ObjectType::GOLDMINE && Data().CanGoldMinesBeDamaged()) {
        // A mine gives the gold it holds instead of a share of its cost, and at least 1 even when
        // it is empty.
        const float gold = std::max(Numbers().GetStatisticValueIfExists(StatisticType::GOLD, 0), 1.0F);
        return objects.CreateLoot({{StatisticType::GOLD, gold}}, Position());
    }
    const auto* costs = objectNetworkHandler ? Data().abilityCosts.Find(objectNetworkHandler->sourceAbility) : nullptr;
    // Objects that no ability with a known cost has made drop nothing.
    if (!costs) return;
    for (const StatisticValue& cost : *costs) {
        // A cost in mana ends the method, not just this turn of the loop; costs listed before it
        // have already dropped.
        if (cost.statisticType == StatisticType::MANA) return;
        // Drawn for each cost separately, so the shares differ: a cost of 10 with 0.37 drops 4.
        const double fraction = Shared().simpleRNG.GetUniform();
        objects.CreateLoot({{cost.statisticType, ShareOf(cost.value, fraction)}}, Position());
    }
}

void ServerBuildableComponent::RefundBuildCostToOwner(PlayerComponent& owner) {
    const auto* costs = objectNetworkHandler ? Data().abilityCosts.Find(objectNetworkHandler->sourceAbility) : nullptr;
    // Also covers a missing network handler, which Numbers and StartHealth below could not do
    // without.
    if (!costs) return;
    const float health = Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    // RepairObject takes its maximum from the caller, so health may lie above the start value;
    // clamping keeps the refund from exceeding the cost. With 75 of 100 health, a cost of 10 gives
    // 7.5, rounded to 8, and at 0 health 1 still comes back.
    const auto fraction = static_cast<double>(KessMath::Clamp01(health / StartHealth()));
    for (const StatisticValue& cost : *costs) {
        if (cost.statisticType == StatisticType::MANA) return;
        owner.objectNetworkHandler->sharedAbilityHandler->ChangeStatistic(cost.statisticType,
                                                                          ShareOf(cost.value, fraction));
    }
}

// --- Health --------------------------------------------------------------------------------------------------------

void ServerBuildableComponent::RepairObject(float healthIncrease, float maxHealth) {
    const float health = Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    // At full health nothing is written. Otherwise the sum stops at the maximum: 90 plus 20 with a
    // limit of 100 gives 100.
    if (health != maxHealth) {
        Numbers().SetStatisticValue(StatisticType::HEALTH, std::min(health + healthIncrease, maxHealth));
    }
}

float ServerBuildableComponent::LoseHealth(float damage) {
    // The value is added as it is, so a loss has to come in as a negative number.
    return Numbers().ChangeStatistic(StatisticType::HEALTH, damage);
}

float ServerBuildableComponent::LoseHealthAndGoAtZero(float damage) {
    const float health = LoseHealth(damage);
    // Tests for exactly 0 and so depends on ChangeStatistic stopping there; a health below 0 would
    // leave the object in place.
    if (health == 0) RemoveBuildableObjectFromScene();
    return health;
}

// --- Tools of the kinds --------------------------------------------------------------------------------------------

SharedAbilityHandler& ServerBuildableComponent::Numbers() const {
    return *objectNetworkHandler->sharedAbilityHandler;
}

ObjectType ServerBuildableComponent::Type() const {
    return gameObject->objectType;
}

KessVec2 ServerBuildableComponent::Position() const {
    return gameObject->transform.position;
}

float ServerBuildableComponent::StartStatistic(StatisticType statistic) const {
    return Data().GetStartStatisticForObjectType(Type(), statistic);
}

float ServerBuildableComponent::StartHealth() const {
    return Data().GetStartHealthForObjectType(Type(), objectNetworkHandler->GetMetaLevel());
}

// Needs the physics component from Awake, so AfterSpawn is the earliest place for it. Both
// subscriptions are kept in members, which is how OnDespawn can end them.
void ServerBuildableComponent::ListenToSensor(float radius, Visit onTriggered, Visit onUntriggered) {
    SensorComponent* sensor = physicsComponent ? physicsComponent->sensorComponent : nullptr;
    // The object stays in the scene but reacts to nobody; the log says which of the two parts is
    // absent.
    if (!sensor) {
        Log().Error("OnSpawnOld() {0} is null!",
                    physicsComponent ? "physicsComponent.sensorComponent" : "physicsComponent");
        return;
    }
    sensor->SetSensorParameters(true, radius);
    triggered = sensor->triggeredEvent.Subscribe(std::move(onTriggered));
    if (onUntriggered) untriggered = sensor->untriggeredEvent.Subscribe(std::move(onUntriggered));
}

bool ServerBuildableComponent::IsFriend(const PhysicsComponent& visitor) const {
    const int team = visitor.GetTeamID();
    // Two objects without a team share the same team ID and would otherwise count as friends.
    if (team != SharedGameManager::NO_TEAM_ID && team == objectNetworkHandler->teamID) return true;
    const int owner = visitor.objectNetworkHandler ? visitor.objectNetworkHandler->ownerID : 0;
    // The first comparison finds the owner in person, the second anything that belongs to the same
    // owner.
    return objectNetworkHandler->ownerID == visitor.GetServerID() || objectNetworkHandler->ownerID == owner;
}

void ServerBuildableComponent::LetBulletsPass(bool pass) {
    // The two flags are kept opposite, so a bullet is either stopped or let through.
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_OBSTACLE, !pass);
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, pass);
}

void ServerBuildableComponent::MakePassable() {
    // The old body goes first; left in place, it would go on blocking beside the new trigger.
    physicsComponent->RemoveBody();
    physicsComponent->AddDynamicSquareTrigger(Position(), gameObject->transform.rotation);
    // Set after the swap, when the new body is there.
    LetBulletsPass(true);
}

void ServerBuildableComponent::MakeSolid() {
    physicsComponent->RemoveBody();
    physicsComponent->AddSquareBody(Position(), gameObject->transform.rotation);
    physicsComponent->CalculateFilterParameters();
}

void ServerBuildableComponent::Explode() {
    Zandrel().damageManager->PerformAOEDamageOnObjectsInRange(*physicsComponent, ownerID, teamID, true, 0);
}

void ServerBuildableComponent::Poison(ObjectNetworkHandler& victim) {
    // Strength comes from the kind's start value and grows with the level: 4 with a modifier of
    // 1.5 gives 6. The duration is read from the object's current statistics instead.
    const float damage = StartStatistic(StatisticType::POISONING_DAMAGE) *
                         Data().GetStatModifierForLevel(objectNetworkHandler->GetMetaLevel());
    Zandrel().abilityEffectManager->PoisonPlayerOrAI(victim, ownerID, physicsComponent,
                                                     Numbers().GetStatisticValue(StatisticType::POISONING_TIME), damage,
                                                     objectNetworkHandler->sourceAbility);
}

void ServerBuildableComponent::ShowItself() {
    Numbers().NotifyOfVisibilityCausingEvent(Zandrel().serverTime);
}

void ServerBuildableComponent::GiveTo(const PlayerComponent& collector) {
    const std::uint16_t collectorID = collector.gameObject->serverObjectID;
    // The collector has to know the object before the event below refers to its ID.
    objectNetworkHandler->InformPlayerIfNecessary(collectorID, false);
    collector.serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(
        InteractionCompleteEvent{collectorID, gameObject->serverObjectID});
    // Last, because the steps above still need the object and its handler.
    RemoveBuildableObjectFromScene();
}

}  // namespace zandrel
