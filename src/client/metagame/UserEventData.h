#pragma once

#include <cstdint>
#include <string>

#include "core/OrderedMap.h"

namespace zandrel {

class DataWrapper;

/// How far the player has come in a season or on the medal road.
struct UserEventData {
    std::string EventID;
    OrderedMap<std::string, int> ClaimCount;  // by node and track, see `NodeAndTrackToClaimID`
    bool Paid = false;                        // the second track is bought
    int Keys = 0;
    std::int64_t MarketingLastShownTime = 0;     // ms since 1970; 0: never
    OrderedMap<std::string, int> UnlockedTiers;  // bought, by node

    static UserEventData Read(const std::string& eventID, const DataWrapper& event);

    /// Whoever came after a season has a record of it, too.
    bool HasTakenPart() const { return Paid || Keys > 0 || !UnlockedTiers.Empty(); }
    bool IsTierUnlocked(const std::string& nodeID) const;
    int TimesClaimed(const std::string& claimID) const;
};

}  // namespace zandrel
