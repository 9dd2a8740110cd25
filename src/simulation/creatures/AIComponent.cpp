// A creature's life, and what it decides every half second.

#include "simulation/creatures/AIComponent.h"

#include "core/LoggerBase.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "schema/Names.h"
#include "simulation/creatures/IAIGenerator.h"
#include "simulation/creatures/ServerAIAttackManager.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/objects/ServerBuildableComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// A companion that is farther from its owner gives up.
constexpr float OWNER_RANGE = 8.05F;
constexpr int CREEP_TICKS_TO_LIVE = 2 * static_cast<int>(AIComponent::CREEP_SECONDS_TO_LIVE);
// Seconds of an air elemental; a little less, since half seconds never add up exactly.
constexpr float AIR_ELEMENTAL_HIDDEN_TIME = 9.99F;
// ToggleCloak compares these with the time since the last change, once every half second. With
// exactly 1 here, two updates that summed to 0.9999 would fail the check and the elemental would
// stay visible for a third, 1.5 seconds in all.
constexpr float AIR_ELEMENTAL_VISIBLE_TIME = 0.99F;

}  // namespace

// --- A life --------------------------------------------------------------------------------------------------------

void AIComponent::OnSpawn() {
    MovingObjectComponent::OnSpawn();
    ownerID = gameObject->creationEvent ? gameObject->creationEvent->ownerID : std::uint16_t{0};
    const float configured =
        Data().GetStartStatisticForObjectType(gameObject->objectType, StatisticType::SUMMON_TIME, true);
    // WeAreACreep reads ownerID, so the owner must be known by now. A creep gets 0, which
    // IsSummonComplete takes as finished at once; others wait out the configured time.
    summonTime = WeAreACreep() ? 0 : configured;
}

void AIComponent::OnSpawnOld() {
    MovingObjectComponent::OnSpawnOld();
    ownerObject = ownerID == 0 ? nullptr : Zandrel().GetServerObject(ownerID);
    ownerMaxAttackCharge =
        ownerObject ? Data().GetStartStatisticForObjectType(ownerObject->objectType, StatisticType::ATTACK_CHARGE, true)
                    : 0;
    generator = nullptr;
    servertimeOfSpawn = Zandrel().serverTime;
    serverTimeOfLastVisibilityChange = 0;
    halfSecondsAlive = 0;
    loggedErrorForThisObject = false;
    // Set before BecomeKind, which turns it on for a falcon whatever the flag says; the other way
    // round the flag would overwrite that.
    cantBeSilenced = !Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::SILENCE_MINIONS);
    BecomeKind();
}

void AIComponent::BecomeKind() {
    const ObjectType type = gameObject->objectType;
    const bool isFalcon = type == ObjectType::BIRD_FALCON;
    flyOverWalls = isFalcon || type == ObjectType::WRAITH || type == ObjectType::AIR_ELEMENTAL;
    // FixedUpdate halts a creature this close to its destination, and KeepApart uses it as the
    // spacing. With 0 a falcon flies right up to its target, and the spacing rule never pushes it.
    doNotMoveWithinDistance = isFalcon ? 0 : 1;
    if (!isFalcon) return;
    cantBeSilenced = true;
    // Starting as RETURNING, a falcon looks for no prey of its own: FindTarget and
    // HalfSecondUpdate do that only in GENERIC. HomeOnEnemyClosestTo sends it hunting.
    SetAIState(AIState::RETURNING);
    SetHeight(0.8F);
}

void AIComponent::ResetValues() {
    MovingObjectComponent::ResetValues();
    lockedTargetOpponent = nullptr;
    lockedTargetPosition = {};
    chasingOpponent = nullptr;
    attackedLastUpdate = false;
    attackCount = 0;
    SetAIState(AIState::GENERIC);
}

void AIComponent::OnDespawn() {
    const std::uint16_t id = gameObject->serverObjectID;
    if (generator) generator->RemoveSpawnedAI(id);
    generator = nullptr;
    // Frees the prey for other creeps; otherwise its beingChasedBy would still point at the body
    // of a creature that is leaving.
    ForgetChase();
    MovingObjectComponent::OnDespawn();
    if (!Zandrel().changingState && objectNetworkHandler) {
        objectNetworkHandler->SendDeletionEvent(DeleteObjectEvent{id, Zandrel().serverTime});
    }
    Zandrel().serverSpawnManager->RemoveSpawnedAI(id);
}

