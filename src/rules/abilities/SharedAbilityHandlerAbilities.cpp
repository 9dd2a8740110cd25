// The abilities that an object holds: whether it can use them, what they cost, how they rise.

#include <algorithm>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "rules/abilities/IAbilityOwner.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Gives an iterator, so that callers can erase the entry or change it in place.
auto FindAbility(std::vector<AbilityInformation>& abilities, AbilityType type) {
    return std::find_if(abilities.begin(), abilities.end(),
                        [&](const AbilityInformation& held) { return held.abilityType == type; });
}

// Null when the ability is not held. The pointer leads into the vector and is no longer valid once
// an ability is added or removed.
const AbilityInformation* FindAbility(const std::vector<AbilityInformation>& abilities, AbilityType type) {
    const auto held = std::find_if(abilities.begin(), abilities.end(),
                                   [&](const AbilityInformation& ability) { return ability.abilityType == type; });
    return held == abilities.end() ? nullptr : &*held;
}

}  // namespace

// --- The list ------------------------------------------------------------------------------------------------------

void SharedAbilityHandler::AddAbilityToCurrentAbilities(AbilityType ability, int metaLevel, int usesRemaining) {
    // The level is kept in eight bits, so it has to stay within 0 to 255.
    const AbilityInformation added{ability, static_cast<std::uint8_t>(metaLevel), usesRemaining};
    currentAbilities.push_back(added);
    currentAbilitiesChanged = true;
    // Raised last, so that listeners find the ability already in the list. They get the local
    // copy, which stays valid even if they change the list.
    AbilityAdded.Raise(added);
}

void SharedAbilityHandler::RemoveAbilityFromCurrentAbilities(AbilityType ability) {
    const auto held = FindAbility(currentAbilities, ability);
    if (held == currentAbilities.end()) return;
    // Copied before the erase, because the listeners still need the level and uses of what has
    // gone.
    const AbilityInformation removed = *held;
    currentAbilities.erase(held);
    currentAbilitiesChanged = true;
    AbilityRemoved.Raise(removed);
}

// Goes through the single remove and add steps, so that listeners hear of each ability that leaves
// and each that comes.
void SharedAbilityHandler::SetCurrentAbilities(const std::vector<AbilityInformation>& abilities) {
    const std::vector<AbilityInformation> wanted = abilities;  // may be the own list
    // Removal takes the first match, which is the front entry itself, so each pass shortens the
    // list even when a type occurs twice.
    while (!currentAbilities.empty())
        RemoveAbilityFromCurrentAbilities(currentAbilities.front().abilityType);
    for (const AbilityInformation& ability : wanted) {
        AddAbilityToCurrentAbilities(ability.abilityType, ability.metaLevel, ability.usesRemaining);
    }
}

void SharedAbilityHandler::ResetStartAbilities(ObjectType type, int metaLevel) {
    // Emptied in one go, without AbilityRemoved. The starting abilities added below do raise
    // AbilityAdded.
    currentAbilities.clear();
    currentAbilitiesChanged = true;
    const std::vector<AbilityType> abilities = sharedGameManager.gameData->GetStartingAbilitiesPerObjectType(type);
    for (const AbilityType ability : abilities) {
        AddAbilityToCurrentAbilities(ability, metaLevel, sharedGameManager.gameData->GetNumUsesForAbility(ability));
    }
}

// Picking up what one holds already makes it stronger.
bool SharedAbilityHandler::CheckOrAddAbilityToCurrentAbilities(AbilityType ability, int metaLevel, int usesRemaining,
                                                               bool execute) {
    const GameData& data = *sharedGameManager.gameData;
    const bool isHeld = DoesHaveAbility(ability, 0);
    const int heldLevel = GetMetaLevelForAbility(ability);
    // A consumable does not level up, and neither does an ability that has reached the highest
    // level. Both are then refused as already held.
    const bool levelsUp = isHeld && heldLevel < data.maxInBattleUpgradeLevel && !data.IsConsumableAbility(ability);
    // Raising a held ability takes no new slot, so the room only matters for one that is not held
    // yet.
    if (!levelsUp && (isHeld || !HasRoomForMoreAbilities())) return false;
    // Everything above only reads, so a mere question ends here with nothing changed.
    if (!execute) return true;
    if (levelsUp) {
        // The better of the two levels goes up by one, up to the limit. With a limit of 5, holding
        // level 2 and picking up level 1 gives 3, picking up level 4 gives 5, and picking up level
        // 5 stays at 5.
        const int raisedLevel = std::min(std::max(metaLevel, heldLevel) + 1, data.maxInBattleUpgradeLevel);
        // Replacing the entry tells listeners of the old and the new level and takes over the uses
        // of the pickup. A cooldown that is running goes on, since it is stored apart from the
        // list.
        RemoveAbilityFromCurrentAbilities(ability);
        AddAbilityToCurrentAbilities(ability, raisedLevel, usesRemaining);
        return true;
    }
    AddAbilityToCurrentAbilities(ability, metaLevel, usesRemaining);
    // Only a newly gained ability can start on cooldown. It must be in the list by now, because
    // the cooldown depends on its level.
    if (sharedGameManager.ShouldAbilityUnlockTriggerCooldown()) SetCurrentCooldownForAbility(ability);
    return true;
}

