#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

/// Shows at home how many messages are unread. It stands on the panel of the chat.
class TotalNewChatMessagesBadge final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
};

}  // namespace zandrel
