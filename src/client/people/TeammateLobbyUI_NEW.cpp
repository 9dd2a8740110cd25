/*
 * Keeps one place beside the guardian in one of four states: empty, a button to add somebody, a
 * suggestion, or a teammate. The constructor builds the parts for all of them once, and later
 * calls switch these on and off, with Hide as the common way back to empty. A suggestion comes
 * from a search for somebody who was online lately or from a later event, and a routine takes it
 * back when its time is over. PutForward and TakeBack raise SuggestionChanged last, because
 * TeammateSlots answers by calling into the place again and must find its state complete.
 */
#include "client/people/TeammateLobbyUI_NEW.h"

#include <algorithm>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AddTeammateDialogContent.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/SuggestedTeammateUI.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 SIGN_SIZE{164, 34};
constexpr float SIGN_BELOW_TOP = 0.07F;  // as a share of the height: no hat reaches higher
// Wider than the sign is high (34), so the button juts out by 3 above and below it.
constexpr float DISMISS = 40;
constexpr int SECONDS_OF_NEWS = 300;  // for which somebody counts as having come just now
constexpr Color MISSING = Color::Hex(0x3B5560);
constexpr Color IS_READY = Hsv(style::GREEN, 0.8, 0.6);
constexpr Color SAYS_READY = Hsv(style::GREEN, 0.5, 1);

// Anchor and pivot are both at the bottom middle, so the feet stay on the lower edge of the place
// whatever the height.
FigureImage& AddFigure(SceneObject& place, float height, bool facesLeft) {
    SceneObject& object = AddRectangle(place, "Figure", {height, height});
    object.Rect().SetAnchors({0.5F, 0});
    object.Rect().SetPivot({0.5F, 0});
    auto& figure = object.Add<FigureImage>("guardians/warrior");
    figure.GetFigure().facesLeft = facesLeft;
    return figure;
}

/// As large as beside the picture of a place, which is smaller on small screens.
class KeepsSize final : public Component {
public:
    void OnLateFrame() override {
        // A canvas scale of 1 and a parent scale of 0.8 give 1.25, which cancels the shrinking. A
        // larger parent gives less than 1 and is raised to 1, so nothing is made smaller than its
        // parent has it. A parent scale of 0 would divide by zero and counts as 1.
        const float around = object.Parent()->transform.Scale().x;
        const float wanted = CanvasOf(object)->object.transform.Scale().x;
        const float scale = around > 0 ? std::max(1.0F, wanted / around) : 1;
        // Runs on each late frame, but touches the transform only when the scale has changed.
        if (std::exchange(lastScale, scale) != scale) transform.SetLocalScale({scale, scale});
    }

private:
    float lastScale = 1;
};

/// On the picture of a place.
Text& AddCaption(SceneObject& place, float fromBottom, float size) {
    Text& caption = AddLabel(place, "", size);
    caption.outline = style::OUTLINE;
    caption.style.smallestSize = 11;
    caption.rect.SetAnchors({0.5F, 0});
    caption.rect.SetSize({146, 54});
    caption.rect.SetAnchoredPosition({0, fromBottom});
    caption.object.Add<KeepsSize>();
    return caption;
}

}  // namespace

TeammateLobbyUI_NEW::TeammateLobbyUI_NEW(float height, bool facesLeft) {
    BuildAddTeammateButton(height, facesLeft);
    BuildTeammate(height, facesLeft);
    suggestedTeammate = &object.Child("Suggested").Add<SuggestedTeammateUI>();
    // Has to come last, since Hide uses all three parts without checking them.
    Hide();
}

