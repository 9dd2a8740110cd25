/*
 * Fills two dialogs with what an offer gives: one asks before the purchase, one shows the result.
 * Each LOOK builds the empty frame first, and Initialize then puts the goods into it, so the
 * pointers to the row and the price button are set by the time an offer arrives. Both share
 * ShowGoods, which makes a card for each item, or one large poster when a look is all there is. In
 * the asking dialog both buttons end in Close, and the callbacks of the caller hang on Confirm and
 * OnClose.
 */
#include "client/shop/PurchaseDialogs.h"

#include <string>
#include <utility>

#include "ConfigData.pb.h"
#include "Shop.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/shop/Goods.h"
#include "client/shop/ShopCost.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ItemCard.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/Poster.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 CARD{180, 200};

/// A place for cards in a row.
SceneObject& AddGoods(SceneObject& content) {
    SceneObject& row = content.Child("Goods");
    // 212 high: a card of 200 and 12 to spare. ShowLook overrides this for its higher poster.
    row.Add<LayoutSize>(std::nullopt, CARD.y + 12);
    row.Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
    return row;
}

/// On its guardian, who moves, and as small as in a match.
void ShowLook(SceneObject& row, const ::ConfigData::ConfigData& entry, const std::string& owner) {
    constexpr float HEIGHT = 260;
    constexpr float IN_MATCH = 96;
    const ConfigurationManager& configuration = *GameManager::Of(row.scene).sharedGameManager->configurationManager;
    const ObjectType guardian = configuration.GetObjectType(entry.characterskindata().charactermetaid());
    const int skin = entry.characterskindata().skinid();
    SceneObject& poster = AddPoster(row, WHITE, HEIGHT);
    // The poster takes whatever width the row has left, as it stands there alone.
    poster.Get<LayoutSize>().widthGrowth = 1;
    poster.Add<MetaIDItem>(entry.metaid());
    poster.Add<MetaIDRarityColor>();
    // A poster of 260 would not fit into the 212 that AddGoods has set.
    row.Get<LayoutSize>().preferredHeight = HEIGHT;

    SceneObject& somebody = AddAt(poster, "Guardian", {0.27F, 0}, {0, 34}, {HEIGHT + 10, HEIGHT + 10});
    // Held by the middle of the lower edge, so the feet stay 34 above the bottom and at 0.27 of
    // the width, whatever the size of the figure.
    somebody.Rect().SetPivot({0.5F, 0});
    somebody.Add<FigureImage>().catchesPointer = false;
    somebody.Add<AddressableCharacterAnimation>().Show(guardian, skin);

    SceneObject& words = poster.Child("Words");
    // The words get the right half of the poster, since the figure stands in the left one.
    words.Rect().SetAnchors({0.5F, 0}, {1, 1});
    words.Rect().SetOffsetMin({0, 14});
    words.Rect().SetOffsetMax({-14, -14});
    words.Add<ColumnLayout>(2).spread = LayoutAlign::MIDDLE;
    const auto add = [&words](const std::string& text, float size, float height) {
        Text& line = AddLabel(words, text, size);
        line.outline = style::OUTLINE;
        // A long name or owner may shrink down to 12 instead of running out of its line.
        line.style.smallestSize = 12;
        line.object.Add<LayoutSize>(std::nullopt, height);
    };
    add(Translate(row, LocalizationManager::MakeMetaNameLocID(entry.metaid(), configuration)), 24, 34);
    add(owner, style::TEXT_SIZE, 46);
    SceneObject& small = AddRectangle(words, "InMatch", {IN_MATCH, IN_MATCH});
    small.Add<LayoutSize>(IN_MATCH, IN_MATCH);
    small.Add<FigureImage>(GuardianDrawing(row.scene.sprites, guardian, skin)).catchesPointer = false;
    add(Translate(row, "Shop/InMatch"), style::SMALL_SIZE, 24);
}

void ShowGoods(SceneObject& row, const ::Shop::ShopItemData& offer) {
    const GameManager& hub = GameManager::Of(row.scene);
    // The level belongs to the offer and not to one item, so it is worked out once before the
    // loop.
    const int level = GetInstantUpgradeLevel(hub, offer);
    for (const auto& item : offer.credittradeitems()) {
        const auto& entry = hub.sharedGameManager->configurationManager->GetConfigData(item.metaid());
        // A look among several things gets a card like the others; only a look sold alone takes
        // the whole row, and nothing is added after it.
        if (entry.has_characterskindata() && offer.credittradeitems_size() == 1) {
            return ShowLook(row, entry, WhomItIsFor(hub, offer));
        }
        const ItemCard card = AddItemCard(row, static_cast<MetaID>(item.metaid()), CARD);
        // A single piece needs no number; the card itself says it.
        if (item.count() < 2) continue;
        const std::string count = hub.stringFormatManager->FormatInt(CountToGet(hub, item));
        // An ability or character with a count of 2 or more shows the level it reaches at once or,
        // with a level of 0, its scrolls. Anything else shows the plain number: a CountToGet of 80
        // reads ×80.
        card.SetAmount(!IsAbilityOrCharacter(entry) ? "×" + count
                       : level > 0 ? Translate(row, "Shop/InstantUpgrade", {{"level", std::to_string(level)}})
                                   : Translate(row, "Shop/Scrolls", {{"count", count}}));
    }
}

}  // namespace

const Template PurchaseConfirmationDialogContent::LOOK{
    "PurchaseConfirmation", [](SceneObject& content) {
        auto& dialog = content.Add<PurchaseConfirmationDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        dialog.goods = &AddGoods(content);
        // The second button has no words of its own, because Initialize lays the price over it.
        const auto buttons =
            AddDialogButtons(content, {{Translate(content, "Generic/Cancel")}, {"", style::MAIN_BUTTON}});
        // Only this way out is marked as a cancel; Confirm closes without the mark.
        buttons[0]->SetClickCallback([&dialog] { dialog.Close(true); });
        buttons[1]->SetClickCallback([&dialog] { dialog.Confirm(); });
        dialog.price = &buttons[1]->object;
    }};

void PurchaseConfirmationDialogContent::Initialize(const ::Shop::ShopItemData& offer, std::function<void()> confirmed,
                                                   std::function<void()> closed) {
    purchaseConfirmed = std::move(confirmed);
    purchaseClosed = std::move(closed);
    // Goods and price are added to what is already there and nothing is cleared, so this is to be
    // called once for each dialog.
    ShowGoods(*goods, offer);
    AddShopCost(*price, offer);
}

void PurchaseConfirmationDialogContent::Confirm() {
    // The purchase is reported before the dialog closes, which keeps the order promised to the
    // caller. Either callback may be empty.
    if (purchaseConfirmed) purchaseConfirmed();
    Close();
}

void PurchaseConfirmationDialogContent::OnClose(bool /*isCancel*/) {
    if (purchaseClosed) purchaseClosed();
}

const Template PurchasedDialogContent::LOOK{
    "Purchased", [](SceneObject& content) {
        auto& dialog = content.Add<PurchasedDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        dialog.goods = &AddGoods(content);
        AddDialogButtons(content, {{Translate(content, "Generic/OK"), style::MAIN_BUTTON}})[0]->SetClickCallback(
            [&dialog] { dialog.Close(); });
    }};

void PurchasedDialogContent::Initialize(const ::Shop::ShopItemData& offer) const {
    // Nothing is kept of the offer; it is needed only while the cards are made.
    ShowGoods(*goods, offer);
}

}  // namespace zandrel
