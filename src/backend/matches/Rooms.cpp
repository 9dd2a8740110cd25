/*
 * Matches players to rooms and tracks who holds a seat in each. Find picks or opens a room and
 * holds seats for a while, GiveTicket issues the proof, and Enter trades it for a taken seat,
 * which Leave or End releases. Open rooms and tickets live in memory and run on the clock's
 * seconds, while private rooms are rows in the store with UTC milliseconds, so a code can open its
 * room again after a match has ended. Tidy has to be called now and then to drop what has expired.
 */
#include "backend/matches/Rooms.h"

#include <algorithm>
#include <tuple>

#include "backend/GameRules.h"
#include "backend/Store.h"
#include "backend/Times.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "protocol/Json.h"
#include "rules/match/ModeRules.h"
#include "rules/match/RoomModes.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

// Shorter than a ticket lasts, so somebody may come with a valid ticket after the seat has lapsed.
// Enter therefore checks for space again.
constexpr double SECONDS_SEAT_IS_HELD = 45;
constexpr double SECONDS_TICKET_IS_VALID = 60;
constexpr double SECONDS_UNTIL_FORGOTTEN = 60;
constexpr std::int64_t MOST_PRIVATE_ROOMS = 5;  // of one player

constexpr int MOST_WITH_WATCHERS = 70;  // in a private room

/// Never more than the client expects.
int LimitOf(const ConnectionProperties& wish) {
    constexpr int MOST_IN_PRIVATE_ROOM = 50;
    const RoomProperties& room = wish.properties;
    // The wish can only lower the limit: in a private room other than DEFENSE, a wish of 80 gives
    // 50, 8 gives 8, and 0 gives 50.
    const bool isLarge = room.privateRoom && room.mode != NetworkRoomMode::DEFENSE;
    const int limit = isLarge ? MOST_IN_PRIVATE_ROOM : RulesOf(RoomModeOf(room.mode).gameMode).maxPlayers;
    return wish.maxPlayers > 0 ? std::min(limit, wish.maxPlayers) : limit;
}

bool IsCode(const std::string& text) {
    // Text without the region leaves no digits and fails below: "us004711" passes, "004711" does
    // not.
    const std::string digits =
        text.starts_with(Rooms::REGION) ? text.substr(std::string_view(Rooms::REGION).size()) : "";
    return digits.size() == 6 && digits.find_first_not_of("0123456789") == std::string::npos;
}

}  // namespace

// --- Finding -------------------------------------------------------------------------------------------------------

const Room& Rooms::Find(const std::string& uid, const std::vector<std::string>& team,
                        const ConnectionProperties& wish) {
    std::vector<std::string> joining{uid};
    // `numJoining` counts the asker too: 3 takes the first two of the team, 0 or 1 takes nobody,
    // and too large a number takes the whole team.
    joining.insert(joining.end(), team.begin(),
                   team.begin() + std::clamp<std::ptrdiff_t>(wish.numJoining - 1, 0, std::ssize(team)));
    // Before the search, so that the asker's own unused holds do not fill rooms. Holds of the
    // others in the team stay.
    GiveUpOtherSeats(uid);
    Room* room = nullptr;
    if (std::optional<Room> own = FindPrivate(wish.roomID)) {
        // An open room already has seats and players, and opening it again would replace them with
        // an empty one. Whether it is full is left to Enter.
        const auto played = rooms.find(own->id);
        room = played == rooms.end() ? &Open(std::move(*own)) : &played->second;
    }
    // From the most specific to the most general: the room asked for by id needs space for the
    // asker alone, the next two for everybody joining.
    if (!room) room = FindWithSeat(wish.roomID, {uid});
    if (!room) room = FindOfTeam(team, joining);
    if (!room) room = FindFitting(joining, wish);
    if (!room) {
        room = &Open({.id = NewGuid(),
                      .properties = wish.properties,
                      .appVersion = wish.appVersion,
                      .maxPlayers = LimitOf(wish)});
    }
    // This also marks seats that are taken in a running match. Such a hold outlasts Leave and End,
    // and so becomes a seat in the next match.
    for (const std::string& player : joining)
        room->seats[player].heldUntil = clock.Seconds() + SECONDS_SEAT_IS_HELD;
    // Only the asker is marked, because FindOfTeam follows those who asked themselves, not those
    // for whom a seat was merely held.
    room->seats[uid].hasAsked = true;
    return *room;
}

