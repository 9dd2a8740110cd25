/*
 * Puts together the dialogs that offer things for adverts, the lobby button that opens one of
 * them, and the checks for the two that can open on arrival in the lobby. Such a check returns
 * either the null Eventual or one that shows the dialog when run and hands it the completed
 * callback. Offers are looked up by ID in OffersManager, and a successful purchase closes the
 * dialog. Player preferences hold the UTC day on which each of those two was last shown, and the
 * daily limits rest on that.
 */
#include "client/adverts/AdvertDialogs.h"

#include <algorithm>
#include <string>

#include "GlobalData.pb.h"
#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopItemBehavior.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr Vector2 CARD{190, 230};
constexpr int TIERS = 4;
// Followed by a tier's number, this is an offer ID: ShopItemAdRoad0 to ShopItemAdRoad3.
constexpr const char* ROAD = "ShopItemAdRoad";
constexpr const char* CHEST = "ShopItemAdRoadFreeChest";
constexpr const char* KEYS_REFILL_DAY = "keysRefillDialogDayShown";
constexpr const char* MATCH_END_DAY = "matchEndRewardedAdChestDialogDayShown";
// Belongs to the day stored under MATCH_END_DAY and means nothing without it, so the two are
// written together.
constexpr const char* MATCH_END_COUNT = "matchEndRewardedAdChestDialogShownCount";

SceneObject& AddRowOfOffers(SceneObject& content) {
    SceneObject& row = content.Child("Offers");
    row.Add<LayoutSize>(std::nullopt, CARD.y);
    row.Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
    return row;
}

// Gives nullptr when no offer has that ID. OffersDialogContent::Show then merely has one card
// fewer, while AddTier has to test the result before touching the card.
ShopItemBehavior* AddOffer(SceneObject& row, const std::string& id) {
    const auto* offer = GameManager::Of(row.scene).trade->offersManager->FindOffer(id);
    return offer ? &AddRectangle(row, "Offer", CARD).Add<ShopItemBehavior>(*offer, CARD) : nullptr;
}

/// Calls for a press.
void AddGlow(SceneObject& button) {
    SceneObject& light = button.Child("Glow");
    light.MakeFirstSibling();  // the words stay readable
    light.Rect().Stretch();
    Image& glow = light.Add<Image>("interface/button");
    glow.color = WHITE.WithAlpha(0);
    // Otherwise the glow could take the press meant for the button.
    glow.catchesPointer = false;
    FadeTo(glow, 0.6F, 0.5F).SetEase(Ease::IN_QUAD).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

SceneObject& AddBadge(SceneObject& button, const char* picture) {
    constexpr float SIZE = 30;
    Image& ground = AddImage(button, "Badge", "interface/round", {1, 1}, {-3, -3}, {SIZE, SIZE});
    ground.color = style::CLOSE;
    ground.catchesPointer = false;
    AddRectangle(ground.object, "Icon", {SIZE - 6, SIZE - 6}).Add<Image>(picture).catchesPointer = false;
    return ground.object;
}

// Any successful purchase closes the dialog; which one is not looked at. The handler holds a
// reference to the dialog, so the Subscription must not outlive it, and both dialogs keep it as a
// member.
Subscription CloseWhenBought(GameManager& hub, DialogContent& dialog) {
    return hub.trade->shopManager->PurchaseSucceeded.Subscribe([&dialog](const auto&) { dialog.Close(); });
}

}  // namespace

const Template OffersDialogContent::LOOK{"AdvertOffers", [](SceneObject& content) {
                                             content.Add<OffersDialogContent>();
                                             AddDialogColumn(content, style::FORM_WIDTH);
                                         }};

void OffersDialogContent::OnCreated() {
    purchases = CloseWhenBought(gameManager, *this);
}

void OffersDialogContent::Show(const std::string& words, const std::vector<std::string>& offerIDs) {
    AddDialogText(object).SetText(words);
    SceneObject& row = AddRowOfOffers(object);
    for (const std::string& id : offerIDs)
        AddOffer(row, id);
}

// --- The road --------------------------------------------------------------------------------------------------------

const Template AdRoadDialogContent::LOOK{"AdRoad", [](SceneObject& content) {
                                             content.Add<AdRoadDialogContent>();
                                             AddDialogColumn(content, TIERS * (CARD.x + style::GAP));
                                         }};

void AdRoadDialogContent::OnCreated() {
    purchases = CloseWhenBought(gameManager, *this);
    SceneObject& row = AddRowOfOffers(object);
    for (int tier = 0; tier < TIERS; ++tier)
        AddTier(row, tier);
    AddChest();
    gameManager.customMetricsManager->LogEvent("ads/ui/ad_road_opened");
}

