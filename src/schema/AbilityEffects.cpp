/*
 * Turns the different kinds of ability effects into one common set of facts, so that callers
 * needn't know each message. FactsOf looks at a single effect, while FindBlow searches the effects
 * of a whole ability. A fact is either a number from the effect or the name of a statistic, which
 * the caller must then look up on the created object.
 */
#include "schema/AbilityEffects.h"

#include "AbilityData.pb.h"
#include "AbilityEffectData.pb.h"

namespace zandrel {

AbilityEffectFacts FactsOf(const ::AbilityEffectData::AbilityEffectData& effect) {
    using Effect = ::AbilityEffectData::AbilityEffectData;
    // Without a default, so that the compiler names an effect that is missing.
    switch (effect.abilityEffectData_case()) {
        case Effect::kCreateObject:
            // Only the spread is the effect's own number. Range, radius and damage are left as
            // statistics of the created object.
            return {.created = effect.createobject().objecttype(),
                    .range = StatisticType::RANGE,
                    .angle = effect.createobject().spread(),
                    .radius = StatisticType::AOE_RADIUS,
                    .damage = StatisticType::DAMAGE};
        case Effect::kCompanionAttack:
            // Mixed sources: the range comes from the effect, the damage from the companion's
            // start statistic.
            return {.created = effect.companionattack().companiontype(),
                    .range = effect.companionattack().range(),
                    .damage = StatisticType::DAMAGE,
                    .endsAtTarget = true};
        case Effect::kMeleeAttack:
            return {.range = effect.meleeattack().range(),
                    .angle = effect.meleeattack().angle(),
                    .damage = effect.meleeattack().damage()};
        case Effect::kChainLightning:
            return {.range = effect.chainlightning().range(),
                    .damage = effect.chainlightning().damage(),
                    .endsAtTarget = true};
        case Effect::kDashAttack:
            return {.radius = effect.dashattack().aoeradius(), .damage = effect.dashattack().damage()};
        case Effect::kTriggerOnHit:
            // Only the damage of the nested blow is told here; its range and angle are reached
            // through FindBlow.
            return {.damage = effect.triggeronhit().meleeattack().damage()};
        case Effect::kSetStatistic:
        case Effect::kChangeStatistic:
        case Effect::kApplyStatusEffect:
        case Effect::kAddComponent:
        case Effect::kDealDamage:
        case Effect::kPhase:
        case Effect::ABILITYEFFECTDATA_NOT_SET:
            break;
    }
    // Reached by the effects listed last: every optional stays empty and endsAtTarget is false.
    return {};
}

// The first matching effect in the list wins, whether direct or nested. The pointer leads into the
// ability's message, so it is valid only while that message lives unchanged.
const ::AbilityEffectData::MeleeAttackData* FindBlow(const ::AbilityData::AbilityData& ability) {
    for (const auto& effect : ability.useeffects()) {
        if (effect.has_meleeattack()) return &effect.meleeattack();
        if (effect.has_triggeronhit()) return &effect.triggeronhit().meleeattack();
    }
    return nullptr;
}

}  // namespace zandrel
