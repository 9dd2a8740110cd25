/*
 * Sends typed letters, keys, compositions and mouse input to one text field and checks its text,
 * its label, the clipboard and the caret. The fixture adds the field, writes its three events into
 * one string and runs a frame before a test begins. Letters and keys reach the field only while it
 * has the focus, so a test taps it or calls SetFocus first. Changes are written as [text], which
 * shows how often they came and with what.
 */
#include <gmock/gmock.h>

#include "engine/platform/Device.h"
#include "engine/ui/InterfaceTest.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

struct TextFieldTest : InterfaceTest {
    TextFieldTest() {
        field.Changed.Add([this](const std::string& text) { trace += "[" + text + "]"; });
        field.Submitted.Add([this](const std::string& text) { trace += "submitted " + text; });
        field.Ended.Add([this](bool cancelled) { trace += cancelled ? "cancelled" : "ended"; });
        Frames(1);
    }
    std::string Trace() { return std::exchange(trace, {}); }

    TextField& field = AddTextField(root, "Name");
    std::string trace;
};

TEST_F(TextFieldTest, WhatIsTypedAppearsWhileItHasTheFocus) {
    Type("nobody hears this");
    EXPECT_EQ(field.GetText(), "");
    EXPECT_TRUE(field.GetPlaceholder().IsEnabled());
    EXPECT_FALSE(scene.input.caret);
    Tap(field.object);
    ASSERT_TRUE(scene.input.caret);
    EXPECT_TRUE(Rectangle(480, 334, 320, 52).Contains(scene.input.caret->Centre()));
    Type("Ann");
    Press({Key::RETURN});
    EXPECT_EQ(Trace(), "[Ann]submitted Ann");
    EXPECT_FALSE(field.GetPlaceholder().IsEnabled());
    // Return has submitted the text but kept the focus, so Escape goes back to the empty text from
    // before the tap and not to Ann.
    Type("a");
    Press({Key::ESCAPE});
    EXPECT_EQ(Trace(), "[Anna][]cancelled") << "it has what it had when the focus came";
    EXPECT_FALSE(scene.input.caret);
    // A text set by the program while the field has the focus replaces the one that Escape would
    // bring back, so "sent" does not return.
    field.SetText("sent");
    interface.SetFocus(&field);
    field.SetText("");
    Press({Key::ESCAPE});
    EXPECT_EQ(field.GetText(), "") << "the player has not taken it away";
}

TEST_F(TextFieldTest, KeysEditTheText) {
    using enum Key;
    // The text holds an o with a separate accent and an emoji of several bytes, and each counts as
    // one letter: three backspaces from the end take the emoji, the space and the accented o. Keys
    // of one inner list are pressed together, the lists one after the other.
    const struct {
        const char* name;
        std::vector<std::vector<Key>> keys;
        const char* typed;
        const char* text;
    } cases[] = {
        {"all is selected at first", {}, "x", "x"},
        {"at the end", {{END}}, "x", "one two\u0301 \U0001F600x"},
        {"backspace takes a whole letter", {{END}, {BACKSPACE}}, "", "one two\u0301 "},
        {"with its accent", {{END}, {BACKSPACE}, {BACKSPACE}, {BACKSPACE}}, "", "one tw"},
        {"delete", {{HOME}, {DELETE}}, "", "ne two\u0301 \U0001F600"},
        {"a word back", {{END}, {LEFT_CONTROL, LEFT}}, "x", "one xtwo\u0301 \U0001F600"},
        {"a word forth", {{HOME}, {LEFT_CONTROL, RIGHT}}, "x", "onex two\u0301 \U0001F600"},
        {"delete a word", {{HOME}, {LEFT_CONTROL, DELETE}}, "", " two\u0301 \U0001F600"},
        {"select", {{HOME}, {LEFT_SHIFT, RIGHT}, {LEFT_SHIFT, RIGHT}}, "x", "xe two\u0301 \U0001F600"},
        {"select to the end", {{HOME}, {RIGHT}, {LEFT_SHIFT, END}}, "x", "ox"},
        {"left of a selection", {{LEFT_CONTROL, A}, {LEFT}}, "x", "xone two\u0301 \U0001F600"},
        {"cut and paste twice",
         {{HOME}, {LEFT_SHIFT, RIGHT}, {LEFT_CONTROL, X}, {END}, {LEFT_CONTROL, V}, {LEFT_CONTROL, V}},
         "",
         "ne two\u0301 \U0001F600oo"},
        {"copy",
         {{LEFT_CONTROL, A}, {LEFT_CONTROL, C}, {HOME}, {DELETE}, {LEFT_CONTROL, A}, {LEFT_CONTROL, V}},
         "",
         "one two\u0301 \U0001F600"},
    };
    for (const auto& each : cases) {
        // The focus is taken away and given again for each case, because its arrival selects the
        // whole text; that is why the first case turns everything into x.
        interface.SetFocus(nullptr);
        field.SetText("one two\u0301 \U0001F600");
        interface.SetFocus(&field);
        for (const auto& keys : each.keys)
            Press(keys);
        Type(each.typed);
        EXPECT_EQ(field.GetText(), each.text) << each.name;
    }
}

