/*
 * Flies a projectile to its aimed point or the end of its range and deals out what it does on the
 * way. OnSpawn copies the creation event and derives the statistics from it; FixedUpdate then
 * moves the body step by step. Ordinary bullets end at the first body they hit, while piercing
 * ones search for bodies themselves and go on until a wall. A flight that is not cut short by a
 * hit finishes in EndFlight. A bullet that comes back is a new object marked isReturning. Damage
 * is kept as a change in health, so it is negative.
 */
#include "simulation/combat/BulletComponent.h"

#include "core/LoggerBase.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float FUSE_SECONDS = 1;
// Begins when the hook arrives at the shooter, not when it hits.
constexpr std::uint16_t HOOK_STUN_TICKS = 3;

KessVec2 StartOf(const CreateObjectEvent& event) {
    return {event.xStartPosition, event.yStartPosition};
}
KessVec2 DestinationOf(const CreateObjectEvent& event) {
    return {event.xDestination, event.yDestination};
}

}  // namespace

// --- A life --------------------------------------------------------------------------------------------------------

void BulletComponent::OnSpawn() {
    // Has to come first: it zeroes the owner and clears the marks that the lines below and later
    // steps fill.
    OnSpawnOld();
    creationEvent = *gameObject->creationEvent;
    bulletOwnerID = creationEvent.ownerID;
    startPosition = StartOf(creationEvent);
    // The flight ends at the aimed point even if the range would carry it further.
    desiredDistance = KessVec2::Distance(startPosition, DestinationOf(creationEvent));
    SetBulletStats();
}

void BulletComponent::OnSpawnOld() {
    framesSinceShot = 0;
    bulletOwnerID = 0;
    maximumRangeReached = false;
    isReturning = false;
    pcHooked = nullptr;
    bodiesCheckedAgainst.clear();
}

void BulletComponent::OnAddedToScene() {
    Awake();
}

void BulletComponent::Awake() {
    physicsComponent = gameObject->physics;
    objectNetworkHandler = gameObject->networkHandler;
}

void BulletComponent::OnDespawn() {
    bulletOwnerID = 0;
}

// Needs creationEvent and bulletOwnerID, by which the charge time is looked up, so OnSpawn calls
// it last.
void BulletComponent::SetBulletStats() {
    const ObjectType type = gameObject->objectType;
    const GameData& data = Data();
    bulletRange = data.GetStartStatisticForObjectType(type, StatisticType::RANGE);
    bulletDamage = -data.GetStartStatisticForObjectType(type, StatisticType::DAMAGE);
    bulletChargeTime = Zandrel().FindChargeTimeForAbility(creationEvent.sourceAbility, bulletOwnerID);
    const float fullDamage = Shared().configurationManager->GetMaxStatValueForObjectType(type, StatisticType::DAMAGE);
    // AdjustForCharge is given positive damage, so the sign is turned before and after. Below a
    // charge time of 1 the start damage stays.
    if (bulletChargeTime >= 1 && fullDamage > 0) {
        bulletDamage = -data.AdjustForCharge(-bulletDamage, fullDamage, bulletChargeTime);
    }
    kind = ProjectileKindOf(type);
    // Alters only this bullet's own kind. It must come before the choice below, since a bullet
    // that now pierces has to fly over walls and leave the hits to Pierce.
    if (kind.piercesWhenFull && data.IsAtMaxCharge(bulletChargeTime)) {
        kind.pierces = true;
        kind.explodes = false;
    }
    bulletFliesOverWalls = kind.pierces || data.IsFlyingBullet(type);
}

// --- Flight --------------------------------------------------------------------------------------------------------

