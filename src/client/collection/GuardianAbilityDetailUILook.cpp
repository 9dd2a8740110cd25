/*
 * Lays out the detail page of a guardian or ability: a showcase on the left 48 percent, and on the
 * right a sheet with scrolling facts above a fixed foot for the upgrade and the buttons. Build
 * calls the other builders, which keep pointers to what they make, mostly with empty texts to be
 * filled later. AddStat and FitFacts work on that finished tree, so neither may run before Build.
 * Clicks and skin choices go back to handlers of the same object.
 */
#include "client/adverts/AdvertButtons.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/collection/ItemStats.h"
#include "client/collection/SkinsPanelUI.h"
#include "client/collection/Upgrades.h"
#include "client/metagame/MetagameManager.h"
#include "client/quests/QuestsButton.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/PanelPage.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float MARGIN = 16;
constexpr float SKIN = SkinsPanelUI::SIZE;
// The rows of the foot add up to this: 24 for the upgrade words, 66 for the upgrade row, 70 for
// the buttons and two gaps of 6 make 172. Changing one of those heights means changing this too,
// and FitFacts counts on it as well.
constexpr float FOOT = 172;  // upgrade and buttons

// The size is given twice because a layout row goes by LayoutSize, while a picture placed by hand,
// such as the icon of a stat, goes by its rectangle. Pointer catching is off so that a picture
// lying on a button, like the coin, doesn't take the click.
Image& AddPicture(SceneObject& parent, const char* name, const char* picture, Vector2 size) {
    SceneObject& made = AddRectangle(parent, name, size);
    made.Add<LayoutSize>(size.x, size.y);
    Image& image = made.Add<Image>(picture);
    image.catchesPointer = false;
    return image;
}

// Returns the label inside the diamond, still empty, so that the caller can keep it and write the
// level into it.
Text& AddDiamond(SceneObject& row, const Color& color) {
    constexpr float SIZE = 58;
    Image& diamond = AddPicture(row, "Level", "interface/diamond", {SIZE, SIZE});
    diamond.color = color;
    Text& level = AddTitle(diamond.object, "", 20);
    level.rect.SetAnchoredPosition({0, 2});
    return level;
}

// A width of 0 means no width of its own: the button then gets growth 1 and takes a share of what
// the row has left. Without a text key the label stays empty and gets no LumoLocalizedText, which
// leaves its words to the caller.
BasicButton& AddWideButton(SceneObject& row, const char* text, const Color& color, float width) {
    BasicButton& button = AddBasicButton(row, "", color);
    auto& size = button.object.Add<LayoutSize>(width, 66);
    size.widthGrowth = width > 0 ? 0 : 1;
    button.label.style.smallestSize = 14;
    if (text) button.label.object.Add<LumoLocalizedText>(text);
    return button;
}

}  // namespace

void GuardianAbilityDetailUI::Build() {
    object.Rect().Stretch();
    item = &object.Add<MetaIDItem>();
    BuildShowcase();
    SceneObject& sheet = object.Child("Sheet");
    sheet.Rect().SetAnchors({0.48F, 0}, {1, 1});
    sheet.Rect().SetOffsetMin({0, MARGIN});
    sheet.Rect().SetOffsetMax({-MARGIN, -MARGIN});
    sheet.Add<Image>("interface/sheet");
    BuildFacts(sheet);
    SceneObject& foot = sheet.Child("Foot");
    foot.Rect().SetAnchors({0, 0}, {1, 0});
    foot.Rect().SetPivot({0.5F, 0});
    foot.Rect().SetSizeDelta({-2 * MARGIN, FOOT});
    foot.Rect().SetAnchoredPosition({0, 14});
    auto& column = foot.Add<ColumnLayout>(6);
    column.align = LayoutAlign::FILL;
    // Rows gather at the lower end, so when the upgrade words are hidden the free room appears at
    // the top of the foot, where FitFacts lets the facts grow into it.
    column.spread = LayoutAlign::END;
    BuildUpgrade(foot);
    BuildButtons(foot);
}

