#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"
#include "core/Signal.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

class ChatIO;
class UpdateEvent;
struct ChatEvent;
struct EmoteEvent;

/// What players say in a match: phrases, emotes, and words of their own, which have a channel of the match. All of it
/// is shown over their heads, as long as they are seen.
class InGameChatManager final : public ClientManager {
public:
    explicit InGameChatManager(GameManager& hub);
    ~InGameChatManager() override;

    struct Phrase {
        ChatType type;
        const char* picture;
        const char* text;  // its id
    };
    static std::span<const Phrase> Phrases();

    /// Those who see the player read it in their own languages.
    void SendPhrase(ChatType phrase) const;

    // --- The channel ------------------------------------------------------------------------------------------------

    /// On this machine nobody hears the player but they themselves.
    void OnOfflineRoomJoined();
    void OnRoomJoined(const std::string& roomId, std::int64_t creationTime);
    void OnRoomLeft();

    void SendChatMessage(const std::string& message);
    /// Also of those whom the player has muted: they may be forgiven.
    Signal<const ChatMessage&> MessageReceived;
    std::vector<ChatMessage> ChatMessagesThisGame;
    /// What the player was writing when the match went on and took the window away, or what did not arrive.
    std::string unsentMessage;

    /// Who plays on the player's side, or is the player.
    bool IsOnTeam(const std::string& userId) const;

private:
    void Open(const std::string& identifier, bool isOffline);
    void OnMessage(const ChatMessage& message);
    void OnChatEventReceived(const ChatEvent& event) const;
    void OnEmoteEventReceived(const EmoteEvent& event) const;
    bool IsServerObjectVisible(int serverObjectID) const;
    void TryDisplayMessageOverHead(int serverObjectID, const std::string& message) const;

    std::unique_ptr<ChatIO> _chatIo;
    Subscription events;
};

}  // namespace zandrel
