// The player's own account, as the backend keeps it.

#include <memory>
#include <stdexcept>

#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/developer/CommandTable.h"
#include "client/developer/DebugCommands.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/People.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"

namespace zandrel {

namespace {

void DeleteCurrentUser(GameManager& hub) {
    // Checked before the spinner appears: thrown any later, the exception would leave it on the
    // screen with no answer to take it away.
    if (!hub.backendService->IsAuthenticatedForMeta()) throw std::runtime_error("nobody is signed in");
    // Showing and hiding have to use the same name. As a constant it can be used in the callback
    // without being captured.
    constexpr const char* SPINNER = "DeleteCurrentUser";
    hub.dialogManager->ShowContactingServerDialog(SPINNER);
    hub.firebaseManager->DeleteUser([&hub](const std::string&, const DataWrapper&) {
        hub.dialogManager->HideContactingServerDialog(SPINNER);
        hub.playerPrefsManager->prefs.DeleteAll();
    });
}

void TestDeadLetter(GameManager& hub) {
    hub.backendService->CallFunction("TestDeadLetter", {}, [&hub](const DataWrapper& reply) {
        // The call itself is expected to succeed, as the failure it asks for happens behind the
        // answer; a refusal is therefore an error of the test.
        if (!DrovanBackendService::IsSuccess(reply)) throw std::logic_error("IsError should not occur.");
        hub.Log().Info("Success.");
        hub.dialogManager->ShowOneButton("Success!", "Call succeeded.", "OK");
    });
}

/// Of a match that nobody plays.
std::shared_ptr<ChatIO> OpenTestChannel(GameManager& hub) {
    // Sending and listening both open their channel here, with the same category and ID, so that
    // GetChatMessage hears what MakeChatMessage writes.
    return hub.people->chatManager->CreateChatIO(ChatCategory::Game, "1", true);
}

}  // namespace

void DebugCommands::AddBackendCommands(CommandTable& commands) {
    // The handlers capture the hub through this reference and not the DebugCommands object, so it
    // is the hub that must outlive the table.
    GameManager& hub = gameManager;
    commands.Add("DeleteCurrentUser", {}, "Deletes your account and your settings.",
                 [&hub] { DeleteCurrentUser(hub); });
    commands.Add("TestDeadLetter", {}, "Asks the backend to fail behind its answer.", [&hub] { TestDeadLetter(hub); });
    commands.Add("AddMetaXP", {"experience"}, "Experience for your account.", [&hub](int experience) {
        hub.backendService->CallFunction(
            "TestAddMetaXP", {{"experience", experience}}, [&hub](const DataWrapper& reply) {
                // A refusal is only logged here and does not throw, unlike in TestDeadLetter.
                hub.Log().Info("{0}", DrovanBackendService::IsSuccess(reply) ? "Success." : "Error.");
            });
    });
    commands.Add("SendFeedbackReport", {"email"}, "What players wrote, to that address.",
                 [&hub](const std::string& email) {
                     hub.backendService->CallFunction("SendFeedbackReport", {{"debugMode", true}, {"email", email}});
                 });
    commands.Add("MakeChatMessage", {}, "Writes into the chat of a match that nobody plays.",
                 [&hub] { OpenTestChannel(hub)->SendMessage("test"); });
    // The handler owns the channel, hence mutable: a local pointer would be let go as soon as the
    // handler returned. Running the command again puts a new channel in its place and releases
    // this hold on the former one.
    commands.Add("GetChatMessage", {"getInitial"}, "Listens there, from now on or to what was said, too.",
                 [&hub, channel = std::shared_ptr<ChatIO>()](bool getInitial) mutable {
                     // Serves as both callbacks, so messages that arrive are dropped here and
                     // nothing is printed.
                     const auto ignore = [](const ChatMessage&, const std::string&) {};
                     channel = OpenTestChannel(hub);
                     channel->SubscribeToMessages(getInitial, ignore, ignore);
                 });
    commands.Add("BreakFriendRemove", {}, "Ends a friendship with somebody who does not exist.",
                 [&hub] { hub.people->allianceManager->RemoveAllianceMember(AllianceType::FRIENDS_LIST, "nobody"); });
}

}  // namespace zandrel
