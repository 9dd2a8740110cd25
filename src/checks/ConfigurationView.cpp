/*
 * Builds the tables by kind that the content rules search, with the path of each definition for
 * reports. Objects come from two places, the catalogue entries and the plain list, and share one
 * table. The tables point into the configuration, which therefore must outlive the view.
 */
#include "checks/ConfigurationView.h"

#include "Configuration.pb.h"

#include "schema/ElementPath.h"
#include "schema/Flags.h"
#include "schema/Repetitions.h"

namespace zandrel {

ConfigurationView::ConfigurationView(const ::Configuration::Configuration& whole, const PlaceTree& writtenAt,
                                     Problems& found)
    : configuration(whole), places(writtenAt), problems(found) {
    for (int i = 0; i < configuration.configdatas_size(); ++i) {
        const auto& item = configuration.configdatas(i);
        const std::string path = ElementPath("configDatas", i);
        Add(items, item.metaid(), {&item, path, &item});
        if (item.has_objectdata()) {
            const auto& data = item.objectdata();
            Add(objects, data.objecttype(), {&data, path + "/objectData", &item});
        }
        if (item.has_abilitydata()) {
            const auto& data = item.abilitydata();
            Add(abilities, data.abilitytype(), {&data, path + "/abilityData", &item});
        }
    }
    // Comes after the catalogue, so where both define the same kind, the entry with an `item` is
    // the one kept.
    for (int i = 0; i < configuration.objectdatas_size(); ++i) {
        const auto& data = configuration.objectdatas(i);
        Add(objects, data.objecttype(), {&data, ElementPath("objectDatas", i), nullptr});
    }
    for (const Repetition& repetition : FindRepetitions(configuration)) {
        Broken(repetition.path, repetition.rule + ", and that is at " + PlaceOf(repetition.firstPath).ToString());
    }
}

template <class Key, class Data>
void ConfigurationView::Add(std::map<Key, Defined<Data>>& table, Key key, Defined<Data> defined) {
    if (static_cast<int>(key) == 0) return Broken(defined.path, "an entry names its own kind, and this one does not");
    // `emplace` leaves an existing entry alone, so of several definitions the first stays.
    table.emplace(key, defined);
}

bool ConfigurationView::IsEnabled(const ::ConfigData::ConfigData& item) const {
    // An item without `enableData` is passed on as null, and `IsOffered` decides about it.
    return IsOffered(item.has_enabledata() ? &item.enabledata() : nullptr, configuration.requiredgameversion());
}

}  // namespace zandrel
