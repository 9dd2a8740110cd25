#pragma once

#include <array>
#include <string>

#include "client/app/PlayerPrefKey.h"
#include "core/Signal.h"
#include "engine/input/Key.h"

namespace zandrel {

class PlayerPrefsManager;

/// Which key does what. What the settings page changes counts once it is saved.
class KeyBindings {
public:
    /// What can have a key of the player's choice, in the order of the settings page.
    static constexpr std::array INPUTS{
        PlayerPrefKey::INPUT_UP,        PlayerPrefKey::INPUT_RIGHT,     PlayerPrefKey::INPUT_DOWN,
        PlayerPrefKey::INPUT_LEFT,      PlayerPrefKey::INPUT_ATTACK,    PlayerPrefKey::INPUT_DASH,
        PlayerPrefKey::INPUT_WALL,      PlayerPrefKey::INPUT_ABILITY_1, PlayerPrefKey::INPUT_ABILITY_2,
        PlayerPrefKey::INPUT_ABILITY_3, PlayerPrefKey::INPUT_MAP_TOGGLE};

    explicit KeyBindings(PlayerPrefsManager& prefs);

    /// `NONE` for what has no key.
    Key KeyFor(PlayerPrefKey input) const { return Find(keys, input); }
    bool IsBound(Key key) const;
    Signal<> HotkeysChangedEvent;

    // --- The settings page ------------------------------------------------------------------------------------------

    /// Forgets what was not saved.
    void BeginChanges();
    Key PendingKeyFor(PlayerPrefKey input) const { return Find(pending, input); }
    /// Another input has the same key. Nothing prevents saving that.
    bool IsPendingTwice(PlayerPrefKey input) const;
    /// The next key that is pressed is for this input. Asked for once more, it no longer waits.
    void WaitForKey(PlayerPrefKey input) { waiting = waiting == input ? PlayerPrefKey::UNINITIALIZED : input; }
    PlayerPrefKey WaitsFor() const { return waiting; }
    void TakePressedKey(Key key);
    /// The one that was pressed to be bound, until it is let go: it does nothing else.
    Key takenKey = Key::NONE;
    void ResetKeysToDefault();
    void SaveChanges();

    /// As it is written on buttons and on the player's keyboard.
    static std::string Label(Key key);

private:
    using Keys = std::array<Key, INPUTS.size()>;
    static Key Find(const Keys& keys, PlayerPrefKey input);

    PlayerPrefsManager& playerPrefs;
    Keys keys{};
    Keys pending{};
    PlayerPrefKey waiting = PlayerPrefKey::UNINITIALIZED;
};

}  // namespace zandrel
