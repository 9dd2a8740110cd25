#include "client/lobby/LobbyUIController_NEW.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/ModePictures.h"
#include "client/objects/PictureName.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

void LobbyUIController_NEW::OnCreated() {
    Build();
    interfaceStates =
        gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) { Show(now); });
    choices = gameManager.lobbyUIManager->ChoiceChanged.Subscribe([this] { ShowChoice(); });
    languages = scene.System<LumoLocalization>().OnLocalizationChanged.Subscribe([this] { ShowChoice(); });
    Show(gameManager.uiManager->uiState);
}

void LobbyUIController_NEW::Show(UIState state) {
    const bool isShown = state == UIState::LOBBY || state == UIState::FAILED_TO_CONNECT;
    object.SetActive(isShown);
    scenery->SetActive(isShown);
    if (isShown) ShowChoice();
}

void LobbyUIController_NEW::ShowChoice() {
    auto& texts = scene.System<LumoLocalization>();
    const ObjectType character = gameManager.desiredPlayerType;
    guardian->SetDrawing(GuardianPicture(character));
    playerName->SetText(gameManager.GetPlayerNameForConnection());
    guardianName->SetText(texts.GetTranslationText(LocalizationManager::MakeCharacterNameLocId(character, 0)));
    guardianRole->SetText(
        texts.GetTranslationText(LocalizationManager::MakeCharacterDescriptionLocId(character, 0)));
    modeIcon->sprite = scene.sprites.Find(PictureOfMode(gameManager.desiredRoomMode));
    modeText->SetText(texts.GetTranslationText(
        gameManager.localizationManager->MakeModeNameLocId(gameManager.desiredRoomMode, gameManager.teamSize)));
}

}  // namespace zandrel
