/*
 * Checks that abilities fit the objects, statistics and other abilities they refer to.
 * `CheckAbilities` first goes through the definitions one by one, for how they are held and what
 * they set off, and then looks across the configuration at the objects that effects create and at
 * the first effects of certain abilities. A broken rule is reported to the view with its path, and
 * the checks go on, so one run finds more than the first mistake.
 */
#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "schema/AbilityEffects.h"
#include "schema/ElementPath.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

using Effect = ::AbilityEffectData::AbilityEffectData;
using Effects = google::protobuf::RepeatedPtrField<Effect>;
using Ability = ConfigurationView::Defined<::AbilityData::AbilityData>;

// The path has to be built as the configuration is nested, because the view finds the line to
// report by it.
std::string EffectPath(const Ability& ability, int index) {
    return ElementPath(ability.path + "/useEffects", index);
}

/// The kind of object that the effect brings into play, or none.
ObjectType Created(const Effect& effect) {
    return FactsOf(effect).created.value_or(ObjectType::UNINITIALIZED);
}

/// Players are told of an object that appears during play only in these cases.
bool ReachesPlayers(const ::ObjectData::ObjectData& data) {
    return data.shouldupdatestatistics() || data.isbullet() || data.alwaysinformplayers() ||
           data.objecttype() == ObjectType::ORB_DAMAGE;
}

void CheckCreatedObjects(const ConfigurationView& view) {
    for (const auto& [type, ability] : view.abilities) {
        for (int i = 0; i < ability.data->useeffects_size(); ++i) {
            const ObjectType created = Created(ability.data->useeffects(i));
            if (created == ObjectType::UNINITIALIZED) continue;
            const std::string path = EffectPath(ability, i);
            const auto object = view.objects.find(created);
            // Being defined is not enough: an object from the plain list `objectDatas` has no
            // `item`, so an effect that creates it breaks this rule.
            if (object == view.objects.end() || !object->second.item) {
                view.Broken(path,
                            Declared(type) + " creates " + Declared(created) + ", which no catalogue entry defines");
            }
        }
    }
}

void CheckObjectsInPlay(const ConfigurationView& view) {
    const auto check = [&](ObjectType type) {
        // Undefined objects are passed over, and so is the value for none, which callers hand in
        // unchecked. `CheckCreatedObjects` reports those that an effect creates without a
        // definition.
        const auto object = view.objects.find(type);
        if (object == view.objects.end() || ReachesPlayers(*object->second.data)) return;
        view.Broken(object->second.path, Declared(type) +
                                             " appears during play, but players are told of it only with "
                                             "shouldUpdateStatistics, isBullet or alwaysInformPlayers");
    };
    for (const auto& [type, ability] : view.abilities) {
        for (const Effect& effect : ability.data->useeffects())
            check(Created(effect));
    }
    // Effects are not the only source: dropped objects, loot and the creatures of generators
    // appear during play, too.
    for (const auto& [type, object] : view.objects) {
        if (object.data->isdropped() || type == ObjectType::LOOT) check(type);
        check(CreatureOfGenerator(type));
    }
}

void CheckFirstEffect(const ConfigurationView& view) {
    const struct {
        AbilityType ability;
        int kind;
        const char* name;
    } rules[] = {
        {AbilityType::ROGUE_DASH_ATTACK, Effect::kDashAttack, "dashAttack"},
        {AbilityType::RAM_CHARGE, Effect::kDashAttack, "dashAttack"},
        {AbilityType::CHAIN_LIGHTNING, Effect::kChainLightning, "chainLightning"},
        {AbilityType::BERSERK, Effect::kApplyStatusEffect, "applyStatusEffect"},
    };
    // An ability that is not defined is skipped, since these rules say only how it must look if it
    // exists. An empty list of effects breaks them, as there is no first one.
    for (const auto& [type, kind, name] : rules) {
        const auto ability = view.abilities.find(type);
        if (ability == view.abilities.end()) continue;
        const Effects& effects = ability->second.data->useeffects();
        if (!effects.empty() && effects[0].abilityEffectData_case() == kind) continue;
        view.Broken(ability->second.path, "the first of the useEffects of " + Declared(type) + " is a " + name);
    }
}

