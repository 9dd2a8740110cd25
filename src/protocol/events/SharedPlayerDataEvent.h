/*
 * Bundles the public facts about one player: the chosen character and ability with the points
 * spent on each, the level, the team, the names and the tombstone. serverObjectID ties them to the
 * player's object in the match. Describe passes every member in the order of declaration, the four
 * strings with a byte limit.
 */
#pragma once

#include <cstdint>
#include <string>

#include "protocol/TextLimits.h"
#include "schema/Types.h"

namespace zandrel {

/// What everybody may know of a player.
struct SharedPlayerDataEvent {
    std::uint16_t serverObjectID = 0;
    ObjectType selectedCharacter = ObjectType::UNINITIALIZED;
    std::uint8_t selectedCharacterSkin = 0;
    std::uint16_t medalsForCharacter = 0;
    std::int32_t spentUpgradePointsForCharacter = 0;
    std::uint8_t metaLevel = 0;
    // This type and the points below belong together, as the character and its points do above;
    // change them as a pair.
    AbilityType selectedAbility = AbilityType::UNINITIALIZED;
    std::int32_t spentUpgradePointsForAbility = 0;
    std::uint16_t teamID = 0;
    std::string userName;    // of the account; may be empty
    std::string userID;      // empty for bots and for who is not signed in
    std::string chosenName;  // for this match
    std::string teamName;
    MetaID selectedTombstone = MetaID::UNINITIALIZED;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("selectedCharacter", event.selectedCharacter);
        fields("selectedCharacterSkin", event.selectedCharacterSkin);
        fields("medalsForCharacter", event.medalsForCharacter);
        fields("spentUpgradePointsForCharacter", event.spentUpgradePointsForCharacter);
        fields("metaLevel", event.metaLevel);
        fields("selectedAbility", event.selectedAbility);
        fields("spentUpgradePointsForAbility", event.spentUpgradePointsForAbility);
        fields("teamID", event.teamID);
        // Three of these strings are names and one is an id, yet all share MAX_NAME_BYTES, so
        // changing that limit affects userID too.
        fields.Text("userName", event.userName, MAX_NAME_BYTES);
        fields.Text("userID", event.userID, MAX_NAME_BYTES);
        fields.Text("chosenName", event.chosenName, MAX_NAME_BYTES);
        fields.Text("teamName", event.teamName, MAX_NAME_BYTES);
        fields("selectedTombstone", event.selectedTombstone);
    }
};

}  // namespace zandrel