// The chase is noted at both ends, here and in the prey's beingChasedBy, and both must be cleared
// together. The prey is reached through chasingOpponent, so that goes last.
void AIComponent::ForgetChase() {
    if (PhysicsComponent* prey = PhysicsComponent::Of(chasingOpponent.Get())) prey->beingChasedBy = nullptr;
    chasingOpponent = nullptr;
}

// Setting the same state again keeps the old time. ReturnToOwner may thus be called repeatedly
// without restarting the falcon's five seconds in ArriveAtOwner.
void AIComponent::SetAIState(AIState newState) {
    if (aiState == newState) return;
    aiState = newState;
    serverTimeOfLastStateChange = Zandrel().serverTime;
}

bool AIComponent::WeAreACreep() const {
    return ownerID == 0 && Shared().IsDefenseMode();
}

bool AIComponent::IsSummonComplete() const {
    return summonTime <= 0 || Zandrel().serverTime - servertimeOfSpawn > summonTime;
}

float AIComponent::GetCurrentHP() const {
    return objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, 0);
}

float AIComponent::GetMaxHP() const {
    return Data().GetStartHealthForObjectType(gameObject->objectType, objectNetworkHandler->GetMetaLevel());
}

// --- Decisions -----------------------------------------------------------------------------------------------------

void AIComponent::HalfSecondUpdate() {
    if (!IsSummonComplete()) return;
    if (WeAreACreep() && !AgeAsCreep()) return;
    if (gameObject->objectType == ObjectType::AIR_ELEMENTAL) ToggleCloak();
    // RETURNING falls through both branches: on its way home and beside its owner a companion does
    // not attack.
    if (IsHunting()) {
        Hunt();
    } else if (aiState == AIState::GENERIC) {
        AttackWhatIsNear();
    }
}

// False when its time is up.
bool AIComponent::AgeAsCreep() {
    CheckForImpendingDoom();
    // Counts up first: the 179th update still answers true, the 180th removes the creep after
    // about 90 seconds.
    if (++halfSecondsAlive < CREEP_TICKS_TO_LIVE) return true;
    Log().Info("AIComponentt HalfSecondUpdate Creep lived {0} ticks, time to go {1} {2}", halfSecondsAlive,
               NameOf(gameObject->objectType), gameObject->serverObjectID);
    Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
    return false;
}

// A doomed creep takes the crystal beside it along.
void AIComponent::CheckForImpendingDoom() {
    constexpr float REACH_OF_DOOM = 3;
    constexpr float DAMAGE_PER_DOOM = -5;
    const SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    if (numbers.GetMaxStatusEffectTicksLeftFor(StatusEffectType::DOOM) != 1) return;
    const KessBody* crystal = FindNearestMapTarget(REACH_OF_CREEPS);
    PhysicsComponent* physics = PhysicsComponent::Of(crystal);
    if (!physics || KessVec2::Distance(physics->GetPosition(), OwnPosition()) >= REACH_OF_DOOM) return;
    if (auto* building = physics->gameObject->GetComponent<ServerBuildableComponent>()) {
        building->HitForDamage(gameObject->serverObjectID,
                               numbers.GetMaxStatusEffectValueFor(StatusEffectType::DOOM) * DAMAGE_PER_DOOM);
    }
}

void AIComponent::ToggleCloak() {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    const bool isCloaked = numbers.GetStatisticValueIfExists(StatisticType::CLOAKED, 0) != 0;
    const float duration = isCloaked ? AIR_ELEMENTAL_HIDDEN_TIME : AIR_ELEMENTAL_VISIBLE_TIME;
    if (Zandrel().serverTime - serverTimeOfLastVisibilityChange < duration) return;
    numbers.SetStatisticValue(StatisticType::CLOAKED, isCloaked ? 0 : 1);
    serverTimeOfLastVisibilityChange = Zandrel().serverTime;
}

// Both the movement and the half-second decisions leave a RETURNING creature without a target
// until HomeOnEnemyClosestTo or ResetValues changes the state.
void AIComponent::ReturnToOwner() {
    lockedTargetOpponent = nullptr;
    SetAIState(AIState::RETURNING);
}

