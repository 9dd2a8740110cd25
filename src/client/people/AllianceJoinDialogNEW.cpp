/*
 * Builds a page with two switchable lists on the left and a panel for founding an alliance on the
 * right. The constructor creates the fixed parts once; the rows come later, when the page is
 * enabled, from what the AllianceManager already holds. While the page stays enabled, the
 * manager's signals for invites and available alliances refill the list they concern. Changing the
 * tab only shows one list and hides the other, so both are kept up to date whichever is visible.
 */
#include "client/people/AllianceJoinDialogNEW.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceDoc.h"
#include "client/people/AllianceDocViewItem.h"
#include "client/people/AllianceLooks.h"
#include "client/people/AllianceManager.h"
#include "client/people/CreateAllianceUI.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/CountBadge.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::ALLIANCE;
constexpr float DIALOG_MARGIN = 20;
constexpr float FOUNDING_WIDTH = 384;
constexpr float TABS_HEIGHT = 58;
// These numbers follow the order in which BuildTabs adds the choices. If that order changes, they
// must change with it, or a tab would open the other list.
constexpr std::size_t OPEN_ALLIANCES = 0;
constexpr std::size_t INVITES = 1;

}  // namespace

// Adding the component is enough, because its constructor builds everything below the page.
const Template AllianceJoinDialogNEW::LOOK{"AllianceJoin",
                                           [](SceneObject& page) { page.Add<AllianceJoinDialogNEW>(); }};

AllianceJoinDialogNEW::AllianceJoinDialogNEW() {
    Build();
}

void AllianceJoinDialogNEW::Build() {
    object.Rect().Stretch();
    SceneObject& lists = object.Child("Lists");
    // The right inset is 20 + 384 + 14 = 418: the outer margin, the founding panel and a gap of 14
    // between both sheets. The lists take whatever width is left.
    lists.Rect().Stretch(DIALOG_MARGIN, DIALOG_MARGIN, DIALOG_MARGIN + FOUNDING_WIDTH + 14, DIALOG_MARGIN);
    lists.Add<Image>("interface/sheet");
    BuildTabs(lists);
    suggestedAlliancesPanel = AddPage(lists, "Social/NoAlliances");
    invitePanel = AddPage(lists, "Social/NoInvites");
    SceneObject& founding = object.Child("Founding");
    // Both horizontal anchors lie on the right edge, so the offsets of -404 and -20 give a fixed
    // width of 384, while the height follows the dialog.
    founding.Rect().SetAnchors({1, 0}, {1, 1});
    founding.Rect().SetPivot({1, 0.5F});
    founding.Rect().SetOffsetMin({-DIALOG_MARGIN - FOUNDING_WIDTH, DIALOG_MARGIN});
    founding.Rect().SetOffsetMax({-DIALOG_MARGIN, -DIALOG_MARGIN});
    founding.Add<Image>("interface/sheet");
    BuildFounding(founding);
}

void AllianceJoinDialogNEW::BuildTabs(SceneObject& sheet) {
    SceneObject& row = sheet.Child("Tabs");
    row.Rect().SetAnchors({0, 1}, {1, 1});
    row.Rect().SetPivot({0.5F, 1});
    // The width is relative to the sheet: -36 leaves 18 free on each side.
    row.Rect().SetSizeDelta({-36, TABS_HEIGHT});
    row.Rect().SetAnchoredPosition({0, -16});
    row.Add<RowLayout>(8);
    tabs = &row.Add<ChoiceButtons>();
    tabs->AddChoice(row, "").label.object.Add<LumoLocalizedText>("Social/OpenAlliances");
    BasicButton& invites = tabs->AddChoice(row, "");
    invites.label.object.Add<LumoLocalizedText>("Social/Invitations");
    // AddCountBadge also sets numRequests to the badge's text, which SetupInvites writes to. The
    // badge therefore has to exist before the page is first enabled.
    RequestsAvailableBadge = &AddCountBadge(invites.object, numRequests);
    tabs->Changed.Add([this](std::size_t tab) { tab == INVITES ? OpenInvites() : OpenSuggestedAlliances(); });
}

// The list and the label for an empty list share one panel, and Fill decides whether the label
// shows. Both pages have the same object name, so they are told apart by the returned pointers and
// not by looking them up.
AllianceJoinDialogNEW::Page AllianceJoinDialogNEW::AddPage(SceneObject& sheet, const char* emptyText) {
    Page page;
    page.panel = &sheet.Child("Page");
    // The tabs end 16 + 58 = 74 below the top and the page begins at 58 + 28 = 86, which leaves a
    // gap of 12.
    page.panel->Rect().Stretch(16, 16, 16, TABS_HEIGHT + 28);
    page.holder = &AddList(*page.panel);
    page.holder->content->Get<ColumnLayout>().spacing = 10;
    Text& label = AddLabel(*page.panel, "", 20);
    label.color = style::FAINT_TEXT;
    label.rect.Stretch(40, 40, 40, 40);
    label.object.Add<LumoLocalizedText>(emptyText);
    page.emptyLabel = &label.object;
    return page;
}