void BulletComponent::FixedUpdate() {
    if (gameObject->markedForDeletion) {
        Log().Warn("BulletCOmponent FixedUpdate called when already marked for deletion");
        return;
    }
    // Counted before the step, so it is 1 in the first one, which Pierce takes as point blank.
    ++framesSinceShot;
    if (!physicsComponent || !physicsComponent->body) return;
    const KessVec2 previous = physicsComponent->GetPosition();
    bool isStopped = false;
    // A returning bullet takes the other branch, so StepBulletDual reports no hits on its way
    // back.
    if (!bulletFliesOverWalls && !isReturning) {
        if (KessBody* hit = Shared().kessamarManager->StepBulletDual(*physicsComponent->body, bulletOwnerID)) {
            // May delete this bullet, so nothing of it is touched afterwards.
            HitBody(*hit);
            return;
        }
    } else if (!maximumRangeReached) {
        Shared().kessamarManager->StepPhysicsBody(*physicsComponent->body);
        DragHooked(physicsComponent->GetPosition() - previous);
    }
    if (kind.pierces) isStopped = Pierce(previous);
    // The mark keeps a flight from ending twice, for instance while a fuse burns.
    if (!maximumRangeReached && IsFlightOver(isStopped)) EndFlight();
}

void BulletComponent::DragHooked(KessVec2 movement) {
    if (!pcHooked || !pcHooked->body) return;
    auto* mover = pcHooked->gameObject->GetComponent<MovingObjectComponent>();
    if (!mover) return;
    // Moves the victim by the same step as the hook. Body and transform are set together, and the
    // mover is told that the server decided the position.
    const KessVec2 position = pcHooked->GetPosition() + movement;
    pcHooked->SetTransform(position, 0);
    pcHooked->gameObject->transform.position = position;
    mover->didServerControlPositionSinceLastUpdate = true;
}

bool BulletComponent::IsFlightOver(bool isStopped) const {
    constexpr float CATCH_DISTANCE = 0.6F;
    const KessVec2 position = physicsComponent->GetPosition();
    const float distance = KessVec2::Distance(position, startPosition);
    // On the way back startPosition is the turning point and desiredDistance reaches to where the
    // shooter stood then, so the bullet ends there even if the shooter has moved on.
    if (isStopped || distance > bulletRange || distance > desiredDistance) return true;
    if (!isReturning) return false;
    // Without a shooter there is nobody to fly to, so the way back is over.
    const KessBody* shooter = Shared().kessamarManager->GetBodyByServerID(bulletOwnerID);
    return !shooter || KessVec2::Distance(shooter->Position(), position) < CATCH_DISTANCE;
}

// --- Hits ----------------------------------------------------------------------------------------------------------

Hit BulletComponent::MakeHit(float change) const {
    return {.attacker = physicsComponent->body,
            .ownerID = bulletOwnerID,
            .changeInHealth = change,
            .metaLevel = objectNetworkHandler->GetMetaLevel(),
            .sourceAbility = creationEvent.sourceAbility};
}

// An explosion replaces the direct hit. A type that bullets pass through is logged and leaves the
// bullet flying; otherwise the bullet is replaced by a returning one or deleted.
void BulletComponent::HitBody(KessBody& hit) {
    PhysicsComponent* victim = PhysicsComponent::Of(&hit);
    if (kind.explodes) {
        Explode();
    } else if (victim) {
        if (victim->IsBulletPassThroughType()) {
            Log().Warn("BulletComponent filter error, StepBulletDual said it hit object of type: {0}",
                       NameOf(victim->GetObjectType()));
            return;
        }
        float change = bulletDamage;
        if (kind.needsRoom) {
            const float distance = KessVec2::Distance(hit.Position(), startPosition);
            // Close shots are weaker: two thirds of the damage up to a distance of 1.5, five
            // sixths at 2.75 and all of it from 4 on.
            change *= KessMath::Clamp01((distance - 1.5F) / 2.5F) / 3 + 2.0F / 3;
        }
        ObjectNetworkHandler* handler = victim->objectNetworkHandler;
        // Bodies without a handler can be damaged too; the effects need both a handler and damage
        // that was done.
        if (Zandrel().damageManager->DoDamageIfNecessary(hit, MakeHit(change)) && handler) AffectVictim(*handler);
    }
    if (kind.returns) {
        ReturnBullet(victim && victim->body ? victim : nullptr);
    } else {
        DeleteBullet(physicsComponent->GetPosition());
    }
}

