// What happens to an object's numbers every half second.

#include "core/LoggerBase.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/creatures/AIComponent.h"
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

constexpr float HALF_SECOND = 0.5F;
constexpr float DOOM_RADIUS = 0.5F;

}  // namespace

// Order matters here: the doom check reads the status effects before the ability handler runs its
// own half-second pass, and the casting check comes last so that it sees the statistics this pass
// has just written.
void ObjectNetworkHandler::HalfSecondUpdate() {
    // A player whose state forbids movement skips the whole pass: no doom, regeneration, poison or
    // finished cast. Objects without a player component are not held back by this.
    if (playerComponent && !playerComponent->sharedPlayerComponent->DoesStateAllowMovement()) return;
    // The helpers called below use the handler without a null check, so this return has to stay
    // ahead of them.
    if (!sharedAbilityHandler) return;
    CheckForDoomAboutToGoOff();
    sharedAbilityHandler->HalfSecondUpdate();
    // Types without statistics to update still get the doom check and the handler's own pass, but
    // nothing further.
    if (!Data().RequiresStatisticsUpdate(gameObject->objectType)) return;
    UpdateStatisticsForHalfSecond();
    if (playerComponent && physicsComponent) UpdateHiddenState();
    TakePoisonDamage();
    CheckForCastingAbilityCompletion();
}

// The other numbers of a human player go on with its commands.
void ObjectNetworkHandler::UpdateStatisticsForHalfSecond() {
    using Groups = SharedAbilityHandler::UpdateGroups;
    SharedAbilityHandler& handler = *sharedAbilityHandler;
    // A player-type object that has no player component gets no update at all; other objects get
    // only the three groups named here.
    if (!playerComponent) {
        if (Data().IsPlayerType(gameObject->objectType)) return;
        handler.UpdateStatistics(HALF_SECOND, Groups{.cooldown = true, .manaRegen = true, .statusTimers = true});
        return;
    }
    // A bot sends no commands, so its numbers all advance here. The values are positional: adding
    // or reordering members of the struct changes what they switch on.
    if (playerComponent->isServerAIPlayer) {
        handler.UpdateStatistics(HALF_SECOND, Groups{true, true, true, true, true});
        return;
    }
    // The gain is measured as a difference, so it counts what was really added: 80 before and 83
    // after records 3. An unchanged or lower value records nothing.
    const float before = handler.GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    handler.UpdateStatistics(HALF_SECOND, Groups{.healthRegen = true});
    const float healed = handler.GetStatisticValueIfExists(StatisticType::HEALTH, 0) - before;
    if (healed > 0 && Shared().currentGameState == NetworkGameState::PLAYING) {
        PlayerMatchResultExtensions::AddHealAmount(
            playerComponent->sharedPlayerComponent->sharedPlayerData.playerMatchResult, healed,
            AbilityType::UNINITIALIZED);
    }
}

// The caller has made sure that the physics component exists. Being concealed is not enough to be
// hidden: with disguise time left and 0.5 on the visibility timer the player still shows, and
// hides at the first pass that finds the timer at 0.
void ObjectNetworkHandler::UpdateHiddenState() {
    const SharedAbilityHandler& handler = *sharedAbilityHandler;
    const bool isConcealed = handler.GetStatisticValueIfExists(StatisticType::DISGUISE_TIME_REMAINING, 0) > 0 ||
                             handler.GetStatisticValueIfExists(StatisticType::CLOAKED, 0) == 1;
    physicsComponent->isHidden =
        isConcealed && handler.GetStatisticValueIfExists(StatisticType::VISIBLE_RECENTLY_TIMER, 0) <= 0;
    // Derived from the value set just above, so a hidden player loses this flag and a visible one
    // regains it in the same pass.
    physicsComponent->SetFlag(PhysicsMaskBits::AI_OPPONENT, !physicsComponent->isHidden);
}

