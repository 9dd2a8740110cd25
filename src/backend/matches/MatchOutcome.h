#pragma once

#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

// How a player has done, as medals, keys and quests all ask it.

/// Gone while the match was open. Deeds count all the same, but no place does.
inline bool HasLeftEarly(const PlayerMatchResult& result) {
    return result.leftMatchEarly != 0;
}

/// The waves of a defense that were won while the player took part: from the first one to before the end.
struct WonWaves {
    int first = 0;
    int end = 0;
    bool Contains(int wave) const { return first <= wave && wave < end; }
};
WonWaves WavesWonIn(const PlayerMatchResult& result);

/// What somebody did before going away and coming back.
void AddDeeds(PlayerMatchResult& result, const PlayerMatchResult& earlier);

/// In a defense: the last wave; elsewhere by the rank of the player or the side.
bool IsWon(const PlayerMatchResult& result);
/// Whoever defends to a victory has done so, too.
bool IsInUpperHalf(const PlayerMatchResult& result);

}  // namespace zandrel