void BulletComponent::AffectVictim(ObjectNetworkHandler& victim) {
    const ObjectType type = gameObject->objectType;
    const GameData& data = Data();
    ServerAbilityEffectManager& effects = *Zandrel().abilityEffectManager;
    effects.PushMovingObjectAlongDirection(victim, physicsComponent->body->LinearVelocity(), 0.1F, 0.01F);
    // Poison goes before slowness; the general status effects are tried only when the kind has
    // neither.
    if (kind.poisons) {
        const float damage = data.GetStartStatisticForObjectType(type, StatisticType::POISONING_DAMAGE) *
                             data.GetStatModifierForLevel(objectNetworkHandler->GetMetaLevel());
        effects.PoisonPlayerOrAI(victim, objectNetworkHandler->ownerID, physicsComponent,
                                 data.GetStartStatisticForObjectType(type, StatisticType::POISONING_TIME), damage,
                                 creationEvent.sourceAbility);
    } else if (kind.slows) {
        effects.SlowPlayerOrAI(victim, data.GetStartStatisticForObjectType(type, StatisticType::SLOW_TIME));
    } else {
        Zandrel().damageManager->TryApplyingStatusEffectToTargets(*objectNetworkHandler,
                                                                  {victim.gameObject->serverObjectID});
    }
}

// Through everybody, each once, up to the first wall. True when there was one.
bool BulletComponent::Pierce(KessVec2 previous) {
    constexpr float POINT_BLANK_FACTOR = 1.25F;
    const KessamarManager& physics = *Shared().kessamarManager;
    const KessVec2 position = physicsComponent->GetPosition();
    const ObjectType type = gameObject->objectType;
    const bool heals = kind.healsFriends && !Shared().mapPoisonManager->IsInPoisonArea(position);
    const bool isPointBlank = kind.bitesAtOnce && framesSinceShot <= 1;
    const auto isBody = [&](const KessBody& body) { return physics.BulletOnlyFilter(body); };
    const float reach = Data().GetStartStatisticForObjectType(type, StatisticType::AOE_RADIUS);
    for (KessBody* body : physics.world->QueryCircle(position, reach, isBody)) {
        // A body without user data gets the owner's id and is skipped with the owner, so userData
        // can be used below.
        const int id = body->userData ? body->userData->GetServerID() : bulletOwnerID;
        if (id == bulletOwnerID || !FirstTimeCheckingAgainst(id)) continue;
        Hit hit = MakeHit(isPointBlank ? bulletDamage * POINT_BLANK_FACTOR : bulletDamage);
        if (heals && !Data().IsGameGridObjectType(body->userData->GetObjectType())) {
            // bulletDamage is negative, so the minus makes a positive healing: 100 damage at a
            // ratio of 0.5 heals 50, without the point-blank bonus.
            hit.healFriendlyAmount = -bulletDamage * Data().healingDamageRatio;
        }
        Zandrel().damageManager->DoDamageIfNecessary(*body, hit);
    }

    // Bodies near the new position have had their hits by now, even if a wall ends this step. The
    // cast covers the whole way of the step with RADIUS, while the bodies were sought within
    // AOE_RADIUS.
    KessRayResult wall;
    const float radius = Data().GetStartStatisticForObjectType(type, StatisticType::RADIUS);
    const auto isWall = [&](const KessBody& body) {
        const PhysicsComponent* owner = PhysicsComponent::Of(&body);
        return owner && physics.BulletOnlyFilter(body) && owner->GetServerID() != bulletOwnerID &&
               owner->IsBulletObstacleType() && Data().IsGameGridObjectType(owner->GetObjectType());
    };
    if (!physics.world->CircleCast(KessRayCast(previous, position), radius, wall, isWall)) return false;
    // Back to where the step began, so that the flight ends in front of the wall and not inside
    // it.
    physicsComponent->SetTransform(previous, physicsComponent->GetRotation());
    return true;
}

// --- The end -------------------------------------------------------------------------------------------------------

