/*
 * Builds the card of one offer and starts its purchase. The constructor works from both ends: the
 * name and the time left return their heights, which decide where the picture begins, while price,
 * extras and the band for an upgrade are stacked from the bottom by the constants below.
 * Everything is laid out once for the size given, so another size needs a new card. Only the id of
 * the offer is kept, and Purchase looks the offer up again before it goes on to an advert or to
 * the ShopManager.
 */
#include "client/shop/ShopItemBehavior.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "ConfigData.pb.h"
#include "EventData.pb.h"
#include "Shop.pb.h"

#include "client/adverts/AdvertButtons.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/seasons/BattlePassController.h"
#include "client/shop/Goods.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/AddressableImage.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Countdown.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "core/Format.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// From this height on a card counts as high. It is the height that decides and not the kind of
// offer, since on small screens all cards fill the road.
constexpr float HIGH_CARD = 300;
constexpr float PRICE_HEIGHT = 56;
constexpr float EXTRAS_HEIGHT = 74;
constexpr float BAND_HEIGHT = 30;

/// Of the words above the picture.
struct NameSizes {
    float letters;
    float alone;      // two lines
    float withOwner;  // of a look, or of scrolls
    float owner;
};
// With an owner the name keeps 66 - 20 = 46, about as much as it has alone.
constexpr NameSizes ON_HIGH_CARDS{23, 44, 66, 20};
// There is no room to grow here: with an owner the name gives up 17 of its 38 and keeps 21.
constexpr NameSizes ON_LOW_CARDS{19, 38, 38, 17};
/// Where no letters are small, and all cards are high.
constexpr NameSizes ON_PHONES{23, 44, 88, 44};

}  // namespace

ShopItemBehavior::HeightType ShopItemBehavior::HeightOf(const ::Shop::ShopItemData& offer) {
    constexpr std::array SPECIAL{"Bundle", "Skin", "SpecialOffer"};
    // An unknown path counts as a usual card. ShopController asks the same function for the width
    // and height it gives the card, so the two agree.
    const bool isSpecial = std::ranges::find(SPECIAL, offer.prefab().assetpath()) != SPECIAL.end();
    return isSpecial ? HeightType::FULL : HeightType::HALF;
}

ShopItemBehavior::ShopItemBehavior(const ::Shop::ShopItemData& offer, Vector2 size) : shopItemID(offer.id()) {
    object.Add<Image>("interface/card");
    // The first item stands for the whole offer on the card. An offer that gives nothing has no
    // item to show.
    if (!offer.credittradeitems().empty()) object.Add<MetaIDItem>(offer.credittradeitems(0).metaid());
    object.Add<MetaIDRarityColor>(0.9F);
    if (HeightOf(offer) == HeightType::FULL) BuildRays(size);
    const float name = BuildName(offer, size);
    // On a high card without an owner, name and time take 44 + 14 = 58, and the picture then
    // begins at 68. Without an end of time it stays at 44.
    const float nameHeight = name + BuildTimeLeft(offer, name);
    BuildGoods(offer, size, nameHeight);
    BuildBundle(offer, size);
    BuildPrice(offer, size);
    const std::string& discount = offer.discountlocid();
    // One sign serves both purposes: the words of a discount take the place of the usual ones, and
    // then it makes no difference whether the offer is new.
    if (discount.empty() && !gameManager.newTagsManager->HasNewTag(offer.id())) return;
    SceneObject& sign = AddNewSign(object);
    if (!discount.empty()) sign.FindBelow<LumoLocalizedText>()->SetTranslation(discount);
    sign.Rect().SetAnchors({0, 1});  // below the name
    // Moves down with the name and the time, so it never lies on them: with 58 for both it is at
    // -84.
    sign.Rect().SetAnchoredPosition({38, -26 - nameHeight});
}

/// Light behind what is special.
void ShopItemBehavior::BuildRays(Vector2 size) {
    constexpr float EDGE = 10;
    SceneObject& window = object.Child("Light");
    window.Rect().Stretch(EDGE, EDGE + 4, EDGE, EDGE);
    window.Add<ElementMask>();
    // Larger than the card, so that the rays reach beyond its edges; the mask of the window cuts
    // them off.
    const float length = 1.3F * size.y;
    Image& rays = AddRectangle(window, "Rays", {length, length}).Add<Image>("treasure/rays");
    rays.color = WHITE.WithAlpha(0.2F);
    rays.catchesPointer = false;
}

