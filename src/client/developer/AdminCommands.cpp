/*
 * Registers console commands that act on accounts, on rewards and on the client itself, most of
 * them by a call to the backend. The constructor only fills the table; a request leaves when a
 * command is run, and its answer comes back later through a callback. Commands that pass no
 * callback show nothing of the answer here. The others check it with IsSuccess first and then log
 * it, open a dialog or throw.
 */
#include "client/developer/AdminCommands.h"

#include <stdexcept>
#include <utility>

#include "client/app/GameManager.h"
#include "client/developer/CommandTable.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/RewardInboxItem.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "client/startup/StartupManager.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"

namespace zandrel {

// The handlers put into the table keep a pointer to this object, so it has to stay alive, and in
// its place, for as long as a command can be run.
AdminCommands::AdminCommands(GameManager& hub, CommandTable& commands) : gameManager(hub) {
    AddAccountCommands(commands);
    AddAnswerTests(commands);
    AddRewardCommands(commands);
}

// Without a third argument the callback is an empty function, and what the backend answers is not
// looked at in this class.
void AdminCommands::Call(const std::string& function, const Json& data,
                         std::function<void(const DataWrapper&)> answered) {
    gameManager.backendService->CallFunction(function, data, std::move(answered));
}

void AdminCommands::ReportError(const DataWrapper& reply) const {
    // Covers a field that is missing as well as one that yields no value: either becomes an empty
    // text, so that a half-filled refusal can still be reported.
    const auto text = [&](const char* name) { return reply.GetStringOrDefault(name, "").value_or(""); };
    gameManager.Log().Info("Error code: {0} message: {1} details: {2}", text("code"), text("message"), text("details"));
    gameManager.dialogManager->ShowServerError(text("code"), text("message"), text("details"));
}

void AdminCommands::ShowSuccess(const std::string& title, const std::string& body) const {
    gameManager.dialogManager->ShowOneButton(title, body, "OK");
}

void AdminCommands::AddAccountCommands(CommandTable& commands) {
    commands.Add("Restart", {"shouldDownloadConfig"}, "Starts the client again, with new rules if you like.",
                 [this](bool shouldDownloadConfig) { gameManager.startupManager.Restart(shouldDownloadConfig); });
    commands.Add(
        "SetUserChatBan", {"userName", "durationSec", "reason"}, "Keeps somebody out of the chat; 0 lets in.",
        [this](const std::string& userName, int durationSec, const std::string& reason) {
            // The backend's member is durationSeconds, while the console calls its argument
            // durationSec; renaming one does not rename the other.
            Call("SetUserChatBan", {{"userName", userName}, {"durationSeconds", durationSec}, {"reason", reason}});
        });
    commands.Add("CopyUser", {"fromUserId", "toUserId"}, "Gives one account all that another one has.",
                 [this](const std::string& from, const std::string& to) {
                     // The source comes first and the account that is written to second, in the
                     // console as in the payload. Swapped, they would overwrite the wrong account.
                     Call("AdminCopyUser", {{"userIDFrom", from}, {"userIDTo", to}});
                 });
    commands.Add("DeleteUser", {"deleteUserId"}, "Deletes an account.", [this](const std::string& userID) {
        Call("AdminDeleteUser", {{"userId", userID}});
    });
    commands.Add("SendResetPasswordEmail", {"unhashedEmail"}, "Lets somebody choose a new password.",
                 [this](const std::string& email) {
                     // The address is captured by copy, since the parameter is a reference and the
                     // answer may come after the handler has returned.
                     Call("ResetPassword", {{"unhashedEmail", email}}, [this, email](const DataWrapper& reply) {
                         if (!DrovanBackendService::IsSuccess(reply)) return ReportError(reply);
                         ShowSuccess("Success", "A password reset link was sent to " + email);
                     });
                 });
    commands.Add("UpdateCurrencyTable", {}, "Prices of other countries.", [this] { Call("UpdateCurrencyTable", {}); });
}

/// Whether the client takes each kind of answer for what it is.
void AdminCommands::AddAnswerTests(CommandTable& commands) {
    // Turns the usual check round: a refusal is what these tests want, so it is reported like a
    // real one, and a success throws.
    const auto expectError = [this](const DataWrapper& reply) {
        if (DrovanBackendService::IsSuccess(reply)) throw std::logic_error("IsSuccess should not occur.");
        ReportError(reply);
    };
    // The copy of expectError in the closure is needed because the local one ends with this
    // method, long before somebody runs the command.
    commands.Add("TestError", {}, "Asks for a refusal.", [=, this] { Call("TestError", {}, expectError); });
    commands.Add("TestHttpsError", {}, "Asks for an answer that is none.",
                 [=, this] { Call("TestHttpsError", {}, expectError); });
    commands.Add("TestSuccess", {}, "Asks for nothing.", [this] {
        Call("TestSuccess", {}, [this](const DataWrapper& reply) {
            // Here a refusal throws instead of being shown, as this call has no reason to be
            // refused.
            if (!DrovanBackendService::IsSuccess(reply)) throw std::logic_error("IsError should not occur.");
            gameManager.Log().Info("Success.");
            ShowSuccess("Success!", "Call succeeded.");
        });
    });
    // Throws in the handler itself, without any call, whereas the tests above throw from the
    // callback of an answer. The two can end up in different places.
    commands.Add("ThrowException", {}, "Fails, so that one sees where errors end up.",
                 [] { throw std::logic_error("Uncaught exception generated from test command."); });
}

/// Of the player's own account.
void AdminCommands::AddRewardCommands(CommandTable& commands) {
    commands.Add("AdminSetCurrency", {"coins", "gems"}, "So much and no more.", [this](int coins, int gems) {
        // Both amounts are sent at once, so whoever wants to change only the coins has to give the
        // present number of gems, too.
        Call("AdminSetCurrency", {{"coins", coins}, {"gems", gems}});
    });
    commands.Add("AdminUnlockAllCharacters", {}, "All guardians, for good.",
                 [this] { Call("AdminUnlockAllCharacters", {}); });
    commands.Add("AdminClearConfigurationCache", {}, "The backend reads its rules again.",
                 [this] { Call("AdminClearConfigurationCache", {}); });
    commands.Add("ResetUser", {}, "Begins anew with an empty account.", [this] {
        Call("ResetUser", {}, [this](const DataWrapper& reply) {
            // Only a success opens the dialog; the running client is not restarted from here,
            // which is why the text asks for it.
            if (!DrovanBackendService::IsSuccess(reply)) return;
            ShowSuccess("Reset Success", "You must restart the client for this to take effect.");
        });
    });
    commands.Add("ShowUserID", {}, "Who the backend takes you for.",
                 [this] { gameManager.Log().Info("Current UserID: {0}", gameManager.backendService->GetPlayerID()); });
    commands.Add("CountUnclaimedRewardItems", {}, "How many rewards wait.", [this] {
        gameManager.Log().Info("{0} rewards wait", gameManager.metagameManager->CountUnclaimedRewardItems());
    });
    commands.Add("ClaimFirstRewardItem", {}, "Shows the first reward that waits, and takes it.",
                 [this] { gameManager.rewards->rewardChecks->ClaimFirstRewardItem(false); });
    commands.Add("PopRewardItem", {}, "Takes the first reward that waits, unseen.", [this] {
        // The pointer is null when the inbox is empty, so it is tested before rewardID is read. No
        // reward screen is opened on this path, unlike with ClaimFirstRewardItem.
        const RewardInboxItem* item = gameManager.metagameManager->PopRewardItem();
        gameManager.Log().Info("{0}", item ? item->rewardID : "no reward waits");
    });
}

}  // namespace zandrel
