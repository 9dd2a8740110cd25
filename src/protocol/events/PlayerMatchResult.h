/*
 * Gathers one player's match record and the backend's grants in a single struct, so that the same
 * object can go out with the deeds and come back with the rewards. Describe is the one list of its
 * fields: it hands each member with its name to a visitor, and the kind of call tells that visitor
 * how to treat the value. The calls follow the order of the declarations. The visitor's version
 * decides whether two of the fields are visited at all.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "protocol/TextLimits.h"
#include "protocol/events/AbilityUseDropData.h"
#include "schema/Types.h"

namespace zandrel {

/// What a player did in a match, and what the backend grants for it. Travels to the client as an event and to and
/// from the backend as JSON.
struct PlayerMatchResult {
    std::uint16_t serverObjectID = 0;
    std::string userID;
    std::string photonGameID;        // the host's name for the match; "offline" inside the client
    std::int32_t unixStartTime = 0;  // seconds
    ObjectType characterType = ObjectType::UNINITIALIZED;
    int numKills = 0;
    int numDeaths = 0;
    AbilityType killedByAbility = AbilityType::UNINITIALIZED;
    float timeSurvived = 0;  // seconds
    float damageDone = 0;
    float healAmount = 0;
    // A float, unlike displayRank, which is an int and goes through Byte; the two are separate
    // members and nothing here keeps them equal.
    float rank = 0;  // 1 is the winner
    int displayRank = 0;
    // Ten pairs therefore give 10 here, not 20.
    int numPlayers = 0;  // teams at the start of the match
    int numBots = 0;
    int numItemsBuilt = 0;
    int numCreepKills = 0;
    int numCratesOpened = 0;
    int numGoldCollected = 0;
    std::uint8_t teamSize = 0;
    std::map<AbilityType, AbilityUseDropData> abilitiesUsed;
    float xDeathPosition = 0;
    float yDeathPosition = 0;
    std::string mapTemplateFile;
    std::int32_t templateID = 0;
    std::int32_t leftMatchEarly = 0;  // 1 for who left while others still fought
    std::int32_t isPrivateRoom = 0;   // 0 or 1
    bool isOffline = false;
    NetworkGameMode modeID = NetworkGameMode::UNINITIALIZED;
    std::string stageID;  // of the defense mode, like the next five
    std::string nextStageID;
    std::uint8_t startRound = 0;
    std::uint8_t endRound = 0;
    float endRoundCompletion = 0;  // 0 to 1
    std::int32_t score = 0;
    std::int16_t medalsAdded = 0;  // from here on the backend's answer
    std::uint16_t metaXPAdded = 0;
    std::uint16_t numChestKeysGranted = 0;
    std::uint16_t numChestKeysBonus = 0;
    std::uint16_t numVictoryKeysGranted = 0;
    std::uint16_t numVictoryKeysBonus = 0;
    std::uint16_t unearnedChestKeys = 0;
    std::uint16_t unearnedVictoryKeys = 0;
    std::uint16_t grantedUnearnedChestKeys = 0;
    std::uint16_t grantedUnearnedVictoryKeys = 0;
    std::int64_t lastChestKeyGrantTime = 0;
    std::int64_t lastVictoryKeyGrantTime = 0;
    std::int32_t earnedChestKeys = 0;
    std::int32_t earnedVictoryKeys = 0;

    // Both parameters are deduced, so one list serves a visitor that reads a const result as well
    // as one that fills a mutable one. A new member has to be added here too, or no visitor will
    // see it.
    static void Describe(auto& fields, auto& event) {
        fields.Ushort("serverObjectID", event.serverObjectID);
        fields.Text("userID", event.userID, MAX_NAME_BYTES);
        fields.Text("photonGameID", event.photonGameID, MAX_NAME_BYTES);
        fields("unixStartTime", event.unixStartTime);
        fields("characterType", event.characterType);
        fields.Ushort("numKills", event.numKills);
        fields.Ushort("numDeaths", event.numDeaths);
        fields("killedByAbility", event.killedByAbility);
        fields("timeSurvived", event.timeSurvived);
        fields("damageDone", event.damageDone);
        // Local sets a field apart from those passed by the plain call, so the choice between the
        // two is part of the format. The same goes for the creep, crate and gold counts,
        // abilitiesUsed, the map fields and leftMatchEarly.
        fields.Local("healAmount", event.healAmount);
        fields("rank", event.rank);
        // The member is an int, and Byte names the narrower width to the visitor. Keep counts
        // passed this way within 0 to 255, and those passed through Ushort within 0 to 65535.
        fields.Byte("displayRank", event.displayRank);
        fields.Byte("numPlayers", event.numPlayers);
        fields.Byte("numBots", event.numBots);
        fields.Byte("numItemsBuilt", event.numItemsBuilt);
        fields.Local("numCreepKills", event.numCreepKills);
        fields.Local("numCratesOpened", event.numCratesOpened);
        fields.Local("numGoldCollected", event.numGoldCollected);
        fields("teamSize", event.teamSize);
        fields.Local("abilitiesUsed", event.abilitiesUsed);
        fields("xDeathPosition", event.xDeathPosition);
        fields("yDeathPosition", event.yDeathPosition);
        fields.Local("mapTemplateFile", event.mapTemplateFile);
        fields.Local("templateID", event.templateID);
        fields.Local("leftMatchEarly", event.leftMatchEarly);
        // Below version 129 the visitor goes from leftMatchEarly straight to modeID, and a result
        // being filled keeps what it had, 0 and false if it is fresh. Both sides must therefore
        // work with the same version.
        if (fields.version >= 129) {
            fields("isPrivateRoom", event.isPrivateRoom);
            fields("isOffline", event.isOffline);
        }
        fields("modeID", event.modeID);
        fields.Text("stageID", event.stageID, MAX_NAME_BYTES);
        fields.Text("nextStageID", event.nextStageID, MAX_NAME_BYTES);
        fields("startRound", event.startRound);
        fields("endRound", event.endRound);
        fields("endRoundCompletion", event.endRoundCompletion);
        fields("score", event.score);
        fields("medalsAdded", event.medalsAdded);
        fields("metaXPAdded", event.metaXPAdded);
        fields("numChestKeysGranted", event.numChestKeysGranted);
        fields("numChestKeysBonus", event.numChestKeysBonus);
        fields("numVictoryKeysGranted", event.numVictoryKeysGranted);
        fields("numVictoryKeysBonus", event.numVictoryKeysBonus);
        // These four go through Ushort although they are already 16 bits wide, while the granted
        // and bonus counts above use the plain call. The visitor sees two different calls, so they
        // are not interchangeable at a glance.
        fields.Ushort("unearnedChestKeys", event.unearnedChestKeys);
        fields.Ushort("unearnedVictoryKeys", event.unearnedVictoryKeys);
        fields.Ushort("grantedUnearnedChestKeys", event.grantedUnearnedChestKeys);
        fields.Ushort("grantedUnearnedVictoryKeys", event.grantedUnearnedVictoryKeys);
        fields("lastChestKeyGrantTime", event.lastChestKeyGrantTime);
        fields("lastVictoryKeyGrantTime", event.lastVictoryKeyGrantTime);
        fields("earnedChestKeys", event.earnedChestKeys);
        fields("earnedVictoryKeys", event.earnedVictoryKeys);
    }
};

}  // namespace zandrel
