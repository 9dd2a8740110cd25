/*
 * Builds the quick chat sheet and fits it to the screen. Build makes the fixed parts once: a
 * scrolling list with a grid of pictures and a grid of phrases, and a button for writing below.
 * LayOut then sets the sizes and must run before the sheet is of use, as Build leaves the phrase
 * cells and the list's height at zero. On a small screen it also fills the picture grid with
 * emotes and marks, and writing moves from the button into that grid.
 */
#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/hud/ChatButton.h"
#include "client/hud/CornerSheet.h"
#include "client/hud/EmoteUI.h"
#include "client/hud/MarkUI.h"
#include "client/hud/QuickChatUI.h"
#include "client/people/InGameChatManager.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float CELL_GAP = 8;
constexpr float SHEET_EDGE = 10;
constexpr std::size_t PICTURES_IN_ROW = 4;
// Five cells with four gaps between them: were a cell 60 wide, 5 * 68 - 8 = 332.
constexpr float SHEET_WIDTH = (PICTURES_IN_ROW + 1) * (CornerSheet::CELL + CELL_GAP) - CELL_GAP;
constexpr float PHRASE_HEIGHT = 58;

void AddDoor(SceneObject& place, const PictureChoice& door) {
    place.Add<Image>("interface/tab").color = style::BUTTON;
    AddRectangle(place, "Icon", {44, 44}).Add<Image>(door.picture).catchesPointer = false;
    place.Add<Button>().Clicked.Add(door.choose);
}

/// In place of a row of marks, of which this is the first.
void AddHint(SceneObject& place) {
    constexpr float ROW = PICTURES_IN_ROW * (CornerSheet::CELL + CELL_GAP) - CELL_GAP;
    Text& hint = AddLabel(place, Translate(place, "Generic/NoMarks"));
    hint.color = style::FAINT_TEXT;
    hint.style.smallestSize = style::TEXT_SIZE;
    // The negative inset stretches the label out of its own cell across the row's four picture
    // cells. With cells of 60, ROW is 264 and the inset -200, which makes the label 256 wide, 4
    // short of the row at either end.
    hint.rect.Stretch(4, 0, CornerSheet::CELL - ROW + 4, 0);
}

}  // namespace

void QuickChatUI::Build() {
    object.Add<RowLayout>();
    sheet = &CornerSheet::Add(object, "icons/chat");
    auto& column = sheet->content->Add<ColumnLayout>(CELL_GAP);
    column.padding = LayoutGroup::Padding::All(SHEET_EDGE);
    column.align = LayoutAlign::FILL;
    column.fitsWidth = column.fitsHeight = true;

    SceneObject& window = sheet->content->Child("Window");
    // Only the width is final; LayOut finds this LayoutSize again as that of the list's parent, so
    // the list must stay a direct child of the window.
    window.Add<LayoutSize>(SHEET_WIDTH, 0);
    list = &AddList(window);
    list->object.Rect().Stretch();
    list->content->Get<ColumnLayout>().spacing = CELL_GAP;
    pictures = &list->content->Child("Pictures");
    // One column more than there are pictures in a row, for the door. AddPictures must therefore
    // add exactly five children per row.
    pictures->Add<GridLayout>(Vector2{CornerSheet::CELL, CornerSheet::CELL}, Vector2{CELL_GAP, CELL_GAP}).columns =
        PICTURES_IN_ROW + 1;
    phrases = &list->content->Child("Phrases");
    phrases->Add<GridLayout>(Vector2{}, Vector2{CELL_GAP, CELL_GAP}).columns = 2;
    for (const InGameChatManager::Phrase& phrase : InGameChatManager::Phrases())
        sheet->AddLine(*phrases, phrase.picture, phrase.text).Add<ChatButton>(phrase.type);

    BasicButton& write = AddBasicButton(*sheet->content, "");
    write.object.Add<LayoutSize>(std::nullopt, PHRASE_HEIGHT);
    write.label.object.Add<LumoLocalizedText>("Chat/Write");
    write.SetClickCallback([this] { OnTextChatButtonClicked(); });
    textChatButton = &write.object;
}

void QuickChatUI::LayOut() {
    constexpr int LINES = 4;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    const float line = isSmall ? CornerSheet::CELL : PHRASE_HEIGHT;
    // Two columns and the gap between them fill the sheet: (332 - 8) / 2 = 162 for a width of 332.
    phrases->Get<GridLayout>().cell = {(SHEET_WIDTH - CELL_GAP) / 2, line};
    const float lines = isSmall ? 2 : LINES;
    // The last line needs no gap after it: on a large screen 4 * (58 + 8) - 8 = 256.
    list->object.Parent()->Get<LayoutSize>().preferredHeight = lines * (line + CELL_GAP) - CELL_GAP;
    textChatButton->SetActive(MayWrite() && !isSmall);
    pictures->SetActive(isSmall);
    if (isSmall) ShowPictures();
}

void QuickChatUI::ShowPictures() {
    // Made anew each time, so that choices and the right to write are current.
    pictures->DestroyChildren();
    AddPictures(EmoteUI::Choices(gameManager), {"icons/chat", [this] { list->Reveal(*phrases); }});
    PictureChoice write{"icons/edit", [this] { OnTextChatButtonClicked(); }};
    const std::vector<PictureChoice> marks = MarkUI::Choices(gameManager);
    // An empty choice has nothing to call, so AddPictures leaves the door's cell blank.
    AddPictures(marks, MayWrite() ? write : PictureChoice());
    // Even without marks AddPictures has added one row, of four free cells and a door. Counted
    // from the end, the fifth child is its first cell: with 15 children, index 10.
    if (marks.empty()) AddHint(*pictures->Children()[pictures->Children().size() - PICTURES_IN_ROW - 1]);
}

void QuickChatUI::AddPictures(const std::vector<PictureChoice>& choices, const PictureChoice& door) {
    // Rounds up: 6 choices need 2 rows, 4 need 1. None gives 0, which the loop raises to 1 so that
    // the door still has a place.
    const std::size_t rows = (choices.size() + PICTURES_IN_ROW - 1) / PICTURES_IN_ROW;
    for (std::size_t row = 0; row < std::max<std::size_t>(rows, 1); ++row) {
        for (std::size_t place = row * PICTURES_IN_ROW; place < (row + 1) * PICTURES_IN_ROW; ++place) {
            if (place < choices.size()) {
                sheet->AddPicture(*pictures, choices[place]);
            } else {
                // Blank cells fill up the row, or the door would slip out of the fifth column.
                AddRectangle(*pictures, "Free", {});
            }
        }
        SceneObject& last = AddRectangle(*pictures, "Door", {});
        if (row == 0 && door.choose) AddDoor(last, door);
    }
}

}  // namespace zandrel
