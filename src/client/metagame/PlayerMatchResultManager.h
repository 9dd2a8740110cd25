#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "protocol/events/PlayerMatchResult.h"

namespace zandrel {

/// How the player has done in the last match. The result comes as soon as the player is out, and is kept until the next
/// match.
class PlayerMatchResultManager final : public ClientManager {
public:
    explicit PlayerMatchResultManager(GameManager& hub);

    /// None while it is not known.
    std::optional<PlayerMatchResult> rewardsPMRForLastMatch;
    Signal<const PlayerMatchResult&> PMRReceivedEvent;

    void OnPMRReceived(const PlayerMatchResult& result);

private:
    Subscription serverEvents;
    Subscription gameStates;
};

}  // namespace zandrel
