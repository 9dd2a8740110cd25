/*
 * Builds the buttons that give something for a watched advert: keys, scrolls, another quest or
 * another daily deal. A press goes to RewardedAdManager, which calls back with whether the advert
 * was watched; only then is a backend function called to redeem it. The keys and scrolls buttons
 * stay hidden until Offer finds an advert, and check again when pressed. The quest and deal
 * buttons send their requests through Ask, which keeps a waiting dialog up until the reply.
 */
#include "client/adverts/AdvertButtons.h"

#include <algorithm>
#include <utility>

#include "GlobalData.pb.h"
#include "Shop.pb.h"
#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/Doobers.h"
#include "client/shop/Goods.h"
#include "client/shop/OffersManager.h"
#include "client/shop/Trade.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/Tip.h"
#include "core/LoggerBase.h"
#include "core/Ref.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr Vector2 LIMIT_TIP{250, 62};

/// The last one of today may have been watched on another machine.
void ShowLimit(Text& tip) {
    ShowTip(tip, Translate(tip.object, "RewardedAd/NoneLeft"));
}

/// Nothing else can be done meanwhile; what is refused is told.
void Ask(GameManager& hub, const char* function, const DataWrapper::Json& data,
         const std::function<void(const DataWrapper&)>& succeeded) {
    hub.dialogManager->ShowContactingServerDialog(function);
    // The name is captured as a bare pointer and used again when the reply comes, so callers must
    // pass text that lives that long, such as a literal. The waiting dialog is taken down first,
    // under the name it was shown with, before a success handler or an error dialog follows.
    hub.backendService->CallFunction(function, data, [&hub, function, succeeded](const DataWrapper& reply) {
        hub.dialogManager->HideContactingServerDialog(function);
        if (DrovanBackendService::IsSuccess(reply)) return succeeded(reply);
        hub.dialogManager->ShowServerError("", DrovanBackendService::GetErrorMessage(reply), "");
    });
}

}  // namespace

BasicButton& AddAdvertButton(SceneObject& place, const std::string& words) {
    constexpr float ICON = 30;
    BasicButton& button = AddBasicButton(place, words, Hsv(style::GREEN, 0.8, 0.75));
    button.object.Rect().Stretch();
    button.label.style.size = 20;
    button.label.style.smallestSize = 10;
    // The film is 30 wide and centred 27 from the left edge, so it ends at 42; the words start at
    // 44 and do not run into it.
    button.label.rect.SetOffsetMin({ICON + 14, 4});
    AddImage(button.object, "Film", "icons/film", {0, 0.5F}, {ICON / 2 + 12, 2}, {ICON, ICON}).catchesPointer = false;
    return button;
}

// --- Keys after a match ----------------------------------------------------------------------------------------------

KeysRewardedAd::KeysRewardedAd() : button(AddAdvertButton(object, "")), limitTip(AddTip(object, LIMIT_TIP)) {
    button.SetClickCallback([this] { CheckToShowRewardedAd(); });
    object.SetActive(false);
}

// Holds the reward between the configured limits: with 5 and 20, a match of 3 keys offers 5, one
// of 12 offers 12 and one of 30 offers 20. The result is kept in keysToGrant, so the label, the
// flying pictures and the later request use the same number.
void KeysRewardedAd::Offer(int keysOfMatch) {
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    const auto least = static_cast<int>(adverts.Values().minkeysforrewardedad());
    const auto most = static_cast<int>(adverts.Values().maxkeysforrewardedad());
    keysToGrant = keysOfMatch < least ? least : std::min(keysOfMatch, most);
    button.label.SetText("+" + std::to_string(keysToGrant));
    object.SetActive(adverts.IsAdAvailable("keys"));
}

void KeysRewardedAd::CheckToShowRewardedAd() {
    if (!gameManager.adverts->rewardedAdManager->IsAdAvailable("keys")) return ShowLimit(limitTip);
    // Stays off while the advert and the request run, so a second press cannot start another. An
    // advert that was not watched turns it on again; after the reply it is turned on and hidden,
    // so that the next Offer shows a button that works.
    button.button.interactable = false;
    const auto redeemed = [this](const DataWrapper&) {
        button.button.interactable = true;
        object.SetActive(false);
    };
    const auto ended = [this, redeemed](bool isWatched) {
        if (!isWatched) {
            button.button.interactable = true;
            return;
        }
        ShowDoobers({.picture = "items/regular-keys",
                     .count = keysToGrant,
                     .source = object,
                     .destination = *object.Parent(),
                     .rises = false,
                     .sound = SoundType::KEY});
        gameManager.backendService->CallFunction("RedeemKeyRewardedAd", {{"keysToGrant", keysToGrant}},
                                                 WhileOpen(redeemed));
    };
    gameManager.adverts->rewardedAdManager->ShowRewardedAd("extra_keys", {}, WhileOpen(ended));
}

// --- Points for an item ----------------------------------------------------------------------------------------------

ScrollsRewardedAd::ScrollsRewardedAd() : button(AddAdvertButton(object, "")), limitTip(AddTip(object, LIMIT_TIP)) {
    button.SetClickCallback([this] { CheckToShowRewardedAd(); });
    object.SetActive(false);
}

void ScrollsRewardedAd::Offer(MetaID item, bool isOwned) {
    shownItem = item;
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    const auto amount = adverts.Values().rewardamounts().find("scrolls");
    // The amount may only be read when the map has an entry for scrolls, so the iterator is tested
    // first and the label below is set only if this holds. An item that is not owned hides the
    // button but is still remembered in shownItem.
    const bool isOffered = amount != adverts.Values().rewardamounts().end() && adverts.IsAdAvailable("scrolls");
    object.SetActive(isOwned && isOffered);
    if (isOffered) button.label.SetText("+" + std::to_string(amount->second));
}

