#include "client/adverts/AdvertButtons.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "client/rewards/RewardSetUI.h"
#include "client/ui/ScreenLooks.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

void MatchRewardsPanel::Build() {
    constexpr Vector2 FIGURE_SIZE{131, 56};
    auto& column = object.Add<ColumnLayout>(style::GAP);
    column.align = LayoutAlign::FILL;

    SceneObject& row = object.Child("Statistics");
    statistics = &row;
    row.Add<RowLayout>().spread = LayoutAlign::FILL;
    rankText = &AddFigure(row, "icons/crown", FIGURE_SIZE);
    scoreText = &AddFigure(row, "icons/rankings", FIGURE_SIZE);
    eliminationsText = &AddFigure(row, "icons/skull", FIGURE_SIZE);
    itemsBuiltText = &AddFigure(row, "icons/abilities/wall", FIGURE_SIZE);
    timeAliveText = &AddFigure(row, "icons/timer", FIGURE_SIZE);

    keys = AddGain("icons/key", "RoundEnd/KeysForChest", Hsv(style::GOLD, 0.7, 1), false);
    SceneObject& more = AddRectangle(*keys.object, "More", {130, 44});
    more.Rect().SetAnchors({0.62F, 0.72F});
    keysForAdvert = &more.Add<KeysRewardedAd>();
    medals = AddGain("icons/medal", "RoundEnd/Medals", Hsv(style::BLUE, 0.8, 0.95), true);
    experience = AddGain("icons/crown", "RoundEnd/PlayerLevel", Hsv(style::GREEN, 0.7, 0.8), true);
    SceneObject& gifts = AddRectangle(*experience.object, "Gifts", {180, 40});
    gifts.Rect().SetAnchors({0.62F, 0.72F});
    giftsForLevel = &gifts.Add<RewardSetUI>(30);

    quests = &object.Child("Quests");
    constexpr float QUEST_HEIGHT = 106;
    quests->Add<LayoutSize>(std::nullopt, QUEST_HEIGHT).leastHeight = QUEST_HEIGHT;
    // Cards lie a little over their edges.
    constexpr float BESIDE = 12;
    constexpr float ABOVE = 18;
    ScrollView& road = AddRoad(*quests);
    road.object.Rect().Stretch(-BESIDE, 0, -BESIDE, -ABOVE);
    questRow = road.content.Get();
    questRow->Get<RowLayout>().padding = {BESIDE, 0, BESIDE, ABOVE};
    quests->SetActive(false);

    messagePanel = &object.Child("Message");
    messagePanel->Add<Image>("interface/sheet");
    messagePanel->Add<LayoutSize>(std::nullopt, 120);
    Text& message = AddLabel(*messagePanel, "", 20);
    message.rect.Stretch(24, 16, 24, 16);
    loginPromptText = &message.object.Add<LumoLocalizedText>("RoundEnd/TrainingMatchMessage");
}

MatchRewardsPanel::Gain MatchRewardsPanel::AddGain(const char* picture, const char* title, const Color& color,
                                                   bool hasLevel) {
    constexpr float HIGHEST = 112;
    constexpr float ICON = 64;
    constexpr float LEFT = 100;
    constexpr float RIGHT = 22;
    constexpr float BAR_HEIGHT = 28;
    SceneObject& card = object.Child("Gain");
    card.Add<Image>("interface/sheet");
    card.Add<LayoutSize>(std::nullopt, HIGHEST).leastHeight = 86;

    SceneObject& icon = AddRectangle(card, "Icon", {ICON, ICON});
    icon.Rect().SetPlace({0, 0.5F}, {LEFT / 2 + 4, 0});
    icon.Add<Image>(picture).keepsAspect = true;

    Text& caption = AddLabel(card, "");
    caption.style.align = TextAlign::START;
    caption.style.wraps = false;
    caption.style.smallestSize = 18;
    caption.rect.SetAnchors({0, 0.5F}, {1, 1});
    caption.rect.SetOffsetMin({LEFT, 2});
    caption.rect.SetOffsetMax({-104, -10});
    Text& amount = AddTitle(card, "", 30);
    amount.color = color;
    amount.style.align = TextAlign::RIGHT;
    amount.rect.SetAnchors({0.5F, 0.5F}, {1, 1});
    amount.rect.SetOffsetMin({0, 0});
    amount.rect.SetOffsetMax({-RIGHT, -8});

    ProgressBar& bar = AddProgressBar(card, {100, BAR_HEIGHT}, color);
    bar.rect.SetAnchors({0, 0}, {1, 0.5F});
    bar.rect.SetOffsetMin({LEFT, 16});
    bar.rect.SetOffsetMax({-RIGHT, -2});
    Text& progress = AddLabel(bar.object, "", 18);
    progress.outline = style::OUTLINE;
    progress.rect.Stretch();
    Text* level = nullptr;
    if (hasLevel) {
        SceneObject& badge = AddRectangle(card, "Level", {44, 44});
        badge.Rect().SetPlace({0, 0.25F}, {LEFT, 4});
        badge.Add<Image>("interface/diamond");
        level = &AddTitle(badge, "", 20);
        level->rect.Stretch();
    }
    return {&card, &caption.object.Add<LumoLocalizedText>(title), &amount, &bar, &progress, level};
}

}  // namespace zandrel
