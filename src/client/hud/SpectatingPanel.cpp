/*
 * Shows whom a player watches who is no longer playing, and lets them step to the next or previous
 * one. Signals about the followed player and the start of watching keep the panel current. A click
 * goes to the local server in an offline match and otherwise as an event to the game server; the
 * name changes when the followed player does.
 */
#include "client/hud/SpectatingPanel.h"

#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/hud/DeathUIManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "protocol/events/FollowNextPlayerEvent.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

bool SpectatingPanel::IsShownIn(UIState state) const {
    return IsSpectator() || (state == UIState::DEATH && death.Watches());
}

void SpectatingPanel::OnCreated() {
    // Must come first, as the handlers below write to the texts and buttons it makes.
    Build();
    followedPlayer = gameManager.PlayerToFollowChangedEvent.Subscribe([this] { UpdateWatchingState(); });
    // Watching can begin while the state stays DEATH, so the panel has to ask again whether it is
    // shown.
    watching = death.WatchingStarted.Subscribe([this] { Refresh(); });
}

void SpectatingPanel::UpdateWatchingState() {
    const PlayerHandler* watched = gameManager.playerBeingFollowed;
    // Following oneself counts as watching nobody and leaves the name empty.
    const bool watchesOther = watched && watched != gameManager.localPlayer;
    watchingText->SetText(watchesOther ? gameManager.GetPlayerNameFromID(watched->ServerObjectID()) : std::string());
    spectateNextButton->SetActive(IsSpectateOptionEnabled());
    spectatePrevButton->SetActive(IsSpectateOptionEnabled());
}

bool SpectatingPanel::IsSpectateOptionEnabled() const {
    if (gameManager.offlineMode) return true;  // bots have no secrets
    return Shared().CanUseFollowNextPlayer(gameManager.gameServerManager->OwnsPrivateRoom());
}

void SpectatingPanel::OnSpectateButtonClicked(bool forward) {
    if (gameManager.offlineMode) {
        gameManager.localServerManager->FollowNextAIPlayer(forward);
    } else if (gameManager.localPlayer) {
        gameManager.localPlayer->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(
            FollowNextPlayerEvent{.direction = forward ? std::uint8_t{1} : std::uint8_t{0}});
    }
}

}  // namespace zandrel