void GuardianAbilityDetailUI::BuildShowcase() {
    showcase = &object.Child("Showcase");
    showcase->Rect().SetAnchors({0, 0}, {0.48F, 1});
    showcase->Rect().SetOffsetMin({style::MARGIN, MARGIN});
    showcase->Rect().SetOffsetMax({-MARGIN, -MARGIN});
    BuildStage();

    // Beside the buttons at the left.
    SceneObject& rarity = AddImage(*showcase, "Rarity", "interface/tab", {0.5F, 1}, {12, -20}, {236, 40}).object;
    rarity.Add<MetaIDRarityColor>();
    Text& kind = AddLabel(rarity, "", style::TEXT_SIZE);
    kind.outline = style::OUTLINE;
    kind.style.smallestSize = 11;
    kind.rect.Stretch(10, 2, 10, 2);
    kind.object.Add<MetaIDRarityAndType>();

    questButton = &AddQuestsButton(*showcase, {-24, -20});
    SceneObject& more = AddRectangle(*showcase, "More", {130, 44});
    more.Rect().SetPlace({1, 1}, {-65, -70});
    pointsForAdvert = &more.Add<ScrollsRewardedAd>();

    SceneObject& skins = showcase->Child("Skins");
    skins.Rect().SetAnchors({0, 0}, {1, 0});
    skins.Rect().SetPivot({0.5F, 0});
    skins.Rect().SetSizeDelta({0, SKIN + 10});
    skinsPanel = &skins.Add<SkinsPanelUI>();
    skinsPanel->onSkinSelected = [this](int skin) { OnSkinSelected(skin); };
}

/// Light turns slowly behind whoever stands there.
void GuardianAbilityDetailUI::BuildStage() {
    constexpr float LIGHT = 1300;
    constexpr float SECONDS_FOR_TURN = 120;
    SceneObject& window = object.Child("Light");
    // The showcase was made earlier, so without this the light would be drawn over it instead of
    // behind.
    window.MakeFirstSibling();
    window.Rect().SetAnchors({0, 0}, {0.48F, 1});
    window.Rect().SetOffsetMin({-BEYOND_SAFE_AREA, 0});
    window.Rect().SetOffsetMax({});
    window.Add<ElementMask>();
    SceneObject& rays = AddRectangle(window, "Rays", {LIGHT, LIGHT});
    // The window reaches BEYOND_SAFE_AREA further left, which moves its middle left by half of
    // that. The shift to the right puts the centre of the rays back in the middle of the left 48
    // percent.
    rays.Rect().SetAnchoredPosition({BEYOND_SAFE_AREA / 2, 30});
    Image& light = rays.Add<Image>("treasure/rays");
    light.color = Hsv(style::TEAL, 0.6, 1).WithAlpha(0.16F);
    light.catchesPointer = false;
    // A relative full turn ends where it began, so the restart can't be seen, and linear easing
    // keeps the pace at 3 degrees a second across it.
    RotateTo(rays, 360, SECONDS_FOR_TURN).SetRelative().SetEase(Ease::LINEAR).SetLoops(Tween::ENDLESS, Loop::RESTART);

    SceneObject& stand = showcase->Child("Stand");
    // The skins take SKIN + 10 at the bottom of the showcase, so the stand begins 4 above them.
    stand.Rect().Stretch(0, SKIN + 14, 0, 46);
    AddImage(stand, "Pedestal", "treasure/pedestal", {0.5F, 0}, {0, 62}, {380, 156}).catchesPointer = false;
    SceneObject& somebody = stand.Child("Guardian");
    somebody.Rect().Stretch(0, 84, 0, -30);
    somebody.Add<FigureImage>().catchesPointer = false;
    figure = &somebody.Add<AddressableCharacterAnimation>();
    abilityPicture = &stand.Child("Ability");
    abilityPicture->Rect().Stretch(60, 120, 60, 50);
    abilityPicture->Add<MetaIDImage>(MetaIDImage::ImageType::CLOSE);
}

