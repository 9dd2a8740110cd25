#pragma once

#include <functional>
#include <utility>

#include "client/app/ClientManager.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

/// Says one of the phrases that everybody reads in their own language. It stands on a button.
class ChatButton final : public ClientManagerBehaviour {
public:
    explicit ChatButton(ChatType phrase);

    /// After it was said.
    void SetClickCallback(std::function<void()> callback) { clickCallback = std::move(callback); }

private:
    const ChatType message;
    std::function<void()> clickCallback;
};

}  // namespace zandrel
