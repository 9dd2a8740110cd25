#pragma once

#include <string>

#include "client/app/PlayerPrefKey.h"
#include "client/app/PlayerPrefs.h"
#include "core/Signal.h"

namespace zandrel {

class LoggerBase;

/// The settings of the game by key, each with its default. A default is stored when it is first read. Settings of a
/// version before the current one are reset when this is made.
class PlayerPrefsManager {
public:
    static constexpr int PLAYER_PREF_VERSION_NUM = 2;

    PlayerPrefsManager(Settings& settings, LoggerBase& log);

    // A key that is read with the wrong type is logged and gives 0 or an empty text.
    int GetPrefInt(PlayerPrefKey key);
    float GetPrefFloat(PlayerPrefKey key);
    std::string GetPrefString(PlayerPrefKey key);

    void SetPrefInt(PlayerPrefKey key, int value);
    void SetPrefFloat(PlayerPrefKey key, float value);
    void SetPrefString(PlayerPrefKey key, const std::string& value);

    int GetDefaultPrefInt(PlayerPrefKey key) const;
    bool HasKey(PlayerPrefKey key) const;
    void ResetPlayerPrefsToDefaults();

    /// Raised after a value was set, never by reading.
    Signal<PlayerPrefKey> PlayerPrefChangedEvent;

    /// For settings without a key of their own.
    PlayerPrefs prefs;

private:
    template <class Value>
    Value Get(PlayerPrefKey key, const char* operation, Value unknown);
    template <class Value>
    void Set(PlayerPrefKey key, const char* operation, const Value& value);
    /// Empty, and logged, for what is no key.
    std::string StoredName(PlayerPrefKey key, const char* operation) const;

    LoggerBase& logger;
};

}  // namespace zandrel