bool SharedAbilityHandler::DoesHaveAbilityAtLowerLevel(AbilityType ability, int newLevel) const {
    return std::any_of(currentAbilities.begin(), currentAbilities.end(), [&](const AbilityInformation& held) {
        return held.abilityType == ability && held.metaLevel < newLevel;
    });
}

bool SharedAbilityHandler::DoesHaveAbility(AbilityType ability, int minLevel) const {
    return std::any_of(currentAbilities.begin(), currentAbilities.end(), [&](const AbilityInformation& held) {
        return held.abilityType == ability && held.metaLevel >= minLevel;
    });
}

int SharedAbilityHandler::GetMetaLevelForAbility(AbilityType ability) const {
    // INTERACT counts as level 1 even when it is held at another level.
    const AbilityInformation* held =
        ability == AbilityType::INTERACT ? nullptr : FindAbility(currentAbilities, ability);
    return held ? held->metaLevel : 1;
}

// What an ability gives for as long as it is held follows its level.
void SharedAbilityHandler::SetMetaLevelForAbility(AbilityType ability, int level) {
    const auto held = FindAbility(currentAbilities, ability);
    // An unchanged level ends here, so listeners are not made to undo and redo the same thing.
    if (held == currentAbilities.end() || held->metaLevel == level) return;
    // Listeners first get the old level, to take back what it gave, and then the new one. The
    // iterator stays in use across both signals, so a listener must not add or remove abilities of
    // this object.
    AbilityRemoved.Raise(*held);
    held->metaLevel = static_cast<std::uint8_t>(level);
    AbilityAdded.Raise(*held);
}

int SharedAbilityHandler::GetUsesRemainingForAbility(AbilityType ability) const {
    const AbilityInformation* held = FindAbility(currentAbilities, ability);
    return held ? held->usesRemaining : 0;
}

void SharedAbilityHandler::SetUsesRemainingForAbility(AbilityType ability, int uses) {
    for (AbilityInformation& held : currentAbilities) {
        // Stops at 0, so spending a use from an empty count does not make it negative.
        if (held.abilityType == ability) held.usesRemaining = std::max(0, uses);
    }
}

int SharedAbilityHandler::CountCurrentNonStartingAbilities() const {
    // Compared by type alone, so a starting ability that has risen in level still does not count.
    const auto& starting = sharedGameManager.gameData->GetStartingAbilitiesPerObjectType(objectType);
    return static_cast<int>(
        std::count_if(currentAbilities.begin(), currentAbilities.end(), [&](const AbilityInformation& held) {
            return std::find(starting.begin(), starting.end(), held.abilityType) == starting.end();
        }));
}

bool SharedAbilityHandler::HasRoomForMoreAbilities() const {
    // Starting abilities take no slot. With a limit of 3, a player with two starting abilities and
    // two others still has room for one more.
    return CountCurrentNonStartingAbilities() < sharedGameManager.gameData->playerMaxNonStartingAbilitySlots;
}

// --- Use -----------------------------------------------------------------------------------------------------------

void SharedAbilityHandler::SetCurrentCooldownForAbility(AbilityType ability) {
    // Overwrites what was left of an earlier cooldown. The level is read from the list, and an
    // ability that is not held is timed as level 1.
    currentAbilityCooldownTimes[ability] = sharedGameManager.gameData->GetCooldownForAbilityTypeIncludingMetaLevel(
        ability, objectType, GetMetaLevelForAbility(ability));
}

