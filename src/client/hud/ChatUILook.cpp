/*
 * Builds the chat window of a match: a sheet, a header on larger screens, the list of messages and
 * the row in which one writes. The template at the end adds the ChatUI and hands it to the
 * helpers, which create the children and store the list, the hint and the input in its fields. On
 * a small screen the order is turned round, with the input on top, the messages beneath it and no
 * header.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/hud/ChatUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Closeable.h"
#include "client/ui/LightScrim.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE{400, 400};
constexpr float CHAT_MARGIN = 16;
constexpr float HEADER = 64;
constexpr float INPUT = 68;
constexpr float INPUT_MARGIN = 14;
constexpr std::size_t MOST_LETTERS = 100;

bool IsOnPhone(const ChatUI& window) {
    return GameManager::Of(window.scene).screenManager->IsScreenSmall();
}

void AddHeader(ChatUI& window) {
    SceneObject& header = window.object.Child("Header");
    header.Rect().Stretch(4, SIZE.y - HEADER, 4, 4);
    header.Add<Image>("interface/tab").color = Color::Hex(0x2F6074);
    SceneObject& line = window.object.Child("Line");
    // Reaches from 334 to 338 of the 400 in height, while the header begins at 336, so the two
    // overlap by 2.
    line.Rect().Stretch(4, SIZE.y - HEADER - 2, 4, HEADER - 2);
    line.Add<Image>().color = style::MARK;

    AddImage(header, "Icon", "icons/chat", {0, 0.5F}, {32, 0}, {34, 34}).keepsAspect = true;
    Text& title = AddLabel(header, Translate(header, "Chat/ThisMatch"), style::TEXT_SIZE + 1);
    title.style.align = TextAlign::START;
    title.rect.Stretch(60, 0, 60, 0);
    SceneObject& close = AddRectangle(header, "Close", {HEADER, HEADER - 4});
    close.Rect().SetAnchors({1, 0.5F});
    close.Rect().SetPivot({1, 0.5F});
    // The clear image gives the button a surface of 64 by 60, and the cross lets the pointer
    // through so that a touch on it still reaches the button.
    close.Add<Image>().color = CLEAR;
    AddRectangle(close, "Cross", {32, 32}).Add<Image>("interface/icon-close").catchesPointer = false;
    close.Add<Button>().Clicked.Add([&window] { window.Close(true); });
}

void AddMessages(ChatUI& window) {
    SceneObject& room = window.object.Child("Messages");
    // Kept free for the input row: 68 and its margin of 14 make 82. On larger screens this and the
    // 66 for the header leave 252 of 400 to the messages.
    constexpr float BESIDE_INPUT = INPUT + INPUT_MARGIN;
    IsOnPhone(window) ? room.Rect().Stretch(2, 4, 2, BESIDE_INPUT)
                      : room.Rect().Stretch(2, BESIDE_INPUT, 2, HEADER + 2);
    window.messages = &AddList(room);
    window.messages->content->Get<ColumnLayout>().spacing = 5;
    Text& hint = AddLabel(room, Translate(room, "ChatPanel/Empty"));
    hint.color = style::FAINT_TEXT;
    hint.rect.Stretch(30, 0, 30, 0);
    window.emptyHint = &hint.object;
}

void AddInput(ChatUI& window) {
    SceneObject& row = window.object.Child("Input");
    // At 1 the anchors, the pivot and a margin of -14 hold the row to the upper edge, at 0 they
    // hold it to the lower one with +14. AddMessages must leave its room at the same end, or the
    // two overlap.
    const float end = IsOnPhone(window) ? 1 : 0;
    row.Rect().SetAnchors({0, end}, {1, end});
    row.Rect().SetPivot({0.5F, end});
    row.Rect().SetSizeDelta({-2 * INPUT_MARGIN, INPUT});
    row.Rect().SetAnchoredPosition({0, end == 0 ? INPUT_MARGIN : -INPUT_MARGIN});
    row.Add<RowLayout>(10).align = LayoutAlign::FILL;
    window.input = &AddTextField(row, Translate(row, "Chat/Write"));
    window.input->object.Add<LayoutSize>(0, INPUT).widthGrowth = 1;
    window.input->limit = MOST_LETTERS;
    window.input->Submitted.Add([&window](const std::string&) { window.OnSubmit(); });
    BasicButton& send = AddBasicButton(row, "", style::MAIN_BUTTON);
    send.object.Add<LayoutSize>(INPUT, INPUT);
    AddImage(send.object, "Icon", "icons/send", {0.5F, 0.5F}, {2, 3}, {40, 40}).catchesPointer = false;
    send.SetClickCallback([&window] { window.OnSubmit(); });
}

/// In the corner, so that most of the fight is seen beside it. On a phone it hangs below the buttons there and begins
/// with what one writes, for the keyboard covers the lower half.
void PlaceWindow(ChatUI& window) {
    constexpr float BELOW_BUTTONS = 92;
    RectTransform& place = window.object.Rect();
    const bool isOnPhone = IsOnPhone(window);
    place.SetAnchors({0, 0}, {0, isOnPhone ? 1.0F : 0.0F});
    place.SetPivot({0, 0});
    // On a phone the height is relative to the parent: of 500 it takes 500 - 92 - 16 = 392, and
    // set 16 above the bottom it ends 92 below the top.
    place.SetSizeDelta({SIZE.x, isOnPhone ? -BELOW_BUTTONS - CHAT_MARGIN : SIZE.y});
    place.SetAnchoredPosition({isOnPhone ? style::MARGIN : CHAT_MARGIN, CHAT_MARGIN});
}

}  // namespace

const Template ChatUI::LOOK{"MatchChat", [](SceneObject& dialog) {
                                dialog.Add<Image>("interface/sheet");
                                auto& window = dialog.Add<ChatUI>();
                                window.closeable = &dialog.Add<Closeable>();
                                window.startsWithNewest = IsOnPhone(window);
                                dialog.Add<LightScrim>();
                                PlaceWindow(window);
                                // The flag has to be set before this, as it also decides whether
                                // there is a header.
                                if (!window.startsWithNewest) AddHeader(window);
                                AddMessages(window);
                                AddInput(window);
                            }};

}  // namespace zandrel