float ShopItemBehavior::BuildName(const ::Shop::ShopItemData& offer, Vector2 size) {
    // The height is asked first, so a low card uses the small letters whatever the screen.
    const NameSizes& sizes = size.y < HIGH_CARD                           ? ON_LOW_CARDS
                             : gameManager.screenManager->IsScreenSmall() ? ON_PHONES
                                                                          : ON_HIGH_CARDS;
    const std::string owner = WhomItIsFor(gameManager, offer);
    const float height = owner.empty() ? sizes.alone : sizes.withOwner;
    // Places a line by its distance from the top of the block, which itself begins 8 below the
    // edge of the card. Long words shrink down to 11.
    const auto add = [this](const std::string& words, float letters, float top, float lineHeight) {
        Text& line = AddLabel(object, words, letters);
        line.outline = style::OUTLINE;
        line.style.smallestSize = 11;
        line.rect.SetAnchors({0, 1}, {1, 1});
        line.rect.SetPivot({0.5F, 1});
        line.rect.SetSizeDelta({-24, lineHeight});
        line.rect.SetAnchoredPosition({0, -8 - top});
    };
    // The owner takes its line from the block, so the height returned is the same as the one
    // chosen above.
    const float forName = owner.empty() ? height : height - sizes.owner;
    add(NameOfOffer(gameManager, offer), sizes.letters, 0, forName);
    if (!owner.empty()) add(owner, style::SMALL_SIZE, forName, sizes.owner);
    return height;
}

void ShopItemBehavior::BuildGoods(const ::Shop::ShopItemData& offer, Vector2 size, float nameHeight) {
    SceneObject& shade = object.Child("Shade");
    shade.Rect().SetAnchors({0, 0}, {1, 0});
    shade.Rect().SetPivot({0.5F, 0});
    // A darker ground for the price, 74 high and thus somewhat larger than the button of 56.
    shade.Rect().SetSizeDelta({-16, PRICE_HEIGHT + 18});
    shade.Rect().SetAnchoredPosition({0, 13});
    Image& dark = shade.Add<Image>("interface/tab");
    dark.color = style::EDGE.WithAlpha(0.28F);
    dark.catchesPointer = false;

    const int level = GetInstantUpgradeLevel(gameManager, offer);
    // What lies below the picture: 56 + 28 = 84 for a single thing, or 56 + 22 + 74 = 152 with a
    // row of extras. The band of an instant upgrade adds 30 and sits directly on top of that.
    const float extras = offer.credittradeitems_size() > 1 ? PRICE_HEIGHT + 22 + EXTRAS_HEIGHT : PRICE_HEIGHT + 28;
    const float below = level > 0 ? extras + BAND_HEIGHT : extras;
    const float above = nameHeight + 10;
    SceneObject& picture = object.Child("Picture");
    picture.Rect().Stretch(20, below, 20, above);
    // Low cards have no rays and get a light as high as the room for the picture. With a card of
    // 242, 84 below and 48 above, that is 110.
    if (size.y < HIGH_CARD) AddLight(picture, size.y - below - above);
    SceneObject& goods = picture.Child("Goods");
    goods.Rect().Stretch(4, 6, 4, 4);
    goods.Add<MetaIDImage>();
    const std::string own = AddressOfPicture(offer);
    // The picture of the item is there from the start and is hidden only when the other one is
    // really found, so the card is not left empty.
    if (!own.empty()) AddressableImage::AddTo(picture).ShowIfThere(own, [&goods] { goods.SetActive(false); });
    // The level replaces the amount, as the scrolls go into the upgrade at once.
    level > 0 ? BuildInstantUpgrade(level, extras) : BuildAmount(offer, below - 4);
    // At the same height as the amount but on the left, so the two do not meet.
    if (!offer.rewardedadid().empty()) BuildDailyLimit(offer, below - 4);
}

