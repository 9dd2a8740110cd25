/*
 * Shows the loading screen while a connection is made or a ready team waits for its room, with
 * another tip each time. Changes of the interface and overlay states call Show and Hide, and
 * OnFrame hides the panel once nothing is awaited any more and it has been up long enough. Show
 * does nothing while the panel is visible, so several causes in a row count as one showing.
 */
#include "client/lobby/LoadingPanelController.h"

#include <array>
#include <string_view>

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/ModePictures.h"
#include "client/ui/UIManager.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// The start of the picture's name decides how it is drawn: "guardians/" means a figure, anything
// else a sprite.
struct LoadingContent {
    const char* picture;
    const char* tip;
};
constexpr std::array<LoadingContent, 14> CONTENTS{{
    {"guardians/reaper", "Tips/Reaper1"},
    {"guardians/warrior", "Tips/Warrior1"},
    {"guardians/rogue", "Tips/Rogue1"},
    {"guardians/wizard", "Tips/Wizard1"},
    {"guardians/archer", "Tips/Archer1"},
    {"guardians/shaman-1", "Tips/Shaman2"},
    {"guardians/ninja", "Tips/Ninja1"},
    {"guardians/falconer", "Tips/Falconer1"},
    {"guardians/shaman", "Tips/Shaman1"},
    {"guardians/ice-princess", "Tips/IcePrincess1"},
    {"guardians/alchemist", "Tips/Alchemist1"},
    {"guardians/aztec", "Tips/Aztec1"},
    {"guardians/mechanic", "Tips/Mechanic1"},
    {"icons/abilities/healing-totem", "Tips/Health"},
}};

}  // namespace

void LoadingPanelController::OnCreated() {
    // Has to come first, since Hide at the end of this method already uses the scenery.
    Build();
    // Gives 0 to 12, and ShowNextTip adds one before it reads, so the first tip shown has an index
    // from 1 to 13.
    tipIndex = gameManager.services.matchSeed() % (CONTENTS.size() - 1);
    interfaceStates = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) {
        if (now == UIState::CONNECTING) Show();
        // Back in the lobby or after a failure the panel goes at once, without waiting for
        // SHORTEST_SECONDS.
        if (now == UIState::LOBBY || now == UIState::FAILED_TO_CONNECT) Hide();
    });
    overlayStates = gameManager.uiManager->OverlayStateChangedEvent.Subscribe([this](OverlayState) {
        if (IsAwaited()) Show();
    });
    Hide();
}

/// The team is ready, and its owner looks for a room.
bool LoadingPanelController::IsAwaited() const {
    const UIManager& screen = *gameManager.uiManager;
    return screen.uiState == UIState::LOBBY && screen.overlayState == OverlayState::LOADING;
}

void LoadingPanelController::Show() {
    // Without this a second cause would set the time back to 0 and change the tip while somebody
    // reads it.
    if (object.IsActive()) return;
    gameManager.uiManager->KeepPicture();
    shownFor = 0;
    object.SetActive(true);
    scenery->SetActive(true);
    ShowNextTip();
}

void LoadingPanelController::Hide() {
    // Only a panel that was visible needs this, so the first Hide in OnCreated and repeated ones
    // skip it.
    if (object.IsActive()) gameManager.uiManager->KeepPicture();
    object.SetActive(false);
    scenery->SetActive(false);
}

void LoadingPanelController::OnFrame() {
    shownFor += scene.time.realDelta;
    // Three things keep the panel up: connecting, a team that waits for its room, and a change of
    // mode and state that still runs.
    const bool isThere = gameManager.uiManager->uiState != UIState::CONNECTING && !IsAwaited() &&
                         !gameManager.runningChangeGameModeAndStateCoroutine;
    // A match that is there after 0.4 seconds is covered until 1.6 seconds have passed.
    if (isThere && shownFor >= SHORTEST_SECONDS) Hide();
}

void LoadingPanelController::ShowNextTip() {
    // After index 13 it goes on with 0.
    tipIndex = (tipIndex + 1) % CONTENTS.size();
    const LoadingContent& content = CONTENTS[tipIndex];
    const bool isGuardian = std::string_view(content.picture).starts_with("guardians/");
    // Both stand in the same place, so exactly one of them is switched on.
    guardian->object.SetActive(isGuardian);
    thing->object.SetActive(!isGuardian);
    if (isGuardian) {
        guardian->SetDrawing(content.picture);
    } else {
        thing->sprite = scene.sprites.Find(content.picture);
    }
    tipText->SetText(Translate(object, content.tip));
    modeTitle->SetText(gameManager.CurrentModeTitle());
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(gameManager.desiredRoomMode));
    // A tutorial has no opponents to wait for, so the line asks for a moment only.
    const bool isAlone = gameManager.desiredRoomMode == NetworkRoomMode::TUTORIAL;
    stateText->SetTranslation(isAlone ? "Generic/OneMoment" : "Lobby/FindingOpponents");
}

}  // namespace zandrel
