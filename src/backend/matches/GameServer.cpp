/*
 * Takes players from a new connection into a match and advances all matches in turn. Events of the
 * lines fill the connections; the first message other than a ping asks for entry, and later ones
 * go to the player's match. Work with the office goes through errands, whose outcome comes back to
 * Enter or to a refusal. Connections and matches belong to the thread that steps, while openRooms
 * is touched only inside errands. A connection points to its match without owning it, so it has to
 * go before the match does.
 */
#include "backend/matches/GameServer.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "backend/Errands.h"
#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/live/Chat.h"
#include "backend/matches/MatchBooks.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "protocol/GameVersion.h"
#include "protocol/JoinRoomRequest.h"
#include "protocol/JoinRoomResponse.h"
#include "protocol/Json.h"
#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_JOIN_BYTES = 8192;
constexpr double SECONDS_TO_JOIN = 10;
constexpr double SECONDS_OF_SILENCE = 30;
constexpr int MOST_PINGS = 10;
constexpr int MOST_UPDATES_PER_SECOND = 100;
// Of one address in the network, behind which many friends may be.
constexpr int MOST_OUTSIDE_MATCHES = 40;
constexpr int MOST_NEW_PER_SECOND = 40;
constexpr std::size_t MOST_BYTES_PER_SECOND = 1'000'000;

constexpr int MOST_SILENT = 100;  // of all addresses; friends ask for a match at once

constexpr std::size_t MOST_DESERTED_MATCHES = 20;
constexpr std::size_t MOST_MATCHES = 200;  // each takes time from all others

