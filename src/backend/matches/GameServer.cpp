#include "backend/matches/GameServer.h"

#include <vector>

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/live/Chat.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_JOIN_BYTES = 8192;
constexpr double SECONDS_TO_JOIN = 10;
constexpr double SECONDS_OF_SILENCE = 30;
constexpr int MOST_PINGS = 10;
constexpr int MOST_UPDATES_PER_SECOND = 100;
constexpr int MOST_CONNECTIONS = 8;  // of one address in the network
constexpr int MOST_NEW_PER_SECOND = 4;

std::span<const std::uint8_t> BytesOf(const std::string& text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

bool IsLocal(const std::string& address) {
    return address.starts_with("127.");
}

/// The words are for clients, which read the number behind them.
void CheckVersions(const PlayerProperties& player, const GameRules& rules) {
    if (player.gameVersion < rules.RequiredGameVersion()) {
        throw JoinRefusal(Format("gameVersion {0}", rules.RequiredGameVersion()));
    }
    if (player.gameVersion > GAME_VERSION) throw JoinRefusal(Format("gameVersion {0}", GAME_VERSION));
    if (player.configurationVersion != rules.ConfigurationVersion()) {
        throw JoinRefusal(Format("configurationVersion {0}", rules.ConfigurationVersion()));
    }
    if (player.configurationHash != rules.ConfigurationHash()) {
        throw JoinRefusal(Format("configurationHash {0}", rules.ConfigurationHash()));
    }
}

}  // namespace

GameServer::GameServer(Office& theOffice, const ResourceFolder& content, Reach reach, PlayerLines::Ports ports)
    : office(theOffice), resources(content), lines(reach, ports), lastStep(theOffice.clock.Seconds()) {
    lines.Joined.Add([this](PlayerLines::Id line) { Welcome(line); });
    lines.Left.Add([this](PlayerLines::Id line) { Forget(line); });
    lines.Received.Add([this](PlayerLines::Id line, std::span<const std::uint8_t> bytes) { Receive(line, bytes); });
}

GameServer::~GameServer() {
    for (const auto& [id, match] : matches)
        Guard(office.logger, "GameServer", [&match = match] { match->Close(); });
    lines.Flush();
}

void GameServer::Step() {
    const double now = office.clock.Seconds();
    const double seconds = now - std::exchange(lastStep, now);
    lines.Poll();
    SendAwayTheSilent();
    for (auto entry = matches.begin(); entry != matches.end();) {
        OnlineMatch& match = *entry->second;
        const bool goesOn = Guard(office.logger, "GameServer", [&] { match.Advance(seconds); });
        ++entry;
        if (!goesOn || match.IsOver()) EndMatch(match);
    }
    lines.Flush();
}

// --- Connections -----------------------------------------------------------------------------------------------------

void GameServer::Welcome(PlayerLines::Id line) {
    const double now = office.clock.Seconds();
    Connection connection{.address = lines.AddressOf(line), .since = now, .lastHeard = now};
    int others = 0;
    int newOnes = 0;
    for (const auto& [other, known] : connections) {
        if (known.address != connection.address) continue;
        ++others;
        newOnes += now - known.since < 1 ? 1 : 0;
    }
    if (!IsLocal(connection.address) && (others >= MOST_CONNECTIONS || newOnes >= MOST_NEW_PER_SECOND))
        return lines.Disconnect(line);
    connections[line] = std::move(connection);
}

void GameServer::Forget(PlayerLines::Id line) {
    const auto entry = connections.find(line);
    if (entry == connections.end()) return;
    const Connection connection = std::move(entry->second);
    connections.erase(entry);
    if (connection.match) connection.match->Remove(connection.actor);
}

void GameServer::SendAway(PlayerLines::Id line) {
    lines.Disconnect(line);
    Forget(line);
}

void GameServer::SendAwayTheSilent() {
    const double now = office.clock.Seconds();
    std::vector<PlayerLines::Id> silent;
    for (const auto& [line, connection] : connections) {
        const bool neverJoined = !connection.match && now - connection.since > SECONDS_TO_JOIN;
        // The other transport notices by itself.
        const bool isSilent = line.isWeb && now - connection.lastHeard > SECONDS_OF_SILENCE;
        if (neverJoined || isSilent) silent.push_back(line);
    }
    for (const PlayerLines::Id line : silent)
        SendAway(line);
}

