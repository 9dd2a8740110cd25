// Statistics: one rule for writing them, how they grow back, and which of them players are told.

#include "rules/abilities/SharedAbilityHandler.h"

#include <algorithm>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/abilities/IAbilityOwner.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

// --- Writing -------------------------------------------------------------------------------------------------------

void SharedAbilityHandler::SetStatisticValue(StatisticType statistic, float value) {
    // The value actually stored may differ from the one given, since WriteStatistic clamps it;
    // ChangeStatistic is the call that reports the outcome.
    WriteStatistic(statistic, value);
}

// A missing statistic counts as 0 and is created by the write, so a change of 5 leaves 5. Use
// ChangeStatisticIfExists where nothing should appear.
float SharedAbilityHandler::ChangeStatistic(StatisticType statistic, float delta) {
    return WriteStatistic(statistic, currentStatistics.Get(statistic, 0) + delta);
}

// A dash may be owed; everything else stops at 0.
float SharedAbilityHandler::WriteStatistic(StatisticType statistic, float value) {
    // Makes a first write of 0 count as a change, so that the entry is created; with 0 as the
    // fallback it would be skipped.
    constexpr float ABSENT = -1;
    const GameData& data = *sharedGameManager.gameData;
    // Written as a negation so that NaN, which fails every comparison, becomes 0 as well.
    if (!(value >= 0) && statistic != StatisticType::DASH_TIME) value = 0;
    if (data.IsPlayerType(objectType)) {
        // Only player types have an upper limit here, and only for the statistics listed in the
        // table.
        if (const float* limit = data.playerMaxResourceStats.Find(statistic)) value = std::min(value, *limit);
    }
    // Writing an equal value neither notifies the owner nor moves the index, so regular updates
    // that change nothing stay silent.
    if (currentStatistics.Get(statistic, ABSENT) != value) {
        IncrementChangeIndex();
        currentStatistics.Set(statistic, value);
    }
    return value;
}

// The owner is told before the index grows and, when called from WriteStatistic, before the new
// value is stored. OnStatisticsChanged can thus mark a change but still finds the old value.
std::uint32_t SharedAbilityHandler::IncrementChangeIndex() {
    if (owner) owner->OnStatisticsChanged();
    return ++lastChangeIndex;
}

// Returns -1 without touching anything if the statistic is missing, 0 or negative. For a timer, 0
// therefore means "not running".
float SharedAbilityHandler::ChangeStatisticIfExists(StatisticType statistic, float delta) {
    return currentStatistics.Get(statistic, 0) > 0 ? ChangeStatistic(statistic, delta) : -1;
}

// Takes damage as a negative number and returns the health that is left. The shield absorbs first:
// with a shield of 30, a delta of -50 empties it and passes -20 on to health, while -20 leaves a
// shield of 10 and health as it was.
float SharedAbilityHandler::DamageHealth(float delta) {
    if (delta > 0) {
        sharedGameManager.Log().Warn(
            "SharedAbilityHandler DamageHealth should only be given negative numbers (damage), got {0}", delta);
        return GetStatisticValue(StatisticType::HEALTH);
    }
    const float shield = currentStatistics.Get(StatisticType::SHIELD, 0);
    if (shield > 0) {
        ChangeStatistic(StatisticType::SHIELD, delta);
        // The upper bound of 0 keeps a shield that outlasts the hit from turning into healing.
        delta = std::min(0.0F, shield + delta);
    }
    return delta < 0 ? ChangeStatistic(StatisticType::HEALTH, delta) : GetStatisticValue(StatisticType::HEALTH);
}

// Warns and returns -1 for a missing statistic. DASH_TIME can be negative itself, so -1 alone does
// not prove that it is missing.
float SharedAbilityHandler::GetStatisticValue(StatisticType statistic) const {
    if (currentStatistics.Has(statistic)) return currentStatistics.Get(statistic, 0);
    sharedGameManager.Log().Warn(
        "SharedAbilityHandler trying to access unknown statistictype: {0} with objecttype: {1}", NameOf(statistic),
        NameOf(objectType));
    return -1;
}

