/*
 * Turns an item and a level into lines of text for the player: icon, name, amount and the gain by
 * the next level. StatsOfItem makes a StatReader for that level, sends a character to ReadGuardian
 * and anything else to ReadAbility, then takes the collected lines out of it. The Add methods
 * append to the shared stats vector, so the order of the calls is the order of the lines. Numbers
 * come from GameData or from the ability's configured effects.
 */
#include "client/collection/ItemStats.h"

#include <cmath>
#include <utility>

#include "AbilityData.pb.h"
#include "ComponentData.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "core/Rounding.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// ItemStat keeps the icon as a bare pointer, so it has to outlive the lines, as these literals do.
constexpr const char* HEART = "interface/icon-heart";
constexpr const char* SWORD = "interface/icon-sword";
constexpr const char* SHIELD = "interface/icon-shield";
constexpr const char* BOLT = "interface/icon-bolt";
constexpr const char* CLOCK = "icons/timer";

class StatReader {
public:
    StatReader(GameManager& client, int itemLevel)
        : hub(client), data(*client.sharedGameManager->gameData), level(itemLevel) {}

    void ReadGuardian(ObjectType guardian) {
        AddStrength(HEART, "Stat/Health", StartOf(guardian, StatisticType::HEALTH));
        AddDash(guardian);
        const AbilityType attack = data.GetAttackAbilityForOwner(guardian);
        AddStrength(SWORD, "Stat/AttackDamage", DamageOf(attack));
        // The falcon is named outright. For other guardians the creature takes two steps: from the
        // attack to the object it spawns, and from that object to what it generates.
        AddCreature(guardian == ObjectType::FALCONER
                        ? ObjectType::BIRD_FALCON
                        : data.GetSpawnedObjectTypeFromGenerator(data.GetSpawnedObjectTypeFromAbility(attack)));
    }

    // Makes two separate choices: armour, healing, recharge or health first, then duration, bonus
    // or damage. An ability can get a line from both, such as a summoned object with health and an
    // attack.
    void ReadAbility(AbilityType ability) {
        const ObjectType made = data.GetSpawnedObjectTypeFromAbility(ability);
        if (ability == AbilityType::MAGIC_ARMOR) {
            AddArmor(ability);
        } else if (ability == AbilityType::HEALTH_POTION) {
            AddPotion(ability);
        } else if (data.RechargesFasterWithLevel(ability)) {
            AddSeconds("Generic/Recharge", data.GetCooldownForAbilityTypeIncludingMetaLevel(ability, made, level),
                       data.GetCooldownForAbilityTypeIncludingMetaLevel(ability, made, level + 1));
        } else if (data.IsDamageableObjectType(made)) {
            AddStrength(HEART, "Stat/Health", StartOf(made, StatisticType::HEALTH));
        }
        if (ability == AbilityType::BERSERK) {
            AddDuration(ability);
        } else if (ability == AbilityType::DAMAGE_BONUS) {
            AddDamageBonus(ability);
        } else if (made == ObjectType::SLOW_TRAP) {
            const float time = StartOf(made, StatisticType::SLOW_TIME);
            AddSeconds("Generic/Duration", time * data.GetStatModifierForLevel(level),
                       time * data.GetStatModifierForLevel(level + 1));
        } else {
            AddDamage(ability, made);
        }
        AddCreature(data.GetSpawnedObjectTypeFromGenerator(made));
    }

    std::vector<ItemStat> stats;

private:
    float StartOf(ObjectType type, StatisticType statistic) const {
        // Lets callers pass on a lookup that found nothing: the 0 makes AddStrength leave the line
        // out.
        return type == ObjectType::UNINITIALIZED ? 0 : data.GetStartStatisticForObjectType(type, statistic, true);
    }
    float DamageOf(AbilityType ability) const {
        return ability == AbilityType::UNINITIALIZED ? 0 : data.GetBaseDamageForAbility(ability);
    }

