/*
 * Holds the settings of a room, which travel as a binary message of their own and as JSON within
 * RoomData. Describe serves both forms, so a field left out of it is neither sent nor read.
 */
#pragma once

#include <cstdint>
#include <string>

#include "protocol/Message.h"
#include "protocol/NetworkRoomMode.h"
#include "protocol/SpectateOption.h"
#include "protocol/TextLimits.h"

namespace zandrel {

/// The settings of a room.
struct RoomProperties : Message<RoomProperties> {
    // These initial values also stand in for members missing from a room's JSON: without mode and
    // teamSize it is a ROYALE_MODE room with teams of one.
    NetworkRoomMode mode = NetworkRoomMode::ROYALE_MODE;
    std::uint8_t teamSize = 1;
    std::string stageID;  // of the defense mode
    bool privateRoom = false;
    std::string creatorName;
    bool bots = false;  // fill the room
    SpectateOption spectateOption = SpectateOption::NONE;
    std::string mapFilename;  // wished for by the creator of a private room
    bool simplifiedControls = false;
    std::uint8_t matchmakingTier = 0;
    std::uint16_t numBots = 0;  // 0 for the mode's own number
    bool disableRespawning = false;
    float healthMultiplier = 0;  // 0 changes nothing, here and below
    float damageMultiplier = 0;
    // As 0 means no override, a level can be forced only from 1 to 255.
    std::uint8_t characterLevelOverride = 0;
    std::uint8_t abilityLevelOverride = 0;
    float playerSpawningTimeOverride = 0;  // seconds

    // The order is the binary layout. A field added, removed or moved shifts all that follow it,
    // so both ends must agree on it, by a check of fields.version where versions differ, as in
    // ServerUpdate.
    static void Describe(auto& fields, auto& message) {
        fields("mode", message.mode);
        fields("teamSize", message.teamSize);
        fields.Text("stageID", message.stageID, MAX_NAME_BYTES);
        fields("privateRoom", message.privateRoom);
        fields.Text("creatorName", message.creatorName, MAX_NAME_BYTES);
        fields("bots", message.bots);
        fields("spectateOption", message.spectateOption);
        fields.Text("mapFilename", message.mapFilename, MAX_NAME_BYTES);
        fields("simplifiedControls", message.simplifiedControls);
        fields("matchmakingTier", message.matchmakingTier);
        fields("numBots", message.numBots);
        fields("disableRespawning", message.disableRespawning);
        fields("healthMultiplier", message.healthMultiplier);
        fields("damageMultiplier", message.damageMultiplier);
        fields("characterLevelOverride", message.characterLevelOverride);
        fields("abilityLevelOverride", message.abilityLevelOverride);
        fields("playerSpawningTimeOverride", message.playerSpawningTimeOverride);
    }
};

}  // namespace zandrel
