// What an ability is and does, read from its definition.

#include <algorithm>
#include <optional>

#include "AbilityData.pb.h"

#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/math/KessMath.h"
#include "schema/AbilityEffects.h"

namespace zandrel {

// Answers what an ability is, how long it takes and how far and hard it hits, by joining its
// definition from Configuration() with tuning members such as hookIsAChargedShot and the start
// statistics. The predicates read a flag or compare against fixed types, and the cooldown
// functions build on them. Reach and damage go through FindNumber, which walks the use effects in
// order and lets the first one that has the number decide. Nothing is kept between calls, so a
// changed tuning member counts from the next call on.
bool GameData::IsBulletAbility(AbilityType ability) const {
    return Configuration().GetAbilityData(ability).isbulletability();
}
bool GameData::IsMeleeAbility(AbilityType ability) const {
    return Configuration().GetAbilityData(ability).ismeleeability();
}
bool GameData::IsSingleClickAbility(AbilityType ability) const {
    return Configuration().GetAbilityData(ability).issingleclickability();
}
// For BULLET_HOOK the tuning flag alone decides and the definition's own flag is not asked. The
// same flag makes the hook HOOKSHOT's attack and takes away its cooldown, so these three places
// have to change together.
bool GameData::IsChargeAbility(AbilityType ability) const {
    return ability == AbilityType::BULLET_HOOK ? hookIsAChargedShot
                                               : Configuration().GetAbilityData(ability).ischargeability();
}
bool GameData::IsBlockAbility(AbilityType ability) const {
    return ability == AbilityType::SHIELD_MELEE;
}
bool GameData::HasCastingTime(AbilityType ability) const {
    return GetCastingTimeForAbility(ability) > 0;
}
bool GameData::IsConsumableAbility(AbilityType ability) const {
    return GetNumUsesForAbility(ability) > 0;
}
bool GameData::IsDashAttackAbility(AbilityType ability) const {
    return ability == AbilityType::ROGUE_DASH_ATTACK || ability == AbilityType::RAM_CHARGE;
}
bool GameData::IsDashVariantAbilityType(AbilityType ability) const {
    return ability == AbilityType::DASH || ability == AbilityType::QUICK_DASH || ability == AbilityType::LONG_DASH;
}
bool GameData::HasInitialCooldown(AbilityType ability) const {
    return !IsDashVariantAbilityType(ability);
}
bool GameData::isSpecialAttack(AbilityType ability) const {
    return ability == AbilityType::BULLET_TRIDENT || ability == AbilityType::BULLET_HOOK;
}

// One fitting use effect is enough. The two ice princess bullets are answered before their effects
// are looked at.
bool GameData::DoesAbilityRequirePreciseAim(AbilityType ability) const {
    if (ability == AbilityType::BULLET_ICE_PRINCESS || ability == AbilityType::BULLET_CREEP_ICE_PRINCESS) return true;
    const auto& effects = Configuration().GetAbilityData(ability).useeffects();
    return std::any_of(effects.begin(), effects.end(), [this](const auto& effect) {
        const AbilityEffectFacts facts = FactsOf(effect);
        // An effect that creates nothing is asked about as UNINITIALIZED, so the kind lookup gets
        // a type in either case.
        return facts.endsAtTarget || IsFlyingBullet(facts.created.value_or(ObjectType::UNINITIALIZED));
    });
}

// Chooses the abilities whose cooldown GetCooldownForAbilityTypeIncludingMetaLevel divides by the
// level modifier; the rest ignore the level.
bool GameData::RechargesFasterWithLevel(AbilityType ability) const {
    return ability == AbilityType::PHASE || ability == AbilityType::DISGUISE || ability == AbilityType::BERSERK ||
           ability == AbilityType::TALL_GRASS;
}

// Either route suffices: being the owner's attack, or the flag in the definition. An owner without
// starting abilities has UNINITIALIZED as its attack, so UNINITIALIZED counts as basic for it.
bool GameData::isBasicAttack(AbilityType ability, ObjectType ownerType) const {
    return ability == GetAttackAbilityForOwner(ownerType) || Configuration().GetAbilityData(ability).isbasicattack();
}

// --- Abilities of objects ------------------------------------------------------------------------------------------

const std::vector<AbilityType>& GameData::GetStartingAbilitiesPerObjectType(ObjectType type) const {
    // A static empty list lets the function return a reference even for types that have no entry.
    static const std::vector<AbilityType> none;
    const std::vector<AbilityType>* abilities = startingAbilitiesPerObjectType.Find(type);
    return abilities ? *abilities : none;
}

// The first starting ability is the attack, so the order of that list carries meaning. HOOKSHOT
// with the charged hook bypasses its list.
AbilityType GameData::GetAttackAbilityForOwner(ObjectType ownerType) const {
    if (ownerType == ObjectType::HOOKSHOT && hookIsAChargedShot) return AbilityType::BULLET_HOOK;
    const std::vector<AbilityType>& abilities = GetStartingAbilitiesPerObjectType(ownerType);
    return abilities.empty() ? AbilityType::UNINITIALIZED : abilities.front();
}

bool GameData::IsStartingAbilityForAnyPlayerType(AbilityType ability) const {
    for (const auto& character : characters) {
        const std::vector<AbilityType>& abilities = GetStartingAbilitiesPerObjectType(character.first);
        if (std::find(abilities.begin(), abilities.end(), ability) != abilities.end()) return true;
    }
    return false;
}

bool GameData::IsAbilityToChoose(AbilityType ability) const {
    const auto& definition = Configuration().GetAbilityData(ability);
    return (definition.listed() || definition.dropped()) && !IsStartingAbilityForAnyPlayerType(ability);
}

// The first dash in list order wins; UNINITIALIZED means the player type starts without one.
AbilityType GameData::GetDashVariantAbilityTypeForPlayer(ObjectType playerType) const {
    for (const AbilityType ability : GetStartingAbilitiesPerObjectType(playerType)) {
        if (IsDashVariantAbilityType(ability)) return ability;
    }
    return AbilityType::UNINITIALIZED;
}

// The sources are tried in order: the owner's DASH_COOLDOWN for dashes, zero for the charged hook,
// then the ability's own COOLDOWN. With a configured 8 and a globalCooldownMultiplier of 0.5, an
// ordinary ability gets 4, while a basic attack keeps 8.
float GameData::GetAbilityCooldown(AbilityType ability, ObjectType ownerType) const {
    if (IsDashVariantAbilityType(ability)) {
        const Statistics* owner = FindStartStatistics(ownerType);
        const float* cooldown = owner ? owner->Find(StatisticType::DASH_COOLDOWN) : nullptr;
        // Returned without the global multiplier. An owner lacking the statistic falls through to
        // the ability's own value.
        if (cooldown) return *cooldown;
    }
    if (ability == AbilityType::BULLET_HOOK && hookIsAChargedShot) return 0;
    const float* configured = abilityStartStats.At(ability).Find(StatisticType::COOLDOWN);
    const float cooldown = configured ? *configured : 0;
    const bool isFixed = IsDashVariantAbilityType(ability) || isBasicAttack(ability, ownerType);
    return isFixed ? cooldown : cooldown * globalCooldownMultiplier;
}

// A higher level shortens the wait by division: with statModifierPerLevel at 0.1, level 6 gives
// 1.5, so 12 becomes 8. A level below 1 is logged and leaves the cooldown as it was.
float GameData::GetCooldownForAbilityTypeIncludingMetaLevel(AbilityType ability, ObjectType ownerType,
                                                            int metaLevel) const {
    const float cooldown = GetAbilityCooldown(ability, ownerType);
    return RechargesFasterWithLevel(ability) ? cooldown / GetStatModifierForLevel(metaLevel) : cooldown;
}

float GameData::GetCastingTimeForAbility(AbilityType ability) const {
    return Configuration().GetAbilityData(ability).castingtime();
}

int GameData::GetNumUsesForAbility(AbilityType ability) const {
    return static_cast<int>(Configuration().GetAbilityData(ability).numuses());
}

// --- Reach and damage, told by the first use effect that has one ---------------------------------------------------

namespace {

using Facts = AbilityEffectFacts;

// `fact` picks which number of an effect is wanted. A number is either written in the effect or
// named as a statistic of the object it creates; the latter needs `created` to be set, or value()
// throws. A statistic the object lacks comes back as -1 and still ends the search, so a caller's
// value_or covers only the case that no effect has the fact.
std::optional<float> FindNumber(const GameData& data, const ::AbilityData::AbilityData& definition,
                                std::optional<Facts::Number> Facts::*fact, bool quiet = true) {
    for (const auto& effect : definition.useeffects()) {
        const Facts facts = FactsOf(effect);
        const std::optional<Facts::Number>& number = facts.*fact;
        if (!number) continue;
        if (const float* own = std::get_if<float>(&*number)) return *own;
        return data.GetStartStatisticForObjectType(facts.created.value(), std::get<StatisticType>(*number), quiet);
    }
    return std::nullopt;
}

/// The ability that is used again and again while this one is charged.
AbilityType RepeatedWhileCharging(const ::AbilityData::AbilityData& definition) {
    for (const auto& effect : definition.chargeeffects()) {
        // Effects that add some other component, or none, are passed over.
        if (!effect.has_addcomponent() || !effect.addcomponent().has_abilityovertimecomponent()) continue;
        return effect.addcomponent().abilityovertimecomponent().abilitytype();
    }
    return AbilityType::UNINITIALIZED;
}

}  // namespace

// Passing false has a missing range statistic logged, unlike the angle, radius and damage lookups.
// Without any range the limit is 1.
float GameData::GetRangeLimitForAbility(AbilityType ability) const {
    return FindNumber(*this, Configuration().GetAbilityData(ability), &Facts::range, false).value_or(1);
}

// The number found is in degrees and the result in radians, so 90 gives about 1.57.
float GameData::GetAngleForAbility(AbilityType ability) const {
    return FindNumber(*this, Configuration().GetAbilityData(ability), &Facts::angle).value_or(0) * KessMath::DEG_TO_RAD;
}

float GameData::GetAOERadiusForAbility(AbilityType ability) const {
    return FindNumber(*this, Configuration().GetAbilityData(ability), &Facts::radius).value_or(0);
}

ObjectType GameData::GetSpawnedObjectTypeFromAbility(AbilityType ability) const {
    for (const auto& effect : Configuration().GetAbilityData(ability).useeffects()) {
        if (const std::optional<ObjectType> created = FactsOf(effect).created) return *created;
    }
    return ObjectType::UNINITIALIZED;
}

// An ability without damage of its own takes that of the ability repeated while it charges. If A
// has none and repeats B, whose bullet has 40, the second turn returns 40.
float GameData::GetBaseDamageForAbility(AbilityType ability) const {
    constexpr int LONGEST_CHAIN = 10;  // a configuration may let abilities repeat each other
    for (int length = 0; length < LONGEST_CHAIN; ++length) {
        const auto& definition = Configuration().GetAbilityData(ability);
        if (const std::optional<float> damage = FindNumber(*this, definition, &Facts::damage)) return *damage;
        ability = RepeatedWhileCharging(definition);
    }
    return 0;
}

// The first unit of charge time adds nothing, and the guard keeps the fraction from going
// negative. With maxTimeForCharge at 2, a time of 2 is half way: 10 and 30 give 20.
float GameData::AdjustForCharge(float lowValue, float fullValue, float chargeTime) const {
    if (chargeTime <= 1) return lowValue;
    return KessMath::Lerp(lowValue, fullValue, (chargeTime - 1) / maxTimeForCharge);
}

// Uses the same offset of 1 as AdjustForCharge, so with maxTimeForCharge at 2 the full charge is
// reached at 3.
bool GameData::IsAtMaxCharge(float chargeTime) const {
    return maxTimeForCharge <= chargeTime - 1;
}

}  // namespace zandrel
