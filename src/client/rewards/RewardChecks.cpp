/*
 * Offers the lobby five checks for things that wait for the player. Each check tests at once
 * whether it has something to show and otherwise answers with the null eventual. An eventual that
 * has started must call `completed` on every path, since that is how it reports its end. Inbox
 * items are shown in dialogs one by one and claimed when these close; gifts are fetched from the
 * backend and opened as chests; scrolls are assigned to a target that the player picks.
 */
#include "client/rewards/RewardChecks.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

#include "Configuration.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/rewards/OpenChestModel.h"
#include "client/rewards/RewardDialogUI.h"
#include "client/rewards/SelectScrollDialogContent.h"
#include "client/ui/Closeable.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogManager.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// Whoever has brought everything to its highest level keeps their scrolls for what comes later.
bool CanAssign(const GameManager& hub, MetaID scrolls) {
    // Needs both a positive count and at least one target that can still take these scrolls.
    return hub.metagameManager->GetRawCurrencyValue(scrolls) > 0 &&
           !SelectScrollDialogContent::Candidates(hub, scrolls).empty();
}

}  // namespace

// The lobby manager must exist before this object, as its prompts are used right here. The
// callbacks keep `this`, so they must not run after this object is gone.
RewardChecks::RewardChecks(GameManager& hub) : ClientManager(hub) {
    LobbyPrompts& prompts = hub.lobbyUIManager->prompts;
    prompts.Offer(LobbyPrompt::REGISTRATION_REWARD, [this] { return StartCheckForRegistrationReward(); });
    prompts.Offer(LobbyPrompt::MOBILE_LOGIN_REWARD, [this] { return StartCheckForMobileLoginReward(); });
    prompts.Offer(LobbyPrompt::REWARDS_TO_CLAIM, [this] { return StartCheckForRewardsToClaim(); });
    // "delayed" goes to the backend as the source when the scrolls are assigned.
    prompts.Offer(LobbyPrompt::ABILITY_SCROLLS,
                  [this] { return StartCheckForUnassignedScrolls(MetaID::CURRENCY_ABILITY_SCROLLS, "delayed"); });
    prompts.Offer(LobbyPrompt::CHARACTER_SCROLLS,
                  [this] { return StartCheckForUnassignedScrolls(MetaID::CURRENCY_CHARACTER_SCROLLS, "delayed"); });
}

std::string RewardChecks::Text(const std::string& id, const TokenParameters& tokens) const {
    return Translate(gameManager.object, id, tokens);
}

// --- The inbox -------------------------------------------------------------------------------------------------------

bool RewardChecks::CanClaim() const {
    // Tested again before each item, so leaving the lobby ends the chain and the remaining items
    // stay in the inbox.
    return gameManager.uiManager->uiState == UIState::LOBBY &&
           gameManager.metagameManager->CountUnclaimedRewardItems() > 0;
}

EventualPointer RewardChecks::StartCheckForRewardsToClaim() {
    if (!CanClaim()) return NullEventual::Instance();
    return std::make_shared<Eventual>([this](IEventual::Completed completed) {
        // `shownReward` is set as long as a reward dialog is open. A second check then takes
        // nothing from the inbox, but still completes.
        if (!shownReward) return ClaimFirstRewardItem(true, std::move(completed));
        Log().Error("Cannot start more than one check for rewards.");
        completed();
    });
}

/// One after the other; those that come later, or during a match, wait for the next check.
void RewardChecks::ClaimFirstRewardItem(bool claimsNext, IEventual::Completed completed) {
    // The state may have changed since the check was offered, hence the second test. A null item
    // ends the chain, too.
    const RewardInboxItem* item = CanClaim() ? gameManager.metagameManager->PopRewardItem() : nullptr;
    if (!item) return completed();
    // The callback runs when the dialog closes, long after this call, so it keeps a copy of the
    // item and not the pointer.
    ShowReward(*item, [this, reward = *item, claimsNext, completed = std::move(completed)] {
        // The item left the inbox when it was popped, but is claimed only now that the dialog has
        // closed. The next one is fetched after that.
        gameManager.metagameManager->ClaimRewardItem(reward);
        claimsNext ? ClaimFirstRewardItem(true, completed) : completed();
    });
}

