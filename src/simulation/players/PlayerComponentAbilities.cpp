// A player's abilities, its dash attacks, and the abilities that it gains and loses.

#include <algorithm>

#include "AbilityData.pb.h"

#include "core/LoggerBase.h"
#include "core/Names.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/combat/ServerAbilityEffectManager.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/players/PlayerMatchResultExtensions.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

using UseResult = SharedAbilityHandler::UseAbilityReturnType;

namespace {

/// Why a use was refused, for the log.
std::string Explain(UseResult result, const SharedAbilityHandler& numbers, AbilityType ability) {
    // The switch has no default, so a value without a case leaves it and gets the empty text at
    // the end.
    switch (result) {
        // A statistic that the player does not have is logged as 0, so the text cannot tell an
        // empty store from a missing one.
        case UseResult::NOTENOUGH:
            return fmt::format("NOTENOUGH attack charge available: {0} mana available: {1}",
                               numbers.GetStatisticValueIfExists(StatisticType::ATTACK_CHARGE, 0),
                               numbers.GetStatisticValueIfExists(StatisticType::MANA, 0));
        case UseResult::COOLDOWN:
            return fmt::format("COOLDOWN time remaining: {0}", numbers.GetCurrentCooldownForAbility(ability));
        case UseResult::SUCCESS:
            return "SUCCESS";
        case UseResult::FAILURE:
            return "FAILURE";
    }
    return {};
}

}  // namespace

// Asks the shared handler first and executes only on SUCCESS, except that a free attack goes ahead
// whatever the answer. The handler's own answer is returned even then, so for a free attack the
// result does not tell whether the use was executed.
UseResult PlayerComponent::SpendAndUseAbility(const UseAbilityEvent& event, bool freeAttack) {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    const UseResult result = numbers.UseAbilityIfPossible(event.abilityType, !freeAttack, false);
    if (result == UseResult::SUCCESS || freeAttack) {
        ExecuteUseAbilityEvent(event);
    } else {
        // WarnOnce remembers the text and not its arguments, so one refusal silences later ones of
        // this player, even for another ability or another reason.
        WarnOnce(
            "PlayerComponent ConsumeClientUpdate, player with id: {0} and type: {1} tried to {2} ability{3} but "
            "returned: {4}",
            actorNumber, NameOf(gameObject->objectType), NameOf(event.action), NameOf(event.abilityType),
            Explain(result, numbers, event.abilityType));
    }
    return result;
}

// Charges nothing itself: SpendAndUseAbility settles the cost before it comes here, and a direct
// caller must have done so too. A use that MayUseAbility rejects ends here with no effect, no
// count and no broadcast.
void PlayerComponent::ExecuteUseAbilityEvent(const UseAbilityEvent& sent) {
    if (!sharedPlayerComponent->MayUseAbility(sent.abilityType, gameObject->objectType)) return;
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    UseAbilityEvent event = sent;
    // Whatever id the sender wrote is replaced by this player's own, so effects and broadcast
    // cannot be attributed to another object.
    event.serverObjectID = gameObject->serverObjectID;
    // What an ability sets off by itself is as strong as the player.
    if (numbers.DoesHaveAbility(event.abilityType, 0) || event.metaLevel == 0) {
        // For an ability that the player holds, the sent level is overwritten by the handler's.
        // Only a level above 0 for an ability it does not hold survives: a 3 stays 3, while a 0 is
        // looked up here.
        event.metaLevel = static_cast<std::uint8_t>(numbers.GetMetaLevelForAbility(event.abilityType));
    }
    // Other actions still run their effects below but do not count as uses in the match result.
    if (event.action == AbilityAction::USE) {
        PlayerMatchResultExtensions::AddAbilityUse(sharedPlayerComponent->sharedPlayerData.playerMatchResult,
                                                   event.abilityType, 0);
    }
    // A dash variant leaves the heal cooldown and the disguise as they are; the reset is for the
    // other abilities.
    if (!Data().IsDashVariantAbilityType(event.abilityType)) numbers.ResetHealCooldownAndDisguise();
    numbers.NotifyOfVisibilityCausingEvent(Zandrel().serverTime);
    Zandrel().abilityEffectManager->ExecuteAbilityEffects(event);
    // The area of interest is centred on the start position in the event, not on where the
    // player's object stands now. The receivers get the corrected copy with the server's id and
    // level.
    Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(
        event, {event.xStartPosition, event.yStartPosition});
}

// --- Gaining and losing abilities ----------------------------------------------------------------------------------