/// The shadow of somebody who is missing. All but its feet can be pressed: below them stand signs, which fingers hit
/// around their edges.
void TeammateLobbyUI_NEW::BuildAddTeammateButton(float height, bool facesLeft) {
    constexpr float SIZE = 70;
    constexpr float FEET = 20;
    addTeammateButton = &AddRectangle(object, "Add", {height * 0.9F, height - FEET});
    // A negative pivot puts the origin below the rectangle. With a height of 160 the button is 140
    // high and the pivot is -20/140, so its lower edge lies 20 above the feet.
    addTeammateButton->Rect().SetPivot({0.5F, -FEET / (height - FEET)});
    addTeammateButton->Add<Image>().color = CLEAR;
    FigureImage& missing = AddFigure(*addTeammateButton, height, facesLeft);
    // Moves the figure back down by what the button was raised, so that its feet stand where a
    // teammate's would. It must not catch the pointer, or the strip at the feet could be pressed
    // after all.
    missing.rect.SetAnchoredPosition({0, -FEET});
    missing.GetFigure().ShowShape(MISSING);
    missing.catchesPointer = false;
    SceneObject& round = AddRectangle(*addTeammateButton, "Plus", {SIZE, SIZE});
    // Measured from the middle of the button, which is at half the height plus FEET / 2. The two
    // halves of FEET cancel out, which leaves the plus at 0.4 of the height: 64 above the feet for
    // 160.
    round.Rect().SetAnchoredPosition({0, height * -0.1F - FEET / 2});
    round.Add<Image>("interface/round").color = Hsv(style::GREEN, 0.8, 0.8);
    SceneObject& plus = AddRectangle(round, "Cross", {SIZE * 0.62F, SIZE * 0.62F});
    // Turned by 45 degrees, the cross for closing becomes a plus.
    plus.transform.SetLocalRotation(45);
    plus.Add<Image>("interface/icon-close");
    // The caption is placed from the button's lower edge, so FEET is taken off. For a height of
    // 160 that is 128.8 above the edge and 148.8 above the feet, level with the anchor of a
    // teammate's sign.
    AddCaption(*addTeammateButton, height * (1 - SIGN_BELOW_TOP) - FEET, style::TEXT_SIZE)
        .object.Add<LumoLocalizedText>("Lobby/AddFriend");
    addTeammateButton->Add<Button>().Clicked.Add([this] { ShowAddTeammateDialog(gameManager); });
    addTeammateButton->Add<ButtonSound>(*gameManager.audioManager);
}

void TeammateLobbyUI_NEW::BuildTeammate(float height, bool facesLeft) {
    teammate = &AddRectangle(object, "Teammate", {height, height});
    teammate->Rect().SetPivot({0.5F, 0});
    figure = &AddFigure(*teammate, height, facesLeft);
    auto& animation = figure->object.Add<AddressableCharacterAnimation>();
    // The figure rests while at least one dialog is open. The handler holds a reference to the
    // animation, so the subscription must not outlive it.
    dialogs = gameManager.dialogManager->DialogCloseablesCountChanged.Subscribe(
        [&animation](int count) { animation.SetAnimationPaused(count > 0); });

    SceneObject& plate = AddRectangle(*teammate, "Sign", SIGN_SIZE);
    plate.Rect().SetPlace({0.5F, 1}, {0, height * -SIGN_BELOW_TOP});
    plate.Add<KeepsSize>();
    sign = &plate.Add<Image>("interface/tab");
    crown = &AddImage(plate, "Icon", "icons/crown", {0, 0.5F}, {20, 0}, {26, 26}).object;
    check = &AddImage(plate, "Icon", "interface/check", {1, 0.5F}, {-20, 0}, {26, 26}).object;
    dismissButton = &AddRectangle(plate, "Dismiss", {DISMISS, DISMISS});
    dismissButton->Rect().SetPlace({1, 0.5F}, {-DISMISS / 2, 0});
    dismissButton->Add<Image>("interface/round").color = style::CLOSE;
    AddRectangle(*dismissButton, "Cross", {24, 24}).Add<Image>("interface/icon-close").catchesPointer = false;
    // The id is read when the button is pressed, not when it is built, so whoever stands here at
    // that moment is removed from the team.
    dismissButton->Add<Button>().Clicked.Add(
        [this] { gameManager.people->allianceManager->RemoveAllianceMember(AllianceType::TEAM, memberPlayerId); });
    dismissButton->Add<ButtonSound>(*gameManager.audioManager);
    playerName = &AddLabel(plate, "", 17);
    playerName->style.smallestSize = 10;
    playerName->rect.Stretch(34, 2, 34, 2);

    Text& doing = AddCaption(*teammate, -16, style::SMALL_SIZE);
    doing.catchesPointer = false;  // signs stand behind it
    activity = &doing.object.Add<LumoLocalizedText>("Lobby/PlayerStatus/NotReady");
}

