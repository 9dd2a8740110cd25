/*
 * Looks for creeps around the crystal twice a second and puts a doom effect on each new one, as
 * strong as the creep's own attack. Damage to the crystal itself takes the path through
 * HitForDamage and has no part in this.
 */
#include "simulation/match/ServerDefenseCrystalComponent.h"

#include "protocol/events/StatusEffectInformation.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float REACH = 1;
// Eight ticks last four seconds.
constexpr std::uint16_t TICKS_OF_DOOM = 8;  // half seconds

}  // namespace

float ServerDefenseCrystalComponent::CalcDPS(ObjectType type, int metaLevel) const {
    constexpr float ATTACKS_PER_SECOND = 2;
    // A base damage of 50 with a level modifier of 1.2 gives 120.
    return Data().GetBaseDamageForAbility(Data().GetAttackAbilityForOwner(type)) *
           Data().GetStatModifierForLevel(metaLevel) * ATTACKS_PER_SECOND;
}

void ServerDefenseCrystalComponent::HalfSecondUpdate() {
    // A crystal without health dooms nobody, even while its object still exists.
    if (Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0) <= 0) return;
    for (const ObjectNetworkHandler* creep : Zandrel().FindAllObjectNetworkHandlersInRange(
             *physicsComponent, 1, SharedGameManager::LUMA_TEAM_ID, REACH, true, true)) {
        const bool isCreep =
            creep->physicsComponent && creep->physicsComponent->IsAIObjectType() && creep->ownerID == 0;
        // A creep stays in reach over several updates, so one that already carries doom is passed
        // over and the effect is not applied again every half second.
        if (!isCreep || creep->sharedAbilityHandler->GetMaxStatusEffectValueFor(StatusEffectType::DOOM) > 0) continue;
        StatusEffectInformation doom;
        doom.effectType = StatusEffectType::DOOM;
        doom.amountPerTick = CalcDPS(creep->gameObject->objectType, creep->GetMetaLevel());
        doom.ticksLeft = TICKS_OF_DOOM;
        Zandrel().abilityEffectManager->ApplyStatusEffectToTargets(doom, {creep->gameObject->serverObjectID});
    }
}

}  // namespace zandrel
