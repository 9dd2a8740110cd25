// A mode can change any tuning value by a text: one line for each value, with the way to it in front.
//
//     attackDelay = 0.4 ; a comment
//     objectStartStats.Wall.Health = 1200
//     abilityCosts.Wall = Wood:20

#include <algorithm>
#include <cctype>
#include <google/protobuf/generated_enum_reflection.h>
#include <optional>
#include <stdexcept>
#include <type_traits>
#include <variant>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Turns lines of text into changed members of GameData. ApplyGameModePatches takes the text of the
// current mode and hands each line to ApplyPatchToSession, which cuts off the comment and splits
// the rest at '=' and '.'. Ability costs have their own function; for other values Fields() finds
// the member by the first part, and the ApplyTo overloads of Patch go down one part at a time
// until the text can be converted and stored. Whatever fails is thrown as std::invalid_argument
// and logged in ApplyPatchToSession, so one bad line does not stop those after it.
bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

/// By the program's name of the value, or by its number.
template <class Enumeration>
std::optional<Enumeration> ParseName(std::string_view text, bool ignoreCase) {
    // A number is tried first and cast directly, without a look at the names.
    if (const auto number = ParseNumber<int>(text)) return static_cast<Enumeration>(*number);
    const auto* names = google::protobuf::GetEnumDescriptor<Enumeration>();
    for (int i = 0; i < names->value_count(); ++i) {
        // The text is compared with the name ProgramName makes of the descriptor's entry, not with
        // the entry as it is spelled there.
        const std::string name = ProgramName(names->value(i)->name());
        if (ignoreCase ? EqualsIgnoringCase(name, text) : name == text) {
            return static_cast<Enumeration>(names->value(i)->number());
        }
    }
    return std::nullopt;
}

// Chooses the reading by the target's type at compile time. An empty result means the text does
// not fit, and Patch::Convert makes the message of it. A string takes any text, and names of
// enumerators match in any case here.
template <class T>
std::optional<T> Parse(std::string_view text) {
    if constexpr (std::is_same_v<T, std::string>) {
        return std::string(text);
    } else if constexpr (std::is_same_v<T, bool>) {
        if (EqualsIgnoringCase(text, "true")) return true;
        // Only the two words count, so "yes" is refused. The false is wrapped in an optional
        // because a bare false and nullopt have no common type for the conditional.
        return EqualsIgnoringCase(text, "false") ? std::optional(false) : std::nullopt;
    } else if constexpr (std::is_enum_v<T>) {
        return ParseName<T>(text, true);
    } else {
        return ParseNumber<T>(text);
    }
}

// The name is used in the message about a failed conversion. bool is tested before the integral
// types because it is one of them and would be called "integer".
template <class T>
std::string TypeName() {
    if constexpr (std::is_enum_v<T>) {
        return google::protobuf::GetEnumDescriptor<T>()->name();
    } else if constexpr (std::is_same_v<T, bool>) {
        return "bool";
    } else if constexpr (std::is_same_v<T, float>) {
        return "float";
    } else {
        return std::is_integral_v<T> ? "integer" : "string";
    }
}

/// One line on its way through the data. Whatever stops it is thrown as the text to log.
class Patch {
public:
    Patch(std::vector<std::string_view> pathParts, std::string_view newValue, std::string_view wholeLine)
        : parts(std::move(pathParts)), value(newValue), line(wholeLine) {}

    // Uses up one part as the key. For objectStartStats.Wall.Health the first call, at index 1,
    // finds the statistics of Wall; the second, at index 2, has Health as its last key and sets
    // the number.
    template <class Key, class Value>
    void ApplyTo(OrderedMap<Key, Value>& map, std::size_t index) const {
        // The path ended at the table itself, as in `objectStartStats = 5`, and a table cannot be
        // written as one text.
        if (index == parts.size()) NoTextStandsForIt();
        const bool isLast = index + 1 == parts.size();
        // Only the last key is named as "key" in the message. An empty role leaves out the second
        // half of it.
        const Key key = Convert<Key>(parts[index], isLast ? "key" : "");
        if constexpr (IsPlain<Value>) {
            // The entry is a plain value, so a path that goes on behind it leads nowhere.
            if (!isLast) NoSuchPart(index + 1);
            map.Set(key, Convert<Value>(value, ""));
        } else {
            if (isLast) NoTextStandsForIt();
            Value* entry = map.Find(key);
            // A nested table has to exist already; a patch changes its entries but does not create
            // it. The plain entries above are set without such a check.
            if (!entry) {
                throw std::invalid_argument(
                    Format("Error applying patch to data: null element at key '{0}'.\nOriginal patch: {1}",
                           parts[index], line));
            }
            ApplyTo(*entry, index + 1);
        }
    }

