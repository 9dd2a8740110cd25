#pragma once

#include <map>
#include <string>

#include "rules/players/PlayerLoadout.h"

namespace zandrel {

class DataWrapper;

/// Whether a player waits for the team to go into a match.
enum class PlayReadyState { UNINITIALIZED = 0, NOT_READY = 1, READY = 2 };

/// What a member of a team tells the others while they are in the lobby together.
struct AllianceMemberInformation {
    AllianceMemberInformation() = default;
    AllianceMemberInformation(std::string playerId, const DataWrapper& memberInformation);

    bool IsReady() const { return readyState == static_cast<int>(PlayReadyState::READY); }

    std::string gsPlayerId;
    std::string playerName;
    int characterMetaLevel = 0;
    int characterMedals = 0;
    int abilityMetaLevel = 0;
    int uiState = 0;
    std::string currentRoomID;  // empty outside of a match
    PlayerLoadout loadout;
    std::string activityLocId;  // comes by itself, before or after the rest
    int readyState = 0;         // a `PlayReadyState`
};

/// By player id.
using TeamMemberInfo = std::map<std::string, AllianceMemberInformation>;

}  // namespace zandrel
