/*
 * Keeps a set of living creatures topped up to maxSpawn, one at a time. HalfSecondUpdate advances
 * the timer and calls Spawn when it has run out; AddSpawnedAI stops the timer when the set is
 * full, and RemoveSpawnedAI starts it again when a place falls free. Creatures and generator refer
 * to each other, so SetAIGenerator and the set must be changed together. When a generator leaves,
 * its creatures pass to siblings with room or stay free until a new generator of their owner
 * catches them.
 */
#include "simulation/objects/ServerAIGeneratorBuildableComponent.h"

#include <limits>

#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void ServerAIGeneratorBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    spawnedAIServerObjectIDs.clear();
    spawnTimer = 0;
    spawnTimerStarted = false;
    // A missing statistic reads as -1. For maxSpawn that means full from the start, so nothing
    // spawns; for lifetime it means no decay.
    spawnCooldownInSeconds = StartStatistic(StatisticType::SPAWN_TIMER);
    maxSpawn = StartStatistic(StatisticType::SPAWN_CAP);
    lifetime = StartStatistic(StatisticType::LIFETIME);
    spawnAIType = GameData::GetSpawnedObjectTypeFromGenerator(Type());
}

void ServerAIGeneratorBuildableComponent::SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent) {
    ServerBuildableComponent::SetOwnerID(newID, ownerPlayerComponent);
    // Needs the owner set just above, and the type and limit that ResetState has read before.
    CatchFreeAgents();
}

// The owner's creatures that have lost their generator come here.
void ServerAIGeneratorBuildableComponent::CatchFreeAgents() {
    if (const auto* owned = ownerPC ? ownerPC->GetOwnedObjects(spawnAIType) : nullptr) {
        for (ZandrelObject* object : *owned) {
            if (IsFull()) break;
            // Creatures that already have a generator stay with it, so none is counted twice.
            if (object->objectType != spawnAIType || !object->ai || object->ai->GetAIGenerator()) continue;
            object->ai->SetAIGenerator(this);
            AddSpawnedAI(object->serverObjectID);
        }
    }
    if (IsFull()) return;
    spawnTimerStarted = true;
    // The timer starts halfway: with a cooldown of 10 it goes from 10 to 20 in ten updates and the
    // next one spawns, so the first creature comes sooner than later ones, which start from 0.
    spawnTimer = spawnCooldownInSeconds;
}

void ServerAIGeneratorBuildableComponent::AddSpawnedAI(int serverObjectID) {
    // A known ID changes nothing, and the timer stops only when this creature took the last place.
    if (!spawnedAIServerObjectIDs.insert(serverObjectID).second || !IsFull()) return;
    spawnTimerStarted = false;
    spawnTimer = 0;
}

void ServerAIGeneratorBuildableComponent::RemoveSpawnedAI(int serverObjectID) {
    // A running timer keeps its progress when another creature is lost; only a generator that was
    // full begins a whole new cooldown.
    if (spawnedAIServerObjectIDs.erase(serverObjectID) == 0 || spawnTimerStarted) return;
    spawnTimerStarted = true;
    spawnTimer = 0;
}

std::vector<int> ServerAIGeneratorBuildableComponent::GetSpawnedAIServerIDs() const {
    // A copy, so a caller can walk through it while the set changes.
    return {spawnedAIServerObjectIDs.begin(), spawnedAIServerObjectIDs.end()};
}

float ServerAIGeneratorBuildableComponent::HitForDamage(int /*attackerID*/, float damage) {
    // Without an owner it takes no damage and just reports its health.
    if (ownerID != 0) return LoseHealthAndGoAtZero(damage);
    return Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0);
}

