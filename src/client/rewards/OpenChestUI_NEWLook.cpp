/*
 * Builds the parts of the chest screen and stores pointers to those that change later. Everything
 * hangs below the panel's own object: a ground with slow rays, a stage for the chest and the
 * current reward, a second stage for the summary, and the controls. The ground and the side button
 * both lead to `OnContinueClicked`, the skip button to `OnSkipClicked`, and the summary's button
 * closes the screen. The summary's list has no height until `FitSummary` has been given the number
 * of cards.
 */
#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/rewards/LevelProgressController.h"
#include "client/rewards/OpenChestUI_NEW.h"
#include "client/ui/BasicButton.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/ScreenLooks.h"
#include "engine/animation/Tweens.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template OpenChestUI_NEW::LOOK{"OpenChest", [](SceneObject& panel) { panel.Add<OpenChestUI_NEW>(); }};

namespace {

// Both stages, the one with the chest and the one with the summary, have this size.
constexpr Vector2 STAGE{1180, 690};
// Of the summary.
constexpr Vector2 CARD{176, 196};
// Stands between the cards and also around them, so a row of n cards has n + 1 gaps.
constexpr float GAP = 18;
// The grid breaks its rows here and `FitSummary` computes the width from it, so both must use the
// same number.
constexpr int COLUMNS = 5;

/// Turns for ever.
Image& AddRays(SceneObject& parent, Vector2 place, float size, float secondsForTurn) {
    SceneObject& rays = AddRectangle(parent, "Rays", {size, size});
    rays.Rect().SetAnchoredPosition(place);
    auto& image = rays.Add<Image>("treasure/rays");
    // The rays lie over the ground, which has to get the touch.
    image.catchesPointer = false;
    // The angle is relative, so each round adds a full turn and ends where it began. With linear
    // easing the restart can't be seen.
    RotateTo(rays, 360, secondsForTurn).SetRelative().SetEase(Ease::LINEAR).SetLoops(Tween::ENDLESS, Loop::RESTART);
    return image;
}

}  // namespace

// `BuildChest` has to run before `BuildReward`, which puts its parts on the `stage` made there.
void OpenChestUI_NEW::Build() {
    object.Rect().Stretch();
    loop = &object.Add<AudioSource>();
    BuildGround();
    BuildChest();
    BuildReward();
    BuildSummary();
    BuildControls();
}

/// A touch anywhere goes on.
void OpenChestUI_NEW::BuildGround() {
    // Far larger than the stage of 1180 by 690, so that a touch beside the stage counts as well.
    constexpr float EVERYWHERE = 3000;
    SceneObject& floor = AddRectangle(object, "Ground", {EVERYWHERE, EVERYWHERE});
    ground = &floor.Add<Image>();
    floor.Add<Button>().Clicked.Add([this] { OnContinueClicked(); });
    rays = &AddRays(object, REWARD_PLACE, 1900, 90);
}

void OpenChestUI_NEW::BuildChest() {
    stage = &AddStage(object, STAGE);
    // Smaller and faster than the rays on the ground, one turn in 40 seconds instead of 90, around
    // the same place.
    innerRays = &AddRays(*stage, REWARD_PLACE, 700, 40);
    innerRays->color = Color::Hex(0xFFF0B8).WithAlpha(0.7F);
    glow = &AddImage(*stage, "Glow", "effects/glow", {0.5F, 0.5F}, {0, 20}, {760, 620});
    glow->color = Color::Hex(0xFFF0B8).WithAlpha(0.45F);
    glow->catchesPointer = false;

    SceneObject& box = AddRectangle(*stage, "Chest", {288, 270});
    // The pivot sits a tenth up the box, 27 of its 270 units. Scaling and turning happen around
    // this point near the bottom, and the position below is that of the pivot, not of the centre.
    box.Rect().SetPivot({0.5F, 0.1F});
    box.Rect().SetAnchoredPosition({0, -310});
    chest = &box.Add<Image>("treasure/chest");
    chest->catchesPointer = false;
    // Has no picture and only marks a place on the stage.
    outOfChest = &AddRectangle(*stage, "OutOfChest", {20, 20});
    outOfChest->Rect().SetAnchoredPosition({0, -10});
}

