#pragma once

#include <cstdint>
#include <string>

#include "protocol/TextLimits.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

/// A phrase, a free text, or a command that begins with "/".
struct ChatEvent {
    std::uint16_t serverObjectID = 0;  // 0 for a notice of the administrators
    ChatType fixedChatMessage = ChatType::UNINITIALIZED;
    std::string freeChatMessage;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("fixedChatMessage", event.fixedChatMessage);
        fields.Text("freeChatMessage", event.freeChatMessage, MAX_CHAT_BYTES);
    }
};

}  // namespace zandrel