void ServerAIGeneratorBuildableComponent::HalfSecondUpdate() {
    // Damage is a signed change, so decay is negative: 200 health and a lifetime of 50 lose 2 per
    // update and reach 0 after 100 updates, which is 50 seconds.
    if (ownerID != 0 && lifetime > 0) HitForDamage(0, -StartHealth() * 0.5F / lifetime);
    if (!spawnTimerStarted) return;
    // The timer counts half seconds, hence twice the cooldown.
    if (spawnTimer < 2 * spawnCooldownInSeconds) {
        ++spawnTimer;
    } else if (!IsFull()) {
        Spawn();
    }
}

void ServerAIGeneratorBuildableComponent::Spawn() {
    const std::optional<KessVec2> position = GetSpawnPosition();
    // The timer stays at its limit, so the next update tries again as soon as a cell is free.
    if (!position) return;
    ZandrelObject* creature =
        Zandrel().objectManager->CreateObject(spawnAIType, objectNetworkHandler->ownerID, objectNetworkHandler->teamID,
                                              *position, objectNetworkHandler->GetMetaLevel());
    if (!creature || !creature->ai) return;
    creature->ai->SetAIGenerator(this);
    AddSpawnedAI(creature->serverObjectID);
    spawnTimer = 0;
}

// The free cell beside it that lies nearest to the enemy, else to the owner.
std::optional<KessVec2> ServerAIGeneratorBuildableComponent::GetSpawnPosition() const {
    constexpr double JITTER = 0.001;
    // Without an owner or an enemy in range, the generator's own position is the target.
    KessVec2 target = ownerPC ? ownerPC->gameObject->transform.position : Position();
    const KessBody* enemy = Shared().FindNearestOpponentToPositionInRange(
        *physicsComponent, StartStatistic(StatisticType::SENSING_RANGE), &KessamarManager::OpponentBodyFilterDual);
    if (enemy) target = enemy->Position();

    std::optional<KessVec2> nearest;
    float smallestDistance = std::numeric_limits<float>::max();
    for (const KessVec2 cell : Shared().pathManager->GetOpenAdjacentCells(Position())) {
        const float distance = KessVec2::SqrDistance(cell, target);
        // Squared distances are enough for comparing, and of equally near cells the first one
        // stays.
        if (distance >= smallestDistance) continue;
        smallestDistance = distance;
        nearest = cell;
    }
    if (!nearest) return std::nullopt;
    // Creatures on one point would never part.
    const auto x = static_cast<float>(Zandrel().unsyncedRNG.Double() * JITTER);
    const auto y = static_cast<float>(Zandrel().unsyncedRNG.Double() * JITTER);
    return *nearest + KessVec2{x, y};
}

ServerAIGeneratorBuildableComponent* ServerAIGeneratorBuildableComponent::FindGeneratorSameKindWithFreeSlot() const {
    const auto* owned = ownerPC ? ownerPC->GetOwnedObjects(Type()) : nullptr;
    if (!owned) return nullptr;
    for (const ZandrelObject* object : *owned) {
        // One that is about to be deleted would soon orphan the creature again.
        if (object == gameObject || object->objectType != Type() || object->markedForDeletion) continue;
        auto* sibling = object->GetComponent<ServerAIGeneratorBuildableComponent>();
        if (sibling && !sibling->IsFull()) return sibling;
    }
    return nullptr;
}

void ServerAIGeneratorBuildableComponent::OnDespawn() {
    for (const int id : GetSpawnedAIServerIDs()) {
        const ZandrelObject* creature = Zandrel().GetServerObject(static_cast<std::uint16_t>(id));
        if (!creature || !creature->ai) continue;
        // Searched anew for each creature, because the one before may have taken the last place.
        // With two creatures and one free place, the second goes to another sibling or gets none.
        ServerAIGeneratorBuildableComponent* sibling = FindGeneratorSameKindWithFreeSlot();
        // This also runs with null, so that no creature keeps pointing to a generator that is
        // gone.
        creature->ai->SetAIGenerator(sibling);
        if (sibling) sibling->AddSpawnedAI(id);
    }
    spawnedAIServerObjectIDs.clear();
    ServerBuildableComponent::OnDespawn();
}

}  // namespace zandrel