    /// What grows with each level.
    bool AddStrength(const char* icon, const std::string& name, float start) {
        const float amount = start * data.GetStatModifierForLevel(level);
        // AddDamage goes on to its next source when this returns false, so no line may be added
        // here.
        if (amount <= 0) return false;
        AddWhole(icon, name, amount, start * data.GetStatModifierForLevel(level + 1));
        return true;
    }

    // The gain is the difference of the rounded amounts, so that it agrees with what is shown at
    // both levels. From 100.4 to 110.6 it is 111 - 100 = 11, while the bare difference of 10.2
    // would show 10.
    void AddWhole(const char* icon, const std::string& name, float now, float next, const char* unit = "") {
        const auto text = [this, unit](float number) {
            return hub.stringFormatManager->FormatInt(static_cast<int>(std::lround(number))) + unit;
        };
        stats.push_back({icon, Words(name), text(now), "+" + text(std::round(next) - std::round(now))});
    }

    void AddArmor(AbilityType ability) {
        for (const auto& effect : Definition(ability).useeffects()) {
            if (!effect.has_setstatistic()) continue;
            const auto& shield = effect.setstatistic();
            // Level 1 has the base value, and the growth is a fixed step instead of the level
            // modifier: 200 with 20 per level gives 240 at level 3.
            const float now = shield.value() + shield.valueperlevel() * static_cast<float>(level - 1);
            AddWhole(SHIELD, "Stat/Health", now, now + shield.valueperlevel());
        }
    }

    void AddPotion(AbilityType ability) {
        for (const auto& effect : Definition(ability).endeffects()) {
            const auto& healing = effect.dealdamage();  // below 0
            // Both parts change sign: -400 with -20 per level gives 400 + 40 = 440 at level 3, and
            // 460 at the next.
            const float now = -healing.damage() - healing.damageperlevel() * static_cast<float>(level - 1);
            AddWhole(HEART, "Generic/HealingPower", now, now - healing.damageperlevel());
        }
    }

    void AddDamageBonus(AbilityType ability) {
        constexpr float PERCENT = 100;
        for (const auto& effect : Definition(ability).equipeffects()) {
            const auto& bonus = effect.changestatistic();
            // The change is a fraction: 0.1 with 0.01 per level is 0.12 at level 3, shown as +12%
            // with a gain of +1%.
            const float now = bonus.change() + bonus.changeperlevel() * static_cast<float>(level - 1);
            AddWhole(SWORD, "Stat/AttackDamage", now * PERCENT, (now + bonus.changeperlevel()) * PERCENT, "%");
            // AddWhole puts a sign on the gain alone. It has just appended this line, so back() is
            // the right one.
            stats.back().amount.insert(0, "+");
        }
    }

    // Tries its sources in order and stops at the first that gives a line: the totem's component,
    // the made object's own damage, poison, the object's attack, then the ability itself. Another
    // order could show another number where several are set.
    void AddDamage(AbilityType ability, ObjectType made) {
        const bool heals = made == ObjectType::HEALING_TOTEM;
        const std::string name = heals ? "Generic/HealingPower" : "Stat/AttackDamage";
        const char* icon = heals ? HEART : SWORD;
        const auto* totem = heals ? ConfigurationManager::GetComponentData(
                                        hub.sharedGameManager->configurationManager->GetObjectData(made),
                                        ::ComponentData::ComponentData::kTotemComponent)
                                  : nullptr;
        if (totem && AddStrength(icon, name, totem->totemcomponent().damage())) return;
        if (AddStrength(icon, name, StartOf(made, StatisticType::DAMAGE))) return;
        if (made == ObjectType::POISON_TRAP) {
            // The line shows the whole poisoning, with the damage counted twice a second: 10 for 3
            // seconds gives 10 * 6 = 60 before the level modifier.
            const float halfSeconds = 2 * StartOf(made, StatisticType::POISONING_TIME);
            AddStrength(icon, name, StartOf(made, StatisticType::POISONING_DAMAGE) * halfSeconds);
            return;
        }
        const AbilityType attack =
            made == ObjectType::UNINITIALIZED ? AbilityType::UNINITIALIZED : data.GetAttackAbilityForOwner(made);
        if (AddStrength(icon, name, DamageOf(attack))) return;
        AddStrength(icon, name, DamageOf(ability));
    }

