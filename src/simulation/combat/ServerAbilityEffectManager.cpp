/*
 * Turns a used ability into changes in the simulation. ExecuteAbilityEffects finds the targets,
 * takes the effect list that belongs to the event's action and runs each effect on each target
 * through the switch in ExecuteEffect. The event brings start, destination, level and ability type
 * to every step, and a chain of lightning writes the struck ids back into it, so a caller who
 * needs them must read the event afterwards. Damage, object creation and lookups go through the
 * other managers, while status effects, slows and poison end up in the victim's
 * SharedAbilityHandler.
 */
#include "simulation/combat/ServerAbilityEffectManager.h"

#include <algorithm>

#include "AbilityData.pb.h"

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/math/RotationUtil.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/OrbComponent.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/creatures/AIComponent.h"
#include "simulation/match/ServerSpawnManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

using Effect = ::AbilityEffectData::AbilityEffectData;
using Effects = google::protobuf::RepeatedPtrField<Effect>;
using Target = ::AbilityTargetData::AbilityTargetData;

KessVec2 StartOf(const UseAbilityEvent& event) {
    return {event.xStartPosition, event.yStartPosition};
}
KessVec2 DestinationOf(const UseAbilityEvent& event) {
    return {event.xDestination, event.yDestination};
}

/// What grows with each level above the first.
float AtLevel(float base, float perLevel, const UseAbilityEvent& event) {
    // A base of 100 with 20 per level gives 100 at level 1 and 140 at level 3.
    return base + perLevel * static_cast<float>(event.metaLevel - 1);
}

// The result is a reference, so the empty list is static and outlives the call. An action without
// a list of its own runs no effects.
const Effects& GetAbilityEffects(AbilityAction action, const ::AbilityData::AbilityData& ability) {
    static const Effects none;
    switch (action) {
        case AbilityAction::USE:
            return ability.useeffects();
        case AbilityAction::CHARGE:
            return ability.chargeeffects();
        case AbilityAction::EQUIP:
            return ability.equipeffects();
        case AbilityAction::UNEQUIP:
            return ability.unequipeffects();
        case AbilityAction::END:
            return ability.endeffects();
        default:
            return none;
    }
}

bool MatchesCategories(const PhysicsComponent& physics, const Target& target) {
    // The highest bit belongs to the replication.
    const std::uint32_t categories =
        physics.body ? physics.body->QueryFilterBits() & ~std::uint32_t{PhysicsMaskBits::NEWSWORTHY} : 0;
    // All bits of matchall, at least one of matchany and none of matchnone must be present, and a
    // matchany of 0 demands nothing. Categories 0110 pass with matchall 0010, matchany 1100 and
    // matchnone 0001. An object without a body counts as 0, so it passes only when matchall and
    // matchany are both 0.
    return (categories & target.matchall()) == target.matchall() &&
           (target.matchany() == 0 || (categories & target.matchany()) != 0) && (categories & target.matchnone()) == 0;
}

// The handler's team wins where there is a handler, and the object's own team is the fallback.
std::uint16_t TeamOf(const ZandrelObject& object) {
    return object.networkHandler ? object.networkHandler->teamID : object.teamID;
}

}  // namespace

// --- Whom ----------------------------------------------------------------------------------------------------------

void ServerAbilityEffectManager::ExecuteAbilityEffects(UseAbilityEvent& event) {
    ExecuteAbilityEffects(event, Shared().configurationManager->GetAbilityData(event.abilityType));
}

void ServerAbilityEffectManager::ExecuteAbilityEffects(UseAbilityEvent& event,
                                                       const ::AbilityData::AbilityData& ability) {
    // An ability without a target section is passed on as null, which makes the user the target.
    const auto targets = GetAbilityTargets(event, ability.has_target() ? &ability.target() : nullptr);
    if (!targets) return;
    // One target receives all its effects before the next one gets any: with targets A and B and
    // effects 1 and 2 the order is A1, A2, B1, B2. The list is complete before the first effect
    // runs, so objects created by an effect do not join it.
    for (ZandrelObject* target : *targets) {
        for (const Effect& effect : GetAbilityEffects(event.action, ability))
            ExecuteEffect(event, *target, effect);
    }
}

