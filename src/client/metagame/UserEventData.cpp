/*
 * Reads the player's record of one event from the account's document and answers questions about
 * tiers and claims. Both tables of counts come from one reader, which gives an empty table for a
 * missing part, and the lookups take an unknown key as none.
 */
#include "client/metagame/UserEventData.h"

#include "accounts/DataWrapper.h"

namespace zandrel {

namespace {

OrderedMap<std::string, int> ReadCounts(const DataWrapper& event, const std::string& name) {
    OrderedMap<std::string, int> counts;
    if (!event.ContainsKey(name)) return counts;
    // Even a key that is there may give no child; the counts stay empty then.
    if (const auto part = event.GetChildData(name)) {
        for (const std::string& key : part->GetKeys())
            counts.Set(key, static_cast<int>(part->GetNumber(key)));
    }
    return counts;
}

}  // namespace

UserEventData UserEventData::Read(const std::string& eventID, const DataWrapper& event) {
    UserEventData read;
    read.EventID = eventID;
    read.ClaimCount = ReadCounts(event, "claimed");
    read.Paid = event.ContainsKey("paid") && event.GetBoolean("paid");
    read.Keys = static_cast<int>(event.GetNumberOrDefault("keys", 0));
    read.MarketingLastShownTime = event.GetNumberOrDefault("marketingLastShownTime", 0);
    read.UnlockedTiers = ReadCounts(event, "unlockedTiers");
    return read;
}

bool UserEventData::IsTierUnlocked(const std::string& nodeID) const {
    // A stored count of 0 leaves the tier locked, just as no entry does.
    const int* count = UnlockedTiers.Find(nodeID);
    return count && *count >= 1;
}

int UserEventData::TimesClaimed(const std::string& claimID) const {
    const int* count = ClaimCount.Find(claimID);
    return count ? *count : 0;
}

}  // namespace zandrel