    void ApplyTo(DefenseStage& stage, std::size_t index) const {
        // There is a part at this index, because the map overload refuses a path that ends at an
        // entry which is not plain.
        const std::string_view name = parts[index];
        std::string* field = name == "id"        ? &stage.id
                             : name == "mapName" ? &stage.mapName
                             : name == "mapId"   ? &stage.mapId
                                                 : nullptr;
        if (!field) NoSuchPart(index);
        // Goes on to the overload for plain values, which also refuses parts behind the field's
        // name.
        ApplyTo(*field, index + 1);
    }

    // A part of a vector is changed in a copy, which is then forgotten; patches in use count on that.
    void ApplyTo(KessVec2& vector, std::size_t index) const {
        if (index == parts.size()) NoTextStandsForIt();
        if (parts[index] != "x" && parts[index] != "y") NoSuchPart(index);
        KessVec2 copy = vector;
        // The text is converted all the same, so one that is no number is reported.
        ApplyTo(parts[index] == "x" ? copy.x : copy.y, index + 1);
    }

    // Takes the types that no overload above fits better: numbers, flags, enumerators and strings.
    // This is where a path ends.
    template <class Plain>
    void ApplyTo(Plain& target, std::size_t index) const {
        // Parts are left over although the value cannot be entered, as in `attackDelay.x = 1`.
        if (index < parts.size()) NoSuchPart(index);
        target = Convert<Plain>(value, "value");
    }

    // The wording tells whether the path failed at its last part or on the way, so `index` has to
    // be that of the part that was not found.
    [[noreturn]] void NoSuchPart(std::size_t index) const {
        throw std::invalid_argument(
            index + 1 == parts.size()
                ? Format("Error applying patch to data: address part '{0}' not found.\nOriginal patch: {1}",
                         parts[index], line)
                : Format("Error applying patch to data. Couldn't index object by '{0}'.\nOriginal patch: {1}",
                         parts[index], line));
    }

    const std::vector<std::string_view> parts;

private:
    // Tells the map overload whether an entry ends the path or has to be entered. Strings are not
    // among the plain ones.
    template <class T>
    static constexpr bool IsPlain = std::is_arithmetic_v<T> || std::is_enum_v<T>;

    /// `role` says what the text was to be where the path ends: the key or the value.
    template <class T>
    T Convert(std::string_view text, std::string_view role) const {
        if (std::optional<T> converted = Parse<T>(text)) return *std::move(converted);
        FailToConvert(text, TypeName<T>(), role);
    }

    [[noreturn]] void NoTextStandsForIt() const { FailToConvert(value, "table", "value"); }

    // The first line of the message describes the conversion; the second is added only if the
    // caller names a role. `line` goes into both, so the log shows the whole patch.
    [[noreturn]] void FailToConvert(std::string_view text, const std::string& type, std::string_view role) const {
        std::string message = Format("Err cvrting value:{0} ({1}) type:{2} in {3} Error: no {2} is written so", text,
                                     text.size(), type, line);
        if (!role.empty()) {
            message += Format("\nError applying patch to data: {0} '{1}' could not be converted.\nOriginal patch: {2}",
                              role, text, line);
        }
        throw std::invalid_argument(message);
    }

    // These and the parts are views into the caller's text, which has to outlive the patch.
    const std::string_view value;
    const std::string_view line;
};

using Field =
    std::variant<float GameData::*, int GameData::*, bool GameData::*, std::uint16_t GameData::*,
                 std::string GameData::*, AbilityType GameData::*, KessVec2 GameData::*,
                 GameData::Statistics GameData::*, OrderedMap<ObjectType, GameData::Statistics> GameData::*,
                 OrderedMap<AbilityType, GameData::Statistics> GameData::*,
                 OrderedMap<ObjectType, std::uint16_t> GameData::*, OrderedMap<ObjectType, ObjectType> GameData::*,
                 OrderedMap<std::string, DefenseStage> GameData::*>;