void OpenChestUI_NEW::BuildReward() {
    reward = &AddRectangle(*stage, "Reward", {230, 230});
    rewardItem = &reward->Add<MetaIDItem>();
    reward->Add<MetaIDImage>();
    constexpr Vector2 PROGRESS{310, 46};
    SceneObject& progress = AddRectangle(*stage, "Progress", PROGRESS);
    progress.Rect().SetAnchoredPosition({12, -52});
    progressBar = &progress.Add<LevelProgressController>(PROGRESS);

    SceneObject& info = AddRectangle(*stage, "Info", {380, 260});
    info.Rect().SetAnchoredPosition({-400, 96});
    infoPanel = &info.Add<ElementGroup>();
    auto& column = info.Add<ColumnLayout>(6);
    column.spread = LayoutAlign::MIDDLE;
    Text& fresh = AddLabel(info, "", 26);
    fresh.color = style::MARK;
    fresh.object.Add<LumoLocalizedText>("Generic/New");
    // The words never change, so the object is kept for showing and hiding, not the text.
    newSign = &fresh.object;
    Text& name = AddTitle(info, "", 50);
    // Long names may shrink from 50 down to 26 to stay within the 380 units.
    name.style.smallestSize = 26;
    name.rect.SetSize({380, 70});
    nameText = &name.object.Add<LumoLocalizedText>("");
    Text& subtitle = AddLabel(info, "", 24);
    subtitleText = &subtitle.object.Add<LumoLocalizedText>("");
    amountText = &AddTitle(info, "", 52);
    amountText->color = Hsv(style::GREEN, 0.4, 1);
}

void OpenChestUI_NEW::BuildSummary() {
    summary = &AddStage(object, STAGE);
    SceneObject& ribbon = AddRibbon(*summary, "OpenChest/Summary", 440);
    ribbon.Rect().SetPlace({0.5F, 1}, {0, -58});
    // The height of 0 is a placeholder that `FitSummary` replaces. The width of 1000 is what it
    // computes for five columns.
    SceneObject& room = AddRectangle(*summary, "Cards", {1000, 0});
    ScrollView& list = AddList(room);
    cards = &list.content->Child("Grid");
    auto& grid = cards->Add<GridLayout>(CARD, Vector2{GAP, GAP});
    grid.columns = COLUMNS;
    grid.padding = {GAP, GAP, GAP, GAP};
    SceneObject& done = AddRectangle(*summary, "Done", {320, 84});
    done.Rect().SetPlace({0.5F, 0}, {0, 52});
    done.Add<RowLayout>().align = LayoutAlign::FILL;
    AddWideButton(done, "Generic/Done", 1, style::MAIN_BUTTON).SetClickCallback([this] { Close(); });
}

// Sizes the list around the cards. For 7 cards: 5 columns and 2 rows, so 5 * 194 + 18 + 12 = 1000
// wide and 2 * 214 + 18 + 24 = 470 high. No cards still give the room of one, 224 by 256.
void OpenChestUI_NEW::FitSummary(std::size_t numCards) {
    const std::size_t columns = std::clamp<std::size_t>(numCards, 1, COLUMNS);
    // Rounds up: 5 cards make one row, 6 make two. From 11 on the result is held at two rows, and
    // the list scrolls.
    const std::size_t rows = std::clamp<std::size_t>((numCards + COLUMNS - 1) / COLUMNS, 1, 2);
    constexpr Vector2 EDGES{12, 24};  // of a list
    // Found by the name that `BuildSummary` gave it; the two must stay the same.
    summary->FindChild("Cards")->Rect().SetSize({static_cast<float>(columns) * (CARD.x + GAP) + GAP + EDGES.x,
                                                 static_cast<float>(rows) * (CARD.y + GAP) + GAP + EDGES.y});
}

void OpenChestUI_NEW::BuildControls() {
    SceneObject& corner = AddAt(object, "Balances", {1, 1}, {-24, -20}, {300, 44});
    corner.Add<RowLayout>(style::GAP).spread = LayoutAlign::END;
    // Other currencies have no entry in `balances`; asking for one with `[]` would insert a null
    // pointer.
    for (const MetaID currency : {MetaID::COINS, MetaID::GEMS})
        balances[currency] = &AddSilentCurrencyChip(corner, currency);

    BasicButton& next = AddBasicButton(object, "", style::MAIN_BUTTON);
    sideButton = &next.object;
    sideButton->Rect().SetSize({250, 84});
    sideButton->Rect().SetCorner({1, 0}, {-30, 34});
    next.label.style.size = 36;
    next.label.style.smallestSize = 20;
    // The label is built empty because this component supplies the words. It is kept, unlike that
    // of the skip button, so that the words can change.
    sideButtonText = &next.label.object.Add<LumoLocalizedText>("OpenChest/Open");
    next.SetClickCallback([this] { OnContinueClicked(); });

    BasicButton& skip = AddBasicButton(object, "", style::BUTTON);
    skipButton = &skip.object;
    skipButton->Rect().SetSize({180, 72});
    skipButton->Rect().SetCorner({0, 0}, {30, 34});
    skip.label.style.smallestSize = 14;
    skip.label.object.Add<LumoLocalizedText>("OpenChest/Skip");
    skip.SetClickCallback([this] { OnSkipClicked(); });
}

}  // namespace zandrel
