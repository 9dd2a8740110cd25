#include "client/account/NicknameFirst.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/SocialUIViewNEW.h"
#include "client/people/TeamPanel.h"

namespace zandrel {

namespace {

/// At home: how many wait for an answer.
void ShowCount(GameManager& hub) {
    const AllianceManager& alliances = *People::Of(hub).allianceManager;
    const int count =
        alliances.CountWaiting(AllianceType::FRIENDS_LIST) + alliances.CountWaiting(AllianceType::ALLIANCE);
    hub.lobbyUIManager->SetBadge(OverlayState::TEAM, count > 0 ? std::to_string(count) : "");
}

}  // namespace

void ComposeSocial(GameManager& hub) {
    hub.lobbyUIManager->AddPanel({OverlayState::TEAM, SocialUIViewNEW::LOOK});
    hub.lobbyUIManager->AddPanel({OverlayState::MATCH_TEAM, TeamPanel::LOOK});  // for developers
    hub.lobbyUIManager->AddOpener(OverlayState::TEAM, [&hub] {
        // Friends find each other by their names, and some of what they do together is not for children.
        WithNicknameAfterAge(hub, [&hub] { People::Of(hub).allianceManager->Load(AllianceType::FRIENDS_LIST); });
    });
    hub.Make<Subscription>(People::Of(hub).allianceManager->WaitingChanged.Subscribe([&hub] { ShowCount(hub); }));
}

}  // namespace zandrel