/// The last place at which the effects set the statistic to the value, or -1.
int IndexOfSetting(const Effects& effects, StatisticType statistic, float value) {
    // Goes backwards, so the first match is the last in the list. An effect of another kind yields
    // the default message of protobuf here and needs no test of its own. The values asked for are
    // 0 and 1, which floats hold exactly, so comparing with == works.
    for (int i = effects.size() - 1; i >= 0; --i) {
        const auto& setting = effects[i].setstatistic();
        if (setting.statistictype() == statistic && setting.value() == value) return i;
    }
    return -1;
}

/// A release counts from 1 second on, and without the reset at the end it would stay free for ever.
void CheckHolding(const ConfigurationView& view, const Ability& ability) {
    const AbilityType type = ability.data->abilitytype();
    // Two sorts of abilities are held: the shield sets `BLOCKING`, and what can be charged sets
    // `CHARGING`. The rest have nothing to reset.
    const bool isBlock = type == AbilityType::SHIELD_MELEE;
    if (!isBlock && !ability.data->ischargeability()) return;
    const StatisticType held = isBlock ? StatisticType::BLOCKING : StatisticType::CHARGING;
    const std::string name = Declared(held);

    if (IndexOfSetting(ability.data->chargeeffects(), held, 1) < 0) {
        view.Broken(ability.path, "the chargeEffects of " + Declared(type) + " set " + name + " to 1");
    }
    const Effects& effects = ability.data->useeffects();
    const int reset = IndexOfSetting(effects, held, 0);
    int lastReader = -1;
    for (int i = 0; i < effects.size(); ++i) {
        // Effects that set or change a statistic may follow the reset; any other kind must come
        // before it.
        if (!effects[i].has_setstatistic() && !effects[i].has_changestatistic()) lastReader = i;
    }
    // With a dash at 0 and the reset at 1, `lastReader` is 0 and the rule is kept; the other way
    // round, 0 < 1 breaks it. A missing reset is tested separately, because both are -1 in an
    // empty list.
    if (reset < 0 || reset < lastReader) {
        view.Broken(ability.path, "the useEffects of " + Declared(type) + " end by setting " + name + " to 0");
    }
}

/// The abilities that an effect sets off have definitions of their own.
void CheckFollowUps(const ConfigurationView& view, const Ability& ability, const Effects& effects,
                    const std::string& list) {
    for (int i = 0; i < effects.size(); ++i) {
        const std::string path = ElementPath(ability.path + "/" + list, i);
        AbilityType next = AbilityType::UNINITIALIZED;
        if (effects[i].has_triggeronhit()) {
            next = effects[i].triggeronhit().abilitytype();
            if (!effects[i].triggeronhit().has_meleeattack()) view.Broken(path, "a triggerOnHit has a meleeAttack");
        }
        // Reading `addcomponent` without asking whether it is set is fine in protobuf, which then
        // gives an empty message.
        if (effects[i].addcomponent().has_abilityovertimecomponent()) {
            next = effects[i].addcomponent().abilityovertimecomponent().abilitytype();
        }
        // An effect that sets nothing off, or names no ability, ends here without a report.
        if (next == AbilityType::UNINITIALIZED || view.abilities.contains(next)) continue;
        view.Broken(path, "the ability " + Declared(next) + " is not defined");
    }
}

}  // namespace

void CheckAbilities(const ConfigurationView& view) {
    if (!view.abilities.contains(AbilityType::INTERACT)) {
        // No definition exists to point to, so the path is empty.
        view.Broken("", "the ability INTERACT is not defined, which every guardian uses");
    }
    for (const auto& [type, ability] : view.abilities) {
        CheckHolding(view, ability);
        CheckFollowUps(view, ability, ability.data->useeffects(), "useEffects");
        CheckFollowUps(view, ability, ability.data->chargeeffects(), "chargeEffects");
        if (ability.data->numuses() > 255) view.Broken(ability.path, "an ability has at most 255 uses");
    }
    CheckCreatedObjects(view);
    CheckObjectsInPlay(view);
    CheckFirstEffect(view);
}

}  // namespace zandrel
