/*
 * Builds two sheets side by side, friends on the left and two tabbed lists on the right, and fills
 * them from the alliance manager. The constructor lays everything out once and keeps pointers to
 * the parts that change; the setters then empty a list and make its rows anew. While enabled, the
 * view hears of changes, but most of them only set isDirty, and OnFrame does the rebuilding.
 * Invites are the exception: they are shown at once, and the suggestions that depend on them
 * follow in the next frame.
 */
#include "client/people/FriendsListUIViewNEW.h"

#include <algorithm>
#include <string>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceDocViewItem.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceMemberViewNEW.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/CountBadge.h"
#include "core/LoggerBase.h"
#include "engine/figures/FigureImage.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::FRIENDS_LIST;
constexpr float LIST_MARGIN = 16;
constexpr float FRIENDS = 0.57F;  // of the width; beside them are those who may become some
constexpr float HEADER = 62;
constexpr float INSET = 6;
enum FriendsTab { SUGGESTED, REQUESTS };

// Fills the sheet up to a small inset but leaves the height of the header free at the top, for a
// title or for tabs.
SceneObject& AddListPlace(SceneObject& sheet) {
    SceneObject& place = sheet.Child("List");
    place.Rect().Stretch(INSET, INSET, INSET, HEADER);
    return place;
}

ScrollView& AddRows(SceneObject& place) {
    ScrollView& list = AddList(place);
    list.content->Get<ColumnLayout>().spacing = 8;
    return list;
}

/// Two who wait for company, and what to do about it.
SceneObject& AddEmptySign(SceneObject& place, const char* text, const char* left, const char* right) {
    constexpr float FIGURE = 120;
    constexpr float WIDTH = 400;
    // The sign is 220 high: the figures take the upper 120, and the words start 128 below the top,
    // which leaves them 92.
    SceneObject& sign = AddRectangle(place, "Empty", {WIDTH, FIGURE + 100});
    const auto addFigure = [&sign](const char* drawing, float side) {
        SceneObject& somebody = AddRectangle(sign, "Somebody", {FIGURE, FIGURE});
        // Each figure is moved 74.4 to its side, so the two stand 148.8 apart with a gap of 28.8
        // between them. Only the right one is told to face left.
        somebody.Rect().SetPlace({0.5F, 1}, {side * FIGURE * 0.62F, -FIGURE / 2});
        auto& figure = somebody.Add<FigureImage>(drawing);
        figure.catchesPointer = false;
        figure.GetFigure().facesLeft = side > 0;
    };
    addFigure(left, -1);
    addFigure(right, 1);
    Text& words = AddLabel(sign, "", style::TEXT_SIZE);
    words.color = style::FAINT_TEXT;
    words.rect.Stretch(0, 0, 0, FIGURE + 8);
    words.object.Add<LumoLocalizedText>(text);
    return sign;
}

}  // namespace

// --- Laid out once ---------------------------------------------------------------------------------------------------

FriendsListUIViewNEW::FriendsListUIViewNEW() {
    BuildFriends();
    BuildOthers();
}

void FriendsListUIViewNEW::BuildFriends() {
    SceneObject& sheet = object.Child("Friends");
    sheet.Rect().SetAnchors({0, 0}, {FRIENDS, 1});
    sheet.Rect().SetOffsetMin({LIST_MARGIN, LIST_MARGIN});
    // Half a margin here and half in BuildOthers make one whole LIST_MARGIN between the sheets, 8
    // + 8 = 16, the same as at the outer edges.
    sheet.Rect().SetOffsetMax({-LIST_MARGIN / 2, -LIST_MARGIN});
    sheet.Add<Image>("interface/sheet");
    Text& title = AddTitle(sheet, "", 24);
    title.style.align = TextAlign::START;
    title.style.smallestSize = 14;
    title.rect.SetAnchors({0, 1}, {1, 1});
    title.rect.SetOffsetMin({24, -HEADER + 4});
    // Leaves the right end of the header to the count, which is 210 wide and set 24 in from the
    // edge.
    title.rect.SetOffsetMax({-230, -8});
    title.object.Add<LumoLocalizedText>("Social/YourFriends");
    countLabel = &AddLabel(sheet, "", style::TEXT_SIZE);
    countLabel->color = style::FAINT_TEXT;
    countLabel->style.align = TextAlign::RIGHT;
    countLabel->style.smallestSize = 11;
    countLabel->rect.SetAnchors({1, 1});
    countLabel->rect.SetPivot({1, 1});
    countLabel->rect.SetSize({210, HEADER - 12});
    countLabel->rect.SetAnchoredPosition({-24, -8});
    SceneObject& place = AddListPlace(sheet);
    friendsList = &AddRows(place);
    // Shares its place with the list; SetFriendsData shows it when the list has no rows.
    noFriendsLabel = &AddEmptySign(place, "Social/NoFriends", "guardians/archer", "guardians/warrior");
}