void RewardChecks::ShowReward(const RewardInboxItem& item, std::function<void()> closed) {
    DialogManager& dialogs = *gameManager.dialogManager;
    const auto goOn = [this, closed = std::move(closed)](DialogContent&) {
        // Has to be cleared before `closed` runs. That may show the next reward at once and set
        // `shownReward` anew, which clearing afterwards would wipe out.
        shownReward = {};
        closed();
    };
    // Generic because the two dialog types each have an `Initialize` of their own. It runs right
    // after the dialog is made, while `item` is still valid.
    const auto show = [&](auto& dialog) {
        shownReward = &dialog;
        dialog.Initialize(item);
    };
    // A new rank takes its title from the item's own message; other rewards share a fixed title.
    if (item.IsForRank()) {
        show(dialogs.ShowFramed<RankUpDialogContent>(Text(item.messageLocID), false, goOn));
    } else {
        show(dialogs.ShowFramed<RewardDialogUI>(Text("Generic/Rewards"), false, goOn));
    }
}

// --- Gifts -----------------------------------------------------------------------------------------------------------

EventualPointer RewardChecks::StartCheckForMobileLoginReward() {
    MetagameManager& metagame = *gameManager.metagameManager;
    if (!gameManager.backendService->IsUserDataLoaded() || metagame.receivedMobileReward) {
        return NullEventual::Instance();
    }
    return std::make_shared<Eventual>([this](const IEventual::Completed& completed) {
        // Set before the request and not after the reply, so that another check in the meantime
        // doesn't ask a second time.
        gameManager.metagameManager->receivedMobileReward = true;
        gameManager.backendService->CallFunction(
            "GetMobileLoginReward", {}, [this, completed](const DataWrapper& reply) {
                const MetaID gift = Shared().configurationManager->Configuration().mobileloginrewardunlock();
                // Without a configured unlock the name stays empty, and so does `characterName` in
                // the message.
                const std::string name =
                    gift == MetaID::UNINITIALIZED
                        ? ""
                        : Text(LocalizationManager::MakeMetaNameLocID(gift, *Shared().configurationManager));
                ShowGift(reply, Text("LoginRegister/MobileLoginRewardDialog/Title"),
                         Text("LoginRegister/MobileLoginRewardDialog/Message", {{"characterName", name}}), false,
                         completed);
            });
    });
}

EventualPointer RewardChecks::StartCheckForRegistrationReward() {
    const DrovanBackendService& backend = *gameManager.backendService;
    // All of these must hold: the data is loaded, the player has a name, the account is registered
    // and the reward has not been received.
    const bool isDue = backend.IsUserDataLoaded() && !backend.GetUserName().empty() &&
                       backend.IsAuthenticatedWithRegisteredAccount() &&
                       !gameManager.metagameManager->receivedRegistrationReward;
    if (!isDue) return NullEventual::Instance();
    return std::make_shared<Eventual>([this](const IEventual::Completed& completed) {
        // Names both the backend function and the waiting dialog; showing and hiding must use the
        // same key.
        constexpr const char* NAME = "GetRegistrationReward";
        gameManager.dialogManager->ShowContactingServerDialog(NAME);
        gameManager.metagameManager->receivedRegistrationReward = true;
        gameManager.backendService->CallFunction(NAME, {}, [this, completed](const DataWrapper& reply) {
            // Comes first, because `ShowGift` may return early when the reply has no chests, and
            // the waiting dialog must go in that case as well.
            gameManager.dialogManager->HideContactingServerDialog(NAME);
            ShowGift(reply, Text("LoginRegister/RegistrationBonusDialog/Title"),
                     Text("LoginRegister/RegistrationBonusDialog/Message"), true, completed);
        });
    });
}

