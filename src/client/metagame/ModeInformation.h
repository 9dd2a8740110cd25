#pragma once

#include <string>
#include <string_view>

#include "protocol/NetworkRoomMode.h"

namespace zandrel {

/// What can be played: a mode, how many play together, and the stage of a defense.
struct ModeInformation {
    /// In a defense all players are one team, however many there are.
    static constexpr int EVERYBODY = 40;

    NetworkRoomMode roomMode = NetworkRoomMode::UNINITIALIZED;
    int teamSize = 0;
    std::string stageId;

    /// As it is stored, such as "ROYALE_MODE:2:". What cannot be read stays as it is above.
    static ModeInformation FromText(std::string_view text);
    std::string ToText() const;

    bool operator==(const ModeInformation& other) const = default;
};

/// `UNINITIALIZED` for a name that no mode has.
NetworkRoomMode RoomModeFromName(std::string_view name);

}  // namespace zandrel