/// It opens when the one before it has been used up for today.
void AdRoadDialogContent::AddTier(SceneObject& row, int tier) {
    // Tells whether the offer exists and its advert can still be watched. For the first tier this
    // is also asked about number -1; with no offer under that ID the answer is false, so the tier
    // before counts as used up and the road can start.
    const auto isLeft = [this](int which) {
        const auto* offer = gameManager.trade->offersManager->FindOffer(ROAD + std::to_string(which));
        return offer && gameManager.adverts->rewardedAdManager->IsAdAvailable(offer->rewardedadid());
    };
    ShopItemBehavior* card = AddOffer(row, ROAD + std::to_string(tier));
    // Three states follow. With tier 0 used up and the others left, tier 1 returns here as a plain
    // card that can be taken; tier 2 still has tier 1 before it and gets a lock at 0.75; tier 0
    // gets the other sign at 0.4. Cards with a sign cannot be pressed.
    if (!card || (isLeft(tier) && !isLeft(tier - 1))) return;
    auto& group = card->object.Add<ElementGroup>();
    group.alpha = isLeft(tier) ? 0.75F : 0.4F;
    group.interactable = false;
    SceneObject& sign = AddRectangle(card->object, "Sign", {60, 60});
    sign.Add<Image>(isLeft(tier) ? "icons/lock" : "icons/yes").catchesPointer = false;
}

void AdRoadDialogContent::AddChest() {
    const std::uint32_t points = gameManager.adverts->rewardedAdManager->GetAdPoints();
    const std::uint32_t needed = gameManager.adverts->rewardedAdManager->Values().adpointsforfreechest();
    SceneObject& row = object.Child("Chest");
    row.Add<LayoutSize>(std::nullopt, 70);
    row.Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
    ProgressBar& bar = AddProgressBar(row, {420, 34}, style::MARK);
    // Zero needed points would mean a division by zero, so the bar is then simply full. Points
    // beyond the goal are cut off for the bar but not for the label: 14 of 10 fills it and reads
    // 14/10.
    bar.SetFilled(needed == 0 ? 1 : std::min(static_cast<float>(points) / static_cast<float>(needed), 1.0F));
    AddLabel(bar.object, std::to_string(points) + "/" + std::to_string(needed)).outline = style::OUTLINE;
    BasicButton& take = AddBasicButton(row, Translate(object, "Ads/FreeChest"), style::MAIN_BUTTON);
    take.object.Add<LayoutSize>(200, 60);
    take.button.interactable = points >= needed;
    if (points >= needed) AddGlow(take.object);
    take.SetClickCallback([this] { gameManager.trade->shopManager->StartPurchase(CHEST, false); });
}

// The visible button is a child, so that OnFrame can hide it without switching off the object that
// this behaviour sits on.
AdRoadLobbyButton::AdRoadLobbyButton() : way(object.Child("Way")) {
    way.Rect().Stretch();
    way.Add<Image>("interface/button").color = Hsv(style::GREEN, 0.7, 0.5);
    AddRectangle(way, "Film", {44, 44}).Add<Image>("icons/film").catchesPointer = false;
    watchAdBadge = &AddBadge(way, "icons/eye");
    chestAvailableBadge = &AddBadge(way, "items/chest-free");
    way.Add<Button>().Clicked.Add(
        [this] { gameManager.dialogManager->ShowFramed<AdRoadDialogContent>(Translate(object, "Ads/FreeRewards")); });
    way.Add<ButtonSound>(*gameManager.audioManager);
}

void AdRoadLobbyButton::OnFrame() {
    constexpr std::uint32_t POINTS_OF_CHEST = 10;
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    way.SetActive(adverts.MoreRewardedAdsEnabled());
    const bool isChestThere = adverts.GetAdPoints() >= POINTS_OF_CHEST;
    chestAvailableBadge->SetActive(isChestThere);
    watchAdBadge->SetActive(!isChestThere);
}

// --- On arrival in the lobby -----------------------------------------------------------------------------------------

EventualPointer ShowKeysRefillDialogIfNeeded(GameManager& hub) {
    // The stored day must lie before today: shown on day 100, the dialog can come again on day
    // 101. Nothing is recorded here; the day is stored when the dialog is really shown, so an
    // Eventual that is never run does not use up the day.
    const bool isNeeded = hub.adverts->rewardedAdManager->MoreRewardedAdsEnabled() &&
                          hub.metagameManager->GetKeyInventory(KeyType::REGULAR).unearnedKeys < 1 &&
                          hub.playerPrefsManager->prefs.GetInt(KEYS_REFILL_DAY) < hub.timeManager->UtcNowDays() &&
                          hub.adverts->rewardedAdManager->IsAdAvailable("keysRefill");
    if (!isNeeded) return NullEventual::Instance();
    return std::make_shared<Eventual>(
        [&hub](const IEventual::Completed& completed) { ShowKeysRefillDialog(hub, completed); });
}

