#pragma once

#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <vector>

#include "schema/Messages.h"

namespace zandrel {

class ConfigurationView;
class Problems;
class TextTable;
class TextUse;
struct MapSource;

// What the content must keep beside its configuration. Each function reports every breach.

void CheckMaps(const ConfigurationView& view, const std::vector<MapSource>& maps, Problems& problems);

/// Every name that the lobby shows has a text.
void CheckNames(const ConfigurationView& view, const TextTable& texts);

/// Whatever can be seen, used or owned has a picture. Their names are those of the files, such as "objects/tree".
void CheckPictures(const ConfigurationView& view, const std::set<std::string>& pictures);

/// Every ability can be heard.
void CheckSounds(const ConfigurationView& view, const std::set<std::string>& clips);

/// The backend finds each number and name that it goes by.
void CheckBackendRules(const nlohmann::json& rules, const std::string& file, Problems& problems);

/// Adds the texts that belong to items, offered or not.
void AddNamesOfItems(const ::Configuration::Configuration& configuration, TextUse& use);

}  // namespace zandrel
