/*
 * Holds the JSON of requests, answers and match results to what the other side reads and sends.
 * Writing is checked against literal text, reading against values after rounding, limiting and
 * repair. Reading is lenient with members that are absent or unknown, but a wrong type, a broken
 * text or certain numbers out of range throw a ProtocolError.
 */
#include <gtest/gtest.h>

#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "protocol/ProtocolError.h"
#include "protocol/TextLimits.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {
namespace {

// The whole text is compared, so the names, their order and the members left at their defaults all
// count. Enums are written as numbers, such as 8 for the wizard. Reading the text and writing it
// again must lose nothing.
TEST(JsonTest, AJoinRequestHasTheMembersThatServersRead) {
    JoinRoomRequest request;
    request.connectionProperties.roomID = "R1";
    request.connectionProperties.properties.mapFilename = "Valley";
    request.playerProperties = {.gameVersion = 134, .desiredPlayerType = ObjectType::WIZARD, .chosenName = "Ann"};
    const std::string text = ToJson(request);
    EXPECT_EQ(text,
              R"({"connectionProperties":{"appID":"","appVersion":0,"roomID":"R1","region":"","address":"",)"
              R"("maxPlayers":0,"emptyRoomTtl":0,"visible":true,"open":true,"creationTime":0,"properties":{"mode":1,)"
              R"("teamSize":1,"stageID":"","privateRoom":false,"creatorName":"","bots":false,"spectateOption":0,)"
              R"("mapFilename":"Valley","simplifiedControls":false,"matchmakingTier":0,"numBots":0,)"
              R"("disableRespawning":false,"healthMultiplier":0.0,"damageMultiplier":0.0,"characterLevelOverride":0,)"
              R"("abilityLevelOverride":0,"playerSpawningTimeOverride":0.0},"numJoining":1},"playerProperties":{)"
              R"("gameVersion":134,"desiredAbilityType":0,"desiredPlayerType":8,"desiredPlayerSkin":0,)"
              R"("selectedTombstone":0,"configurationVersion":0,"configurationHash":0,"teamName":"","userID":"",)"
              R"("chosenName":"Ann"}})");
    EXPECT_EQ(ToJson(FromJson<JoinRoomRequest>(text)), text);
}

TEST(JsonTest, AMatchResultReportsAlsoWhatDoesNotTravel) {
    PlayerMatchResult result{.numKills = 70000, .healAmount = 12, .numGoldCollected = 300, .isOffline = true};
    // The map becomes an object whose keys are the numbers of the abilities as text, here "48".
    result.abilitiesUsed[AbilityType::CHAIN_LIGHTNING] = {.abilityType = AbilityType::CHAIN_LIGHTNING, .numKills = 2};
    const std::string text = ToJson(result);
    // The parts are sought one by one, so members between them may change. The 70000 kills are
    // written in full, although reading refuses so many.
    for (const char* part : {R"({"type":27,"eventID":0,"serverObjectID":0,)", R"("numKills":70000,)",
                             R"("healAmount":12.0,)", R"("numGoldCollected":300,)", R"("isOffline":true,)",
                             R"("abilitiesUsed":{"48":{"abilityType":48,"numUses":0,"numDrops":0,"damageDone":0.0,)"
                             R"("healAmount":0.0,"numKills":2,"numCreepKills":0}})"}) {
        EXPECT_NE(text.find(part), std::string::npos) << part << " in " << text;
    }
}

TEST(JsonTest, AnAnswerMayLackMembersAndHoldStrangeOnes) {
    // The first number is 2^53 + 1, which a double can't hold, so it has to be read as an integer.
    // Numbers out of range are moved to the nearest limit here: 70000 becomes 65535 and -1 becomes
    // 0. A null and the unknown "news" do no harm, and the stray FF is replaced.
    const auto result = FromJson<PlayerMatchResult>(
        R"({"lastChestKeyGrantTime": 9007199254740993, "medalsAdded": -5, "metaXPAdded": 70000, "rank": 2,
            "numKills": 3.6, "numDeaths": 2.5, "startRound": -1, "stageID": null, "news": [1], "userID": "ab)"
        "\xFF"
        R"("})");
    EXPECT_EQ(result.lastChestKeyGrantTime, 9007199254740993);
    EXPECT_EQ(result.medalsAdded, -5);
    EXPECT_EQ(result.metaXPAdded, 65535);
    EXPECT_EQ(result.rank, 2);
    EXPECT_EQ(result.numKills, 4);
    EXPECT_EQ(result.numDeaths, 2) << "halves to even";
    EXPECT_EQ(result.startRound, 0);
    EXPECT_EQ(result.userID, "ab\xEF\xBF\xBD");
    EXPECT_EQ(FromJson<RoomProperties>("{}").mode, NetworkRoomMode::ROYALE_MODE);
    EXPECT_EQ(FromJson<JoinRoomResponse>(R"({"playerID": 7})").error, "");
}

// Unlike the members above, these refuse what is out of range instead of limiting it. Rounding
// comes first: 65535.4 becomes 65535 and still fits.
TEST(JsonTest, SomeNumbersOfAResultMustFit) {
    EXPECT_EQ(FromJson<PlayerMatchResult>(R"({"numKills": 65535.4, "unearnedChestKeys": 65535})").numKills, 65535);
    for (const char* text : {R"({"numKills": 70000})", R"({"numDeaths": -1})", R"({"serverObjectID": 65536})",
                             R"({"grantedUnearnedVictoryKeys": 1e30})"}) {
        EXPECT_THROW(FromJson<PlayerMatchResult>(text), ProtocolError) << text;
    }
}

TEST(JsonTest, WhatPlayersNameIsCutAndNonsenseIsRefused) {
    const std::string name(1000, 'a');
    const auto request = FromJson<JoinRoomRequest>(R"({"playerProperties":{"chosenName":")" + name + R"("}})");
    EXPECT_EQ(request.playerProperties.chosenName.size(), MAX_NAME_BYTES);

    // In turn: nothing, a list instead of an object, an object that isn't closed, two members of
    // the wrong type, and a text one byte longer than MAX_JSON_BYTES.
    for (const std::string& text : {std::string(), std::string("[]"), std::string("{"), std::string(R"({"error": 5})"),
                                    std::string(R"({"playerID": "1"})"), std::string(MAX_JSON_BYTES, '[') + "]"}) {
        EXPECT_THROW(FromJson<JoinRoomResponse>(text), ProtocolError) << text.substr(0, 40);
    }
}

}  // namespace
}  // namespace zandrel
