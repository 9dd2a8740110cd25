#pragma once

#include <optional>

namespace zandrel {

class SharedGameManager;

/// The seconds until the match ends, or until somebody wins it at `countdownEnd` (0: nobody is about to). None where
/// the players are not to see an end coming.
std::optional<float> SecondsLeftInMatch(const SharedGameManager& match, float now, float countdownEnd);

}  // namespace zandrel
