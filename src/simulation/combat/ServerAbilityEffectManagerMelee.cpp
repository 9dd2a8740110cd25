// Blows, and what they push, drain and deflect.

#include <algorithm>

#include "AbilityData.pb.h"

#include "protocol/events/InteractionCompleteEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/math/SharedMathExtensions.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/BulletComponent.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/players/PlayerMatchResultExtensions.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// Every blow pushes a little.
constexpr float KNOCKBACK_POWER = 0.1F;
constexpr float KNOCKBACK_TIME = 0.01F;

// Compares the angle between the aim and the target with the cone. attackConeAngle is measured
// from the aim to one side, and the target's hit allowance widens it: with a cone of 0.5 and an
// allowance of 0.2 radians, targets up to 0.7 radians left or right are struck. A target nearer
// than the user's own radius is struck whatever its direction.
bool IsInside(const MeleeAttack& attack, KessVec2 aim, KessVec2 toTarget, const KessBody& body, float userRadius) {
    const float cosine = KessVec2::Dot(aim, toTarget.normalized());
    const float allowance = SharedGameManager::GetOpponentHitRadius(body, toTarget);
    // The test for a cosine near 1 goes first, so a straight hit rounded to slightly above 1 is
    // accepted without ACos, which has no real result there.
    return SharedMathExtensions::IsApproximatelyEqual(cosine, 1) ||
           SharedMathExtensions::ACos(cosine) <= allowance + attack.attackConeAngle ||
           userRadius > toTarget.magnitude();
}

}  // namespace

int ServerAbilityEffectManager::ExecuteMeleeAttack(ZandrelObject& target, const UseAbilityEvent& event,
                                                   const ::AbilityEffectData::MeleeAttackData& data) {
    // Level 1 gets the plain values and each further level adds one step: a range of 2 with 0.1
    // per level gives 2.5 at level 6. Damage and lifesteal ratio aren't raised here; for damage
    // the level travels in the Hit, and ServerDamageManager scales it.
    const auto levels = static_cast<float>(event.metaLevel - 1);
    MeleeAttack attack;
    attack.damage = data.damage();
    attack.range = data.range() + data.rangeperlevel() * levels;
    // Configured in degrees, but IsInside compares it with the radians from ACos.
    attack.attackConeAngle = (data.angle() + data.angleperlevel() * levels) * KessMath::DEG_TO_RAD;
    attack.slowTime = data.slowtime() + data.slowtimeperlevel() * levels;
    attack.stunTime = data.stuntime() + data.stuntimeperlevel() * levels;
    attack.lifestealRatio = data.lifestealratio();
    return PerformMeleeAttack(target, event, attack);
}

