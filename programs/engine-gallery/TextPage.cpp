/*
 * Shows four cards on what the text of the interface can do: scripts, wrapping, fitting and marks.
 * Most of it is layout that is set once. Two handlers work later: the slider's changes the width
 * of the paper, and the one for links replaces the line that was clicked. AddLine makes empty
 * lines, and ShowMarks decides for each whether its words are read as marks or shown as they are.
 */
#include "Cards.h"
#include "Pages.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// Each sign is shown by the first font that has it. Lines run as their language is read.
void ShowScripts(SceneObject& card) {
    ColumnLayout& column = AddColumn(card);
    column.padding = {style::MARGIN, style::GAP, style::MARGIN, style::GAP};
    // The lines take the whole width of the card, so that START can bring each one to the edge
    // where its script begins, which is the right one for Arabic.
    column.spread = LayoutAlign::FILL;
    column.align = LayoutAlign::FILL;
    card.Add<Image>("interface/field");
    for (const char* greeting :
         {"Welcome, brave guardians!", "Добро пожаловать, стражи!", "أهلا بكم أيها الحراس الـ 12!",
          "ようこそ、勇敢な守護者たち！", "वीर रक्षकों, आपका स्वागत है!"}) {
        Text& line = AddLabel(column.object, greeting);
        line.style.align = TextAlign::START;
    }
}

/// Lines break anew whenever the width changes.
void ShowWrapping(SceneObject& card) {
    SceneObject& paper = card.Child("Paper");
    // Leaves 60 free at the bottom for the slider, which is 44 high.
    paper.Rect().Stretch(0, 60, 0, 0);
    paper.Add<Image>("interface/field");
    Text& story = paper.Child("Story").Add<Text>(
        "At dawn the gates open. Twelve guardians run for wood, stone and gold, and build what will keep them alive "
        "until the poison has taken all but the heart of the arena.",
        22);
    story.color = style::TEXT;
    story.style.height = TextHeight::TOP;
    // Bound to both sides of the paper, with margins of 16, so the story gets its width from the
    // paper and wraps anew along with it.
    story.rect.SetAnchors({0, 0}, {1, 1});
    story.rect.SetPivot({0, 0.5F});
    story.rect.Stretch(16, 12, 16, 12);

    // A child of the card and not of the paper, or it would shrink under the finger that drags it.
    Slider& width = AddSlider(card);
    width.object.Rect().SetAnchors({0, 0}, {1, 0});
    width.object.Rect().SetPivot({0.5F, 0});
    width.object.Rect().SetSizeDelta({0, 44});
    width.object.Rect().SetAnchoredPosition({0, 0});
    // The slider's value is the right anchor, so 0.8 makes the paper four fifths as wide as the
    // card. The handler is in place before range and value are set, so that changes made by those
    // reach the paper too.
    width.Changed.Add([&paper](float share) { paper.Rect().SetAnchors({0, 0}, {share, 1}); });
    // Comes before the value, so that 0.8 is judged by this range. The lower end keeps the paper
    // from closing altogether.
    width.SetRange(0.4F, 1);
    width.SetValue(0.8F);
}

/// The same words in less and less room.
void ShowFitting(SceneObject& card) {
    RowLayout& row = AddRow(card);
    row.align = LayoutAlign::FILL;
    for (const float width : {268.0F, 174.0F, 110.0F}) {
        SceneObject& box = AddRectangle(row.object, "Box", {width, 0});
        box.Add<Image>("interface/field");
        Text& text = AddLabel(box, "The last guardian standing wins", 40);
        // With 12 off each side the words have 244, 150 and 86 units to fit in.
        text.rect.Stretch(12, 12, 12, 12);
        // Lets the letters shrink from 40 down to 10 as the box requires.
        text.style.smallestSize = 10;
    }
}

Text& AddLine(SceneObject& column) {
    Text& line = AddLabel(column, "");
    line.style.align = TextAlign::START;
    return line;
}

/// Marks are read in texts of our own alone: what a player wrote is shown as it stands.
void ShowMarks(SceneObject& card) {
    card.Add<Image>("interface/field");
    ColumnLayout& column = AddColumn(card);
    column.spread = LayoutAlign::FILL;
    column.align = LayoutAlign::FILL;
    AddLine(column.object)
        .SetMarkedText(
            "You found <color=#FFCF4A>300 gold</color> and a <color=#7DF3FF>rare gem</color>. "
            "<size=75%>They are yours until somebody takes them.</size>");
    // SetText reads no marks, so the brackets appear in the line letter for letter. Words that
    // come from players have to take this way.
    AddLine(column.object).SetText("Mira: I am <color=red>not</color> afraid!");

    Text& links = AddLine(column.object);
    // What follows the equals sign is handed to the handler, not the words on show: a click on
    // "rules" passes on "the rules".
    links.SetMarkedText(
        "Read the <link=the rules><color=#A5E070>rules</color></link> or ask "
        "<link=a friend><color=#A5E070>a friend</color></link>.");
    // The new sentence is put together before SetText replaces the old text. It holds no marks, so
    // the links are gone after the first click.
    links.LinkClicked.Add([&links](const std::string& link) { links.SetText("You chose " + link + "."); });
}

}  // namespace

const Template TEXT_PAGE("Text", [](SceneObject& page) {
    SceneObject& cards = AddCards(page, {608, 296});
    ShowScripts(AddCard(cards, "Five scripts, one text style"));
    ShowWrapping(AddCard(cards, "Lines that break where they must"));
    ShowFitting(AddCard(cards, "Letters as large as there is room"));
    ShowMarks(AddCard(cards, "Colours, sizes and links"));
});

}  // namespace zandrel
