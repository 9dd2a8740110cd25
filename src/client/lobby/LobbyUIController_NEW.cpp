#include "client/lobby/LobbyUIController_NEW.h"

#include "client/account/BanNotificationManager.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/PrivateGameDialogs.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

void LobbyUIController_NEW::OnCreated() {
    Build();
    interfaceStates =
        gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState) { ShowWhenHome(); });
    panels = gameManager.uiManager->OverlayStateChangedEvent.Subscribe([this](OverlayState) { ShowWhenHome(); });
    choices = gameManager.lobbyUIManager->ChoiceChanged.Subscribe([this] { ShowChoice(); });
    languages = scene.System<LumoLocalization>().OnLocalizationChanged.Subscribe([this] { ShowChoice(); });
    ShowWhenHome();
}

/// By now every room of the client has told which panels it has.
void LobbyUIController_NEW::OnStarted() {
    gameManager.lobbyUIManager->InitPanels();
}

/// Between matches, and while no panel lies over it.
void LobbyUIController_NEW::ShowWhenHome() {
    const UIState state = gameManager.uiManager->uiState;
    const bool isBetweenMatches = state == UIState::LOBBY || state == UIState::FAILED_TO_CONNECT;
    const bool isShown = isBetweenMatches && !gameManager.lobbyUIManager->IsPanelOpen();
    object.SetActive(isShown);
    scenery->SetActive(isShown);
    if (isShown) ShowChoice();
}

void LobbyUIController_NEW::ShowChoice() {
    auto& texts = scene.System<LumoLocalization>();
    const ObjectType character = gameManager.desiredPlayerType;
    const int skin = gameManager.metagameManager->GetSkinSelectedForCharacter(character);
    guardian->Show(character, skin);
    modeIcon->sprite = scene.sprites.Find(PictureOfMode(gameManager.desiredRoomMode));
    modeText->SetText(texts.GetTranslationText(
        gameManager.localizationManager->MakeModeNameLocId(gameManager.desiredRoomMode, gameManager.teamSize)));
}

/// Who has a room plays there again and again, until they leave it here.
void LobbyUIController_NEW::OnPrivateGameButtonClicked() {
    auto& texts = scene.System<LumoLocalization>();
    if (gameManager.desiredPrivateRoomCode.empty()) {
        if (gameManager.object.Get<BanNotificationManager>().RefuseWhileBanned()) return;
        gameManager.dialogManager->ShowFramed<PrivateGameDialogContent>(
            texts.GetTranslationText("Lobby/PrivateGamesDialog/Title"));
        return;
    }
    gameManager.gameServerManager->ClearPrivateRoom();
}

}  // namespace zandrel