std::optional<std::vector<ZandrelObject*>> ServerAbilityEffectManager::GetAbilityTargets(const UseAbilityEvent& event,
                                                                                         const Target* target) {
    using Targets = std::vector<ZandrelObject*>;
    // The user may be gone by the time the event is handled, and then the ability cannot be used
    // at all.
    ZandrelObject* user = zandrelManager.GetServerObject(event.serverObjectID);
    if (!user) return std::nullopt;
    if (!target || target->targettype() == ::AbilityTargetData::SELF) return Targets{user};
    if (target->targettype() == ::AbilityTargetData::GRID_OBJECT) {
        ZandrelObject* object = FindGridObject(event, *user, *target);
        // A missing or unsuitable grid object makes the use invalid, unlike an area in which
        // nobody stands, which yields an empty but valid list.
        return object ? std::optional(Targets{object}) : std::nullopt;
    }
    Targets targets;
    // A target type not handled above ends up here with an empty list: the use counts as valid but
    // affects nobody.
    if (target->targettype() != ::AbilityTargetData::AREA) return targets;
    for (const ObjectNetworkHandler* handler : zandrelManager.FindAllObjectNetworkHandlersInRangeOfPosition(
             StartOf(event), user->serverObjectID, TeamOf(*user), target->radius(), user->physics, false, false)) {
        const PhysicsComponent* physics = handler->physicsComponent;
        // The range search is only the first sieve. Handlers without physics drop out before their
        // categories and team are read, and the user is removed only if the configuration asks for
        // it.
        if (!physics || (target->excludeself() && handler->gameObject == user) ||
            !MatchesCategories(*physics, *target) ||
            (target->sameteamonly() && physics->GetTeamID() != TeamOf(*user))) {
            continue;
        }
        targets.push_back(handler->gameObject);
    }
    return targets;
}

ZandrelObject* ServerAbilityEffectManager::FindGridObject(const UseAbilityEvent& event, const ZandrelObject& user,
                                                          const Target& target) const {
    // The destination is snapped to a grid cell, so any point within the cell finds the same
    // object. An id of 0 is taken as an empty cell and is not looked up.
    const int id = Shared().gridManager->GetServerIDAtSnappedPosition(DestinationOf(event));
    ZandrelObject* object = id != 0 ? zandrelManager.GetServerObject(static_cast<std::uint16_t>(id)) : nullptr;
    const bool isWanted = object && object->physics && MatchesCategories(*object->physics, target) &&
                          (!target.sameteamonly() || object->physics->GetTeamID() == TeamOf(user));
    return isWanted ? object : nullptr;
}

// --- What ----------------------------------------------------------------------------------------------------------

void ServerAbilityEffectManager::ExecuteEffect(UseAbilityEvent& event, ZandrelObject& target, const Effect& effect) {
    // Effects that may change the event or need no event differ only in their arguments. An effect
    // with nothing set is passed over without an error.
    switch (effect.abilityEffectData_case()) {
        case Effect::kCreateObject:
            return ExecuteCreateObject(target, event, effect.createobject());
        case Effect::kSetStatistic:
            return ExecuteSetStatistic(target, event, effect.setstatistic());
        case Effect::kChangeStatistic:
            return ExecuteChangeStatistic(target, event, effect.changestatistic());
        case Effect::kApplyStatusEffect:
            return ExecuteApplyStatusEffect(target, event, effect.applystatuseffect());
        case Effect::kAddComponent:
            zandrelManager.objectManager->AddComponentFromComponentData(target, effect.addcomponent());
            return;
        case Effect::kMeleeAttack:
            ExecuteMeleeAttack(target, event, effect.meleeattack());
            return;
        case Effect::kCompanionAttack:
            return ExecuteCompanionAttack(target, event, effect.companionattack());
        case Effect::kDealDamage:
            return ExecuteDealDamage(target, event, effect.dealdamage());
        case Effect::kChainLightning:
            return ExecuteChainLightning(target, event, effect.chainlightning());
        case Effect::kPhase:
            return ExecutePhase(target, event);
        case Effect::kDashAttack:
            return ExecuteDashAttack(target, event);
        case Effect::kTriggerOnHit:
            return ExecuteTriggerOnHit(target, event, effect.triggeronhit());
        case Effect::ABILITYEFFECTDATA_NOT_SET:
            return;
    }
}

