#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "protocol/NetworkRoomMode.h"

namespace zandrel {

/// What can be played: a mode, how many play together, and the stage of a defense.
struct ModeInformation {
    /// In a defense all players are one team, however many there are.
    static constexpr int EVERYBODY = 40;

    ModeInformation() = default;
    /// At least one plays it.
    ModeInformation(NetworkRoomMode mode, int size = 1, std::string stage = {})
        : roomMode(mode), teamSize(std::max(1, size)), stageId(std::move(stage)) {}

    NetworkRoomMode roomMode = NetworkRoomMode::UNINITIALIZED;
    int teamSize = 0;
    std::string stageId;

    /// Empty for all modes but the defense, whatever is stored with them.
    std::string EffectiveStageId() const { return roomMode == NetworkRoomMode::DEFENSE ? stageId : ""; }

    /// As it is stored, such as "ROYALE_MODE:2:"; the mode may be a number, too. What cannot be read stays as it is
    /// above.
    static ModeInformation FromText(std::string_view text);
    std::string ToText() const;

    bool operator==(const ModeInformation& other) const = default;
};

/// `UNINITIALIZED` for a name that no mode has.
NetworkRoomMode RoomModeFromName(std::string_view name);

}  // namespace zandrel
