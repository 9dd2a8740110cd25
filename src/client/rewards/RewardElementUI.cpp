/*
 * Lays out one row of a reward list: title, room for extras, bonus and amount. The row is built
 * once in the constructor and then reused, as `ShowReward` fills and shows it and `HideReward`
 * only switches it off.
 */
#include "client/rewards/RewardElementUI.h"

#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

RewardElementUI::RewardElementUI(const Color& color) {
    constexpr float HEIGHT = 44;
    constexpr float AMOUNT = 30;
    object.Add<RowLayout>(style::GAP);
    rewardTitle = &AddLabel(object, "");
    rewardTitle->style.align = TextAlign::START;
    rewardTitle->style.smallestSize = style::SMALL_SIZE;
    // Starts at no width and takes what the others leave, which pushes the bonus and the amount to
    // the end of the row.
    rewardTitle->object.Add<LayoutSize>(0, HEIGHT).widthGrowth = 1;
    beside = &object.Child("Beside");
    beside->Add<RowLayout>(style::GAP);

    bonusParent = &object.Child("Bonus");
    bonusParent->Add<RowLayout>();
    SceneObject& doubler = AddRectangle(*bonusParent, "Doubler", {AMOUNT, AMOUNT});
    doubler.Add<LayoutSize>(AMOUNT, AMOUNT);
    doubler.Add<Image>("items/currency-key-doublers");
    bonusAmountText = &AddTitle(*bonusParent, "", AMOUNT * 0.8F);
    bonusAmountText->color = Hsv(style::GREEN, 0.4, 1);

    rewardAmountText = &AddTitle(object, "", AMOUNT);
    rewardAmountText->color = color;
}

void RewardElementUI::ShowReward(const std::string& title, const std::string& rewardAmount, int bonusAmount) {
    object.SetActive(true);
    rewardTitle->SetText(title);
    rewardAmountText->SetText(rewardAmount);
    // At 0 or below the doubler picture and its number disappear together, so the text set next
    // does not matter.
    bonusParent->SetActive(bonusAmount > 0);
    bonusAmountText->SetText("+" + std::to_string(bonusAmount));
}

void RewardElementUI::HideReward() {
    object.SetActive(false);
}

void RewardElementUI::ResetState() {
    // Showing makes the row active, so hiding has to come second.
    ShowReward("", "", 0);
    HideReward();
}

}  // namespace zandrel
