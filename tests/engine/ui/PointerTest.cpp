/*
 * Feeds mouse and finger input to an interface and checks who hears about it, in which order, and
 * which element is found at a place. A test builds its elements, queues input through script or
 * scene.input and then runs frames; results are read only after that. Witnesses append to the one
 * string of the fixture, so that the order across several elements can be compared. Trace empties
 * that string, so an expectation covers just what happened since the last one.
 */
#include "engine/input/Touch.h"
#include "engine/ui/Button.h"
#include "engine/ui/DragListener.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/PointerListener.h"
#include "engine/ui/Pointers.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

/// Writes down what it hears.
struct Witness : Component, PointerListener, DragListener {
    Witness(std::string& written, std::string ownName) : trace(written), name(std::move(ownName)) {}
    void Write(const char* what) { trace += name + "." + what + " "; }

    void OnPointerDown(PointerEvent&) override { Write("down"); }
    void OnPointerUp(PointerEvent&) override { Write("up"); }
    void OnPointerClick(PointerEvent& event) override { Write(event.button == MouseButton::RIGHT ? "right" : "click"); }
    void OnLongPress(PointerEvent&) override { Write("held"); }
    void OnPointerEnter(PointerEvent&) override { Write("enter"); }
    void OnPointerExit(PointerEvent&) override { Write("exit"); }
    void OnDrop(PointerEvent&) override { Write("drop"); }
    void OnDragBegin(PointerEvent&) override { Write("drag"); }
    // Moves are added up and not written down, so the trace stays the same however many steps a
    // drag takes.
    void OnDrag(PointerEvent& event) override { dragged += event.delta; }
    void OnDragEnd(PointerEvent&) override { Write("end"); }

    std::string& trace;
    std::string name;
    Vector2 dragged;
};

struct PointerTest : InterfaceTest {
    Witness& AddWitness(SceneObject& object, std::string name) { return object.Add<Witness>(trace, std::move(name)); }
    std::string Trace() { return std::exchange(trace, {}); }

    std::string trace;
};

// The innermost element hears an event first and its parent after it, one kind at a time: both
// hear down before either hears up. At the end the pointer leaves inner but is still over outer,
// so only inner hears an exit.
TEST_F(PointerTest, EventsRiseFromTheTopmostElementToItsParents) {
    SceneObject& outer = AddBox(root, {0, 0}, {300, 300});
    SceneObject& inner = AddBox(outer, {0, 0});
    AddWitness(outer, "outer");
    AddWitness(inner, "inner");
    script.MoveMouse(PlaceOf(inner));
    Play();
    EXPECT_EQ(Trace(), "inner.enter outer.enter ");
    Click(inner);
    EXPECT_EQ(Trace(), "inner.down outer.down inner.up outer.up inner.click outer.click ");
    scene.input.Add({.kind = InputEvent::Kind::MOUSE_DOWN, .position = {640, 360}, .button = MouseButton::RIGHT});
    scene.input.Add({.kind = InputEvent::Kind::MOUSE_UP, .position = {640, 360}, .button = MouseButton::RIGHT});
    Play();
    EXPECT_EQ(Trace(), "inner.down outer.down inner.up outer.up inner.right outer.right ");
    script.MoveMouse(PlaceOf(outer, {0.1F, 0.1F}));
    Play();
    EXPECT_EQ(Trace(), "inner.exit ");
}

// The button brought was added later and so lies in front of opener. The first click makes
// openings 1 and keeps it hidden, the second makes it 2 and shows it, and the third lands on it
// too soon and is dropped. After a frame as long as DOUBLE_CLICK the next click counts.
TEST_F(PointerTest, WhoeverClicksTwiceDoesNotUseWhatTheFirstClickHasBrought) {
    Button& opener = AddBox(root, {0, 0}).Add<Button>();
    Button& brought = AddBox(root, {0, 0}).Add<Button>();
    int openings = 0;
    int uses = 0;
    brought.object.SetActive(false);
    opener.Clicked.Add([&] { brought.object.SetActive(++openings == 2); });
    brought.Clicked.Add([&] { ++uses; });
    for (int click = 0; click < 3; ++click)
        Click(opener.object);
    EXPECT_EQ(openings, 2) << "it was the same thing that was clicked twice";
    EXPECT_EQ(uses, 0);
    Frames(1, Pointers::DOUBLE_CLICK);
    Click(opener.object);
    EXPECT_EQ(uses, 1);
}

