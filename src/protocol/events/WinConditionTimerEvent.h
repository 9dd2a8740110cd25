#pragma once

#include <cstdint>

namespace zandrel {

/// The countdown of a player who is about to win by holding gold.
struct WinConditionTimerEvent {
    std::uint16_t playerID = 0;  // 0 cancels the countdown
    float endTime = 0;

    static void Describe(auto& fields, auto& event) {
        fields("playerID", event.playerID);
        fields("endTime", event.endTime);
    }
};

}  // namespace zandrel
