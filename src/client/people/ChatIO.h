#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"

namespace zandrel {

class DataWrapper;

/// One channel, to read and to write. `ChatManager::CreateChatIO` makes it:
///
///     channel = chatManager->CreateChatIO(ChatCategory::Team, allianceId, true);
///     channel->SubscribeToMessages(true, [this](const ChatMessage& message, const std::string&) { … });
///     channel->SendMessage("Hello!");
///
/// Nothing comes from it any more once it is gone. What was sent arrives like the words of others.
class ChatIO final : public ClientManager {
public:
    using MessageReceivedEventHandler =
        std::function<void(const ChatMessage& chatMessage, const std::string& chatPath)>;

    /// The window holds the newest messages, as many as the limit says. An offline channel knows only its own
    /// subscriber.
    ChatIO(GameManager& hub, std::string path, bool ignoreMutedSenders, std::uint32_t messageLimit, bool isOffline);
    ~ChatIO() override;

    const std::string Path;

    /// With those that are there already, or only new ones. What leaves the window is told as removed.
    void SubscribeToMessages(bool getInitial, MessageReceivedEventHandler onMessageReceived,
                             MessageReceivedEventHandler onMessageRemoved = {});
    void UnsubscribeToMessages();
    /// Tells whether it has arrived, which may take a while when the line is bad.
    void SendMessage(const std::string& message, std::function<void(bool isSent)> answered = {});

    /// Counts rude words: a warning first, then a day without chat. True when it was this message that brought the day.
    static bool CheckForSwearsAndPunish(GameManager& hub, const std::string& message);

private:
    std::optional<ChatMessage> TryParseMessageData(const std::string& key, const DataWrapper& data) const;
    std::string Censor(const std::string& message) const;

    const bool _ignoreMutedSenders;
    const std::uint32_t _messageLimit;
    const bool _isOffline;
    std::vector<int> listeners;
    MessageReceivedEventHandler _closedCircuitCallback;
};

}  // namespace zandrel