float SharedAbilityHandler::GetCurrentCooldownForAbility(AbilityType ability) const {
    const auto cooldown = currentAbilityCooldownTimes.find(ability);
    return cooldown == currentAbilityCooldownTimes.end() ? 0 : cooldown->second;
}

SharedAbilityHandler::UseAbilityReturnType SharedAbilityHandler::UseAbilityIfPossible(AbilityType ability,
                                                                                      bool executeAbility,
                                                                                      bool endCast) {
    // The test runs again at the end of a cast, so a stun, a silence or a lack of mana that came
    // up meanwhile still prevents the payment.
    const UseAbilityReturnType answer = TestAbility(ability);
    if (answer != UseAbilityReturnType::SUCCESS || !executeAbility) return answer;
    // What takes time to cast is paid when the cast is complete. Whoever asks again meanwhile does not begin anew.
    if (!endCast && sharedGameManager.gameData->HasCastingTime(ability)) {
        if (GetCastingAbility() != ability) StartCastingAbility(ability);
        // The answer is SUCCESS although nothing has been paid and no cooldown has started. Both
        // follow when the call comes with endCast true.
        return answer;
    }
    PayAndSpendUse(ability);
    return answer;
}

SharedAbilityHandler::UseAbilityReturnType SharedAbilityHandler::TestAbility(AbilityType ability) const {
    const GameData& data = *sharedGameManager.gameData;
    const bool isBasic = data.isBasicAttack(ability, objectType);
    // Players who are not alive get COOLDOWN for everything but their basic attack, which goes on
    // to the checks below.
    if (!isBasic && IsPlayerWhoIsNotAlive()) return UseAbilityReturnType::COOLDOWN;
    // While digging, a digger can do nothing but DASH, so its basic attack is refused as well.
    const bool isDigging = objectType == ObjectType::DIGGER && ability != AbilityType::DASH &&
                           currentStatistics.Get(StatisticType::DIGGING, 0) != 0;
    // Silence spares the basic attack and the dash variants. It is read by its amount, so a
    // silence effect needs an amount above 0 to work, whereas stun is judged by its remaining
    // ticks.
    const bool isSilenced = GetMaxStatusEffectValueFor(StatusEffectType::SILENCE) > 0 && !isBasic &&
                            !data.IsDashVariantAbilityType(ability);
    if (isDigging || isSilenced || GetMaxStatusEffectTicksLeftFor(StatusEffectType::STUN) > 0) {
        return UseAbilityReturnType::FAILURE;
    }
    // An ability without an entry is refused, while one with an empty list of costs is free.
    const std::vector<StatisticValue>* costs = data.abilityCosts.Find(ability);
    if (!costs) {
        sharedGameManager.Log().Warn(
            "SharedAbilityHandler UseAbilityIfPossible, {0} using ability: {1} with no costs defined",
            NameOf(objectType), NameOf(ability));
        return UseAbilityReturnType::FAILURE;
    }
    for (const StatisticValue& cost : *costs) {
        if (IsCostWaived(cost)) continue;
        // A statistic that the object lacks counts as -1, so even a cost of 0 is not covered: -1
        // is less than 0.
        if (currentStatistics.Get(cost.statisticType, -1) < cost.value) return UseAbilityReturnType::NOTENOUGH;
    }
    // Costs are checked before the cooldown, so an ability that is both too expensive and cooling
    // down answers NOTENOUGH.
    return GetCurrentCooldownForAbility(ability) > 0 ? UseAbilityReturnType::COOLDOWN : UseAbilityReturnType::SUCCESS;
}

bool SharedAbilityHandler::IsPlayerWhoIsNotAlive() const {
    // Without an owner or a player component the answer is false, which lets objects that are no
    // players act freely.
    const SharedPlayerComponent* player = owner ? owner->GetSharedPlayer() : nullptr;
    return player && player->playerState != PlayerState::ALIVE;
}

bool SharedAbilityHandler::IsCostWaived(const StatisticValue& cost) const {
    return cost.statisticType == StatisticType::ATTACK_CHARGE && sharedGameManager.UseStopToShoot();
}

