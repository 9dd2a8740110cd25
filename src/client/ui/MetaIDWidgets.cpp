/*
 * Turns the item of a MetaIDItem into pictures, labels, colours or a yes or no. On creation a
 * widget subscribes to the nearest item on or above its object, and from then on each change
 * arrives in ShowItem, which looks up the entry in the catalogue and updates the object. The level
 * also depends on what the player owns, so it listens to the inventory as well and shows its
 * remembered item again.
 */
#include "client/ui/MetaIDWidgets.h"

#include "ConfigData.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/ui/CosmeticPicture.h"
#include "client/ui/ItemPictures.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// The text of a label from now on.
void ShowTranslation(SceneObject& label, std::string id) {
    // Reuses the component from the last item, so that a label does not collect one for each item
    // it has shown.
    if (auto* text = label.Find<LumoLocalizedText>()) {
        text->SetTranslation(std::move(id));
    } else {
        label.Add<LumoLocalizedText>(std::move(id));
    }
}

template <class T>
T& AddPicture(SceneObject& object) {
    SceneObject& picture = object.Child("Picture");
    picture.Rect().Stretch();
    T& made = picture.Add<T>();
    made.catchesPointer = false;
    return made;
}

}  // namespace

void MetaIDWidget::OnCreated() {
    if (auto* item = object.FindInParents<MetaIDItem>()) {
        // If the item is known already, Follow calls ShowItem before it returns, so derived
        // classes must be ready to show something by then. With no item above, the widget stays as
        // it was built.
        changes = item->Follow([this](MetaID id) { ShowItem(id); });
    }
}

void MetaIDImage::ShowItem(MetaID id) {
    // Follow skips this value at the start, so it comes only when an item is taken away again. The
    // pictures are hidden but kept for the next one.
    if (id == MetaID::UNINITIALIZED) {
        if (somebody) somebody->object.SetActive(false);
        if (thing) thing->object.SetActive(false);
        return;
    }
    const ItemLook picture = LookOfItem(scene.sprites, *Shared().configurationManager, id);
    // Each kind of picture is made when the first item needs it and is then reused. An object that
    // has shown both kinds has both children, and the two switches below leave just one of them
    // visible.
    if (picture.isFigure && !somebody) {
        SceneObject& figure = object.Child("Figure");
        figure.Rect().Stretch(-12, 0, -12, -30);  // a figure has much room around it
        somebody = &figure.Add<FigureImage>(
            std::string(), imageType == ImageType::THUMBNAIL ? FigureImage::Part::HEAD : FigureImage::Part::WHOLE);
        somebody->catchesPointer = false;
    }
    if (!picture.isFigure && !thing) {
        thing = &AddPicture<Image>(object);
        thing->keepsAspect = true;
    }
    if (somebody) somebody->object.SetActive(picture.isFigure);
    if (thing) thing->object.SetActive(!picture.isFigure);
    if (picture.isFigure) {
        somebody->SetDrawing(picture.name);
    } else {
        const std::string close = "close/" + picture.name;
        // Not everything has a close drawing; the normal one of the same name takes its place.
        const bool isClose = imageType == ImageType::CLOSE && scene.sprites.Has(close);
        thing->sprite = scene.sprites.Find(isClose ? close : picture.name);
        const ::ConfigData::ConfigData& entry = Shared().configurationManager->GetConfigData(id);
        // Once added, it is asked for every later thing too, including those without an address,
        // so that the scale of an earlier item does not stick.
        if (!cosmetic && CosmeticPicture::HasAddress(entry)) cosmetic = &thing->object.Add<CosmeticPicture>();
        if (cosmetic) thing->transform.SetLocalScale(cosmetic->Show(entry, thing->sprite));
    }
}

// Reaches only the pictures made so far, so it belongs after the item has been set.
void MetaIDImage::SetColor(const Color& color) {
    if (somebody) somebody->GetFigure().color = color;
    if (thing) thing->color = color;
}

void MetaIDImage::ShowShape(const Color& color) {
    if (somebody) somebody->GetFigure().ShowShape(color);
    if (thing) thing->color = color;
}