// The dialog appears over the place of the opener, so the second click would fall on it and take
// the focus from the field. The field and the grey button lie 300 from the middle, beyond the
// dialog's half height of 200, and stay within reach.
TEST_F(PointerTest, AFieldThatTheFirstOfTwoClicksHasBroughtKeepsTheKeyboard) {
    TextField& field = AddTextField(root, "");
    field.object.Rect().SetAnchoredPosition({0, 300});
    SceneObject& dialog = AddBox(root, {0, 0}, {1000, 400});
    dialog.SetActive(false);
    Button& opener = AddBox(root, {0, 0}).Add<Button>();
    opener.Clicked.Add([&] {
        opener.object.SetActive(false);
        dialog.SetActive(true);
        interface.SetFocus(&field);
    });
    const Vector2 place = PlaceOf(opener.object);
    script.Click(place).Click(place);
    Play();
    EXPECT_EQ(interface.Focus(), &field);
    Frames(1, Pointers::DOUBLE_CLICK);
    Button& grey = AddBox(root, {300, -300}).Add<Button>();
    grey.interactable = false;
    Click(grey.object);
    EXPECT_EQ(interface.Focus(), &field) << "that does nothing";
    script.Click(place);
    Play();
    EXPECT_FALSE(interface.Focus());
}

TEST_F(PointerTest, WhatLiesInFrontOrIsHiddenOrSwitchedOffKeepsTouchesAway) {
    SceneObject& below = AddBox(root, {0, 0});
    Button& button = below.Add<Button>();
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    SceneObject& cover = AddBox(root, {0, 0});
    // The count starts anew for each case, so a step shows only the effect of the changes made
    // just before it.
    const auto expect = [&](int expected, const char* when) {
        clicks = 0;
        Tap(below);
        EXPECT_EQ(clicks, expected) << when;
    };
    expect(0, "covered");
    cover.Get<Image>().catchesPointer = false;
    expect(1, "covered by something that lets touches through");
    cover.Get<Image>().catchesPointer = true;
    auto& fading = cover.Add<ElementGroup>();
    fading.alpha = 0;
    expect(1, "covered by something invisible");
    cover.SetActive(false);
    expect(1, "uncovered");

    auto& group = below.Add<ElementGroup>();
    group.interactable = false;
    expect(0, "in a group that is switched off");
    group.interactable = true;
    button.interactable = false;
    expect(0, "switched off");
    button.interactable = true;
    SceneObject& frame = AddBox(root, {300, 0});
    frame.Add<ElementMask>();
    // The button stays in the middle while its new parent lies 300 to the side, so the mask of
    // that parent cuts it off.
    below.SetParent(&frame);
    expect(0, "outside of its mask");
    frame.Get<ElementMask>().SetEnabled(false);
    expect(1, "without the mask");
    canvas.SetEnabled(false);
    expect(0, "on a hidden canvas");
    canvas.SetEnabled(true);
    auto& front = scene.Create("front").Add<Canvas>();
    AddBox(front.object, {0, 0});
    expect(0, "below another canvas");
    canvas.SetOrder(1);
    expect(1, "on the canvas in front");
}

