/*
 * Keeps the numbers of one game object and applies the rules by which they change. The statistics
 * are the shared ground: costs, casting state, health and level all live there, and abilities and
 * status effects both read and write them. Using an ability runs a test, then either begins a cast
 * or pays the costs and starts the cooldown. Status effects run on their own half-second tick and
 * can hold back healing, movement or ability use. The object type and the starting statistics and
 * abilities have to be in place before the starting level is set, since that step looks them up.
 */
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/Signal.h"
#include "protocol/events/AbilityInformation.h"
#include "protocol/events/StatisticValue.h"
#include "protocol/events/StatusEffectInformation.h"
#include "rules/abilities/StatisticMap.h"
#include "schema/Types.h"

namespace zandrel {

class IAbilityOwner;
class SharedGameManager;
struct StatisticsEvent;

/// The numbers behind an object on server and client alike: statistics with their regeneration and limits, abilities
/// with costs, cooldowns, casting and levels, and status effects.
class SharedAbilityHandler {
public:
    // COOLDOWN is also the answer for a player who is not alive. FAILURE covers digging, silence,
    // stun and an ability without defined costs, while NOTENOUGH means that a cost is not covered.
    enum class UseAbilityReturnType : std::uint16_t { NOTENOUGH = 1, COOLDOWN = 2, SUCCESS = 3, FAILURE = 4 };
    // RESOURCES stands for two or more different kinds missing at once. NOTHING also comes back
    // when the single missing kind is none of the four named here.
    enum class ResourcesMissingType : std::uint8_t { NOTHING, MANA, WOOD, STONE, RESOURCES, GOLD };

    explicit SharedAbilityHandler(SharedGameManager& shared) : sharedGameManager(shared) {}

    // --- Statistics ------------------------------------------------------------------------------------------------

    void SetStatisticValue(StatisticType statistic, float value);
    float ChangeStatistic(StatisticType statistic, float delta);
    /// -1 and no change unless the value is above 0, so that timers stop at 0.
    float ChangeStatisticIfExists(StatisticType statistic, float delta);
    /// The shield takes its part first. Gives the health afterwards.
    float DamageHealth(float delta);
    /// -1 with a warning when absent.
    float GetStatisticValue(StatisticType statistic) const;
    float GetStatisticValueIfExists(StatisticType statistic, float defaultValue) const {
        return currentStatistics.Get(statistic, defaultValue);
    }
    bool HasStatistic(StatisticType statistic) const { return currentStatistics.Has(statistic); }
    void ResetStatisticValue(StatisticType statistic);
    bool IsStatisticAtMax(StatisticType statistic) const;
    /// Players are to learn of a change. Gives the index that it got.
    std::uint32_t IncrementChangeIndex();
    void ResetStartStatistics(ObjectType type, int metaLevel);
    void ResetHealCooldownAndDisguise();
    void NotifyOfVisibilityCausingEvent(float serverTime);
    void ResetVisibleRecentlyTimer();

    // The flags start false, so a caller has to name each group that it wants.
    struct UpdateGroups {
        bool cooldown = false;
        bool manaRegen = false;
        bool healthRegen = false;
        bool dashRegen = false;
        bool statusTimers = false;
    };
    void UpdateStatistics(float deltaTime, const UpdateGroups& groups);
    std::vector<StatisticValue> GetCurrentStatisticsToSend(float serverTime, bool overrideSendMana);
    void ConsumeStatisticsEvent(const StatisticsEvent& event, float serverTime);
    void ConsumeStatisticsList(const std::vector<StatisticValue>& statistics);
    std::string PrintCurrentStatistics() const;
    static std::string ListToString(const std::vector<StatisticValue>& statistics);

    // --- Abilities -------------------------------------------------------------------------------------------------

    void AddAbilityToCurrentAbilities(AbilityType ability, int metaLevel, int usesRemaining);
    void RemoveAbilityFromCurrentAbilities(AbilityType ability);
    void SetCurrentAbilities(const std::vector<AbilityInformation>& abilities);
    void ResetStartAbilities(ObjectType type, int metaLevel);
    // With execute false this only tells whether the pickup would work and changes nothing. True
    // covers both a new ability and a raised level.
    bool CheckOrAddAbilityToCurrentAbilities(AbilityType ability, int metaLevel, int usesRemaining, bool execute);
    // The level is inclusive, and 0 asks whether the ability is held at any level.
    bool DoesHaveAbility(AbilityType ability, int minLevel) const;
    // False both when the ability is not held and when its level is already newLevel or higher.
    bool DoesHaveAbilityAtLowerLevel(AbilityType ability, int newLevel) const;
    // Gives 1 for an ability that is not held, so that cooldowns can be looked up for it too.
    int GetMetaLevelForAbility(AbilityType ability) const;
    void SetMetaLevelForAbility(AbilityType ability, int level);
    int GetUsesRemainingForAbility(AbilityType ability) const;
    void SetUsesRemainingForAbility(AbilityType ability, int uses);
    int CountCurrentNonStartingAbilities() const;
    bool HasRoomForMoreAbilities() const;
    bool HasMaxAbilities() const { return !HasRoomForMoreAbilities(); }

    void SetCurrentCooldownForAbility(AbilityType ability);
    float GetCurrentCooldownForAbility(AbilityType ability) const;
    void ResetCooldowns() { currentAbilityCooldownTimes.clear(); }

