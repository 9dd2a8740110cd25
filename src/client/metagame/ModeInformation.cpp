#include "client/metagame/ModeInformation.h"

#include <algorithm>
#include <array>

#include "core/Format.h"
#include "core/Text.h"

namespace zandrel {

namespace {

constexpr std::array<std::string_view, 9> NAMES{"UNINITIALIZED",   "ROYALE_MODE",   "HOLD_THE_GOLD",
                                                "ROYALE_TRAINING", "GOLD_TRAINING", "DEFENSE",
                                                "TUTORIAL",        "RVB",           "WAR"};

}  // namespace

NetworkRoomMode RoomModeFromName(std::string_view name) {
    const auto found = std::find(NAMES.begin(), NAMES.end(), name);
    return found == NAMES.end() ? NetworkRoomMode::UNINITIALIZED : static_cast<NetworkRoomMode>(found - NAMES.begin());
}

ModeInformation ModeInformation::FromText(std::string_view text) {
    const auto parts = Split(text, ':');
    if (parts.size() < 3) return {};
    return {RoomModeFromName(parts[0]), ParseNumber<int>(parts[1]).value_or(0), std::string(parts[2])};
}

std::string ModeInformation::ToText() const {
    return Format("{0}:{1}:{2}", NAMES[static_cast<std::size_t>(roomMode) % NAMES.size()], teamSize, stageId);
}

}  // namespace zandrel
