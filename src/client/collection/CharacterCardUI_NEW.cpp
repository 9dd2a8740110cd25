/*
 * Builds the cards on which guardians and abilities are shown in a collection.
 * CollectionCard::Show lays out the ground, the picture, the name and a line for progress, and
 * leaves the picture and the progress to virtual methods. A locked card ends there with a lock and
 * a hint, while an unlocked one also gets its progress and signs. Guardians replace the still
 * picture with an animated figure, which stays paused until its card is the current page.
 */
#include "client/collection/CharacterCardUI_NEW.h"

#include <string>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/collection/Upgrades.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/quests/QuestsButton.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float EDGE = 10;
constexpr float NAME = 44;  // two lines
constexpr float PROGRESS = 38;

SceneObject& AddLine(SceneObject& card, const char* name, float bottom, float height) {
    SceneObject& line = card.Child(name);
    // Anchored to both lower corners, so the line grows with the card. The negative width leaves
    // EDGE free on either side: on a card 180 wide the line is 160 wide.
    line.Rect().SetAnchors({0, 0}, {1, 0});
    line.Rect().SetPivot({0.5F, 0});
    line.Rect().SetSizeDelta({-2 * EDGE, height});
    line.Rect().SetAnchoredPosition({0, bottom});
    return line;
}

}  // namespace

// Only adds parts and clears none, so it is meant for a fresh card. CollectionUI makes new cards
// whenever something changes instead of calling this again.
void CollectionCard::Show(MetaID item, bool isLocked, bool isChosen, std::function<void()> clicked) {
    object.Add<MetaIDItem>(item);
    object.Add<Image>("interface/card").color =
        AbilityButtonUIManager::GetRarityColor(Shared().gameData->GetRarityType(item));
    object.Add<Button>().Clicked.Add(std::move(clicked));
    object.Add<ButtonSound>(*gameManager.audioManager);

    // The texts take 18 + 38 + 44 = 100 from the bottom. The picture starts 6 above them and ends
    // 10 below the top, so a card 280 high leaves it 164.
    constexpr float TEXTS = 18 + PROGRESS + NAME;
    SceneObject& picture = object.Child("Picture");
    picture.Rect().Stretch(EDGE, TEXTS + 6, EDGE, EDGE);
    AddLight(picture, object.Rect().Height() - TEXTS - 6 - EDGE);
    AddPicture(picture, item, isLocked);
    Image& shade = AddLine(object, "Ground", 18, NAME + PROGRESS).Add<Image>("interface/tab");
    shade.color = style::EDGE.WithAlpha(0.58F);
    shade.catchesPointer = false;
    Text& name = AddTitle(AddLine(object, "Name", 17 + PROGRESS, NAME), "", 19);
    name.style.smallestSize = 11;
    name.rect.Stretch(1, 1, 1, 2);
    name.object.Add<MetaIDName>();
    SceneObject& line = AddLine(object, "Progress", 20, PROGRESS);
    // What is locked gets neither progress nor signs, so a locked card never shows a level, a
    // quest button or the frame of the chosen one.
    if (isLocked) return AddLock(picture, line, item);
    AddProgress(line, item);
    AddSigns(item, isChosen);
}

void CollectionCard::AddPicture(SceneObject& place, MetaID /*item*/, bool isLocked) {
    SceneObject& picture = place.Child("Item");
    picture.Rect().Stretch(14, 12, 14, 12);
    auto& image = picture.Add<MetaIDImage>();
    if (isLocked) image.ShowShape(style::EDGE);
}

void CollectionCard::AddLock(SceneObject& picture, SceneObject& line, MetaID item) {
    AddRectangle(picture, "Lock", {64, 64}).Add<Image>("icons/lock").catchesPointer = false;
    Text& hint = AddLabel(line, HowToUnlockInBrief(gameManager, item), 16);
    hint.color = style::MARK;
    hint.style.smallestSize = 10;
    hint.rect.Stretch(8, 0, 8, 0);
}

void CollectionCard::AddSigns(MetaID item, bool isChosen) {
    AddLevelSign(object);
    // The corner has room for one sign: new comes before a possible upgrade, and that before the
    // check of the chosen one. The quest button and the frame further down do not depend on this
    // choice.
    if (gameManager.newTagsManager->HasNewTag(std::string(NameOf(item)))) {
        AddNewSign(object);
    } else if (CanUpgrade(gameManager, item)) {  // a frame shows who is chosen, too
        AddUpgradeSign(object, 52).Rect().SetPlace({1, 1}, {-21, -21});
    } else if (isChosen) {
        Image& ground = AddImage(object, "Sign", "interface/round", {1, 1}, {-18, -18}, {46, 46});
        ground.color = Hsv(style::GREEN, 0.8, 0.75);
        ground.catchesPointer = false;
        AddRectangle(ground.object, "Check", {26, 26}).Add<Image>("interface/check").catchesPointer = false;
    }
    AddQuestsButton(object, {-24, -66}).SetMetaID(item);
    if (!isChosen) return;
    SceneObject& frame = object.Child("Chosen");
    // Negative margins let the frame stand out by 5 on each side of the card.
    frame.Rect().Stretch(-5, -5, -5, -5);
    frame.MakeFirstSibling();
    Image& outline = frame.Add<Image>("interface/chosen");
    outline.hasMiddle = false;
    outline.catchesPointer = false;
}

// --- Guardians -------------------------------------------------------------------------------------------------------

void CharacterCardUI_NEW::AddPicture(SceneObject& place, MetaID item, bool isLocked) {
    // Who is locked keeps the plain dark shape. characterAnimation then stays null, which
    // SetIsCurrentPage has to allow for.
    if (isLocked) return CollectionCard::AddPicture(place, item, isLocked);
    constexpr int PIXELS = 512;
    const ObjectType guardian = Shared().configurationManager->GetObjectType(item);
    SceneObject& stand = place.Child("Guardian");
    stand.Rect().Stretch(0, 4, 0, -10);
    characterAnimation = &stand.Add<AddressableCharacterAnimation>(PIXELS);
    // Paused before the guardian is shown, so a grid full of cards stands still. Only
    // SetIsCurrentPage sets one moving.
    characterAnimation->SetAnimationPaused(true);
    characterAnimation->Show(guardian, gameManager.metagameManager->GetSkinSelectedForCharacter(guardian));
}

void CharacterCardUI_NEW::SetIsCurrentPage(bool isCurrentPage) const {
    if (characterAnimation) characterAnimation->SetAnimationPaused(!isCurrentPage);
}

void CharacterCardUI_NEW::AddProgress(SceneObject& place, MetaID item) {
    SceneObject& badge = AddRectangle(place, "Rank", BAR);
    badge.Rect().SetAnchoredPosition({8, 0});
    // Medals are counted by object type and not by MetaID, so the item has to be translated first.
    const ObjectType guardian = Shared().configurationManager->GetObjectType(item);
    badge.Add<RankBadgeUI_NEW>(BAR).Show(gameManager.metagameManager->GetMedalsForCharacterObjectType(guardian));
}

// --- Abilities -------------------------------------------------------------------------------------------------------

void AbilityCardUI_NEW::AddProgress(SceneObject& place, MetaID item) {
    constexpr Vector2 BEHIND_A_WORD{150, 30};
    AddRectangle(place, "Points", BEHIND_A_WORD).Add<LevelBadgeUI>(BEHIND_A_WORD).Show(item);
}

}  // namespace zandrel