void BulletComponent::EndFlight() {
    // Set first, so no later step ends the flight again. A poison cloud comes on top of the other
    // endings; of those only one is taken, the fuse before the blast and the blast before the
    // return.
    maximumRangeReached = true;
    const KessVec2 position = physicsComponent->GetPosition();
    ServerObjectManager& objects = *Zandrel().objectManager;
    if (kind.leavesPoison) {
        objects.CreateObject(ObjectType::POISON_CLOUD, bulletOwnerID, objectNetworkHandler->teamID, position,
                             objectNetworkHandler->GetMetaLevel());
    }
    if (kind.explodesLater) {
        gameObject->StartCoroutine(BurnFuse());
        return;
    }
    if (kind.explodes) {
        Explode();
        DeleteBullet(DestinationOf(creationEvent));
        return;
    }
    if (kind.returns) {
        if (isReturning) {
            ArriveAtShooter();
        } else {
            ReturnBullet(nullptr);
        }
        return;
    }
    if (kind.canBeTakenBack) objects.CreateTridentPickup(position, bulletOwnerID);
    DeleteBullet(position);
}

// Hurts the surroundings but leaves the bullet in place; removing it is left to the callers.
void BulletComponent::Explode() {
    Zandrel().damageManager->PerformAOEDamageOnObjectsInRange(*physicsComponent, objectNetworkHandler->ownerID,
                                                              objectNetworkHandler->teamID, true, bulletChargeTime);
}

void BulletComponent::ArriveAtShooter() {
    if (const PlayerComponent* shooter = Zandrel().GetPlayerComponent(bulletOwnerID)) {
        shooter->objectNetworkHandler->sharedAbilityHandler->ResetStatisticValue(StatisticType::SPECIAL_ATTACK_CHARGE);
    }
    DeleteBullet(physicsComponent->GetPosition());
    if (!pcHooked) return;
    StatusEffectInformation stun;
    stun.effectType = StatusEffectType::STUN;
    stun.ticksLeft = HOOK_STUN_TICKS;
    Zandrel().abilityEffectManager->ApplyStatusEffectToTargets(stun, {pcHooked->gameObject->serverObjectID});
}

// A new bullet flies back; it may drag somebody along.
void BulletComponent::ReturnBullet(PhysicsComponent* hooked) {
    if (isReturning) {
        Log().Warn("BulletComponent ReturnBullet() called while returning, shouldn't");
        return;
    }
    const KessVec2 position = physicsComponent->GetPosition();
    const KessBody* shooter = Shared().kessamarManager->GetBodyByServerID(bulletOwnerID);
    if (shooter) {
        // The copy keeps the source ability; the new start is where the bullet is now, and the
        // destination is where the shooter stands at this moment.
        CreateObjectEvent event = creationEvent;
        event.xStartPosition = position.x;
        event.yStartPosition = position.y;
        event.xDestination = shooter->Position().x;
        event.yDestination = shooter->Position().y;
        event.ownerID = bulletOwnerID;
        event.startSimulationTime = Zandrel().serverTime;
        event.statistics.push_back({StatisticType::LIFETIME, -1});
        const ZandrelObject* object = Zandrel().objectManager->CreateObject(event);
        if (auto* bullet = object ? object->GetComponent<BulletComponent>() : nullptr) {
            // Set only after the creation, because OnSpawn clears both.
            bullet->isReturning = true;
            bullet->pcHooked = hooked;
        }
    }
    DeleteBullet(position);
}

void BulletComponent::DeleteBullet(KessVec2 position) {
    // Sent while the object is still in the scene, with the end the caller chose: after a full
    // flight an exploding bullet reports its aimed point, not the place of its body.
    objectNetworkHandler->SendDeletionEvent(DeleteAbilityEvent{.serverObjectID = gameObject->serverObjectID,
                                                               .xEndPosition = position.x,
                                                               .yEndPosition = position.y,
                                                               .endSimulationTime = Zandrel().serverTime});
    Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
}

// The bullet stays until the fuse has burned, because Explode still needs its body.
Routine BulletComponent::BurnFuse() {
    co_await Seconds(FUSE_SECONDS);
    Explode();
    DeleteBullet(DestinationOf(creationEvent));
}

}  // namespace zandrel
