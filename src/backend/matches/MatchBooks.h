#pragma once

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

/// For the players' lists of whom they met.
void KeepMatchData(Office& office, const MatchData& match);

}  // namespace zandrel
