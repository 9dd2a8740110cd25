/*
 * Builds the scene objects of one chat row and stores pointers to them in the row's
 * ChatMessageController, whose handlers the buttons call. A row is a column of three parts: name
 * and time, the line with disc and bubble, and the tools. They must be built in that order,
 * because on a small screen the tools go into the line instead of below it. Names, times and words
 * start out empty.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/people/ChatMessageController.h"
#include "client/people/ChatPanelMuteButton.h"
#include "client/people/PlayerDisc.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float DISC = 50;
constexpr float GAP = 6;
// 50 + 6 + 8 = 64. The name above and, on a large screen, the tools below are padded by this much,
// so a change to the disc or the gap moves them along.
constexpr float INDENT = DISC + GAP + 8;  // where the words begin
constexpr Color NAME = Color::Hex(0x7FD0FF);
constexpr Color TIME = Color::Hex(0x7F98A3);

Text& AddTime(SceneObject& row) {
    Text& time = AddLabel(row, "", style::SMALL_SIZE);
    time.color = TIME;
    time.style.wraps = false;
    return time;
}

void AddTop(ChatMessageController& view) {
    view.topPanel = &view.object.Child("Top");
    view.topPanel->Add<RowLayout>(10).padding = {INDENT, 0, 0, 0};
    view.senderText = &AddLabel(*view.topPanel, "", style::TEXT_SIZE - 1);
    view.senderText->color = NAME;
    view.senderText->style.wraps = false;
    // Name, disc and bubble lead to the same handler, so it does not matter which of them the
    // player touches.
    view.senderText->object.Add<Button>().Clicked.Add([&view] { view.OnSenderTextClicked(); });
    view.timeText = &AddTime(*view.topPanel);
}

/// In place of a code that can be followed.
void AddLink(ChatMessageController& view) {
    constexpr float ICON = 46;
    constexpr Vector2 BUTTON{104, 56};
    view.linkPanel = &view.bubble->object.Child("Link");
    view.linkPanel->Add<RowLayout>(12);
    AddRectangle(*view.linkPanel, "Icon", {ICON, ICON}).Add<Image>("icons/friends").keepsAspect = true;
    SceneObject& texts = view.linkPanel->Child("Texts");
    texts.Add<ColumnLayout>().align = LayoutAlign::START;
    Text& caption = AddLabel(texts, "", style::SMALL_SIZE + 1);
    caption.color = style::FAINT_TEXT;
    view.linkCaption = &caption.object.Add<LumoLocalizedText>("ChatPanel/JoinTeam");
    view.linkText = &AddTitle(texts, "", 26);
    view.linkText->color = Hsv(style::GOLD, 0.5, 1);
    // This button lies inside the bubble, which has a button of its own: joining goes to
    // OnMessageTextClicked, a touch on the bubble itself to OnSenderTextClicked.
    view.messageButton = &AddBasicButton(*view.linkPanel, "", Hsv(style::GREEN, 0.8, 0.8));
    view.messageButton->object.Add<LayoutSize>(BUTTON.x, BUTTON.y);
    view.messageButton->label.style.size = 22;
    view.messageButton->label.style.smallestSize = 11;
    view.messageButton->label.object.Add<LumoLocalizedText>("Generic/Join");
    view.messageButton->SetClickCallback([&view] { view.OnMessageTextClicked(); });
}

void AddWords(ChatMessageController& view) {
    SceneObject& line = view.object.Child("Line");
    view.line = &line.Add<RowLayout>(GAP);
    view.line->align = LayoutAlign::END;
    view.ownTimeText = &AddTime(line);
    view.sender = &AddRectangle(line, "Sender", {DISC, DISC});
    // The image is drawn clear. It shows nothing, but gives the button a surface of the disc's
    // size for the pointer to meet.
    view.sender->Add<Image>().color = CLEAR;
    view.sender->Add<Button>().Clicked.Add([&view] { view.OnSenderTextClicked(); });
    view.disc = &view.sender->Child("Disc").Add<PlayerDisc>(DISC);
    SceneObject& bubble = line.Child("Bubble");
    view.bubble = &bubble.Add<Image>("interface/speech-left");
    bubble.Add<RowLayout>();
    bubble.Add<Button>().Clicked.Add([&view] { view.OnSenderTextClicked(); });
    view.messageText = &AddLabel(bubble, "", style::TEXT_SIZE + 0.5F);
    view.messageText->style.align = TextAlign::START;
    view.messageText->object.Add<LayoutSize>();
    // Needs view.bubble, set above, because the link panel becomes a neighbour of messageText in
    // the bubble's row.
    AddLink(view);
}

BasicButton& AddTool(SceneObject& tools, const char* icon, const Color& color, bool hasLabel) {
    constexpr float HEIGHT = 52;
    constexpr float ICON = 32;
    constexpr float LABEL = 48;  // where it begins
    BasicButton& tool = AddBasicButton(tools, "", color);
    // It is hardly larger than their borders.
    tool.object.Get<Image>().borderPixelsPerUnit = tool.object.FindChild("Light")->Get<Image>().borderPixelsPerUnit =
        1.15F;
    // 170 wide with a caption, otherwise 52 + 4 = 56, which leaves room for little more than the
    // icon.
    tool.object.Add<LayoutSize>(hasLabel ? 170 : HEIGHT + 4, HEIGHT);
    SceneObject& picture = AddRectangle(tool.object, "Icon", {ICON, ICON});
    // Places the icon by 48 / 2 + 2 = 26 from the left edge, in the room before the caption.
    // Without a caption it stays where AddRectangle has put it.
    if (hasLabel) picture.Rect().SetPlace({0, 0.5F}, {hasLabel ? LABEL / 2 + 2 : 0, 3});
    // Otherwise the icon would take presses that are meant for the tool beneath it.
    picture.Add<Image>(icon).catchesPointer = false;
    tool.label.display = false;
    tool.label.outline = style::OUTLINE;
    tool.label.style.size = style::TEXT_SIZE - 1;
    tool.label.style.smallestSize = 10;
    tool.label.style.align = TextAlign::START;
    tool.label.rect.Stretch(LABEL, 8, 12, 4);
    // The label is switched off, not left out, so that AddTools can attach a translated caption to
    // it in both cases.
    tool.label.object.SetActive(hasLabel);
    return tool;
}

/// Below the words, or where there is little room beside them.
void AddTools(ChatMessageController& view) {
    // The screen is asked once, while the row is built. ChatPanelController::Rebuild throws the
    // rows away when the answer changes.
    const bool isSmall = GameManager::Of(view.scene).screenManager->IsScreenSmall();
    view.toolsPanel = &(isSmall ? view.line->object : view.object).Child("Tools");
    // Inside the line the tools stand beside the bubble and need no indent. Below it they are
    // pushed in by INDENT to start under the words.
    view.toolsPanel->Add<RowLayout>(GAP).padding = {isSmall ? 0 : INDENT, 0, 0, 0};
    BasicButton& mute = AddTool(*view.toolsPanel, "icons/sound", style::BUTTON, !isSmall);
    view.muteButton = &mute.object.Add<ChatPanelMuteButton>();
    view.muteButton->icon = mute.object.FindChild("Icon")->Find<Image>();
    mute.label.object.Add<LumoLocalizedText>("ChatPanel/Mute");
    mute.SetClickCallback([&view] { view.muteButton->ToggleMute(); });
    BasicButton& report = AddTool(*view.toolsPanel, "icons/flag", style::DANGER, !isSmall);
    report.label.object.Add<LumoLocalizedText>("Settings/Report");
    report.SetClickCallback([&view] { view.OnReportButtonPressed(); });
}

}  // namespace

// The controller is added first, since the three builders write into its fields.
const Template ChatMessageController::LOOK{"ChatMessage", [](SceneObject& row) {
                                               auto& view = row.Add<ChatMessageController>();
                                               row.Add<ColumnLayout>(2).align = LayoutAlign::FILL;
                                               AddTop(view);
                                               AddWords(view);
                                               AddTools(view);
                                           }};

}  // namespace zandrel