// A number is drawn even when nothing varies.
float ServerAbilityEffectManager::DrawVariance(float variance) {
    // Maps a draw from 0 to 1 onto minus variance to plus variance: a draw of 0.75 with a variance
    // of 10 gives 5, and a draw of 0.5 gives 0.
    return variance * (2 * static_cast<float>(Shared().simpleRNG.GetUniform()) - 1);
}

void ServerAbilityEffectManager::ExecuteSetStatistic(ZandrelObject& target, const UseAbilityEvent& event,
                                                     const ::AbilityEffectData::SetStatisticData& data) {
    // The draw happens before the handler is tested, so a target without a handler uses up a
    // random number as well.
    const float value = AtLevel(data.value(), data.valueperlevel(), event) + DrawVariance(data.variance());
    if (target.networkHandler) {
        target.networkHandler->sharedAbilityHandler->SetStatisticValue(data.statistictype(), value);
    }
}

void ServerAbilityEffectManager::ExecuteChangeStatistic(ZandrelObject& target, const UseAbilityEvent& event,
                                                        const ::AbilityEffectData::ChangeStatisticData& data) {
    // Same level and variance arithmetic as for setting a statistic, but the result is handed over
    // as a difference and not as the new value.
    const float change = AtLevel(data.change(), data.changeperlevel(), event) + DrawVariance(data.variance());
    if (target.networkHandler) {
        target.networkHandler->sharedAbilityHandler->ChangeStatistic(data.statistictype(), change);
    }
}

void ServerAbilityEffectManager::ExecuteApplyStatusEffect(ZandrelObject& target, const UseAbilityEvent& event,
                                                          const ::AbilityEffectData::ApplyStatusEffectData& data) {
    StatusEffectInformation effect;
    effect.effectType = data.statuseffecttype();
    effect.amountPerTick = AtLevel(data.amount(), data.amountperlevel(), event);
    // Level scaling is done in seconds and only the sum is rounded. A time of 3 with 0.5 per level
    // gives 3.5 seconds at level 2, which is 7 ticks.
    effect.ticksLeft = ToTicks(AtLevel(data.time(), data.timeperlevel(), event));
    effect.sourceId = event.serverObjectID;  // who heals others has earned it
    effect.sourceType = event.abilityType;
    ApplyStatusEffectToTargets(effect, {target.serverObjectID});
}

void ServerAbilityEffectManager::ExecuteDealDamage(ZandrelObject& target, const UseAbilityEvent& event,
                                                   const ::AbilityEffectData::DealDamageData& data) {
    // Damage is dealt to a body, so a target without one is passed over in silence.
    if (!target.physics || !target.physics->body) return;
    const float amount = AtLevel(data.damage(), data.damageperlevel(), event);
    // The sign decides between harm and healing. An amount of 30 becomes a change of -30 with no
    // friendly healing, while -20 becomes a change of 20 and a friendly healing of 20. Opponents
    // are not singled out here, since the target may be the user or a team mate.
    zandrelManager.damageManager->DoDamageIfNecessary(*target.physics->body,
                                                      {.changeInHealth = -amount,
                                                       .opponentsOnly = false,
                                                       .shouldKill = !data.nonlethal(),
                                                       .healFriendlyAmount = amount < 0 ? -amount : 0,
                                                       .sourceAbility = event.abilityType});
}

void ServerAbilityEffectManager::ExecuteChainLightning(ZandrelObject& target, UseAbilityEvent& event,
                                                       const ::AbilityEffectData::ChainLightningData& data) {
    if (!target.physics || !target.physics->body) return;
    float amount = AtLevel(data.damage(), data.damageperlevel(), event);
    std::vector<std::uint16_t> struck;
    // The target of the effect is where the lightning comes from, not its victim: its body, id and
    // team go into the search, and it is named as attacker and owner of each hit.
    for (KessBody* body : Shared().GetChainLightningTargets(
             DestinationOf(event), target.physics->body, target.serverObjectID, TeamOf(target),
             static_cast<int>(data.maxtargets()), data.maxdistancetoclosesttarget(), data.maxdistancetoanytarget())) {
        if (!body->userData) continue;  // went with an earlier one
        struck.push_back(static_cast<std::uint16_t>(body->userData->GetServerID()));
        zandrelManager.damageManager->DoDamageIfNecessary(*body, {.attacker = target.physics->body,
                                                                  .ownerID = target.serverObjectID,
                                                                  .changeInHealth = -amount,
                                                                  .sourceAbility = event.abilityType});
        // Each body struck weakens the blow for the next: 100 damage with a reduction of 0.2 deals
        // 100, 80 and then 64. A body skipped above does not weaken it.
        amount *= 1 - data.damagereductionpertarget();
    }
    // Replaces whatever ids came with the event, with an empty list too when nothing was struck.
    event.objectsAffected = std::move(struck);
}

