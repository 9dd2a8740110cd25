// The screens of friends and alliances, as others open them.

#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/SocialUIViewNEW.h"
#include "client/people/TeamStart.h"
#include "core/LoggerBase.h"
#include "core/Ref.h"

namespace zandrel {

void AllianceManager::Load(AllianceType type) {
    // For a team only its data is asked for, and no screen is opened.
    if (type == AllianceType::TEAM) return AllianceGetMyData(type);
    // A warning about the ready state ends the call before any screen is pushed.
    if (gameManager.people->teamStart->WarnAboutReadyState()) return;
    LobbyUIManager& lobby = *gameManager.lobbyUIManager;
    lobby.PushUI(OverlayState::TEAM);
    auto* view = lobby.GetUIController<SocialUIViewNEW>();
    if (!view) return;
    // Every type that gets here and is not ALLIANCE leads to the friends.
    type == AllianceType::ALLIANCE ? view->ShowAlliances() : view->ShowFriends();
}

Routine AllianceManager::TestSocialUI() {
    const Ref<SocialUIViewNEW> view = gameManager.lobbyUIManager->GetUIController<SocialUIViewNEW>();
    if (!view || !view->IsActive()) {
        Log().Warn("TestSocialUI: UI not open (not logged in?)");
        co_return;
    }
    co_await Seconds(10);
    // The view is tested again after each wait, as it may have been destroyed in the meantime.
    if (view) view->ShowAlliances();
    co_await Seconds(2);
    if (view) view->OnBackButtonClicked();
}

}  // namespace zandrel