// The change index stays: the client has counted the costs itself.
void SharedAbilityHandler::PayAndSpendUse(AbilityType ability) {
    const GameData& data = *sharedGameManager.gameData;
    // Subtracts without checking the balance. On the way through UseAbilityIfPossible, TestAbility
    // has already made sure that costs exist and are covered.
    for (const StatisticValue& cost : data.abilityCosts.At(ability)) {
        if (IsCostWaived(cost)) continue;
        currentStatistics.Set(cost.statisticType, currentStatistics.Get(cost.statisticType, 0) - cost.value);
    }
    // Has to come before a used-up consumable is removed below, or its cooldown would be that of
    // level 1.
    SetCurrentCooldownForAbility(ability);
    // Dash variants leave the heal cooldown and the disguise alone; any other ability resets them.
    if (!data.IsDashVariantAbilityType(ability)) ResetHealCooldownAndDisguise();
    if (data.IsConsumableAbility(ability)) {
        // Read before the count goes down. With 2 uses, 1 is left and the ability stays. With 1
        // use, the count becomes 0 and the ability is removed, so its AbilityRemoved signal
        // carries 0 uses.
        const int uses = GetUsesRemainingForAbility(ability);
        SetUsesRemainingForAbility(ability, uses - 1);
        if (uses == 1) RemoveAbilityFromCurrentAbilities(ability);
    }
    // 0 means that nothing is being cast, so the next request for an ability with a casting time
    // begins a fresh cast.
    SetStatisticValue(StatisticType::CASTING_ABILITY, 0);
}

bool SharedAbilityHandler::CanAffordCosts(const std::vector<StatisticValue>& costs) const {
    return std::all_of(costs.begin(), costs.end(), [this](const StatisticValue& cost) {
        // A statistic that is absent gives -1 with a warning and so fails even a cost of 0.
        // Nothing is waived here, not even ATTACK_CHARGE.
        return GetStatisticValue(cost.statisticType) >= cost.value;
    });
}

SharedAbilityHandler::ResourcesMissingType SharedAbilityHandler::ResourcesNeededForAbility(AbilityType ability) const {
    std::vector<StatisticType> missing;
    for (const StatisticValue& cost : sharedGameManager.gameData->abilityCosts.At(ability)) {
        if (currentStatistics.Get(cost.statisticType, 0) >= cost.value) continue;
        // Each kind is noted once, so two unmet costs in wood still answer WOOD and not RESOURCES.
        if (std::find(missing.begin(), missing.end(), cost.statisticType) == missing.end()) {
            missing.push_back(cost.statisticType);
        }
    }
    if (missing.empty()) return ResourcesMissingType::NOTHING;
    // Wood and stone both missing, for example, give RESOURCES, whatever the amounts.
    if (missing.size() > 1) return ResourcesMissingType::RESOURCES;
    switch (missing.front()) {
        case StatisticType::WOOD:
            return ResourcesMissingType::WOOD;
        case StatisticType::STONE:
            return ResourcesMissingType::STONE;
        case StatisticType::MANA:
            return ResourcesMissingType::MANA;
        case StatisticType::GOLD:
            return ResourcesMissingType::GOLD;
        default:
            return ResourcesMissingType::NOTHING;
    }
}

void SharedAbilityHandler::StartCastingAbility(AbilityType ability) {
    // The ability is kept as its number in a float statistic, and GetCastingAbility turns it back.
    SetStatisticValue(StatisticType::CASTING_ABILITY, static_cast<float>(ability));
    SetStatisticValue(StatisticType::CASTING_TIME_REMAINING,
                      sharedGameManager.gameData->GetCastingTimeForAbility(ability));
}

void SharedAbilityHandler::CancelCastingAbility() {
    // There is nothing to refund, since costs are taken only when a cast is complete.
    SetStatisticValue(StatisticType::CASTING_ABILITY, 0);
}

AbilityType SharedAbilityHandler::GetCastingAbility() const {
    // Rounded to a whole number before the cast back to an ability. An absent statistic reads as
    // 0, the same as no cast.
    return static_cast<AbilityType>(RoundHalfToEven(currentStatistics.Get(StatisticType::CASTING_ABILITY, 0)));
}

// --- Levels --------------------------------------------------------------------------------------------------------