TEST_F(TextFieldTest, OnlyWhatItAcceptsComesInUpToItsLimit) {
    const struct {
        TextField::Content content;
        const char* typed;
        const char* text;
        const char* shown;
    } cases[] = {
        {TextField::Content::ANY, "a b\n\x01<size=900%>", "a b<size=9", "a b<size=9"},
        {TextField::Content::LETTERS_AND_DIGITS, "Jöhn_ Doe-7!", "JöhnDoe7", "JöhnDoe7"},
        {TextField::Content::EMAIL, "a.b+c@d.ö e", "a.b+c@d.e", "a.b+c@d.e"},
        {TextField::Content::PASSWORD, "top secret", "top secret", "••••••••••"},
        // What joins and parts letters belongs to the text; what turns it round or ends its line does not.
        {TextField::Content::ANY, "می\u200Cخ\u202E\u2028", "می\u200Cخ", "می\u200Cخ"},
        // Its last letter would only fit in half.
        {TextField::Content::ANY, "123456789\U0001F600", "123456789", "123456789"},
    };
    // With a limit of 10 the first case drops the line break and the control character and keeps 3
    // letters and the 7 of <size=9, which the label shows as they are instead of obeying a tag. In
    // the last case the emoji counts for more than the one place left after nine digits and is
    // refused whole.
    field.limit = 10;
    interface.SetFocus(&field);
    for (const auto& each : cases) {
        field.SetText("");
        field.content = each.content;
        Type(each.typed);
        EXPECT_EQ(field.GetText(), each.text);
        EXPECT_EQ(field.GetLabel().GetText(), each.shown);
    }
    interface.GetDevice().SetClipboardText("nothing");
    field.content = TextField::Content::PASSWORD;
    // The selection made here is still there for the copy at the end. Cutting from a password
    // changes neither the clipboard nor the text; a read-only field refuses letters and Backspace
    // but can be copied from.
    Press({Key::LEFT_CONTROL, Key::A});
    Press({Key::LEFT_CONTROL, Key::X});
    EXPECT_EQ(interface.GetDevice().ClipboardText(), "nothing");
    field.content = TextField::Content::ANY;
    field.readOnly = true;
    Type("x");
    Press({Key::BACKSPACE});
    Press({Key::LEFT_CONTROL, Key::C});
    EXPECT_EQ(field.GetText(), "123456789");
    EXPECT_EQ(interface.GetDevice().ClipboardText(), "123456789");
}

TEST_F(TextFieldTest, AStrokeThatIsOverWithinAFrameCountsWithWhatWasHeld) {
    interface.GetDevice().SetClipboardText("pasted");
    interface.SetFocus(&field);
    using Kind = InputEvent::Kind;
    // All four events fall into one frame, at whose end nothing is held any more. The paste works
    // because Control is judged as of the moment when V went down.
    for (const auto& [kind, key] : {std::pair(Kind::KEY_DOWN, Key::LEFT_CONTROL), std::pair(Kind::KEY_DOWN, Key::V),
                                    std::pair(Kind::KEY_UP, Key::V), std::pair(Kind::KEY_UP, Key::LEFT_CONTROL)}) {
        scene.input.Add({.kind = kind, .key = key});
    }
    Frames(2);
    EXPECT_EQ(field.GetText(), "pasted");
    EXPECT_FALSE(scene.input.IsHeld(Key::LEFT_CONTROL));
}

