/*
 * Tests each object of the view for what its kind needs: starting statistics and abilities, the
 * order of its components, a usable physics body, and the child of the door. What an object is
 * follows from its flags isPlayer and isAI and from the components it lists, which are searched by
 * their oneof case. The four checks do not depend on one another and keep no state, so their order
 * matters only for the order of the reports. An object can break several rules and is then
 * reported for each.
 */
#include <algorithm>
#include <set>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "schema/ElementPath.h"
#include "schema/Names.h"
#include "schema/ObjectKinds.h"

namespace zandrel {
namespace {

using Component = ::ComponentData::ComponentData;
using Object = ConfigurationView::Defined<::ObjectData::ObjectData>;
using enum ::Statistics::StatisticType;

// The lists add up: a player needs these eight and the eight of OF_GUARDIANS, so sixteen in all.
const std::vector<StatisticType> OF_MOVERS{
    HEALTH,     HEALTH_REGEN,        HEAL_COOLDOWN,         MANA,
    MANA_REGEN, SLOW_TIME_REMAINING, POISON_TIME_REMAINING, DISGUISE_TIME_REMAINING};
const std::vector<StatisticType> OF_GUARDIANS{SPEED, MAX_SPEED, DASH_TIME, ATTACK_CHARGE, ATTACK_CHARGE_REGEN,
                                              GOLD,  WOOD,      STONE};
const std::vector<StatisticType> OF_CREATURES{SENSING_RANGE};
const std::vector<StatisticType> OF_GENERATORS{SPAWN_TIMER, SPAWN_CAP, LIFETIME};

// Kinds that must stand behind a sensorComponent. A trap has to be in this set as well as in
// TRAPS, because CheckSensor passes over whatever is not in here before it looks at TRAPS.
const std::set<int> SENSOR_USERS{Component::kDoorSensorComponent, Component::kDroppedItemComponent,
                                 Component::kLootComponent,       Component::kPortalComponent,
                                 Component::kPoisonTrapComponent, Component::kPushTrapComponent,
                                 Component::kSlowTrapComponent,   Component::kSpikeTrapComponent,
                                 Component::kHiddenMineComponent, Component::kTridentPickupComponent};
const std::set<int> TRAPS{Component::kPoisonTrapComponent, Component::kPushTrapComponent, Component::kSlowTrapComponent,
                          Component::kSpikeTrapComponent};

std::string KindOf(const Object& object) {
    return Declared(object.data->objecttype());
}

/// Where the first component of the kind stands in the list, or -1.
int IndexOf(const ::ObjectData::ObjectData& data, int kind) {
    // With two components of one kind the first counts, so the checks of order and body look at
    // that one alone.
    for (int i = 0; i < data.components_size(); ++i) {
        if (data.components(i).componentData_case() == kind) return i;
    }
    return -1;
}

void CheckStatistics(const ConfigurationView& view, const Object& object, const std::vector<StatisticType>& needed,
                     const std::string& owner) {
    for (const StatisticType type : needed) {
        const auto& stats = object.data->stats();
        // Only the presence of the type is tested, not its value. Each missing type gives a report
        // of its own.
        if (std::any_of(stats.begin(), stats.end(), [&](const auto& stat) { return stat.type() == type; })) continue;
        view.Broken(object.path,
                    KindOf(object) + " has no " + Declared(type) + ", which every " + owner + " starts with");
    }
}

void CheckStart(const ConfigurationView& view, const Object& object) {
    const auto& data = *object.data;
    if (data.isplayer() || data.isai()) CheckStatistics(view, object, OF_MOVERS, "moving object");
    if (data.isplayer()) CheckStatistics(view, object, OF_GUARDIANS, "guardian");
    if (data.isai()) CheckStatistics(view, object, OF_CREATURES, "creature");
    if (IndexOf(data, Component::kAiGeneratorComponent) >= 0) {
        CheckStatistics(view, object, OF_GENERATORS, "generator");
        // The creature does not come from the configuration but from a function in code, so a new
        // generator needs a change there, too.
        if (CreatureOfGenerator(data.objecttype()) == ObjectType::UNINITIALIZED) {
            view.Broken(object.path, KindOf(object) + " brings forth no creature: src/schema/ObjectKinds.h names none");
        }
    }

    if (data.isplayer() && data.abilities().empty()) {
        view.Broken(object.path, KindOf(object) + " has no abilities; a guardian's first one is its attack");
    }
    for (int i = 0; i < data.abilities_size(); ++i) {
        if (view.abilities.contains(data.abilities(i))) continue;
        view.Broken(ElementPath(object.path + "/abilities", i),
                    "the ability " + Declared(data.abilities(i)) + " is not defined");
    }
    // The statistics and abilities asked for above thus have to stand in the catalogue entry, not
    // in an object defined on its own.
    if (!object.item && (data.stats_size() > 0 || data.abilities_size() > 0 || data.ownedlimit() > 0)) {
        view.Broken(object.path,
                    KindOf(object) + " has statistics, abilities or a limit, which count only in a catalogue entry");
    }
}

void CheckSensor(const ConfigurationView& view, const Object& object) {
    const auto& data = *object.data;
    const int sensor = IndexOf(data, Component::kSensorComponent);
    if (sensor >= 0 && !data.issensor()) {
        view.Broken(object.path, KindOf(object) + " notices nobody without isSensor");
    }
    for (int i = 0; i < data.components_size(); ++i) {
        const int kind = data.components(i).componentData_case();
        if (!SENSOR_USERS.contains(kind)) continue;
        const std::string path = ElementPath(object.path + "/components", i);
        const int physics = IndexOf(data, Component::kPhysicsComponent);
        // A missing sensor is -1 and so lies before any physics. With physics at 0, sensor at 1
        // and a door sensor at 2 the order holds; with physics at 2 and sensor at 1 it does not.
        // Past this test sensor is a valid index, which the access to components(sensor) below
        // relies on.
        if (physics < 0 || sensor < physics || i < sensor) {
            view.Broken(path, KindOf(object) + " needs a physicsComponent, then a sensorComponent, then this one");
            continue;
        }
        const bool untriggers = data.components(sensor).sensorcomponent().allowuntrigger();
        if (kind == Component::kDoorSensorComponent && !untriggers) {
            view.Broken(path, "a door never closes unless its sensor has allowUntrigger");
        }
        if (TRAPS.contains(kind) && untriggers) view.Broken(path, "the sensor of a trap has no allowUntrigger");
    }
}

void CheckBody(const ConfigurationView& view, const Object& object) {
    const int physics = IndexOf(*object.data, Component::kPhysicsComponent);
    // Only a player must have physics; for other objects there is no body to look at.
    if (physics < 0) {
        if (object.data->isplayer()) view.Broken(object.path, KindOf(object) + " has no physicsComponent");
        return;
    }
    const auto& component = object.data->components(physics).physicscomponent();
    const std::string path = ElementPath(object.path + "/components", physics);
    if (component.body_case() == 0) view.Broken(path, "a physicsComponent has a body");
    // The radius is read only when the body is a bulletBody: for another shape the default message
    // would give 0 and a false report.
    if (component.has_bulletbody() && component.bulletbody().radius() <= 0) {
        view.Broken(path, "the radius of a bulletBody is above 0");
    }
}

void CheckDoor(const ConfigurationView& view, const Object& object) {
    const auto& children = object.data->childobjecttypes();
    if (object.data->objecttype() != ObjectType::DOOR_BLOCKER) return;
    // The size is tested first, so that children[0] exists.
    if (children.size() == 1 && children[0] == ObjectType::DOOR_SENSOR) return;
    view.Broken(object.path, "DOOR_BLOCKER has one child, DOOR_SENSOR");
}

}  // namespace

void CheckObjects(const ConfigurationView& view) {
    for (const auto& [type, object] : view.objects) {
        CheckStart(view, object);
        CheckSensor(view, object);
        CheckBody(view, object);
        CheckDoor(view, object);
    }
}

}  // namespace zandrel