    void AddDash(ObjectType guardian) {
        // Two for each step, while some of it comes back.
        const float energyPerSecond = 40 - data.defaultDashRegen;
        const AbilityType dash = data.GetDashVariantAbilityTypeForPlayer(guardian);
        // These two are shown by their cooldown, other dashes by how long the energy lasts: 60 at
        // a regeneration of 10 gives 60 / (40 - 10) = 2 seconds.
        if (dash == AbilityType::QUICK_DASH || dash == AbilityType::LONG_DASH) {
            return Add(BOLT, "Stat/DashCooldown", Seconds(data.GetAbilityCooldown(dash, guardian), 1));
        }
        const float energy = StartOf(guardian, StatisticType::DASH_TIME);
        if (energy > 0) Add(BOLT, "Stat/DashDuration", Seconds(energy / energyPerSecond, 2));
    }

    void AddDuration(AbilityType ability) {
        const auto& effects = Definition(ability).useeffects();
        if (effects.empty()) return;
        const auto& status = effects[0].applystatuseffect();
        // Effects last for whole half seconds.
        const auto at = [&status](int itsLevel) {
            const float time = status.time() + status.timeperlevel() * static_cast<float>(itsLevel - 1);
            // A time of 2.3 is doubled to 4.6, rounded to 5 and halved to 2.5 seconds.
            return static_cast<float>(RoundHalfToEven(time * 2)) / 2;
        };
        AddSeconds("Generic/Duration", at(level), at(level + 1));
    }

    void AddCreature(ObjectType creature) {
        const std::string name = LocalizationManager::MakeSpawnedObjectLocId(creature);
        if (name.empty()) return;
        AddStrength(HEART, "Stat/Health/" + name, StartOf(creature, StatisticType::HEALTH));
        AddStrength(SWORD, "Stat/AttackDamage/" + name, DamageOf(data.GetAttackAbilityForOwner(creature)));
    }

    void AddSeconds(const char* name, float now, float next) {
        Add(CLOCK, name, Seconds(now, 1));
        const std::string change = Seconds(next - now, 1);
        // Compared as text, so that a change too small for one decimal, as from 3.0 to 3.04,
        // leaves the gain empty. The second test catches a tiny decrease that is written as zero
        // with a minus. A real decrease, such as a recharge from 10 to 9.5, brings its own minus.
        if (change != Seconds(0, 1) && change != "-" + Seconds(0, 1)) {
            stats.back().gain = next > now ? "+" + change : change;
        }
    }

    void Add(const char* icon, const std::string& name, std::string amount) {
        stats.push_back({icon, Words(name), std::move(amount), {}});
    }

    std::string Seconds(float seconds, int decimals) const {
        return hub.lumoLocalization.CurrentCulture().Decimal(seconds, decimals) +
               Words("Generic/Time/Abbreviation/Seconds");
    }
    const ::AbilityData::AbilityData& Definition(AbilityType ability) const {
        return hub.sharedGameManager->configurationManager->GetAbilityData(ability);
    }
    std::string Words(const std::string& id) const { return Translate(hub.object, id); }

    GameManager& hub;
    const GameData& data;
    int level;
};

}  // namespace

std::vector<ItemStat> StatsOfItem(GameManager& hub, MetaID item, int level) {
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    StatReader reader(hub, level);
    if (configuration.IsCharacter(item)) {
        reader.ReadGuardian(configuration.GetObjectType(item));
    } else {
        reader.ReadAbility(configuration.GetAbilityType(item));
    }
    // The top level has no next one, so the gains worked out for level + 1 are dropped.
    if (level >= hub.sharedGameManager->gameData->maxUpgradeLevel) {
        for (ItemStat& stat : reader.stats)
            stat.gain.clear();
    }
    // stats is a member, so a plain return would copy it.
    return std::move(reader.stats);
}

}  // namespace zandrel
