/*
 * Shows a panel with a title, a hint and a play button, driven by the UI state. OnCreated builds
 * it and subscribes to state changes, and Show then decides on visibility and texts for each
 * state. Play leads back to the game manager, which connects.
 */
#include "client/lobby/StartScreen.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/ui/UIManager.h"
#include "engine/platform/Device.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void StartScreen::OnCreated() {
    object.Rect().Stretch();
    panel = &AddPanel(object, {560, 210}).object;
    SceneObject& column = AddColumn(*panel).object;
    title = &AddTitle(column, "Zandrel");
    line = &AddLabel(column, "", style::SMALL_SIZE);
    Button& play = AddButton(column, "Play", style::MAIN_BUTTON);
    playButton = &play.object;
    play.Clicked.Add([this] { Play(); });

    stateChanges = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) { Show(now); });
    // The subscription reports only later changes, so the present state is shown by hand.
    Show(gameManager.uiManager->uiState);
}

void StartScreen::Play() {
    // After a match the game may still be in it, so that one is left before connecting to another.
    if (gameManager.gameState != GameState::LOBBY) gameManager.LeaveGame();
    gameManager.ConnectForPlay();
}

void StartScreen::Show(UIState state) {
    const bool isResult = state == UIState::ENDING_SCREEN;
    const bool isShown =
        isResult || state == UIState::LOBBY || state == UIState::CONNECTING || state == UIState::FAILED_TO_CONNECT;
    panel->SetActive(isShown);
    // Hidden while connecting, so that a second click cannot ask for another match.
    playButton->SetActive(state != UIState::CONNECTING);
    title->SetText(isResult ? "The match is over" : "Zandrel");
    line->SetText(Hint(state));
}

// The connection states come first; the lobby and the ending screen both get the controls of the
// device.
const char* StartScreen::Hint(UIState state) const {
    if (state == UIState::CONNECTING) return "Your match begins …";
    if (state == UIState::FAILED_TO_CONNECT) return "The match could not be reached.";
    if (gameManager.services.device.IsMobile()) return "Walk with your left thumb, attack with the right one.";
    return "Walk with W A S D, attack with the mouse, dash with Shift.";
}

}  // namespace zandrel