void RewardChecks::ShowGift(const DataWrapper& reply, const std::string& title, const std::string& message,
                            bool isForRegistration, const IEventual::Completed& completed) {
    auto model = std::make_shared<OpenChestModel>(reply);
    // Nothing has been shown or changed by now, so the check can simply end.
    if (model->openChestDatas.empty()) return completed();
    gameManager.metagameManager->ParseCurrencyAndChestData(reply);
    gameManager.metagameManager->ParseMetaGameInventory(reply);
    // From here on the model carries `completed`. The check does not end with the message dialog.
    model->closeCallback = completed;
    model->isRegistrationReward = isForRegistration;
    // Must follow the parsing above, because it subtracts the contents of the chests from balances
    // that already include them.
    HoldBack(model.get());
    // Holds the shared model, which keeps it alive until the player has closed the message.
    const auto open = [this, model] {
        HoldBack(nullptr);  // the chests count them, and hide home
        gameManager.lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, model);
    };
    gameManager.dialogManager->ShowOneButton(title, message, Text("Generic/OK"), open, open, false);
}

// Lowers what each currency chip shows without touching the balance itself. With a balance of 120
// and 50 in the chests a chip shows 70; with only 30 it shows 0 rather than a negative number. A
// null pointer removes the override.
void RewardChecks::HoldBack(const OpenChestModel* chests) const {
    for (CurrencyChip* chip : gameManager.uiManager->object.FindAllBelow<CurrencyChip>(SceneObject::Finding::ALL)) {
        const int balance = gameManager.metagameManager->GetCurrencyBalance(chip->Currency());
        chip->SetOverride(chests ? std::optional(std::max(0, balance - chests->SumOf(chip->Currency())))
                                 : std::nullopt);
    }
}

// --- Scrolls ---------------------------------------------------------------------------------------------------------

EventualPointer RewardChecks::StartCheckForUnassignedScrolls(MetaID scrolls, const std::string& source) {
    // Tested here so that nothing is offered in vain, and again at the start, because the scrolls
    // may have been spent while other prompts were open.
    if (!CanAssign(gameManager, scrolls)) return NullEventual::Instance();
    return std::make_shared<Eventual>([this, scrolls, source](const IEventual::Completed& completed) {
        if (!CanAssign(gameManager, scrolls)) return completed();  // by now
        // Read once, before the dialog opens. The whole amount goes to the one target that the
        // player picks.
        const int amount = gameManager.metagameManager->GetRawCurrencyValue(scrolls);
        const char* title = scrolls == MetaID::CURRENCY_ABILITY_SCROLLS ? "Lobby/AssignAbilityScrolls/Title"
                                                                        : "Lobby/AssignCharacterScrolls/Title";
        // The check ends when the dialog closes and does not wait for the backend's reply.
        const auto closed = [completed](SelectScrollDialogContent&) { completed(); };
        const auto assign = [this, scrolls, source, amount](MetaID target) {
            // The reply may come after the spinner is gone, so the callback holds a `Ref` and
            // tests it before closing. Whatever the reply says, the spinner goes away.
            Closeable& spinner = gameManager.dialogManager->ShowLoadingSpinner();
            gameManager.backendService->CallFunction("AssignGenericScrolls",
                                                     {{"sourceMetaID", static_cast<int>(scrolls)},
                                                      {"targetMetaID", static_cast<int>(target)},
                                                      {"amount", amount},
                                                      {"source", source}},
                                                     [spinner = Ref<Closeable>(&spinner)](const DataWrapper&) {
                                                         if (spinner) spinner->Close();
                                                     });
        };
        gameManager.dialogManager->ShowFramed<SelectScrollDialogContent>(Text(title), false, closed)
            .Initialize(scrolls, assign);
    });
}

}  // namespace zandrel
