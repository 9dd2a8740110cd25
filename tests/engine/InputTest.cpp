/*
 * Checks how raw input events turn into the state that a game asks for in each frame. Most tests
 * queue events through Frame(), which then starts the next frame, and look at touches, keys and
 * named buttons until the following call. Another test lets an InputScript supply the events, and
 * the last two feed SDL events straight to TranslateInput(), without any frames.
 */
#include <SDL.h>
#include <gtest/gtest.h>
#include <string>

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/input/SdlInput.h"

namespace zandrel {
namespace {

using Kind = InputEvent::Kind;

struct InputTest : testing::Test {
    Input input;
    double now = 0;

    // Queues the events, then starts a frame 0.1 seconds after the last one, so the first frame is
    // at 0.1.
    void Frame(std::initializer_list<InputEvent> events = {}) {
        for (const InputEvent& event : events)
            input.Add(event);
        input.Take(now += 0.1);
    }
    /// The phases of all touches: B(egan), M(oved), S(tationary), E(nded), C(ancelled).
    std::string Phases() const {
        std::string phases;
        // The number of a phase picks its letter, so the letters have to stand in the order of the
        // enumeration.
        for (const Touch& touch : input.Touches())
            phases += "BMSEC"[static_cast<int>(touch.phase)];
        return phases;
    }
};

TEST_F(InputTest, ATouchStillCountsInTheFrameInWhichItEnds) {
    Frame({{.kind = Kind::FINGER_DOWN, .position = {10, 10}, .finger = 3}});
    EXPECT_EQ(Phases(), "B");
    Frame();
    EXPECT_EQ(Phases(), "S");
    Frame({{.kind = Kind::FINGER_MOVE, .position = {14, 13}, .finger = 3},
           {.kind = Kind::FINGER_DOWN, .position = {50, 50}, .finger = 7}});
    EXPECT_EQ(Phases(), "MB");
    const Touch& touch = *input.FindTouch(3);
    // The start stays where the finger came down, and its time is that of the first frame. The
    // delta is the way since the last frame: 14 - 10 and 13 - 10.
    EXPECT_EQ(touch.start, Vector2(10, 10));
    EXPECT_EQ(touch.delta, Vector2(4, 3));
    EXPECT_NEAR(touch.startTime, 0.1, 1e-9);
    Frame({{.kind = Kind::FINGER_UP, .position = {14, 13}, .finger = 3}});
    // The ended touch is still listed for this one frame, and is gone in the next.
    EXPECT_EQ(Phases(), "ES");
    Frame();
    EXPECT_EQ(Phases(), "S");
}

TEST_F(InputTest, ATapWithinOneFrameIsSeenToBeginAndToEnd) {
    // A touch shows one phase a frame, so the three events are spread over three frames: the
    // release waits for the second and the new press for the third.
    Frame({{.kind = Kind::MOUSE_DOWN, .position = {5, 5}},
           {.kind = Kind::MOUSE_UP, .position = {5, 5}},
           {.kind = Kind::MOUSE_DOWN, .position = {6, 6}}});
    EXPECT_EQ(Phases(), "B");
    EXPECT_TRUE(input.WentDown(MouseButton::LEFT));
    Frame();
    EXPECT_EQ(Phases(), "E");
    EXPECT_TRUE(input.WentUp(MouseButton::LEFT));
    EXPECT_EQ(input.Touches()[0].finger, Touch::MOUSE);
    Frame();
    EXPECT_EQ(Phases(), "B");
}

TEST_F(InputTest, TheFirstFingerActsAsTheMouse) {
    Frame({{.kind = Kind::FINGER_DOWN, .position = {20, 30}, .finger = 1}});
    EXPECT_TRUE(input.IsHeld(MouseButton::LEFT));
    EXPECT_EQ(input.MousePosition(), Vector2(20, 30));
    Frame({{.kind = Kind::FINGER_CANCEL, .finger = 1}});
    EXPECT_EQ(Phases(), "C");
    // A cancelled finger releases the button just as a lifted one does.
    EXPECT_TRUE(input.WentUp(MouseButton::LEFT));
}

TEST_F(InputTest, KeysGoDownOnceAndAreReleasedWithTheFocus) {
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::W}, {.kind = Kind::KEY_DOWN, .key = Key::W, .repeated = true}});
    EXPECT_TRUE(input.WentDown(Key::W) && input.IsHeld(Key::W) && input.AnyKeyWentDown());
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::W, .repeated = true}});
    EXPECT_TRUE(!input.WentDown(Key::W) && input.IsHeld(Key::W));
    // The repeat is still among the events, for those who want it, although the key does not go
    // down again.
    EXPECT_EQ(input.Events().size(), 1U);
    Frame({{.kind = Kind::RELEASE_ALL}});
    EXPECT_TRUE(input.WentUp(Key::W) && !input.IsHeld(Key::W));
    // Unlike a touch, a key may go down and up within the same frame, and then counts as both but
    // not as held.
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::TAB}, {.kind = Kind::KEY_UP, .key = Key::TAB}});
    EXPECT_TRUE(input.WentDown(Key::TAB) && input.WentUp(Key::TAB) && !input.IsHeld(Key::TAB));
}