bool PlayerComponent::AddAbilityIfPossible(AbilityType ability, int metaLevel, int usesRemaining) {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    if (!sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) return false;
    // The handler is asked twice with the same ability, level and uses. A refusal in this first
    // pass, with false as the last argument, ends the method before the player is informed; the
    // pass with true at the end gives the return value.
    if (!numbers.CheckOrAddAbilityToCurrentAbilities(ability, metaLevel, usesRemaining, false)) return false;
    objectNetworkHandler->InformPlayerIfNecessary(gameObject->serverObjectID, false);
    const SharedPlayerData& account = sharedPlayerComponent->sharedPlayerData;
    // This only logs. A player with an account id whose details are not COMPLETE still goes on to
    // the call below.
    if (!account.userID.empty() && account.sharedPlayerDataState != SharedPlayerDataState::COMPLETE) {
        Log().Warn(
            "PlayerComponent AddAbilityIfPossible FAILED for player with id: {0} abilitytype: {1} gamesparks id is "
            "currently: {2} sharedPlayerDataState: {3}",
            actorNumber, NameOf(ability), account.userID, NameOf(account.sharedPlayerDataState));
    }
    return numbers.CheckOrAddAbilityToCurrentAbilities(ability, metaLevel, usesRemaining, true);
}

// The item takes over level and remaining uses, so these are not reset by a drop. It appears where
// the player stands and is created with the player's object id.
void PlayerComponent::DropAsItem(const AbilityInformation& ability) {
    Zandrel().objectManager->CreateDroppedItem(Shared().configurationManager->GetMetaID(ability.abilityType),
                                               gameObject->transform.position, {}, ability.metaLevel,
                                               ability.usesRemaining, gameObject->serverObjectID);
}

void PlayerComponent::DropAbilityIfAble(const AbilityInformation& ability) {
    // Starting abilities are filtered before anything is counted or created, so they leave neither
    // an item nor an entry in the match result.
    if (Data().IsStartingAbilityForAnyPlayerType(ability.abilityType)) return;
    if (ability.abilityType == AbilityType::UNINITIALIZED) {
        Log().Warn("PlayerComponent InventoryUpdateEvent object drop{0} converted to Uninitialized",
                   NameOf(ability.abilityType));
    }
    PlayerMatchResultExtensions::AddAbilityDrop(sharedPlayerComponent->sharedPlayerData.playerMatchResult,
                                                ability.abilityType);
    DropAsItem(ability);
    if (!REMOVE_OBJECTS_WHEN_DROPPING_ABILITIES) return;
    // What the dropped ability had built goes with it. For a spawner the things it generated are
    // removed first and then the spawner itself. If the type is UNINITIALIZED,
    // RemoveAllOwnedObjectsOfType does nothing, so that case needs no check here.
    const ObjectType created = Data().GetSpawnedObjectTypeFromAbility(ability.abilityType);
    if (Data().IsSpawnerType(created))
        RemoveAllOwnedObjectsOfType(GameData::GetSpawnedObjectTypeFromGenerator(created));
    RemoveAllOwnedObjectsOfType(created);
}

void PlayerComponent::SendInventoryUpdateEventIfNecessary() {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    // The flag gathers changes: several between two calls go out as one event that carries the
    // whole current list. It is cleared only after the event is queued.
    if (!numbers.currentAbilitiesChanged) return;
    serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(
        InventoryUpdateEvent{numbers.currentAbilities});
    numbers.currentAbilitiesChanged = false;
}

// --- Dash attacks --------------------------------------------------------------------------------------------------

AbilityType PlayerComponent::GetDashAttack() const {
    // Every type other than RAMMER gets the rogue's dash, so callers must make sure that the
    // player can dash at all.
    return gameObject->objectType == ObjectType::RAMMER ? AbilityType::RAM_CHARGE : AbilityType::ROGUE_DASH_ATTACK;
}

const ::AbilityEffectData::DashAttackData& PlayerComponent::GetDashAttackData() const {
    const auto& ability = Shared().configurationManager->GetAbilityData(GetDashAttack());
    // Only the first use effect is read. Without one, protobuf's default instance stands in; it
    // lives as long as the program, so the returned reference stays valid.
    return ability.useeffects_size() > 0 ? ability.useeffects(0).dashattack()
                                         : ::AbilityEffectData::DashAttackData::default_instance();
}

UseAbilityEvent PlayerComponent::MakeUseAbilityEventForDashAttack(KessVec2 direction, AbilityType attackType) const {
    const KessVec2 start = gameObject->transform.position;
    // Only the direction matters, not its length: from (3, 4) with direction (0, 5) the
    // destination is (3, 5). A zero direction cannot be normalised, so the destination is then the
    // start.
    const KessVec2 end = direction == KessVec2::ZERO ? start : start + direction.normalized();
    UseAbilityEvent event;
    event.serverObjectID = gameObject->serverObjectID;
    event.abilityType = attackType;
    event.xStartPosition = start.x;
    event.yStartPosition = start.y;
    event.xDestination = end.x;
    event.yDestination = end.y;
    event.metaLevel = static_cast<std::uint8_t>(objectNetworkHandler->GetMetaLevel());
    return event;
}