// A press may wander as long as it ends on the button: 30 to the side still clicks, 300 does not.
// Resting in one place gives held instead of a click. A cancelled finger gives neither and does
// not leave the button pressed.
TEST_F(PointerTest, AClickNeedsASteadyFingerThatComesBackToTheSameButton) {
    SceneObject& object = AddBox(root, {0, 0});
    Button& button = object.Add<Button>();
    std::string events;
    button.Clicked.Add([&] { events += "click "; });
    const Vector2 middle = PlaceOf(object);
    script.Drag(middle, middle + Vector2{30, 0});
    Play();
    EXPECT_EQ(events, "click ") << "nobody follows the drag, and it ends where it began";
    script.Drag(middle, middle + Vector2{300, 0});
    Play();
    EXPECT_EQ(events, "click ");
    button.Held.Add([&] { events += "held "; });
    script.Drag(middle, middle, 40);
    Play();
    EXPECT_EQ(events, "click held ");
    // A finger that the system takes away has not clicked.
    scene.input.Add({.kind = InputEvent::Kind::FINGER_DOWN, .position = middle});
    Frames(1);
    scene.input.Add({.kind = InputEvent::Kind::FINGER_CANCEL, .position = middle});
    Frames(2);
    EXPECT_EQ(events, "click held ");
    EXPECT_NE(button.GetState(), Control::State::PRESSED);
}

