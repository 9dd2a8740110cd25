/*
 * Runs the dialogs that bring friends together in a private room. The first dialog opens the one
 * that makes a room or the one that joins by code and then closes, or it starts a training match.
 * While a room is being set up, the mode picked for it stays in a shared model and reaches the
 * lobby settings when the player presses create. Creating and joining both ask the game server and
 * go on in a callback: a player without a team connects at once, while one on a team is left to go
 * there with it. The invite dialog shows the code and link of an existing room.
 */
#include "client/lobby/PrivateGameDialogs.h"

#include <algorithm>
#include <cctype>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/CreatePrivateGameModel.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/MapSelectionController.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/FormField.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIUtility.h"
#include "core/Text.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "protocol/SpectateOption.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// --- The choice ------------------------------------------------------------------------------------------------------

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

void PrivateGameDialogContent::OnTrainingButtonClicked() {
    Close();
    gameManager.TrainingMatch();
}

// --- A new room ------------------------------------------------------------------------------------------------------

void CreatePrivateGameDialogContent::OnCreated() {
    model = std::make_shared<CreatePrivateGameModel>();
    // Bots are let in and watching is kept to the creator by default. The code switch instead
    // starts as the player last left it, since OnCreateButtonClicked saves it as 1 or 0.
    includeBotsSwitch->SetOnSilently(true);
    spectateOptionSwitch->SetOnSilently(true);
    roomCodeSwitch->SetOnSilently(gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE) > 0);
    RefreshMode();
}

void CreatePrivateGameDialogContent::RefreshMode() {
    // Until the player has picked a mode in this dialog the model holds none, and the lobby's
    // current mode is shown in its place.
    const ModeInformation mode = model->modeInformation.value_or(gameManager.lobbyUIManager->DesiredMode());
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(mode.roomMode));
    currentModeText->SetText(Translate(object, gameManager.localizationManager->MakeModeNameLocId(mode)));
    if (mode.roomMode == NetworkRoomMode::DEFENSE) {
        // A defense mode is described by its stage, not by a map. An empty stageId stands for the
        // stage the lobby would play next, so that one is named.
        const std::string stage = mode.stageId.empty() ? gameManager.lobby->modes->NextStageId() : mode.stageId;
        mapText->SetText(Translate(object, gameManager.localizationManager->MakeStageNameLocId(stage)) + ", " +
                         Translate(object, "Lobby/PrivateGamesDialog/MaxPlayers", {{"count", "4"}}));
        return;
    }
    // The map is looked up under the game mode that belongs to this room mode. If the model has
    // none for it, the label is made from an empty file name.
    const auto map = model->GetMapFilename(Shared().DesiredGameModeForRoomMode(mode.roomMode));
    mapText->SetText(GetMapLabel(gameManager, map.value_or("")));
}

void CreatePrivateGameDialogContent::OnChangeModeAndMapButtonClicked() {
    const auto changed = [this] { RefreshMode(); };
    // The selection dialog shares the model with this one, so RefreshMode finds the new choice
    // there without being handed anything.
    gameManager.lobby->modes->ShowModeSelectionDialog(model, WhileOpen(changed));
}

/// They could never start. Whoever has chosen a mode for one here leaves the team instead.
bool CreatePrivateGameDialogContent::IsTeamTooLarge() const {
    // Example with three present: a mode for two picked here is too small, as 2 < 3. A mode for
    // one picked here passes, because AdoptMode quits the team. The same mode for one taken over
    // from the lobby does not pass, as nobody chose to leave the team for it.
    const int numPlaces = model->modeInformation.value_or(gameManager.lobbyUIManager->DesiredMode()).teamSize;
    const bool leavesTeam = model->modeInformation && numPlaces <= 1;
    return !leavesTeam && numPlaces < gameManager.people->teamStart->CountPresent();
}

/// It is also what the lobby will offer next.
void CreatePrivateGameDialogContent::AdoptMode() const {
    // Without a choice made here the lobby already has the right mode, and the team stays as it
    // is.
    if (!model->modeInformation) return;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    const bool isForOne = model->modeInformation->teamSize <= 1;
    if (isForOne && alliances.IsOnTeam()) alliances.AllianceQuitWithoutConfirmation(AllianceType::TEAM);
    gameManager.lobbyUIManager->SetDesiredMode(*model->modeInformation);
}

