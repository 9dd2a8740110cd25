#pragma once

#include <span>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

class UpdateEvent;
struct ChatEvent;
struct EmoteEvent;

/// What players say in a match. It is shown over their heads, as long as they are seen.
class InGameChatManager final : public ClientManager {
public:
    explicit InGameChatManager(GameManager& hub);

    struct Phrase {
        ChatType type;
        const char* picture;
        const char* text;  // its id
    };
    static std::span<const Phrase> Phrases();

    /// Those who see the player read it in their own languages.
    void SendPhrase(ChatType phrase) const;
    void SendChatMessage(const std::string& message) const;

private:
    void OnChatEventReceived(const ChatEvent& event) const;
    void OnEmoteEventReceived(const EmoteEvent& event) const;
    bool IsServerObjectVisible(int serverObjectID) const;
    void Send(ChatEvent event) const;

    Subscription events;
};

}  // namespace zandrel
