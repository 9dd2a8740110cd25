#pragma once

#include <bitset>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/InputEvent.h"
#include "engine/input/Touch.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

/// What the player holds and did, the same for everybody during a frame. It is made from events alone, which come from
/// the window, from a script or from a test.
class Input {
public:
    /// Counts from the next frame on.
    void Add(InputEvent event) { waiting.push_back(std::move(event)); }

    // Fingers. The mouse acts as one while its left button is held.

    const std::vector<Touch>& Touches() const { return touches; }
    const Touch* FindTouch(int finger) const;

    // The mouse. The first finger acts as one, its touch as the left button.

    Vector2 MousePosition() const { return mouse; }
    bool IsHeld(MouseButton button) const { return buttons.held[Place(button)]; }
    bool WentDown(MouseButton button) const { return buttons.down[Place(button)]; }
    bool WentUp(MouseButton button) const { return buttons.up[Place(button)]; }
    /// In notches of the wheel, since the last frame.
    Vector2 Scrolled() const { return scrolled; }

    // Keys

    bool IsHeld(Key key) const { return keys.held[Place(key)]; }
    bool WentDown(Key key) const { return keys.down[Place(key)]; }
    bool WentUp(Key key) const { return keys.up[Place(key)]; }
    bool AnyKeyHeld() const { return keys.held.any(); }
    bool AnyKeyWentDown() const { return keys.down.any(); }

    // Buttons with a name, such as "Submit". Whatever feeds one does the same; it is held as long as any of that is.

    /// Throws for a name that no button has, as do the others.
    bool IsHeld(std::string_view button) const { return Find(button).held; }
    bool WentDown(std::string_view button) const { return Find(button).down; }
    bool WentUp(std::string_view button) const { return Find(button).up; }
    bool IsFedBy(std::string_view button, Key key) const;
    /// Makes the button, or gives it other keys.
    void Feed(std::string_view button, std::vector<Key> byKeys, std::vector<MouseButton> byMouse = {});

    /// All that happened since the last frame, in its order: for text fields, which also want typed text and keys that
    /// repeat.
    const std::vector<InputEvent>& Events() const { return events; }

    /// Set by a text field that has the focus: where its caret is, in pixels of the screen. Keyboards on the screen and
    /// windows of input methods go by it.
    std::optional<Rectangle> caret;

    /// A new frame begins. Called by the scene.
    void Take(double realTime);

private:
    template <std::size_t SIZE>
    struct Buttons {
        std::bitset<SIZE> held;
        std::bitset<SIZE> down;
        std::bitset<SIZE> up;

        void Press(std::size_t place) {
            down[place] = down[place] || !held[place];
            held[place] = true;
        }
        void Release(std::size_t place) {
            up[place] = up[place] || held[place];
            held[place] = false;
        }
        void ReleaseAll() {
            up |= held;
            held.reset();
        }
        void BeginFrame() {
            down.reset();
            up.reset();
        }
    };

    struct NamedButton {
        std::string name;
        std::vector<Key> keys;
        std::vector<MouseButton> mouse;
        bool held = false;
        bool down = false;
        bool up = false;
    };
    const NamedButton& Find(std::string_view button) const;
    void FollowSources(NamedButton& button) const;

    static constexpr std::size_t NUM_KEYS = 512;
    static std::size_t Place(Key key) {
        const auto place = static_cast<std::size_t>(key);
        return place < NUM_KEYS ? place : 0;
    }
    static std::size_t Place(MouseButton button) { return static_cast<std::size_t>(button); }

    void Apply(const InputEvent& event, double realTime);
    void ApplyFinger(const InputEvent& event, double realTime);
    void ApplyMouse(const InputEvent& event, double realTime);
    void BeginTouch(int finger, Vector2 position, double realTime);
    void MoveTouch(int finger, Vector2 position);
    void EndTouch(int finger, TouchPhase phase);
    bool MustWait(const InputEvent& event) const;

    std::vector<InputEvent> waiting;
    std::vector<InputEvent> events;
    std::vector<Touch> touches;
    Buttons<NUM_KEYS> keys;
    Buttons<3> buttons;
    Vector2 mouse;
    Vector2 scrolled;
    std::vector<NamedButton> named{{"Fire1", {}, {MouseButton::LEFT}},
                                   {"Fire2", {}, {MouseButton::RIGHT}},
                                   {"Submit", {Key::RETURN, Key::KEYPAD_ENTER}, {}},
                                   {"Cancel", {Key::ESCAPE}, {}}};
};

}  // namespace zandrel
