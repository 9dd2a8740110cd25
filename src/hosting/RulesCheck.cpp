#include "hosting/RulesCheck.h"

#include <algorithm>
#include <set>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "core/Text.h"
#include "hosting/ResourceFolder.h"

namespace zandrel {

namespace {

std::set<std::string> MapsIn(const ResourceFolder& resources) {
    constexpr std::string_view FOLDER = "CastleTemplates/";
    std::set<std::string> names;
    const std::string list = resources.Read("files.txt").value_or("");
    for (const std::string_view file : Split(list, '\n')) {
        if (file.starts_with(FOLDER)) names.emplace(file.substr(FOLDER.size(), file.rfind('.') - FOLDER.size()));
    }
    return names;
}

}  // namespace

std::string FindFaultOfRules(const std::string& bytes, const ResourceFolder& resources) {
    ::Configuration::Configuration configuration;
    // A network that asks for a sign-in answers everything, with a page of its own. And there is no game without a
    // guardian.
    const bool isConfiguration =
        configuration.ParseFromString(bytes) &&
        std::ranges::any_of(configuration.configdatas(), [](const auto& item) { return item.objectdata().isplayer(); });
    if (!isConfiguration) return NO_CONFIGURATION;
    Problems problems;
    const PlaceTree places;
    CheckConfiguration(ConfigurationView(configuration, places, problems), MapsIn(resources));
    return problems.Empty() ? "" : problems.Lines().front();
}

}  // namespace zandrel
