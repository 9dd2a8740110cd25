#include "client/adverts/AdvertButtons.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/collection/GuardianAbilityDetailUI.h"
#include "client/collection/ItemStats.h"
#include "client/collection/Upgrades.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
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
constexpr float SKIN = 100;
constexpr float FOOT = 176;  // upgrade and buttons

Image& AddPicture(SceneObject& parent, const char* name, const char* picture, Vector2 size) {
    SceneObject& made = AddRectangle(parent, name, size);
    made.Add<LayoutSize>(size.x, size.y);
    Image& image = made.Add<Image>(picture);
    image.catchesPointer = false;
    return image;
}

Text& AddDiamond(SceneObject& row, const Color& color) {
    constexpr float SIZE = 58;
    Image& diamond = AddPicture(row, "Level", "interface/diamond", {SIZE, SIZE});
    diamond.color = color;
    Text& level = AddTitle(diamond.object, "", 20);
    level.rect.SetAnchoredPosition({0, 2});
    return level;
}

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
    column.spread = LayoutAlign::END;
    BuildUpgrade(foot);
    BuildButtons(foot);
}

void GuardianAbilityDetailUI::BuildShowcase() {
    showcase = &object.Child("Showcase");
    showcase->Rect().SetAnchors({0, 0}, {0.48F, 1});
    showcase->Rect().SetOffsetMin({MARGIN, MARGIN});
    showcase->Rect().SetOffsetMax({-MARGIN, -MARGIN});

    SceneObject& rarity = AddRectangle(*showcase, "Rarity", {250, 40});
    rarity.Rect().SetAnchors({0.5F, 1});
    rarity.Rect().SetAnchoredPosition({0, -20});
    rarity.Add<Image>("interface/tab");
    rarity.Add<MetaIDRarityColor>();
    Text& kind = AddLabel(rarity, "", style::TEXT_SIZE);
    kind.outline = style::OUTLINE;
    kind.style.smallestSize = 11;
    kind.rect.Stretch(10, 2, 10, 2);
    kind.object.Add<MetaIDRarityAndType>();

    SceneObject& stand = showcase->Child("Stand");
    stand.Rect().Stretch(0, SKIN + 20, 0, 46);
    SceneObject& ground = stand.Child("Shadow");
    ground.Rect().SetAnchors({0.5F, 0});
    ground.Rect().SetSize({320, 80});
    ground.Rect().SetAnchoredPosition({0, 42});
    ground.Add<Image>("interface/disc").color = style::EDGE.WithAlpha(0.45F);
    SceneObject& somebody = stand.Child("Guardian");
    somebody.Rect().Stretch(0, -10, 0, -20);
    somebody.Add<FigureImage>().catchesPointer = false;
    figure = &somebody.Add<AddressableCharacterAnimation>();
    abilityPicture = &stand.Child("Ability");
    abilityPicture->Rect().Stretch(60, 50, 60, 30);
    abilityPicture->Add<MetaIDImage>();

    SceneObject& more = AddRectangle(*showcase, "More", {130, 44});
    more.Rect().SetAnchors({1, 1});
    more.Rect().SetAnchoredPosition({-65, -70});
    pointsForAdvert = &more.Add<ScrollsRewardedAd>();

    SceneObject& skins = showcase->Child("Skins");
    skins.Rect().SetAnchors({0, 0}, {1, 0});
    skins.Rect().SetPivot({0.5F, 0});
    skins.Rect().SetSizeDelta({0, SKIN + 10});
    skinRoad = &AddRoad(skins);
    skinRoad->content->Get<RowLayout>().padding = {8, 5, 8, 5};
}

void GuardianAbilityDetailUI::AddSkin(int skin) {
    SceneObject& card = AddRectangle(*skinRoad->content, "Skin", {SKIN, SKIN});
    card.Add<LayoutSize>(SKIN, SKIN);
    const bool isUnlocked = IsSkinUnlocked(skin);
    card.Add<Image>("interface/button").color = style::BUTTON * Color{0.55F, 0.55F, 0.6F};
    SceneObject& head = card.Child("Head");
    head.Rect().Stretch(10, 16, 10, 8);
    auto& picture = head.Add<FigureImage>(GuardianDrawing(scene.sprites, guardian, skin), FigureImage::Part::HEAD);
    picture.catchesPointer = false;
    if (!isUnlocked) {
        picture.GetFigure().color = Color{0.45F, 0.45F, 0.5F};
        Image& lock = AddPicture(card, "Lock", "icons/lock", {40, 40});
        lock.rect.SetAnchors({1, 0});
        lock.rect.SetAnchoredPosition({-22, 28});
    }
    if (skin == gameManager.metagameManager->GetSkinSelectedForCharacter(guardian)) {
        Image& sign = AddPicture(card, "Worn", "interface/round", {36, 36});
        sign.color = Hsv(style::GREEN, 0.8, 0.75);
        sign.rect.SetAnchors({1, 1});
        sign.rect.SetAnchoredPosition({-12, -12});
        AddRectangle(sign.object, "Check", {20, 20}).Add<Image>("interface/check").catchesPointer = false;
    }
    if (skin == skinId) {
        SceneObject& frame = card.Child("Chosen");
        frame.Rect().Stretch(-4, -2, -4, -4);
        Image& outline = frame.Add<Image>("interface/chosen");
        outline.hasMiddle = false;
        outline.catchesPointer = false;
    }
    card.Add<Button>().Clicked.Add([this, skin] { OnSkinSelected(skin); });
    card.Add<ButtonSound>(*gameManager.audioManager);
}

