#pragma once

#include <cstdint>
#include <string>

#include "protocol/PlayerProperties.h"
#include "protocol/events/PlayerMatchResult.h"
#include "rules/players/SharedPlayerData.h"

namespace zandrel {

class Office;
struct MatchData;

// What online matches ask of accounts. To be called within the office's `Do`.

/// A player as the match may know it. Nothing but the wishes comes from the client.
struct MatchIdentity {
    std::string teamName;
    SharedPlayerData details;
    bool ownsChoice = true;  // guardian, ability, skin and tombstone
};
MatchIdentity IdentifyForMatch(Office& office, const std::string& uid, const PlayerProperties& wish);

/// Books a result once, and gives the answer for the match: the same when it is asked again.
std::string BookMatchResult(Office& office, const PlayerMatchResult& result);

/// The report of somebody who may still come back waits for the end of the match.
void KeepOpenResult(Office& office, const PlayerMatchResult& result);
/// Books what has waited for the end of a match. Without a room: of all matches, which ended with their backend.
void BookOpenResults(Office& office, const std::string& room = "", std::int64_t start = 0);

/// For the players' lists of whom they met.
void KeepMatchData(Office& office, const MatchData& match);

}  // namespace zandrel
