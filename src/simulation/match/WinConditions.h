#pragma once

#include <cstdint>
#include <string>

#include "simulation/runtime/ServerManager.h"

namespace zandrel {

/// Ends a match that is won or whose time is up.
class WinConditions : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// For every match, and for every map within it.
    void ResetState() { pendingEnd = {}; }
    /// Once a second, and whenever a death or a fallen tower may have decided the match.
    void CheckForWinCondition();
    void CheckForRoyaleWinCondition();
    /// Whether nobody who goes now can change or lose anything by it.
    bool IsDecided() const;
    /// The winners are named, and the end of the royale waits for its time.
    bool IsRoyaleWon() const;

private:
    /// An end that waits for its time.
    struct PendingEnd {
        float time = 0;                   // 0: none
        std::uint16_t leadingPlayer = 0;  // the one who holds enough gold; 0: nobody
    };

    bool IsRoyaleDecided() const;
    void CheckForRvBWinCondition();
    void CheckForGoldWinCondition();
    void CheckForTimerEndCondition();
    void NameWinners();
    void EndMatchWhenResultsReturned(const std::string& modeName, bool alsoOfSpectators);
    void EndMatch();

    PendingEnd pendingEnd;
};

}  // namespace zandrel
