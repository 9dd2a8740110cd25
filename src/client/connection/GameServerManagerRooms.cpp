// Private rooms: how one is made, joined by its code, and left.

#include <cctype>
#include <nlohmann/json.hpp>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "accounts/HttpCalls.h"
#include "accounts/NoAnswer.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "core/EventParameters.h"
#include "core/LoggerBase.h"
#include "protocol/Json.h"
#include "protocol/SpectateOption.h"
#include "rules/match/RoomModes.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Both states mean that no match is running here, so what is known of the room may be replaced or
// dropped at once.
bool IsBetweenMatches(const GameManager& hub) {
    return hub.gameState == GameState::LOBBY || hub.gameState == GameState::FAILED_TO_CONNECT;
}

}  // namespace

std::string GameServerManager::ChooseRoomCode(const std::string& region) const {
    // The number must keep to six digits, because DIGITS - number.size() is unsigned and would
    // wrap round for a seventh. In the region "eu", 4217 gives "eu" + "00" + "4217", so
    // "eu004217".
    constexpr int LARGEST = 999'999;
    constexpr std::size_t DIGITS = 6;
    const std::string number = std::to_string(Random(gameManager.services.matchSeed()).Int(1, LARGEST + 1));
    return region + std::string(DIGITS - number.size(), '0') + number;
}

// The answer comes later through the callback, and onComplete gets true when TakePrivateRoom has
// returned an empty string. It gets false as well when the backend did make the room but the
// player has entered a match meanwhile.
void GameServerManager::CreatePrivateRoom(bool includeBots, SpectateOption spectateOption,
                                          const std::string& mapFilename, std::function<void(bool)> onComplete) {
    ConnectionProperties wish = CreateConnectionProperties(true);
    wish.roomID = ChooseRoomCode(wish.region);  // the backend gives another one if somebody has it already
    wish.properties.creatorName = gameManager.GetPlayerNameForConnection();
    wish.properties.bots = includeBots;
    wish.properties.spectateOption = spectateOption;
    wish.properties.mapFilename = mapFilename;
    gameManager.firebaseManager->CallRoomFunction(
        "CreateRoom", ToJson(wish), [this, onComplete = std::move(onComplete)](const HttpReply& reply) {
            const bool isCreated = TakePrivateRoom(reply, "CreatePrivateRoom").empty();
            // The event reads desiredPrivateRoomCode, which TakePrivateRoom sets from the answer.
            // Reported any earlier, it would carry the code of the room before.
            if (isCreated) ReportNewRoom();
            onComplete(isCreated);
        });
}

void GameServerManager::ReportNewRoom() const {
    gameManager.customMetricsManager->LogEvent("private_room/create",
                                               EventParameters()
                                                   .Add("game_mode", std::string(NameOf(gameManager.desiredRoomMode)))
                                                   .Add("team_size", std::int64_t{gameManager.teamSize})
                                                   .Add("force_room_name", gameManager.desiredPrivateRoomCode)
                                                   .Add("rematch", std::int64_t{0}),
                                               true);
}

// Codes are compared without blanks and in small letters, so " EU 004 217" is asked for as
// "eu004217". On success onComplete gets an empty string, otherwise the key of the message to
// show.
void GameServerManager::JoinPrivateRoom(const std::string& code, std::function<void(const std::string&)> onComplete) {
    std::string plain;
    for (const char letter : code) {
        // A plain char may be negative, and std::isspace and std::tolower are undefined for such
        // values, hence the casts.
        if (!std::isspace(static_cast<unsigned char>(letter))) {
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        }
    }
    const nlohmann::json question{{"roomID", plain}};
    // The code may hold bytes that are not valid UTF-8. With the replace handler they become a
    // substitute character, while the default one would make dump throw.
    gameManager.firebaseManager->CallRoomFunction(
        "GetRoomData", question.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace),
        [this, onComplete = std::move(onComplete)](const HttpReply& reply) {
            onComplete(TakePrivateRoom(reply, "JoinPrivateRoom"));
        });
}