// Lists the members a patch may reach; any other name is refused as not found. FIELD makes the key
// from the member's own name, so the spelling and case in a patch have to match it and renaming a
// member breaks the patches that use it. A member's type has to be one of the alternatives of
// Field. abilityCosts is absent because ApplyPatchToSession handles it before looking here.
const std::unordered_map<std::string_view, Field>& Fields() {
#define FIELD(name) \
    { #name, &GameData::name }
    static const std::unordered_map<std::string_view, Field> fields{
        FIELD(playerMaxResourceStats),
        FIELD(objectStartStats),
        FIELD(abilityStartStats),
        FIELD(ownedObjectLimits),
        FIELD(ownedObjectGroups),
        FIELD(defenseStages),
        FIELD(playerMaxAbilitySlots),
        FIELD(playerMaxNonStartingAbilitySlots),
        FIELD(startBulletOffset),
        FIELD(serverSideLightingRange),
        FIELD(clientSideLightingRange),
        FIELD(defaultPlayerAABBViewExtents),
        FIELD(aiAABBViewExtents),
        FIELD(sensorTriggerExtents),
        FIELD(healingDamageRatio),
        FIELD(globalCooldownMultiplier),
        FIELD(globalPlayerManaRegenMultiplier),
        FIELD(chestGoldPerHalfSecond),
        FIELD(resourceCollectionAmount),
        FIELD(grassVisibilityDistance),
        FIELD(attackDelay),
        FIELD(basicAttackCooldown),
        FIELD(simpleAttackDelay),
        FIELD(simpleDamageMultiplier),
        FIELD(abilityQueueLength),
        FIELD(useNewAbilityQueue),
        FIELD(diggingPhaseCooldown),
        FIELD(regenerateChestSeconds),
        FIELD(powerOrbHpHealing),
        FIELD(defaultDashRegen),
        FIELD(ninjaDashRegen),
        FIELD(celebrationTimeAtWaitingEnd),
        FIELD(amountOfGoldToHoldToWin),
        FIELD(timeToHoldGoldToWin),
        FIELD(continueTimerDuration),
        FIELD(minimumRespawnWait),
        FIELD(respawnTimeIncreasePerDeath),
        FIELD(waitingGameRespawnWait),
        FIELD(waitingMinGold),
        FIELD(freeBuildingForCastleLayout),
        FIELD(discountToRepair),
        FIELD(poisonSpeedMultiplier),
        FIELD(slowSpeedMultiplier),
        FIELD(roguePhaseDistance),
        FIELD(rogueAttackSpeed),
        FIELD(disguisedSpeedMultiplier),
        FIELD(chargingShotSpeedMultiplier),
        FIELD(blockingSpeedMultiplier),
        FIELD(minimumRamChargeTime),
        FIELD(ramChargeFallbackAbility),
        FIELD(hookIsAChargedShot),
        FIELD(minimumHookChargeTime),
        FIELD(retractableTurretJumpOutRange),
        FIELD(spawnSelectionMovementSpeed),
        FIELD(explosionDamageMaxDamageRadius),
        FIELD(explosionDamageRatioAtEdge),
        FIELD(berserkDamageBonus),
        FIELD(shieldMaidenDamageReduction),
        FIELD(basicAttacksAreFree),
        FIELD(dropResourcesWhenDead),
        FIELD(manaResourceOnly),
        FIELD(mapPoisonTimeBetweenShrinks),
        FIELD(mapPoisonTimeShrinkWarning),
        FIELD(mapPoisonTimeForShrinks),
        FIELD(mapPoisonShrinkSpeed),
        FIELD(mapPoisonTimeBeforeFirstShrink),
        FIELD(mapPoisonShrinkSize),
        FIELD(mapPoisonDamagePerTick),
        FIELD(maxPoisonDamagePerTick),
        FIELD(waitingTemplateFileName),
        FIELD(goldStealMediumPlayingTemplateFileName),
        FIELD(goldStealSmallPlayingTemplateFileName),
        FIELD(goldStealMicroPlayingTemplateFileName),
        FIELD(rvbMicroPlayingTemplateFileName),
        FIELD(rvbSmallPlayingTemplateFileName),
        FIELD(rvbSmall2PlayingTemplateFileName),
        FIELD(rvbSmall3PlayingTemplateFileName),
        FIELD(rvbMediumPlayingTemplateFileName),
        FIELD(royaleMicroPlayingTemplateFileName),
        FIELD(royaleSmallPlayingTemplateFileName),
        FIELD(royaleSmallAlt1PlayingTemplateFileName),
        FIELD(royaleSmallAlt2PlayingTemplateFileName),
        FIELD(royaleMediumPlayingTemplateFileName),
        FIELD(royaleMediumAlt1PlayingTemplateFileName),
        FIELD(royaleLargePlayingTemplateFileName),
        FIELD(royaleLargeAlt1PlayingTemplateFileName),
        FIELD(royaleXLPlayingTemplateFileName),
        FIELD(holdGoldMicroPlayingTemplateFileName),
        FIELD(holdGoldSmallPlayingTemplateFileName),
        FIELD(playerTimeUntilSpawn),
        FIELD(playerTimeSpawning),
        FIELD(basePlayerManaMax),
        FIELD(basePlayerManaRegen),
        FIELD(basePlayerManaFill),
        FIELD(baseEnemyManaDrop),
        FIELD(shieldDecayPerSecond),
        FIELD(maxTimeForCharge),
        FIELD(maxUpgradeLevel),
        FIELD(maxInBattleUpgradeLevel),
        FIELD(maxBuildDistanceSquared),
        FIELD(pointsPer10DamageTower),
        FIELD(pointsPer10Damage),
        FIELD(pointsMultiplierForDefending),
        FIELD(distanceForDefendingBonus),
        FIELD(pointsPerKill),
        FIELD(pointsForWinning),
        FIELD(rvbBonusHPPerTower),
        FIELD(endGameGracePeriodForMatchResult),
        FIELD(endGameGracePeriodForMatchResultInTraining),
    };
#undef FIELD
    return fields;
}

void ApplyValuePatch(GameData& data, const Patch& patch) {
    const auto field = Fields().find(patch.parts.front());
    if (field == Fields().end()) patch.NoSuchPart(0);
    // Each alternative of the variant is a pointer to a member of a certain type, so the fitting
    // ApplyTo is chosen by the compiler. The path goes on at 1, as part 0 named the member.
    std::visit([&](auto member) { patch.ApplyTo(data.*member, 1); }, field->second);
}

/// "20" means mana.
void ApplyAbilityCostChange(GameData& data, const std::vector<std::string_view>& parts, std::string_view value) {
    // A line with `abilityCosts` alone has no second part to read; the empty name stands in for
    // it.
    const std::string_view abilityName = parts.size() > 1 ? parts[1] : std::string_view();
    // Unlike in other patches, the case of the name matters here, and likewise for the statistic
    // below.
    const auto ability = ParseName<AbilityType>(abilityName, false);
    if (!ability) {
        throw std::invalid_argument(
            Format("ApplyAbilityCostChange couldn't parse ability enum from name {0}: no ability has it", abilityName));
    }
    // "Wood:20" gives a name and an amount. "20" gives one piece, which is then the amount, and
    // the statistic stays MANA.
    const std::vector<std::string_view> pieces = Split(value, ':');
    StatisticType statistic = StatisticType::MANA;
    if (pieces.size() > 1) {
        const auto named = ParseName<StatisticType>(Trim(pieces[0]), false);
        if (!named) {
            throw std::invalid_argument(Format(
                "ApplyAbilityCostChange couldn't parse stat type enum from name {0}: no statistic has it", pieces[0]));
        }
        statistic = *named;
    }
    // Costs are whole numbers, although they are stored as float.
    const auto amount = ParseNumber<int>(Trim(pieces[pieces.size() > 1 ? 1 : 0]));
    if (!amount) throw std::invalid_argument(Format("ApplyAbilityCostChange: {0} is no whole number", value));
    // The ability is given a complete cost made of this one statistic; the new amount is not added
    // to an earlier one.
    data.abilityCosts.Set(*ability, {{statistic, static_cast<float>(*amount)}});
}

}  // namespace

