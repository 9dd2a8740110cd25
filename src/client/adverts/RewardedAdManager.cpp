/*
 * Shows rewarded adverts and reckons how many the player may still watch today. ShowRewardedAd
 * keeps the source, the item and the callback, warns the player the first time, and leaves the
 * rest to Serve, which tries again until the service has one ready. The outcome comes back through
 * the subscriptions made in the constructor: End passes it to the callback, Fail first shows the
 * error. The limits come from the configuration and the watches so far from the user's state;
 * nothing here changes either.
 */
#include "client/adverts/RewardedAdManager.h"

#include <utility>

#include "Configuration.pb.h"
#include "UserState.pb.h"

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/UserStateManager.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/IAdImplementation.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogManager.h"
#include "engine/animation/Sequence.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr const char* WAITING = "rewarded ad";
constexpr float RETRY_SECONDS = 0.2F;
// These are the waits, not the calls: Serve(40) asks the service at 40, 39 and so on down to 0, so
// 41 times.
constexpr int ATTEMPTS = 40;  // 8 seconds

// A missing id counts as 0: an advert without a limit has no uses left, and one without a reset
// day has its whole limit.
template <class Map>
std::uint32_t CountIn(const Map& counts, const std::string& id) {
    const auto found = counts.find(id);
    return found == counts.end() ? 0 : found->second;
}

}  // namespace

RewardedAdManager::RewardedAdManager(GameManager& hub) : ClientManager(hub) {
    // Without adverts `news` stays empty, and the destructor takes that as the sign that Init was
    // not called.
    if (!IsEnabled()) return;
    IAdImplementation& adverts = *hub.services.adverts;
    news.push_back(adverts.LogMetric.Subscribe(
        [this](const std::string& state, const std::string& error) { LogMetric(state, error); }));
    news.push_back(adverts.OnComplete.Subscribe([this](bool isWatched) { End(isWatched); }));
    news.push_back(adverts.OnError.Subscribe([this](const std::string& error) { Fail(error); }));
    adverts.Init();
}

RewardedAdManager::~RewardedAdManager() {
    if (!news.empty()) gameManager.services.adverts->CleanUp();
}

// --- What is left for today ------------------------------------------------------------------------------------------

const ::GlobalData::RewardedAdValues& RewardedAdManager::Values() const {
    return Shared().configurationManager->Configuration().globaldata().rewardedadvalues();
}

bool RewardedAdManager::IsEnabled() const {
    return gameManager.services.adverts && Shared().configurationManager->IsRewardedAdsEnabled();
}

bool RewardedAdManager::MoreRewardedAdsEnabled() const {
    const ABConfigManager& config = *gameManager.abConfigManager;
    return IsEnabled() && config.IsLoaded() && config.GetInt("more_rewarded_ads", 1) == 1;
}

std::uint32_t RewardedAdManager::GetDailyLimitForAd(const std::string& id) const {
    return CountIn(Values().dailylimits(), id);
}

std::uint32_t RewardedAdManager::GetUsesRemainingTodayForAd(const std::string& id) const {
    const auto& state = gameManager.userStateManager->State().rewardedadstate();
    const std::uint32_t limit = GetDailyLimitForAd(id);
    const std::int64_t today = gameManager.timeManager->UtcNowDays();
    // The stored day is the first on which the old count is void. With a limit of 5, 2 watches and
    // reset day 20000, day 19999 leaves 3 and day 20000 all 5.
    if (today >= CountIn(state.resetdays(), id)) return limit;
    const std::uint32_t watched = CountIn(state.watchcounts(), id);
    // A limit lowered below the count, say to 3 after 5 watches, must give 0; the unsigned
    // difference would wrap to a huge number.
    return watched < limit ? limit - watched : 0;
}

std::uint32_t RewardedAdManager::GetAdPoints() const {
    return gameManager.userStateManager->State().rewardedadstate().adpoints();
}

// --- Showing one -----------------------------------------------------------------------------------------------------

void RewardedAdManager::ShowRewardedAd(const std::string& source, std::optional<MetaID> item,
                                       std::function<void(bool)> ended) {
    if (!IsEnabled()) return ended(false);
    shownSource = source;
    shownItem = item;
    callback = std::move(ended);
    PlayerPrefsManager& settings = *gameManager.playerPrefsManager;
    if (settings.GetPrefInt(PlayerPrefKey::HAS_SEEN_REWARDED_AD_WARNING) != 0) return Serve(ATTEMPTS);
    // Stored before the dialog is answered, so the next advert comes without the warning, however
    // the player leaves this one.
    settings.SetPrefInt(PlayerPrefKey::HAS_SEEN_REWARDED_AD_WARNING, 1);
    const auto text = [this](const char* id) { return Translate(gameManager.object, id); };
    // A touch beside it might have been meant for the film.
    gameManager.dialogManager
        ->ShowFramed<ButtonsDialogContent>(ButtonsDialogContent::ONE_BUTTON, text("RewardedAd/Dialog/WarningTitle"),
                                           true, {}, false)
        .Initialize(text("RewardedAd/Dialog/WarningBody"), {{text("Generic/OK"), [this] { Serve(ATTEMPTS); }}},
                    [this] { End(false); });
}

/// None may be ready at once.
void RewardedAdManager::Serve(int attemptsLeft) {
    DialogManager& dialogs = *gameManager.dialogManager;
    const bool isShown = gameManager.services.adverts->ServeAd();
    // Served or given up, the waiting is over; this comes before Fail puts up its own dialog.
    if (isShown || attemptsLeft == 0) dialogs.HideContactingServerDialog(WAITING);
    if (isShown) return;
    if (attemptsLeft == 0) {
        LogMetric("error", "ServeAd failed");
        return Fail(Translate(gameManager.object, "RewardedAd/NotAvailable"));
    }
    dialogs.ShowContactingServerDialog(WAITING);
    Sequence(gameManager.object).Wait(RETRY_SECONDS).Call([this, attemptsLeft] { Serve(attemptsLeft - 1); });
}

void RewardedAdManager::End(bool isWatched) {
    // The member is emptied before the call, so `ended` may ask for another advert at once, and a
    // second event for the same advert finds nothing to call.
    if (const auto ended = std::exchange(callback, nullptr)) ended(isWatched);
}

void RewardedAdManager::Fail(const std::string& error) {
    gameManager.dialogManager->ShowOneButton(Translate(gameManager.object, "Generic/Error"), error,
                                             Translate(gameManager.object, "Generic/OK"));
    End(false);
}

void RewardedAdManager::LogMetric(const std::string& state, const std::string& error) const {
    EventParameters parameters;
    // Source and item stay after the end, so an event that comes late is still counted for the
    // last advert asked for.
    parameters.Add("source", shownSource).Add("state", state);
    if (!error.empty()) parameters.Add("error_message", error);
    if (shownItem) parameters.Add("meta_id", NameOf(*shownItem));
    gameManager.customMetricsManager->LogEvent("ads/rewarded", parameters);
}

}  // namespace zandrel