// Takes the candidates in range, narrows them to the cone and lets the damage manager accept each
// blow before its side effects follow. The result counts moving, non-mechanical victims only.
int ServerAbilityEffectManager::PerformMeleeAttack(ZandrelObject& user, const UseAbilityEvent& event,
                                                   const MeleeAttack& attack) {
    PhysicsComponent* physics = user.physics;
    if (!physics || !physics->body || !user.networkHandler) return 0;
    const KessVec2 start{event.xStartPosition, event.yStartPosition};
    // reach keeps its length for DeflectProjectiles, while aim is the bare direction for the cone;
    // how far the blow goes is set by attack.range, not by the destination.
    const KessVec2 reach = KessVec2{event.xDestination, event.yDestination} - start;
    const KessVec2 aim = reach.normalized();
    const float userRadius = physics->body->GetRadius();
    const Hit hit{.attacker = physics->body,
                  .ownerID = user.serverObjectID,
                  .changeInHealth = -attack.damage,
                  .metaLevel = event.metaLevel,
                  .sourceAbility = event.abilityType};

    int livingHit = 0;
    std::vector<std::uint16_t> stunned;
    for (ObjectNetworkHandler* victim : zandrelManager.FindAllObjectNetworkHandlersInRange(
             *physics, user.serverObjectID, static_cast<std::uint16_t>(physics->GetTeamID()), attack.range, true,
             true)) {
        KessBody* body = victim->physicsComponent ? victim->physicsComponent->body : nullptr;
        if (!body || !body->userData) continue;  // went with an earlier one
        // Both lists are optional. A caller that passes one container as both strikes each body at
        // most once over several calls, since bodies are noted below even if their hit is then
        // refused.
        if (attack.doNotDamageList && std::find(attack.doNotDamageList->begin(), attack.doNotDamageList->end(), body) !=
                                          attack.doNotDamageList->end()) {
            continue;
        }
        if (!IsInside(attack, aim, body->Position() - start, *body, userRadius)) continue;
        if (attack.attackedBodies) attack.attackedBodies->push_back(body);
        const ObjectType type = victim->gameObject->objectType;
        const std::uint16_t victimID = victim->gameObject->serverObjectID;
        if (!zandrelManager.damageManager->DoDamageIfNecessary(*body, hit)) continue;
        const bool isLiving = Data().IsMovingObjectType(type) && !Data().IsMechanicalObjectType(type);
        if (isLiving) ++livingHit;
        // The share is taken from the attack's own damage, before level or bonuses: 50 damage at a
        // ratio of 0.2 offers 10 health for each victim.
        if (attack.lifestealRatio > 0) {
            LifestealIfNecessary(*user.networkHandler, *victim, attack.damage * attack.lifestealRatio);
        }
        PushMovingObject(*user.networkHandler, *victim, event.abilityType, KNOCKBACK_POWER, KNOCKBACK_TIME);
        // Stuns are gathered by ID and applied in a single call after the loop, for living victims
        // only; slowing is requested at once, whatever the victim's type.
        if (isLiving && attack.stunTime > 0) stunned.push_back(victimID);
        if (attack.slowTime > 0) SlowPlayerOrAI(*victim, attack.slowTime);
    }
    if (!stunned.empty()) {
        StatusEffectInformation stun;
        stun.effectType = StatusEffectType::STUN;
        stun.ticksLeft = ToTicks(attack.stunTime);
        ApplyStatusEffectToTargets(stun, stunned);
    }
    if (event.abilityType == AbilityType::SHIELD_MELEE) DeflectProjectiles(*physics, reach);
    return livingHit;
}

void ServerAbilityEffectManager::DeflectProjectiles(PhysicsComponent& shield, KessVec2 reach) {
    constexpr float SHIELD_RADIUS = 1;
    for (const ObjectNetworkHandler* projectile :
         zandrelManager.FindAllEnemyProjectilesInRange(shield, SHIELD_RADIUS, reach)) {
        if (auto* bullet = projectile->gameObject->GetComponent<BulletComponent>()) {
            DeflectBullet(*bullet, static_cast<std::uint16_t>(shield.GetServerID()),
                          static_cast<std::uint16_t>(shield.GetTeamID()));
        }
    }
}

// Back towards the shooter, not too exactly.
void ServerAbilityEffectManager::DeflectBullet(BulletComponent& bullet, std::uint16_t newOwnerID,
                                               std::uint16_t newTeamID) {
    // A copy, because the bullet is deleted below and the new shot is built from the same event
    // with owner, team, path and start time replaced.
    CreateObjectEvent event = bullet.creationEvent;
    const KessVec2 position = bullet.gameObject->transform.position;
    bullet.DeleteBullet(position);
    const KessVec2 back = KessVec2{event.xStartPosition, event.yStartPosition} - position;
    // Spreads the return up to 45 degrees to each side: a uniform value of 0 gives -45, 0.5 gives
    // 0 and 1 gives +45.
    const float turn = static_cast<float>(Shared().simpleRNG.GetUniform()) * KessMath::PI / 2 - KessMath::PI / 4;
    // The way back is as long as the distance from the old start point. A shot fired from (0, 0)
    // and met at (4, 0) aims at (0, 0) without a turn, and otherwise at some point 4 away from (4,
    // 0).
    const KessVec2 way = KessMath::Polar(KessMath::Atan2(back.y, back.x) + turn) * back.magnitude();
    event.teamID = newTeamID;
    event.ownerID = newOwnerID;
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    event.xDestination = position.x + way.x;
    event.yDestination = position.y + way.y;
    // Without this the new shot would carry the start time of the old one.
    event.startSimulationTime = zandrelManager.serverTime;
    zandrelManager.objectManager->CreateObject(event);
}