// Restores the start value of the object type without regard to the meta level, and never adds a
// statistic that the object lacks.
void SharedAbilityHandler::ResetStatisticValue(StatisticType statistic) {
    if (!currentStatistics.Has(statistic)) return;
    SetStatisticValue(statistic, sharedGameManager.gameData->GetStartStatisticForObjectType(objectType, statistic));
}

// A value above the start value also counts as full; a missing statistic does not.
bool SharedAbilityHandler::IsStatisticAtMax(StatisticType statistic) const {
    return currentStatistics.Has(statistic) && sharedGameManager.gameData->GetStartStatisticForObjectType(
                                                   objectType, statistic) <= currentStatistics.Get(statistic, 0);
}

void SharedAbilityHandler::ResetStartStatistics(ObjectType type, int metaLevel) {
    const GameData& data = *sharedGameManager.gameData;
    // Set before any value is written, because WriteStatistic picks the player limits by
    // objectType.
    objectType = type;
    ChangeCurrentMetaLevel(metaLevel);
    appliedUpgrades = 0;
    currentStatistics.Clear();
    ClearStatusEffects();
    if (const GameData::Statistics* startValues = data.FindStartStatistics(type)) {
        for (const auto& [statistic, value] : *startValues) {
            // Mana starts as a share of its full value: with a start value of 100 and a fill of
            // 0.5 the object begins with 50 and regenerates the rest.
            SetStatisticValue(statistic, statistic == StatisticType::MANA ? value * data.basePlayerManaFill : value);
        }
        // Runs after the loop, so that the plain start values cannot overwrite what is set for the
        // level.
        if (startValues->Contains(StatisticType::HEALTH)) SetStartHealthAndBasicAttackForLevel(metaLevel);
    }
    // Creates the timer's entry with 0 even if the start values do not contain it.
    ResetVisibleRecentlyTimer();
    lastServerTimeToSend = 0;
}

void SharedAbilityHandler::ResetHealCooldownAndDisguise() {
    ResetStatisticValue(StatisticType::HEAL_COOLDOWN);
    ResetStatisticValue(StatisticType::DISGUISE_TIME_REMAINING);
}

// A further event restarts the timer at its full length instead of adding to it; RunStatusTimers
// counts it down.
void SharedAbilityHandler::NotifyOfVisibilityCausingEvent(float serverTime) {
    timeLastVisibilityEvent = serverTime;
    SetStatisticValue(StatisticType::VISIBLE_RECENTLY_TIMER, GameData::visibilityDuration);
}

void SharedAbilityHandler::ResetVisibleRecentlyTimer() {
    timeLastVisibilityEvent = 0;
    SetStatisticValue(StatisticType::VISIBLE_RECENTLY_TIMER, 0);
}

// --- Growing back --------------------------------------------------------------------------------------------------

void SharedAbilityHandler::UpdateStatistics(float deltaTime, const UpdateGroups& groups) {
    if (groups.cooldown) {
        for (auto& [ability, secondsLeft] : currentAbilityCooldownTimes) {
            // A finished cooldown stays in the container at 0 and is not removed.
            secondsLeft = std::max(0.0F, secondsLeft - deltaTime);
        }
    }
    if (groups.manaRegen) {
        RegenerateStatistic(deltaTime, StatisticType::MANA, StatisticType::MANA_REGEN);
        RegenerateStatistic(deltaTime, StatisticType::ATTACK_CHARGE, StatisticType::ATTACK_CHARGE_REGEN);
        RegenerateStatistic(deltaTime, StatisticType::SPECIAL_ATTACK_CHARGE,
                            StatisticType::SPECIAL_ATTACK_CHARGE_REGEN);
    }
    if (groups.healthRegen) RegenerateHealth(deltaTime);
    if (groups.dashRegen) RegenerateDash(deltaTime);
    if (groups.statusTimers) RunStatusTimers(deltaTime);
}