void Rooms::GiveUpOtherSeats(const std::string& uid) {
    for (auto& [id, room] : rooms) {
        const auto seat = room.seats.find(uid);
        if (seat != room.seats.end() && !seat->second.isTaken) room.seats.erase(seat);
    }
}

/// Two matches under one code must not have the same name.
std::int64_t Rooms::NewMatchTime() {
    // Times are at least a second apart, even when the clock stands still or goes back: after
    // 4800, a clock at 5000 gives 5800.
    lastCreation = std::max(clock.UtcMilliseconds(), lastCreation + 1000);
    return lastCreation;
}

Room& Rooms::Open(Room room) {
    room.creationTime = room.matchTime = NewMatchTime();
    room.reservedAt = clock.Seconds();
    // Replaces any room with this id, so callers look for one first. The id is still intact as the
    // key, since std::move alone moves nothing.
    return rooms[room.id] = std::move(room);
}

Room* Rooms::FindWithSeat(const std::string& id, const std::vector<std::string>& joining) {
    // Ids of private rooms find nothing here; those are reached through FindPrivate.
    const auto room = rooms.find(id);
    if (room == rooms.end() || room->second.properties.privateRoom || !room->second.isVisible) return nullptr;
    return HasSeatsFor(room->second, joining) ? &room->second : nullptr;
}

// So a team meets whatever each of them has asked for.
Room* Rooms::FindOfTeam(const std::vector<std::string>& team, const std::vector<std::string>& joining) {
    for (auto& [id, room] : rooms) {
        const auto& seats = room.seats;
        const bool isThere = std::any_of(team.begin(), team.end(), [&](const std::string& uid) {
            const auto seat = seats.find(uid);
            return seat != seats.end() && seat->second.hasAsked && IsHeld(seat->second);
        });
        if (isThere && !room.properties.privateRoom && room.isVisible && HasSeatsFor(room, joining)) return &room;
    }
    return nullptr;
}

Room* Rooms::FindFitting(const std::vector<std::string>& joining, const ConnectionProperties& wish) {
    // The tuples only refer to the properties, so both rooms must outlive the comparison. The tier
    // is included, so players of different tiers are not put together here.
    const auto kind = [](const RoomProperties& room) {
        return std::tie(room.privateRoom, room.mode, room.teamSize, room.stageID, room.simplifiedControls,
                        room.matchmakingTier);
    };
    Room* best = nullptr;
    for (auto& [id, room] : rooms) {
        const bool fits = room.isVisible && room.appVersion == wish.appVersion &&
                          kind(room.properties) == kind(wish.properties) && HasSeatsFor(room, joining);
        if (!fits) continue;
        // The fullest, then the oldest.
        const auto rank = [this](const Room& one) { return std::pair(-NumSeats(one), one.creationTime); };
        // The count is negated so that the smaller pair wins: 12 seats give -12, which comes
        // before -9.
        if (!best || rank(room) < rank(*best)) best = &room;
    }
    return best;
}

bool Rooms::IsHeld(const Room::Seat& seat) const {
    return seat.isTaken || seat.heldUntil > clock.Seconds();
}

int Rooms::NumSeats(const Room& room) const {
    const auto held =
        std::count_if(room.seats.begin(), room.seats.end(), [this](const auto& entry) { return IsHeld(entry.second); });
    // Guests have no seat entry and are known only by their number.
    return static_cast<int>(held) + room.numGuests;
}

bool Rooms::HasSeatsFor(const Room& room, const std::vector<std::string>& joining) const {
    // Whoever holds a seat is already in NumSeats. With 9 of 10 held and two joining, one of them
    // among the 9, it is 9 + 1 and they fit. The empty id of a guest counts as one more.
    const auto without = std::count_if(joining.begin(), joining.end(), [&](const std::string& uid) {
        const auto seat = room.seats.find(uid);
        return seat == room.seats.end() || !IsHeld(seat->second);
    });
    return NumSeats(room) + without <= room.maxPlayers;
}