void ShowKeysRefillDialog(GameManager& hub, const std::function<void()>& completed) {
    hub.playerPrefsManager->prefs.SetInt(KEYS_REFILL_DAY, hub.timeManager->UtcNowDays());
    const KeyInventory& keys = hub.metagameManager->GetKeyInventory(KeyType::REGULAR);
    // The time to refill from none to the maximum: the number of grants times the milliseconds of
    // one, turned into whole hours. With 7,200,000 for a grant, at most 10 keys and 5 in each
    // grant, that is 2 grants and 4 hours; a remainder is dropped.
    const std::int64_t hours = keys.keyGrantTime * (keys.maxUnearnedKeys / keys.keyGrantAmount) / 3'600'000;
    hub.dialogManager
        ->ShowFramed<OffersDialogContent>(Translate(hub.object, "Ads/KeysRefill/Title"), true,
                                          [completed](OffersDialogContent&) { completed(); })
        .Show(Translate(hub.object, "Ads/KeysRefill/Text", {{"amountTime", std::to_string(hours)}}),
              {"ShopItemKeysRefillGems", "ShopItemKeysRefillAd"});
}

MatchEndRewardedAdChestManager::MatchEndRewardedAdChestManager(GameManager& hub) : ClientManager(hub) {
    results = hub.playerMatchResultManager->PMRReceivedEvent.Subscribe(
        [this](const PlayerMatchResult&) { shouldAttemptToShow = true; });
}

EventualPointer MatchEndRewardedAdChestManager::ShowMatchEndRewardedAdChestDialogIfNeeded() {
    const RewardedAdManager& adverts = *gameManager.adverts->rewardedAdManager;
    if (!adverts.MoreRewardedAdsEnabled() || !shouldAttemptToShow) return NullEventual::Instance();
    // Used up even if the conditions below fail, so one result gets one attempt. While more
    // adverts are not enabled, the line above returns first and the flag stays set for later.
    shouldAttemptToShow = false;
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    // The result may be missing, so it is tested before its fields are read. A limit of 0 keeps
    // the dialog from being offered at all.
    const bool isNeeded = result && result->isPrivateRoom != 1 && !result->isOffline &&
                          GetTimesShownToday() < static_cast<int>(GetShowLimitPerDay()) &&
                          adverts.IsAdAvailable("matchEndChest");
    if (!isNeeded) return NullEventual::Instance();
    return std::make_shared<Eventual>(
        [this](const IEventual::Completed& completed) { ShowMatchEndRewardedAdDialog(completed); });
}

void MatchEndRewardedAdChestManager::ShowMatchEndRewardedAdDialog(const std::function<void()>& completed) {
    const auto& result = gameManager.playerMatchResultManager->rewardsPMRForLastMatch;
    if (!result) {  // another match has begun
        Log().Error("Tried to show match end rewarded ad chest dialog with null lastPMR");
        // Whoever runs the Eventual waits for this call, so it must come even when nothing is
        // shown.
        return completed();
    }
    ShowMatchEndRewardedAdChestDialog(result->displayRank == 1, completed);
}

int MatchEndRewardedAdChestManager::GetTimesShownToday() const {
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    // A count from an earlier day is worth nothing: 3 showings stored for day 100 count as 3 on
    // day 100 and as 0 on day 101.
    return prefs.GetInt(MATCH_END_DAY) < gameManager.timeManager->UtcNowDays() ? 0 : prefs.GetInt(MATCH_END_COUNT);
}

std::uint32_t MatchEndRewardedAdChestManager::GetShowLimitPerDay() const {
    return gameManager.adverts->rewardedAdManager->Values().matchendchestshowlimitperday();
}

void MatchEndRewardedAdChestManager::ShowMatchEndRewardedAdChestDialog(bool isWin,
                                                                       const std::function<void()>& completed) {
    GameManager& hub = gameManager;
    // Has to be read before the day is written. On day 101, with day 100 and a count of 3 stored,
    // it gives 0 and the count becomes 1; after the write, the old 3 would pass for today's and
    // become 4.
    const int shown = GetTimesShownToday();
    hub.playerPrefsManager->prefs.SetInt(MATCH_END_DAY, hub.timeManager->UtcNowDays());
    hub.playerPrefsManager->prefs.SetInt(MATCH_END_COUNT, shown + 1);
    const std::string offer = isWin ? "ShopItemMatchEndRewardedAdChestWin" : "ShopItemMatchEndRewardedAdChestLoss";
    hub.dialogManager
        ->ShowFramed<OffersDialogContent>(Translate(hub.object, "Ads/MatchReward/Title"), true,
                                          [completed](OffersDialogContent&) { completed(); })
        .Show(Translate(hub.object, isWin ? "Ads/MatchReward/EpicChest/Text" : "Ads/MatchReward/RareChest/Text"),
              {offer});
    // Looked up only for the event: an unknown offer, or one with no traded item, is logged with
    // an empty meta_id.
    const auto* shownOffer = hub.trade->offersManager->FindOffer(offer);
    const bool hasChest = shownOffer && !shownOffer->credittradeitems().empty();
    hub.customMetricsManager->LogEvent(
        "ads/ui/match_end_chest_shown",
        EventParameters().Add("meta_id", hasChest ? NameOf(shownOffer->credittradeitems(0).metaid()) : ""));
}

}  // namespace zandrel