void CreatePrivateGameDialogContent::OnCreateButtonClicked() {
    constexpr const char* SPINNER = "CreateRoom";
    // This check comes before anything is saved or sent, so a refusal leaves the lobby, the
    // preferences and the dialog as they were, and the player is led on to pick another mode.
    if (IsTeamTooLarge()) {
        const auto choose = [this] { OnChangeModeAndMapButtonClicked(); };
        return gameManager.people->teamStart->TellThatTeamIsTooLarge(WhileOpen(choose));
    }
    // The map further down is looked up by the lobby's desiredRoomMode, so the picked mode has to
    // be adopted before that.
    AdoptMode();
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE, roomCodeSwitch->IsOn() ? 1 : 0);
    const SpectateOption spectators =
        spectateOptionSwitch->IsOn() ? SpectateOption::CREATOR_ONLY : SpectateOption::EVERYONE;
    const auto map = model->GetMapFilename(Shared().DesiredGameModeForRoomMode(gameManager.desiredRoomMode));
    // This dialog closes right after the request is sent, so the callback holds the game manager
    // and not the dialog. The waiting sign is taken down before either outcome is handled, or it
    // would stay up over the error message.
    const auto answered = [&hub = gameManager](bool isCreated) {
        hub.dialogManager->HideContactingServerDialog(SPINNER);
        if (!isCreated) {
            hub.dialogManager->Tell("Lobby/Dialog/ServerErrorTitle", "Lobby/Dialog/ServerFailedToConnectMessage");
        } else if (!hub.people->allianceManager->IsOnTeam()) {  // a team goes there together, once all are ready
            hub.ConnectForPlay();
        }
    };
    // The sign goes up before the request, so that even an immediate answer finds it there to
    // hide.
    gameManager.dialogManager->ShowContactingServerDialog(SPINNER);
    gameManager.gameServerManager->CreatePrivateRoom(includeBotsSwitch->IsOn(), spectators, map.value_or(""), answered);
    Close();
}

// --- By its code -----------------------------------------------------------------------------------------------------

void JoinPrivateGameDialogContent::OnCreated() {
    GiveKeyboardTo(*roomCodeInput);
}

void JoinPrivateGameDialogContent::ShowMessage(const std::string& textId, bool isWrong) {
    joinMessage->SetText(Translate(object, textId));
    joinMessage->color = isWrong ? Hsv(style::RED, 0.6, 1) : style::FAINT_TEXT;
}

void JoinPrivateGameDialogContent::OnJoinButtonClicked() {
    const std::string code = roomCodeInput->GetText();
    // Input of nothing but blanks is turned down here without asking the server, and the button
    // stays usable.
    if (Trim(code).empty()) return ShowMessage("Lobby/PrivateGamesDialog/AskForCode", true);
    // Another click on the button while the server is being asked would send a second request. It
    // is enabled again if there is a problem; after a success the dialog is gone.
    joinButton->button.interactable = false;
    // An empty string means success. Anything else is the id of a text, which ShowMessage
    // translates.
    const auto answered = [this](const std::string& problem) {
        if (problem.empty()) {
            // The game manager is fetched before Close, so that the line after it does not reach
            // through a dialog that has been closed.
            GameManager& hub = gameManager;
            Close();
            if (!hub.people->allianceManager->IsOnTeam()) hub.ConnectForPlay();
            return;
        }
        joinButton->button.interactable = true;
        ShowMessage(problem, true);
    };
    gameManager.gameServerManager->JoinPrivateRoom(code, WhileOpen(answered));
}

// --- For friends -----------------------------------------------------------------------------------------------------

void PrivateGameInviteDialogContent::SetInviteLink(const std::string& inviteLink) {
    inviteLinkInput->SetText(inviteLink);
    // The code comes from the shared match state and is not cut out of the link, so it must be
    // known there by the time the link is set.
    std::string code = Shared().privateRoomCode;
    // The letter is taken as unsigned char because std::toupper is undefined for negative values,
    // which a plain char can have.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    roomCode->SetText(code);
}

void PrivateGameInviteDialogContent::OnCopyButtonClicked() {
    // The template makes this field read-only, so what is copied is the link exactly as
    // SetInviteLink put it there.
    gameManager.services.device.SetClipboardText(inviteLinkInput->GetText());
    UIUtility::DisplayAndFadeTooltip(*copiedSign);
}

}  // namespace zandrel
