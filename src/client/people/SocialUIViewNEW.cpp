/*
 * Shows one of three views in a panel: the friends, the player's alliance, or the way into one.
 * All are built once in the constructor, and `ShowFriends` and `ShowAlliances` switch between them
 * by activating objects. `Show` asks for fresh data and subscribes to the alliance manager, and
 * `Hide` drops those subscriptions. `AddSocialView` registers the panel with the lobby and keeps
 * the badge at home up to date, also while the panel is closed.
 */
#include "client/people/SocialUIViewNEW.h"

#include "accounts/CustomMetricsManager.h"
#include "client/account/NicknameFirst.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceJoinDialogNEW.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceViewNEW.h"
#include "client/people/FriendsListUIViewNEW.h"
#include "client/people/Invitations.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/CountBadge.h"
#include "client/ui/PanelPage.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::ALLIANCE;
using AllianceType::FRIENDS_LIST;

struct Tab {
    AllianceType type;
    const char* name;
    const char* picture;
};
// The order matters: index 0 is taken for friends and 1 for the alliance by the tab callback, the
// titles and `Choose`. `badges` in the header has one entry for each, so a further tab needs
// changes there too.
constexpr std::array<Tab, 2> TABS{{{FRIENDS_LIST, "Social/AllianceType/FriendList", "icons/friends"},
                                   {ALLIANCE, "Social/AllianceType/Alliance", "icons/alliance"}}};

}  // namespace

const Template SocialUIViewNEW::LOOK{"Social", [](SceneObject& panel) { panel.Add<SocialUIViewNEW>(); }};

SocialUIViewNEW::SocialUIViewNEW() {
    Build();
}

// --- Laid out once ---------------------------------------------------------------------------------------------------

void SocialUIViewNEW::Build() {
    const PanelPage page = AddPanelPage(object, TABS[0].name);
    title = &page.title.object.Get<LumoLocalizedText>();
    friendsList = &page.room.Child("Friends");
    friendsList->Rect().Stretch();
    friendsList->Add<FriendsListUIViewNEW>();
    allianceView = &page.room.Child(AllianceViewNEW::LOOK);
    allianceJoinView = &page.room.Child(AllianceJoinDialogNEW::LOOK);
    // The tabs go into the bar that also holds the corner, beside the button for adding friends.
    BuildTabs(*page.corner.Parent());
    BasicButton& add = AddBasicButton(page.corner, "", Hsv(style::GREEN, 0.8, 0.75));
    add.object.Rect().SetSize({250, 60});
    add.label.style.size = 20;
    add.label.style.smallestSize = 11;
    add.label.rect.Stretch(48, 9, 14, 4);
    add.label.object.Add<LumoLocalizedText>("Social/Dialog/InviteFriendTitle");
    // Comes after the label has its margins and its translation, as the width is taken from them.
    FitWidthToLabel(add.object, add.label);
    add.SetClickCallback([&hub = gameManager] { ShowAddFriendDialog(hub); });
    Image& plus = AddImage(add.object, "Plus", "interface/icon-close", {0, 0.5F}, {26, 3}, {28, 28});
    // A cross turned by 45 degrees is a plus.
    plus.object.transform.SetLocalRotation(45);
    plus.catchesPointer = false;
    addFriendButton = &add.object;
}

void SocialUIViewNEW::BuildTabs(SceneObject& bar) {
    SceneObject& row = AddRectangle(bar, "Tabs", {360, 60});
    row.Add<RowLayout>(8);
    tabs = &row.Add<ChoiceButtons>();
    for (std::size_t index = 0; index < TABS.size(); ++index) {
        BasicButton& tab = tabs->AddChoice(row, "", TABS[index].picture);
        tab.label.object.Add<LumoLocalizedText>(TABS[index].name);
        AddCountBadge(tab.object, badges[index]);
    }
    tabs->Changed.Add([this](std::size_t tab) {
        if (tab == 0) return ShowFriends();
        ShowAlliances();
        AllianceManager& alliances = *gameManager.people->allianceManager;
        // The list of alliances is only of use to somebody who may still join one, so members do
        // not ask for it.
        if (!alliances.IsMemberOfAlliance(ALLIANCE)) alliances.AllianceListAlliances(ALLIANCE);
    });
}

