#include "client/lobby/LoadingPanelController.h"

#include <array>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

struct LoadingContent {
    const char* guardian;
    const char* tip;
};
constexpr std::array<LoadingContent, 14> CONTENTS{{
    {"reaper", "Tips/Reaper1"},
    {"warrior", "Tips/Warrior1"},
    {"rogue", "Tips/Rogue1"},
    {"wizard", "Tips/Wizard1"},
    {"archer", "Tips/Archer1"},
    {"shaman", "Tips/Shaman2"},
    {"ninja", "Tips/Ninja1"},
    {"falconer", "Tips/Falconer1"},
    {"shaman", "Tips/Shaman1"},
    {"ice-princess", "Tips/IcePrincess1"},
    {"alchemist", "Tips/Alchemist1"},
    {"aztec", "Tips/Aztec1"},
    {"mechanic", "Tips/Mechanic1"},
    {"warrior", "Tips/Health"},
}};

}  // namespace

void LoadingPanelController::OnCreated() {
    Build();
    tipIndex = gameManager.services.matchSeed() % (CONTENTS.size() - 1);
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now == UIState::CONNECTING) Show();
        if (now == UIState::LOBBY || now == UIState::FAILED_TO_CONNECT) Hide();
    });
    Hide();
}

void LoadingPanelController::Show() {
    if (object.IsActive()) return;
    shownFor = 0;
    object.SetActive(true);
    scenery->SetActive(true);
    ShowNextTip();
}

void LoadingPanelController::Hide() {
    object.SetActive(false);
    scenery->SetActive(false);
}

void LoadingPanelController::OnFrame() {
    shownFor += scene.time.realDelta;
    const bool isThere =
        gameManager.uiManager->uiState != UIState::CONNECTING && !gameManager.runningChangeGameModeAndStateCoroutine;
    if (isThere && shownFor >= SHORTEST_SECONDS) Hide();
}

void LoadingPanelController::ShowNextTip() {
    tipIndex = (tipIndex + 1) % CONTENTS.size();
    auto& texts = scene.System<LumoLocalization>();
    guardian->SetDrawing(std::string("guardians/") + CONTENTS[tipIndex].guardian);
    tipText->SetText(texts.GetTranslationText(CONTENTS[tipIndex].tip));
    modeTitle->SetText(texts.GetTranslationText(
        gameManager.localizationManager->MakeModeNameLocId(gameManager.desiredRoomMode, gameManager.teamSize)));
    modeIcon->sprite = scene.sprites.Find(PictureOfMode(gameManager.desiredRoomMode));
}

}  // namespace zandrel