void GuardianAbilityDetailUI::BuildFacts(SceneObject& sheet) {
    SceneObject& place = sheet.Child("Facts");
    place.Rect().Stretch(MARGIN + 4, FOOT + 22, MARGIN + 4, 12);
    ScrollView& facts = AddList(place);
    facts.content->Get<ColumnLayout>().spacing = 8;
    itemName = &AddTitle(*facts.content, "", 26);
    itemName->style.align = TextAlign::START;
    description = &AddLabel(*facts.content, "", style::TEXT_SIZE);
    description->style.align = TextAlign::START;

    SceneObject& rank = facts.content->Child("Rank");
    rank.Add<LayoutSize>(std::nullopt, 44);
    constexpr Vector2 BAR{420, 26};
    SceneObject& badge = AddRectangle(rank, "Badge", BAR);
    badge.Rect().SetAnchoredPosition({10, 0});
    rankBadgeUI = &badge.Add<RankBadgeUI_NEW>(BAR);

    itemCost = &facts.content->Child("Cost");
    itemCost->Add<LayoutSize>(std::nullopt, 32);
    itemCost->Add<RowLayout>(style::GAP);
    statList = &facts.content->Child("Stats");
    statList->Add<ColumnLayout>(6).align = LayoutAlign::FILL;
}

Text& GuardianAbilityDetailUI::AddStat(const ItemStat& stat) {
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    constexpr float GAIN = 92;
    SceneObject& row = statList->Child("Stat");
    row.Add<LayoutSize>(std::nullopt, isSmall ? 36.0F : 42.0F);
    Image& ground = row.Add<Image>("interface/tab");
    ground.color = style::WELL;
    ground.catchesPointer = false;
    Image& icon = AddPicture(row, "Icon", stat.icon, {28, 28});
    icon.rect.SetAnchors({0, 0.5F});
    icon.rect.SetAnchoredPosition({26, 0});
    const auto add = [&row](const std::string& words, TextAlign align, float left, float right) -> Text& {
        Text& label = AddLabel(row, words, 20);
        label.style.align = align;
        label.style.smallestSize = 12;
        label.rect.Stretch(left, 2, right, 2);
        return label;
    };
    add(stat.name, TextAlign::START, 52, 240);
    Text& amount = add(stat.amount, TextAlign::RIGHT, 300, GAIN + 24);
    if (isSelectable && !stat.gain.empty()) {
        SceneObject& gain = AddRectangle(row, "Gain", {GAIN, 28});
        gain.Rect().SetAnchors({1, 0.5F});
        gain.Rect().SetAnchoredPosition({-GAIN / 2 - 10, 0});
        Image& pill = gain.Add<Image>("interface/tab");
        pill.color = Hsv(style::GREEN, 0.8, 0.42);
        pill.catchesPointer = false;
        Text& words = AddLabel(gain, stat.gain, style::TEXT_SIZE);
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
    nextLevelObject->Add<LayoutSize>(92, 58);
    nextLevelObject->Add<RowLayout>(8);
    AddPicture(*nextLevelObject, "Arrow", "interface/arrow", {26, 26}).object.transform.SetLocalRotation(90);
    nextLevelText = &AddDiamond(*nextLevelObject, Hsv(style::GREEN, 0.8, 0.75));
    constexpr Vector2 BAR{170, 28};
    SceneObject& badge = AddRectangle(*upgradeRow, "Points", BAR);
    badge.Add<LayoutSize>(BAR.x, BAR.y);
    levelBadgeUI = &badge.Add<LevelBadgeUI>(BAR);
    upgradeButton = &AddWideButton(*upgradeRow, nullptr, style::BUTTON, 0);
    upgradeButton->object.name = "UpgradeButton";
    upgradeButton->label.rect.Stretch(50, 9, 10, 4);
    Image& coin =
        AddPicture(upgradeButton->object, "Coin",
                   LookOfItem(scene.sprites, *Shared().configurationManager, MetaID::COINS).name.c_str(), {38, 38});
    coin.rect.SetAnchors({0, 0.5F});
    coin.rect.SetAnchoredPosition({32, 3});
    upgradeButton->SetClickCallback([this] { OnUpgradeButtonClicked(); });
}

void GuardianAbilityDetailUI::BuildButtons(SceneObject& column) {
    SceneObject& row = column.Child("Buttons");
    row.Add<LayoutSize>(std::nullopt, 70);
    row.Add<RowLayout>(style::GAP);
    questButton = &AddWideButton(row, "Lobby/Menu/Quests", style::BUTTON, 170);
    questButton->SetClickCallback([this] { OnQuestButtonClicked(); });
    selectButton = &AddWideButton(row, "Generic/Select", style::MAIN_BUTTON, 0);
    selectButton->SetClickCallback([this] { OnSelectButtonClicked(); });
    purchaseButton = &AddWideButton(row, nullptr, style::MAIN_BUTTON, 0);
    purchaseButton->SetClickCallback([this] { OnPurchaseButtonPressed(); });
    lockedText = &AddLabel(row, "", 20);
    lockedText->color = style::MARK;
    lockedText->style.smallestSize = 12;
    lockedText->object.Add<LayoutSize>(0, 66).widthGrowth = 1;
}

}  // namespace zandrel