void ServerAbilityEffectManager::ExecutePhase(ZandrelObject& target, const UseAbilityEvent& event) {
    if (!target.physics || !target.physics->body || !target.player) return;
    // For this effect the destination fields hold a direction and not a place. A vector longer
    // than 1 is shortened to 1, so (3, 4) becomes (0.6, 0.8), while (0.3, 0.4) keeps its length.
    KessVec2 direction = DestinationOf(event);
    if (direction.sqrMagnitude() > 1) direction = direction.normalized();
    KessVec2 spot;
    // The spot is filled in by the search and counts only when that succeeds. Otherwise the player
    // stays where it is, with its velocity untouched.
    if (!target.player->sharedPlayerComponent->FindPhaseTarget(spot, target.transform.position, direction, true))
        return;
    target.physics->SetTransform(spot, 0);
    // Without this the speed from before the jump would carry on from the new spot.
    target.physics->SetLinearVelocity({});
    target.player->didServerControlPositionSinceLastUpdate = true;
}

void ServerAbilityEffectManager::ExecuteDashAttack(ZandrelObject& target, const UseAbilityEvent& event) {
    if (!target.player) return;
    // A player who has not charged has no such statistic, and 0 stands in for it.
    const float chargeTime =
        target.networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::CHARGING, 0);
    target.player->sharedPlayerComponent->ResetNumDashAttackPlayerCommands(event.abilityType, chargeTime);
    // Bodies remembered from an earlier dash would otherwise still count as hit during this one.
    target.player->ClearBodiesHitByDashAttack();
}

void ServerAbilityEffectManager::ExecuteTriggerOnHit(ZandrelObject& target, const UseAbilityEvent& event,
                                                     const ::AbilityEffectData::TriggerOnHitData& data) {
    // The blow is struck in any case, and only what follows depends on hitting a living target. An
    // ability that names itself as its own consequence stops here, since it would otherwise call
    // itself again with each hit.
    if (ExecuteMeleeAttack(target, event, data.meleeattack()) < 1 || data.abilitytype() == event.abilityType) return;
    // A copy, because the caller's event must keep its own ability type and action for the effects
    // still to come.
    UseAbilityEvent triggered = event;
    triggered.abilityType = data.abilitytype();
    triggered.action = AbilityAction::USE;
    // Runs before the event is sent, so that ids written by a chain travel with it to the players.
    ExecuteAbilityEffects(triggered);
    zandrelManager.networkManager->SendReliableEventToPlayersWithinViewOfPosition(triggered, StartOf(event));
}

// --- Creating objects ----------------------------------------------------------------------------------------------

void ServerAbilityEffectManager::ExecuteCreateObject(ZandrelObject& user, const UseAbilityEvent& event,
                                                     const ::AbilityEffectData::CreateObjectData& data) {
    // An amount of 0, as when the configuration leaves it out, still creates one object.
    const int count = std::max(static_cast<int>(data.amount()), 1);
    for (int number = 1; number <= count; ++number) {
        // A refused place ends the whole series, but objects created before it remain.
        if (!CreateOneObject(user, event, data, number, count)) break;
    }
    // Done once after the series, so the limit is applied to all the new objects together, even
    // when the series broke off early.
    if (user.player) user.player->DestroyOwnedObjectsOverLimitByType(data.objecttype());
}

