#pragma once

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class Text;
class TextField;
class Toggle;

/// How friends play among themselves: one makes a room, the others come by its code.
class PrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreateGameButtonClicked();
    void OnJoinGameButtonClicked();
};

/// The settings of a new room.
class CreatePrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreateButtonClicked();

    // Laid out by the template.

    Toggle* includeBotsSwitch = nullptr;
    Toggle* spectateOptionSwitch = nullptr;
    BasicButton* createButton = nullptr;
};

class JoinPrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnJoinButtonClicked();

    TextField* roomCodeInput = nullptr;
    Text* joinMessage = nullptr;
    BasicButton* joinButton = nullptr;

private:
    void ShowMessage(const char* textId, bool isWrong);
};

}  // namespace zandrel
