#pragma once

#include "protocol/NetworkRoomMode.h"

namespace zandrel {

/// The sign that a mode has everywhere.
constexpr const char* PictureOfMode(NetworkRoomMode mode) {
    switch (mode) {
        case NetworkRoomMode::HOLD_THE_GOLD:
        case NetworkRoomMode::GOLD_TRAINING:
            return "icons/hold-the-gold";
        case NetworkRoomMode::DEFENSE:
            return "icons/defense";
        case NetworkRoomMode::RVB:
        case NetworkRoomMode::WAR:
            return "icons/red-vs-blue";
        default:
            return "icons/battle-royale";
    }
}

}  // namespace zandrel