bool ServerAbilityEffectManager::CreateOneObject(ZandrelObject& user, const UseAbilityEvent& event,
                                                 const ::AbilityEffectData::CreateObjectData& data, int number,
                                                 int count) {
    const ObjectType type = data.objecttype();
    const bool isBuilt = Data().IsBuiltObjectType(type);
    KessVec2 position = StartOf(event);
    if (data.range() > 0) {
        // A range of 3 asks for a random grid position with 2 and 3 as bounds. Each object of a
        // series draws its own place.
        position =
            zandrelManager.serverSpawnManager->GetRandomGridPositionAround(position, data.range() - 1, data.range());
    }
    KessVec2 destination = DestinationOf(event);
    if (count > 1 && data.spread() > 0) {
        const float degrees = data.spread() * static_cast<float>(number - 2) / static_cast<float>(count - 1);
        // Only the offset from the start is turned, so the distance to the destination stays the
        // same.
        destination = position + KessVec2::Rotate(destination - position, degrees * KessMath::DEG_TO_RAD);
    }
    if (isBuilt) {
        if (!CanBuildAtPosition(user, position, type)) return false;
        position = Shared().gridManager->SnapPointToGrid(position);  // a client may say anything
    }

    CreateObjectEvent creation;
    creation.objectType = type;
    creation.xStartPosition = position.x;
    creation.yStartPosition = position.y;
    creation.xDestination = destination.x;
    creation.yDestination = destination.y;
    creation.startSimulationTime = zandrelManager.serverTime;
    if (type == ObjectType::PUSH_TRAP) {
        // A trap built one unit to the right of its builder gives (1, 0), an angle of 0.
        const KessVec2 way = position - user.transform.position;  // pushes away from whoever builds it
        creation.rotation = RotationUtil::ConvertRotationToEnum(KessMath::Atan2(way.y, way.x));
    }
    creation.teamID = TeamOf(user);
    creation.ownerID = user.serverObjectID;
    creation.statistics = Data().GetAllStartStatsForObjectType(type);
    creation.metaLevel = event.metaLevel;
    creation.sourceAbility = event.abilityType;
    if (event.abilityType == AbilityType::MARK) {
        // The variant reaches the new object only as a statistic, so it has to be in the list
        // before CreateObject gets the event.
        StatisticValueTools::SetValueInList(creation.statistics, StatisticType::MARK_ID,
                                            static_cast<float>(event.variant));
    }
    ZandrelObject* object = zandrelManager.objectManager->CreateObject(creation);
    // Orbs of one series are spread evenly over the circle: four of them start at 0, a quarter, a
    // half and three quarters of a turn. The angle can be set only now, because it is written
    // through the handler of the created object.
    if (OrbComponent* orb = object ? object->GetComponent<OrbComponent>() : nullptr) {
        orb->SetAngle(static_cast<float>(number - 1) * KessMath::TWO_PI / static_cast<float>(count));
    }
    if (object && isBuilt && user.player) user.player->HandleSuccessfulObjectBuild();
    // Also true when CreateObject returned null. Only a refused building place stops the series,
    // not a failed creation.
    return true;
}

bool ServerAbilityEffectManager::CanBuildAtPosition(const ZandrelObject& user, KessVec2 position,
                                                    ObjectType type) const {
    // Both sides are squares, which saves a root. A place exactly at the limit is still allowed.
    if (KessVec2::SqrDistance(user.transform.position, position) > Data().maxBuildDistanceSquared) {
        Log().Warn("Invalid build position, distance > maxBuildDistance, maxBuildDistanceSquared is: {0}",
                   Data().maxBuildDistanceSquared);
        return false;
    }
    if (Shared().IsValidBuildPosition(position, type)) return true;
    Log().Warn("Invalid build position, sharedGameManager.IsValidBuildPosition returned false");
    return false;
}

void ServerAbilityEffectManager::ExecuteCompanionAttack(ZandrelObject& user, const UseAbilityEvent& event,
                                                        const ::AbilityEffectData::CompanionAttackData& data) {
    if (!user.player) return;
    const KessVec2 start = StartOf(event);
    const std::vector<ZandrelObject*>* owned = user.player->GetOwnedObjects(data.companiontype());
    // An existing companion is reused, the first one if there are several. A new one is created at
    // the start position only when the user owns none of that type.
    ZandrelObject* companion =
        owned && !owned->empty() ? owned->front()
                                 : zandrelManager.objectManager->CreateObject(data.companiontype(), user.serverObjectID,
                                                                              TeamOf(user), start, event.metaLevel);
    if (!companion || !companion->ai) return;
    const float reach = AtLevel(data.range(), data.rangeperlevel(), event);
    const KessVec2 way = DestinationOf(event) - start;
    // A destination beyond reach is drawn back along the same line: with a reach of 5 and a way of
    // (6, 8), which is 10 long, the spot lies at start plus (3, 4). Nearer destinations are used
    // as they are, which also keeps a way of zero length from being normalized at any reach of 0
    // or more.
    const KessVec2 spot = way.magnitude() > reach ? start + way.normalized() * reach : DestinationOf(event);
    companion->ai->HomeOnEnemyClosestTo(spot);
}

