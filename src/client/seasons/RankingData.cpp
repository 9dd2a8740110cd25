/*
 * Turns the server's reply about a ranking into an ordered list and the player's own entry. That
 * entry is taken from the list if the player is on it, and otherwise from a separate part of the
 * reply.
 */
#include "client/seasons/RankingData.h"

#include "accounts/DataWrapper.h"

namespace zandrel {

RankingData RankingData::Read(const DataWrapper& reply, ObjectType character, const std::string& period,
                              const std::string& ownUserId, int ownMedals) {
    RankingData data{.character = character, .periodId = period};
    if (const auto best = reply.GetChildData("topPlayersData")) {
        for (const DataWrapper& score : best->GetChildDataList("scores")) {
            const char* id = score.ContainsKey("userID") ? "userID" : "userId";
            // Ranks come from the order of the reply: with two entries stored already, the next
            // one gets 2 + 1 = 3.
            Entry entry{.userId = score.GetStringOrDefault(id, "").value_or(""),
                        .userName = score.GetStringOrDefault("userName", "").value_or(""),
                        .medals = static_cast<int>(score.GetNumber("medals")),
                        .rank = static_cast<int>(data.top.size()) + 1};
            entry.isUs = !ownUserId.empty() && entry.userId == ownUserId;
            // Has to come before the copy into `us`, so that both carry the same medals.
            if (entry.isUs && ownMedals != 0) entry.medals = ownMedals;
            if (entry.isUs) data.us = entry;
            data.top.push_back(std::move(entry));
        }
    }
    const auto own = reply.ContainsKey("rankingsData") ? reply.GetChildData("rankingsData") : std::nullopt;
    if (!data.us && own) {
        // `rank` stays 0 here. A `rankPercentile` of 97 becomes 100 - 97 = 3.
        data.us = Entry{.userId = ownUserId,
                        .userName = own->GetStringOrDefault("userName", "").value_or(""),
                        .medals = ownMedals != 0 ? ownMedals : static_cast<int>(own->GetNumber("medals")),
                        .percentile = 100 - own->GetFloat("rankPercentile"),
                        .isUs = true};
    }
    return data;
}

}  // namespace zandrel