// Called in HUNTING and ATTACKING alike. FixedUpdate brings the creature closer between the calls;
// this one decides whether to give up, wait, pick a target or strike.
void AIComponent::Hunt() {
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    if (lockedTargetOpponent) lockedTargetPosition = lockedTargetOpponent->GetPosition();
    if (ownerObject && KessVec2::Distance(ownerObject->transform.position, OwnPosition()) > OWNER_RANGE) {
        return ReturnToOwner();
    }
    if (KessVec2::Distance(lockedTargetPosition, OwnPosition()) > Data().GetRangeLimitForAbility(attack)) return;
    KessBody* target = lockedTargetOpponent ? lockedTargetOpponent->body : nullptr;
    if (!target) {
        // In range of the point but with nothing locked: whoever is nearest to the point becomes
        // the target, and with nobody there the hunt is over.
        target = FindNearestOpponentToPositionInOurRange(lockedTargetPosition);
        if (!target || !target->userData) return ReturnToOwner();
        lockedTargetOpponent = PhysicsComponent::Of(target);
    }
    if (!Zandrel().aiAttackManager->AttackTargetIfPossible(*objectNetworkHandler, *physicsComponent, ownerID,
                                                           gameObject->objectType, attack, *target)) {
        return;
    }
    // The first strike after a command starts the count anew, since HomeOnEnemyClosestTo sets
    // HUNTING even in the middle of an attack.
    if (aiState != AIState::ATTACKING) attackCount = 0;
    SetAIState(AIState::ATTACKING);
    // Strikes allowed per hunt, 1 when the statistic is missing. With 3, the third successful
    // attack sends the creature home.
    const float strikes =
        objectNetworkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::COUNTING_DOWN, 1);
    if (static_cast<float>(++attackCount) >= strikes) ReturnToOwner();
}

void AIComponent::AttackWhatIsNear() {
    // After an attempt the next update is skipped, so a creature tries to attack once a second and
    // an air elemental twice.
    if (attackedLastUpdate && gameObject->objectType != ObjectType::AIR_ELEMENTAL) {
        attackedLastUpdate = false;
        return;
    }
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    // Leaves attackedLastUpdate false, so the first update after the silence attacks without a
    // pause.
    if (!cantBeSilenced && numbers.GetMaxStatusEffectTicksLeftFor(StatusEffectType::SILENCE) > 0) return;
    const ObjectType type = gameObject->objectType;
    if (Zandrel().aiAttackManager->AttackIfPossible(*objectNetworkHandler, *physicsComponent, ownerID, type,
                                                    Data().GetAttackAbilityForOwner(type))) {
        numbers.NotifyOfVisibilityCausingEvent(Zandrel().serverTime);
    } else if (WeAreACreep()) {
        AttackTheWay();
    }
    // Set even if nothing was attacked; the pause follows the attempt, not the success.
    attackedLastUpdate = true;
}

// Walls that players have built across its way.
bool AIComponent::AttackTheWay() {
    // The grid holds object ids in its cells. The cell asked for is the one that FixedUpdate walks
    // the creep to, so only what stands in its way is attacked.
    const std::uint16_t blockerID = Shared().gridManager->GetValueAtPosition(NextPositionInDistanceGrid());
    const ObjectNetworkHandler* blocker = Zandrel().GetObjectNetworkHandlerForObjectID(blockerID);
    if (!blocker || !blocker->physicsComponent || !blocker->physicsComponent->body) return false;
    const ObjectType type = gameObject->objectType;
    return Zandrel().aiAttackManager->AttackTargetIfPossible(*objectNetworkHandler, *physicsComponent, ownerID, type,
                                                             Data().GetAttackAbilityForOwner(type),
                                                             *blocker->physicsComponent->body);
}

void AIComponent::HomeOnEnemyClosestTo(KessVec2 targetPosition) {
    if (GetCurrentHP() <= 0) return ReturnToOwner();
    // ArriveAtOwner set this flag while the companion rested beside its owner; sent out, it gives
    // up that shelter.
    physicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, false);
    const KessBody* nearest = FindNearestOpponentToPositionInOurRange(targetPosition);
    PhysicsComponent* opponent = PhysicsComponent::Of(nearest);
    if (opponent && ownerObject && opponent == ownerObject->physics) return ReturnToOwner();
    // Without an opponent the lock stays empty and the bare point is hunted; Hunt looks again for
    // a target once the creature is in range of it.
    lockedTargetOpponent = opponent;
    lockedTargetPosition = opponent ? opponent->GetPosition() : targetPosition;
    SetAIState(AIState::HUNTING);
}

}  // namespace zandrel
