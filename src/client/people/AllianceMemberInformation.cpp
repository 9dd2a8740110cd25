/*
 * Turns the memberInformation of a message into the record kept for a teammate, taking the player
 * id from the caller and leaving missing texts empty.
 */
#include "client/people/AllianceMemberInformation.h"

#include <utility>

#include "accounts/DataWrapper.h"

namespace zandrel {

// The activityLocId stays empty here, and AllianceManager::SetTeamMemberInfo puts the known one
// back before storing the record.
AllianceMemberInformation::AllianceMemberInformation(std::string playerId, const DataWrapper& memberInformation)
    : gsPlayerId(std::move(playerId)) {
    const auto number = [&](const char* name) { return static_cast<int>(memberInformation.GetNumber(name)); };
    playerName = memberInformation.GetString("playerName").value_or("");
    abilityMetaLevel = number("abilityMetaLevel");
    characterMetaLevel = number("characterMetaLevel");
    // Ability, character and skin are not kept as separate numbers but end up together in the
    // loadout.
    loadout = PlayerLoadout::FromGSMemberInformation({{"selectedAbility", number("selectedAbility")},
                                                      {"selectedCharacter", number("selectedCharacter")},
                                                      {"characterSkin", number("characterSkin")}});
    readyState = number("readyState");
    uiState = number("uiState");
    currentRoomID = memberInformation.GetString("currentRoomID").value_or("");
    characterMedals = number("characterMedals");
}

}  // namespace zandrel
