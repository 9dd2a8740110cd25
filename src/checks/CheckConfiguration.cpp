/*
 * Runs the groups of content rules one after the other over the same view; only the settings need
 * the maps.
 */
#include "checks/Rules.h"

namespace zandrel {

void CheckConfiguration(const ConfigurationView& view, const std::set<std::string>& maps) {
    CheckItems(view);
    CheckObjects(view);
    CheckAbilities(view);
    CheckNumbers(view);
    CheckGameModes(view);
    CheckSettings(view, maps);
    CheckSeasons(view);
}

}  // namespace zandrel