/// A host may have one for the offer, or for the season whose pass it sells.
std::string ShopItemBehavior::AddressOfPicture(const ::Shop::ShopItemData& offer) const {
    // Outside an active season, or for any other offer, the address of the offer itself is used.
    // It may be empty, and then no picture is looked for.
    const auto* season = BattlePassController::SellsSeason(offer.id())
                             ? gameManager.metagameManager->GetActiveBattlePassEvent()
                             : nullptr;
    return season ? season->battlepassdisplay().bannerimageaddress() : offer.spriteaddress();
}

/// How many there are, or that it is scrolls for somebody and not they themselves.
void ShopItemBehavior::BuildAmount(const ::Shop::ShopItemData& offer, float bottom) {
    // One piece, or none, needs neither a number nor the sign for scrolls.
    if (offer.credittradeitems().empty() || offer.credittradeitems(0).count() < 2) return;
    const auto& item = offer.credittradeitems(0);
    float right = -16;
    const int number = CountToGet(gameManager, item);
    // No number if the name of the offer already tells it, or if there is nothing left to get.
    if (!NamesItsCount(offer) && number > 0) {
        const std::string count = gameManager.stringFormatManager->FormatInt(number);
        Text& amount = AddTitle(object, "×" + count, 28);
        amount.rect.SetCorner({1, 0}, {right, bottom});
        // Makes room for the scroll to the left of the number. A number 60 wide moves it from -16
        // to -80; without a number it stays in the corner.
        right -= amount.PreferredWidth() + 4;
    }
    // Several of an ability or character are scrolls, and without this sign the picture would
    // promise the character itself.
    if (!IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(item.metaid()))) return;
    constexpr float SCROLL = 38;
    SceneObject& scroll = AddAt(object, "Scroll", {1, 0}, {right, bottom}, {SCROLL, SCROLL});
    scroll.Add<Image>("items/currency-scrolls").catchesPointer = false;
}

/// How often its advert can still be watched today.
void ShopItemBehavior::BuildDailyLimit(const ::Shop::ShopItemData& offer, float bottom) {
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    // What is left comes before the limit: with 5 a day and 3 watched it reads 2/5.
    Text& limit = AddTitle(object,
                           Format("{0}/{1}", adverts.GetUsesRemainingTodayForAd(offer.rewardedadid()),
                                  adverts.GetDailyLimitForAd(offer.rewardedadid())),
                           20);
    limit.rect.SetCorner({0, 0}, {18, bottom});
}

void ShopItemBehavior::BuildInstantUpgrade(int level, float bottom) {
    SceneObject& sign = object.Child("InstantUpgrade");
    sign.Rect().SetAnchors({0, 0}, {1, 0});
    sign.Rect().SetPivot({0.5F, 0});
    sign.Rect().SetSizeDelta({-28, BAND_HEIGHT});
    sign.Rect().SetAnchoredPosition({0, bottom});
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
    SceneObject& row = AddAt(object, "Extras", {0.5F, 0}, {0, PRICE_HEIGHT + 18}, {size.x - 24, EXTRAS_HEIGHT});
    row.Add<RowLayout>(8).spread = LayoutAlign::MIDDLE;
    // Starts at 1, because the first item is the large picture.
    for (int index = 1; index < offer.credittradeitems_size(); ++index) {
        const auto& extra = offer.credittradeitems(index);
        const auto item = static_cast<MetaID>(extra.metaid());
        // Who comes along is worth scrolls.
        const bool isWorthScrolls = IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(item));
        const ItemCard card =
            AddItemCard(row, isWorthScrolls ? MetaID::CURRENCY_SCROLLS : item, {EXTRAS_HEIGHT, EXTRAS_HEIGHT});
        // The picture of scrolls says what they are but not how many, so each extra above one gets
        // its number.
        if (extra.count() > 1) card.SetAmount("×" + std::to_string(extra.count()));
    }
}