void FriendsListUIViewNEW::BuildOthers() {
    SceneObject& sheet = object.Child("Others");
    sheet.Rect().SetAnchors({FRIENDS, 0}, {1, 1});
    sheet.Rect().SetOffsetMin({LIST_MARGIN / 2, LIST_MARGIN});
    sheet.Rect().SetOffsetMax({-LIST_MARGIN, -LIST_MARGIN});
    sheet.Add<Image>("interface/sheet");
    SceneObject& row = sheet.Child("Tabs");
    row.Rect().SetAnchors({0, 1}, {1, 1});
    row.Rect().SetOffsetMin({14, -HEADER - 4});
    row.Rect().SetOffsetMax({-14, -10});
    row.Add<RowLayout>(8);
    tabs = &row.Add<ChoiceButtons>();
    // The order has to match FriendsTab, because a tab is known by its position only: SUGGESTED is
    // 0 and REQUESTS is 1.
    for (const char* name : {"Social/YouMayKnow", "Social/Requests"})
        tabs->AddChoice(row, "").label.object.Add<LumoLocalizedText>(name);
    // Needs the choices made above, and sets requestsBadge, which SetFriendRequestsData uses
    // without asking whether it is there.
    AddCountBadge(tabs->At(REQUESTS).object, requestsBadge);
    // A click and a call from code both end in Open, so the chosen tab and the visible page stay
    // together.
    tabs->Changed.Add([this](std::size_t tab) { Open(static_cast<FriendsTab>(tab)); });
    suggested = BuildPage(sheet, "Social/NoSuggestions", "guardians/rogue", "guardians/shaman");
    requests = BuildPage(sheet, "Social/NoRequests", "guardians/wizard", "guardians/ninja");
}

// Both pages take up the same part of the sheet, one over the other, until Open hides one of them.
FriendsListUIViewNEW::Page FriendsListUIViewNEW::BuildPage(SceneObject& sheet, const char* emptyText, const char* left,
                                                           const char* right) {
    SceneObject& place = AddListPlace(sheet);
    // The tabs reach down to HEADER + 4 = 66, further than AddListPlace allows for, so the list
    // starts at 72 instead of 62. The right inset is given again because both offsets are set
    // together.
    place.Rect().SetOffsetMax({-INSET, -HEADER - 10});
    ScrollView& list = AddRows(place);
    return {&place, &list, &AddEmptySign(place, emptyText, left, right)};
}

// --- While it is seen ------------------------------------------------------------------------------------------------

void FriendsListUIViewNEW::OnEnabled() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    AllianceDataEvents& changes = alliances.Listeners(FRIENDS_LIST);
    // The document that comes with the news is ignored, since OnFrame fetches the current one
    // anyway.
    const auto listAnew = [this](const AllianceDoc*) { isDirty = true; };
    news.push_back(changes.AllianceDataUpdated.Subscribe(listAnew));
    // Rows are made anew for changes of the team as well, although this view reads nothing of the
    // team itself.
    news.push_back(alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe(listAnew));
    news.push_back(changes.InviteDataUpdated.Subscribe([this](const std::vector<AllianceDoc>& invites) {
        SetFriendRequestsData(invites);
        // Whoever has just asked to be a friend must vanish from the suggestions, which
        // PeopleMetLately works out again in OnFrame.
        isDirty = true;
    }));
    news.push_back(alliances.PresenceChanged.Subscribe([this] { isDirty = true; }));
    // The subscriptions tell only of later changes, so the invites already there are fetched once
    // here. Friends and suggestions get their first rows through isDirty.
    SetFriendRequestsData(alliances.GetInvites(FRIENDS_LIST));
    // Each time the view is enabled it starts with the suggestions, so a caller who wants the
    // requests has to call OpenRequests afterwards.
    OpenSuggestedFriends();
    isDirty = true;
}