float PlayerComponent::CalcDashAttackDamage(AbilityType attackType,
                                            const ::AbilityEffectData::DashAttackData& data) const {
    // An uncharged dash does the base damage. Otherwise AdjustForCharge gets the base damage, the
    // configured maximum and the charge time.
    const float chargeTime = sharedPlayerComponent->dashAttackChargeTime;
    if (chargeTime <= 0) return data.damage();
    const float full = Shared().configurationManager->GetMaxStatValueForDashAttack(attackType, StatisticType::DAMAGE);
    return Data().AdjustForCharge(data.damage(), full, chargeTime);
}

// Both the hits along the way and the final blow come through here, so they share one memory of
// bodies, and a body struck earlier in the dash is spared later.
void PlayerComponent::StrikeInDash(KessVec2 direction, float range, float angle) {
    const ::AbilityEffectData::DashAttackData& data = GetDashAttackData();
    // Bodies are pooled: what was struck and went may be something else by now.
    std::vector<KessBody*> struck;
    for (const Ref<KessBody>& body : kessBodiesHitByDashAttack) {
        if (body && body->IsInWorld()) struck.push_back(body.Get());
    }
    const std::size_t struckBefore = struck.size();
    MeleeAttack attack;
    attack.damage = CalcDashAttackDamage(GetDashAttack(), data);
    attack.range = range;
    attack.attackConeAngle = angle;
    attack.slowTime = data.slowtime();
    attack.stunTime = data.stuntime();
    attack.lifestealRatio = data.lifestealratio();
    // One list serves both purposes: the bodies already in it are spared, and those newly hit are
    // added behind them.
    attack.doNotDamageList = &struck;
    attack.attackedBodies = &struck;
    Zandrel().abilityEffectManager->PerformMeleeAttack(
        *gameObject, MakeUseAbilityEventForDashAttack(direction, GetDashAttack()), attack);
    // With 2 bodies struck before and 3 new ones, the list grows to 5 and places 2 to 4 are
    // remembered.
    for (std::size_t place = struckBefore; place < struck.size(); ++place)
        RememberAsStruck(*struck[place]);
}

bool PlayerComponent::WasStruckInDash(const KessBody& body) const {
    return std::find(kessBodiesHitByDashAttack.begin(), kessBodiesHitByDashAttack.end(), &body) !=
           kessBodiesHitByDashAttack.end();
}

void PlayerComponent::RememberAsStruck(KessBody& body) {
    // Keeps the memory free of duplicates and of bodies that have already left the world.
    if (body.IsInWorld() && !WasStruckInDash(body)) kessBodiesHitByDashAttack.emplace_back(&body);
}

void PlayerComponent::AddBodiesHitByDashAttack() {
    // A strike can remove bodies that are still waiting in the list. The raw pointers are
    // therefore turned into Refs before the first strike, and each Ref is tested again before use.
    std::vector<Ref<KessBody>> touched;
    for (KessBody* body : dashAttackBodiesHitThisUpdate)
        touched.emplace_back(body);
    for (const Ref<KessBody>& body : touched) {
        // A strike remembers everything it hits. If A and B are touched together and A's blast
        // reaches B, B is skipped here and sets off no blast of its own.
        if (!body || !body->IsInWorld() || WasStruckInDash(*body)) continue;
        // The cone is a full circle, so the direction serves only to fill in the event's
        // destination.
        StrikeInDash(body->Position() - gameObject->transform.position, GetDashAttackData().aoeradius(),
                     KessMath::TWO_PI);
        // A touched body that the strike did not hit is remembered too, or it would set off
        // another strike on the next contact.
        if (body) RememberAsStruck(*body);
    }
}

void PlayerComponent::OnDashAttackDone(KessVec2 direction) {
    // The closing blow uses the configured range and cone instead of the blast radius.
    StrikeInDash(direction, GetDashAttackData().range(), GetDashAttackData().angle());
    // Only this update's contacts are dropped. The memory of struck bodies stays until
    // ClearBodiesHitByDashAttack is called.
    dashAttackBodiesHitThisUpdate.clear();
}

void PlayerComponent::AddBodiesTouchedByDashAttackForAI() {
    // The list holds raw pointers, so those of an earlier step must go before it is filled again.
    dashAttackBodiesHitThisUpdate.clear();
    sharedPlayerComponent->UpdateBodiesTouchedByRogueDashAttack(gameObject->objectType, *physicsComponent->body,
                                                                dashAttackBodiesHitThisUpdate);
    if (!dashAttackBodiesHitThisUpdate.empty()) AddBodiesHitByDashAttack();
}

void PlayerComponent::ClearBodiesHitByDashAttack() {
    // Has to happen between two dashes, or the victims of the first would be spared in the second.
    kessBodiesHitByDashAttack.clear();
}

}  // namespace zandrel