// Left puts the caret between a and b, where the unfinished word is shown. An empty composition
// ends it, and the finished letters then arrive as ordinary typing, which gives the only change
// that is heard.
TEST_F(TextFieldTest, AWordInTheMakingIsShownButCountsOnlyWhenItIsDone) {
    interface.SetFocus(&field);
    Type("ab");
    Press({Key::LEFT});
    Trace();
    const auto compose = [&](const char* letters) {
        scene.input.Add({.kind = InputEvent::Kind::COMPOSITION, .text = letters, .caret = 1});
        Frames(1);
    };
    compose("にほ");
    EXPECT_EQ(field.GetLabel().GetText(), "aにほb");
    Press({Key::BACKSPACE});
    EXPECT_EQ(field.GetLabel().GetText(), "aにほb") << "the input method has the keys";
    EXPECT_EQ(Trace(), "");
    compose("");
    Type("日本");
    EXPECT_EQ(Trace(), "[a日本b]");
}

// The Hebrew letter at the start makes the line run from the right. Home goes to its right end and
// Left moves one letter onward in the text, so 1 lands behind the first letter; End goes behind
// abc.
TEST_F(TextFieldTest, ALineThatIsReadFromTheRightGoesOnToTheLeft) {
    interface.SetFocus(&field);
    Type("שלום abc");
    Press({Key::HOME});
    Press({Key::LEFT});
    Type("1");
    Press({Key::END});
    Type("2");
    EXPECT_EQ(field.GetText(), "ש1לום abc2");
}

TEST_F(TextFieldTest, TheMousePlacesTheCaretAndSelects) {
    field.SetText("iiiiiiiiii wwwwwwwwww");
    script.Click(PlaceOf(field.object, {0.02F, 0.5F}));
    Play();
    Type("<");
    script.Drag(PlaceOf(field.object, {0.02F, 0.5F}), PlaceOf(field.object, {0.99F, 0.5F}), 2);
    Play();
    Press({Key::LEFT_CONTROL, Key::C});
    EXPECT_EQ(interface.GetDevice().ClipboardText(), "<iiiiiiiiii wwwwwwwwww");
    // Two clicks select a word.
    scene.time.realNow += 10;
    // Both clicks fall on the row of i. The word they select does not include the <, so typing
    // replaces the ten i and nothing else.
    for (int click = 0; click < 2; ++click)
        script.Click(PlaceOf(field.object, {0.1F, 0.5F}));
    Play();
    Type("a");
    EXPECT_EQ(field.GetText(), "<a wwwwwwwwww");
}

TEST_F(TextFieldTest, ALongTextMovesSoThatTheCaretIsSeen) {
    interface.SetFocus(&field);
    // Both corners of the caret have to lie in the field's rectangle, so one that is cut off at an
    // edge counts as unseen.
    const auto caretIsSeen = [&] {
        const Rectangle view{480, 334, 320, 52};
        return scene.input.caret && view.Contains(scene.input.caret->Min()) && view.Contains(scene.input.caret->Max());
    };
    Type("a very long text that has no room in such a small field");
    EXPECT_TRUE(caretIsSeen());
    Press({Key::HOME});
    EXPECT_TRUE(caretIsSeen());
    field.SetText("");
    field.hasLines = true;
    for (int line = 0; line < 5; ++line) {
        Type("line");
        // With hasLines Return breaks the line instead of submitting. Later, Up from the empty
        // sixth line leads to the start of the fifth, End only to the end of that line, and
        // Control with Home to the start of the whole text.
        Press({Key::RETURN});
    }
    EXPECT_EQ(field.GetText(), "line\nline\nline\nline\nline\n");
    EXPECT_TRUE(caretIsSeen());
    Press({Key::UP});
    Type("x");
    EXPECT_EQ(field.GetText(), "line\nline\nline\nline\nxline\n");
    Press({Key::END});
    Type("y");
    EXPECT_TRUE(field.GetText().ends_with("xliney\n"));
    Press({Key::LEFT_CONTROL, Key::HOME});
    EXPECT_TRUE(caretIsSeen());
    Type("first ");
    EXPECT_TRUE(field.GetText().starts_with("first line\n"));
}

}  // namespace
}  // namespace zandrel
