/*
 * Shows whether one player is muted and switches that on a click, with the shared list of muted
 * players as the sole record of it.
 */
#include "client/people/ChatPanelMuteButton.h"

#include "client/app/GameManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"

namespace zandrel {

void ChatPanelMuteButton::OnCreated() {
    // Keeps the icon right when the same player is muted or unmuted elsewhere. ToggleMute relies
    // on this too, as it does not touch the icon itself.
    muteChanges = gameManager.people->mutedPlayers->onUserMuteChanged.Subscribe([this] { RefreshIcon(); });
}

void ChatPanelMuteButton::Init(const std::string& playerId, const std::string& playerName) {
    _playerId = playerId;
    _playerName = playerName;
    RefreshIcon();
}

void ChatPanelMuteButton::RefreshIcon() {
    const bool isMuted = gameManager.people->mutedPlayers->Contains(_playerId);
    icon->sprite = scene.sprites.Find(isMuted ? "icons/muted" : "icons/sound");
}

void ChatPanelMuteButton::ToggleMute() {
    MutedPlayers& muted = *gameManager.people->mutedPlayers;
    muted.Set(_playerId, _playerName, !muted.Contains(_playerId));
}

}  // namespace zandrel
