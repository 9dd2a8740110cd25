#include "client/shop/ShopItemBehavior.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "ConfigData.pb.h"
#include "Shop.pb.h"

#include "client/adverts/AdvertButtons.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Countdown.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float PRICE_HEIGHT = 56;

/// Two lines of the smallest letters: those of a phone, whose cards fill all its height, are larger.
float NameHeight(Vector2 card) {
    return card.y > 300 ? 44 : 38;
}

}  // namespace

ShopItemBehavior::HeightType ShopItemBehavior::HeightOf(const ::Shop::ShopItemData& offer) {
    constexpr std::array SPECIAL{"Bundle", "Skin", "SpecialOffer"};
    const bool isSpecial = std::ranges::find(SPECIAL, offer.prefab().assetpath()) != SPECIAL.end();
    return isSpecial ? HeightType::FULL : HeightType::HALF;
}

ShopItemBehavior::ShopItemBehavior(const ::Shop::ShopItemData& offer, Vector2 size) : shopItemID(offer.id()) {
    object.Add<Image>("interface/card");
    if (!offer.credittradeitems().empty()) object.Add<MetaIDItem>(offer.credittradeitems(0).metaid());
    object.Add<MetaIDRarityColor>(0.9F);
    if (HeightOf(offer) == HeightType::FULL) BuildRays(size);
    BuildGoods(offer, size);
    BuildBundle(offer, size);
    BuildPrice(offer, size);
    BuildTimeLeft(offer);
    const std::string& discount = offer.discountlocid();
    if (discount.empty() && !gameManager.newTagsManager->HasNewTag(offer.id())) return;
    SceneObject& sign = AddNewSign(object);
    if (!discount.empty()) sign.FindBelow<LumoLocalizedText>()->SetTranslation(discount);
    sign.Rect().SetAnchors({0, 1});  // below the name
    sign.Rect().SetAnchoredPosition({38, -26 - NameHeight(size)});
}

int GetInstantUpgradeLevel(const GameManager& hub, const ::Shop::ShopItemData& offer) {
    if (offer.credittradeitems_size() < 2) return 0;
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    const auto& goods = offer.credittradeitems();
    const auto upgraded = std::ranges::find_if(goods, [&configuration](const auto& item) {
        return item.count() > 1 && IsAbilityOrCharacter(configuration.GetConfigData(item.metaid()));
    });
    if (upgraded == goods.end()) return 0;
    return hub.sharedGameManager->gameData->GetLevelFromSpentUpgradePoints(static_cast<int>(upgraded->count()));
}

/// Light behind what is special.
void ShopItemBehavior::BuildRays(Vector2 size) {
    constexpr float EDGE = 10;
    SceneObject& window = object.Child("Light");
    window.Rect().Stretch(EDGE, EDGE + 4, EDGE, EDGE);
    window.Add<ElementMask>();
    const float length = 1.3F * size.y;
    Image& rays = AddRectangle(window, "Rays", {length, length}).Add<Image>("treasure/rays");
    rays.color = WHITE.WithAlpha(0.2F);
    rays.catchesPointer = false;
}

void ShopItemBehavior::BuildGoods(const ::Shop::ShopItemData& offer, Vector2 size) {
    const bool isBundle = offer.credittradeitems_size() > 1;
    const bool isHigh = size.y > 320;
    const float nameHeight = NameHeight(size);
    SceneObject& shade = object.Child("Shade");
    shade.Rect().SetAnchors({0, 0}, {1, 0});
    shade.Rect().SetPivot({0.5F, 0});
    shade.Rect().SetSizeDelta({-16, PRICE_HEIGHT + 18});
    shade.Rect().SetAnchoredPosition({0, 13});
    Image& dark = shade.Add<Image>("interface/tab");
    dark.color = style::EDGE.WithAlpha(0.28F);
    dark.catchesPointer = false;
    Text& name = AddLabel(object, "", isHigh ? 23 : 19);
    name.outline = style::OUTLINE;
    name.style.smallestSize = 11;
    name.rect.SetAnchors({0, 1}, {1, 1});
    name.rect.SetPivot({0.5F, 1});
    name.rect.SetSizeDelta({-24, nameHeight});
    name.rect.SetAnchoredPosition({0, -8});
    name.object.Add<MetaIDName>();

    const float below = PRICE_HEIGHT + (isBundle ? 96.0F : 28.0F);
    const float above = nameHeight + 10;
    SceneObject& picture = object.Child("Picture");
    picture.Rect().Stretch(20, below, 20, above);
    if (!isHigh) AddLight(picture, size.y - below - above);
    SceneObject& goods = picture.Child("Goods");
    goods.Rect().Stretch(4, 6, 4, 4);
    goods.Add<MetaIDImage>();
    if (const int level = GetInstantUpgradeLevel(gameManager, offer); level > 0) return BuildInstantUpgrade(level);
    const std::uint32_t count = offer.credittradeitems().empty() ? 0 : offer.credittradeitems(0).count();
    if (count < 2) return;
    Text& amount = AddTitle(object, "×" + gameManager.stringFormatManager->FormatInt(static_cast<int>(count)), 28);
    amount.rect.SetCorner({1, 0}, {-16, below - 4});
    if (!IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(offer.credittradeitems(0).metaid()))) return;
    // It is scrolls for them that are sold.
    constexpr float SCROLL = 38;
    SceneObject& scroll = AddAt(object, "Scroll", {1, 0}, {-20 - amount.PreferredWidth(), below - 4}, {SCROLL, SCROLL});
    scroll.Add<Image>("items/currency-scrolls").catchesPointer = false;
}

