/*
 * Fills a panel with a card for each skin of a guardian that may be shown, and reports a click on
 * a card to onSkinSelected. ShowSkinsForCharacter stores the character, clears the old cards and
 * builds new ones from Skins, so it has to run again when ownership or the worn skin changes. A
 * locked skin with an offer found by FindOfferOfSkin goes to AddPrice, and one without gets a
 * lock. The selection itself is left to the callback.
 */
#include "client/collection/SkinsPanelUI.h"

#include <algorithm>
#include <string>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "client/collection/UnlockOverrides.h"
#include "client/metagame/MetagameManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/Trade.h"
#include "client/ui/ItemPictures.h"
#include "core/LoggerBase.h"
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
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

SkinsPanelUI::SkinsPanelUI() : road(AddRoad(object)) {
    road.content->Get<RowLayout>().padding = {8, 5, 8, 5};
}

void SkinsPanelUI::ShowSkinsForCharacter(ObjectType shownCharacter, int selectedSkin) {
    // Both ids have to be set before Skins and AddSkin, which read them from the members.
    character = shownCharacter;
    characterID = Shared().configurationManager->GetMetaID(character);
    road.content->DestroyChildren();
    const std::vector<int> skins = Skins();
    // The usual skin is always in the list, so a size of 1 means that there is no choice to offer.
    object.SetActive(skins.size() > 1);
    for (const int skin : skins)
        AddSkin(skin, skin == selectedSkin);
}

/// The usual one, and those that somebody has drawn or the player owns.
std::vector<int> SkinsPanelUI::Skins() const {
    std::vector<int> skins{0};
    // Serves as the mark of a missing drawing: a skin whose drawing has the same name as the usual
    // one counts as not drawn.
    const std::string usual = GuardianDrawing(scene.sprites, character, 0);
    for (const auto& entry : Shared().configurationManager->Configuration().configdatas()) {
        if (!entry.has_characterskindata() || entry.characterskindata().charactermetaid() != characterID) continue;
        if (!Shared().configurationManager->IsEnabled(entry.metaid())) continue;
        const int skin = entry.characterskindata().skinid();
        const bool isDrawn = GuardianDrawing(scene.sprites, character, skin) != usual;
        const bool isUnlocked = IsSkinUnlocked(gameManager, characterID, skin);
        if (!isDrawn) {
            Log().Warn(
                "GuardianAbilityDetailView.Show {0}, skin {1} does not have hiRes skin art {2}", NameOf(character),
                skin,
                isUnlocked ? "but is unlocked, pixel art will be used" : "and is not unlocked, skin will be hidden");
        }
        // An owned skin is listed even without a drawing. Given a drawn 3, an owned but undrawn 1
        // and a 2 that is neither, the sorted result is 0, 1, 3.
        if (isDrawn || isUnlocked) skins.push_back(skin);
    }
    std::ranges::sort(skins);
    return skins;
}

void SkinsPanelUI::AddSkin(int skin, bool isSelected) {
    SceneObject& card = AddRectangle(*road.content, "Skin", {SIZE, SIZE});
    card.Add<LayoutSize>(SIZE, SIZE);
    card.Add<Image>("interface/button").color = style::BUTTON * Color{0.55F, 0.55F, 0.6F};
    SceneObject& head = card.Child("Head");
    head.Rect().Stretch(10, 16, 10, 8);
    auto& picture = head.Add<FigureImage>(GuardianDrawing(scene.sprites, character, skin), FigureImage::Part::HEAD);
    picture.catchesPointer = false;
    if (!IsSkinUnlocked(gameManager, characterID, skin)) {
        // The picture is darkened for any locked skin; the offer decides just between price and
        // lock.
        picture.GetFigure().color = Color{0.45F, 0.45F, 0.5F};
        if (const auto* offer = FindOfferOfSkin(gameManager, characterID, skin)) {
            AddPrice(card, *offer);
        } else {
            AddImage(card, "Sign", "icons/lock", {1, 0}, {-22, 28}, {40, 40}).catchesPointer = false;
        }
    }
    // The worn skin comes from the metagame and the framed one from the caller. They can differ
    // while the player looks at another skin, so one card may have either sign or both.
    if (skin == gameManager.metagameManager->GetSkinSelectedForCharacter(character)) {
        Image& worn = AddImage(card, "Sign", "interface/round", {1, 1}, {-17, -17}, {34, 34});
        worn.color = Hsv(style::GREEN, 0.8, 0.75);
        AddRectangle(worn.object, "Check", {20, 20}).Add<Image>("interface/check").catchesPointer = false;
    }
    if (isSelected) {
        SceneObject& frame = card.Child("Selector");
        frame.Rect().Stretch(-4, -2, -4, -4);
        Image& outline = frame.Add<Image>("interface/chosen");
        outline.hasMiddle = false;
        outline.catchesPointer = false;
    }
    card.Add<Button>().Clicked.Add([this, skin] {
        // The callback may be unset, and calling an empty one would throw.
        if (onSkinSelected) onSkinSelected(skin);
    });
    card.Add<ButtonSound>(*gameManager.audioManager);
}

void SkinsPanelUI::AddPrice(SceneObject& card, const ::Shop::ShopItemData& offer) const {
    // An offer that takes nothing in return gets no tag. Otherwise the first item to be paid is
    // shown, and further ones are not.
    if (offer.debittradeitems().empty()) return;
    const auto& price = offer.debittradeitems(0);
    SceneObject& tag = card.Child("Price");
    tag.Rect().SetAnchors({0, 0}, {1, 0});
    tag.Rect().SetSizeDelta({-14, 28});
    tag.Rect().SetAnchoredPosition({0, 27});
    Image& ground = tag.Add<Image>("interface/tab");
    ground.color = style::EDGE.WithAlpha(0.8F);
    ground.catchesPointer = false;
    const ItemLook currency = LookOfItem(scene.sprites, *Shared().configurationManager, price.metaid());
    AddImage(tag, "Sign", currency.name, {0, 0.5F}, {18, 0}, {26, 26}).catchesPointer = false;
    Text& amount = AddLabel(tag, gameManager.stringFormatManager->FormatInt(static_cast<int>(price.count())), 17);
    amount.style.smallestSize = 10;
    amount.rect.Stretch(30, 1, 6, 1);
}

// Returns the first active offer that has the skin among its goods, so a bundle counts as well and
// the order of the shop decides between several. Null means that it is not on sale. The offer
// belongs to the shop's data, not to the caller.
const ::Shop::ShopItemData* FindOfferOfSkin(GameManager& hub, MetaID character, int skin) {
    const MetaID wanted = hub.sharedGameManager->configurationManager->GetMetaIDForSkin(character, skin);
    OffersManager& offers = *hub.trade->offersManager;
    for (const std::string& id : offers.GetCategorizedActiveShopItems()) {
        // Empty ids and ids without an offer are passed over, so a gap in the list does not end
        // the search.
        const ::Shop::ShopItemData* offer = id.empty() ? nullptr : offers.FindOffer(id);
        if (!offer) continue;
        const auto& goods = offer->credittradeitems();
        if (std::ranges::any_of(goods, [wanted](const auto& item) { return item.metaid() == wanted; })) return offer;
    }
    return nullptr;
}

}  // namespace zandrel
