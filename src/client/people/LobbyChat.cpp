/*
 * Puts the chat panel into the lobby and decides whether it is offered. The constructor registers
 * panel and opener, then follows account data, user name and preferences, each of which leads to
 * the same refresh. A click is checked anew before the panel is pushed.
 */
#include "client/people/LobbyChat.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/ChatManager.h"
#include "client/people/ChatPanelController.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Template.h"

namespace zandrel {

LobbyChat::LobbyChat(GameManager& hub) : ClientManager(hub) {
    // Made with the lobby, it counts what is unread before it was ever opened.
    hub.lobbyUIManager->AddPanel({.overlayState = OverlayState::CHAT,
                                  .panelTemplate = ChatPanelController::LOOK,
                                  .destroyOnPop = false,
                                  .initOnLobbyInit = true});
    hub.lobbyUIManager->AddOpener(OverlayState::CHAT, [this] { OnChatButtonClicked(); });
    // Takes any arguments, so one lambda serves three events that may carry different ones.
    const auto refresh = [this](const auto&...) { RefreshChatButtonVisibility(); };
    news.push_back(hub.backendService->UserDataLoaded.Subscribe(refresh));
    news.push_back(hub.backendService->onUserNameChanged.Subscribe(refresh));
    news.push_back(hub.playerPrefsManager->PlayerPrefChangedEvent.Subscribe(refresh));
    // Sets the first state, since no event has to come soon.
    RefreshChatButtonVisibility();
}

/// Whoever has just switched the chat off is led out of it.
void LobbyChat::RefreshChatButtonVisibility() const {
    const bool isOffered = !gameManager.people->chatManager->IsChatDisabled();
    gameManager.lobbyUIManager->SetOffered(OverlayState::CHAT, isOffered);
    if (!isOffered && gameManager.uiManager->overlayState == OverlayState::CHAT) gameManager.lobbyUIManager->PopUI();
}

/// A button that cannot be seen keeps nobody out.
void LobbyChat::OnChatButtonClicked() const {
    const ChatManager& chat = *gameManager.people->chatManager;
    const bool isBanned = chat.IsChatBanned();
    // A ban is named before a missing name if both apply. Chat that is disabled for another reason
    // ends the click silently below.
    if (isBanned || chat.LacksOnlyName())
        return gameManager.dialogManager->Tell("Generic/Error", isBanned ? "Chat/Banned" : "Chat/NoUsernameDisabled");
    if (chat.IsChatDisabled()) return;
    // The panel is pushed only when OpenChat calls back.
    chat.OpenChat([&lobby = *gameManager.lobbyUIManager] { lobby.PushUI(OverlayState::CHAT); });
}

}  // namespace zandrel
