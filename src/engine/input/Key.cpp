/*
 * Keeps one table of keys and their names, which serves both the list of all keys and the search
 * for a name. It is put together from fixed names and from runs of key numbers, then sorted. It is
 * built on first use and never changed afterwards, so what the two functions return stays valid.
 */
#include "engine/input/Key.h"

#include <algorithm>
#include <string>
#include <utility>

namespace zandrel {
namespace {

constexpr std::pair<Key, std::string_view> NAMED[] = {
    {Key::BACKSPACE, "Backspace"},
    {Key::TAB, "Tab"},
    {Key::RETURN, "Return"},
    {Key::ESCAPE, "Escape"},
    {Key::SPACE, "Space"},
    {Key::DELETE, "Delete"},
    {Key::KEYPAD_PERIOD, "Keypad ."},
    {Key::KEYPAD_DIVIDE, "Keypad /"},
    {Key::KEYPAD_MULTIPLY, "Keypad *"},
    {Key::KEYPAD_MINUS, "Keypad -"},
    {Key::KEYPAD_PLUS, "Keypad +"},
    {Key::KEYPAD_ENTER, "Keypad Enter"},
    {Key::UP, "Up Arrow"},
    {Key::DOWN, "Down Arrow"},
    {Key::RIGHT, "Right Arrow"},
    {Key::LEFT, "Left Arrow"},
    {Key::INSERT, "Insert"},
    {Key::HOME, "Home"},
    {Key::END, "End"},
    {Key::PAGE_UP, "Page Up"},
    {Key::PAGE_DOWN, "Page Down"},
    {Key::CAPS_LOCK, "Caps Lock"},
    {Key::RIGHT_SHIFT, "Right Shift"},
    {Key::LEFT_SHIFT, "Left Shift"},
    {Key::RIGHT_CONTROL, "Right Control"},
    {Key::LEFT_CONTROL, "Left Control"},
    {Key::RIGHT_ALT, "Right Alt"},
    {Key::LEFT_ALT, "Left Alt"},
};

constexpr std::string_view SIGNS = "',-./0123456789;=[\\]`";

std::vector<std::pair<Key, std::string>> MakeTable() {
    std::vector<std::pair<Key, std::string>> table;
    const auto add = [&table](int number, std::string name) {
        table.emplace_back(static_cast<Key>(number), std::move(name));
    };
    for (const auto& [key, name] : NAMED)
        table.emplace_back(key, name);
    // A sign is its own name, and its character code is the number of the key.
    for (const char sign : SIGNS)
        add(sign, std::string(1, sign));
    // The number is that of the small letter, the name is the capital: 97 is "A".
    for (int letter = 0; letter < 26; ++letter)
        add('a' + letter, std::string(1, static_cast<char>('A' + letter)));
    // 256 is "Keypad 0" and 265 is "Keypad 9".
    for (int digit = 0; digit < 10; ++digit)
        add(256 + digit, "Keypad " + std::to_string(digit));
    // Counts from 1, so "F1" is 282 and "F12" is 293.
    for (int number = 1; number <= 12; ++number)
        add(281 + number, "F" + std::to_string(number));
    // By number first, so AllKeys has this order, too, whatever comes first above.
    std::sort(table.begin(), table.end());
    return table;
}

const std::vector<std::pair<Key, std::string>>& Table() {
    // Made in the first call, so the table is there even for a caller that runs while globals are
    // still being set up.
    static const auto TABLE = MakeTable();
    return TABLE;
}

}  // namespace

const std::vector<Key>& AllKeys() {
    static const auto KEYS = [] {
        std::vector<Key> keys;
        for (const auto& [key, name] : Table())
            keys.push_back(key);
        return keys;
    }();
    return KEYS;
}

std::string_view NameOfKey(Key key) {
    for (const auto& [each, name] : Table()) {
        if (each == key) return name;
    }
    // A key that is not in the table gives an empty name instead of an error.
    return {};
}

}  // namespace zandrel