void GuardianAbilityDetailUI::BuildFacts(SceneObject& sheet) {
    facts = &sheet.Child("Facts");
    ScrollView& list = AddList(*facts);
    list.content->Get<ColumnLayout>().spacing = 8;
    const auto addText = [](SceneObject& parent, const Color& color) {
        Text& text = AddLabel(parent, "", style::TEXT_SIZE);
        text.color = color;
        text.style.align = TextAlign::START;
        return &text;
    };
    constexpr Vector2 BAR{210, 26};
    SceneObject& head = list.content->Child("Head");
    head.Add<LayoutSize>(std::nullopt, 34);
    head.Add<RowLayout>(style::GAP);
    className = addText(head, style::MARK);
    className->style.smallestSize = 12;
    className->object.Add<LayoutSize>(0, 34).widthGrowth = 1;
    SceneObject& rank = head.Child("Rank");
    rank.Add<LayoutSize>(BAR.x + 16, 34);
    rankBadgeUI = &AddRectangle(rank, "Badge", BAR).Add<RankBadgeUI_NEW>(BAR);
    description = addText(*list.content, style::TEXT);

    itemCost = &list.content->Child("Cost");
    itemCost->Add<LayoutSize>(std::nullopt, 32);
    itemCost->Add<RowLayout>(style::GAP);
    // Starts as an empty grid, in which AddStat hangs one row per call. Its place between the cost
    // and the flavor text comes from the order in which the children are made.
    statList = &list.content->Child("Stats");
    statList->Add<GridLayout>();
    flavorText = addText(*list.content, style::FAINT_TEXT);
}

void GuardianAbilityDetailUI::FitFacts() const {
    constexpr float WORDS = 30;
    // With the words shown, the facts end 172 + 22 = 194 above the bottom of the sheet, 8 above
    // the foot, whose top lies at 14 + 172 = 186. Hidden words free their 24 and a gap of 6, so
    // the facts reach down to 164. Call this again whenever the words are switched on or off.
    const float below = FOOT + 22 - (upgradeText->object.IsActive() ? 0 : WORDS);
    facts->Rect().Stretch(MARGIN + 4, below, MARGIN + 4, 12);
}

Text& GuardianAbilityDetailUI::AddStat(const ItemStat& stat, bool isNarrow) {
    const float gainWidth = isNarrow ? 58.0F : 92.0F;
    // isSelectable has to be settled before the rows are made: it decides here whether a gain
    // appears at all, and rows already made don't follow a later change.
    const bool hasGain = isSelectable && !stat.gain.empty();
    SceneObject& row = statList->Child("Stat");
    Image& ground = row.Add<Image>("interface/tab");
    ground.color = style::WELL;
    ground.catchesPointer = false;
    Image& icon = AddPicture(row, "Icon", stat.icon, {28, 28});
    icon.rect.SetPlace({0, 0.5F}, {26, 0});
    const auto add = [&row](const std::string& words, TextAlign align, float left, float right) -> Text& {
        Text& label = AddLabel(row, words, 20);
        label.style.align = align;
        label.style.smallestSize = 12;
        if (align == TextAlign::RIGHT) label.rect.SetPivot({1, 0.5F});  // it swells away from the gain beside it
        label.rect.Stretch(left, 2, right, 2);
        return label;
    };
    add(stat.name, TextAlign::START, 48, !isNarrow ? 240.0F : hasGain ? 150.0F : 100.0F);
    const bool isColumn = isSelectable && !isNarrow;  // all amounts end at the same place
    // In a wide row with a gain the amount ends 92 + 14 = 106 before the right edge; the pill
    // covers 8 to 100, which leaves 6 between them. While the item is selectable, a wide row
    // without a gain ends at 106 too. Narrow rows end at 72 with a gain and at 14 without.
    const float right = hasGain || isColumn ? gainWidth + 14 : 14;
    Text& amount = add(stat.amount, TextAlign::RIGHT, !isNarrow ? 230.0F : hasGain ? 128.0F : 180.0F, right);
    if (hasGain) {
        Image& pill = AddImage(row, "Gain", "interface/tab", {1, 0.5F}, {-gainWidth / 2 - 8, 0}, {gainWidth, 28});
        pill.color = Hsv(style::GREEN, 0.8, 0.42);
        pill.catchesPointer = false;
        Text& words = AddLabel(pill.object, stat.gain, style::TEXT_SIZE);
        words.style.smallestSize = 11;
        words.rect.Stretch(4, 0, 4, 0);
    }
    return amount;
}

