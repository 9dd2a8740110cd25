#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace zandrel {

struct LoggedPlayerMatchData {
    std::string id;
    std::string userName;
};

struct LoggedChatEntry {
    std::string userId;
    std::string userName;
    std::string message;
    std::int64_t timestamp = 0;  // Unix seconds
};

/// The log of one match, handed to the host at its end.
struct MatchData {
    void AddPlayer(LoggedPlayerMatchData player) {
        playerIds.push_back(player.id);
        playerData.push_back(std::move(player));
    }

    std::vector<std::string> playerIds;
    std::vector<LoggedPlayerMatchData> playerData;
    std::vector<LoggedChatEntry> chatLog;
    std::string photonGameID;
};

}  // namespace zandrel
