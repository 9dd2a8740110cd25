/*
 * Lays out the chat panel: a bar, the list of channels at the left and, beside it, one area shared
 * by the messages and two invitations. The controller's constructor calls Build, and Rebuild calls
 * it again after destroying the children, so Build has to set each pointer to a laid out object
 * anew. Small screens get a narrow list without margins and the input row at the top, large ones
 * framed panels with the input row at the bottom.
 */
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/people/ChatPanelController.h"
#include "client/people/TotalNewChatMessagesBadge.h"
#include "client/ui/BasicButton.h"
#include "client/ui/PanelPage.h"
#include "client/ui/ScreenLooks.h"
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

constexpr float CHAT_MARGIN = 18;
constexpr float LIST = 334;
constexpr float SMALL_LIST = 108;
constexpr float INPUT = 70;
constexpr float NOTICE = 38;
constexpr std::size_t MOST_LETTERS = 160;

/// In place of the messages of a team or an alliance that the player does not have.
SceneObject& AddInvitation(SceneObject& room, const char* picture, const char* text, const char* button,
                           std::function<void()> onClick) {
    SceneObject& panel = room.Child("Invitation");
    panel.Rect().Stretch();
    auto& column = panel.Add<ColumnLayout>(style::DIALOG_GAP);
    // Gathers picture, hint and button in the middle of the area instead of at its top.
    column.spread = LayoutAlign::MIDDLE;
    AddRectangle(panel, "Picture", {120, 120}).Add<Image>(picture).keepsAspect = true;
    Text& hint = AddLabel(panel, Translate(panel, text), style::FIELD_TEXT_SIZE);
    // Only the width is fixed. The height is left open, so a longer translation can take more
    // lines.
    hint.object.Add<LayoutSize>(480, std::nullopt);
    BasicButton& way = AddBasicButton(panel, Translate(panel, button), Hsv(style::GREEN, 0.8, 0.8));
    way.object.Rect().SetSize({320, 66});
    way.SetClickCallback(std::move(onClick));
    return panel;
}

}  // namespace

// Adding the controller is enough to lay out the whole panel, since its constructor does that.
const Template ChatPanelController::LOOK{"Chat", [](SceneObject& panel) {
                                             panel.Add<ChatPanelController>();
                                             panel.Add<TotalNewChatMessagesBadge>();
                                         }};

void ChatPanelController::Build() {
    // Kept in a field because the handler in Init compares it with the present screen to decide
    // whether to rebuild.
    isSmall = gameManager.screenManager->IsScreenSmall();
    const PanelPage page = AddPanelPage(object, "ChatPanel/Title");
    channelName = &AddLabel(page.corner, "", style::FIELD_TEXT_SIZE);
    channelName->object.SetActive(isSmall);
    AddIconButton(page.corner, "icons/options").Clicked.Add([this] { OnSettingsButtonClicked(); });

    SceneObject& list = page.room.Child("Channels");
    // Anchored to the left edge over the full height, so the size below is a true width but only a
    // difference in height: -2 * 18 = -36 leaves 18 free at the top and at the bottom.
    list.Rect().SetAnchors({0, 0}, {0, 1});
    list.Rect().SetPivot({0, 0.5F});
    list.Rect().SetSizeDelta(isSmall ? Vector2{SMALL_LIST, 0} : Vector2{LIST, -2 * CHAT_MARGIN});
    list.Rect().SetAnchoredPosition({isSmall ? 0 : CHAT_MARGIN, 0});
    if (isSmall) {
        SceneObject& ground = list.Child("Ground");
        // The ground reaches out to the left beyond the safe area, so that no bare strip shows
        // beside the list.
        ground.Rect().Stretch(-BEYOND_SAFE_AREA, 0, 0, 0);
        ground.Add<Image>().color = style::BAR;
    } else {
        list.Add<Image>("interface/panel");
    }
    // CreateEntry puts the channels in here, and MoveToPlace counts on nothing else being among
    // them.
    chatGroupContainer = AddList(list).content.Get();
    chatGroupContainer->Get<ColumnLayout>().spacing = 8;

    SceneObject& right = page.room.Child("Right");
    if (isSmall) {
        right.Rect().Stretch(SMALL_LIST, 0, 0, 0);
    } else {
        // Starts after the list and its margin, 334 + 18 = 352, and a gap. The numbers have to
        // follow those of the list above.
        right.Rect().Stretch(LIST + CHAT_MARGIN + style::GAP, CHAT_MARGIN, CHAT_MARGIN, CHAT_MARGIN);
        right.Add<Image>("interface/panel");
    }
    // The messages and the two invitations fill the same area, so only one of them can be shown at
    // a time.
    rightMessagePanel = &right.Child("Messages");
    rightMessagePanel->Rect().Stretch();
    BuildMessages();
    teamPlaceholder = &AddInvitation(right, "icons/friends", "ChatPanel/NoTeam", "Social/AddTeammateTitle",
                                     [this] { ShowAddTeammateDialog(gameManager); });
    alliancePlaceholder = &AddInvitation(right, "icons/alliance", "ChatPanel/NoAlliance", "ChatPanel/FindAlliance",
                                         [this] { OnAllianceButtonClicked(); });
    // Comes last, when all three panels exist. No channel is selected at this point.
    ShowRightPanel(nullptr);
}