// At full size the column needs 522: 40 of padding, three gaps of 12, then 40, 220, 110 and 76 for
// title, crest, hint and button. On a low screen the last three can give way to 40, 60 and 62,
// which brings it down to 278.
void AllianceJoinDialogNEW::BuildFounding(SceneObject& sheet) {
    auto& column = sheet.Add<ColumnLayout>(12);
    column.padding = {20, 20, 20, 20};
    column.align = LayoutAlign::FILL;
    column.spread = LayoutAlign::FILL;
    Text& title = AddTitle(sheet, "", 26);
    title.style.smallestSize = 15;
    title.object.Add<LayoutSize>(std::nullopt, 40);
    title.object.Add<LumoLocalizedText>("Social/FoundYourOwn");
    AddAllianceCrest(sheet, 220);
    Text& hint = AddLabel(sheet, "", style::TEXT_SIZE);
    hint.color = style::FAINT_TEXT;
    hint.style.smallestSize = 12;
    hint.object.Add<LayoutSize>(std::nullopt, 110).leastHeight = 60;
    hint.object.Add<LumoLocalizedText>("Social/FoundYourOwnHint");
    BasicButton& found = AddBasicButton(sheet, "", style::MAIN_BUTTON);
    found.object.Add<LayoutSize>(std::nullopt, 76).leastHeight = 62;
    found.label.style.smallestSize = 14;
    found.label.object.Add<LumoLocalizedText>("Social/CreateAllianceButton");
    AddAlliancePrice(found);
    found.SetClickCallback([this] { JoinAllianceDialogCreateAlliance(); });
}

// Fills both lists from what is already known, because the signals are raised only when something
// new arrives. Each time it is enabled the page starts on the open alliances, whichever tab was
// chosen before.
void AllianceJoinDialogNEW::OnEnabled() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    RequestsAvailableBadge->SetActive(false);
    SetupInvites(alliances.GetInvites(ALLIANCE));
    SetupOpenAlliances(alliances.GetAvailableAlliances());
    AllianceDataEvents& news = alliances.Listeners(ALLIANCE);
    subscriptions.push_back(news.InviteDataUpdated.Subscribe([this](const auto& invites) { SetupInvites(invites); }));
    subscriptions.push_back(
        news.AvailableListUpdated.Subscribe([this](const auto& available) { SetupOpenAlliances(available); }));
    OpenSuggestedAlliances();
}

void AllianceJoinDialogNEW::OnDisabled() {
    // The handlers refer to this page and are added again by the next OnEnabled. Were they kept,
    // each list would be filled several times for one piece of news.
    subscriptions.clear();
}

void AllianceJoinDialogNEW::OpenInvites() {
    tabs->Choose(INVITES);
    invitePanel.panel->SetActive(true);
    suggestedAlliancesPanel.panel->SetActive(false);
}

void AllianceJoinDialogNEW::OpenSuggestedAlliances() {
    tabs->Choose(OPEN_ALLIANCES);
    invitePanel.panel->SetActive(false);
    suggestedAlliancesPanel.panel->SetActive(true);
}

// Keeps the badge in step with the rows: three invites show a 3 on the tab, and none hide the
// badge altogether.
void AllianceJoinDialogNEW::SetupInvites(const std::vector<AllianceDoc>& invites) {
    numRequests->SetText(std::to_string(invites.size()));
    RequestsAvailableBadge->SetActive(!invites.empty());
    Fill(invitePanel, invites, &AllianceDocViewItem::SetInviteData);
}

void AllianceJoinDialogNEW::SetupOpenAlliances(const std::vector<AllianceDoc>& alliances) {
    Fill(suggestedAlliancesPanel, alliances, &AllianceDocViewItem::SetRequestData);
}

// The member function passed as setup decides which buttons the rows get. All rows are thrown away
// and built anew, since a row cannot be set up a second time.
void AllianceJoinDialogNEW::Fill(const Page& page, const std::vector<AllianceDoc>& docs,
                                 void (AllianceDocViewItem::*setup)(const AllianceDoc&)) {
    SceneObject& rows = *page.holder->content;
    rows.DestroyChildren();
    for (const AllianceDoc& doc : docs)
        (rows.Child("Alliance").Add<AllianceDocViewItem>().*setup)(doc);
    page.emptyLabel->SetActive(docs.empty());
}

void AllianceJoinDialogNEW::JoinAllianceDialogCreateAlliance() {
    gameManager.dialogManager->ShowFramed<CreateAllianceUI>(Translate(object, "Social/CreateAlliance"));
}

}  // namespace zandrel
