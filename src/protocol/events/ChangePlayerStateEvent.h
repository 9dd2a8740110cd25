#pragma once

#include <cstdint>

#include "protocol/events/PlayerState.h"

namespace zandrel {

/// A player's life state changes. From a client: only the spawn position that the player picked.
struct ChangePlayerStateEvent {
    std::uint16_t serverObjectID = 0;
    PlayerState state = PlayerState::UNINITIALIZED;
    float xPosition = 0;  // for CHOOSING_SPAWN the spawn position chosen for the player
    float yPosition = 0;
    float serverTimeForChange = 0;  // for CHOOSING_SPAWN the time at which the player will spawn

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("state", event.state);
        fields("xPosition", event.xPosition);
        fields("yPosition", event.yPosition);
        fields("serverTimeForChange", event.serverTimeForChange);
    }
};

}  // namespace zandrel
