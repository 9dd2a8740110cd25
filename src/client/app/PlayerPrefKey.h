#pragma once

namespace zandrel {

/// What a player can set, or has done once. Names and defaults stand in PlayerPrefsManager.cpp.
enum class PlayerPrefKey {
    UNINITIALIZED = 0,
    PLAYER_PREF_VERSION = 1,
    SOUND_MUSIC_ENABLED = 2,  // both: sounds and music
    MUSIC_VOLUME = 3,
    SFX_VOLUME = 4,
    INPUT_UP = 5,  // the keys up to INPUT_MAP_TOGGLE hold numbers of `Key`
    INPUT_RIGHT = 6,
    INPUT_DOWN = 7,
    INPUT_LEFT = 8,
    INPUT_ATTACK = 9,
    INPUT_DASH = 10,
    INPUT_WALL = 11,
    INPUT_UNBUILD = 12,
    INPUT_ABILITY_1 = 13,
    INPUT_ABILITY_2 = 14,
    INPUT_ABILITY_3 = 15,
    INPUT_MAP_TOGGLE = 16,
    INPUT_MOUSE_FLIP = 17,  // 1 exchanges the buttons of the mouse
    INPUT_RMB_ACTION = 18,  // the key above whose action the right button has
    USER_NAME = 19,
    ALWAYS_DISPLAY_MINIMAP = 20,
    SELECTED_CHARACTER = 21,
    SELECTED_ABILITY = 22,
    BLACKLISTED_ROOMS = 23,
    SELECTED_SKIN = 24,
    SELECTED_PREFAB_SET = 25,
    JOYSTICK_DRAG_DIST_MULTIPLIER = 26,
    LANGUAGE = 27,  // empty: not chosen yet
    VIBRATION = 28,
    ROOM_CODE_VISIBLE = 29,
    PHOTON_REGION = 30,  // empty: the nearest
    ATT_PROMPT_ENABLED = 31,
    DESIRED_MODE = 32,
    HAS_SEEN_REWARDED_AD_WARNING = 33,
    SEEN_SURVEY_DAY = 34,
    STANDALONE_FIREBASE_PROJECTS_IN_USE = 35,
    SWEARS_THIS_SESSION = 36,
    HAD_FIRST_TIME_CHAT_WARNING = 37,
    CHAT_DISABLED = 38,
};

}  // namespace zandrel