/// On a phone one writes at the top, since its keyboard covers the lower half.
void ChatPanelController::BuildMessages() {
    const float edge = isSmall ? 0 : 14;
    // The room that the input row takes from the list. On a large screen this is 14 + 70 and a
    // gap.
    const float inputEnd = edge + INPUT + style::GAP;
    SceneObject& well = rightMessagePanel->Child("Well");
    // The arguments go left, bottom, right, top. The larger inset is on the side where the input
    // row lies, at the top on a small screen and at the bottom on a large one.
    well.Rect().Stretch(edge, isSmall ? edge : inputEnd, edge, isSmall ? inputEnd : edge);
    if (!isSmall) well.Add<Image>("interface/tab").color = style::WELL.WithAlpha(0.7F);
    messageList = &AddList(well);
    messageList->content->Get<ColumnLayout>().spacing = 8;
    emptyHint = &AddLabel(well, Translate(object, "ChatPanel/Empty"), style::FIELD_TEXT_SIZE);
    emptyHint->color = style::FAINT_TEXT;
    // Lies over the lower end of the list without taking room from it, and stays hidden until
    // there is something to tell.
    SceneObject& notice = well.Child("Unsent");
    notice.Rect().SetAnchors({0, 0}, {1, 0});
    notice.Rect().SetPivot({0.5F, 0});
    notice.Rect().SetSizeDelta({0, NOTICE});
    notice.Add<Image>().color = style::BAR;
    unsentNotice = &AddLabel(notice, "", style::TEXT_SIZE);
    unsentNotice->color = style::MARK;
    notice.SetActive(false);

    // Used for both anchor and pivot, so the input row hangs from the top edge with 1 and stands
    // on the bottom edge with 0.
    const float side = isSmall ? 1 : 0;
    if (isSmall) {
        SceneObject& ground = rightMessagePanel->Child("Ground");
        ground.Rect().SetAnchors({0, side}, {1, side});
        ground.Rect().SetPivot({0.5F, side});
        ground.Rect().SetSizeDelta({0, inputEnd});
        // Moves the right edge outwards, as the ground of the list does on the left. It comes
        // after the size, which would otherwise set that edge back.
        ground.Rect().SetOffsetMax({BEYOND_SAFE_AREA, 0});
        ground.Add<Image>().color = style::BAR;
    }
    SceneObject& row = rightMessagePanel->Child("Input");
    row.Rect().SetAnchors({0, side}, {1, side});
    row.Rect().SetPivot({0.5F, side});
    // On a small screen the edge is 0, so 8 is taken and the row is 16 narrower than its panel. On
    // a large one it is 2 * 14 = 28.
    row.Rect().SetSizeDelta({-2 * std::max(edge, 8.0F), INPUT});
    row.Rect().SetAnchoredPosition({0, isSmall ? -6 : edge});
    auto& layout = row.Add<RowLayout>(style::GAP);
    layout.align = LayoutAlign::FILL;
    messageInput = &AddTextField(row, Translate(object, "Chat/Write"));
    // Asks for no width of its own and grows into what the button, 168 wide, leaves over.
    messageInput->object.Add<LayoutSize>(0, INPUT).widthGrowth = 1;
    messageInput->limit = MOST_LETTERS;
    // The words are to stay in the field until they have arrived, so submitting must not empty it.
    messageInput->keepsText = true;
    // Submitting from the field and pressing the button take the same path, so whatever
    // OnSendButtonClicked checks holds for both.
    messageInput->Submitted.Add([this](const std::string&) { OnSendButtonClicked(); });
    sendButton = &AddBasicButton(row, Translate(object, "Chat/Send"), style::MAIN_BUTTON);
    sendButton->object.Add<LayoutSize>(168, INPUT);
    sendButton->SetClickCallback([this] { OnSendButtonClicked(); });
}

}  // namespace zandrel
