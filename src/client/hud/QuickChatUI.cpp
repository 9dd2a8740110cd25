/*
 * Runs the quick chat panel: when it is shown, how Enter opens the text chat, and what happens
 * when a player asks to write. The button and the Enter key both end in OnTextChatButtonClicked,
 * which either opens the chat window or tells the player why not. Layout is redone when the chat
 * preference or the screen size changes, since both affect which controls are offered.
 */
#include "client/hud/QuickChatUI.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "client/hud/ChatUI.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/people/ChatManager.h"
#include "client/people/People.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/DialogManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Interface.h"

namespace zandrel {

bool QuickChatUI::IsShownIn(UIState state) const {
    return (state == UIState::PLAYING || state == UIState::WAITING_AREA) && !IsSpectator();
}

void QuickChatUI::OnCreated() {
    // Must come first, because LayOut works through the pointers that Build sets.
    Build();
    prefChanges = gameManager.playerPrefsManager->PlayerPrefChangedEvent.Subscribe([this](PlayerPrefKey key) {
        if (key == PlayerPrefKey::CHAT_DISABLED) LayOut();
    });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { LayOut(); });
}

// Who could write but for a name is told so when they try.
bool QuickChatUI::MayWrite() const {
    const ChatManager& chat = *gameManager.people->chatManager;
    return !chat.IsChatDisabled() || chat.LacksOnlyName();
}

/// Enter opens the window, too, but not with the press that has just sent something there, nor for who fights with it.
void QuickChatUI::OnFrame() {
    const KeyBindings& keys = gameManager.inputManager->Bindings();
    if (keys.IsBound(Key::RETURN) || keys.IsBound(Key::KEYPAD_ENTER)) return;
    const bool isFree = gameManager.dialogManager->CloseablesCount() == 0 && !scene.System<Interface>().Focus();
    // Free on this frame and on the one before: if Enter sends a message and closes the window,
    // `isFree` may already be true, but `wasFree` is still false, so that press opens nothing. The
    // next one does.
    if (scene.input.WentDown("Submit")) opensChat = isFree && wasFree;
    wasFree = isFree;
    // Opens on release, and only once per press, as the exchange clears the mark. A release while
    // something else has the keys opens nothing, and the next press sets the mark anew.
    if (isFree && scene.input.WentUp("Submit") && std::exchange(opensChat, false)) OnTextChatButtonClicked();
}

// Shown as chat text over the player's own head; without a local player or panel the message is
// dropped.
void QuickChatUI::TellPlayer(const char* textID) const {
    const PlayerHandler* own = gameManager.localPlayer;
    MovingObjectUI* panel = own ? gameManager.overheadPanels->FindPanel(own->ServerObjectID()) : nullptr;
    if (panel) panel->SetChatText(Translate(object, textID));
}

void QuickChatUI::OnTextChatButtonClicked() {
    sheet->Close();
    const ChatManager& chat = *gameManager.people->chatManager;
    if (chat.IsChatBanned()) return TellPlayer("Chat/Banned");
    // Asked before IsChatDisabled, since chat can count as disabled merely for want of a name, and
    // the silent return below would then hide the reason.
    if (chat.LacksOnlyName()) return TellPlayer("Chat/NoUsernameDisabled");
    if (chat.IsChatDisabled()) return;
    // Captures the dialog manager and not this panel, so the callback does not depend on the panel
    // when it runs.
    chat.OpenChat([&dialogs = *gameManager.dialogManager] { dialogs.Show(ChatUI::LOOK); });
}

}  // namespace zandrel