void GameServer::Receive(PlayerLines::Id line, std::span<const std::uint8_t> bytes) {
    const auto entry = connections.find(line);
    if (entry == connections.end()) return;
    Connection& connection = entry->second;
    connection.lastHeard = office.clock.Seconds();
    if (!connection.match) return Join(line, connection, bytes);
    const int second = static_cast<int>(connection.lastHeard);
    if (std::exchange(connection.second, second) != second) connection.updatesThisSecond = 0;
    if (++connection.updatesThisSecond <= MOST_UPDATES_PER_SECOND) connection.match->Receive(connection.actor, bytes);
}

// --- Joining ---------------------------------------------------------------------------------------------------------

void GameServer::Join(PlayerLines::Id line, Connection& connection, std::span<const std::uint8_t> bytes) {
    const std::string message(bytes.begin(), bytes.end());
    if (message == "ping") {
        if (++connection.pings <= MOST_PINGS) lines.Send(line, bytes);
        return;
    }
    std::string refusal = "malformed";
    try {
        if (message.size() <= MOST_JOIN_BYTES) return Enter(line, connection, message);
    } catch (const JoinRefusal& reason) {
        refusal = reason.what();
    } catch (const std::exception& error) {
        office.logger.Warn("GameServer.Join {0}", error.what());
    }
    office.logger.Info("a player is refused: {0}", refusal);
    Answer(line, 0, refusal);
    SendAway(line);
}

void GameServer::Enter(PlayerLines::Id line, Connection& connection, const std::string& message) {
    const auto request = FromJson<JoinRoomRequest>(message);
    CheckVersions(request.playerProperties, office.rules);
    const std::string ticket = OptionalText(ParseRequest(message), "ticket");
    const std::string& roomId = request.connectionProperties.roomID;
    const bool isDeveloper = office.isForDevelopers && IsLocal(connection.address) && ticket.empty();
    const Rooms::Entrance entrance = office.Do([&] {
        if (isDeveloper) office.rooms.OpenForGuests(request.connectionProperties);
        return office.rooms.Enter(roomId, ticket);
    });
    OnlineMatch& match = MatchOf(entrance.room);
    const std::optional<int> actor = match.Add(line, entrance.uid, request.playerProperties);
    if (!actor) {
        office.Do([&] { office.rooms.Leave(roomId, entrance.uid); });
        throw JoinRefusal("roomClosed");
    }
    if (!entrance.uid.empty()) office.Do([&] { AdmitToMatchChat(office, entrance.uid, match.GetRoom()); });
    connection.match = &match;
    connection.actor = *actor;
    Answer(line, *actor, "");
}

void GameServer::Answer(PlayerLines::Id line, int actor, const std::string& error) {
    const std::string answer = ToJson(JoinRoomResponse{.playerID = static_cast<std::uint16_t>(actor), .error = error});
    lines.SendReliably(line, BytesOf(answer));
    lines.Flush();  // from here on it is known whether it has arrived
}

// --- Matches ---------------------------------------------------------------------------------------------------------

OnlineMatch& GameServer::MatchOf(const Room& room) {
    const auto known = matches.find(room.id);
    if (known != matches.end()) return *known->second;
    std::unique_ptr<OnlineMatch> match;
    const bool begins = Guard(office.logger, "GameServer",
                              [&] { match = std::make_unique<OnlineMatch>(room, lines, office, resources); });
    if (!begins) {
        office.Do([&] { office.rooms.End(room.id); });
        throw JoinRefusal("roomClosed");
    }
    office.logger.Info("room {0} is played", room.id);
    return *(matches[room.id] = std::move(match));
}

void GameServer::EndMatch(OnlineMatch& match) {
    const std::string id = match.GetRoom().id;
    office.logger.Info("room {0} has ended", id);
    std::erase_if(connections, [&](const auto& entry) {
        if (entry.second.match != &match) return false;
        lines.Disconnect(entry.first);
        return true;
    });
    office.Do([&] { office.rooms.End(id); });
    matches.erase(id);
}

}  // namespace zandrel