void TeammateLobbyUI_NEW::Hide() {
    // Clearing the id makes the next teammate count as new, even if it is the same one. Ending the
    // subscription keeps a hidden or taken place from putting somebody forward.
    // displayedRecentlyOnlineMember is kept on purpose: with it a place suggests one person only,
    // however often it is hidden.
    addTeammateButton->SetActive(false);
    teammate->SetActive(false);
    suggestedTeammate->object.SetActive(false);
    cameOnline.End();
    memberPlayerId.clear();
}

void TeammateLobbyUI_NEW::ShowAddTeammateButton() {
    Hide();
    addTeammateButton->SetActive(true);
}

void TeammateLobbyUI_NEW::ShowSuggestedTeammate() {
    const bool isGone = gameManager.people->allianceManager->IsAway(displayedRecentlyOnlineMember);
    // This is called at each update of the team, so a suggestion that still holds is left alone.
    // Otherwise it would vanish at the next update, since PutForward refuses a second one. It is
    // dropped when its person is away or has joined the team.
    if (IsSuggesting() && !isGone && !IsTeammate(displayedRecentlyOnlineMember)) return;
    ShowAddTeammateButton();
    if (const AllianceMember* member = FindRecentlyOnline()) PutForward(*member);
    // Events of the team itself bring nobody who could be added. A teammate may also be a friend,
    // so the id is checked as well.
    cameOnline = gameManager.people->allianceManager->onAllianceMemberCameOnline.Subscribe(
        [this](AllianceType type, const AllianceMember& member) {
            if (type != AllianceType::TEAM && !IsTeammate(member.playerId)) PutForward(member);
        });
}

bool TeammateLobbyUI_NEW::IsTeammate(const std::string& playerId) const {
    const AllianceDoc* team = gameManager.people->allianceManager->GetAllianceDoc(AllianceType::TEAM);
    return team && team->HasMemberWithId(playerId);
}

/// Friends come before members of the alliance who came at the same moment.
const AllianceMember* TeammateLobbyUI_NEW::FindRecentlyOnline() const {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const DrovanBackendService& backend = *gameManager.backendService;
    // The player and the whole team are left out of the search, as none of them can be invited.
    std::set<std::string> ignored{backend.GetPlayerID()};
    if (const AllianceDoc* team = alliances.GetAllianceDoc(AllianceType::TEAM)) {
        for (const std::string& id : team->GetIdsOfAllianceMembers())
            ignored.insert(id);
    }
    const AllianceMember* latest = nullptr;
    // Starts at the oldest time that still counts and then rises to the best one found. If now is
    // 1,000,000 ms, it begins at 700,000; a friend at 900,000 raises it, and a member of the
    // alliance must then be later than 900,000. Where nobody is found the time is 0, which falls
    // short of the limit.
    std::int64_t latestTime = gameManager.GetClock().UtcMilliseconds() - std::int64_t{SECONDS_OF_NEWS} * 1000;
    for (const AllianceType type : {AllianceType::FRIENDS_LIST, AllianceType::ALLIANCE}) {
        const AllianceMember* member = alliances.GetMostRecentlyOnline(type, ignored);
        const std::int64_t time = member ? backend.GetUserConnectionStatus(member->playerId)->last_changed : 0;
        if (time <= latestTime) continue;
        latestTime = time;
        latest = member;
    }
    return latest;
}

