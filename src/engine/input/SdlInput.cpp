/*
 * Turns one SDL event into at most one InputEvent, and finds the label of a key on the player's
 * keyboard. A key event carries two answers: `letter` comes from the keycode, which follows the
 * player's layout, and `key` from the scancode, which follows the place on the keyboard. Mouse and
 * finger positions both end as screen pixels counted from the bottom left. No state is kept here,
 * so held keys and buttons are for the receiver to track. LabelOfKey goes the other way round: it
 * searches the places with KeyAt and asks SDL what the layout writes there.
 */
#include "engine/input/SdlInput.h"

#include <SDL.h>
#include <algorithm>
#include <utility>

#include "engine/draw/Screen.h"
#include "engine/text/Utf16.h"

namespace zandrel {
namespace {

using Kind = InputEvent::Kind;

// Keycodes that neither equal the number of their Key nor fall into the two runs that KeyOf
// computes. SDL numbers keypad 0 after keypad 9, so it stands here and not in the run from 1 to 9.
constexpr std::pair<SDL_Keycode, Key> OTHER_KEYS[] = {
    {SDLK_KP_PERIOD, Key::KEYPAD_PERIOD},
    {SDLK_KP_DIVIDE, Key::KEYPAD_DIVIDE},
    {SDLK_KP_MULTIPLY, Key::KEYPAD_MULTIPLY},
    {SDLK_KP_MINUS, Key::KEYPAD_MINUS},
    {SDLK_KP_PLUS, Key::KEYPAD_PLUS},
    {SDLK_KP_ENTER, Key::KEYPAD_ENTER},
    {SDLK_KP_0, Key::KEYPAD_0},
    {SDLK_UP, Key::UP},
    {SDLK_DOWN, Key::DOWN},
    {SDLK_RIGHT, Key::RIGHT},
    {SDLK_LEFT, Key::LEFT},
    {SDLK_INSERT, Key::INSERT},
    {SDLK_HOME, Key::HOME},
    {SDLK_END, Key::END},
    {SDLK_PAGEUP, Key::PAGE_UP},
    {SDLK_PAGEDOWN, Key::PAGE_DOWN},
    {SDLK_CAPSLOCK, Key::CAPS_LOCK},
    {SDLK_RSHIFT, Key::RIGHT_SHIFT},
    {SDLK_LSHIFT, Key::LEFT_SHIFT},
    {SDLK_RCTRL, Key::RIGHT_CONTROL},
    {SDLK_LCTRL, Key::LEFT_CONTROL},
    {SDLK_RALT, Key::RIGHT_ALT},
    {SDLK_LALT, Key::LEFT_ALT},
};

// Holds only while the Key values of a run follow each other without a gap: two after Key::A has
// to be C.
Key Shifted(Key first, SDL_Keycode by) {
    return static_cast<Key>(static_cast<int>(first) + by);
}

Key KeyOf(SDL_Keycode code) {
    // Keypad 5 is 4 after SDLK_KP_1, and the added 1 makes it 5 after KEYPAD_0.
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Shifted(Key::KEYPAD_0, code - SDLK_KP_1 + 1);
    if (code >= SDLK_F1 && code <= SDLK_F12) return Shifted(Key::F1, code - SDLK_F1);
    for (const auto& [other, key] : OTHER_KEYS) {
        if (other == code) return key;
    }
    // Letters, digits and signs have the same numbers.
    const auto& all = AllKeys();
    const auto same = static_cast<Key>(code);
    // The binary search needs AllKeys in ascending order. The bound of 128 keeps to ASCII: é has
    // keycode 233 and gives NONE, whatever Key might have that number.
    return code < 128 && std::binary_search(all.begin(), all.end(), same) ? same : Key::NONE;
}

constexpr std::pair<SDL_Scancode, Key> SIGN_KEYS[] = {
    {SDL_SCANCODE_0, Key::DIGIT_0},
    {SDL_SCANCODE_MINUS, Key::MINUS},
    {SDL_SCANCODE_EQUALS, Key::EQUALS},
    {SDL_SCANCODE_LEFTBRACKET, Key::LEFT_BRACKET},
    {SDL_SCANCODE_RIGHTBRACKET, Key::RIGHT_BRACKET},
    {SDL_SCANCODE_BACKSLASH, Key::BACKSLASH},
    {SDL_SCANCODE_SEMICOLON, Key::SEMICOLON},
    {SDL_SCANCODE_APOSTROPHE, Key::QUOTE},
    {SDL_SCANCODE_GRAVE, Key::BACK_QUOTE},
    {SDL_SCANCODE_COMMA, Key::COMMA},
    {SDL_SCANCODE_PERIOD, Key::PERIOD},
    {SDL_SCANCODE_SLASH, Key::SLASH},
};

/// Of those that write; none for all others.
Key KeyAt(SDL_Scancode place) {
    // Scancodes name places after the US layout, so the place of A gives Key::A even where a
    // French keyboard writes Q.
    if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return Shifted(Key::A, place - SDL_SCANCODE_A);
    // SDL puts the place of 0 behind that of 9, so only 1 to 9 are computed and 0 comes from the
    // table.
    if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return Shifted(Key::DIGIT_0, place - SDL_SCANCODE_1 + 1);
    for (const auto& [sign, key] : SIGN_KEYS) {
        if (sign == place) return key;
    }
    return Key::NONE;
}

// On a French keyboard the place of the US W writes z, so `key` becomes W and `letter` becomes Z.
// Each then stands in for the other where one is NONE.
std::optional<InputEvent> KeyEvent(const SDL_KeyboardEvent& event) {
    InputEvent input{.kind = event.type == SDL_KEYDOWN ? Kind::KEY_DOWN : Kind::KEY_UP};
    input.letter = KeyOf(event.keysym.sym);
    input.key = KeyAt(event.keysym.scancode);
    // What writes nothing may have been given another place by the player.
    if (input.key == Key::NONE) input.key = input.letter;
    // A layout that writes ф in the place of A has a keycode beyond ASCII, so KeyOf finds nothing
    // and the letter becomes A.
    if (input.letter == Key::NONE) input.letter = input.key;
    input.repeated = event.repeat != 0;
    // After the two fallbacks `key` is NONE only if both were, so one test is enough to drop an
    // unknown key.
    return input.key == Key::NONE ? std::nullopt : std::optional(input);
}

std::optional<InputEvent> ButtonEvent(const SDL_MouseButtonEvent& event, Vector2 position) {
    InputEvent input{.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::MOUSE_DOWN : Kind::MOUSE_UP,
                     .position = position};
    switch (event.button) {
        case SDL_BUTTON_LEFT:
            // The left button is the one that `input.button` stands for when nobody sets it; a
            // change of that default in InputEvent would change this case.
            return input;
        case SDL_BUTTON_RIGHT:
            input.button = MouseButton::RIGHT;
            return input;
        case SDL_BUTTON_MIDDLE:
            input.button = MouseButton::MIDDLE;
            return input;
        default:
            // Further buttons, such as those on the side of a mouse, give no input.
            return std::nullopt;
    }
}

/// SDL counts from the top left corner, and in points where the screen has several pixels for one.
Vector2 MousePlace(Uint32 windowId, int x, int y, const Screen& screen) {
    int width = 0;
    int height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    // Without a window size there is no scale to work out, so points count as pixels and only the
    // direction of y is turned. This also avoids a division by zero.
    if (width <= 0 || height <= 0) return {static_cast<float>(x), screen.Size().y - static_cast<float>(y)};
    const Vector2 share{static_cast<float>(x) / static_cast<float>(width),
                        static_cast<float>(y) / static_cast<float>(height)};
    // In a window of 800 by 600 points on a screen of 1600 by 1200 pixels, the mouse at (200, 150)
    // has the share (0.25, 0.25) and lands at (400, 900).
    return Vector2{share.x, 1 - share.y} * screen.Size();
}

}  // namespace

std::optional<InputEvent> TranslateInput(const SDL_Event& event, const Screen& screen) {
    const auto finger = [&](Kind kind) {
        // SDL gives fingers as shares of the window from 0 to 1, so no window size is needed here,
        // only the turn of y.
        const Vector2 place = Vector2{event.tfinger.x, 1 - event.tfinger.y} * screen.Size();
        // SDL's finger ids have 64 bits. Keeping the low 31 makes the number zero or more, so it
        // cannot meet Touch::MOUSE, which is -1.
        return InputEvent{
            .kind = kind, .position = place, .finger = static_cast<int>(event.tfinger.fingerId & 0x7FFFFFFF)};
    };
    switch (event.type) {
        case SDL_FINGERDOWN:
            return finger(Kind::FINGER_DOWN);
        case SDL_FINGERMOTION:
            return finger(Kind::FINGER_MOVE);
        case SDL_FINGERUP:
            return finger(Kind::FINGER_UP);
        case SDL_MOUSEMOTION:
            return InputEvent{.kind = Kind::MOUSE_MOVE,
                              .position = MousePlace(event.motion.windowID, event.motion.x, event.motion.y, screen)};
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return ButtonEvent(event.button, MousePlace(event.button.windowID, event.button.x, event.button.y, screen));
        case SDL_MOUSEWHEEL:
            // Here `position` holds how far the wheel turned, not a place; the precise values keep
            // parts of a step.
            return InputEvent{.kind = Kind::SCROLL, .position = {event.wheel.preciseX, event.wheel.preciseY}};
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return KeyEvent(event.key);
        case SDL_TEXTINPUT:
            return InputEvent{.kind = Kind::TEXT, .text = event.text.text};
        case SDL_TEXTEDITING:
            return InputEvent{.kind = Kind::COMPOSITION, .text = event.edit.text, .caret = event.edit.start};
        case SDL_TEXTEDITING_EXT:
            return InputEvent{.kind = Kind::COMPOSITION, .text = event.editExt.text, .caret = event.editExt.start};
        case SDL_WINDOWEVENT:
            if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) return std::nullopt;
            // The release of a key still held now goes to another window and would never arrive
            // here, so everything is let go at once.
            return InputEvent{.kind = Kind::RELEASE_ALL};
        default:
            return std::nullopt;
    }
}