// Needs both the statistic and its regeneration to be present. At 95 of 100, a rate of 20 over
// half a second would give 105 and is cut to 100.
void SharedAbilityHandler::RegenerateStatistic(float deltaTime, StatisticType statistic, StatisticType regeneration) {
    if (!currentStatistics.Has(statistic) || !currentStatistics.Has(regeneration)) return;
    const GameData& data = *sharedGameManager.gameData;
    const float current = currentStatistics.Get(statistic, 0);
    const float full = data.GetStartStatisticForObjectType(objectType, statistic);
    // Also leaves a value above full alone, which the min below would otherwise pull down.
    if (current >= full) return;
    // In the tutorial the object's current regeneration counts; elsewhere the start value does, so
    // changes to the current one have no effect on the rate.
    float rate = sharedGameManager.IsTutorialMode() ? currentStatistics.Get(regeneration, 0)
                                                    : data.GetStartStatisticForObjectType(objectType, regeneration);
    if (regeneration == StatisticType::MANA_REGEN && data.IsPlayerType(objectType)) {
        rate *= data.globalPlayerManaRegenMultiplier;
    }
    SetStatisticValue(statistic, std::min(full, current + rate * deltaTime));
}

// Waits a while after every hit and every attack of one's own.
void SharedAbilityHandler::RegenerateHealth(float deltaTime) {
    constexpr float QUICK_FACTOR = 8;
    const GameData& data = *sharedGameManager.gameData;
    // The cooldown runs down even for an object that cannot heal. The call in which it reaches 0
    // already heals, for the whole deltaTime; without a cooldown statistic healing is not delayed.
    const bool mayHeal = !currentStatistics.Has(StatisticType::HEAL_COOLDOWN) ||
                         ChangeStatistic(StatisticType::HEAL_COOLDOWN, -deltaTime) <= 0;
    if (!mayHeal || !currentStatistics.Has(StatisticType::HEALTH) ||
        !currentStatistics.Has(StatisticType::HEALTH_REGEN)) {
        return;
    }
    const float full = data.GetStartHealthForObjectType(objectType, GetCurrentMetaLevel());
    const float health = currentStatistics.Get(StatisticType::HEALTH, 0);
    if (health >= full) return;
    // A share of full health per second, turned back into points below. With 100 full health and a
    // regeneration of 5, half a second heals 2.5, or 20 when quick. Full health exceeds the
    // current health here, which WriteStatistic keeps from going below 0, so the divisor is not 0.
    float rate = data.GetStartStatisticForObjectType(objectType, StatisticType::HEALTH_REGEN) / full;
    if (sharedGameManager.ShouldRegenQuickly()) rate *= QUICK_FACTOR;
    SetStatisticValue(StatisticType::HEALTH, std::min(full, health + full * rate * deltaTime));
}

void SharedAbilityHandler::RegenerateDash(float deltaTime) {
    constexpr float SENSELESS_DASH = 99999;
    if (!currentStatistics.Has(StatisticType::DASH_TIME)) return;
    const GameData& data = *sharedGameManager.gameData;
    // May be negative while a dash is owed; regeneration then pays off the debt before anything
    // becomes available.
    const float before = currentStatistics.Get(StatisticType::DASH_TIME, 0);
    const float full = data.GetStartStatisticForObjectType(objectType, StatisticType::DASH_TIME);
    if (full <= before) return;
    const float rate = objectType == ObjectType::NINJA ? data.ninjaDashRegen : data.defaultDashRegen;
    // The sum is not cut to full: from 2.9 of 3, a gain of 0.2 gives 3.1 unless a player limit
    // applies, and the check above then stops further growth. Crossing SENSELESS_DASH is only
    // logged.
    if (ChangeStatistic(StatisticType::DASH_TIME, rate * deltaTime) > SENSELESS_DASH) {
        sharedGameManager.Log().Error("UpdateStatistics dashRegen {0}/{1} regen: {2} deltaTime: {3}", before, full,
                                      data.defaultDashRegen, deltaTime);
    }
}

