#pragma once

#include <cstdint>
#include <string>

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

/// Ends a match that is won or whose time is up.
class WinConditions : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// Whatever seemed to end the last match or mode ends this one no more.
    void ResetState() { pendingEnd = {}; }
    /// Once a second, and whenever a death or a fallen tower may have decided the match.
    void CheckForWinCondition();
    void CheckForRoyaleWinCondition();

private:
    /// An end that only time can still prevent.
    struct PendingEnd {
        float time = 0;                   // 0: none
        std::uint16_t leadingPlayer = 0;  // who holds enough gold
    };

    void CheckForRvBWinCondition();
    void CheckForGoldWinCondition();
    void CheckForTimerEndCondition();
    void NameWinners();
    void EndMatchWhenResultsReturned(const std::string& modeName, bool alsoOfSpectators);
    void EndMatch();

    PendingEnd pendingEnd;
};

}  // namespace zandrel
