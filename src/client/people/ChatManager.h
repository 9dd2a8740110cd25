#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Who may write to others. The phrases of the quick chat are open to everybody.
class ChatManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    /// For children, for who has no name yet, and for who does not want to chat.
    bool IsChatDisabled() const;
    /// For a while, after too many rude words.
    bool IsChatBanned() const;
    /// Old enough, but without a name that others could read.
    bool LacksOnlyName() const;
};

}  // namespace zandrel