/// An answer that comes when the player has gone somewhere else already must not lead away from there.
std::string GameServerManager::TakePrivateRoom(const HttpReply& reply, const char* operation) {
    // These two refusals have texts of their own and are not logged as failures. Every other
    // status but 200 is logged and ends in the same general message.
    if (reply.status == 404) return "Lobby/Dialog/ErrorPrivateRoomDoesNotExist";
    if (reply.status == 429) return "Backend/TooOften";
    if (reply.status != 200) {
        Log().Error("{0} failure: {1} {2}", operation, reply.status, reply.error);
        return NO_ANSWER;
    }
    if (!IsBetweenMatches(gameManager)) return "Backend/NotNow";
    // The body is read into RoomData before SetPrivateRoomData is entered, so one that cannot be
    // read that far leaves the present room as it was, and the player is told NO_ANSWER.
    const auto take = [&] { SetPrivateRoomData(FromJson<RoomData>(reply.body), reply.body); };
    return Guard(Log(), "GameServerManager.TakePrivateRoom", take) ? "" : NO_ANSWER;
}

void GameServerManager::SetPrivateRoomData(const RoomData& found, const std::string& answer) {
    const RoomProperties& settings = found.properties;
    // This has to come before desiredPrivateRoomCode is overwritten below. A new answer about the
    // same room keeps the fields of it that are not set here, while another room starts from the
    // defaults, without an isGivenUp left over.
    if (found.roomID != gameManager.desiredPrivateRoomCode) room = {};
    // The creator is read from the raw answer. If it is not named there, ownerID becomes empty and
    // OwnsPrivateRoom says no.
    room.ownerID = nlohmann::json::parse(answer).value("creatorID", "");
    room.hasBots = settings.bots;
    Shared().SetPrivateRoom(true, found.roomID, settings.creatorName, settings.mapFilename);
    Shared().spectateOption = settings.spectateOption;
    gameManager.desiredPrivateRoomCode = found.roomID;
    gameManager.lobbyUIManager->FollowMode({settings.mode, settings.teamSize, settings.stageID});
}

bool GameServerManager::OwnsPrivateRoom() const {
    // Without the first test a room of unknown owner would belong to a player whose own ID is
    // empty too.
    return !room.ownerID.empty() && room.ownerID == gameManager.backendService->GetPlayerID();
}

int GameServerManager::WhoMayStartPrivateMatch() const {
    const MetagameManager& players = *gameManager.metagameManager;
    std::vector<int> people;
    // It stays 0 if the owner is not among the people counted, which is also so when the owner
    // merely watches. With people 1 and 3 and a bot 2, the list holds 1 and 3, and owner is 3 if
    // that one made the room.
    int owner = 0;
    for (const auto& [id, name] : players.namesOfPlayersInMatch) {
        if (Shared().IsAIPlayerId(id, true) || gameManager.objectManager->IsSpectatorID(id)) continue;
        people.push_back(id);
        if (players.GetUserIdForPlayer(id) == room.ownerID) owner = id;
    }
    return WhoMayStart(owner, people);
}

void GameServerManager::LeavePrivateRoom() {
    room = {};
    Shared().SetPrivateRoom(false, "", "", "");
    gameManager.desiredPrivateRoomCode.clear();
}

void GameServerManager::ForgetPrivateRoom() {
    // The room goes first, so that the mode is chosen below with no room set any more.
    LeavePrivateRoom();
    LobbyModes& modes = *gameManager.lobby->modes;
    modes.IsModeChosenByOthers() ? gameManager.people->teamStart->FollowOwner() : modes.TakeOwnMode();
}

void GameServerManager::ClearPrivateRoom() {
    lost = {};  // nobody comes back there
    // Until the match is over it is played by the rules and on the map of its room.
    if (IsBetweenMatches(gameManager)) return ForgetPrivateRoom();
    // The owner, the code and the shared settings stay as they are; the mark just records that the
    // player wants out.
    room.isGivenUp = true;
}

}  // namespace zandrel
