#pragma once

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

// What content must keep so that the game loads it and it plays as meant. Each function reports every breach.

/// Items: what each kind carries, and whether it can be offered.
void CheckItems(const ConfigurationView& view);

/// Objects: starting statistics, abilities and the components that need one another.
void CheckObjects(const ConfigurationView& view);

/// Abilities: their effects and what they bring into play.
void CheckAbilities(const ConfigurationView& view);

/// Numbers that a match could not bear.
void CheckNumbers(const ConfigurationView& view);

/// Game modes and the states that each goes through.
void CheckGameModes(const ConfigurationView& view);

/// Flags, map sets and the modes on offer.
void CheckSettings(const ConfigurationView& view, const std::vector<MapSource>& maps);

/// Events, quests and offers of the shop.
void CheckSeasons(const ConfigurationView& view);

void CheckMaps(const ConfigurationView& view, const std::vector<MapSource>& maps, Problems& problems);

/// Every name that the lobby shows has a text.
void CheckNames(const ConfigurationView& view, const TextTable& texts);

/// Whatever can be seen, used or owned has a picture. Their names are those of the files, such as "objects/tree".
void CheckPictures(const ConfigurationView& view, const std::set<std::string>& pictures);

/// Every ability can be heard.
void CheckSounds(const ConfigurationView& view, const std::set<std::string>& clips);

/// Adds the texts that belong to items, offered or not.
void AddNamesOfItems(const ::Configuration::Configuration& configuration, TextUse& use);

}  // namespace zandrel
