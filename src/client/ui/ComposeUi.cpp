/*
 * Hangs the interface, the dialogs and the sound for entering a match onto the hub; the UIManager
 * comes first, as the dialogs live in one of its layers.
 */
#include "client/app/AudioManager.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIState.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeUi(GameManager& hub) {
    hub.uiManager = &hub.object.Child("Interface").Add<UIManager>();
    SceneObject& dialogs = hub.uiManager->Layer(ScreenLayer::DIALOGS).Child("Dialogs");
    hub.dialogManager = &dialogs.Add<DialogManager>();
    hub.exitGamePanelManager = &dialogs.Add<ExitGamePanelManager>();
    // The hub is held by reference, and audioManager is read only when the state changes.
    hub.uiManager->UIStateChangedEvent.Add([&hub](UIState, UIState now) {
        const bool isMatch = now == UIState::PLAYING || now == UIState::CHOOSING_SPAWN;
        if (isMatch) hub.audioManager->PlaySound(SoundType::ENTER_GAME);
    });
}

}  // namespace zandrel
