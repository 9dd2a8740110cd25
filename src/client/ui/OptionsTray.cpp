/*
 * A row of icon buttons for settings, sound, full screen and leaving, which hands the real work to
 * the managers. The buttons are built once; after that, events from the audio and screen managers
 * only change how they look. Build has to come first, because showing the mute state needs the
 * sound icon and fitting the screen needs the children.
 */
#include "client/ui/OptionsTray.h"

#include "client/app/AudioManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/ExitGamePanelManager.h"
#include "client/ui/ScreenLooks.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

void OptionsTray::OnCreated() {
    Build();
    muteChanges =
        gameManager.audioManager->MuteStateChangedEvent.Subscribe([this](bool isMuted) { ShowMuteState(isMuted); });
    // The event reports only changes, so the present state is fetched once.
    ShowMuteState(gameManager.audioManager->IsMuted());
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { FitScreen(); });
    FitScreen();
}

/// A phone has room for one button that a thumb hits. The settings behind it have a switch for the sound.
void OptionsTray::FitScreen() {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    // Starts at 1 because the settings button is the first child. Whatever Build adds before it
    // would stay visible on small screens in its place.
    for (std::size_t place = 1; place < object.Children().size(); ++place)
        object.Children()[place]->SetActive(!isSmall);
}

void OptionsTray::Build() {
    object.Add<RowLayout>(10);
    AddIconButton(object, "icons/options").Clicked.Add([this] {
        const bool isInLobby = gameManager.gameState == GameState::LOBBY;
        // The ready state matters only in the lobby. If the warning applies, the dialog does not
        // open.
        if (isInLobby && gameManager.people->teamStart->WarnAboutReadyState()) return;
        ShowSettingsDialog(gameManager);
    });
    Button& sound = AddIconButton(object, "icons/sound");
    sound.Clicked.Add([this] { gameManager.audioManager->OnLobbyMuteButton(); });
    soundIcon = sound.object.FindChild("Icon")->Find<Image>();
    // Mobile devices get no such button, so the number of children varies and FitScreen goes by
    // the actual count.
    if (!gameManager.services.device.IsMobile()) {
        AddIconButton(object, "icons/full-screen").Clicked.Add([this] { ToggleFullscreen(); });
    }
    AddIconButton(object, "icons/leave").Clicked.Add([this] {
        gameManager.exitGamePanelManager->ShowQuitDialogIfPossible();
    });
}

void OptionsTray::ShowMuteState(bool isMuted) {
    // Muted is shown by a faint icon; the button itself can still be pressed.
    soundIcon->color.a = isMuted ? 0.35F : 1;
}

void OptionsTray::ToggleFullscreen() {
    gameManager.screenManager->OnFullscreenToggleChanged(!gameManager.screenManager->IsFullscreen());
}

}  // namespace zandrel
