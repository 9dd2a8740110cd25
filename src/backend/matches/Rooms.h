#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "backend/Request.h"
#include "protocol/ConnectionProperties.h"

namespace zandrel {

class Clock;
class GameRules;
class Store;

/// Why somebody cannot join, in the word that the client is told.
struct JoinRefusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A match that players can be sent to. It is played from the moment when the first of them is there.
struct Room {
    struct Seat {
        double heldUntil = 0;   // for who is not there yet
        bool hasAsked = false;  // otherwise somebody else did so for the whole team
        bool isTaken = false;
    };

    std::string id;                 // the code of a private room
    std::int64_t creationTime = 0;  // UTC milliseconds, as its players are told
    std::int64_t matchTime = 0;     // the same, and later for a further match; with the id it names the match
    RoomProperties properties;
    std::int32_t appVersion = 0;
    int maxPlayers = 0;
    bool isVisible = true;
    std::string creator;                // of a private room
    std::map<std::string, Seat> seats;  // by user id
    int numGuests = 0;
    bool isPlayed = false;
    double reservedAt = 0;
};

/// Finds matches for players, and remembers the private rooms that outlive theirs.
class Rooms {
public:
    static constexpr const char* REGION = "us";

    Rooms(Store& keptTables, const GameRules& gameRules, const Clock& time)
        : store(keptTables), rules(gameRules), clock(time) {}

    /// A seat for the player, and for the others of the team who come along. `wish` has been checked.
    const Room& Find(const std::string& uid, const std::vector<std::string>& team, const ConnectionProperties& wish);
    /// Admits this user to this room, once and within a minute.
    std::string GiveTicket(const std::string& uid, const Room& room);

    // --- Private rooms, which last until nobody has used them for a day ---------------------------------------------

    /// Gives its code: the wished one, where that is possible.
    std::string CreatePrivate(const std::string& uid, const ConnectionProperties& wish);
    /// None for an unknown code.
    std::optional<Room> FindPrivate(const std::string& code);
    void DeletePrivate(const std::string& code);

    // --- What the game server tells ----------------------------------------------------------------------------------

    /// The room as a developer's client asks for it, which has no ticket.
    void OpenForGuests(const ConnectionProperties& wish);

    struct Entrance {
        Room room;
        std::string uid;  // empty for a guest
    };
    /// Throws a `JoinRefusal`.
    Entrance Enter(const std::string& roomId, const std::string& ticket);
    void Leave(const std::string& roomId, const std::string& uid);
    void Publish(const std::string& roomId, bool isVisible, int maxPlayers);
    /// The match is over. Whoever was given a seat meanwhile plays another one there.
    void End(const std::string& roomId);

    /// Forgets what nobody came for.
    void Tidy();

private:
    struct Ticket {
        std::string uid;
        std::string roomId;
        double end = 0;
    };

    Room* FindWithSeat(const std::string& id, const std::vector<std::string>& joining);
    Room* FindOfTeam(const std::vector<std::string>& team, const std::vector<std::string>& joining);
    Room* FindFitting(const std::vector<std::string>& joining, const ConnectionProperties& wish);
    Room& Open(Room room);
    std::int64_t NewMatchTime();
    void GiveUpOtherSeats(const std::string& uid);
    bool HasSeatsFor(const Room& room, const std::vector<std::string>& joining) const;
    bool IsHeld(const Room::Seat& seat) const;
    int NumSeats(const Room& room) const;
    std::string ChooseCode(const std::string& wish);

    Store& store;
    const GameRules& rules;
    const Clock& clock;
    std::map<std::string, Room> rooms;
    std::unordered_map<std::string, Ticket> tickets;  // by their hashes
    std::int64_t lastCreation = 0;
};

}  // namespace zandrel
