#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/DefenseRoundEndPanel.h"
#include "client/ui/ScreenLooks.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void DefenseRoundEndPanel::Build() {
    object.Rect().SetSize({480, 260});
    SceneObject& panel = AddPanel(object, {480, 226}).object;
    panel.Rect().SetAnchoredPosition({0, -17});
    SceneObject& ribbon = AddRibbon(object, "InGame/WaveVictory", 330);
    ribbon.Rect().SetAnchoredPosition({0, 92});
    titleLabel = ribbon.FindBelow<LumoLocalizedText>(SceneObject::Finding::ALL);

    Text& caption = AddLabel(panel, "");
    caption.color = style::FAINT_TEXT;
    caption.rect.SetSize({300, 24});
    caption.rect.SetAnchoredPosition({0, 50});
    caption.object.Add<LumoLocalizedText>("InGame/WaveScore");
    scoreValue = &AddTitle(panel, "", 42);
    scoreValue->color = Hsv(style::GOLD, 0.55, 1);
    scoreValue->rect.SetSize({300, 50});
    scoreValue->rect.SetAnchoredPosition({0, 14});

    rewardSet = &AddRectangle(panel, "Rewards", {432, 64});
    rewardSet->Rect().SetAnchoredPosition({0, -58});
    rewardSet->Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
}

void DefenseRoundEndPanel::AddReward(const char* picture, int amount) {
    if (amount == 0) return;
    SceneObject& well = AddRectangle(*rewardSet, "Reward", {136, 64});
    well.Add<Image>("interface/field");
    SceneObject& icon = AddRectangle(well, "Icon", {46, 46});
    icon.Rect().SetAnchoredPosition({-34, 0});
    icon.Add<Image>(picture).keepsAspect = true;
    Text& number = AddTitle(well, "+" + std::to_string(amount), 24);
    number.rect.SetSize({70, 40});
    number.rect.SetAnchoredPosition({24, 0});
}

}  // namespace zandrel
