/*
 * Lays out the panel that shows what a match has brought, and keeps pointers to the parts that are
 * filled in later. Build stacks everything in one column: the figures, the cards of gains, the
 * quests and the message. AddGain makes a card with words in its upper half and a room in its
 * lower one, where AddAtLeft then puts the bars. Until Build has run, the pointers are null and
 * must not be used.
 */
#include "client/adverts/AdvertButtons.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/MatchRewardsPanel.h"
#include "client/rewards/LevelProgressController.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/rewards/RewardElementUI.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/MedalSlider.h"
#include "client/ui/BasicButton.h"
#include "client/ui/PageArrows.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/TurningLight.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// What shows how far something is, in its room.
SceneObject& AddAtLeft(SceneObject& room, float left, Vector2 size) {
    // The anchor is the middle of the room's left edge, while the offset is that of the centre,
    // hence half the width on top. The rank, 214 wide at 0, gets its centre at 107.
    SceneObject& place = AddRectangle(room, "Progress", size);
    place.Rect().SetPlace({0, 0.5F}, {left + size.x / 2, 0});
    return place;
}

// Width of a bar that fills its room. Rooms stretch with their cards, less 100 at the left and 22
// at the right, so this fits a card 562 wide; it has to follow when the margins in AddGain change.
constexpr float ROOM = 440;
constexpr float BAR = 28;

}  // namespace

void MatchRewardsPanel::Build() {
    constexpr Vector2 FIGURE_SIZE{131, 56};
    constexpr Vector2 WHOLE{ROOM, BAR};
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

    experience = AddGain("icons/crown", Hsv(style::GREEN, 0.7, 0.8));
    playerLevelProgressUI = &AddAtLeft(*experience.room, 0, WHOLE).Add<LevelProgressController>(WHOLE);
    SceneObject& gifts = AddRectangle(*experience.reward->beside, "Gifts", {0, 40});
    giftsForLevel = &gifts.Add<RewardSetUI>(30);

    constexpr Vector2 RANK{214, BAR};
    constexpr Vector2 ROAD{176, BAR};
    medals = AddGain("icons/medal", Hsv(style::BLUE, 0.8, 0.95));
    characterRankUI = &AddAtLeft(*medals.room, 0, RANK).Add<RankBadgeUI_NEW>(RANK);
    // Ends where a full bar would: 440 - 176 puts its left edge at 264, which leaves 50 between it
    // and the rank.
    medalSlider = &AddAtLeft(*medals.room, ROOM - ROAD.x, ROAD).Add<MedalSlider>(ROAD);

    constexpr Vector2 SEASON{384, 48};  // beside its badge there is the amount
    keys = AddGain("icons/key", Hsv(style::GOLD, 0.7, 1));
    // Covers -16 to 368 of the same room as the chest progress added next, so the two would lie
    // over each other if both were shown.
    battlePassKeySlider = &AddAtLeft(*keys.room, -16, SEASON).Add<BattlePassKeySlider>(SEASON);
    regularChestProgressUI = &AddChestProgress(keys, "items/chest-common");
    SceneObject& more = AddRectangle(*keys.reward->beside, "More", {130, 44});
    more.Add<LayoutSize>(130, 44);
    more.Add<ElementGroup>();
    keysForAdvert = &more.Add<KeysRewardedAd>();
    victoryKeys = AddGain("items/victory-keys", Hsv(style::VIOLET, 0.4, 1));
    victoryChestProgressUI = &AddChestProgress(victoryKeys, "items/chest-epic");

    BuildQuests();
    BuildMessage();
}

