#pragma once

#include <string_view>

#include "engine/draw/Color.h"

namespace zandrel {

/// A colour for each player, by which the overlays tell neighbours apart. Ids below 1 are nobody's.
struct PlayerVariables {
    static constexpr Color GetColor(int playerId) { return playerId < 1 ? WHITE : PLAYER_COLORS[playerId % 4]; }
    static constexpr std::string_view GetColorName(int playerId) {
        return playerId < 1 ? "none" : PLAYER_COLOR_NAMES[playerId % 4];
    }

private:
    static constexpr Color PLAYER_COLORS[] = {
        {1, 0.9215686F, 0.01568628F, 1}, {1, 0, 0, 1}, {0, 1, 0, 1}, {0, 1, 1, 1}};
    static constexpr std::string_view PLAYER_COLOR_NAMES[] = {"yellow", "red", "green", "cyan"};
};

}  // namespace zandrel
