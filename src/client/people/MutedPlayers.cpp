/*
 * Changes who is muted in the account data and answers from that same data, so nothing is stored
 * here.
 */
#include "client/people/MutedPlayers.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"

namespace zandrel {

void MutedPlayers::Set(const std::string& playerId, const std::string& playerName, bool isMuted) {
    if (playerId.empty()) return;
    UserAccountData& account = gameManager.backendService->userAccountData;
    const bool changes = isMuted ? account.MutePlayer(playerId, playerName) : account.UnmutePlayer(playerId);
    // Muting somebody twice, or unmuting somebody who was not muted, ends here without a save, a
    // log entry or a signal. Listeners are told last, when `Contains` already gives the new
    // answer.
    if (!changes) return;
    gameManager.backendService->SavePlayerDataIfNecessary();  // it also keeps their messages away
    gameManager.customMetricsManager->LogEvent(isMuted ? "chat/mute_player" : "chat/unmute_player",
                                               EventParameters().Add("target_player_id", playerId), true);
    onUserMuteChanged.Raise();
}

bool MutedPlayers::Contains(const std::string& playerId) const {
    return gameManager.backendService->userAccountData.IsPlayerMuted(playerId);
}

}  // namespace zandrel
