#pragma once

#include <set>
#include <string>

namespace zandrel {

class ConfigurationView;

/// What a configuration must keep so that the game loads it and it plays as meant. Every breach is reported. The maps
/// are those that there are, by name.
void CheckConfiguration(const ConfigurationView& view, const std::set<std::string>& maps);

// --- Its parts -------------------------------------------------------------------------------------------------------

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
void CheckSettings(const ConfigurationView& view, const std::set<std::string>& maps);

/// Events, quests and offers of the shop.
void CheckSeasons(const ConfigurationView& view);

// --- For whoever writes one ------------------------------------------------------------------------------------------

/// What is earned counts for one season, and that is the one that is shown: of several the first, which the game can
/// play by. An empty date is open.
void CheckSeasonsFollowEachOther(const ConfigurationView& view);

}  // namespace zandrel
