// Status effects: what may be put on an object, what each does every half second.

#include <algorithm>

#include "core/CompleteTable.h"
#include "core/LoggerBase.h"
#include "rules/abilities/IAbilityOwner.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// WITH_HEALTH asks for a HEALTH statistic on the object itself, MOVING for an object type that the
// game data counts as moving.
enum class Reach { ALL, WITH_HEALTH, MOVING };

}  // namespace

/// Whom an effect can reach, and what it does by itself. What it changes for as long as it lasts asks for it where that
/// happens: speed below, damage in the server's damage manager.
struct SharedAbilityHandler::StatusEffectRow {
    StatusEffectType type;
    Reach reach = Reach::ALL;
    bool startsAgain = false;  // from the same source, instead of adding up
    // Null for effects that only run down while other code asks for them.
    void (SharedAbilityHandler::*tick)(const StatusEffectInformation&, float amount) = nullptr;  // each half second
};

// LEVEL_UP has no tick, because it works through RefreshMaxBasedEffects when it is added or
// removed. SILENCE and STUN are asked for when an ability is tested.
constexpr SharedAbilityHandler::StatusEffectRow SharedAbilityHandler::STATUS_EFFECTS[] = {
    {.type = StatusEffectType::UNINITIALIZED},
    {.type = StatusEffectType::HEALING, .reach = Reach::WITH_HEALTH, .tick = &SharedAbilityHandler::Heal},
    {.type = StatusEffectType::LEVEL_UP},
    {.type = StatusEffectType::SILENCE, .reach = Reach::MOVING},
    {.type = StatusEffectType::DOOM},
    {.type = StatusEffectType::STUN},
    {.type = StatusEffectType::BERSERK},
    {.type = StatusEffectType::POISON,
     .reach = Reach::WITH_HEALTH,
     .startsAgain = true,
     .tick = &SharedAbilityHandler::SufferPoison},
    {.type = StatusEffectType::DAMAGE_REDUCTION},
};

const SharedAbilityHandler::StatusEffectRow& SharedAbilityHandler::RowOf(StatusEffectType type) {
    return CompleteTable<STATUS_EFFECTS, &StatusEffectRow::type>()[type];
}

bool SharedAbilityHandler::CanReceiveStatusEffect(const StatusEffectInformation& effect) const {
    // Applies to helpful effects as well: a player who is not alive cannot be healed this way.
    if (IsPlayerWhoIsNotAlive()) return false;
    switch (RowOf(effect.effectType).reach) {
        case Reach::WITH_HEALTH:
            return currentStatistics.Has(StatisticType::HEALTH);
        case Reach::MOVING:
            return sharedGameManager.gameData->IsMovingObjectType(objectType);
        case Reach::ALL:
            break;
    }
    return true;
}

bool SharedAbilityHandler::AddStatusEffect(const StatusEffectInformation& effect) {
    if (!CanReceiveStatusEffect(effect)) return false;
    if (RowOf(effect.effectType).startsAgain) {
        bool isRefreshed = false;
        for (StatusEffectInformation& present : currentStatusEffects) {
            // The source is compared by type, so poison from two sources of the same type shares
            // one entry, while another type gets its own.
            if (present.effectType != effect.effectType || present.sourceType != effect.sourceType) continue;
            // The new time replaces the old: with 3 ticks left, a fresh effect of 10 gives 10 and
            // not 13. A shorter or weaker one replaces it too.
            present.ticksLeft = effect.ticksLeft;
            present.amountPerTick = effect.amountPerTick;
            present.index = IncrementChangeIndex();  // players must hear that it lasts longer
            isRefreshed = true;
        }
        if (isRefreshed) return true;
    }
    currentStatusEffects.push_back(effect);
    // Overwrites whatever index the caller passed. The fresh one also serves to find the effect
    // again in RemoveStatusEffect.
    currentStatusEffects.back().index = IncrementChangeIndex();
    // Has to follow the insertion, because the level is worked out from the list.
    RefreshMaxBasedEffects(effect.effectType);
    return true;
}

bool SharedAbilityHandler::RemoveStatusEffect(std::uint32_t index) {
    const auto effect = std::find_if(currentStatusEffects.begin(), currentStatusEffects.end(),
                                     [&](const StatusEffectInformation& present) { return present.index == index; });
    if (effect == currentStatusEffects.end()) return false;
    // Kept aside, since the iterator is no longer valid after the erase. The refresh needs the
    // list without the effect, so it comes last.
    const StatusEffectType type = effect->effectType;
    currentStatusEffects.erase(effect);
    RefreshMaxBasedEffects(type);
    return true;
}