// Presses at 99 percent of the height, where a sinking button could slip away from under the
// pointer. The 12 frames after each event, 0.2 seconds together, give it time to sink before the
// mouse moves by one pixel and lets go.
TEST_F(PointerTest, AHandThatTremblesAtTheRimOfASinkingButtonClicksIt) {
    SceneObject& object = AddBox(root, {0, 0});
    int clicks = 0;
    object.Add<Button>().Clicked.Add([&] { ++clicks; });
    const Vector2 rim = PlaceOf(object, {0.5F, 0.99F});
    const auto add = [&](InputEvent::Kind kind, Vector2 place) {
        scene.input.Add({.kind = kind, .position = place, .button = MouseButton::LEFT});
        Frames(12, 1.0 / 60);
    };
    add(InputEvent::Kind::MOUSE_DOWN, rim);
    add(InputEvent::Kind::MOUSE_MOVE, rim + Vector2{1, 0});
    add(InputEvent::Kind::MOUSE_UP, rim + Vector2{1, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ADragReachesAPageAndTheListAroundItButNoButton) {
    SceneObject& frame = AddBox(root, {0, 0}, {200, 200});
    // The page is 600 high in a frame of 200, so 400 can be scrolled, and at -200 its top meets
    // the top of the frame, which is position 1. Dragging up by 100 would give 1 - 100 / 400 =
    // 0.75; the 0.9 below leaves room for the way that passes before the drag begins.
    SceneObject& page = AddBox(frame, {0, -200}, {200, 600});
    auto& list = frame.Add<ScrollView>();
    list.content = &page;
    Witness& swipe = AddWitness(page, "page");
    SceneObject& key = AddBox(page, {0, 200});
    Button& button = key.Add<Button>();
    button.Clicked.Add([&] { trace += "click "; });
    Frames(1);
    EXPECT_FLOAT_EQ(list.Position().y, 1);
    const Vector2 place = PlaceOf(key);
    script.Drag(place, place + Vector2{0, 100}, 10);
    Play();
    // The page hears no down or up, since the button takes the press, and there is no click once
    // the press has become a drag.
    EXPECT_EQ(Trace(), "page.enter page.drag page.end page.exit ");
    EXPECT_GT(swipe.dragged.y, 50);
    EXPECT_LT(list.Position().y, 0.9F);
}

// The press belongs to item until the end, so it hears drag, end and up although the pointer has
// left it. On release the drag ends first, then slot hears the drop, and up comes after both.
TEST_F(PointerTest, WhatIsDraggedCanBeLetGoOverSomethingElse) {
    SceneObject& item = AddBox(root, {0, 0});
    AddWitness(item, "item");
    SceneObject& slot = AddBox(root, {300, 0});
    AddWitness(slot, "slot");
    script.Drag(PlaceOf(item), PlaceOf(slot), 2);
    Play();
    EXPECT_EQ(Trace(), "item.enter item.down item.exit item.drag slot.enter item.end slot.drop item.up slot.exit ");
}

// Finger 3 is on the box and finger 4 beside it. A touch counts through the frame in which it is
// lifted, so the game can still tell whom the release belongs to.
TEST_F(PointerTest, TheGameKnowsWhichFingersTouchTheInterface) {
    AddBox(root, {0, 0});
    scene.input.Add({.kind = InputEvent::Kind::FINGER_DOWN, .position = {640, 360}, .finger = 3});
    scene.input.Add({.kind = InputEvent::Kind::FINGER_DOWN, .position = {100, 100}, .finger = 4});
    Frames(1);
    EXPECT_TRUE(interface.IsOver(3));
    EXPECT_FALSE(interface.IsOver(4));
    EXPECT_FALSE(interface.IsOver(Touch::MOUSE));
    scene.input.Add({.kind = InputEvent::Kind::FINGER_UP, .position = {640, 360}, .finger = 3});
    Frames(1);
    EXPECT_TRUE(interface.IsOver(3)) << "it still counts in the frame in which it ends";
    Frames(1);
    EXPECT_FALSE(interface.IsOver(3));
    EXPECT_EQ(interface.ObjectsAt({640, 360}).size(), 1U);
}

TEST_F(PointerTest, AButtonOfTheMouseThatWasLetGoTouchesNothing) {
    const SceneObject& box = AddBox(root, {0, 0});
    script.Click(PlaceOf(box), MouseButton::RIGHT);
    Play();
    script.MoveMouse({100, 100});
    Play();
    EXPECT_FALSE(interface.IsOver(Touch::MOUSE));
}

// Bomb is added before the witness and destroys outer, with inner in it, while the down event is
// handed out. The witness beside it still hears that event, but it does not rise to outer, and no
// up or click follows.
TEST_F(PointerTest, AListenerMayDestroyWhatIsTouched) {
    struct Bomb : Component, PointerListener {
        void OnPointerDown(PointerEvent&) override { object.Parent()->Destroy(); }
    };
    SceneObject& outer = AddBox(root, {0, 0}, {300, 300});
    AddWitness(outer, "outer");
    SceneObject& inner = AddBox(outer, {0, 0});
    inner.Add<Bomb>();
    AddWitness(inner, "inner");
    Tap(inner);
    EXPECT_EQ(Trace(), "inner.enter outer.enter inner.down ");
    EXPECT_EQ(logger.Text(), "");
}

/// A fingertip covers 45 pixels.
TEST_F(PointerTest, AFingerReachesSmallControlsAroundTheirEdges) {
    SceneObject& small = AddBox(root, {0, 0}, {20, 20});
    SceneObject& neighbour = AddBox(root, {30, 0}, {20, 20});
    for (SceneObject* button : {&small, &neighbour})
        button->Add<Button>();
    const auto reached = [this](Vector2 fromMiddle) {
        return interface.ObjectUnderFinger(Vector2{640, 360} + fromMiddle);
    };
    // A button 20 wide is widened to 45, which adds 12.5 on either side: at -20 the finger is 10
    // from the edge and reaches it, at -25 it is 15 away and does not.
    EXPECT_EQ(reached({-20, 0}), &small);
    EXPECT_EQ(reached({0, 20}), &small);
    EXPECT_EQ(reached({-25, 0}), nullptr);
    // The neighbour spans 20 to 40, so at 14 the two edges are 4 and 6 away, and at 16 they are 6
    // and 4.
    EXPECT_EQ(reached({14, 0}), &small) << "the nearer one";
    EXPECT_EQ(reached({16, 0}), &neighbour);
    EXPECT_EQ(interface.ObjectAt({620, 360}), nullptr) << "the mouse is exact";

    SceneObject& dialog = AddBox(root, {0, 0}, {400, 400});
    EXPECT_EQ(reached({-20, 0}), &dialog) << "both are covered";
}

}  // namespace
}  // namespace zandrel
