#include "client/lobby/PrivateGameDialogs.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "protocol/SpectateOption.h"

namespace zandrel {

// --- The choice ------------------------------------------------------------------------------------------------------

const Template PrivateGameDialogContent::LOOK{
    "PrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<PrivateGameDialogContent>();
        AddDialogText(content).SetText(Translate(content, "Lobby/PrivateGamesDialog/Explanation"));
        const auto buttons = AddDialogButtons(
            content, {{Translate(content, "Lobby/PrivateGamesDialog/JoinShort")},
                      {Translate(content, "Lobby/PrivateGamesDialog/CreateShort"), style::MAIN_BUTTON}});
        buttons[0]->SetClickCallback([&dialog] { dialog.OnJoinGameButtonClicked(); });
        buttons[1]->SetClickCallback([&dialog] { dialog.OnCreateGameButtonClicked(); });
    }};

void PrivateGameDialogContent::OnCreateGameButtonClicked() {
    gameManager.dialogManager->ShowFramed<CreatePrivateGameDialogContent>(
        Translate(object, "Lobby/PrivateGamesDialog/Create"));
    Close();
}

void PrivateGameDialogContent::OnJoinGameButtonClicked() {
    gameManager.dialogManager->ShowFramed<JoinPrivateGameDialogContent>(
        Translate(object, "Lobby/PrivateGamesDialog/Join"));
    Close();
}

// --- A new room ------------------------------------------------------------------------------------------------------

const Template CreatePrivateGameDialogContent::LOOK{
    "CreatePrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<CreatePrivateGameDialogContent>();
        dialog.includeBotsSwitch = &AddToggle(content, Translate(content, "Lobby/PrivateGamesDialog/Bots"));
        dialog.includeBotsSwitch->SetOnSilently(true);
        dialog.spectateOptionSwitch = &AddToggle(content, Translate(content, "Lobby/PrivateGamesDialog/OnlyIWatch"));
        dialog.createButton = AddDialogButtons(
            content, {{Translate(content, "Lobby/PrivateGamesDialog/CreateShort"), style::MAIN_BUTTON}})[0];
        dialog.createButton->SetClickCallback([&dialog] { dialog.OnCreateButtonClicked(); });
    }};

void CreatePrivateGameDialogContent::OnCreateButtonClicked() {
    createButton->button.interactable = false;
    const SpectateOption spectators =
        spectateOptionSwitch->IsOn() ? SpectateOption::CREATOR_ONLY : SpectateOption::EVERYONE;
    const std::function<void(bool)> answered = [this](bool isCreated) {
        GameManager& hub = gameManager;
        Close();
        if (isCreated) {
            hub.ConnectForPlay();
        } else {
            hub.dialogManager->ShowOneButton(Translate(hub.object, "Lobby/Dialog/ServerErrorTitle"),
                                             Translate(hub.object, "Lobby/Dialog/ServerFailedToConnectMessage"),
                                             Translate(hub.object, "Generic/OK"));
        }
    };
    gameManager.gameServerManager->CreatePrivateRoom(includeBotsSwitch->IsOn(), spectators, "", WhileOpen(answered));
}

// --- By its code -----------------------------------------------------------------------------------------------------

const Template JoinPrivateGameDialogContent::LOOK{
    "JoinPrivateGameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<JoinPrivateGameDialogContent>();
        dialog.roomCodeInput = &AddTextField(content, Translate(content, "Lobby/PrivateGamesDialog/Code"));
        dialog.roomCodeInput->limit = 20;
        dialog.roomCodeInput->Submitted.Add([&dialog](const std::string&) { dialog.OnJoinButtonClicked(); });
        dialog.joinMessage = &AddDialogText(content);
        dialog.ShowMessage("Lobby/PrivateGamesDialog/AskForCode", false);
        dialog.joinButton = AddDialogButtons(
            content, {{Translate(content, "Lobby/PrivateGamesDialog/JoinShort"), style::MAIN_BUTTON}})[0];
        dialog.joinButton->SetClickCallback([&dialog] { dialog.OnJoinButtonClicked(); });
    }};

void JoinPrivateGameDialogContent::ShowMessage(const char* textId, bool isWrong) {
    joinMessage->SetText(Translate(object, textId));
    joinMessage->color = isWrong ? Hsv(style::RED, 0.6, 1) : style::FAINT_TEXT;
}

void JoinPrivateGameDialogContent::OnJoinButtonClicked() {
    const std::string code = roomCodeInput->GetText();
    if (Trim(code).empty()) {
        ShowMessage("Lobby/PrivateGamesDialog/AskForCode", true);
        return;
    }
    joinButton->button.interactable = false;
    const std::function<void(bool)> answered = [this](bool isFound) {
        if (isFound) {
            Close();
            gameManager.ConnectForPlay();
            return;
        }
        joinButton->button.interactable = true;
        ShowMessage("Lobby/PrivateGamesDialog/NoSuchRoom", true);
    };
    gameManager.gameServerManager->JoinPrivateRoom(code, WhileOpen(answered));
}

}  // namespace zandrel