void ServerAbilityEffectManager::LifestealIfNecessary(ObjectNetworkHandler& attacker,
                                                      const ObjectNetworkHandler& victim, float healthToRecover) {
    SharedAbilityHandler& numbers = *attacker.sharedAbilityHandler;
    const float full = Data().GetStartHealthForObjectType(attacker.gameObject->objectType, attacker.GetMetaLevel());
    const float before = numbers.GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    if (!Data().IsLifestealCandidate(victim.gameObject->objectType) || before >= full) return;
    // ChangeStatistic adds first and returns the new value, and the cap is then written back: from
    // 95 of 100, a heal of 10 reaches 105, is set to 100, and counts as 5 in the match result.
    const float after = std::min(full, numbers.ChangeStatistic(StatisticType::HEALTH, healthToRecover));
    numbers.SetStatisticValue(StatisticType::HEALTH, after);
    if (after <= 0) return;
    zandrelManager.networkManager->SendReliableEventToPlayersWithinViewOfPosition(
        InteractionCompleteEvent{.serverObjectID = attacker.gameObject->serverObjectID,
                                 .interactedObjectID = victim.gameObject->serverObjectID},
        attacker.gameObject->transform.position);
    if (attacker.playerComponent && Shared().currentGameState == NetworkGameState::PLAYING) {
        PlayerMatchResultExtensions::AddHealAmount(
            attacker.playerComponent->sharedPlayerComponent->sharedPlayerData.playerMatchResult, after - before,
            AbilityType::UNINITIALIZED);
    }
}

// --- Pushes --------------------------------------------------------------------------------------------------------

namespace {

struct Push {
    float power;  // distance in a fixed step; negative pulls
    float time;   // seconds
};

/// Abilities that push in their own way.
std::optional<Push> OwnPushOf(AbilityType ability) {
    // An entry here overrides the caller's power and time: THUNDERCLAP pushes with 0.4 for 0.3
    // seconds whatever was passed. The negative power of REAPER_MELEE draws the target towards the
    // source.
    switch (ability) {
        case AbilityType::EARTH_ELEMENTAL_MELEE:
        case AbilityType::HIDDEN_MINE:
        case AbilityType::THROWABLE_BOMB:
        case AbilityType::EXPLODING_BARREL:
        case AbilityType::AIR_ELEMENTAL_MELEE:
            return Push{0.2F, 0.15F};
        case AbilityType::BULLET_CATAPULT_BALL:
        case AbilityType::BULLET_ICE_PRINCESS:
        case AbilityType::BULLET_ALCHEMIST:
        case AbilityType::BULLET_CREEP_ICE_PRINCESS:
            return Push{0.2F, 0.05F};
        case AbilityType::REAPER_MELEE:
            return Push{-0.15F, 0.05F};
        case AbilityType::THUNDERCLAP:
            return Push{0.4F, 0.3F};
        case AbilityType::CREEP_WARRIOR_MELEE:
            return Push{0.4F, 0.15F};
        case AbilityType::RAM_CHARGE:
            return Push{0.4F, 0.2F};
        default:
            return std::nullopt;
    }
}

}  // namespace

bool ServerAbilityEffectManager::PushMovingObject(const ObjectNetworkHandler& source, ObjectNetworkHandler& target,
                                                  AbilityType ability, float pushPower, float pushTime) {
    if (!target.physicsComponent || !target.physicsComponent->body) return false;
    const Push push = OwnPushOf(ability).value_or(Push{pushPower, pushTime});
    const KessVec2 away = target.gameObject->transform.position - source.gameObject->transform.position;
    return PushMovingObjectAlongDirection(target, away, push.power, push.time);
}

bool ServerAbilityEffectManager::PushMovingObjectAlongDirection(ObjectNetworkHandler& target, KessVec2 direction,
                                                                float pushPower, float pushTime) {
    constexpr float NO_DIRECTION = 0.001F;
    if (!Data().IsMovingObjectType(target.gameObject->objectType)) return false;
    // Written as a negated comparison so that a NaN direction also falls back to (1, 0). The limit
    // is on the squared length, so it catches distances below about 0.03, as when source and
    // target share a position.
    if (!(direction.sqrMagnitude() >= NO_DIRECTION)) direction = {1, 0};
    // Power is distance per physics step, so dividing by the step gives speed: if a step took 0.02
    // seconds, a power of 0.1 would become 5 units per second.
    const KessVec2 velocity = direction.normalized() * (pushPower / ZandrelManager::PHYSICS_FIXED_UPDATE_TIME);
    if (auto* mover = target.gameObject->GetComponent<MovingObjectComponent>()) {
        mover->HandlePushOverTime(velocity, pushTime);
    }
    return true;
}

}  // namespace zandrel
