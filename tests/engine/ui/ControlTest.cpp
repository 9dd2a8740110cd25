/*
 * Drives the controls with scripted pointers and keys and checks what they report, where they end
 * up and what has the focus. Handlers append short marks to one shared string, which a test reads
 * and empties after an action, so the order and the number of reports both count. The helpers of
 * InterfaceTest let frames pass while a script runs; where motion matters, a test adds frames of
 * 1/60 second itself.
 */
#include <cmath>
#include <gmock/gmock.h>

#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {
namespace {

using testing::ElementsAre;

struct ControlTest : InterfaceTest {
    // Empties the string as it hands it over, so an expectation sees only what was reported since
    // the call before.
    std::string Trace() { return std::exchange(trace, {}); }
    std::string trace;
};

TEST_F(ControlTest, OfAToggleGroupOneIsOnAndTheOthersGoOffFirst) {
    auto& group = root.Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (int number = 0; number < 3; ++number) {
        Toggle& toggle = AddToggle(root, std::to_string(number));
        toggle.rect.SetAnchoredPosition({0, 100.0F * static_cast<float>(number)});
        toggle.Changed.Add([this, number](bool on) { trace += std::to_string(number) + (on ? "+ " : "- "); });
        toggle.SetGroup(&group);
        toggles.push_back(&toggle);
    }
    Frames(1);
    Tap(toggles[1]->object);
    EXPECT_EQ(Trace(), "1+ ");
    Tap(toggles[2]->object);
    EXPECT_EQ(Trace(), "1- 2+ ");
    EXPECT_TRUE(toggles[2]->mark->IsEnabled());
    EXPECT_FALSE(toggles[1]->mark->IsEnabled());
    Tap(toggles[2]->object);
    EXPECT_EQ(Trace(), "") << "one has to stay on";
    group.allowsNone = true;
    Tap(toggles[2]->object);
    EXPECT_EQ(Trace(), "2- ");
    // Silent for the handlers but not for the group: FirstOn finds it, and no "0+ " turns up in
    // the trace at the end.
    toggles[0]->SetOnSilently(true);
    EXPECT_EQ(group.FirstOn(), toggles[0]);
    // Out of the group, 0 stays on when 1 is switched on. Destroying 1 then takes it off the
    // group's list, which leaves 2 alone, and reports nothing.
    toggles[0]->SetGroup(nullptr);
    toggles[1]->SetOn(true);
    EXPECT_TRUE(toggles[0]->IsOn());
    toggles[1]->object.Destroy();
    EXPECT_EQ(group.Toggles().size(), 1U);
    EXPECT_EQ(Trace(), "1+ ");
}

TEST_F(ControlTest, AButtonSinksUnderTheFingerAndIsStillClickedAtItsEdge) {
    Button& button = AddButton(root, "Play");
    button.Clicked.Add([this] { trace += "clicked "; });
    // Just inside the upper edge of the button at rest. Once pressed it moves down and shrinks
    // away from this point, but the release there still has to count as a click.
    const Vector2 edge = PlaceOf(button.object, {0.5F, 0.99F});
    scene.input.Add({.kind = InputEvent::Kind::MOUSE_MOVE, .position = edge});
    scene.input.Add({.kind = InputEvent::Kind::MOUSE_DOWN, .position = edge});
    Frames(10, 1.0 / 60);
    EXPECT_LT(button.transform.Position().y, 0);
    EXPECT_LT(button.transform.LocalScale().x, 1);
    // The sinking is put on the transform alone, so the place that was given to the rect is not
    // overwritten.
    EXPECT_EQ(button.rect.AnchoredPosition(), Vector2());
    scene.input.Add({.kind = InputEvent::Kind::MOUSE_UP, .position = edge});
    Frames(20, 1.0 / 60);
    EXPECT_EQ(Trace(), "clicked ");
    EXPECT_EQ(button.transform.Position().y, 0);
    EXPECT_EQ(button.transform.LocalScale(), Vector2(1, 1));
}

TEST_F(ControlTest, ASliderFollowsThePointerAndStretchesItsFill) {
    Slider& slider = AddSlider(root);
    slider.Changed.Add([this](float value) { trace += std::to_string(std::lround(value * 100)) + " "; });
    Frames(1);
    const SceneObject& line = *slider.fill->Parent();
    script.Click(PlaceOf(line, {0.25F, 0.5F}));
    Play();
    EXPECT_EQ(Trace(), "25 ");
    EXPECT_NEAR(slider.fill->Rect().AnchorMax().x, 0.25F, 1e-5);
    // Two steps from 0.25 to 1.5 pass 0.875, written as 88, and end beyond the line, where the
    // value stops at 1. Being far off the line sideways does not end the drag.
    script.Drag(PlaceOf(line, {0.25F, 0.5F}), PlaceOf(line, {1.5F, 3}), 2);
    Play();
    EXPECT_EQ(Trace(), "88 100 ");
    slider.SetRange(0, 10);
    slider.wholeNumbers = true;
    // Rounded to a whole number, held between 0 and 10, and NaN becomes 0.
    for (const auto& [set, expected] : {std::pair(3.4F, 3.0F), {-5, 0}, {50, 10}, {std::nanf(""), 0}}) {
        slider.SetValue(set);
        EXPECT_EQ(slider.Value(), expected);
    }
    // Now it fills from the right: 4 of 10 covers the right 40 %, so the fill begins at 0.6. The
    // arrow key goes by what is seen, so LEFT raises the value to 5.
    slider.direction = Slider::Direction::LEFT;
    slider.SetValue(4);
    EXPECT_EQ(slider.fill->Rect().AnchorMin(), Vector2(0.6F, 0));
    interface.SetFocus(&slider);
    Press({Key::LEFT});
    EXPECT_EQ(slider.Value(), 5);
}

// A view of 200 × 200 onto a content of 600 × 1000, which leaves 400 units hidden across and 800
// upright. A position (x, y) therefore puts the content at (200 - 400x, 400 - 800y).
struct ScrollTest : ControlTest {
    ScrollTest() {
        frame.Add<ElementMask>();
        view.content = &content;
        view.horizontal = true;
        Frames(1);
    }
    // Made in this order, before the constructor's body runs: content and view both need frame.
    SceneObject& frame = AddBox(root, {0, 0}, {200, 200});
    SceneObject& content = AddBox(frame, {0, 0}, {600, 1000});
    ScrollView& view = frame.Add<ScrollView>();
};

TEST_F(ScrollTest, PositionsRunFromTheLowerLeftToTheUpperRightEnd) {
    view.SetPosition({0, 1});
    EXPECT_EQ(content.Rect().AnchoredPosition(), Vector2(200, -400));
    view.SetPosition({1, 0});
    EXPECT_EQ(content.Rect().AnchoredPosition(), Vector2(-200, 400));
    EXPECT_EQ(view.Position(), Vector2(1, 0));
    int moves = 0;
    // Added after both calls and still told of them: a frame makes the report, once for both, and
    // the second frame adds none.
    view.Moved.Add([&](Vector2) { ++moves; });
    Frames(2);
    EXPECT_EQ(moves, 1);
    view.SetHorizontalPosition(1.5F);
    EXPECT_FLOAT_EQ(view.Position().x, 1.5F);
    Frames(60, 1.0 / 60);
    EXPECT_FLOAT_EQ(view.Position().x, 1) << "it comes back";
}

TEST_F(ScrollTest, AFlingGoesOnSlowsDownAndStopsAtTheEnd) {
    view.SetPosition({0, 1});
    // Six steps, one in each frame, move 60 units at about 600 a second. Play is not used because
    // its extra frame would let the view run on before the speed is read.
    const auto fling = [&](float way) {
        script.Drag({640, 330}, {640, 330 + way}, 6);
        while (!script.IsDone()) {
            script.Step();
            Frames(1, 1.0 / 60);
        }
    };
    fling(60);
    const float released = view.Position().y;
    const float speed = view.velocity.y;
    EXPECT_GT(speed, 200);
    Frames(30, 1.0 / 60);
    // 0.05 of the 800 hidden units are 40, which it has to cover after the release.
    EXPECT_LT(view.Position().y, released - 0.05F);
    EXPECT_LT(view.velocity.y, speed / 2);
    Frames(600, 1.0 / 60);
    EXPECT_EQ(view.velocity, Vector2());
    fling(60);
    script.Tap({640, 360});
    // One step of the tap has to be enough to stop the view. Play finishes the rest of it below.
    script.Step();
    Frames(1);
    EXPECT_EQ(view.velocity, Vector2()) << "a touch stops it";
    Play();
    view.SetPosition({0, 1});
    fling(-80);
    EXPECT_GT(view.Position().y, 1.01F) << "it can be dragged beyond its end";
    Frames(90, 1.0 / 60);
    EXPECT_FLOAT_EQ(view.Position().y, 1);
}

TEST_F(ScrollTest, WithStepsItComesToRestOnOne) {
    view.step = 70;
    view.horizontal = false;
    view.SetPosition({0, 1});
    // How far the view rests below the upper end, after a second to settle. There the content lies
    // at -400, so adding 400 makes it count from 0.
    const auto rest = [this] {
        Frames(60, 1.0 / 60);
        return std::lround(content.Rect().AnchoredPosition().y + 400);
    };
    const Vector2 middle = PlaceOf(frame);
    // 45 is more than half a step, so it settles on 70 and does not go back to 0.
    script.Drag(middle, middle + Vector2{0, 45}, 20);
    Play();
    EXPECT_EQ(rest(), 70);
    script.MoveMouse(middle).Scroll({0, -1}).Scroll({0, -1});
    Play();
    EXPECT_EQ(rest(), 210);
    // Step 1000 would lie at 70000, but only 800 units are hidden. The end need not be a multiple
    // of 70, so a notch back leads to the last full step, 11 × 70 = 770.
    view.ShowStep(1000);
    EXPECT_EQ(rest(), 800) << "the last one shows the end";
    script.Scroll({0, 1});
    Play();
    EXPECT_EQ(rest(), 770);
}

TEST_F(ScrollTest, ARowThatMustBeSeenStaysWhole) {
    view.step = 70;
    view.horizontal = false;
    view.SetPosition({0, 1});
    // The content's upper edge is 500 above its middle and 35 is half a row, so the row begins top
    // units below that edge. It is whole if it lies between hidden and hidden + 200.
    const auto isWhole = [&](float top) {
        const SceneObject& row = AddBox(content, {0, 500 - top - 35}, {200, 70});
        view.Reveal(row);
        Frames(60, 1.0 / 60);
        const float hidden = content.Rect().AnchoredPosition().y + 400;
        return hidden <= top + 0.1F && top + 70 <= hidden + 200 + 0.1F;
    };
    // The row at 210 ends at 280 and needs at least 80 hidden: resting on 70 would cut it, resting
    // on 140 shows it. The next one lies further down, the last one back up.
    for (const float top : {210.0F, 420.0F, 140.0F})
        EXPECT_TRUE(isWhole(top)) << top;
}

TEST_F(ScrollTest, WhatIsHigherThanTheListIsSeenFromItsBeginning) {
    view.horizontal = false;
    view.SetPosition({0, 1});
    // 300 units cannot fit into 200, so the upper edges have to meet: the box begins 300 below the
    // content's.
    view.Reveal(AddBox(content, {0, 500 - 300 - 150}, {200, 300}));
    Frames(60, 1.0 / 60);
    EXPECT_NEAR(content.Rect().AnchoredPosition().y + 400, 300, 0.1);
}

TEST_F(ScrollTest, TheWheelMovesItAndTheListAroundItGoesOnAtItsEnd) {
    SceneObject& outerFrame = AddBox(root, {0, 0}, {220, 220});
    SceneObject& outerContent = AddBox(outerFrame, {0, 0}, {220, 2000});
    auto& outer = outerFrame.Add<ScrollView>();
    outer.content = &outerContent;
    frame.SetParent(&outerContent);
    outer.SetVerticalPosition(0.5F);
    // 0.05 of 800 leaves 40 units to go. The first notch uses them up without touching the outer
    // view; the second finds the inner one at its end and moves the outer one.
    view.SetVerticalPosition(0.05F);
    script.MoveMouse({640, 360}).Scroll({0, -1});
    Play();
    EXPECT_FLOAT_EQ(view.Position().y, 0);
    EXPECT_FLOAT_EQ(outer.Position().y, 0.5F);
    script.Scroll({0, -1});
    Play();
    EXPECT_LT(outer.Position().y, 0.5F);
}

TEST_F(ControlTest, RowsFarOutsideOfAListAreThereAsSoonAsTheyAreSeen) {
    ScrollView& list = AddList(AddPanel(root, {300, 200}).object);
    Text* last = nullptr;
    for (int number = 0; number < 100; ++number) {
        Button& button = AddButton(AddRow(*list.content).object, std::to_string(number));
        button.Clicked.Add([this, number] { trace += std::to_string(number) + " "; });
        last = &AddLabel(*button.object.Parent(), "9");
    }
    Frames(3);
    const float height = list.content->Rect().Height();
    last->SetText("one\ntwo\nthree\nfour\nfive\nsix");
    Frames(1);
    EXPECT_GT(list.content->Rect().Height(), height + 50) << "what changes far away is measured, too";
    list.SetPosition({0, 0});
    Frames(1);
    // The button was added to its row before the label, so it is the front child. A single frame
    // after the jump it already has to take a click.
    Click(*list.content->Children().back()->Children().front());
    EXPECT_EQ(Trace(), "99 ");
}

TEST_F(ControlTest, OfSeveralPagesTheOneOfTheChosenTabIsSeen) {
    Tabs& tabs = AddTabs(root);
    std::vector<SceneObject*> pages;
    for (const char* name : {"Help", "Sound", "Account"})
        pages.push_back(&tabs.AddPage(name));
    tabs.Changed.Add([this](std::size_t page) { trace += std::to_string(page) + " "; });
    const auto seen = [&] {
        return std::vector<bool>{pages[0]->IsActive(), pages[1]->IsActive(), pages[2]->IsActive()};
    };
    Frames(1);
    EXPECT_THAT(seen(), ElementsAre(true, false, false));
    Click(root.FindAllBelow<Toggle>()[1]->object);
    EXPECT_THAT(seen(), ElementsAre(false, true, false));
    // Opening the open page again reports nothing. No frame passes before the pages are looked at,
    // so the switch has to happen within the call.
    tabs.Open(2);
    tabs.Open(2);
    EXPECT_THAT(seen(), ElementsAre(false, false, true));
    EXPECT_EQ(Trace(), "1 2 ");
}

TEST_F(ControlTest, AProgressBarFillsUpAfterItsGain) {
    ProgressBar& bar = AddProgressBar(root, {200, 20});
    bar.SetFilled(0.25F);
    // Of 200 units, fill starts at 50 and is to reach 150. After a tenth of a second gain is
    // already there and fill is still on its way.
    bar.GrowTo(0.75F);
    Frames(6, 1.0 / 60);
    EXPECT_FLOAT_EQ(bar.gain.rect.Width(), 150);
    EXPECT_GT(bar.fill.rect.Width(), 50);
    EXPECT_LT(bar.fill.rect.Width(), 150);
    Frames(60, 1.0 / 60);
    EXPECT_FLOAT_EQ(bar.fill.rect.Width(), 150);
    bar.GrowTo(std::nanf(""));
    EXPECT_EQ(bar.Filled(), 0);
}

TEST_F(ControlTest, ADropdownShowsAndChangesItsChoice) {
    SceneObject& dialog = AddPanel(root, {400, 200}).object;
    // The clicks on the choices only work if the opened list comes out above a canvas with this
    // order.
    dialog.Add<Canvas>().SetOrder(5);
    Dropdown& dropdown = AddDropdown(dialog, {"Deutsch", "English", "Suomi"});
    dropdown.Changed.Add([this](std::size_t choice) { trace += std::to_string(choice) + " "; });
    Frames(1);
    Click(dropdown.object);
    ASSERT_TRUE(dropdown.IsOpen());
    const auto buttons = root.FindAllBelow<Button>();
    ASSERT_EQ(buttons.size(), 3U);
    Click(buttons[2]->object);
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.caption->GetText(), "Suomi");
    EXPECT_EQ(Trace(), "2 ");
    Click(dropdown.object);
    // A click on empty ground and Escape both close the list without a choice. SetOptions then
    // replaces the choice, since there is no third option any more, and reports nothing either.
    script.Click({10, 10});
    Play();
    EXPECT_FALSE(dropdown.IsOpen());
    Click(dropdown.object);
    Press({Key::ESCAPE});
    EXPECT_FALSE(dropdown.IsOpen());
    dropdown.SetOptions({"Only"});
    EXPECT_EQ(dropdown.caption->GetText(), "Only");
    EXPECT_EQ(Trace(), "");
}