// --- What is shown ---------------------------------------------------------------------------------------------------

void SocialUIViewNEW::Show() {
    UIController::Show();
    AllianceManager& alliances = *gameManager.people->allianceManager;
    alliances.AllianceGetMyData(ALLIANCE);
    alliances.AllianceGetMyData(FRIENDS_LIST);
    news.push_back(alliances.Listeners(ALLIANCE).AllianceDataUpdated.Subscribe([this](const AllianceDoc*) {
        // Alliance data may arrive while the friends are being read, and must not turn the page.
        // On the other page it can swap the join view for the alliance, or back.
        if (!friendsList->IsActive()) ShowAlliances();
    }));
    news.push_back(alliances.WaitingChanged.Subscribe([this] { UpdateBadges(); }));
    UpdateBadges();
    // Each opening starts with the friends, whichever page was left open before.
    ShowFriends();
}

void SocialUIViewNEW::Hide() {
    UIController::Hide();
    // `Show` adds its subscriptions anew each time, so without this every reopening would make the
    // callbacks run once more per event.
    news.clear();
}

void SocialUIViewNEW::ShowFriends() {
    friendsList->SetActive(true);
    addFriendButton->SetActive(true);
    title->SetTranslation(TABS[0].name);
    tabs->Choose(0);
    allianceView->SetActive(false);
    allianceJoinView->SetActive(false);
}

void SocialUIViewNEW::ShowAlliances() {
    const AllianceDoc* alliance = gameManager.people->allianceManager->GetAllianceDoc(ALLIANCE);
    // Having a document is not enough: the player must be listed in it. Otherwise the join view is
    // shown, as it is without a document.
    const bool isMember = alliance && alliance->HasMemberWithId(gameManager.backendService->GetPlayerID());
    friendsList->SetActive(false);
    addFriendButton->SetActive(false);
    title->SetTranslation(TABS[1].name);
    tabs->Choose(1);
    // Exactly one of the two is active, since both follow from the same answer.
    allianceView->SetActive(isMember);
    allianceJoinView->SetActive(!isMember);
}

void SocialUIViewNEW::UpdateBadges() {
    // The signal does not say which type has changed, so both are counted again.
    for (std::size_t index = 0; index < TABS.size(); ++index) {
        const int count = gameManager.people->allianceManager->CountWaiting(TABS[index].type);
        badges[index]->SetText(std::to_string(count));
        // The parent is switched rather than the text, so that the badge's background goes away
        // with a count of zero.
        badges[index]->object.Parent()->SetActive(count > 0);
    }
}

// --- At home ---------------------------------------------------------------------------------------------------------

void AddSocialView(GameManager& hub) {
    LobbyUIManager& lobby = *hub.lobbyUIManager;
    AllianceManager& alliances = *hub.people->allianceManager;
    lobby.AddPanel({OverlayState::TEAM, SocialUIViewNEW::LOOK});
    // Friends find each other by their names.
    lobby.AddOpener(OverlayState::TEAM, [&hub, &alliances] {
        // The dialog is logged and the friends are loaded only once `WithNickname` goes on to its
        // callback.
        WithNickname(hub, [&hub, &alliances] {
            hub.customMetricsManager->LogEvent("social/open_social_dialog", {}, true);
            alliances.Load(FRIENDS_LIST);
        });
    });
    // No view is there to hold this subscription, so the hub gets it. The lobby has a single badge
    // for both pages: two waiting friends and one waiting in the alliance show "3", and nobody
    // waiting clears it.
    hub.Make<Subscription>(alliances.WaitingChanged.Subscribe([&lobby, &alliances] {
        const int count = alliances.CountWaiting(FRIENDS_LIST) + alliances.CountWaiting(ALLIANCE);
        lobby.SetBadge(OverlayState::TEAM, count > 0 ? std::to_string(count) : "");
    }));
}

}  // namespace zandrel
