#pragma once

namespace zandrel {

/// What fills the screen.
enum class UIState {
    LOBBY = 0,
    PLAYING = 1,
    CONNECTING = 2,
    DEATH = 3,
    DEMO_MODE = 4,
    WAITING_AREA = 5,
    ENDING_SCREEN = 6,
    FAILED_TO_CONNECT = 7,
    CHOOSING_SPAWN = 8,
};

/// The panel that lies over all of it.
enum class OverlayState {
    UNDEFINED = -1,  // before the first change
    NONE = 0,
    OPEN_CHEST = 1,
    OPTIONS = 2,
    SHOP = 3,
    TEAM = 4,
    ROUND_END = 5,
    HELP = 6,
    LOADING = 7,
    FEEDBACK = 8,
    CHARACTERS = 9,
    ABILITIES = 10,
    RANKINGS = 11,
    NEWS = 12,
    MEDAL_ROAD = 13,
    BATTLE_PASS = 14,
    QUESTS = 15,
    CHAT = 16,
};

}  // namespace zandrel
