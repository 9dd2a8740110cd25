/*
 * Hands the number of unread messages from the chat's panel to the badge in the lobby.
 */
#include "client/people/TotalNewChatMessagesBadge.h"

#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/ChatPanelController.h"
#include "client/ui/CountBadge.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void TotalNewChatMessagesBadge::OnCreated() {
    auto& panel = object.Get<ChatPanelController>();
    panel.TotalNewMessagesCountChanged.Add(
        [this](int count) { gameManager.lobbyUIManager->SetBadge(OverlayState::CHAT, CountText(count)); });
    // Must follow the subscription, or a count raised here would be missed.
    panel.UpdateTotalUnreadMessageCount();
}

}  // namespace zandrel