void SharedAbilityHandler::TickStatusEffects() {
    // Runs backwards, so that removing an entry only moves those already handled. The test before
    // the decrement also copes with an empty list and an unsigned index.
    for (std::size_t i = currentStatusEffects.size(); i-- > 0;) {
        // A copy, because applying the effect may change the list and leave a reference dangling.
        const StatusEffectInformation effect = currentStatusEffects[i];
        ApplyStatusEffect(effect);
        // A tick may have cleared the list.
        if (i >= currentStatusEffects.size() || currentStatusEffects[i].index != effect.index) continue;
        std::uint16_t& ticksLeft = currentStatusEffects[i].ticksLeft;
        // Guards the unsigned count, which would wrap from 0 to 65535. The effect was applied
        // before this, so one with a single tick left still acts once and then goes.
        if (ticksLeft > 0) --ticksLeft;
        // Effects also end when health has run out. An object without health reads as 1 here and
        // keeps its effects until their ticks are used up.
        if (ticksLeft == 0 || currentStatistics.Get(StatisticType::HEALTH, 1) <= 0) RemoveStatusEffect(effect.index);
    }
}

void SharedAbilityHandler::ApplyStatusEffect(const StatusEffectInformation& effect) {
    if (!currentStatistics.Has(StatisticType::HEALTH)) {
        sharedGameManager.Log().Error(
            "SharedAbilityHandler ApplyStatusEffect {0} can't be applied to objectType {1} because it does not have "
            "StatisticType.HEALTH",
            NameOf(effect.effectType), NameOf(objectType));
        return;
    }
    const float multiplier = sharedGameManager.roomProperties.damageMultiplier;
    // A multiplier of 0 leaves the amount as it is. Otherwise it scales healing and poison alike:
    // 4 per tick at 1.5 becomes 6.
    const float amount = multiplier != 0 ? effect.amountPerTick * multiplier : effect.amountPerTick;
    if (const auto tick = RowOf(effect.effectType).tick) (this->*tick)(effect, amount);
}

void SharedAbilityHandler::Heal(const StatusEffectInformation& effect, float amount) {
    // Limited to what is missing: at 95 of 100, an amount of 8 heals 5, and the owner is told 5.
    const float healed = std::min(maxHealth - currentStatistics.Get(StatisticType::HEALTH, 0), amount);
    // Poison suspends healing, but the healing effect keeps losing ticks meanwhile.
    if (healed <= 0 || GetMaxStatusEffectTicksLeftFor(StatusEffectType::POISON) > 0) return;
    ChangeStatistic(StatisticType::HEALTH, healed);
    if (owner) owner->OnHealed(effect, healed);
}

void SharedAbilityHandler::SufferPoison(const StatusEffectInformation&, float amount) {
    // Poison alone never kills.
    const float damage = std::min(currentStatistics.Get(StatisticType::HEALTH, 0) - 1, amount);
    if (damage > 0) ChangeStatistic(StatisticType::HEALTH, -damage);
    // Happens even when no damage was possible, so poison keeps holding back regeneration at
    // health 1.
    ResetHealCooldownAndDisguise();
}

float SharedAbilityHandler::GetMaxStatusEffectTicksLeftFor(StatusEffectType type) const {
    std::uint16_t most = 0;
    for (const StatusEffectInformation& effect : currentStatusEffects) {
        if (effect.effectType == type) most = std::max(most, effect.ticksLeft);
    }
    return most;
}

float SharedAbilityHandler::GetMaxStatusEffectValueFor(StatusEffectType type) const {
    // Starts at 0, so a negative amount reads the same as no effect.
    float most = 0;
    for (const StatusEffectInformation& effect : currentStatusEffects) {
        if (effect.effectType == type) most = std::max(most, effect.amountPerTick);
    }
    return most;
}

float SharedAbilityHandler::GetStatusSpeedMultiplier() const {
    // Stun overrides everything below and stops movement completely.
    if (GetMaxStatusEffectTicksLeftFor(StatusEffectType::STUN) > 0) return 0;
    const GameData& data = *sharedGameManager.gameData;
    float speed = 1;
    // Slow and poison do not add up; the smaller factor wins. The states below multiply on top:
    // with factors of 0.5 for slow, 0.7 for poison and 0.8 for charging, the result is 0.5 * 0.8 =
    // 0.4.
    if (GetStatisticValue(StatisticType::SLOW_TIME_REMAINING) > 0) speed = std::min(speed, data.slowSpeedMultiplier);
    if (GetStatisticValue(StatisticType::POISON_TIME_REMAINING) > 0)
        speed = std::min(speed, data.poisonSpeedMultiplier);
    if (currentStatistics.Get(StatisticType::CHARGING, 0) > 0) speed *= data.chargingShotSpeedMultiplier;
    if (currentStatistics.Get(StatisticType::BLOCKING, 0) > 0) speed *= data.blockingSpeedMultiplier;
    if (currentStatistics.Get(StatisticType::DISGUISE_TIME_REMAINING, 0) > 0) speed *= data.disguisedSpeedMultiplier;
    return speed;
}

}  // namespace zandrel
