#pragma once

#include <cstdint>

namespace zandrel {

/// Somebody who watches switches to another player.
struct FollowNextPlayerEvent {
    std::uint8_t direction = 0;  // 0 for the previous player, anything else for the next one

    static void Describe(auto& fields, auto& event) { fields("direction", event.direction); }
};

}  // namespace zandrel
