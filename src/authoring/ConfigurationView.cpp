/*
 * Builds lookup tables over a finished configuration: items by metaID, objects and abilities by
 * their type. The constructor walks the message once and hands each definition to Add, with a path
 * that leads to its place in the sources. Kinds that are unset or defined twice are reported and
 * not thrown, so one pass finds them all.
 */
#include "authoring/ConfigurationView.h"

#include "Configuration.pb.h"

#include "authoring/ConfigurationReader.h"
#include "authoring/DeclaredNames.h"

namespace zandrel {

ConfigurationView::ConfigurationView(const ConfigurationSource& source, Problems& found)
    : configuration(*source.configuration), places(source.places), problems(found) {
    for (int i = 0; i < configuration.configdatas_size(); ++i) {
        const auto& item = configuration.configdatas(i);
        const std::string path = "configDatas[" + std::to_string(i) + "]";
        Add(items, item.metaid(), {&item, path, &item}, Declared(item.metaid()));
        if (item.has_objectdata()) {
            const auto& data = item.objectdata();
            Add(objects, data.objecttype(), {&data, path + "/objectData", &item},
                "the object " + Declared(data.objecttype()));
        }
        if (item.has_abilitydata()) {
            const auto& data = item.abilitydata();
            Add(abilities, data.abilitytype(), {&data, path + "/abilityData", &item},
                "the ability " + Declared(data.abilitytype()));
        }
    }
    // Objects outside the catalogue share the table with those inside, so a type given in both is
    // a problem. They have no item to point to.
    for (int i = 0; i < configuration.objectdatas_size(); ++i) {
        const auto& data = configuration.objectdatas(i);
        Add(objects, data.objecttype(), {&data, "objectDatas[" + std::to_string(i) + "]", nullptr},
            "the object " + Declared(data.objecttype()));
    }
}

template <class Key, class Data>
void ConfigurationView::Add(std::map<Key, Defined<Data>>& table, Key key, Defined<Data> defined,
                            const std::string& name) {
    if (static_cast<int>(key) == 0) return Broken(defined.path, "an entry names its own kind, and this one does not");
    // emplace keeps the first definition, and the later one is reported with the place of the
    // first.
    const auto [first, isNew] = table.emplace(key, defined);
    if (!isNew)
        Broken(defined.path, name + " is defined once only, and that is at " + PlaceOf(first->second.path).ToString());
}

// An item that requires version 30 is off while the configuration requires 29. Without enable data
// it is off as well.
bool ConfigurationView::IsEnabled(const ::ConfigData::ConfigData& item) const {
    return item.has_enabledata() && item.enabledata().mode() == ::EnableMode::ALWAYS &&
           item.enabledata().requiredversion() <= configuration.requiredgameversion();
}

}  // namespace zandrel
