/*
 * Keeps two sets of keys, the saved ones that the match uses and the pending ones that the
 * settings page edits. WaitForKey and TakePressedKey change a pending entry, SaveChanges makes the
 * pending set count, and BeginChanges throws it away. Both sets follow the order of INPUTS, so a
 * place in one is the same input in the other.
 */
#include "client/controls/KeyBindings.h"

#include <algorithm>
#include <utility>

#include "client/app/PlayerPrefsManager.h"
#include "engine/input/SdlInput.h"

namespace zandrel {

KeyBindings::KeyBindings(PlayerPrefsManager& prefs) : playerPrefs(prefs) {
    for (std::size_t place = 0; place < INPUTS.size(); ++place) {
        keys[place] = Key{prefs.GetPrefInt(INPUTS[place])};
    }
    BeginChanges();
}

Key KeyBindings::Find(const Keys& keys, PlayerPrefKey input) {
    const auto place = static_cast<std::size_t>(std::find(INPUTS.begin(), INPUTS.end(), input) - INPUTS.begin());
    return place < keys.size() ? keys[place] : Key::NONE;
}

bool KeyBindings::IsBound(Key key) const {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

void KeyBindings::BeginChanges() {
    pending = keys;
    waiting = PlayerPrefKey::UNINITIALIZED;
}

bool KeyBindings::IsPendingTwice(PlayerPrefKey input) const {
    // The count includes the input's own entry, hence more than one.
    return std::count(pending.begin(), pending.end(), PendingKeyFor(input)) > 1;
}

void KeyBindings::TakePressedKey(Key key) {
    // Noted before the checks, so that a refused key does nothing else either. A key without a
    // label is refused and the waiting goes on.
    takenKey = key;
    const auto* input = std::find(INPUTS.begin(), INPUTS.end(), waiting);
    if (input == INPUTS.end() || Label(key).empty()) return;
    pending[static_cast<std::size_t>(input - INPUTS.begin())] = key;
    waiting = PlayerPrefKey::UNINITIALIZED;
}

void KeyBindings::ResetKeysToDefault() {
    for (std::size_t place = 0; place < INPUTS.size(); ++place) {
        // Touches only the pending set; the match keeps its keys until SaveChanges.
        pending[place] = Key{playerPrefs.GetDefaultPrefInt(INPUTS[place])};
    }
}

void KeyBindings::SaveChanges() {
    keys = pending;
    waiting = PlayerPrefKey::UNINITIALIZED;
    for (std::size_t place = 0; place < INPUTS.size(); ++place)
        playerPrefs.SetPrefInt(INPUTS[place], static_cast<int>(keys[place]));
    // Raised after keys are replaced and stored, so listeners read the new ones.
    HotkeysChangedEvent.Raise();
}

std::string KeyBindings::Label(Key key) {
    constexpr std::pair<Key, const char*> SHORT[] = {
        {Key::COMMA, ","},        {Key::ESCAPE, "Esc"},       {Key::LEFT_SHIFT, "Shift"}, {Key::UP, "ArrowUp"},
        {Key::DOWN, "ArrowDown"}, {Key::RIGHT, "ArrowRight"}, {Key::LEFT, "ArrowLeft"}};
    for (const auto& [known, label] : SHORT) {
        if (known == key) return label;
    }
    for (const Key zero : {Key::DIGIT_0, Key::KEYPAD_0}) {
        // The digit is the distance from the zero key, so 7 places after either zero reads "7".
        // This needs the digits to be numbered upwards from zero in Key.
        const int digit = static_cast<int>(key) - static_cast<int>(zero);
        if (digit >= 0 && digit <= 9) return std::to_string(digit);
    }
    return LabelOfKey(key);
}

}  // namespace zandrel
