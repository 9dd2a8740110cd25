/*
 * Builds and fills a row that shows a member's name, medals, whether they won yesterday and the
 * keys this brings. The template LOOK lays out the parts and stores pointers to them in the view,
 * and SetData then writes a member into those parts. SetData relies on these pointers, so it can
 * only be used on a row made by LOOK. Columns are measured from the right end of the row, and the
 * name takes the width left over between the disc and the first of them.
 */
#include "client/people/AllianceMemberRewardView.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "client/people/AllianceDoc.h"
#include "client/people/PlayerDisc.h"
#include "core/Clock.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float KEY = 36;

Text& AddColumnText(SceneObject& row, float middle) {
    Text& text = AddLabel(AllianceMemberRewardView::AddColumn(row, middle), "", style::TEXT_SIZE);
    // A long number or a long translation shrinks, down to size 11, instead of breaking into a
    // second line.
    text.style.wraps = false;
    text.style.smallestSize = 11;
    text.rect.Stretch(2, 2, 2, 2);
    return text;
}

void AddReward(AllianceMemberRewardView& view) {
    SceneObject& place = AllianceMemberRewardView::AddColumn(view.object, AllianceMemberRewardView::KEYS);
    // The key and its count stand on either side of the column's middle. The key is centred 20 to
    // the left of it, and the count begins 104 / 2 + 2 = 54 from the column's left edge, so 2 to
    // the right.
    view.rewardImage = &AddImage(place, "Key", "icons/key", {0.5F, 0.5F}, {-KEY / 2 - 2, 0}, {KEY, KEY});
    view.rewardCountLabel = &AddLabel(place, "", 20);
    view.rewardCountLabel->style.align = TextAlign::START;
    view.rewardCountLabel->color = style::MARK;
    view.rewardCountLabel->rect.Stretch(AllianceMemberRewardView::COLUMN_WIDTH / 2 + 2, 2, 0, 2);
}

}  // namespace

SceneObject& AllianceMemberRewardView::AddColumn(SceneObject& row, float middle) {
    SceneObject& column = row.Child("Column");
    // Anchored to the right edge over the full height, so a column keeps its distance from the
    // right end however wide the row is. The minus turns that distance into a position to the
    // left.
    column.Rect().SetAnchors({1, 0}, {1, 1});
    column.Rect().SetSizeDelta({COLUMN_WIDTH, 0});
    column.Rect().SetAnchoredPosition({-middle, 0});
    return column;
}

const Template AllianceMemberRewardView::LOOK{"AllianceMemberReward", [](SceneObject& row) {
                                                  auto& view = row.Add<AllianceMemberRewardView>();
                                                  row.Add<LayoutSize>(std::nullopt, HEIGHT);
                                                  view.ground = &row.Add<Image>("interface/tab");
                                                  view.disc = &row.Child("Disc").Add<PlayerDisc>();
                                                  view.disc->object.Rect().SetPlace({0, 0.5F}, {36, 0});
                                                  view.nameLabel = &AddLabel(row, "", 20);
                                                  view.nameLabel->style.align = TextAlign::START;
                                                  view.nameLabel->style.wraps = false;
                                                  view.nameLabel->style.smallestSize = 12;
                                                  // The right margin is 276 + 104 / 2 = 328, which is
                                                  // where the medals column begins, so a name cannot
                                                  // run into it. Changing MEDALS or COLUMN_WIDTH moves
                                                  // this border along.
                                                  view.nameLabel->rect.Stretch(74, 2, MEDALS + COLUMN_WIDTH / 2, 2);
                                                  view.medalCountLabel = &AddColumnText(row, MEDALS);
                                                  view.medalCountLabel->color = style::MARK;
                                                  view.didWinYesterdayLabel = &AddColumnText(row, WON);
                                                  AddReward(view);
                                              }};

void AllianceMemberRewardView::SetData(const AllianceMember& member, bool showsReward) {
    const bool hasWon = member.HasWonYesterday(gameManager.GetClock().GetUnixTime());
    // A win shows as a win even where rewards are not shown. Only the keys need both conditions.
    const bool hasReward = hasWon && showsReward;
    const Color color = hasWon ? style::TEXT : style::FAINT_TEXT;
    ground->color = style::WELL.WithAlpha(hasWon ? 1 : 0.45F);
    disc->ShowName(member.playerName);
    nameLabel->SetText(member.playerName);
    nameLabel->color = color;
    medalCountLabel->SetText(gameManager.stringFormatManager->FormatInt(member.totalMedals));
    didWinYesterdayLabel->SetText(Translate(object, hasWon ? "Generic/Yes" : "Generic/No"));
    didWinYesterdayLabel->color = hasWon ? Hsv(style::GREEN, 0.6, 1) : color;
    // Without a reward the text is emptied and the image made transparent, while both objects stay
    // active. As both are set on each call, a row can be given another member without keeping the
    // old reward.
    rewardCountLabel->SetText(hasReward ? "×" + std::to_string(KEYS_FOR_WIN) : "");
    rewardImage->color = WHITE.WithAlpha(hasReward ? 1 : 0);
}

}  // namespace zandrel