void ShopItemBehavior::BuildPrice(const ::Shop::ShopItemData& offer, Vector2 size) {
    const bool isFree = IsFree(offer);
    const bool isThere = gameManager.trade->offersManager->CanBeBoughtToday(offer.id());
    // Green already tells that nothing has to be paid, before the words are read.
    BasicButton& buy = AddBasicButton(object, "", isFree ? Hsv(style::GREEN, 0.8, 0.75) : style::MAIN_BUTTON);
    buy.object.Rect().SetSize({size.x - 24, PRICE_HEIGHT});
    buy.object.Rect().SetCorner({0.5F, 0}, {0, 14});
    buy.SetClickCallback([this] { Purchase(); });
    // For keys, CountToGet can be 0 when the player has all they can hold. An offer that gives no
    // items is never held back by this.
    const bool isNeeded = offer.credittradeitems().empty() || CountToGet(gameManager, offer.credittradeitems(0)) > 0;
    if (!isNeeded) {  // a press tells why
        buy.SetColor(style::BUTTON);
        buy.label.object.Add<LumoLocalizedText>("Shop/KeysAreThere/Title");
        // Leaves before the test for today, so the button can still be pressed and the card is not
        // dimmed.
        return;
    }
    // From here on the order matters: a price if it can be bought, else an advert for another deal
    // if there is one, and only then the words that it is gone.
    if (isThere) return AddShopCost(buy.object, offer);
    if (DailyDealRefreshRewardedAd::IsOffered(gameManager, offer.id())) {
        buy.object.Add<DailyDealRefreshRewardedAd>(offer.id());
        return;
    }
    buy.label.object.Add<LumoLocalizedText>(isFree ? "Shop/Taken" : "Shop/Bought");
    // The whole card fades, while the button alone stops taking presses.
    object.Add<ElementGroup>().alpha = 0.55F;
    buy.object.Add<ElementGroup>().interactable = false;
}

/// Below the name. Ends with how much lower the picture begins.
float ShopItemBehavior::BuildTimeLeft(const ::Shop::ShopItemData& offer, float nameHeight) {
    constexpr float HEIGHT = 28;
    const Trade& trade = *gameManager.trade;
    // An offer bound to a level has its own time, and the days of special offers are not asked for
    // it, even if it has no end.
    const std::optional<std::int64_t> end = offer.has_metalevelrestriction()
                                                ? trade.shopManager->GetTimeBoundsForMetaLevelRestriction(offer).end
                                                : trade.offersManager->GetEndOfSpecialOffer(offer.id());
    // No end, no line, and the picture keeps its place.
    if (!end) return 0;
    Text& time = AddLabel(object, "", style::SMALL_SIZE);
    time.rect.SetAnchors({0, 1}, {1, 1});
    time.rect.SetSizeDelta({-20, HEIGHT});
    time.rect.SetAnchoredPosition({0, -10 - nameHeight});
    time.color = style::MARK;
    time.outline = style::OUTLINE;
    auto& countdown = time.object.Add<Countdown>();
    countdown.SetLocalizationID("Lobby/Dialog/EndsIn", "timeLeft");
    countdown.SetEndTime(*end);
    // Only half of the 28 is counted, as the line reaches into the space around the name.
    return HEIGHT / 2;
}

void ShopItemBehavior::Purchase() {
    const Trade& trade = *gameManager.trade;
    // Looked up anew for each press: the offer may have been replaced or have run out since the
    // card was made, and a pointer from then would no longer be valid.
    const ::Shop::ShopItemData* offer = trade.offersManager->FindOffer(shopItemID);
    if (offer && trade.shopManager->CheckRestrictions(*offer)) {
        // Told before the purchase begins, and only for an offer that can still be had.
        if (chosen) chosen();
        if (!offer->rewardedadid().empty()) return PurchaseByAdvert(*offer);
        return trade.shopManager->StartPurchase(shopItemID);
    }
    // The offers are chosen again once the player has been told, which brings the shop up to date.
    const auto refresh = [&trade] { trade.offersManager->Refresh(); };
    gameManager.dialogManager->Tell("Shop/Expired/Title", "Shop/Expired/Body", {}, refresh);
}

void ShopItemBehavior::PurchaseByAdvert(const ::Shop::ShopItemData& offer) {
    // An offer without items still shows its advert, only without naming a reward.
    const auto item = offer.credittradeitems().empty()
                          ? std::nullopt
                          : std::optional(static_cast<MetaID>(offer.credittradeitems(0).metaid()));
    gameManager.adverts->rewardedAdManager->ShowRewardedAd(offer.rewardedadid(), item,
                                                           [&hub = gameManager, id = offer.id()](bool isWatched) {
                                                               // An advert broken off leads to no purchase, and the
                                                               // offer stays as it was.
                                                               if (isWatched)
                                                                   hub.trade->shopManager->StartPurchase(id, false);
                                                           });
}

}  // namespace zandrel
