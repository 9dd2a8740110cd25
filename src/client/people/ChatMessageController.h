#pragma once

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class ChatPanelMuteButton;
class Image;
class LumoLocalizedText;
class RowLayout;
class PlayerDisc;
class Template;
class Text;

/// What somebody wrote, in the lobby's chat. Whoever touches the sender can mute or report them. A text that is a code
/// leads into that team or room.
class ChatMessageController final : public ClientManagerBehaviour {
public:
    enum class TextMessageLinkType { None = 0, Team = 1, PrivateGame = 2 };

    static const Template LOOK;

    /// `showTop` is false for what follows other words of the same player.
    void Init(const ChatMessage& message, bool showTop);
    const ChatMessage& GetChatMessage() const { return chatMessage; }
    bool ShowsTop() const { return _showTop; }
    TextMessageLinkType LinkTypeOfText() const { return _textMessageLinkType; }

    void Deselect() { HandleSelectionStateChange(false); }
    void HandleSelectionStateChange(bool selected);
    bool IsSelected() const { return _isSelected; }

    Signal<ChatMessageController&> Selected;
    Signal<ChatMessageController&> Reported;

    void OnFrame() override;

    // What its controls do.

    void OnSenderTextClicked();
    void OnReportButtonPressed();
    void OnMessageTextClicked();

    // Laid out by the template.

    SceneObject* topPanel = nullptr;
    Text* senderText = nullptr;
    Text* timeText = nullptr;     // above the words of others
    Text* ownTimeText = nullptr;  // beside one's own
    RowLayout* line = nullptr;
    SceneObject* sender = nullptr;
    PlayerDisc* disc = nullptr;  // on it
    Image* bubble = nullptr;
    Text* messageText = nullptr;
    SceneObject* linkPanel = nullptr;  // in place of the text
    LumoLocalizedText* linkCaption = nullptr;
    Text* linkText = nullptr;
    BasicButton* messageButton = nullptr;
    SceneObject* toolsPanel = nullptr;
    ChatPanelMuteButton* muteButton = nullptr;

private:
    bool IsOwn() const;
    void ShowAge();
    void ShowText(bool isOwn);
    void JoinPrivateGame();
    void JoinTeam();

    ChatMessage chatMessage;
    TextMessageLinkType _textMessageLinkType = TextMessageLinkType::None;
    bool _isSelected = false;
    bool _showTop = true;
    double nextAge = 0;
};

}  // namespace zandrel