void MetaIDName::ShowItem(MetaID id) {
    ShowTranslation(object, LocalizationManager::MakeMetaNameLocID(id, *Shared().configurationManager));
}

void MetaIDRarityAndType::ShowItem(MetaID id) {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    // The rarity's name becomes the end of a text ID, so each rarity needs a text for guardians
    // and one for abilities. Other kinds show their own name instead.
    const std::string rarity = NameOf(configuration.GetConfigData(id).raritydata().raritytype());
    switch (GetMetaIDType(configuration.GetConfigData(id))) {
        case MetaIDType::CHARACTER:
            return ShowTranslation(object, "Shop/Character/" + rarity);
        case MetaIDType::ABILITY:
            return ShowTranslation(object, "Shop/Ability/" + rarity);
        default:
            return ShowTranslation(object, LocalizationManager::MakeMetaNameLocID(id, configuration));
    }
}

void MetaIDRarityColor::ShowItem(MetaID id) {
    const auto rarity = Shared().configurationManager->GetConfigData(id).raritydata().raritytype();
    const Color light{brightness, brightness, brightness};
    // Multiplying darkens each channel alike: at 0.72, a channel of 0.5 becomes 0.36. Rarities up
    // to LEVEL1 take the plain button colour.
    object.Get<Image>().color =
        (rarity <= RarityType::LEVEL1 ? style::BUTTON : AbilityButtonUIManager::GetRarityColor(rarity)) * light;
}

void MetaIDLevel::OnCreated() {
    // Goes first, so that an item which is there already is remembered before the inventory can
    // report a change.
    MetaIDWidget::OnCreated();
    MetagameManager& metagame = *gameManager.metagameManager;
    upgrades = metagame.InventoryItemUpdated.Subscribe([this](const InventoryItem&) { ShowItem(shown); });
    inventories = metagame.InventoryChangedEvent.Subscribe([this] { ShowItem(shown); });
}

void MetaIDLevel::ShowItem(MetaID id) {
    shown = id;
    const bool hasLevel = IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(id)) &&
                          gameManager.metagameManager->IsOwned(id);
    object.SetActive(hasLevel);
    if (hasLevel) {
        object.FindBelow<Text>(SceneObject::Finding::ALL)
            ->SetText(std::to_string(gameManager.metagameManager->GetMetaLevelForMetaID(id)));
    }
}

// --- What kind of item it is -----------------------------------------------------------------------------------------

void MetaIDTypeObjectSwitch::ShowItem(MetaID id) {
    const MetaIDType type = GetMetaIDType(Shared().configurationManager->GetConfigData(id));
    SceneObject* chosen = defaultSelection;
    for (const auto& [kind, shown] : selections) {
        if (kind == type) chosen = shown;
        // All are hidden before one is shown, so an object may serve several kinds. If a kind is
        // listed twice, the later entry wins.
        shown->SetActive(false);
    }
    if (defaultSelection) defaultSelection->SetActive(false);
    // Without a default, an item of an unlisted kind leaves everything hidden.
    if (!chosen) return;
    // An object with an item of its own shields its widgets from the one above, so the ID is
    // handed on. That happens before it appears, so the previous item is not seen.
    if (auto* item = chosen->Find<MetaIDItem>()) item->Set(id);
    chosen->SetActive(true);
}

void MetaIDTest::OnCreated() {
    auto* item = object.FindInParents<MetaIDItem>();
    if (!item) return;
    // Subscribes by itself, since it is a BooleanValue and not a MetaIDWidget. The value is set
    // anew for each item.
    changes = item->Follow([this](MetaID id) {
        SetValue(test(GameManager::Of(scene).sharedGameManager->configurationManager->GetConfigData(id)));
    });
}

bool IsAbilityOrCharacter(const ::ConfigData::ConfigData& entry) {
    // An entry without object data reads as not a player, because protobuf then returns the
    // defaults.
    return entry.has_abilitydata() || entry.objectdata().isplayer();
}

bool IsChest(const ::ConfigData::ConfigData& entry) {
    return entry.has_chestdata();
}

bool IsSkin(const ::ConfigData::ConfigData& entry) {
    return entry.has_characterskindata();
}

}  // namespace zandrel
