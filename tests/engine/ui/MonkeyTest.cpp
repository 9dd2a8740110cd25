/*
 * Lets random input loose on a screen whose controls add, hide, reorder and destroy each other
 * from within their own handlers. After every frame the focus has to be empty or on something
 * usable, and at the end nothing may have been logged. One generator with a fixed seed decides on
 * both the controls and the events, so a failure can be repeated.
 */
#include "core/Random.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {
namespace {

/// A screen whose parts come and go while they are used.
struct MonkeyTest : InterfaceTest {
    // The handlers keep a reference to parent, which has to outlive them. Here it is one of the
    // columns, and the handlers only destroy children of a column. "Clear" also destroys the
    // button whose click is just being handled, and "Name" may do so with its own field.
    void AddSomething(SceneObject& parent) {
        switch (random.Int(0, 8)) {
            case 0:
                AddButton(parent, "Add").Clicked.Add([&] { AddSomething(parent); });
                break;
            case 1:
                AddButton(parent, "Clear").Clicked.Add([&] { parent.DestroyChildren(); });
                break;
            case 2:
                AddToggle(parent, "Hide").Changed.Add([&](bool) { Any(parent).SetActive(false); });
                break;
            case 3:
                AddSlider(parent).Changed.Add([&](float) { Any(parent).MakeFirstSibling(); });
                break;
            case 4:
                AddTextField(parent, "Name").Ended.Add([&](bool) { Any(parent).Destroy(); });
                break;
            case 5:
                AddTextField(parent, "Lines").hasLines = true;
                break;
            case 6:
                AddDropdown(parent, {"a", "b", "c"}).Changed.Add([&](std::size_t) { AddSomething(parent); });
                break;
            default:
                AddList(AddPanel(parent, {300, 200}).object);
                break;
        }
    }
    // An empty parent gets a new child first, so there is something to pick from.
    SceneObject& Any(SceneObject& parent) {
        return parent.NumChildren() == 0 ? parent.Child("new") : *random.Pick(parent.Children());
    }
    InputEvent AnyEvent() {
        constexpr Key KEYS[] = {Key::TAB,  Key::RETURN, Key::ESCAPE, Key::LEFT,      Key::UP,           Key::DOWN,
                                Key::HOME, Key::END,    Key::DELETE, Key::BACKSPACE, Key::LEFT_CONTROL, Key::V};
        // Fills in every field whatever the kind is, so events also carry values that do not
        // belong to them.
        InputEvent event;
        event.kind = static_cast<InputEvent::Kind>(random.Int(0, 13));
        event.position = {random.Float(0, 1280), random.Float(0, 720)};
        // For scrolling, position holds the distance and not a place, so it is kept small.
        if (event.kind == InputEvent::Kind::SCROLL) event.position = {0, random.Float(-2, 2)};
        event.finger = random.Int(0, 2);
        event.button = static_cast<MouseButton>(random.Int(0, 3));
        event.key = KEYS[random.Int(0, static_cast<int>(std::size(KEYS)))];
        event.text = random.Chance(0.5F) ? "ab c" : "שלום";
        return event;
    }

    // Any draw added or left out changes everything that is drawn after it, and so the whole run.
    Random random{5};
};

TEST_F(MonkeyTest, NothingThatHandsDoBreaksAScreenThatChangesMeanwhile) {
    std::vector<SceneObject*> columns;
    for (const float x : {-400.0F, 0.0F, 400.0F}) {
        SceneObject& panel = AddPanel(root, {380, 700}).object;
        panel.Rect().SetAnchoredPosition({x, 0});
        columns.push_back(&AddColumn(panel).object);
    }
    // 5000 frames are about 83 seconds of use. A chance of 0.02 adds about 100 controls, besides
    // those that the handlers add.
    for (int frame = 0; frame < 5000; ++frame) {
        if (random.Chance(0.02F)) AddSomething(*random.Pick(columns));
        for (int events = random.Int(0, 4); events > 0; --events)
            scene.input.Add(AnyEvent());
        Frames(1, 1.0 / 60);
        EXPECT_TRUE(!interface.Focus() || interface.Focus()->IsUsable());
    }
    EXPECT_EQ(logger.Text(), "");
}

}  // namespace
}  // namespace zandrel