    // With executeAbility false it only tests. For an ability with a casting time, endCast false
    // begins the cast and endCast true pays for it.
    UseAbilityReturnType UseAbilityIfPossible(AbilityType ability, bool executeAbility, bool endCast);
    UseAbilityReturnType CanUseAbility(AbilityType ability) const { return TestAbility(ability); }
    // Tests nothing itself, so the caller must already know that the ability can be used and has
    // costs defined.
    void PayAndSpendUse(AbilityType ability);
    bool CanAffordCosts(const std::vector<StatisticValue>& costs) const;
    ResourcesMissingType ResourcesNeededForAbility(AbilityType ability) const;

    void StartCastingAbility(AbilityType ability);
    void CancelCastingAbility();
    AbilityType GetCastingAbility() const;

    // Needs objectType, the HEALTH statistic and the basic attack to be there already. It sets
    // health to the full value for the level.
    void SetStartHealthAndBasicAttackForLevel(int metaLevel);
    void ChangeCurrentMetaLevel(int newMetaLevel);
    void FindBasicAbilityAndSetMetaLevel(int metaLevel);
    // Not const, because it first copies the LEVEL statistic into currentMetaLevel.
    int GetCurrentMetaLevel();
    void UpgradeMetaLevel(int count);
    // Only LEVEL_UP leads to any work here, so callers can pass whichever type was just added or
    // removed.
    void RefreshMaxBasedEffects(StatusEffectType changed);

    // --- Status effects --------------------------------------------------------------------------------------------

    bool AddStatusEffect(const StatusEffectInformation& effect);
    bool CanReceiveStatusEffect(const StatusEffectInformation& effect) const;
    // The index is the one that AddStatusEffect gave. False when no effect carries it.
    bool RemoveStatusEffect(std::uint32_t index);
    void ClearStatusEffects() { currentStatusEffects.clear(); }
    void HalfSecondUpdate() { TickStatusEffects(); }
    // The longest remaining time among effects of this type, or 0 when there is none.
    float GetMaxStatusEffectTicksLeftFor(StatusEffectType type) const;
    // The strongest amount among effects of this type, not their sum, and 0 when there is none.
    float GetMaxStatusEffectValueFor(StatusEffectType type) const;
    /// The factor by which movement is slowed or sped up.
    float GetStatusSpeedMultiplier() const;

    // --- State -----------------------------------------------------------------------------------------------------

    ObjectType objectType = ObjectType::UNINITIALIZED;
    // May be null. Without an owner, or with one that has no player, the object counts as no
    // player.
    IAbilityOwner* owner = nullptr;
    bool isAI = false;
    StatisticMap currentStatistics;
    std::vector<AbilityInformation> currentAbilities;
    std::vector<StatusEffectInformation> currentStatusEffects;
    /// Grows with every change that players must learn of.
    std::uint32_t lastChangeIndex = 0;
    bool currentAbilitiesChanged = false;
    float timeLastVisibilityEvent = 0;
    float timeLastStatisticsUpdate = 0;
    float lastServerTimeToSend = 0;
    // Start health for the current level. Healing stops at it, and a level change uses it to work
    // out how much health to add.
    float maxHealth = 0;
    // The level without LEVEL_UP effects and power orbs, which are added on top of it.
    int baseMetaLevel = 0;
    // Levels gained through UpgradeMetaLevel since the starting level was last set.
    int appliedUpgrades = 0;
    int currentMetaLevel = 0;

    Signal<const AbilityInformation&> AbilityAdded;
    // A level change through SetMetaLevelForAbility also raises this with the old level and then
    // AbilityAdded with the new one.
    Signal<const AbilityInformation&> AbilityRemoved;

private:
    float WriteStatistic(StatisticType statistic, float value);
    void RegenerateStatistic(float deltaTime, StatisticType statistic, StatisticType regeneration);
    void RegenerateHealth(float deltaTime);
    void RegenerateDash(float deltaTime);
    void RunStatusTimers(float deltaTime);
    UseAbilityReturnType TestAbility(AbilityType ability) const;
    /// Only living players act and are acted on; whatever is no player always does.
    bool IsPlayerWhoIsNotAlive() const;
    // Testing and paying both ask this, so that a cost skipped in the test is not deducted
    // afterwards.
    bool IsCostWaived(const StatisticValue& cost) const;

    struct StatusEffectRow;
    static const StatusEffectRow STATUS_EFFECTS[];
    static const StatusEffectRow& RowOf(StatusEffectType type);
    void TickStatusEffects();
    void ApplyStatusEffect(const StatusEffectInformation& effect);
    void Heal(const StatusEffectInformation& effect, float amount);
    void SufferPoison(const StatusEffectInformation& effect, float amount);

    SharedGameManager& sharedGameManager;
    // No entry means no cooldown. Entries outlive the removal of their ability, so dropping and
    // regaining it does not shorten the wait.
    std::unordered_map<int, float> currentAbilityCooldownTimes;  // seconds left by ability
};

/// Helpers for the lists of statistics that events carry.
namespace StatisticValueTools {

void SetValueInList(std::vector<StatisticValue>& list, StatisticType statistic, float value);
/// 0 when the list does not hold it.
float GetStatisticValueByType(const std::vector<StatisticValue>& list, StatisticType statistic);

}  // namespace StatisticValueTools

}  // namespace zandrel
