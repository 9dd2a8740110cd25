#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// The way from home into the chat. Only who may chat sees it.
class LobbyChat final : public ClientManager {
public:
    explicit LobbyChat(GameManager& hub);

    void OnChatButtonClicked() const;

private:
    void RefreshChatButtonVisibility() const;

    std::vector<Subscription> news;
};

}  // namespace zandrel
