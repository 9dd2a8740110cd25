#include "client/lobby/StartScreen.h"

#include "client/app/GameManager.h"
#include "client/ui/UIManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

void StartScreen::OnCreated() {
    object.Add<Canvas>().SetLayer("Projectiles");
    panel = &AddPanel(object, {460, 300}).object;
    SceneObject& column = AddColumn(*panel).object;
    title = &AddTitle(column, "Zandrel");
    line = &AddLabel(column, "");
    Button& play = AddButton(column, "Play", style::MAIN_BUTTON);
    playButton = &play.object;
    play.Clicked.Add([this] {
        if (gameManager.gameState == GameState::LOBBY) {
            gameManager.ConnectForPlay();
        } else {
            gameManager.LeaveGame();
        }
    });
    stateChanges = gameManager.uiManager->UIStateChangedEvent.Subscribe([this](UIState, UIState now) { Show(now); });
    Show(gameManager.uiManager->uiState);
}

void StartScreen::OnFrame() {
    const bool isInMatch = gameManager.gameState != GameState::LOBBY;
    if (isInMatch && scene.input.WentDown(Key::ESCAPE)) gameManager.LeaveGame();
}

void StartScreen::Show(UIState state) {
    const bool isResult = state == UIState::ENDING_SCREEN;
    const bool isShown =
        isResult || state == UIState::LOBBY || state == UIState::CONNECTING || state == UIState::FAILED_TO_CONNECT;
    panel->SetActive(isShown);
    playButton->SetActive(state != UIState::CONNECTING);
    title->SetText(isResult ? "The match is over" : "Zandrel");
    line->SetText(state == UIState::CONNECTING ? "Your match begins …" : "");
}

}  // namespace zandrel
