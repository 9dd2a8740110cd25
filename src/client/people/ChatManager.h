#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"

namespace zandrel {

class ChatIO;

/// Who may write to others, and where. The phrases of the quick chat are open to everybody.
class ChatManager final : public ClientManager {
public:
    static constexpr std::uint32_t MESSAGE_LIMIT = 50;
    static constexpr int SWEARS_NEEDED_FOR_WARNING = 5;
    static constexpr int SWEARS_NEEDED_FOR_CHAT_BAN = 20;
    static constexpr int TEMP_CHAT_BAN_IN_HOURS = 24;

    explicit ChatManager(GameManager& hub);

    // --- Channels ---------------------------------------------------------------------------------------------------

    /// The identifier is that of the grouping, of the match, or for friends `GenerateCompositeIdIdentifier`.
    std::unique_ptr<ChatIO> CreateChatIO(ChatCategory category, const std::string& identifier, bool ignoreMutedSenders,
                                         std::uint32_t messageLimit = MESSAGE_LIMIT, bool isOffline = false) const;
    static std::string GenerateChatPath(ChatCategory category, const std::string& identifier);
    /// The same for both of them.
    static std::string GenerateCompositeIdIdentifier(const std::string& userIdA, const std::string& userIdB);

    // --- Rights -----------------------------------------------------------------------------------------------------

    /// For children, for who has no name yet, and for who does not want to chat.
    bool IsChatDisabled() const;
    /// For a while, after too many rude words.
    bool IsChatBanned() const;
    /// Old enough, but without a name that others could read.
    bool LacksOnlyName() const;

    /// Nobody writes to others before they have accepted it.
    bool HadFirstTimeChatWarning() const;
    void DisplayFirstTimeWarningDialog(std::function<void()> accepted) const;
    /// Opens a chat at once, or when the player has accepted it.
    void OpenChat(std::function<void()> open) const;

    /// Messages with rude words since the client started.
    int IncrementSwearsThisSession() const;
    void ClearSwearsThisSession() const;
};

}  // namespace zandrel
