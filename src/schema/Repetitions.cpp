/*
 * Finds names that a configuration gives away twice. The search goes through the item, object and
 * event lists in that order and turns each definition into a rule text, which is the key of one
 * map shared by all lists. The first path of a rule is remembered, and each later one becomes a
 * finding that points back to it.
 */
#include "schema/Repetitions.h"

#include <map>

#include "Configuration.pb.h"

#include "schema/AbilityEffects.h"
#include "schema/ElementPath.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

class Search {
public:
    std::vector<Repetition> Run(const ::Configuration::Configuration& configuration) {
        for (int i = 0; i < configuration.configdatas_size(); ++i) {
            LookAt(configuration.configdatas(i), ElementPath("configDatas", i));
        }
        for (int i = 0; i < configuration.objectdatas_size(); ++i) {
            Define("the object " + Declared(configuration.objectdatas(i).objecttype()), ElementPath("objectDatas", i));
        }
        for (int i = 0; i < configuration.eventdatas_size(); ++i) {
            Define("the event " + configuration.eventdatas(i).id(), ElementPath("eventDatas", i));
        }
        // A member is not moved on return by itself. The search is empty afterwards and serves for
        // one run.
        return std::move(found);
    }

private:
    void LookAt(const ::ConfigData::ConfigData& item, const std::string& path) {
        Define(Declared(item.metaid()), path);
        if (item.has_objectdata()) {
            // Uses the same wording as the loop over objectDatas, so an object that stands in both
            // lists is found. Changing one text alone would separate them.
            Define("the object " + Declared(item.objectdata().objecttype()), path + "/objectData");
        }
        if (!item.has_abilitydata()) return;
        const auto& ability = item.abilitydata();
        Define("the ability " + Declared(ability.abilitytype()), path + "/abilityData");
        for (int i = 0; i < ability.useeffects_size(); ++i) {
            const std::optional<ObjectType> created = FactsOf(ability.useeffects(i)).created;
            if (created) Create(*created, ElementPath(path + "/abilityData/useEffects", i));
        }
    }

    void Define(const std::string& name, const std::string& path) { Add(name + " is defined once only", path); }
    void Create(ObjectType type, const std::string& path) { Add("only one ability creates " + Declared(type), path); }

    void Add(const std::string& rule, const std::string& path) {
        // A rule that is already there keeps its old path. A third TREE is therefore reported
        // against the first one, not the second.
        const auto [first, isNew] = firstPaths.emplace(rule, path);
        if (!isNew) found.push_back({path, first->second, rule});
    }

    std::map<std::string, std::string> firstPaths;  // by the rule, which names the thing
    std::vector<Repetition> found;
};

}  // namespace

std::vector<Repetition> FindRepetitions(const ::Configuration::Configuration& configuration) {
    return Search().Run(configuration);
}

}  // namespace zandrel
