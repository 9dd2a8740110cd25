/*
 * Builds the alliance page as two sheets side by side: a column of fixed width with crest, name,
 * description, rewards and buttons, and beside it the member list, which takes the remaining
 * width. Build starts both halves, and BuildAlliance goes on to BuildRewards and BuildButtons. The
 * parts that change later are kept in pointer fields of the view, and several texts start empty,
 * so they need filling before they show anything. Clicks reach the view's AllianceView... methods
 * through callbacks that capture the view itself, so they must not fire once it is gone.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceLooks.h"
#include "client/people/AllianceViewNEW.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CountBadge.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float MARGIN = 20;
constexpr float ALLIANCE_WIDTH = 392;
constexpr float HEADINGS = 60;

// The label starts empty and gets its words from LumoLocalizedText, so `text` is a translation key
// and not the words to show.
BasicButton& AddSmallButton(SceneObject& row, const char* text, const Color& color) {
    BasicButton& button = AddBasicButton(row, "", color);
    // A base width of 0 with a growth of 1 gives buttons in the same row equal claims to its
    // width, whatever their colour or key.
    auto& size = button.object.Add<LayoutSize>(0, 58);
    size.widthGrowth = 1;
    size.leastHeight = 54;
    // Translations differ in length, so the label may shrink from 22 down to 12.
    button.label.style.size = 22;
    button.label.style.smallestSize = 12;
    button.label.object.Add<LumoLocalizedText>(text);
    FitWidthToLabel(button.object, button.label);
    return button;
}

}  // namespace

void AllianceViewNEW::Build() {
    object.Rect().Stretch();
    page = &object.Child("Page");
    page->Rect().Stretch(MARGIN, MARGIN, MARGIN, MARGIN);
    SceneObject& alliance = page->Child("Alliance");
    // Both anchors lie at x 0, so the width comes from the size delta alone. In y they span 0 to
    // 1, so a delta of 0 there means the full height of the page.
    alliance.Rect().SetAnchors({0, 0}, {0, 1});
    alliance.Rect().SetPivot({0, 0.5F});
    alliance.Rect().SetSizeDelta({ALLIANCE_WIDTH, 0});
    alliance.Add<Image>("interface/sheet");
    BuildAlliance(alliance);
    SceneObject& members = page->Child("Members");
    // The member sheet begins at 392 + 14 = 406 from the left, which leaves a gap of 14 beside the
    // alliance sheet. A change of ALLIANCE_WIDTH moves both.
    members.Rect().Stretch(ALLIANCE_WIDTH + 14);
    members.Add<Image>("interface/sheet");
    BuildMembers(members);
}

void AllianceViewNEW::BuildAlliance(SceneObject& sheet) {
    // The column stacks its children in the order in which they are added, so the order of the
    // calls below is the order on the screen.
    auto& column = sheet.Add<ColumnLayout>(10);
    column.padding = {18, 20, 18, 16};
    column.align = LayoutAlign::FILL;
    column.spread = LayoutAlign::FILL;
    SceneObject& crest = AddAllianceCrest(sheet, 190);
    // The edit button and the length label both hang below this container, so switching it off
    // hides the two together.
    editButtonContainer = &AddRectangle(crest, "Edit", {56, 56});
    editButtonContainer->Rect().SetCorner({1, 1}, {-2, -2});
    BasicButton& edit = AddBasicButton(*editButtonContainer, "", Hsv(style::TEAL, 0.8, 0.6));
    edit.object.Rect().Stretch();
    // The pen lies on top of the button and must let the pointer through, or it would take the
    // click.
    AddRectangle(edit.object, "Pen", {34, 34}).Add<Image>("icons/edit").catchesPointer = false;
    edit.SetClickCallback([this] { AllianceViewEdit(); });
    allianceDescriptionLength = &AddLabel(*editButtonContainer, "", 14);
    allianceDescriptionLength->color = style::FAINT_TEXT;
    // Negative insets let the label reach beyond its container of 56 by 56. It becomes 56 + 10 +
    // 10 = 76 wide, starts 58 below the container's top, just under its edge, and is 56 - 58 + 20
    // = 18 high.
    allianceDescriptionLength->rect.Stretch(-10, -20, -10, 58);

    allianceName = &AddLabel(sheet, "", 30);
    allianceName->style.smallestSize = 16;
    // The name stays on one line, so a long one has to shrink, from 30 down to 16.
    allianceName->style.wraps = false;
    allianceName->object.Add<LayoutSize>(std::nullopt, 36);
    allianceDescription = &AddLabel(sheet, "", style::TEXT_SIZE);
    allianceDescription->color = style::FAINT_TEXT;
    allianceDescription->style.smallestSize = 12;
    // The description would like a height of 64 but can give way down to 40 when the column is
    // short of room.
    allianceDescription->object.Add<LayoutSize>(std::nullopt, 64).leastHeight = 40;
    BuildRewards(sheet);
    BuildButtons(sheet);
}

/// How many won, and what it is worth.
void AllianceViewNEW::BuildRewards(SceneObject& column) {
    constexpr float KEY = 38;
    SceneObject& well = column.Child("Rewards");
    well.Add<LayoutSize>(std::nullopt, 84).leastHeight = 66;
    well.Add<Image>("interface/tab").color = style::WELL;
    AddImage(well, "Key", "icons/key", {0, 0.5F}, {28, 0}, {KEY, KEY}).catchesPointer = false;
    // `low` and `high` are fractions of the well's height, counted from its bottom. The two lines
    // meet at 0.48 and 0.5, but the insets of 2 keep them apart: at a height of 84 the lower one
    // ends at 42 - 2 = 40 and the upper one begins at about 40.3 + 2 = 42.3. The left inset of 52
    // leaves room for the key.
    const auto addLine = [&well](float low, float high) {
        Text& line = AddLabel(well, "", style::TEXT_SIZE);
        line.style.align = TextAlign::START;
        line.style.smallestSize = 11;
        line.rect.SetAnchors({0, low}, {1, high});
        line.rect.SetOffsetMin({52, 2});
        line.rect.SetOffsetMax({-6, -2});
        return &line;
    };
    winsOfYesterday = addLine(0.48F, 0.96F);
    worthOfWins = addLine(0.06F, 0.5F);
    worthOfWins->color = style::MARK;
}

void AllianceViewNEW::BuildButtons(SceneObject& column) {
    collectRewardAllianceButton = &AddBasicButton(column, "", style::MAIN_BUTTON);
    collectRewardAllianceButton->object.Add<LayoutSize>(std::nullopt, 76).leastHeight = 62;
    collectRewardAllianceButton->label.style.smallestSize = 14;
    collectRewardAllianceButton->SetClickCallback([this] { AllianceViewCollectReward(); });
    // The two smaller buttons share a row of their own, so the column treats them as one child
    // below the reward button.
    SceneObject& row = column.Child("Buttons");
    row.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    leaveAllianceButton = &AddSmallButton(row, "Social/LeaveAllianceButton", style::DANGER);
    leaveAllianceButton->SetClickCallback([this] { AllianceViewLeave(); });
    inviteAllianceButton = &AddSmallButton(row, "Social/AddMember", style::BUTTON);
    inviteAllianceButton->SetClickCallback([this] { AllianceViewInvite(); });
}

void AllianceViewNEW::BuildMembers(SceneObject& sheet) {
    SceneObject& headings = sheet.Child("Headings");
    headings.Rect().SetAnchors({0, 1}, {1, 1});
    headings.Rect().SetPivot({0.5F, 1});
    // The strip is 36 narrower than the sheet, so 18 stay free on either side. Hanging from the
    // top and moved down by 8, it covers 8 to 68.
    headings.Rect().SetSizeDelta({-36, HEADINGS});
    headings.Rect().SetAnchoredPosition({0, -8});
    allianceMemberCountLabel = &AddLabel(headings, "", 22);
    allianceMemberCountLabel->style.align = TextAlign::START;
    // Keeps 300 free on the right for the request button, which is 264 wide, so a long count
    // cannot run into it.
    allianceMemberCountLabel->rect.Stretch(6, 2, 300, 2);

    allianceRequestButton = &AddBasicButton(headings, "", Hsv(style::GREEN, 0.8, 0.75));
    allianceRequestButton->object.Rect().SetAnchors({1, 0.5F});
    allianceRequestButton->object.Rect().SetPivot({1, 0.5F});
    allianceRequestButton->object.Rect().SetSize({264, 52});
    allianceRequestButton->object.Rect().SetAnchoredPosition({0, 0});
    allianceRequestButton->label.display = false;
    allianceRequestButton->label.outline = style::OUTLINE;
    allianceRequestButton->label.style.size = style::TEXT_SIZE;
    allianceRequestButton->label.style.smallestSize = 11;
    allianceRequestButton->label.object.Add<LumoLocalizedText>("Settings/Account/AllianceRequests");
    allianceRequestButton->SetClickCallback([this] { AllianceViewRequests(); });
    requestsAvailableBadge = &AddCountBadge(allianceRequestButton->object, numRequests);

    SceneObject& room = sheet.Child("Room");
    // The list begins 60 + 12 = 72 below the top, 4 under the end of the headings at 68.
    room.Rect().Stretch(16, 16, 16, HEADINGS + 12);
    allianceMembersHolder = &AddList(room);
    // The list brings its own column layout, and just the spacing and the top padding are changed
    // here.
    auto& rows = allianceMembersHolder->content->Get<ColumnLayout>();
    rows.spacing = 8;
    rows.padding.top = 14;  // of the crown
}

}  // namespace zandrel
