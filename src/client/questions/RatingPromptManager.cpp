/*
 * Asks for a store review at a good moment: a won match or an unlocked item raises a flag, and
 * `IsDue` weighs the flags against the setting, the account's age and the number of earlier
 * prompts. `ShowRatingPromptDialogIfNeeded` spends the flags and hands back an eventual, which
 * completes without asking if the dialogs changed before it ran. The setting and the count are
 * kept in the player prefs, the flags only in memory.
 */
#include "client/questions/RatingPromptManager.h"

#include <array>
#include <optional>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/PlayerMatchResultManager.h"
#include "client/ui/DialogManager.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "engine/platform/Device.h"

namespace zandrel {

namespace {

constexpr const char* PROMPT_SETTING = "ratingPromptEnabled";
constexpr const char* SHOWN_COUNT = "ratingPromptShownCount";
// Indexed by how often the prompt was shown, so its length is also the limit that `IsDue` sets.
// After one showing the account must be at least 3 * 86,400,000 = 259,200,000 ms old.
constexpr std::array<std::int64_t, 3> DAYS_BEFORE_SHOWING{1, 3, 7};  // since the account was made
constexpr std::int64_t MS_PER_DAY = 86'400'000;

}  // namespace

RatingPromptManager::RatingPromptManager(GameManager& hub) : ClientManager(hub) {
    occasions.push_back(hub.dialogManager->DialogCloseablesCountChanged.Subscribe(
        [this](int) { otherDialogShownBeforeRatingPrompt = true; }));
    occasions.push_back(hub.playerMatchResultManager->PMRReceivedEvent.Subscribe(
        [this](const PlayerMatchResult& result) { wonLastMatch = result.displayRank == 1; }));
    // The next player must not inherit the win or the item of this one.
    occasions.push_back(hub.backendService->PlayerLeft.Subscribe([this] { wonLastMatch = unlockedItem = false; }));
    occasions.push_back(hub.metagameManager->MetaItemUnlocked.Subscribe([this](MetaID) { unlockedItem = true; }));
}

bool RatingPromptManager::IsDue() const {
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    const auto shownCount = static_cast<std::size_t>(prefs.GetInt(SHOWN_COUNT));
    if (prefs.GetInt(PROMPT_SETTING, 1) != 1 || shownCount >= DAYS_BEFORE_SHOWING.size()) return false;
    const auto& properties = gameManager.customMetricsManager->UserProperties();
    const auto property = properties.find("creation_time");
    const auto created = property == properties.end() ? std::nullopt : ParseNumber<std::int64_t>(property->second);
    const std::int64_t now = gameManager.GetClock().UtcMilliseconds();
    return (wonLastMatch || unlockedItem) && created && *created + DAYS_BEFORE_SHOWING[shownCount] * MS_PER_DAY <= now;
}

EventualPointer RatingPromptManager::ShowRatingPromptDialogIfNeeded() {
    if (!IsDue()) return NullEventual::Instance();
    // Cleared here and not when the eventual runs, so that a dialog change in between is noticed.
    // The win or item is spent even if the prompt is then skipped.
    wonLastMatch = unlockedItem = otherDialogShownBeforeRatingPrompt = false;
    return std::make_shared<Eventual>([this](const IEventual::Completed& completed) {
        otherDialogShownBeforeRatingPrompt ? completed() : ShowRatingPromptDialog(completed);
    });
}

void RatingPromptManager::ShowRatingPromptDialog(const std::function<void()>& completeAction) {
    PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    // Counted before the device answers, so a device without reviews uses up a showing too.
    prefs.SetInt(SHOWN_COUNT, prefs.GetInt(SHOWN_COUNT) + 1);
    gameManager.customMetricsManager->LogEvent("rating_prompt/system_dialog_shown");
    if (gameManager.services.device.AskForReview() == DeviceAnswer::NOT_AVAILABLE) {
        Log().Info("This device takes no reviews");
    }
    if (completeAction) completeAction();
}

void RatingPromptManager::DisableRatingPromptDialog() {
    // `IsDue` reads this and takes 1 when nothing is stored; `ShowRatingPromptDialog` does not
    // look at it.
    gameManager.playerPrefsManager->prefs.SetInt(PROMPT_SETTING, 0);
}

}  // namespace zandrel
