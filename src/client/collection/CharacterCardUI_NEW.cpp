#include "client/collection/CharacterCardUI_NEW.h"

#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/collection/Upgrades.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/rewards/RankBadgeUI_NEW.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float NAME = 38;
constexpr float PROGRESS = 34;

SceneObject& AddLine(SceneObject& card, const char* name, float bottom, float height) {
    SceneObject& line = card.Child(name);
    line.Rect().SetAnchors({0, 0}, {1, 0});
    line.Rect().SetPivot({0.5F, 0});
    line.Rect().SetSizeDelta({-24, height});
    line.Rect().SetAnchoredPosition({0, bottom});
    return line;
}

}  // namespace

void CollectionCard::Show(MetaID item, bool isLocked, bool isChosen, std::function<void()> clicked) {
    object.Add<MetaIDItem>(item);
    object.Add<Image>("interface/button");
    object.Add<MetaIDRarityColor>(isLocked ? 0.4F : 0.72F);
    object.Add<Button>().Clicked.Add(std::move(clicked));
    object.Add<ButtonSound>(*gameManager.audioManager);

    SceneObject& picture = object.Child("Picture");
    picture.Rect().Stretch(16, NAME + PROGRESS + 20, 16, 16);
    picture.Add<MetaIDItem>(Picture(item));
    auto& image = picture.Add<MetaIDImage>();
    SceneObject& ground = AddLine(object, "Ground", 15, NAME + PROGRESS);
    Image& shade = ground.Add<Image>("interface/tab");
    shade.color = style::EDGE.WithAlpha(0.5F);
    shade.catchesPointer = false;
    Text& name = AddLabel(AddLine(object, "Name", 13 + PROGRESS, NAME), "", 20);
    name.style.smallestSize = 11;
    name.rect.Stretch(4, 2, 4, 2);
    name.object.Add<MetaIDName>();
    SceneObject& line = AddLine(object, "Progress", 17, PROGRESS);
    if (isLocked) {
        image.SetColor(style::EDGE);
        return AddLock(picture, line, item);
    }
    AddProgress(line, item);
    AddSigns(item, isChosen);
}

void CollectionCard::AddLock(SceneObject& picture, SceneObject& line, MetaID item) {
    AddRectangle(picture, "Lock", {64, 64}).Add<Image>("icons/lock").catchesPointer = false;
    Text& hint = AddLabel(line, HowToUnlock(gameManager, item), 16);
    hint.color = style::MARK;
    hint.style.smallestSize = 10;
    hint.rect.Stretch(4, 0, 4, 0);
}

void CollectionCard::AddSigns(MetaID item, bool isChosen) {
    AddLevelSign(object);
    const auto addCorner = [this](const char* ground, const Color& color, float size) -> SceneObject& {
        SceneObject& corner = AddRectangle(object, "Sign", {size, size});
        corner.Rect().SetAnchors({1, 1});
        corner.Rect().SetAnchoredPosition({-size * 0.4F, -size * 0.4F});
        Image& image = corner.Add<Image>(ground);
        image.color = color;
        image.catchesPointer = false;
        return corner;
    };
    if (gameManager.newTagsManager->HasNewTag(std::string(NameOf(item)))) {
        AddNewSign(object);
    } else if (isChosen) {
        SceneObject& sign = addCorner("interface/round", Hsv(style::GREEN, 0.8, 0.75), 46);
        AddRectangle(sign, "Check", {26, 26}).Add<Image>("interface/check").catchesPointer = false;
    } else if (CanUpgrade(gameManager, item)) {
        AddTitle(addCorner("interface/diamond", style::CLOSE, 52), "!", 20).rect.SetAnchoredPosition({0, 2});
    }
    if (!isChosen) return;
    SceneObject& frame = object.Child("Chosen");
    frame.Rect().Stretch(-5, -5, -5, -5);
    frame.MakeFirstSibling();
    Image& outline = frame.Add<Image>("interface/chosen");
    outline.hasMiddle = false;
    outline.catchesPointer = false;
}

MetaID CharacterCardUI_NEW::Picture(MetaID item) const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const int skin = gameManager.metagameManager->GetSkinSelectedForCharacter(configuration.GetObjectType(item));
    return skin > 0 ? configuration.GetMetaIDForSkin(item, skin) : item;
}

void CharacterCardUI_NEW::AddProgress(SceneObject& place, MetaID item) {
    SceneObject& badge = AddRectangle(place, "Rank", BAR);
    badge.Rect().SetAnchoredPosition({8, 0});
    const ObjectType guardian = Shared().configurationManager->GetObjectType(item);
    const int medals = gameManager.metagameManager->GetMedalsForCharacterObjectType(guardian);
    badge.Add<RankBadgeUI_NEW>(BAR).Show(static_cast<float>(medals), false);
}

void AbilityCardUI_NEW::AddProgress(SceneObject& place, MetaID item) {
    AddRectangle(place, "Points", BAR).Add<LevelBadgeUI>(BAR).Show(item);
}

}  // namespace zandrel