/// Many friends may have come online in one frame.
void FriendsListUIViewNEW::OnFrame() {
    // The flag is cleared before the work starts, so a change reported during the rebuild is kept
    // for the next frame.
    if (!std::exchange(isDirty, false)) return;
    SetFriendsData(gameManager.people->allianceManager->GetAllianceDoc(FRIENDS_LIST));
    SetFriendSuggestionData(PeopleMetLately());
}

void FriendsListUIViewNEW::SetFriendsData(const AllianceDoc* friends) {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    friendsList->content->DestroyChildren();
    int numShown = 0;
    int numFriends = 0;
    int numOnline = 0;
    // A list that is not known counts as an empty one. In both cases the loop runs over a
    // temporary vector, which lives until the loop ends.
    for (const AllianceMember& member : friends ? friends->members : std::vector<AllianceMember>()) {
        // Relies on the order of AllianceMemberStatus: every status numbered above REQUESTED gets
        // no row.
        const bool isKnown = member.memberStatus <= static_cast<int>(AllianceMemberStatus::REQUESTED);
        if (member.Is(AllianceMemberStatus::OWNER) || !isKnown) continue;  // the first is the player
        // These two are only reported; the member still gets a row below.
        if (member.Is(AllianceMemberStatus::ADMIN) || member.Is(AllianceMemberStatus::REQUESTED)) {
            Log().Error("Unexpected member status on friends list: {0}", member.memberStatus);
        }
        friendsList->content->Child("Friend").Add<AllianceMemberViewNEW>().SetupForFriend(member);
        ++numShown;
        // Those who have not joined have a row but do not count as friends. With three joined
        // friends, one of them online, and two who have not joined, numShown is 5, numFriends 3
        // and numOnline 1.
        if (!member.HasJoined()) continue;
        ++numFriends;
        numOnline += alliances.IsOnline(member.playerId) ? 1 : 0;
    }
    noFriendsLabel->SetActive(numShown == 0);
    // With nobody but unanswered people in the list, the empty sign is hidden and the count stays
    // blank too.
    countLabel->SetText(numFriends == 0
                            ? ""
                            : Translate(object, "Social/FriendsHere",
                                        {{"online", std::to_string(numOnline)}, {"all", std::to_string(numFriends)}}));
}

void FriendsListUIViewNEW::SetFriendRequestsData(const std::vector<AllianceDoc>& invites) {
    requests.list->content->DestroyChildren();
    for (const AllianceDoc& request : invites)
        requests.list->content->Child("Request").Add<AllianceDocViewItem>().SetFriendData(request);
    requests.emptySign->SetActive(invites.empty());
    requestsBadge->SetText(std::to_string(invites.size()));
    // The parent is switched, not the text alone, so that the whole badge goes when there are no
    // requests.
    requestsBadge->object.Parent()->SetActive(!invites.empty());
}

void FriendsListUIViewNEW::SetFriendSuggestionData(const std::vector<AllianceMember>& people) {
    suggested.list->content->DestroyChildren();
    for (const AllianceMember& somebody : people)
        suggested.list->content->Child("Somebody").Add<AllianceMemberViewNEW>().SetupForFriendSuggest(somebody);
    suggested.emptySign->SetActive(people.empty());
}

/// In the last match, without those who are friends or were asked since.
std::vector<AllianceMember> FriendsListUIViewNEW::PeopleMetLately() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const AllianceDoc* friends = alliances.GetAllianceDoc(FRIENDS_LIST);
    std::vector<AllianceMember> people = alliances.GetPeopleMet();
    std::erase_if(people, [friends, &alliances](const AllianceMember& member) {
        // A request is a document owned by the one who asks, so its owner is compared with the
        // person met. The invites are read again for each person, which is fine for short lists
        // only.
        const bool hasAsked =
            std::ranges::any_of(alliances.GetInvites(FRIENDS_LIST),
                                [&member](const AllianceDoc& request) { return request.owner == member.playerId; });
        return hasAsked || (friends && friends->HasMemberWithId(member.playerId));
    });
    return people;
}

// Sets both pages every time, so whichever was open before is hidden without having to be
// remembered.
void FriendsListUIViewNEW::Open(std::size_t page) {
    tabs->Choose(page);
    suggested.container->SetActive(page == SUGGESTED);
    requests.container->SetActive(page == REQUESTS);
}

void FriendsListUIViewNEW::OpenSuggestedFriends() {
    Open(SUGGESTED);
}

void FriendsListUIViewNEW::OpenRequests() {
    Open(REQUESTS);
}

}  // namespace zandrel