std::string LabelOfKey(Key key) {
    // The first ASCII character after the space; the space itself and control characters would
    // make no readable label.
    constexpr int FIRST_LETTER = 0x21;
    const bool isDigit = key >= Key::DIGIT_0 && key <= Key::DIGIT_9;  // also where they need Shift
    // The scancodes from A to the slash enclose all places that KeyAt knows. Digits skip the
    // search and take their plain name.
    for (int place = SDL_SCANCODE_A; place <= SDL_SCANCODE_SLASH && !isDigit; ++place) {
        // KeyAt also gives NONE for places inside this range, such as Return, so a key of NONE
        // would match one of them without the first test.
        if (key == Key::NONE || KeyAt(static_cast<SDL_Scancode>(place)) != key) continue;
        const SDL_Keycode written = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(place));
        // SDL sets the mask bit in keycodes that stand for no character. The label then falls back
        // to the name of the key.
        if (written < FIRST_LETTER || (written & SDLK_SCANCODE_MASK) != 0) break;
        // The fixed culture keeps the label the same for every player; by Turkish rules an i would
        // become İ.
        return ToUtf8(ToCapitals(ToUtf16(SDL_GetKeyName(written)), "en-US"));
    }
    return std::string(NameOfKey(key));
}

}  // namespace zandrel