// The icon spans 14 to 78, before the words at 84 and the room at 100. A card 112 high has a room
// of 112 / 2 - 8 = 48, just the height of the season's slider; at 86 it has 35, still enough for a
// bar of 28.
MatchRewardsPanel::Gain MatchRewardsPanel::AddGain(const char* picture, const Color& color) {
    constexpr float HIGHEST = 112;
    constexpr float ICON = 64;
    constexpr float LEFT = 100;
    constexpr float RIGHT = 22;
    SceneObject& card = object.Child("Gain");
    card.Add<Image>("interface/sheet");
    card.Add<LayoutSize>(std::nullopt, HIGHEST).leastHeight = 86;

    AddImage(card, "Icon", picture, {0, 0.5F}, {LEFT / 2 - 4, 0}, {ICON, ICON}).keepsAspect = true;
    SceneObject& reward = card.Child("Reward");
    reward.Add<ElementGroup>();
    reward.Rect().SetAnchors({0, 0.5F}, {1, 1});
    reward.Rect().SetOffsetMin({LEFT - 16, 0});
    reward.Rect().SetOffsetMax({-RIGHT, -6});
    SceneObject& room = card.Child("Room");
    room.Rect().SetAnchors({0, 0}, {1, 0.5F});
    room.Rect().SetOffsetMin({LEFT, 8});
    room.Rect().SetOffsetMax({-RIGHT, 0});
    Image& light = AddTurningLight(card, HIGHEST);
    light.object.Rect().SetPlace({0, 1}, {LEFT + HIGHEST, -HIGHEST / 3});
    // Unseen from the start, though not inactive: its alpha has to be raised for it to show.
    light.color.a = 0;
    return {&card, &reward.Add<RewardElementUI>(color), &room, &light};
}

LevelProgressController& MatchRewardsPanel::AddChestProgress(const Gain& gain, const char* picture) const {
    constexpr Vector2 WHOLE{ROOM, BAR};
    auto& progress = AddAtLeft(*gain.room, 0, WHOLE).Add<LevelProgressController>(WHOLE, style::MARK);
    progress.SetSign(picture);
    return progress;
}

void MatchRewardsPanel::BuildQuests() {
    constexpr float QUEST_HEIGHT = 106;
    constexpr float SECONDS_TO_END = 0.5F;
    constexpr Vector2 ARROW{50, 72};
    // Cards reach a little over their edges.
    constexpr float BESIDE = 12;
    constexpr float ABOVE = 18;
    quests = &object.Child("Quests");
    quests->Add<ElementGroup>();
    quests->Add<LayoutSize>(std::nullopt, QUEST_HEIGHT).leastHeight = QUEST_HEIGHT;
    ScrollView& road = AddRoad(*quests);
    // The view reaches 18 above the quests, and the row's padding pushes the cards down by the
    // same 18. They stay where they were, but what reaches over their upper edge still lies within
    // the view.
    road.object.Rect().Stretch(0, 0, 0, -ABOVE);
    questRow = road.content.Get();
    questRow->Get<RowLayout>().padding = {BESIDE, 0, BESIDE, ABOVE};
    SceneObject& arrows = quests->Child("Arrows");  // half beside the cards
    // Half of an arrow's width of 50, so 25 on each side lies outside.
    arrows.Rect().Stretch(-ARROW.x / 2, 0, -ARROW.x / 2, 0);
    arrows.Add<PageArrows>(road, ARROW, SECONDS_TO_END);
    quests->SetActive(false);
}

// The labels are made empty because their words come by key through LumoLocalizedText. A click on
// retry starts SignIn as a routine of this panel.
void MatchRewardsPanel::BuildMessage() {
    messagePanel = &object.Child("Message");
    messagePanel->Add<Image>("interface/sheet");
    messagePanel->Add<LayoutSize>().leastHeight = 120;
    auto& column = messagePanel->Add<ColumnLayout>(style::GAP);
    column.padding = {24, 20, 24, 16};
    column.spread = LayoutAlign::MIDDLE;
    Text& message = AddLabel(*messagePanel, "", 20);
    loginPromptText = &message.object.Add<LumoLocalizedText>("RoundEnd/TrainingMatchMessage");
    BasicButton& retry = AddBasicButton(*messagePanel, "");
    retry.label.object.Add<LumoLocalizedText>("Loading/Retry");
    retry.SetClickCallback([this] { Start(SignIn()); });
    retryButton = &retry.object;
}

}  // namespace zandrel
