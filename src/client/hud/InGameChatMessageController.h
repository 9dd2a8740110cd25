#pragma once

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"
#include "core/Signal.h"

namespace zandrel {

class ChatPanelMuteButton;
class Image;
class Text;

/// One line of what was said in a match. Where it has tools, who touches it can mute or report whoever wrote it.
class InGameChatMessageController final : public ClientManagerBehaviour {
public:
    static InGameChatMessageController& Add(SceneObject& parent, bool enableTools);

    void Init(const ChatMessage& message);
    void OnTextClicked();
    void OnReportButtonPressed();
    void Deselect() { HandleSelectionStateChange(false); }

    Signal<InGameChatMessageController&> Selected;

private:
    void AddTools();
    void HandleSelectionStateChange(bool selected);

    Image* ground = nullptr;
    Text* usernameText = nullptr;
    Text* messageText = nullptr;
    SceneObject* toolsPanel = nullptr;  // none without tools
    ChatPanelMuteButton* muteButton = nullptr;

    ChatMessage _chatMessage;
    bool _isSelected = false;
};

}  // namespace zandrel
