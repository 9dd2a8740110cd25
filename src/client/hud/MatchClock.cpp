/*
 * Works out how many seconds a match still has, or none if it is not being played or its mode
 * shows no end.
 */
#include "client/hud/MatchClock.h"

#include <algorithm>

#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

bool HasVisibleEnd(const SharedGameManager& match) {
    const NetworkGameMode mode = match.currentGameMode;
    if (mode == NetworkGameMode::ENDLESS_MODE || mode == NetworkGameMode::ENDLESS_DRAGON_MODE) return false;
    // Where the last one alive wins, the poison ends the match.
    return !match.IsDefenseMode() && !match.IsTutorialMode() && !match.ShouldScoresBePlayerRankOnDeath();
}

}  // namespace

std::optional<float> SecondsLeftInMatch(const SharedGameManager& match, float now, float countdownEnd) {
    if (match.currentGameState != NetworkGameState::PLAYING || !HasVisibleEnd(match)) return {};
    // A running countdown replaces the regular end. At 100 with countdownEnd 110 this gives 10,
    // and from 110 on it stays 0.
    return std::max((countdownEnd > 0 ? countdownEnd : match.GameEndTime()) - now, 0.0F);
}

}  // namespace zandrel