std::string Rooms::GiveTicket(const std::string& uid, const Room& room) {
    const std::string ticket = NewToken();
    // Only the hash is kept, so the ticket itself cannot be read back from here. Enter hashes what
    // it is shown to look it up.
    tickets[ToHex(Sha256(ticket))] = {uid, room.id, clock.Seconds() + SECONDS_TICKET_IS_VALID};
    return ticket;
}

// --- Private rooms -------------------------------------------------------------------------------------------------

std::string Rooms::ChooseCode(const std::string& wish) {
    std::string code = wish;
    // A wished code is kept if it is well formed and unused; otherwise random ones are drawn until
    // one is free. An expired row still blocks its code until Tidy deletes it.
    while (!IsCode(code) || !store.Run("SELECT 1 FROM privateRooms WHERE code = ?1", code).empty()) {
        // Four random bytes make one number, and its last six digits are used: 12004711 gives
        // "us004711". The cast below keeps a negative char from setting the higher bits.
        std::uint32_t number = 0;
        for (const char byte : SecureBytes(4))
            number = number << 8U | static_cast<unsigned char>(byte);
        code = REGION + Format("{0:06}", number % 1'000'000);
    }
    return code;
}

std::string Rooms::CreatePrivate(const std::string& uid, const ConnectionProperties& wish) {
    const std::string code = ChooseCode(wish.roomID);
    store.Run("INSERT INTO privateRooms VALUES (?1, ?2, ?3, ?4)", code, uid, ToJson(wish), clock.UtcMilliseconds());
    // Keeps the creator's five most recently used rooms. The new one sorts first among equal
    // times, so it is not the one to go. LIMIT -1 means no limit, as SQLite wants a LIMIT before
    // OFFSET.
    store.Run(
        "DELETE FROM privateRooms WHERE code IN "
        "(SELECT code FROM privateRooms WHERE creator = ?1 ORDER BY lastUse DESC, code = ?2 DESC LIMIT -1 OFFSET ?3)",
        uid, code, MOST_PRIVATE_ROOMS);
    return code;
}

std::optional<Room> Rooms::FindPrivate(const std::string& typed) {
    const std::string code = IsCode(REGION + typed) ? REGION + typed : typed;  // friends may read out the figures alone
    const std::int64_t now = clock.UtcMilliseconds();
    // Looking up a room also renews it for another day, in the same statement. A row unused for a
    // day counts as unknown even before Tidy has deleted it.
    const auto rows =
        store.Run("UPDATE privateRooms SET lastUse = ?2 WHERE code = ?1 AND lastUse > ?3 RETURNING creator, settings",
                  code, now, now - MS_PER_DAY);
    if (rows.empty()) return std::nullopt;
    const auto settings = FromJson<ConnectionProperties>(rows[0].Text(1));
    // A fresh value without seats, not the room that may be open under this code. Open sets the
    // times anew when it is played.
    return Room{.id = code,
                .creationTime = now,
                .properties = settings.properties,
                .appVersion = settings.appVersion,
                .maxPlayers = LimitOf(settings),
                .isVisible = false,
                .creator = rows[0].Text(0)};
}

void Rooms::DeletePrivate(const std::string& code) {
    store.Run("DELETE FROM privateRooms WHERE code = ?1", code);
}

// --- What the game server tells --------------------------------------------------------------------------------------

void Rooms::OpenForGuests(const ConnectionProperties& wish) {
    // An open room is left as it is, whatever this wish says.
    if (wish.roomID.empty() || rooms.contains(wish.roomID) || !rules.IsOffered(wish.properties)) return;
    // Marked as played at once, since Enter turns guests away from a room that is not. It also
    // keeps Tidy from dropping it.
    Open({.id = wish.roomID,
          .properties = wish.properties,
          .appVersion = wish.appVersion,
          .maxPlayers = LimitOf(wish),
          .isPlayed = true});
}

