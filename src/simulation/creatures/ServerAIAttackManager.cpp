/*
 * Makes a creature or turret use an attack ability on an opponent and spreads the word of it.
 * AttackIfPossible picks the target and hands it to AttackTargetIfPossible, which also takes a
 * body chosen by its caller. There the geometry is checked first, then the ability is used, and
 * one UseAbilityEvent goes to the players in view before its effects are executed here.
 */
#include "simulation/creatures/ServerAIAttackManager.h"

#include "core/LoggerBase.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

using UseResult = SharedAbilityHandler::UseAbilityReturnType;

bool ServerAIAttackManager::AttackIfPossible(ObjectNetworkHandler& attacker, PhysicsComponent& physics,
                                             std::uint16_t ownerID, ObjectType ownerType, AbilityType attackAbility) {
    // Asked before the search, so that an ability that cannot be used now costs no look for
    // opponents.
    if (attacker.sharedAbilityHandler->CanUseAbility(attackAbility) != UseResult::SUCCESS) return false;
    // The range comes from the start statistics of the owner's type, not from the ability, so the
    // opponent found may still be beyond the ability's reach.
    const float range = Data().GetStartStatisticForObjectType(ownerType, StatisticType::SENSING_RANGE);
    KessBody* nearest =
        Shared().FindNearestOpponentToPositionInRange(physics, range, &KessamarManager::OpponentBodyFilterDual);
    return nearest && AttackTargetIfPossible(attacker, physics, ownerID, ownerType, attackAbility, *nearest);
}

bool ServerAIAttackManager::AttackTargetIfPossible(ObjectNetworkHandler& attacker, PhysicsComponent& physics,
                                                   std::uint16_t ownerID, ObjectType ownerType,
                                                   AbilityType attackAbility, KessBody& attackedBody) {
    constexpr float DISTANCE_OF_MUZZLE = 0.4F;
    const KessVec2 own = physics.GetPosition();
    const KessVec2 way = attackedBody.Position() - own;
    const float distance = way.magnitude();
    // Written as a negation so that a NaN distance is turned away along with 0; neither gives a
    // direction to normalize.
    if (!(distance > 0)) {
        Log().Warn(
            "ZandrelManager AttackIfPossible closestOpponent and shooterBody position are the same. "
            "closestOpponentType: {0} attackertype: {1} targetPosition: {2} attackerPostion: {2} attacker id: {3}",
            attackedBody.userData ? NameOf(attackedBody.userData->GetObjectType()) : "none", NameOf(ownerType),
            own.ToString(), attacker.gameObject->serverObjectID);
        return false;
    }
    const KessVec2 direction = way.normalized();
    const float reach = Data().GetRangeLimitForAbility(attackAbility);
    KessVec2 start = own;
    if (Data().IsMeleeAbility(attackAbility)) {
        // A swing at a target out of reach still goes ahead when the search around the attacker
        // finds somebody else within reach.
        const bool hitsAnybody =
            distance < reach ||
            !zandrelManager.FindAllObjectNetworkHandlersInRange(physics, ownerID, attacker.teamID, reach, true, false)
                 .empty();
        if (!hitsAnybody) return false;
    } else if (Data().IsBulletAbility(attackAbility)) {
        start += direction * DISTANCE_OF_MUZZLE;
    } else {
        Log().Warn(
            "ZandrelManager AttackIfPossible unknown Attack ability is neither a melee ability nor a bullet "
            "ability{0}",
            NameOf(attackAbility));
        return false;
    }
    // Comes after the geometry checks, so an attack refused there does not use the ability.
    if (attacker.sharedAbilityHandler->UseAbilityIfPossible(attackAbility, true, false) != UseResult::SUCCESS) {
        return false;
    }
    // The destination lies at most reach away from the attacker: with a reach of 5, a target 8
    // away gives the point 5 along the way, and one 3 away gives its own position.
    const KessVec2 destination = distance > reach ? own + direction * reach : attackedBody.Position();
    UseAbilityEvent event;
    event.serverObjectID = attacker.gameObject->serverObjectID;
    event.abilityType = attackAbility;
    event.metaLevel = static_cast<std::uint8_t>(attacker.GetMetaLevel());
    event.xStartPosition = start.x;
    event.yStartPosition = start.y;
    event.xDestination = destination.x;
    event.yDestination = destination.y;
    zandrelManager.networkManager->SendReliableEventToPlayersWithinViewOfPosition(event, own);
    zandrelManager.abilityEffectManager->ExecuteAbilityEffects(event);
    return true;
}

}  // namespace zandrel