// Returns false only after the reason has been logged. Empty lines and lines with nothing but a
// comment succeed without changing anything.
bool GameData::ApplyPatchToSession(std::string_view wholeLine) {
    // Without a ';' find gives npos, and substr then takes the whole line.
    const std::string_view line = Trim(wholeLine.substr(0, wholeLine.find(';')));
    if (line.empty()) return true;
    const std::vector<std::string_view> sides = Split(line, '=');
    // A second '=' is refused as well, so no value can contain one.
    if (sides.size() != 2) {
        sharedGameManager.Log().Error("Patch data should contain two terms split by '='. Patch: {0}", line);
        return false;
    }
    // Blanks are trimmed around the path as a whole, not around its parts: in `a . b` they stay
    // and keep the names from matching.
    const std::vector<std::string_view> parts = Split(Trim(sides[0]), '.');
    const std::string_view value = Trim(sides[1]);
    try {
        // This comes first because Fields() does not know the name and would have the line
        // refused.
        if (parts.front() == "abilityCosts") {
            ApplyAbilityCostChange(*this, parts, value);
        } else {
            ApplyValuePatch(*this, Patch(parts, value, line));
        }
        return true;
    } catch (const std::invalid_argument& error) {
        sharedGameManager.Log().Error("{0}", error.what());
        return false;
    }
}

void GameData::ApplyGameModePatches() {
    const auto text = gameModePatches.find(sharedGameManager.currentGameMode);
    // A mode without a text keeps the values as they are.
    if (text == gameModePatches.end()) return;
    int number = 0;
    // The lines are views into the stored text. They stay valid while patches are applied, since
    // gameModePatches is not among the fields a patch can reach.
    for (const std::string_view line : Split(text->second, '\n')) {
        // Counted before the line is applied, with empty lines included, so the number in the log
        // is the line's place in the text, starting at 1.
        ++number;
        if (ApplyPatchToSession(line)) continue;
        sharedGameManager.Log().Warn("GameData ApplyGameModePatches Error applying patch in line {0}", number);
    }
}

}  // namespace zandrel