// Four buttons in a square: 0 and 1 above, 2 and 3 below, the even ones on the left. Each writes
// its number when it is clicked.
struct FocusTest : ControlTest {
    FocusTest() {
        for (int number = 0; number < 4; ++number) {
            Button& button = AddButton(root, std::to_string(number));
            button.rect.SetAnchoredPosition({number % 2 == 0 ? -200.0F : 200.0F, number < 2 ? 100.0F : -100.0F});
            button.Clicked.Add([this, number] { trace += std::to_string(number); });
            buttons.push_back(&button);
        }
        Frames(1);
    }
    // The number of the button that has the focus, or -1 if nothing has it or something other than
    // these four.
    int Focused() const {
        const auto place = std::find(buttons.begin(), buttons.end(), interface.Focus());
        return place == buttons.end() ? -1 : static_cast<int>(place - buttons.begin());
    }
    std::vector<Button*> buttons;
};

TEST_F(FocusTest, KeysMoveTheFocusAndPressWhatHasIt) {
    // Each step goes on from where the one before ended. Tab follows the order of creation and
    // wraps round, so Shift+Tab leads from 0 to 3. Arrows go by place and stop at the border, as
    // the second UP shows.
    const struct {
        std::vector<Key> keys;
        int focused;
    } steps[] = {
        {{Key::TAB}, 0},
        {{Key::TAB}, 1},
        {{Key::LEFT_SHIFT, Key::TAB}, 0},
        {{Key::LEFT_SHIFT, Key::TAB}, 3},
        {{Key::UP}, 1},
        {{Key::UP}, 1},
        {{Key::LEFT}, 0},
        {{Key::DOWN}, 2},
    };
    for (const auto& step : steps) {
        Press(step.keys);
        EXPECT_EQ(Focused(), step.focused);
    }
    Press({Key::RETURN});
    EXPECT_EQ(Trace(), "2");
    Press({Key::ESCAPE});
    EXPECT_EQ(Focused(), -1);
    Click(buttons[1]->object);
    EXPECT_EQ(Trace(), "1");
    Press({Key::RETURN});
    EXPECT_EQ(Trace(), "") << "it was clicked, and not chosen by a key";
    Press({Key::LEFT_SHIFT, Key::TAB});
    EXPECT_EQ(Focused(), 0) << "both ways begin at the first one";
    script.Click({10, 10});
    Play();
    EXPECT_EQ(Focused(), -1);
    interface.navigates = false;
    Press({Key::TAB});
    EXPECT_EQ(Focused(), -1);
}

