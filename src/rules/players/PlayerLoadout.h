/*
 * A plain value with a player's choices, built from or written to other forms by its conversions.
 */
#pragma once

#include <map>
#include <string>

#include "schema/Types.h"

namespace zandrel {

// Declared only, since references to it are all this header needs.
struct PlayerProperties;

/// What a player chose to play with.
struct PlayerLoadout {
    ObjectType selectedCharacter = ObjectType::UNINITIALIZED;
    AbilityType selectedAbility = AbilityType::UNINITIALIZED;
    // Wider than the byte that ExportToPlayerProperties writes, so larger numbers do not survive
    // that form.
    int skinId = 0;
    MetaID selectedTombstone = MetaID::UNINITIALIZED;

    static PlayerLoadout FromPlayerProperties(const PlayerProperties& properties);
    static PlayerLoadout FromPlayerPropertiesDict(const std::map<std::string, int>& properties);
    static PlayerLoadout FromGSMemberInformation(const std::map<std::string, int>& memberInformation);
    void ExportToPlayerProperties(PlayerProperties& properties) const;
    void ExportToPlayerPropertiesDict(std::map<std::string, int>& properties) const;
    std::string ToString() const;
};

}  // namespace zandrel
