// What everybody is told once in a match.

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/effects/PolishManager.h"
#include "client/player/PlayerHandler.h"
#include "client/player/PlayerNews.h"
#include "client/ui/Confetti.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "schema/Names.h"

namespace zandrel {

void PolishManager::ShowTwoRemainIfNecessary() {
    // Without a watched player the flag stays unset, so a later call can still make the
    // announcement. That two remain is for the caller to know.
    if (shownTwoRemainThisMatch || !gameManager.GetPlayerBeingWatched()) return;
    shownTwoRemainThisMatch = true;
    gameManager.playerNews->AnnouncementShown.Raise(Translate(object, "InGame/TwoRemainAnnouncedMessage"), "");
}

void PolishManager::ShowWinnerIfNecessary() {
    constexpr std::size_t MOST_WINNERS = 3;
    const std::vector<int> winners = GetWinnerIDs();
    // Nobody, or more than three, is not announced, and the flag stays unset, so a later call
    // looks again.
    if (shownWinnerThisMatch || winners.empty() || winners.size() > MOST_WINNERS) return;
    shownWinnerThisMatch = true;
    gameManager.clientMapPoisonManager->Stop();
    std::string names;
    for (const int id : winners) {
        // The separator comes only before the second and later names, as in "A & B & C". A winner
        // without a player object is still named, only not animated.
        names += (names.empty() ? "" : " & ") + gameManager.GetPlayerNameFromID(id);
        if (PlayerHandler* winner = gameManager.GetPlayer(id)) winner->PlayWinAnimation();
    }
    const bool isWarmUp = Shared().IsWaitingGame();
    const PlayerHandler* own = gameManager.localPlayer;
    // Looks through the whole list, so each listed member of a winning team gets confetti, not
    // just the leader. A warm-up has no victory.
    const bool hasWon = !isWarmUp && own && std::ranges::find(winners, own->ServerObjectID()) != winners.end();
    if (hasWon) Confetti::Throw(gameManager.uiManager->Layer(ScreenLayer::BACKDROP));
    // Warm-up goes before victory. Winning changes only the title; the message with the names is
    // the same for everybody.
    gameManager.playerNews->AnnouncementShown.Raise(
        Translate(object, isWarmUp ? "InGame/WarmUpOverTitle"
                          : hasWon ? "InGame/VictoryTitle"
                                   : "InGame/WinnersAnnouncedTitle"),
        Translate(object, isWarmUp ? "InGame/WarmUpOverMessage" : "InGame/WinnersAnnouncedMessage",
                  {{"winnerNames", names}}));
}

/// The leader, or the leader's whole team.
std::vector<int> PolishManager::GetWinnerIDs() const {
    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const auto scores = board.GetSortedScores();
    if (scores.empty()) {
        Log().Warn("ClientLeaderBoardManager GetWinnerIDs winnerScore is null in solo game mode {0}",
                   NameOf(Shared().currentGameMode));
        return {};
    }
    // The first score is taken as the best, so this relies on the board's order.
    const int leader = scores.front().playerID;
    // Somebody can carry the most gold, and still be of another team than the one that has the most.
    const int team =
        Shared().ShouldScoresBeGoldCarried() ? board.GetWinningTeamId() : board.GetPlayerTeam(scores.front().playerID);
    // Players on their own win alone.
    if (Shared().teamSize < 2 || team == SharedGameManager::NO_TEAM_ID) return {leader};
    // In order of score. Where carried gold decides, the leader may be missing: if 4 carries the
    // most but the team of 7 and 9 has the most, the result is 7 and 9.
    std::vector<int> winners;
    for (const auto& score : scores) {
        if (board.GetPlayerTeam(score.playerID) == team) winners.push_back(score.playerID);
    }
    return winners;
}

}  // namespace zandrel