Rooms::Entrance Rooms::Enter(const std::string& roomId, const std::string& ticket) {
    const auto shown = tickets.find(ToHex(Sha256(ticket)));
    std::string uid;
    if (!ticket.empty()) {
        if (shown == tickets.end() || shown->second.end < clock.Seconds() || shown->second.roomId != roomId) {
            throw JoinRefusal("ticket");
        }
        uid = shown->second.uid;
        // Used up before the room is checked, so a refusal below costs the ticket and the player
        // needs a new one.
        tickets.erase(shown);
    }
    const auto found = rooms.find(roomId);
    if (found == rooms.end()) throw JoinRefusal("roomClosed");
    Room& room = found->second;
    // Somebody without an account comes to a match that others have found, and hears nothing of private rooms.
    if (uid.empty() && (!room.isPlayed || !room.isVisible)) throw JoinRefusal("roomClosed");
    // The count for a private room includes the player's own seat if it is still held, hence the
    // `>`: the 70th gets in. `maxPlayers` plays no part there.
    const bool isFull = room.properties.privateRoom ? NumSeats(room) > MOST_WITH_WATCHERS : !HasSeatsFor(room, {uid});
    if (isFull) throw JoinRefusal("roomFull");
    if (uid.empty()) {
        ++room.numGuests;
    } else {
        Room::Seat& seat = room.seats[uid];
        seat.isTaken = true;
        // Ends the hold from Find, so that Leave frees the seat. Only a hold made after this one
        // survives.
        seat.heldUntil = 0;
    }
    // From now on Tidy spares the room, and End has to release it. The caller gets a copy, which
    // does not follow later changes.
    room.isPlayed = true;
    return {room, uid};
}

void Rooms::Leave(const std::string& roomId, const std::string& uid) {
    const auto room = rooms.find(roomId);
    if (room == rooms.end()) return;
    if (uid.empty()) {
        --room->second.numGuests;
    } else if (const auto seat = room->second.seats.find(uid); seat != room->second.seats.end()) {
        seat->second.isTaken = false;
        if (!IsHeld(seat->second)) room->second.seats.erase(seat);  // else it is for the next match
    }
}

void Rooms::Publish(const std::string& roomId, bool isVisible, int maxPlayers) {
    const auto room = rooms.find(roomId);
    if (room == rooms.end()) return;
    room->second.isVisible = isVisible;
    // The limit can only sink: 30 and then 40 leaves 30. Zero or less keeps what was there.
    if (maxPlayers > 0) room->second.maxPlayers = std::min(room->second.maxPlayers, maxPlayers);
}

void Rooms::End(const std::string& roomId) {
    const auto ended = rooms.find(roomId);
    if (ended == rooms.end()) return;
    Room& room = ended->second;
    for (auto& [uid, seat] : room.seats)
        seat.isTaken = false;
    std::erase_if(room.seats, [this](const auto& entry) { return !IsHeld(entry.second); });
    // Nobody has a seat for a further match. A private room can still be opened again from its row
    // in the store.
    if (room.seats.empty()) {
        rooms.erase(ended);
        return;
    }
    // The id and `creationTime` stay, so only this tells the next match from the last. The new
    // `reservedAt` gives its players a full minute before Tidy may drop the room.
    room.matchTime = NewMatchTime();
    room.reservedAt = clock.Seconds();
    room.numGuests = 0;
    room.isPlayed = false;
    room.isVisible = !room.properties.privateRoom;
}

void Rooms::Tidy() {
    const double now = clock.Seconds();
    std::erase_if(tickets, [&](const auto& ticket) { return ticket.second.end < now; });
    // A room being played is never dropped here, however old; that is left to End.
    std::erase_if(rooms, [&](const auto& entry) {
        return !entry.second.isPlayed && entry.second.reservedAt + SECONDS_UNTIL_FORGOTTEN < now;
    });
    // The exact opposite of the condition in FindPrivate, so no row that could still be found is
    // deleted.
    store.Run("DELETE FROM privateRooms WHERE lastUse <= ?1", clock.UtcMilliseconds() - MS_PER_DAY);
}

}  // namespace zandrel