// Two separate sources are applied in turn, the map's poison zone and a poison effect on the
// object itself, so one pass can hurt the object twice.
void ObjectNetworkHandler::TakePoisonDamage() {
    if (!physicsComponent || !physicsComponent->body) return;
    ServerDamageManager& damage = *Zandrel().damageManager;
    // A creature with owner 0 takes no damage from the zone, though a poison effect can still hurt
    // it.
    const bool isOwnedCreature = aiComponent && ownerID != 0;
    if ((playerComponent || isOwnedCreature) &&
        Shared().mapPoisonManager->IsInPoisonArea(gameObject->transform.position)) {
        damage.DoDamageIfNecessary(*physicsComponent->body, {.changeInHealth = -Data().mapPoisonDamagePerTick});
    }

    // The cast gives both branches of the conditional a common base type. The result is null for
    // an object that is neither player nor creature.
    const MovingObjectComponent* mover =
        playerComponent ? static_cast<MovingObjectComponent*>(playerComponent) : aiComponent;
    // The zone may have killed the object.
    if (!mover || !physicsComponent->body ||
        sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::POISON_TIME_REMAINING, 0) <= 0) {
        return;
    }
    // What carried the poison is often gone by now.
    Hit hit{.ownerID = static_cast<std::uint16_t>(mover->idOfLongTermDamager),
            .changeInHealth = -mover->amountOfLongTermDamagePerTick,
            .shouldKill = !playerComponent,
            .sourceAbility = mover->abilityCausingLongTermDamage};
    // The attacker's body is optional; the damager's id and ability are in the hit either way.
    if (mover->pcOfLongTermDamager) hit.attacker = mover->pcOfLongTermDamager->body;
    damage.DoDamageIfNecessary(*physicsComponent->body, hit);
}

// Fires when a doom effect has exactly one tick left, so one with 3 left is passed over until it
// has come down to 1. The effect's amount per tick becomes the blast's base damage, dealt under
// the doomed object's own owner and team.
void ObjectNetworkHandler::CheckForDoomAboutToGoOff() {
    for (const StatusEffectInformation& effect : sharedAbilityHandler->currentStatusEffects) {
        if (effect.effectType != StatusEffectType::DOOM || effect.ticksLeft != 1) continue;
        // Without a physics component there is no blast, but the object is still removed.
        if (physicsComponent) {
            Zandrel().damageManager->PerformAOEDamageOnObjectsInRange(
                *physicsComponent, {.radius = DOOM_RADIUS,
                                    .baseDamage = effect.amountPerTick,
                                    .ownerID = ownerID,
                                    .teamID = teamID,
                                    .knockbackAbility = AbilityType::EXPLODING_BARREL});
        }
        Zandrel().objectManager->RemoveObjectFromScene(*gameObject);
        // Leaving at once limits the object to one blast and stops walking the effect list after
        // the removal.
        return;
    }
}

void ObjectNetworkHandler::CheckForCastingAbilityCompletion() {
    const AbilityType ability = sharedAbilityHandler->GetCastingAbility();
    const int metaLevel = sharedAbilityHandler->GetMetaLevelForAbility(ability);  // the last one is gone once used
    // The order of these tests matters: the last one really uses the ability, so it may run only
    // when a cast is set and its time has run out. If the use is refused, nobody is told and no
    // effect runs.
    if (ability == AbilityType::UNINITIALIZED ||
        sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::CASTING_TIME_REMAINING, 0) > 0 ||
        sharedAbilityHandler->UseAbilityIfPossible(ability, true, true) !=
            SharedAbilityHandler::UseAbilityReturnType::SUCCESS) {
        return;
    }
    const KessVec2 position = gameObject->transform.position;
    UseAbilityEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    event.abilityType = ability;
    event.action = AbilityAction::END;
    event.xStartPosition = position.x;
    event.yStartPosition = position.y;
    event.metaLevel = static_cast<std::uint8_t>(metaLevel);
    // The same event serves both purposes: players near the object are told of it, and the server
    // then carries out its effects.
    Zandrel().networkManager->SendUnreliableEventToPlayersWithinViewOfPosition(event, position);
    Zandrel().abilityEffectManager->ExecuteAbilityEffects(event);
}

// The server's own matter: nobody is told.
void ObjectNetworkHandler::ExecuteEquipEffects(const AbilityInformation& ability, bool added) {
    UseAbilityEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    event.abilityType = ability.abilityType;
    event.action = added ? AbilityAction::EQUIP : AbilityAction::UNEQUIP;
    event.metaLevel = ability.metaLevel;
    Zandrel().abilityEffectManager->ExecuteAbilityEffects(event);
}

}  // namespace zandrel
