/*
 * Puts the lobby together on the hub: managers first, then the panels under the layers of the UI
 * manager. Parts find each other through pointers on the hub, so a pointer has to be set before
 * another part's constructor or handler reads it. Every panel gets a named child object of its
 * own.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/ContentDownloadUI.h"
#include "client/lobby/LoadingPanelController.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/NewsManager.h"
#include "client/lobby/PrivateRoomLinkManager.h"
#include "client/lobby/RoundEndManager_NEW.h"
#include "client/lobby/SingleMatches.h"
#include "client/people/AllianceNews.h"
#include "client/people/LobbyChat.h"
#include "client/people/People.h"
#include "client/people/SocialUIViewNEW.h"
#include "client/people/TeamInvitePanel_NEW.h"
#include "client/people/TeamStart.h"
#include "client/ui/UIManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeLobby(GameManager& hub) {
    hub.lobbyUIManager = hub.Make<LobbyUIManager>(hub);
    // Needs lobbyUIManager from the line above, because the constructor of LobbyModes already
    // calls FollowMode on it.
    hub.lobby->modes = hub.Make<LobbyModes>(hub);
    hub.lobby->privateRoomLinkManager = &hub.object.Add<PrivateRoomLinkManager>();
    hub.singleMatches = &hub.object.Add<SingleMatches>();
    hub.Make<NewsManager>(hub);
    hub.people->teamStart = &hub.object.Child("TeamStart").Add<TeamStart>();
    // The handler looks up lobbyUIManager when the event comes, and it holds the hub by reference,
    // so the hub must outlive teamStart.
    hub.people->teamStart->PlayReadyStateChangedEvent.Add([&hub] { hub.lobbyUIManager->prompts.ShowPostponed(); });
    hub.Make<LobbyChat>(hub);
    AddSocialView(hub);
    hub.people->allianceNews = hub.Make<AllianceNews>(hub);
    SceneObject& panels = hub.uiManager->Layer(ScreenLayer::PANELS);
    panels.Child("Lobby").Add<LobbyUIController_NEW>();
    panels.Child("RoundEnd").Add<RoundEndManager_NEW>();
    panels.Child("Loading").Add<LoadingPanelController>();
    panels.Child("Download").Add<ContentDownloadUI>();
    SceneObject& invitation = hub.uiManager->Layer(ScreenLayer::DIALOGS).Child("Invitation");
    invitation.MakeFirstSibling();  // over all panels, and below the dialogs
    invitation.Add<TeamInvitePanel_NEW>();
}

}  // namespace zandrel
