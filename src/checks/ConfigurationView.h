#pragma once

#include <map>
#include <string>

#include "checks/PlaceTree.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

/// What the rules of the content look at, and where they report.
class ConfigurationView {
public:
    ConfigurationView(const ::Configuration::Configuration& whole, const PlaceTree& writtenAt, Problems& found);

    /// A definition with its path from the root of the configuration.
    template <class Data>
    struct Defined {
        const Data* data = nullptr;
        std::string path;
        const ::ConfigData::ConfigData* item = nullptr;  // none for an object that no catalogue entry carries
    };

    /// Reports a broken rule at the line that the path was written in.
    void Broken(const std::string& path, const std::string& rule) const { problems.Add(places.Find(path), rule); }
    const Place& PlaceOf(const std::string& path) const { return places.Find(path); }

    /// Whether an item can be offered in this configuration.
    bool IsEnabled(const ::ConfigData::ConfigData& item) const;

    const ::Configuration::Configuration& configuration;
    std::map<ObjectType, Defined<::ObjectData::ObjectData>> objects;
    std::map<AbilityType, Defined<::AbilityData::AbilityData>> abilities;
    std::map<MetaID, Defined<::ConfigData::ConfigData>> items;

private:
    template <class Key, class Data>
    void Add(std::map<Key, Defined<Data>>& table, Key key, Defined<Data> defined);

    const PlaceTree& places;
    Problems& problems;
};

}  // namespace zandrel
