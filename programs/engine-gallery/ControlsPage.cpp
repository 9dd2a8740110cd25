/*
 * Shows the controls of the interface in eight cards, four in a row. Most of the functions fill a
 * column from AddStack, while the list and the grid take the body of the card itself. Where a
 * control has something to report, its handler writes into a line of text from AddAnswer. Such
 * handlers hold references to objects of the same page, so the text has to live as long as the
 * control.
 */
#include "Cards.h"
#include "Pages.h"
#include "core/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {
namespace {

/// Children as wide as the card, one below the other.
SceneObject& AddStack(SceneObject& card) {
    ColumnLayout& column = AddColumn(card);
    // The body of a card already keeps a distance from the edges, so the column adds none of its
    // own.
    column.padding = {};
    column.align = LayoutAlign::FILL;
    return column.object;
}

/// A line that says what a control has done.
Text& AddAnswer(SceneObject& stack, std::string_view text) {
    Text& answer = AddLabel(stack, text, style::SMALL_SIZE);
    answer.color = style::FAINT_TEXT;
    return answer;
}

void ShowButtons(SceneObject& stack) {
    Button& play = AddButton(stack, "Play", style::MAIN_BUTTON);
    AddButton(stack, "Not yet").interactable = false;
    Text& answer = AddAnswer(stack, "Click or hold it");
    // The count lives inside the handler, which is why the lambda is mutable. It is raised before
    // it is shown, so the first click reads 1, and it starts from 0 whenever the page is built.
    play.Clicked.Add([&answer, clicks = 0]() mutable { answer.SetText(Format("Clicked {0} times", ++clicks)); });
    play.Held.Add([&answer] { answer.SetText("Held"); });
}

void ShowToggles(SceneObject& stack) {
    AddToggle(stack, "Music").SetOn(true);
    AddToggle(stack, "Vibration");
    AddToggle(stack, "Show names").SetOn(true);
}

/// One of them is always on.
void ShowChoice(SceneObject& stack) {
    auto& group = stack.Add<ToggleGroup>();
    for (const char* size : {"Alone", "In pairs", "In fours"})
        AddChoice(stack, size, group);
    // Done after the loop, since the search needs a toggle to find and its result is used without
    // a check.
    stack.FindBelow<Toggle>(SceneObject::Finding::ALL)->SetOn(true);
}

void ShowSliders(SceneObject& stack) {
    // The handler is added after the value is set, so this first text is written by hand and has
    // to match the 0.6 below.
    Text& answer = AddAnswer(stack, "Volume 60 %");
    Slider& volume = AddSlider(stack);
    volume.SetValue(0.6F);
    // Rounding hides the small errors of floating point, so 0.6 reads as 60.
    volume.Changed.Add([&answer](float value) { answer.SetText(Format("Volume {0} %", std::lround(value * 100))); });
    Slider& players = AddSlider(stack);
    players.wholeNumbers = true;
    // Comes before the value, so that 3 already lies within the range when it is set.
    players.SetRange(1, 5);
    players.SetValue(3);
}

void ShowDropdown(SceneObject& stack) {
    Dropdown& language = AddDropdown(stack, {"English", "Deutsch", "Español", "Français", "日本語", "Русский"});
    Text& answer = AddAnswer(stack, "");
    // The option is a position in the list counted from 0, so 1 gives "Chosen: Deutsch". Until the
    // first change the answer stays empty.
    language.Changed.Add(
        [&answer, &language](std::size_t option) { answer.SetText("Chosen: " + language.Options()[option]); });
}

void ShowTextFields(SceneObject& stack) {
    TextField& name = AddTextField(stack, "Your name");
    name.limit = 13;
    AddTextField(stack, "Password").content = TextField::Content::PASSWORD;
    Text& answer = AddAnswer(stack, "Enter sends it");
    // Only the name field has a handler. The password is never shown in the answer.
    name.Submitted.Add([&answer](const std::string& text) { answer.SetText("Hello, " + text + "!"); });
}

void ShowList(SceneObject& card) {
    card.Add<Image>("interface/field");
    // The rows go into the content of the scroll view and not into the card, or they would not
    // move with it.
    SceneObject& rows = *AddList(card).content;
    for (int level = 1; level <= 20; ++level)
        AddLabel(rows, Format("Level {0}", level), style::SMALL_SIZE);
}

void ShowLayout(SceneObject& card) {
    // The body of a card of 296 is 264 wide, which is just four cells of 57 and three gaps of 12.
    // The twelve pictures thus make three rows, 195 high, within the 236 that are there.
    auto& grid = card.Add<GridLayout>(Vector2{57, 57}, Vector2{12, 12});
    for (const char* picture :
         {"interface/icon-sword", "interface/icon-shield", "interface/icon-heart", "interface/icon-bolt",
          "interface/icon-flame", "interface/icon-gem", "interface/icon-note", "world/coin", "world/gold",
          "world/chest", "world/bush", "world/rock"}) {
        // The cells are square, and pictures of another shape would be stretched without this.
        grid.object.Child(picture).Add<Image>(picture).keepsAspect = true;
    }
}

}  // namespace

const Template CONTROLS_PAGE("Controls", [](SceneObject& page) {
    // Eight cards of 296 fill the room exactly, as four columns and two rows.
    SceneObject& cards = AddCards(page, {296, 296});
    ShowButtons(AddStack(AddCard(cards, "Buttons")));
    ShowToggles(AddStack(AddCard(cards, "Toggles")));
    ShowChoice(AddStack(AddCard(cards, "One of several")));
    ShowSliders(AddStack(AddCard(cards, "Sliders")));
    ShowDropdown(AddStack(AddCard(cards, "A dropdown")));
    ShowTextFields(AddStack(AddCard(cards, "Text fields")));
    ShowList(AddCard(cards, "A list to scroll"));
    ShowLayout(AddCard(cards, "A grid"));
});

}  // namespace zandrel