std::span<const std::uint8_t> BytesOf(const std::string& text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// An address that has `own` of all may have as many as are left, so that strangers never take everything.
bool MayHaveOneMore(const std::string& address, std::size_t own, std::size_t all, std::size_t most) {
    constexpr std::size_t ALWAYS = 4;
    // Here `all` includes `own`. With 150 of 200 taken, an address that has 49 gets another, as 49
    // + 150 is below 200, but one that has 50 does not. The first four are granted even when
    // everything is taken, so the total can pass `most`.
    return IsThisMachine(address) || own < ALWAYS || own + all < most;
}

/// The words are for clients, which read the number behind them.
void CheckVersions(const PlayerProperties& player, const GameRules& rules) {
    // The refusal names the number the client should have. If 5 is required and this is 7, a
    // client with 4 is told 5, one with 8 is told 7, and 5 to 7 pass. The configuration has no
    // such range and must match exactly.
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

/// What the office knows of somebody who wants to play.
struct GameServer::Entry {
    // A copy, since the connection may be gone by the time an errand reads this.
    std::string address;
    PlayerProperties wish;
    Rooms::Entrance entrance;
    MatchIdentity identity;
    bool waitsForNext = false;
    std::unique_ptr<OnlineMatch> match;  // for who is the first in a room
};

GameServer::GameServer(Office& theOffice, Errands& officeErrands, const ResourceFolder& content, Reach reach,
                       PlayerLines::Ports ports)
    : office(theOffice),
      errands(officeErrands),
      resources(content),
      lines(reach, ports),
      lastStep(theOffice.clock.Seconds()) {
    lines.Joined.Add([this](PlayerLines::Id line) { Welcome(line); });
    lines.Left.Add([this](PlayerLines::Id line) { Forget(line); });
    lines.Received.Add([this](PlayerLines::Id line, std::span<const std::uint8_t> bytes) { Receive(line, bytes); });
    // No match has outlived the server before.
    Guard(office.logger, "GameServer", [this] { office.Do([this] { BookOpenResults(office); }); });
}

GameServer::~GameServer() {
    // Whoever is still entering is dropped first. If the outcome of such an entry still arrives,
    // Enter finds no connection and gives the place in the room back.
    std::erase_if(connections, [](const auto& entry) { return !entry.second.match; });
    for (const auto& [id, match] : matches)
        Guard(office.logger, "GameServer", [&match = match] { match->Close(); });
    // Only after the matches have closed, because each was made with the errands and the lines and
    // may use both while closing.
    errands.Finish();
    lines.Flush();
}

void GameServer::Step() {
    const double now = office.clock.Seconds();
    // Compares whole seconds of the clock: from 12.98 to 13.01 a new second begins, though only
    // 0.03 have passed. This must come before lastStep is replaced below.
    if (static_cast<int>(now) != static_cast<int>(lastStep)) BeginSecond();
    const double seconds = now - std::exchange(lastStep, now);
    lines.Poll();
    errands.Deliver();
    SendAwayTheSilent();
    for (auto entry = matches.begin(); entry != matches.end();) {
        OnlineMatch& match = *entry->second;
        const bool goesOn = Guard(office.logger, "GameServer", [&] { match.Advance(seconds); });
        // Moves on before EndMatch erases the match from the map, which would invalidate an
        // iterator still standing on it. A match whose step fails is ended like one that is over,
        // and the others go on.
        ++entry;
        if (!goesOn || match.IsOver()) EndMatch(match);
    }
    EndDesertedMatches();
    lines.Flush();
}

// --- Connections -----------------------------------------------------------------------------------------------------

void GameServer::Welcome(PlayerLines::Id line) {
    const double now = office.clock.Seconds();
    Connection connection{.address = lines.AddressOf(line), .since = now, .lastHeard = now};
    // The newcomer is not in the map yet, so these count only the others of its address: with 40
    // of them outside a match, the next is turned away. Connections from this machine are exempt
    // from both limits.
    std::size_t own = 0;
    int outside = 0;
    int newOnes = 0;
    for (const auto& [other, known] : connections) {
        if (known.address != connection.address) continue;
        ++own;
        outside += known.match ? 0 : 1;
        newOnes += now - known.since < 1 ? 1 : 0;
    }
    const bool isRush = outside >= MOST_OUTSIDE_MATCHES || newOnes >= MOST_NEW_PER_SECOND;
    if ((isRush && !IsThisMachine(connection.address)) ||
        !MayHaveOneMore(connection.address, own, connections.size(), PlayerLines::MOST_PLAYERS))
        return lines.Disconnect(line);
    connections[line] = std::move(connection);
    LeavePlacesForFriends();
}

void GameServer::LeavePlacesForFriends() {
    // Counts over all addresses who has neither joined nor begun to enter. Beyond the limit the
    // one connected longest goes. One is enough, as this runs after each arrival and nobody who
    // has asked becomes silent again.
    int numSilent = 0;
    auto longest = connections.end();
    for (auto entry = connections.begin(); entry != connections.end(); ++entry) {
        if (entry->second.HasAsked()) continue;
        ++numSilent;
        if (longest == connections.end() || entry->second.since < longest->second.since) longest = entry;
    }
    if (numSilent > MOST_SILENT) SendAway(longest->first);
}

void GameServer::Forget(PlayerLines::Id line) {
    const auto entry = connections.find(line);
    if (entry == connections.end()) return;
    // Taken out of the map before the match hears of it, so nothing that follows from Remove finds
    // the connection any more. A second call for the same line ends at the check above.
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
    // Collected first, because SendAway erases from the map this loop walks through.
    std::vector<PlayerLines::Id> silent;
    for (const auto& [line, connection] : connections) {
        const bool neverAsked = !connection.HasAsked() && now - connection.since > SECONDS_TO_JOIN;
        // The other transport notices by itself.
        const bool isSilent = line.isWeb && now - connection.lastHeard > SECONDS_OF_SILENCE;
        if (neverAsked || isSilent) silent.push_back(line);
    }
    for (const PlayerLines::Id line : silent)
        SendAway(line);
}

void GameServer::BeginSecond() {
    // Clearing instead of setting to zero also drops the addresses that have left, so the map does
    // not grow with everyone who was ever here.
    bytesThisSecond.clear();
    for (auto& [line, connection] : connections)
        connection.updatesThisSecond = 0;
}

void GameServer::Receive(PlayerLines::Id line, std::span<const std::uint8_t> bytes) {
    const auto entry = connections.find(line);
    if (entry == connections.end()) return;
    Connection& connection = entry->second;
    // Set before any limit applies, so a client whose updates are dropped still does not count as
    // silent.
    connection.lastHeard = office.clock.Seconds();
    if (!connection.match) return Join(line, connection, bytes);
    if (!line.isWeb && bytes.size() > MAX_DATAGRAM_BYTES) return;  // no client's update is as long there
    // Shared by all players of an address, and the current update is included: 999,000 bytes heard
    // and 1,500 more make 1,000,500, so this one is dropped. Dropped bytes count too, but they do
    // not use up the player's number of updates.
    const std::size_t heard = bytesThisSecond[connection.address] += bytes.size();
    if (heard > MOST_BYTES_PER_SECOND && !IsThisMachine(connection.address)) return;  // reading takes everybody's time
    if (++connection.updatesThisSecond <= MOST_UPDATES_PER_SECOND) connection.match->Receive(connection.actor, bytes);
}

// --- Joining ---------------------------------------------------------------------------------------------------------

void GameServer::Join(PlayerLines::Id line, Connection& connection, std::span<const std::uint8_t> bytes) {
    // One entry at a time: whatever arrives while the errand is under way is dropped, pings
    // included.
    if (connection.isEntering) return;
    const std::string message(bytes.begin(), bytes.end());
    if (message == "ping") {
        // Pings beyond the limit get no answer but do not end the connection. A ping does not
        // count as asking either, so the time to join keeps running.
        if (++connection.pings <= MOST_PINGS) lines.Send(line, bytes);
        return;
    }
    OrRefuse(line, [&] {
        if (message.size() > MOST_JOIN_BYTES) throw JoinRefusal("malformed");
        AskForEntry(line, connection, message);
    });
}

void GameServer::OrRefuse(PlayerLines::Id line, const std::function<void()>& step) {
    // Only the words of a JoinRefusal reach the client. Any other failure is logged with its own
    // text, while the client hears just this.
    std::string refusal = "malformed";
    try {
        return step();
    } catch (const JoinRefusal& reason) {
        refusal = reason.what();
        office.LogRefusal("join", 403, refusal);
    } catch (const std::exception& error) {
        office.LogRefusal("join", 400, error.what());
    }
    Answer(line, 0, refusal);
    SendAway(line);
}

void GameServer::AskForEntry(PlayerLines::Id line, Connection& connection, const std::string& message) {
    const auto request = FromJson<JoinRoomRequest>(message);
    CheckVersions(request.playerProperties, office.rules);
    // Parsed a second time as plain JSON, from which the ticket and waitsForNext are taken.
    const Json asked = ParseRequest(message);
    const std::string ticket = OptionalText(asked, "ticket");
    const bool isDeveloper = office.isForDevelopers && IsThisMachine(connection.address) && ticket.empty();
    const auto entry =
        std::make_shared<Entry>(Entry{.address = connection.address,
                                      .wish = request.playerProperties,
                                      .waitsForNext = asked.contains("waitsForNext") && asked["waitsForNext"] == true});
    // Set only once the message has been understood and the versions fit. Until then a failure
    // throws, and OrRefuse sends the player away.
    connection.isEntering = true;
    const auto ask = [this, entry, ticket, isDeveloper, room = request.connectionProperties] {
        if (isDeveloper) office.rooms.OpenForGuests(room);
        entry->entrance = office.rooms.Enter(room.roomID, ticket);
        // Only a room that is not open yet has to pass the limit on matches; who follows into one
        // already begun is let in. Refusing ends the room, which would otherwise stay on without a
        // match.
        if (!openRooms.contains(room.roomID) && !MayBeginMatch(entry->address)) {
            office.rooms.End(room.roomID);
            throw JoinRefusal("roomFull");
        }
        const std::string& uid = entry->entrance.uid;
        entry->identity = IdentifyForMatch(office, uid, entry->wish);
        if (!uid.empty()) AdmitToMatchChat(office, uid, entry->entrance.room);
    };
    const auto enter = [this, ask, entry] {
        office.Do(ask);
        const Room& room = entry->entrance.room;
        // Insertion succeeds only for the first in a room, so of two friends who arrive together
        // one makes the match, and the other's entry carries none.
        if (openRooms.try_emplace(room.id, entry->address).second) entry->match = MakeMatch(room);
    };
    // Captures the id of the line and not the connection, whose reference would dangle if the
    // player left meanwhile. Enter looks it up again.
    errands.Run(enter, [this, line, entry](const std::exception_ptr& error) {
        OrRefuse(line, [&] {
            if (error) std::rethrow_exception(error);
            Enter(line, *entry);
        });
    });
}

void GameServer::Enter(PlayerLines::Id line, Entry& entry) {
    const auto& [room, uid] = entry.entrance;
    // Before the check whether the player is still here: the room is already listed as open, so
    // friends who entered after this one have no match of their own and rely on this.
    if (entry.match) matches.try_emplace(room.id, std::move(entry.match));
    const auto known = connections.find(line);
    if (known == connections.end()) return LeaveRoom(room.id, uid);
    OnlineMatch& match = MatchOf(entry);
    const std::optional<int> actor = match.Add(line, uid, entry.wish, entry.identity, entry.waitsForNext);
    if (!actor) {
        LeaveRoom(room.id, uid);
        throw JoinRefusal("roomClosed");
    }
    // From here on Receive hands this player's bytes to the match. It is set only after Add has
    // given a place, so a refused player never points to a match.
    known->second.match = &match;
    known->second.actor = *actor;
    Answer(line, *actor, "");
}

void GameServer::LeaveRoom(const std::string& roomId, const std::string& uid) {
    // Both strings are copied into the errand, since Enter passes references into an entry that
    // may be gone before the errand runs.
    errands.Run([this, roomId, uid] { office.Do([&] { office.rooms.Leave(roomId, uid); }); });
}

void GameServer::Answer(PlayerLines::Id line, int actor, const std::string& error) {
    // A refusal has player 0 and a reason; whoever is let in gets their number and an empty error.
    const std::string answer = ToJson(JoinRoomResponse{.playerID = static_cast<std::uint16_t>(actor), .error = error});
    lines.SendReliably(line, BytesOf(answer));
    lines.Flush();  // from here on it is known whether it has arrived
}

// --- Matches ---------------------------------------------------------------------------------------------------------

bool GameServer::MayBeginMatch(const std::string& address) const {
    // Counts the rooms this address began, not those it joined. Call this only inside an errand,
    // as it reads openRooms.
    const auto own = std::ranges::count(openRooms | std::views::values, address);
    return MayHaveOneMore(address, static_cast<std::size_t>(own), openRooms.size(), MOST_MATCHES);
}

/// Usually while others play: it takes too long between their steps.
std::unique_ptr<OnlineMatch> GameServer::MakeMatch(const Room& room) {
    // Stays null when the match cannot be made, so callers have to check.
    std::unique_ptr<OnlineMatch> match;
    Guard(office.logger, "GameServer", [&] {
        match = std::make_unique<OnlineMatch>(room, lines, office, errands, resources);
        office.logger.Info("room {0} is played", room.id);
    });
    return match;
}

OnlineMatch& GameServer::MatchOf(const Entry& entry) {
    // A copy, so that the later time below applies to the new match alone and the entry keeps its
    // own.
    Room room = entry.entrance.room;
    const auto known = matches.find(room.id);
    // Usually the match is here, from this entry or a friend's. It is missing when it ended while
    // the player was entering, and then a new one is made for the same room.
    if (known != matches.end()) return *known->second;
    room.matchTime += 1000;  // the one before has just ended, and had this time for its name
    std::unique_ptr<OnlineMatch> match = MakeMatch(room);
    if (!match) {
        EndRoom(room.id);
        throw JoinRefusal("roomClosed");
    }
    // The end of the one before takes the room off the list, at the latest by the errand ahead of this one.
    errands.Run([this, id = room.id, address = entry.address] { openRooms.try_emplace(id, address); });
    return *(matches[room.id] = std::move(match));
}

void GameServer::EndMatch(OnlineMatch& match) {
    // Copied, because the match that holds the room is destroyed at the end of this method while
    // the id is still needed.
    const std::string id = match.GetRoom().id;
    office.logger.Info("room {0} has ended", id);
    // Connections go before the match, as they point to it. They are erased here and not through
    // Forget, so the ending match is not asked to remove its players one by one.
    std::erase_if(connections, [&](const auto& entry) {
        if (entry.second.match != &match) return false;
        lines.Disconnect(entry.first);
        return true;
    });
    EndRoom(id);
    matches.erase(id);
}

/// They go on for a while for who has lost the line. Somebody might open one after the other and leave it.
void GameServer::EndDesertedMatches() {
    std::vector<OnlineMatch*> deserted;
    for (const auto& [id, match] : matches) {
        if (match->SecondsEmpty() > 0) deserted.push_back(match.get());
    }
    // With 22 deserted matches, the two that have been empty longest end.
    while (deserted.size() > MOST_DESERTED_MATCHES) {
        const auto longest = std::ranges::max_element(deserted, {}, &OnlineMatch::SecondsEmpty);
        EndMatch(**longest);
        // EndMatch has destroyed the match, so its pointer must leave the list before the next
        // search reads SecondsEmpty from it.
        deserted.erase(longest);
    }
}

void GameServer::EndRoom(const std::string& id) {
    errands.Run([this, id] {
        // Done in the errand and not at once, because openRooms belongs to errands. Until it runs,
        // the room still counts as open.
        openRooms.erase(id);
        office.Do([&] { office.rooms.End(id); });
    });
}

}  // namespace zandrel