TEST_F(FocusTest, ItStaysWithinADialogAndLeavesWhatCannotBeUsed) {
    interface.SetFocus(buttons[2]);
    buttons[2]->interactable = false;
    Frames(1);
    EXPECT_EQ(interface.Focus(), nullptr);
    interface.SetFocus(buttons[1]);
    // Covers the whole screen above the four buttons, so Return no longer presses button 1 and Tab
    // keeps coming back to the only button in the dialog.
    SceneObject& scrim = AddBox(root, {0, 0}, {1280, 720});
    Button& inDialog = AddButton(scrim, "OK");
    Frames(1);
    Press({Key::RETURN});
    EXPECT_EQ(Trace(), "");
    for (int step = 0; step < 3; ++step) {
        Press({Key::TAB});
        EXPECT_EQ(interface.Focus(), &inDialog);
        EXPECT_EQ(inDialog.object.FindEnabled<Image>().size(), 2U) << "its own and the ring around it";
    }
    interface.SetFocus(nullptr);
    EXPECT_EQ(inDialog.object.FindEnabled<Image>().size(), 1U);
    inDialog.object.Destroy();
    EXPECT_EQ(interface.Focus(), nullptr);
}

TEST_F(FocusTest, WhatIsTypedOverAFormDoesNotReachIt) {
    TextField& name = AddTextField(root, "Name");
    name.Submitted.Add([this](const std::string& text) { trace += text; });
    Frames(1);
    Click(name.object);
    Type("Mira");
    SceneObject& message = AddBox(root, {0, 0}, {1280, 720});
    Frames(1);
    // The field was clicked and typed into before the box covered it. From then on neither letters
    // nor Return may get to it, so its text stays and nothing is submitted.
    Type("Sven");
    Press({Key::RETURN});
    message.Destroy();
    EXPECT_EQ(name.GetText(), "Mira");
    EXPECT_EQ(Trace(), "");
}

TEST_F(FocusTest, TabReachesWhatWasScrolledOutOfSight) {
    ScrollView& list = AddList(AddPanel(root, {300, 200}).object);
    for (int row = 0; row < 5; ++row)
        AddButton(*list.content, std::to_string(row));
    Frames(2);
    const auto rows = list.content->FindAllBelow<Button>();
    interface.SetFocus(rows[1]);
    Press({Key::TAB});
    Press({Key::TAB});
    EXPECT_EQ(interface.Focus(), rows[3]);
    // A row that the list cuts off would not be found at its own place, so Tab must have scrolled
    // to it.
    EXPECT_EQ(interface.ObjectAt(PlaceOf(rows[3]->object)), &rows[3]->object) << "and shows it";
}

}  // namespace
}  // namespace zandrel
