/*
 * Turns a playable mode into the colon-separated text it is stored as and back, accepting the mode
 * by name or number.
 */
#include "client/metagame/ModeInformation.h"

#include <cstdint>

#include "core/Format.h"
#include "core/Names.h"
#include "core/Text.h"

namespace zandrel {

NetworkRoomMode RoomModeFromName(std::string_view name) {
    return FromName<NetworkRoomMode>(name).value_or(NetworkRoomMode::UNINITIALIZED);
}

ModeInformation ModeInformation::FromText(std::string_view text) {
    ModeInformation read;
    const auto parts = Split(text, ':');
    if (parts.size() < 3) return read;
    const auto number = ParseNumber<std::int32_t>(parts[0]);
    const NetworkRoomMode mode = number ? static_cast<NetworkRoomMode>(*number) : RoomModeFromName(parts[0]);
    // A number that belongs to no named mode leaves the mode uninitialized, yet team size and
    // stage are still taken over.
    if (!NameOf(mode).empty()) read.roomMode = mode;
    read.teamSize = ParseNumber<int>(parts[1]).value_or(0);
    read.stageId = parts[2];
    return read;
}

std::string ModeInformation::ToText() const {
    return Format("{0}:{1}:{2}", NameOf(roomMode), teamSize, stageId);
}

}  // namespace zandrel
