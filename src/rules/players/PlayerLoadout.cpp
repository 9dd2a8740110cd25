/*
 * Carries a player's choices between the loadout struct, the typed room properties and maps of
 * plain ints. Both room forms can be read and written and hold all four fields, while the member
 * information is only read and brings no tombstone. Reading and writing the map form share one set
 * of key constants, so what is exported can be read back.
 */
#include "rules/players/PlayerLoadout.h"

#include <fmt/format.h>

#include "protocol/PlayerProperties.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Keys of a room's player properties.
constexpr const char* ABILITY = "desiredAbilityType";
constexpr const char* CHARACTER = "desiredPlayerType";
constexpr const char* SKIN = "desiredPlayerSkin";
constexpr const char* TOMBSTONE = "selectedTombstone";

/// 0 for a key that is absent.
int Get(const std::map<std::string, int>& values, const char* key) {
    // Looking up with find leaves the caller's map as it is and works on a const one.
    const auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}

}  // namespace

PlayerLoadout PlayerLoadout::FromPlayerProperties(const PlayerProperties& properties) {
    return {properties.desiredPlayerType, properties.desiredAbilityType, properties.desiredPlayerSkin,
            properties.selectedTombstone};
}

PlayerLoadout PlayerLoadout::FromPlayerPropertiesDict(const std::map<std::string, int>& properties) {
    // An absent key is cast just like a stored 0, so the two cannot be told apart afterwards.
    return {static_cast<ObjectType>(Get(properties, CHARACTER)), static_cast<AbilityType>(Get(properties, ABILITY)),
            Get(properties, SKIN), static_cast<MetaID>(Get(properties, TOMBSTONE))};
}

// The keys differ from those of the room properties, so the two maps cannot stand in for each
// other.
PlayerLoadout PlayerLoadout::FromGSMemberInformation(const std::map<std::string, int>& memberInformation) {
    return {static_cast<ObjectType>(Get(memberInformation, "selectedCharacter")),
            static_cast<AbilityType>(Get(memberInformation, "selectedAbility")),
            Get(memberInformation, "characterSkin"), MetaID::UNINITIALIZED};
}

void PlayerLoadout::ExportToPlayerProperties(PlayerProperties& properties) const {
    properties.desiredAbilityType = selectedAbility;
    properties.desiredPlayerType = selectedCharacter;
    // Only 0 to 255 survive the byte: 300 would become 44, whereas the map form keeps the whole
    // int.
    properties.desiredPlayerSkin = static_cast<std::uint8_t>(skinId);
    properties.selectedTombstone = selectedTombstone;
}

void PlayerLoadout::ExportToPlayerPropertiesDict(std::map<std::string, int>& properties) const {
    // Overwrites these four keys and leaves the map's other entries alone.
    properties[ABILITY] = static_cast<int>(selectedAbility);
    properties[CHARACTER] = static_cast<int>(selectedCharacter);
    properties[SKIN] = skinId;
    properties[TOMBSTONE] = static_cast<int>(selectedTombstone);
}

std::string PlayerLoadout::ToString() const {
    return fmt::format("(PlayerLoadout selectedCharacter={0} skinId={1} selectedAbility={2})",
                       NameOf(selectedCharacter), skinId, NameOf(selectedAbility));
}

}  // namespace zandrel
