#pragma once

#include <memory>

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class Image;
class Text;
class TextField;
class Toggle;
struct CreatePrivateGameModel;

/// How friends play among themselves: one makes a room, the others come by its code. Who has no friends there trains.
class PrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreateGameButtonClicked();
    void OnJoinGameButtonClicked();
    void OnTrainingButtonClicked();
};

/// The settings of a new room.
class CreatePrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreated() override;
    void OnChangeModeAndMapButtonClicked();
    void OnCreateButtonClicked();

    // Laid out by the template.

    Image* modeIcon = nullptr;
    Text* currentModeText = nullptr;
    Text* mapText = nullptr;
    Toggle* includeBotsSwitch = nullptr;
    Toggle* spectateOptionSwitch = nullptr;
    Toggle* roomCodeSwitch = nullptr;
    BasicButton* createButton = nullptr;

private:
    void RefreshMode();
    bool IsTeamTooLarge() const;
    void AdoptMode() const;

    std::shared_ptr<CreatePrivateGameModel> model;
};

class JoinPrivateGameDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreated() override;
    void OnJoinButtonClicked();

    TextField* roomCodeInput = nullptr;
    Text* joinMessage = nullptr;
    BasicButton* joinButton = nullptr;

private:
    void ShowMessage(const std::string& textId, bool isWrong);
};

/// The link of the room, to be sent to friends.
class PrivateGameInviteDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void SetInviteLink(const std::string& inviteLink);
    void OnCopyButtonClicked();

    Text* roomCode = nullptr;  // for who is told it aloud
    TextField* inviteLinkInput = nullptr;
    SceneObject* copiedSign = nullptr;
};

}  // namespace zandrel
