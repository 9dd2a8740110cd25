#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

class DataWrapper;

/// Who has the most medals, of one guardian or of all together.
struct RankingData {
    struct Entry {
        std::string userId;
        std::string userName;
        int medals = 0;
        int rank = 0;          // 0: beyond those that are listed
        float percentile = 0;  // then: among so many percent at the top
        bool isUs = false;
    };

    /// The player's own medals count as they are known here, unless there are none.
    static RankingData Read(const DataWrapper& reply, ObjectType character, const std::string& period,
                            const std::string& ownUserId, int ownMedals);

    ObjectType character = ObjectType::UNINITIALIZED;  // all
    std::string periodId;                              // that was asked for
    std::vector<Entry> top;
    std::optional<Entry> us;
};

}  // namespace zandrel