void ShopItemBehavior::BuildInstantUpgrade(int level) {
    constexpr float HEIGHT = 30;
    SceneObject& sign = object.Child("InstantUpgrade");
    sign.Rect().SetAnchors({0, 0}, {1, 0});
    sign.Rect().SetPivot({0.5F, 0});
    sign.Rect().SetSizeDelta({-28, HEIGHT});
    sign.Rect().SetAnchoredPosition({0, PRICE_HEIGHT + 96});
    Image& ground = sign.Add<Image>("interface/tab");
    ground.color = Hsv(style::GREEN, 0.8, 0.42);
    ground.catchesPointer = false;
    Text& words = AddLabel(sign, "", style::TEXT_SIZE);
    words.style.smallestSize = 10;
    words.rect.Stretch(8, 2, 8, 2);
    words.object.Add<LumoLocalizedText>("Shop/InstantUpgrade", TokenParameters{{"level", std::to_string(level)}});
}

/// What comes along with the first thing.
void ShopItemBehavior::BuildBundle(const ::Shop::ShopItemData& offer, Vector2 size) {
    if (offer.credittradeitems_size() < 2) return;
    SceneObject& row = AddAt(object, "Extras", {0.5F, 0}, {0, PRICE_HEIGHT + 18}, {size.x - 24, 74});
    row.Add<RowLayout>(8).spread = LayoutAlign::MIDDLE;
    for (int index = 1; index < offer.credittradeitems_size(); ++index) {
        const auto& extra = offer.credittradeitems(index);
        const ItemCard card = AddItemCard(row, extra.metaid(), {74, 74});
        if (extra.count() > 1) card.SetAmount("×" + std::to_string(extra.count()));
    }
}

void ShopItemBehavior::BuildPrice(const ::Shop::ShopItemData& offer, Vector2 size) {
    const bool isFree = offer.debittradeitems().empty() || offer.debittradeitems(0).count() == 0;
    const bool isThere = gameManager.trade->offersManager->CanBeBoughtToday(offer.id());
    BasicButton& buy = AddBasicButton(object, "", isFree ? Hsv(style::GREEN, 0.8, 0.75) : style::MAIN_BUTTON);
    buy.object.Rect().SetSize({size.x - 24, PRICE_HEIGHT});
    buy.object.Rect().SetCorner({0.5F, 0}, {0, 14});
    buy.SetClickCallback([this] { Purchase(); });
    if (isThere) return AddShopCost(buy.object, offer);
    if (DailyDealRefreshRewardedAd::IsOffered(gameManager, offer.id())) {
        buy.object.Add<DailyDealRefreshRewardedAd>(offer.id());
        return;
    }
    buy.label.object.Add<LumoLocalizedText>("Shop/Bought");
    object.Add<ElementGroup>().alpha = 0.55F;
    buy.object.Add<ElementGroup>().interactable = false;
}

void ShopItemBehavior::BuildTimeLeft(const ::Shop::ShopItemData& offer) {
    const Trade& trade = *gameManager.trade;
    const std::optional<std::int64_t> end = offer.has_metalevelrestriction()
                                                ? trade.shopManager->GetTimeBoundsForMetaLevelRestriction(offer).end
                                                : trade.offersManager->GetEndOfSpecialOffer(offer.id());
    if (!end) return;
    Text& time = AddLabel(object, "", style::SMALL_SIZE);
    time.rect.SetAnchors({0, 1}, {1, 1});
    time.rect.SetSizeDelta({-20, 28});
    time.rect.SetAnchoredPosition({0, -54});
    time.color = style::MARK;
    time.outline = style::OUTLINE;
    auto& countdown = time.object.Add<Countdown>();
    countdown.SetLocalizationID("Lobby/Dialog/EndsIn", "timeLeft");
    countdown.SetEndTime(*end);
}

void ShopItemBehavior::Purchase() {
    const Trade& trade = *gameManager.trade;
    const ::Shop::ShopItemData* offer = trade.offersManager->FindOffer(shopItemID);
    if (offer && trade.shopManager->CheckRestrictions(*offer)) {
        if (chosen) chosen();
        if (!offer->rewardedadid().empty()) return PurchaseByAdvert(*offer);
        return trade.shopManager->StartPurchase(shopItemID);
    }
    const auto refresh = [&trade] { trade.offersManager->Refresh(); };
    gameManager.dialogManager->ShowOneButton(Translate(object, "Shop/Expired/Title"),
                                             Translate(object, "Shop/Expired/Body"), Translate(object, "Generic/OK"),
                                             refresh, refresh);
}

void ShopItemBehavior::PurchaseByAdvert(const ::Shop::ShopItemData& offer) {
    const auto item = offer.credittradeitems().empty()
                          ? std::nullopt
                          : std::optional(static_cast<MetaID>(offer.credittradeitems(0).metaid()));
    gameManager.adverts->rewardedAdManager->ShowRewardedAd(offer.rewardedadid(), item,
                                                           [&hub = gameManager, id = offer.id()](bool isWatched) {
                                                               if (isWatched)
                                                                   hub.trade->shopManager->StartPurchase(id, false);
                                                           });
}

}  // namespace zandrel