// --- Status --------------------------------------------------------------------------------------------------------

std::uint16_t ServerAbilityEffectManager::ToTicks(float seconds) {
    // 1.3 seconds give 2.6 and so 3 ticks, while 0.25 seconds give 0.5, which rounds to the even
    // 0. The clamp must come before the cast, since 65536 would wrap to 0 and a negative time to a
    // large count.
    return static_cast<std::uint16_t>(std::clamp(RoundHalfToEven(seconds * 2), 0, 65535));
}

void ServerAbilityEffectManager::ApplyStatusEffectToTargets(const StatusEffectInformation& effect,
                                                            const std::vector<std::uint16_t>& targets) {
    for (const std::uint16_t id : targets) {
        // An id without a handler is logged and skipped, and the remaining targets still get the
        // effect.
        if (ObjectNetworkHandler* handler = zandrelManager.GetObjectNetworkHandlerForObjectID(id)) {
            handler->sharedAbilityHandler->AddStatusEffect(effect);
        } else {
            Log().Warn("ZandrelManager ApplyStatusEffectToTargets couldn't find objectNetworkHandler for objID {0}",
                       id);
        }
    }
}

void ServerAbilityEffectManager::SlowPlayerOrAI(ObjectNetworkHandler& victim, float effectTime) {
    SharedAbilityHandler& numbers = *victim.sharedAbilityHandler;
    // Times do not add up: with 2 seconds left, a slow of 1.5 changes nothing and one of 3
    // replaces them. Objects that cannot move are left alone.
    if (!Data().IsMovingObjectType(victim.gameObject->objectType) ||
        effectTime <= numbers.GetStatisticValue(StatisticType::SLOW_TIME_REMAINING)) {
        return;
    }
    numbers.SetStatisticValue(StatisticType::SLOW_TIME_REMAINING, effectTime);
}

void ServerAbilityEffectManager::PoisonPlayerOrAI(ObjectNetworkHandler& victim, std::uint16_t ownerOfPoisoner,
                                                  PhysicsComponent* poisoner, float poisoningTime,
                                                  float poisoningDamage, AbilityType sourceAbility) {
    if (!Data().IsMovingObjectType(victim.gameObject->objectType)) return;
    // The flag chooses between two ways of keeping poison, and only one runs per call. As a status
    // effect, it leaves the comparison with any poison already present to AddStatusEffect, and the
    // poisoner's body is not used.
    if (Shared().configurationManager->IsFlagEnabled(ConfigurationManager::Flag::POISON_AS_STATUS_EFFECT)) {
        StatusEffectInformation effect;
        effect.effectType = StatusEffectType::POISON;
        effect.amountPerTick = poisoningDamage;
        effect.ticksLeft = ToTicks(poisoningTime);
        effect.sourceId = ownerOfPoisoner;
        effect.sourceType = sourceAbility;
        ApplyStatusEffectToTargets(effect, {victim.gameObject->serverObjectID});
        return;
    }
    SharedAbilityHandler& numbers = *victim.sharedAbilityHandler;
    // A poison that is not longer than the present one is dropped whole, so the earlier poisoner,
    // damage and ability also stay on record.
    if (poisoningTime <= numbers.GetStatisticValue(StatisticType::POISON_TIME_REMAINING)) return;
    numbers.SetStatisticValue(StatisticType::POISON_TIME_REMAINING, poisoningTime);
    // The time alone does not say who poisoned or how hard, so that goes to the moving component.
    // Players and creatures are both reached through this one type, and only the warning tells
    // them apart.
    if (auto* mover = victim.gameObject->GetComponent<MovingObjectComponent>()) {
        mover->SetLastPoisonedBy(ownerOfPoisoner, poisoner, poisoningDamage, sourceAbility);
    } else {
        Log().Warn("ZandrelManager PoisonPlayerOrAI() {0} null",
                   Data().IsPlayerType(victim.gameObject->objectType) ? "PlayerComponent" : "AIComponent");
    }
}

}  // namespace zandrel
