/*
 * Lays out a row with an options button and a tray of further buttons for sound, full screen and
 * leaving. The options button switches the tray on and off, and the others pass their clicks on to
 * the managers or to ToggleFullscreen. The sound icon is kept so that it can be changed later.
 */
#include "client/app/AudioManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/hud/TopLeftPanelUI.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/ScreenLooks.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

void TopLeftPanelUI::Build() {
    object.Add<RowLayout>(8);
    // The handler reads optionsTray when it is clicked, so it may be added before the tray exists.
    AddIconButton(object, "icons/options").Clicked.Add([this] { optionsTray->SetActive(!optionsTray->IsActive()); });

    optionsTray = &object.Child("Options");
    optionsTray->Add<RowLayout>(8);
    Button& sound = AddIconButton(*optionsTray, "icons/sound");
    sound.Clicked.Add([this] { gameManager.audioManager->OnLobbyMuteButton(); });
    soundIcon = sound.object.FindChild("Icon")->Find<Image>();
    if (!gameManager.services.device.IsMobile()) {
        AddIconButton(*optionsTray, "icons/full-screen").Clicked.Add([this] { ToggleFullscreen(); });
    }
    AddIconButton(*optionsTray, "icons/leave").Clicked.Add([this] {
        gameManager.exitGamePanelManager->ShowQuitDialogIfPossible();
    });
}

}  // namespace zandrel
