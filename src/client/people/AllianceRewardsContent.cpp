/*
 * Shows who of the alliance won yesterday and lets the player collect the keys for it. After the
 * template has laid out the dialog, Initialize fills the rows, decides whether there is a reward
 * and words the only button accordingly. CollectReward relies on that decision: it either just
 * closes the dialog or sends the request. The reply takes away the waiting dialog, closes this one
 * and reports the outcome.
 */
#include "client/people/AllianceRewardsContent.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/UnixTime.h"
#include "client/people/AllianceDoc.h"
#include "client/people/AllianceManager.h"
#include "client/people/AllianceMemberRewardView.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr const char* REWARDS_SPINNER = "AllianceRewards";
constexpr float WIDTH = 700;
// The 8 is the spacing that LOOK gives the list. Both must change together, or the height worked
// out in ShowMembers no longer fits the rows.
constexpr float ROW = AllianceMemberRewardView::HEIGHT + 8;
constexpr float EDGE_OF_LIST = 11;
constexpr std::size_t MOST_ROWS = 5;  // the others are scrolled to

void AddHeadings(SceneObject& content) {
    using Row = AllianceMemberRewardView;
    SceneObject& headings = content.Child("Headings");
    headings.Add<LayoutSize>(std::nullopt, 26);
    const auto add = [&](float middle, const char* text) {
        // The headings stand outside the list, so they are shifted by its edge of 11 to meet the
        // columns of the rows within.
        Text& heading = AddLabel(Row::AddColumn(headings, middle + EDGE_OF_LIST), "", style::SMALL_SIZE);
        heading.color = style::FAINT_TEXT;
        heading.style.wraps = false;
        heading.style.smallestSize = 10;
        heading.rect.Stretch();
        heading.object.Add<LumoLocalizedText>(text);
    };
    add(Row::MEDALS, "Social/Medals");
    add(Row::WON, "Social/WonYesterday");
    add(Row::KEYS, "Social/Keys");
}

}  // namespace

const Template AllianceRewardsContent::LOOK{
    "AllianceRewards", [](SceneObject& content) {
        AddDialogColumn(content, WIDTH).spacing = 10;
        auto& dialog = content.Add<AllianceRewardsContent>();
        AddHeadings(content);
        SceneObject& room = content.Child("Members");
        dialog.listSize = &room.Add<LayoutSize>();
        dialog.allianceMembersHolder = &AddList(room);
        dialog.allianceMembersHolder->content->Get<ColumnLayout>().spacing = 8;
        dialog.comeBackTomorrowText = &AddDialogText(content);
        dialog.comeBackTomorrowText->color = style::FAINT_TEXT;
        dialog.button = AddDialogButtons(content, {{"", style::MAIN_BUTTON}})[0];
        dialog.button->SetClickCallback([&dialog] { dialog.CollectReward(); });
    }};

void AllianceRewardsContent::Initialize(const AllianceDoc& alliance, std::int64_t lastCollectionTime) {
    const int winners = ShowMembers(alliance);
    // All three must hold: a win that pays, membership, and a last collection before today began.
    // The comparison is strict, so a collection at the very first second of the day already counts
    // as today's.
    isRewardAvailable = winners > 0 &&
                        gameManager.people->allianceManager->IsMemberOfAlliance(AllianceType::ALLIANCE) &&
                        lastCollectionTime < UnixTime(gameManager.GetClock()).UnixTimestampAtStartOfDay();
    comeBackTomorrowText->SetText(Translate(
        object, isRewardAvailable ? "Social/AllianceRewardsAvailable" : "Social/AllianceRewardsComeBackTomorrow"));
    // The count is already capped, so 25 wins promise the keys of 20.
    button->SetText(isRewardAvailable
                        ? Translate(object, "Social/AllianceRewardsCollect",
                                    {{"keys", std::to_string(winners * AllianceMemberRewardView::KEYS_FOR_WIN)}})
                        : Translate(object, "Generic/OK"));
}

// Builds a row for each member who has joined and counts yesterday's winners among them. The list
// may show more winners than are paid, but the result is at most MOST_REWARDS.
int AllianceRewardsContent::ShowMembers(const AllianceDoc& alliance) {
    SceneObject& rows = *allianceMembersHolder->content;
    rows.DestroyChildren();
    const std::int64_t now = UnixTime(gameManager.GetClock()).Current();
    int winners = 0;
    for (const AllianceMember& member : alliance.members) {
        if (!member.HasJoined()) continue;
        if (member.HasWonYesterday(now)) ++winners;
        // The count already includes this member, so the 20th winner passes true and the 21st
        // false. After that it stays false for every further row, whether or not that member won.
        rows.Child(AllianceMemberRewardView::LOOK)
            .Get<AllianceMemberRewardView>()
            .SetData(member, winners <= MOST_REWARDS);
    }
    // Grows with the rows up to five and then stays: two rows take 22 + 2 * ROW, and eight take 22
    // + 5 * ROW, like five.
    listSize->preferredHeight = 2 * EDGE_OF_LIST + ROW * static_cast<float>(std::min(rows.NumChildren(), MOST_ROWS));
    return std::min(winners, MOST_REWARDS);
}

void AllianceRewardsContent::CollectReward() {
    if (!isRewardAvailable) return Close();
    gameManager.dialogManager->ShowContactingServerDialog(REWARDS_SPINNER);
    // The reply may come after this dialog has gone. The callback therefore holds the hub rather
    // than the dialog, and Close is wrapped in WhileOpen.
    gameManager.people->allianceManager->AllianceCollectReward(
        AllianceType::ALLIANCE,
        [&hub = gameManager, close = WhileOpen([this] { Close(); })](const std::string& result, int keysGained) {
            hub.dialogManager->HideContactingServerDialog(REWARDS_SPINNER);
            close();
            ShowResult(hub, result, keysGained);
        });
}

// Static, since it runs after the dialog was told to close and needs only the hub.
void AllianceRewardsContent::ShowResult(GameManager& hub, const std::string& result, int keysGained) {
    const auto show = [&hub](const char* title, const std::string& body) {
        hub.dialogManager->ShowOneButton(Translate(hub.object, title), body, Translate(hub.object, "Generic/OK"));
    };
    // Any result other than "success" is a failure. Success without keys shows nothing, as there
    // is no gain to report.
    if (result != "success") {
        show("Social/AllianceRewardsResultFailedTitle", Translate(hub.object, "Generic/ErrorDescription"));
    } else if (keysGained > 0) {
        show("Social/AllianceRewardsResultSuccessTitle",
             Translate(hub.object, "Social/AllianceRewardsResultSuccessContent",
                       {{"keysGained", std::to_string(keysGained)}}));
    }
}

}  // namespace zandrel