void SharedAbilityHandler::SetStartHealthAndBasicAttackForLevel(int metaLevel) {
    // The level fields are set before the early return below, so the types that stop there still
    // have them.
    baseMetaLevel = metaLevel;
    appliedUpgrades = 0;
    currentMetaLevel = metaLevel;
    if (objectType == ObjectType::LOOT || objectType == ObjectType::POISON_CLOUD ||
        objectType == ObjectType::PICKUP_TRIDENT) {
        return;
    }
    SetStatisticValue(StatisticType::LEVEL, static_cast<float>(metaLevel));
    if (currentStatistics.Has(StatisticType::HEALTH)) {
        // Taken only for objects with a HEALTH statistic; for others maxHealth keeps its earlier
        // value and a warning is logged.
        maxHealth = sharedGameManager.gameData->GetStartHealthForObjectType(objectType, metaLevel);
        SetStatisticValue(StatisticType::HEALTH, maxHealth);
    } else {
        sharedGameManager.Log().Warn(
            "SharedAbilityHandler SetStartHealthAndBasicAttackForLevel called on object of type: {0} which does not "
            "have a health statistic",
            NameOf(objectType));
    }
    FindBasicAbilityAndSetMetaLevel(metaLevel);
}

void SharedAbilityHandler::FindBasicAbilityAndSetMetaLevel(int metaLevel) {
    if (!sharedGameManager.gameData->IsMovingObjectType(objectType)) return;
    // Has no effect unless the attack ability is already in the list.
    SetMetaLevelForAbility(sharedGameManager.gameData->GetAttackAbilityForOwner(objectType), metaLevel);
}

// Health that is missing stays missing.
void SharedAbilityHandler::ChangeCurrentMetaLevel(int newMetaLevel) {
    // Levels below 1 are ignored, and an unchanged level leaves health and listeners untouched.
    if (newMetaLevel < 1 || newMetaLevel == currentMetaLevel) return;
    const float newMaxHealth = sharedGameManager.gameData->GetStartHealthForObjectType(objectType, newMetaLevel);
    if (currentStatistics.Has(StatisticType::HEALTH)) {
        // With a maximum of 100 and health 60, a new maximum of 120 adds 20 and gives 80, so 40 is
        // still missing.
        const float added = newMaxHealth - maxHealth;
        if (added > 0) ChangeStatistic(StatisticType::HEALTH, added);
        // A lower maximum only cuts what lies above it. If it falls to 80, health 90 becomes 80,
        // while health 60 stays.
        if (newMaxHealth < currentStatistics.Get(StatisticType::HEALTH, 0)) {
            SetStatisticValue(StatisticType::HEALTH, newMaxHealth);
        }
    }
    FindBasicAbilityAndSetMetaLevel(newMetaLevel);
    SetStatisticValue(StatisticType::LEVEL, static_cast<float>(newMetaLevel));
    // Replaced only now, because the difference above needs the old maximum.
    maxHealth = newMaxHealth;
    currentMetaLevel = newMetaLevel;
}

int SharedAbilityHandler::GetCurrentMetaLevel() {
    // The LEVEL statistic wins where there is one; otherwise the stored level stays.
    currentMetaLevel =
        static_cast<int>(currentStatistics.Get(StatisticType::LEVEL, static_cast<float>(currentMetaLevel)));
    return currentMetaLevel;
}

void SharedAbilityHandler::UpgradeMetaLevel(int count) {
    // Cuts the count to what the limit leaves. With a limit of 5 and a base level of 3, a count of
    // 4 becomes 2.
    count = std::min(count, sharedGameManager.gameData->maxInBattleUpgradeLevel - baseMetaLevel);
    // Raising the base keeps the gain when a LEVEL_UP effect later runs out.
    baseMetaLevel += count;
    appliedUpgrades += count;
    RefreshMaxBasedEffects(StatusEffectType::LEVEL_UP);
}

void SharedAbilityHandler::RefreshMaxBasedEffects(StatusEffectType changed) {
    if (changed != StatusEffectType::LEVEL_UP) return;
    // Only the strongest LEVEL_UP effect counts, while each orb does. A base of 2 with effects of
    // 1 and 2 and three orbs gives 2 + 2 + 3 = 7. The upgrade limit is not applied to this sum.
    ChangeCurrentMetaLevel(static_cast<int>(GetMaxStatusEffectValueFor(StatusEffectType::LEVEL_UP)) + baseMetaLevel +
                           static_cast<int>(currentStatistics.Get(StatisticType::POWER_ORBS, 0)));
}

}  // namespace zandrel
