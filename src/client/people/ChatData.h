#pragma once

#include <compare>
#include <memory>
#include <string>
#include <vector>

#include "client/people/ChatMessage.h"

namespace zandrel {

class ChatGroupController;
class ChatIO;

/// What the lobby's chat knows of one channel. One without a `chatIO` is a placeholder for a team or an alliance.
struct ChatData {
    ChatData();
    ~ChatData();

    /// The team first, then the alliance, then whoever wrote last.
    std::weak_ordering CompareTo(const ChatData& other) const;

    ChatCategory category = ChatCategory::None;
    std::string chatPath;
    std::string displayString;
    std::string hint;      // who is there, or when they were
    std::string friendId;  // whom it is shared with
    std::unique_ptr<ChatIO> chatIO;
    std::vector<ChatMessage> chatMessages;  // as they came
    std::string written;                    // by the player and not sent yet, while another channel is open
    int unreadMessageCount = 0;
    ChatGroupController* chatGroupController = nullptr;
};

}  // namespace zandrel