TEST_F(InputTest, ANamedButtonIsHeldAsLongAsAnyOfItsKeys) {
    // Joins the three answers, so that each check also covers what must not be reported. A tap
    // within one frame reads " down up", with a leading space because the button is not held.
    const auto state = [this](const char* button) {
        return std::string(input.IsHeld(button) ? "held" : "") + (input.WentDown(button) ? " down" : "") +
               (input.WentUp(button) ? " up" : "");
    };
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::RETURN}});
    EXPECT_EQ(state("Submit"), "held down");
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::KEYPAD_ENTER}});
    EXPECT_EQ(state("Submit"), "held");
    // The other key still holds the button, so letting go of the first is no release. Likewise the
    // second key did not count as a new press.
    Frame({{.kind = Kind::KEY_UP, .key = Key::RETURN}});
    EXPECT_EQ(state("Submit"), "held");
    Frame({{.kind = Kind::RELEASE_ALL}});
    EXPECT_EQ(state("Submit"), " up");
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::ESCAPE}, {.kind = Kind::KEY_UP, .key = Key::ESCAPE}});
    EXPECT_EQ(state("Cancel"), " down up");
    Frame({{.kind = Kind::MOUSE_DOWN, .button = MouseButton::RIGHT}});
    EXPECT_EQ(state("Fire2") + state("Fire1"), "held down");

    // Feeds the button from another key besides the mouse. A name that was never fed, such as
    // "Fire3", throws.
    input.Feed("Fire1", {Key::F}, {MouseButton::LEFT});
    Frame({{.kind = Kind::KEY_DOWN, .key = Key::F}});
    EXPECT_EQ(state("Fire1"), "held down");
    EXPECT_THROW(input.IsHeld("Fire3"), std::invalid_argument);
}

TEST_F(InputTest, AScriptPlaysOneStepInEachFrame) {
    InputScript script(input);
    script.Tap({5, 5}).Drag({0, 0}, {20, 10}, 2).Press({Key::LEFT_SHIFT, Key::TAB}).Type("ä");
    std::string phases;
    while (!script.IsDone()) {
        // The step has to come before the frame that takes its events.
        script.Step();
        Frame();
        phases += Phases().empty() ? "-" : Phases();
        EXPECT_TRUE(!input.WentDown(Key::TAB) || input.IsHeld(Key::LEFT_SHIFT));
    }
    // The tap takes two frames, BE. The drag takes five: down, two moves, a rest and up. The last
    // three frames belong to the keys and the text, which have no touch.
    EXPECT_EQ(phases, "BEBMMSE---");
    EXPECT_EQ(input.Events().at(0).text, "ä");
}

TEST_F(InputTest, KeysThatWriteGoByTheirPlaceAndAllOthersByWhatTheyMean) {
    // The place is where the key sits on the board, and the written code is what the player's
    // layout makes of it. The key follows the place for keys that write, so W stays W on a French
    // board, while the letter becomes z. Where the layout gives no Latin letter, as on a Russian
    // board, the letter falls back to the place. Keys that do not write follow the layout in both.
    const struct {
        SDL_Scancode place;
        SDL_Keycode written;
        int key;
        int letter;
    } cases[] = {
        {SDL_SCANCODE_W, SDLK_w, 'w', 'w'},
        {SDL_SCANCODE_W, SDLK_z, 'w', 'z'},  // French
        {SDL_SCANCODE_W, 0x446, 'w', 'w'},   // Russian
        {SDL_SCANCODE_1, SDLK_AMPERSAND, '1', '1'},
        {SDL_SCANCODE_SEMICOLON, 0xF6, ';', ';'},
        {SDL_SCANCODE_LSHIFT, SDLK_LSHIFT, 304, 304},
        {SDL_SCANCODE_CAPSLOCK, SDLK_LCTRL, 306, 306},  // exchanged by the player
        {SDL_SCANCODE_UP, SDLK_UP, 273, 273},
        {SDL_SCANCODE_KP_0, SDLK_KP_0, 256, 256},
        {SDL_SCANCODE_KP_9, SDLK_KP_9, 265, 265},
        {SDL_SCANCODE_F12, SDLK_F12, 293, 293},
        {SDL_SCANCODE_AC_HOME, SDLK_AC_HOME, 0, 0},
    };
    for (const auto& each : cases) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym = {.scancode = each.place, .sym = each.written};
        // A key that has no counterpart may yield no event at all; the empty one then stands in
        // with key 0.
        const InputEvent translated = TranslateInput(event, Screen()).value_or(InputEvent());
        EXPECT_EQ(static_cast<int>(translated.key), each.key) << each.place;
        EXPECT_EQ(static_cast<int>(translated.letter), each.letter) << each.place;
    }
    EXPECT_EQ(NameOfKey(Key::LEFT_SHIFT), "Left Shift");
    EXPECT_EQ(LabelOfKey(Key::W), "W");
    EXPECT_EQ(LabelOfKey(Key::DIGIT_0), "0");
    EXPECT_EQ(LabelOfKey(Key::SPACE), "Space");
    EXPECT_EQ(LabelOfKey(Key::NONE), "");
}

TEST_F(InputTest, FingersCountFromTheLowerLeft) {
    SDL_Event finger{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.x = 0.25F;
    finger.tfinger.y = 0.25F;
    // SDL gives fractions of the window from the upper left. On a screen of 1280 by 720 that makes
    // 0.25 * 1280 = 320 and (1 - 0.25) * 720 = 540.
    EXPECT_EQ(TranslateInput(finger, Screen())->position, Vector2(320, 540));
}

}  // namespace
}  // namespace zandrel