void GuardianAbilityDetailUI::BuildUpgrade(SceneObject& column) {
    upgradeText = &AddLabel(column, "", style::TEXT_SIZE);
    upgradeText->object.Add<LayoutSize>(std::nullopt, 24);
    upgradeText->style.smallestSize = 12;
    upgradeRow = &column.Child("Upgrade");
    upgradeRow->Add<LayoutSize>(std::nullopt, 66);
    upgradeRow->Add<RowLayout>(10);
    currentLevelText = &AddDiamond(*upgradeRow, style::MARK);
    nextLevelObject = &upgradeRow->Child("Next");
    // Holds the arrow and the next level as one element, 26 + 8 + 58 = 92 wide, so that both can
    // be hidden together.
    nextLevelObject->Add<LayoutSize>(92, 58);
    nextLevelObject->Add<RowLayout>(8);
    AddPicture(*nextLevelObject, "Arrow", "interface/arrow", {26, 26}).object.transform.SetLocalRotation(90);
    nextLevelText = &AddDiamond(*nextLevelObject, Hsv(style::GREEN, 0.8, 0.75));
    constexpr Vector2 BAR{170, 28};
    SceneObject& badge = AddRectangle(*upgradeRow, "Points", BAR);
    badge.Add<LayoutSize>(BAR.x, BAR.y);
    levelBadgeUI = &badge.Add<LevelBadgeUI>(BAR);
    levelBadgeUI->SetShowUpgrade(false);
    upgradeButton = &AddWideButton(*upgradeRow, nullptr, style::BUTTON, 0);
    upgradeButton->object.name = "UpgradeButton";
    upgradeButton->label.rect.Stretch(50, 9, 10, 4);
    Image& coin =
        AddPicture(upgradeButton->object, "Coin",
                   LookOfItem(scene.sprites, *Shared().configurationManager, MetaID::COINS).name.c_str(), {38, 38});
    coin.rect.SetPlace({0, 0.5F}, {32, 3});
    upgradeButton->SetClickCallback([this] { OnUpgradeButtonClicked(); });
}

void GuardianAbilityDetailUI::BuildButtons(SceneObject& column) {
    SceneObject& row = column.Child("Buttons");
    row.Add<LayoutSize>(std::nullopt, 70);
    row.Add<RowLayout>(style::GAP);
    selectButton = &AddWideButton(row, "Generic/Select", style::MAIN_BUTTON, 0);
    selectButton->SetClickCallback([this] { OnSelectButtonClicked(); });
    purchaseButton = &AddWideButton(row, nullptr, style::MAIN_BUTTON, 0);
    purchaseButton->object.name = "PurchaseButton";
    purchaseButton->SetClickCallback([this] { OnPurchaseButtonPressed(); });
    // Hints ask for the same growth as the two buttons, so none of the four has a fixed width and
    // each can fill the row when it stands alone.
    const auto addHint = [&row]() -> Text* {
        Text& hint = AddLabel(row, "", 20);
        hint.color = style::MARK;
        hint.style.smallestSize = 12;
        hint.object.Add<LayoutSize>(0, 66).widthGrowth = 1;
        return &hint;
    };
    lockedText = addHint();
    downloadOnMobile = addHint();
    downloadOnMobile->object.Add<LumoLocalizedText>("Collection/DownloadOnMobile");
}

}  // namespace zandrel
