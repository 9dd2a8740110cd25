#pragma once

#include <cstdint>
#include <string>

namespace zandrel {

/// What a channel is for. The names are part of its path.
enum class ChatCategory { None, Game, Team, Alliance, Friend };

enum class ChatMessageType { Text };

/// One line of a channel.
struct ChatMessage {
    std::string key;  // below the channel's path; empty, as the path is, when only this machine knows of it
    std::string chatPath;
    std::int64_t timestamp = 0;   // Unix seconds
    std::string message;          // as it was written
    std::string censoredMessage;  // as it is shown
    ChatMessageType chatMessageType = ChatMessageType::Text;
    std::string senderId;
    std::string senderUsername;

    bool operator==(const ChatMessage&) const = default;
};

/// Until when somebody may not write.
struct ChatBanData {
    std::int64_t expirationTime = 0;  // Unix milliseconds

    bool isExpired(std::int64_t now) const { return now >= expirationTime; }
};

}  // namespace zandrel
