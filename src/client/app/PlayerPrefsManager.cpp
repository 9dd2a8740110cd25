/*
 * Reads and writes the player's settings by key, with a table that gives each key its stored name
 * and its default. The typed getters and setters lead into the templates Get and Set, which look
 * up the name and pick the matching store function by the type of the value. A missing value is
 * filled from the table and stored on the first read, so reading can write. Only Set raises
 * PlayerPrefChangedEvent. The constructor puts back the defaults when the stored version is
 * missing or old.
 */
#include "client/app/PlayerPrefsManager.h"

#include <string_view>
#include <variant>

#include "core/CompleteTable.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/input/Key.h"
#include "schema/Types.h"

namespace zandrel {
namespace {

/// Some names say something else than the key means. They stay, since players' settings are stored under them.
struct PrefRow {
    PlayerPrefKey key;
    // An empty name marks a key that cannot be stored: getters then return their fallback and
    // setters do nothing.
    std::string_view storedName;
    // The type held decides which getter finds the default. monostate means that there is none,
    // which differs from an empty text: that is a default like any other and gets stored.
    std::variant<std::monostate, int, float, std::string_view> value;
};

constexpr int NumberOf(Key key) {
    return static_cast<int>(key);
}

using enum PlayerPrefKey;
constexpr std::string_view EMPTY;
// The form of a literal picks the type: 0.25F is found by GetPrefFloat, whereas a plain 1 for a
// volume would be found by GetPrefInt alone. The characters '1' to '3' are held as int, '1' as 49
// in ASCII. INPUT_RMB_ACTION holds the number of a PlayerPrefKey, 10 for INPUT_DASH, and not that
// of a Key.
constexpr PrefRow ROWS[] = {
    {UNINITIALIZED, "", {}},
    {PLAYER_PREF_VERSION, "BRENNICK_PLAYER_PREF_VERSION", PlayerPrefsManager::PLAYER_PREF_VERSION_NUM},
    {SOUND_MUSIC_ENABLED, "sfxEnabled", 1},
    {MUSIC_VOLUME, "musicVolume", 0.25F},
    {SFX_VOLUME, "sfxVolume", 0.8F},
    {INPUT_UP, "upKey", NumberOf(Key::W)},
    {INPUT_RIGHT, "rightKey", NumberOf(Key::D)},
    {INPUT_DOWN, "downKey", NumberOf(Key::S)},
    {INPUT_LEFT, "leftKey", NumberOf(Key::A)},
    {INPUT_ATTACK, "attackKey", NumberOf(Key::SPACE)},
    {INPUT_DASH, "dashKey", NumberOf(Key::LEFT_SHIFT)},
    {INPUT_WALL, "wallKey", NumberOf(Key::R)},
    {INPUT_UNBUILD, "unbuildKey", NumberOf(Key::X)},
    {INPUT_ABILITY_1, "specialAttackKey", '1'},
    {INPUT_ABILITY_2, "buildTrapKey", '2'},
    {INPUT_ABILITY_3, "buildTurretKey", '3'},
    {INPUT_MAP_TOGGLE, "buildSpecialKey", NumberOf(Key::C)},
    {INPUT_MOUSE_FLIP, "mouseFlip", 0},
    {INPUT_RMB_ACTION, "rmbAction", static_cast<int>(INPUT_DASH)},
    {USER_NAME, "userName", EMPTY},
    {ALWAYS_DISPLAY_MINIMAP, "alwaysDisplayMinimap", 0},
    {SELECTED_CHARACTER, "selectedCharacter", static_cast<int>(ObjectType::WIZARD)},
    {SELECTED_ABILITY, "selectedAbility", static_cast<int>(AbilityType::RATS_NEST)},
    {BLACKLISTED_ROOMS, "blackListedRooms", EMPTY},
    {SELECTED_SKIN, "selectedSkin", 0},
    {SELECTED_PREFAB_SET, "selectedPrefabSet", 0},
    {JOYSTICK_DRAG_DIST_MULTIPLIER, "dashDragDistMultiplier", 1.5F},
    {LANGUAGE, "language", EMPTY},
    {VIBRATION, "vibration", 1},
    {ROOM_CODE_VISIBLE, "roomCodeVisible", 1},
    {PHOTON_REGION, "photonRegion", EMPTY},
    {ATT_PROMPT_ENABLED, "attPromptEnabled", 1},
    {DESIRED_MODE, "desiredMode", EMPTY},
    {HAS_SEEN_REWARDED_AD_WARNING, "hasSeenRewardedAdWarning", 0},
    {SEEN_SURVEY_DAY, "seenSurveyDay", 0},
    {STANDALONE_FIREBASE_PROJECTS_IN_USE, "standaloneFirebaseProjectsInUse", EMPTY},
    {SWEARS_THIS_SESSION, "swearsThisSession", 0},
    {HAD_FIRST_TIME_CHAT_WARNING, "hadFirstTimeChatWarning", 0},
    {CHAT_DISABLED, "chatDisabled", 0},
};
constexpr CompleteTable<ROWS, &PrefRow::key> PREFS;

// The store by the type of the value.
int Read(const PlayerPrefs& prefs, const std::string& name, int missing) {
    return prefs.GetInt(name, missing);
}
float Read(const PlayerPrefs& prefs, const std::string& name, float missing) {
    return prefs.GetFloat(name, missing);
}
std::string Read(const PlayerPrefs& prefs, const std::string& name, const std::string& missing) {
    return prefs.GetString(name, missing);
}
void Write(PlayerPrefs& prefs, const std::string& name, int value) {
    prefs.SetInt(name, value);
}
void Write(PlayerPrefs& prefs, const std::string& name, float value) {
    prefs.SetFloat(name, value);
}
void Write(PlayerPrefs& prefs, const std::string& name, const std::string& value) {
    prefs.SetString(name, value);
}

// The constant table holds texts as string_view, while callers use std::string; numbers have the
// same type in both. Get needs this to ask the variant for the right alternative.
template <class Value>
using InTable = std::conditional_t<std::is_same_v<Value, std::string>, std::string_view, Value>;

}  // namespace

PlayerPrefsManager::PlayerPrefsManager(Settings& settings, LoggerBase& log) : prefs(settings), logger(log) {
    // Asks the store directly, because GetPrefInt would fill in a missing version with the current
    // one and hide that nothing was stored. Missing reads as 0, so 0 and 1 reset and 2 stays. The
    // reset writes the version too, as it is a row of the table.
    if (prefs.GetInt(std::string(PREFS[PLAYER_PREF_VERSION].storedName)) <= 1) ResetPlayerPrefsToDefaults();
}

int PlayerPrefsManager::GetPrefInt(PlayerPrefKey key) {
    // -1 stands for a key without a stored name. A key that has a name but neither a stored value
    // nor an int default gives 0.
    return Get(key, "GetPrefInt", -1);
}
float PlayerPrefsManager::GetPrefFloat(PlayerPrefKey key) {
    return Get(key, "GetPrefFloat", -1.0F);
}
std::string PlayerPrefsManager::GetPrefString(PlayerPrefKey key) {
    return Get(key, "GetPrefString", std::string());
}

void PlayerPrefsManager::SetPrefInt(PlayerPrefKey key, int value) {
    Set(key, "SetPrefInt", value);
}
void PlayerPrefsManager::SetPrefFloat(PlayerPrefKey key, float value) {
    Set(key, "SetPrefFloat", value);
}
void PlayerPrefsManager::SetPrefString(PlayerPrefKey key, const std::string& value) {
    Set(key, "SetPrefString", value);
}

// Answers from the table alone: it neither looks at what the player has stored nor writes the
// default. For INPUT_UP it gives the number of W even after the player has chosen another key.
int PlayerPrefsManager::GetDefaultPrefInt(PlayerPrefKey key) const {
    if (StoredName(key, "GetDefaultPrefInt").empty()) return -1;
    if (const int* value = std::get_if<int>(&PREFS[key].value)) return *value;
    logger.Warn("PlayerPrefsManager GetDefaultPrefInt() no default value for {0}", NameOf(key));
    return 0;
}

bool PlayerPrefsManager::HasKey(PlayerPrefKey key) const {
    // Takes the name from the table and not from StoredName, so that merely asking logs no
    // warning. The answer can turn from false to true through a read, since Get stores the
    // default.
    const std::string_view name = PREFS[key].storedName;
    return !name.empty() && prefs.HasKey(std::string(name));
}

void PlayerPrefsManager::ResetPlayerPrefsToDefaults() {
    for (const PrefRow& row : ROWS) {
        // A row holds one alternative, so at most one of the three conditions applies; a row
        // without a default is passed over and keeps what is stored. Each value goes through its
        // setter and raises the change event. Names outside the table are not touched.
        if (const int* number = std::get_if<int>(&row.value)) SetPrefInt(row.key, *number);
        if (const float* number = std::get_if<float>(&row.value)) SetPrefFloat(row.key, *number);
        if (const auto* text = std::get_if<std::string_view>(&row.value)) SetPrefString(row.key, std::string(*text));
    }
}

template <class Value>
Value PlayerPrefsManager::Get(PlayerPrefKey key, const char* operation, Value unknown) {
    const std::string name = StoredName(key, operation);
    if (name.empty()) return unknown;
    // A stored value wins over the table. Value() serves here to select the overload of Read.
    if (prefs.HasKey(name)) return Read(prefs, name, Value());
    if (const auto* value = std::get_if<InTable<Value>>(&PREFS[key].value)) {
        // A missing MUSIC_VOLUME is stored as 0.25 and returned. From then on it counts as stored,
        // so a new default in the table no longer reaches this player. Write is called directly,
        // which keeps a mere read from raising the change event.
        Write(prefs, name, Value(*value));
        return Value(*value);
    }
    // Reached when the table has no default of the type asked for, as with GetPrefInt on a float
    // key that is not stored yet. Nothing is written then.
    logger.Warn("PlayerPrefsManager {0}() no default value for {1}", operation, NameOf(key));
    return Value();
}

template <class Value>
void PlayerPrefsManager::Set(PlayerPrefKey key, const char* operation, const Value& value) {
    const std::string name = StoredName(key, operation);
    if (name.empty()) return;
    Write(prefs, name, value);
    // Comes after the write, so a listener that reads the key gets the new value. It is raised
    // even when the value is the same as before.
    PlayerPrefChangedEvent.Raise(key);
}

// Returns an empty text for a key without a name, and callers have to stop on it. The operation is
// passed along so that the warning names the public method that was called.
std::string PlayerPrefsManager::StoredName(PlayerPrefKey key, const char* operation) const {
    const std::string_view name = PREFS[key].storedName;
    if (name.empty()) {
        logger.Warn("PlayerPrefsManager {0}() prefKeyDictionary doesn't contain a key for {1}", operation, NameOf(key));
    }
    return std::string(name);
}

}  // namespace zandrel