void SharedAbilityHandler::RunStatusTimers(float deltaTime) {
    for (const StatisticType timer : {StatisticType::POISON_TIME_REMAINING, StatisticType::SLOW_TIME_REMAINING,
                                      StatisticType::DISGUISE_TIME_REMAINING, StatisticType::VISIBLE_RECENTLY_TIMER,
                                      StatisticType::DIGGING_TIMER, StatisticType::CASTING_TIME_REMAINING}) {
        // Only running timers are touched, and WriteStatistic stops them at 0: 0.3 seconds left
        // minus 0.5 ends at 0, not below.
        ChangeStatisticIfExists(timer, -deltaTime);
    }
    for (const StatisticType stopwatch : {StatisticType::CHARGING, StatisticType::BLOCKING}) {
        // Counts up, but only once something else has set the value above 0; at 0 the stopwatch
        // stands still.
        ChangeStatisticIfExists(stopwatch, deltaTime);
    }
    ChangeStatisticIfExists(StatisticType::SHIELD, -sharedGameManager.gameData->shieldDecayPerSecond * deltaTime);
}

// --- On the way to players and back --------------------------------------------------------------------------------

std::vector<StatisticValue> SharedAbilityHandler::GetCurrentStatisticsToSend(float serverTime, bool overrideSendMana) {
    lastServerTimeToSend = serverTime;
    std::vector<StatisticValue> values;
    values.reserve(currentStatistics.Size());
    for (std::size_t i = 0; i < currentStatistics.Size(); ++i) {
        const StatisticType statistic = currentStatistics.At(i);
        const bool isDemanded =
            overrideSendMana && (statistic == StatisticType::MANA || statistic == StatisticType::ATTACK_CHARGE);
        if (isDemanded || sharedGameManager.gameData->ShouldSendStatisticForObjectType(statistic, objectType)) {
            values.push_back({statistic, currentStatistics.Get(statistic, 0)});
        }
    }
    return values;
}

// Does not compare the event's serverObjectID with anything, so the caller must have chosen the
// handler it belongs to.
void SharedAbilityHandler::ConsumeStatisticsEvent(const StatisticsEvent& event, float serverTime) {
    ConsumeStatisticsList(event.statistics);
    timeLastStatisticsUpdate = serverTime;
}

void SharedAbilityHandler::ConsumeStatisticsList(const std::vector<StatisticValue>& statistics) {
    // Received values pass through the same clamping and change tracking as local ones. Statistics
    // not in the list keep their values, and of duplicates the last one wins.
    for (const StatisticValue& entry : statistics)
        SetStatisticValue(entry.statisticType, entry.value);
}

// Overwrites the first match or appends, so a list built only through this method holds each
// statistic once.
void StatisticValueTools::SetValueInList(std::vector<StatisticValue>& list, StatisticType statistic, float value) {
    for (StatisticValue& entry : list) {
        if (entry.statisticType != statistic) continue;
        entry.value = value;
        return;
    }
    list.push_back({statistic, value});
}

// Gives 0 for a missing statistic, where GetStatisticValue gives -1, so the result cannot be told
// from a stored 0.
float StatisticValueTools::GetStatisticValueByType(const std::vector<StatisticValue>& list, StatisticType statistic) {
    for (const StatisticValue& entry : list) {
        if (entry.statisticType == statistic) return entry.value;
    }
    return 0;
}

// --- For the log ---------------------------------------------------------------------------------------------------

std::string SharedAbilityHandler::PrintCurrentStatistics() const {
    std::string text = "SharedAbilityHandler: currentStatistics are: ";
    for (std::size_t i = 0; i < currentStatistics.Size(); ++i) {
        const StatisticType statistic = currentStatistics.At(i);
        text += Format("{0} {1:.3f} \n", NameOf(statistic), currentStatistics.Get(statistic, 0));
    }
    return text;
}

std::string SharedAbilityHandler::ListToString(const std::vector<StatisticValue>& statistics) {
    std::string text;
    for (const StatisticValue& statistic : statistics)
        text += Format("{0}: {1}, ", NameOf(statistic.statisticType), statistic.value);
    return text;
}

}  // namespace zandrel
