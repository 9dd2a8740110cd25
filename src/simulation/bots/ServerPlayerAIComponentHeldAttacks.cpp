// How a bot charges a blow, a shot or a run, holds up a shield, and lets go.

#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// What it becomes when it was held for less than that; without a blow it is held on. The stopwatch begins at 1.
struct ShortForm {
    AbilityType blow = AbilityType::UNINITIALIZED;
    float before = 0;
};

ShortForm ShortFormOf(AbilityType attack, const GameData& data) {
    if (attack == AbilityType::RAM_CHARGE) return {data.ramChargeFallbackAbility, data.minimumRamChargeTime};
    if (attack == AbilityType::BULLET_HOOK) return {AbilityType::HOOKSHOT_MELEE, data.minimumHookChargeTime};
    if (attack == AbilityType::BULLET_ROCK) return {.before = 2};
    return {};
}

}  // namespace

/// None for who strikes or shoots at once.
StatisticType ServerPlayerAIComponent::GetStopwatchOfHeldAttack() const {
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    if (Data().IsChargeAbility(attack)) return StatisticType::CHARGING;
    return Data().IsBlockAbility(attack) ? StatisticType::BLOCKING : StatisticType::UNINITIALIZED;
}

float ServerPlayerAIComponent::GetTimeOfHolding() const {
    const StatisticType stopwatch = GetStopwatchOfHeldAttack();
    return stopwatch != StatisticType::UNINITIALIZED ? Numbers().GetStatisticValueIfExists(stopwatch, 0) : 0;
}

// A shot or a run grows on the way to the enemy; a spin hurts only who is near.
void ServerPlayerAIComponent::BeginHolding(AbilityType attack) {
    constexpr float WORTH_SPINNING = 2;
    if (attack == AbilityType::SPINNER_MELEE && distanceToTarget > WORTH_SPINNING) return;
    if (!Spend(attack)) return;
    Use(attack, Position(), targetPhysicsComponent->GetPosition(), AbilityAction::CHARGE);
}

void ServerPlayerAIComponent::LetGoIfWorthwhile() {
    const bool isStunned = Numbers().GetMaxStatusEffectTicksLeftFor(StatusEffectType::STUN) > 0;
    if (isStunned || !IsHoldingAttack()) return;
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    const float held = GetTimeOfHolding();
    const ShortForm shortForm = ShortFormOf(attack, Data());
    if (!HasValidTarget(true)) {
        // The enemy got away.
        const AbilityType blow = shortForm.blow != AbilityType::UNINITIALIZED ? shortForm.blow : attack;
        if (Data().IsAtMaxCharge(held)) Attack(blow, lastKnownOpponentPosition, {});
        return;
    }
    const AbilityType released = held < shortForm.before ? shortForm.blow : attack;
    if (released == AbilityType::UNINITIALIZED || !IsWorthLettingGo(released, held)) return;
    Attack(released, targetPhysicsComponent->GetPosition(), targetPhysicsComponent->body->LinearVelocity());
}

bool ServerPlayerAIComponent::IsWorthLettingGo(AbilityType attack, float held) const {
    const float distance = KessVec2::Distance(targetPhysicsComponent->GetPosition(), Position());
    const bool isInReach = distance <= GetReachOfHeldAttack(attack, held);
    if (attack == AbilityType::SPINNER_MELEE) return !isInReach || Data().IsAtMaxCharge(held);
    // Large things are never in plain view.
    return isInReach && (targetIsVisible || Data().IsAtMaxCharge(held));
}

float ServerPlayerAIComponent::GetReachOfHeldAttack(AbilityType attack, float held) const {
    const float range = Data().GetRangeLimitForAbility(attack);
    if (!Data().IsDashAttackAbility(attack)) return range;
    const int steps = playerComponent->sharedPlayerComponent->GetNumDashAttackPlayerCommands(attack, held);
    return range + static_cast<float>(steps) * Data().rogueAttackSpeed * KessWorld::DELTA_TIME;
}

}  // namespace zandrel