void ScrollsRewardedAd::CheckToShowRewardedAd() {
    if (!gameManager.adverts->rewardedAdManager->IsAdAvailable("scrolls")) return ShowLimit(limitTip);
    // Checked before the advert, so that nobody watches one for an item that cannot take scrolls.
    // The button is not yet disabled here, so returning leaves it usable.
    if (!IsAbilityOrCharacter(Shared().configurationManager->GetConfigData(shownItem))) {
        Log().Error("Tried to use scrolls rewarded ad on non character or ability, metaId: {0}", NameOf(shownItem));
        return;
    }
    button.button.interactable = false;
    const auto ended = [this](bool isWatched) {
        if (isWatched) return OnWatched();
        button.button.interactable = true;
    };
    gameManager.adverts->rewardedAdManager->ShowRewardedAd("extra_scrolls", shownItem, WhileOpen(ended));
}

void ScrollsRewardedAd::OnWatched() {
    // Five is only how many pictures fly; the amount on the label comes from the configuration.
    // The request names the item and carries no amount.
    ShowDoobers({.picture = "items/currency-scrolls",
                 .count = 5,
                 .source = object,
                 .destination = *object.Parent(),
                 .rises = false,
                 .sound = SoundType::COLLECT_SCROLL});
    gameManager.backendService->CallFunction("RedeemScrollRewardedAd", {{"metaId", static_cast<int>(shownItem)}},
                                             [this, shown = Ref<SceneObject>(&object)](const DataWrapper& reply) {
                                                 gameManager.metagameManager->ParseMetaGameInventory(reply);
                                                 if (!shown) return;
                                                 button.button.interactable = true;
                                                 Offer(shownItem, true);
                                             });
}

// --- A quest ---------------------------------------------------------------------------------------------------------

NewQuestRewardedAd::NewQuestRewardedAd() {
    AddAdvertButton(object, Translate(object, "Quests/Another")).SetClickCallback([this] {
        const auto ended = [this](bool isWatched) {
            if (isWatched) OnWatched();
        };
        gameManager.adverts->rewardedAdManager->ShowRewardedAd("quest_refresh", {}, WhileOpen(ended));
    });
}

void NewQuestRewardedAd::OnWatched() const {
    // The reply handler holds the hub and not this button, so it does not depend on the button
    // still being there. A reply without a quest group changes nothing; otherwise QuestsChanged is
    // raised after the update, so that its listeners find the new group.
    Ask(gameManager, "GetAnotherDailyQuest", DataWrapper::Json::object(),
        [&hub = gameManager](const DataWrapper& reply) {
            if (const auto group = reply.GetChildData("dailyQuestGroupUserData")) {
                hub.metagameManager->UpdateQuestGroupData(reply.GetString("questGroupId").value_or(""), *group);
                hub.metagameManager->QuestsChanged.Raise();
            }
        });
}

// --- An offer --------------------------------------------------------------------------------------------------------

ShopItemIsRewardedAdPurchasable::ShopItemIsRewardedAdPurchasable(const ::Shop::ShopItemData& offer) {
    // Worked out once, on construction; this class does not follow later changes.
    value = GameManager::Of(scene).adverts->rewardedAdManager->IsAdAvailable(offer.rewardedadid());
}

// --- A deal ----------------------------------------------------------------------------------------------------------

DailyDealRefreshRewardedAd::DailyDealRefreshRewardedAd(std::string offerID) : dealID(std::move(offerID)) {
    AddAdvertButton(object, Translate(object, "Shop/AnotherDeal")).SetClickCallback([this] { ShowRewardedAd(); });
}

// While adverts are enabled, an offer qualifies if it is a daily deal, can no longer be bought
// today and has not been exchanged already. The list of exchanged deals counts only before its
// reset day: with reset day 100, a listed deal is refused on day 99, while on day 100 the old list
// is ignored.
bool DailyDealRefreshRewardedAd::IsOffered(GameManager& hub, const std::string& offerID) {
    if (!hub.adverts->rewardedAdManager->IsEnabled() || std::ranges::count(OffersManager::DailyDeals(), offerID) == 0)
        return false;
    const auto& deals = hub.userStateManager->State().dailydealstate();
    const bool isListOfToday = hub.timeManager->UtcNowDays() < static_cast<int>(deals.dailydealsrefreshresetday());
    return !hub.trade->offersManager->CanBeBoughtToday(offerID) &&
           !(isListOfToday && std::ranges::count(deals.refresheddailydealids(), offerID) > 0);
}

void DailyDealRefreshRewardedAd::ShowRewardedAd() const {
    const auto* deal = gameManager.trade->offersManager->FindOffer(dealID);
    // The first traded item is read below, so a deal without one, or one that is not found among
    // the offers, ends here with no advert.
    if (!deal || deal->credittradeitems().empty()) return;
    const auto ended = [this](bool isWatched) {
        if (isWatched) OnWatched();
    };
    gameManager.adverts->rewardedAdManager->ShowRewardedAd(IsFree(*deal) ? "free_deal_refresh" : "paid_deal_refresh",
                                                           static_cast<MetaID>(deal->credittradeitems(0).metaid()),
                                                           WhileOpen(ended));
}

void DailyDealRefreshRewardedAd::OnWatched() const {
    Ask(gameManager, "RefreshDailyDeal", {{"dailyDealIdToRefresh", dealID}},
        [&hub = gameManager](const DataWrapper& reply) {
            if (const auto deal = reply.GetChildData("newShopItemObject")) hub.trade->offersManager->ReplaceDeal(*deal);
        });
}

}  // namespace zandrel
