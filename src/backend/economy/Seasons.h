#pragma once

#include <cstdint>
#include <string>

#include "backend/Request.h"
#include "schema/Messages.h"

namespace zandrel {

class GameRules;
class Treasury;
struct Account;

inline constexpr const char* MEDAL_ROAD = "medalRoad";

/// The season that runs; none when there is none, or when the game has no seasons.
const ::EventData::EventData* RunningSeason(const GameRules& rules, std::int64_t now);

bool HasBegun(const ::EventData::EventData& event, std::int64_t now);

/// Clients lock whatever they find no record for, so there is always one for the medal road and for the last, the
/// running and the next season.
void KeepEventRecords(Account& account, const GameRules& rules, std::int64_t now);

/// The player's part in an event. Refused for an event without a record.
Json& EventRecordOf(Account& account, const std::string& eventID);

/// How far the player is on the way of an event.
int ProgressIn(const Account& account, const ::EventData::EventData& event);

/// The step as the configuration has it; -1 for an unknown one.
int FindNode(const ::EventData::EventData& event, const std::string& nodeID);

/// Whether this step can be taken now on that track: reached or bought, paid for, and not taken yet.
bool CanClaim(const Account& account, const ::EventData::EventData& event, int nodeIndex, int track);

/// Gives what the step holds. Refused when it cannot be taken.
void Claim(Treasury& treasury, Account& account, const ::EventData::EventData& event, int nodeIndex, int track);

/// The rewards of a season can be taken until the next one has ended, too. What is open then is given by itself.
void PayForgottenRewards(Treasury& treasury, Account& account, const GameRules& rules, std::int64_t now);

/// Bought steps: the next that are neither reached nor unlocked.
int UnlockTiers(Account& account, const ::EventData::EventData& event, int count);

}  // namespace zandrel
