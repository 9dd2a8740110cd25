/*
 * Lays out the line that sums up a wave and adds its rewards. Build makes the fixed parts once,
 * while Populate calls AddReward for each kind of key after emptying the row.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/DefenseRoundEndPanel.h"
#include "client/hud/SignGround.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

/// One line, since everybody already walks and builds.
void DefenseRoundEndPanel::Build() {
    constexpr float HEIGHT = 40;
    constexpr float LETTERS = 22;
    object.Add<Image>("interface/tab").color = SIGN_GROUND;
    // Lets the pointer through, so building goes on beneath the line.
    object.Add<ElementGroup>().catchesPointer = false;
    // Only the height is fixed; the width is left open.
    object.Add<LayoutSize>(std::nullopt, HEIGHT);
    object.Add<RowLayout>(style::GAP).padding = {18, 0, 18, 0};

    titleLabel = &AddTitle(object, "", LETTERS).object.Add<LumoLocalizedText>("InGame/WaveVictory");
    Text& caption = AddLabel(object, "");
    caption.color = style::FAINT_TEXT;
    caption.object.Add<LumoLocalizedText>("InGame/WaveScore");
    scoreValue = &AddTitle(object, "", LETTERS);
    scoreValue->color = Hsv(style::GOLD, 0.55, 1);
    rewardSet = &object.Child("Rewards");
    rewardSet->Add<RowLayout>(style::GAP);
}

// An amount of 0 leaves no trace: with 0 keys and 2 victory keys, the row appears with a single
// "+2".
void DefenseRoundEndPanel::AddReward(const char* picture, int amount) {
    constexpr float ICON = 30;
    if (amount == 0) return;
    rewardSet->SetActive(true);
    SceneObject& reward = rewardSet->Child("Reward");
    reward.Add<RowLayout>(4);
    AddRectangle(reward, "Icon", {ICON, ICON}).Add<Image>(picture).keepsAspect = true;
    AddTitle(reward, "+" + std::to_string(amount), 20);
}

}  // namespace zandrel
