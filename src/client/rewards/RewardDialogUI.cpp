/*
 * Holds two dialogs that show an inbox item: one for rewards in general and one for a guardian's
 * new rank. Their templates lay out a column and fill the public pointers of the dialog, which
 * `Initialize` then uses to put in the item's data, so it may only run on a dialog built from its
 * template. Neither dialog claims anything. The button just closes it, and whoever opened the
 * dialog acts on that.
 */
#include "client/rewards/RewardDialogUI.h"

#include <string>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/RewardInboxItem.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/rewards/RewardSetUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// The list has a single button, so `[0]` is the one that was just made.
void AddTakeButton(SceneObject& content, DialogContent& dialog) {
    AddDialogButtons(content, {{Translate(content, "Social/ClaimRewardsButton"), style::MAIN_BUTTON}})[0]
        ->SetClickCallback([&dialog] { dialog.Close(); });
}

/// A place of its own in the dialog's column.
SceneObject& AddLine(SceneObject& content, const char* name, float height) {
    SceneObject& line = content.Child(name);
    // Only the height is fixed; the width is left to the column.
    line.Add<LayoutSize>(std::nullopt, height);
    return line;
}

}  // namespace

// The parts are added in the order in which they stand in the column: text, rewards, button.
const Template RewardDialogUI::LOOK{"RewardDialog", [](SceneObject& content) {
                                        auto& dialog = content.Add<RewardDialogUI>();
                                        AddDialogColumn(content, style::FORM_WIDTH);
                                        dialog.contentText = &AddDialogText(content);
                                        dialog.rewardSet = &AddLine(content, "Rewards", 64).Add<RewardSetUI>();
                                        AddTakeButton(content, dialog);
                                    }};

// Picks the message in three steps. An id that contains both "Ranking" and "Medals" gives two
// translated lines; any other id gives its own translation; without an id the item's plain
// `message` is shown as it is.
void RewardDialogUI::Initialize(const RewardInboxItem& item) {
    const auto is = [&item](const char* word) { return item.messageLocID.find(word) != std::string::npos; };
    // All three numbers are passed along whichever text is chosen; each text names the tokens it
    // needs.
    const TokenParameters numbers{{"rankAchieved", std::to_string(item.rank)},
                                  {"medalThreshold", std::to_string(item.medalThreshold)},
                                  {"newLevel", std::to_string(item.level)}};
    std::string message = item.message;
    if (is("Ranking") && is("Medals")) {
        message = Translate(object, "Rewards/RankingMessage", numbers) + "\n" +
                  Translate(object, "Rewards/MedalsMessage", numbers);
    } else if (!item.messageLocID.empty()) {
        message = Translate(object, item.messageLocID, numbers);
    }
    contentText->SetText(message);
    rewardSet->SetRewards(item.rewards);
}

// Same pattern as above, with the lines guardian, rank, keys and button.
const Template RankUpDialogContent::LOOK{
    "RankUpDialog", [](SceneObject& content) {
        auto& dialog = content.Add<RankUpDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        SceneObject& place = AddLine(content, "Guardian", 180);
        SceneObject& picture = AddRectangle(place, "Picture", {180, 180});
        dialog.guardian = &picture.Add<MetaIDItem>();
        picture.Add<MetaIDImage>();
        // The bar is 38 high in a line of 56, which leaves some room around it.
        dialog.rankBadge = &AddLine(content, "Rank", 56).Add<RankBadgeUI_NEW>(Vector2{400, 38});
        constexpr float KEY = 46;
        dialog.bonusKeys = &AddLine(content, "Keys", 56);
        dialog.bonusKeys->Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
        AddRectangle(*dialog.bonusKeys, "Key", {KEY, KEY}).Add<Image>("items/regular-keys");
        // The size follows the picture of the key: 0.6 * 46 = 27.6.
        dialog.bonusKeysText = &AddTitle(*dialog.bonusKeys, "", KEY * 0.6F);
        AddTakeButton(content, dialog);
    }};

void RankUpDialogContent::Initialize(const RewardInboxItem& item) {
    const auto character = static_cast<ObjectType>(item.characterID);
    // The item names the guardian by object type, while the picture needs a `MetaID`, so the
    // configuration translates.
    guardian->Set(Shared().configurationManager->GetMetaID(character));
    // The medals come from the metagame manager and not from the item, so the badge shows the
    // count at the time the dialog opens. This overload does not animate, hence no celebration.
    rankBadge->Show(gameManager.metagameManager->GetMedalsForCharacterObjectType(character));
    // Without keys the whole line is hidden, and the "+0" set below is not seen.
    bonusKeys->SetActive(item.regularKeys > 0);
    bonusKeysText->SetText("+" + std::to_string(item.regularKeys));
}

}  // namespace zandrel
