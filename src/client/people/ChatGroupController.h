#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "client/people/ChatMessage.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"

namespace zandrel {

class Image;
class PlayerDisc;
class Template;
class Text;

/// One channel in the list of the chat, with how much of it the player has not read. A placeholder stands for a team or
/// an alliance that the player does not have.
class ChatGroupController final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    void Init(const std::string& text, ChatCategory category, const std::string& chatPath);
    void InitPlaceholder(const std::string& chatPath, ChatCategory category);
    bool IsPlaceholder() const { return _isPlaceholder; }

    /// Who is there, or when they were.
    void SetHint(const std::string& text) const;
    void UpdateNewMessageCount(int count) const;
    const std::string& Name() const;

    void Select();
    void Deselect();
    void OnClick();
    Signal<const std::string&> Selected;  // with the path

    // Laid out by the template.

    Image* ground = nullptr;
    Color idleColor;        // of the ground, while another one is open
    Image* icon = nullptr;  // of a group; friends have a disc
    PlayerDisc* disc = nullptr;
    Text* nameText = nullptr;
    Text* hintText = nullptr;
    Text* newMessageCountBadgeText = nullptr;

private:
    void ShowSelection();

    std::string _chatPath;
    bool _isPlaceholder = false;
    bool _isSelected = false;
};

}  // namespace zandrel
