#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class Closeable;
class InGameChatMessageController;
class ScrollView;
class Template;
class TextField;

/// What was said in this match, and a line to say something. It closes as soon as that is said, for whoever talks does
/// not see who comes.
class ChatUI final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    void OnCreated() override;

    void OnSubmit();
    /// Unless forced, it stays while another dialog lies above it.
    void Close(bool force) const;

    // Laid out by the template.

    Closeable* closeable = nullptr;
    TextField* input = nullptr;
    ScrollView* messages = nullptr;
    SceneObject* emptyHint = nullptr;
    bool startsWithNewest = false;

private:
    void ShowMessages();
    void AddMessage(const ChatMessage& message);
    void ScrollToNewest() const;
    void Send(const std::string& text) const;

    std::vector<InGameChatMessageController*> _chatMessageControllers;
    std::vector<Subscription> news;
};

}  // namespace zandrel