void TeammateLobbyUI_NEW::PutForward(const AllianceMember& member) {
    // Whoever is first keeps the place; later events change nothing.
    if (!displayedRecentlyOnlineMember.empty()) return;
    displayedRecentlyOnlineMember = member.playerId;
    addTeammateButton->SetActive(false);
    suggestedTeammate->object.SetActive(true);
    suggestedTeammate->Show(member);
    // A moment, not a duration, so the rest can be worked out anew when home is seen again: put
    // forward at 1000 and seen again at 1200, it has 100 seconds left.
    suggestionEnds = gameManager.GetClock().Seconds() + SECONDS_OF_NEWS;
    // An inactive place still keeps the suggestion, and OnEnabled starts the routine later.
    if (IsActive()) {
        Start(TakeBack());
    } else {
        Log().Warn(
            "{0} TeammateLobbyUI OnAllianceMemberOnline ignored because UI is not active, member playerID: {1}, "
            "gameState {2}",
            object.name, member.playerId, NameOf(gameManager.gameState));
    }
    // A listener may call ShowSuggestedTeammate at once. It returns early because the id and the
    // active view are already set.
    SuggestionChanged.Raise();
}

bool TeammateLobbyUI_NEW::IsSuggesting() const {
    return suggestedTeammate->object.IsActive();
}

/// Home is seen again. Meanwhile nobody counted the time.
void TeammateLobbyUI_NEW::OnEnabled() {
    if (suggestedTeammate->object.IsActive()) Start(TakeBack());
}

Routine TeammateLobbyUI_NEW::TakeBack() {
    co_await RealSeconds(suggestionEnds - gameManager.GetClock().Seconds());
    // A teammate may have taken the place during the wait, and must not be replaced by the button.
    if (!suggestedTeammate->object.IsActive()) co_return;
    ShowAddTeammateButton();
    SuggestionChanged.Raise();
}

void TeammateLobbyUI_NEW::UpdateWithMemberInformation(const std::string& playerId,
                                                      const AllianceMemberInformation* information) {
    // Somebody else's look, a suggestion or the button must go before the new id is set, since
    // Hide clears it.
    if (memberPlayerId != playerId) Hide();
    memberPlayerId = playerId;
    // Until something is known, a new teammate leaves the place empty, while one who is already
    // shown keeps the last look.
    if (!information || information->loadout.selectedCharacter == ObjectType::UNINITIALIZED) return;
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    const bool isAway = alliances.IsAway(playerId);
    // Being away outweighs having said to be ready. Thus the check and the button to dismiss,
    // which share the right end of the sign, never appear together.
    const bool isReady = information->IsReady() && !isAway;
    const PlayerLoadout& loadout = information->loadout;
    figure->SetDrawing(GuardianDrawing(scene.sprites, loadout.selectedCharacter, loadout.skinId));
    playerName->SetText(information->playerName == "Anon" ? "" : information->playerName);
    sign->color = isReady ? IS_READY : style::GLASS;
    figure->GetFigure().color = isAway ? MISSING : WHITE;
    const bool isOwner = alliances.IsOwner(AllianceType::TEAM, playerId);
    const bool canDismiss = isAway && alliances.IsOwner(AllianceType::TEAM);
    crown->SetActive(isOwner);
    check->SetActive(isReady);
    dismissButton->SetActive(canDismiss);
    // The icons are 26 wide and centred 20 from the edge, so they reach to 33 and the name begins
    // at 34. Without an icon 10 is enough; the button to dismiss needs its full 40.
    playerName->rect.Stretch(isOwner ? 34 : 10, 2, canDismiss ? DISMISS : isReady ? 34 : 10, 2);
    const std::string& doing = information->activityLocId;
    activity->object.Get<Text>().color = isReady ? SAYS_READY : style::TEXT;
    // The order decides: somebody away shows as away even if an activity is still known, and an
    // activity shows only for those who are neither ready nor away.
    activity->SetTranslation(isReady         ? "Lobby/PlayerStatus/Ready"
                             : isAway        ? "Lobby/PlayerStatus/Away"
                             : doing.empty() ? "Lobby/PlayerStatus/NotReady"
                                             : doing);
    addTeammateButton->SetActive(false);
    teammate->SetActive(true);
}

}  // namespace zandrel
