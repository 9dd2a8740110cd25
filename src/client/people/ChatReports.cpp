/*
 * Asks the player to confirm a report, and sends reported messages to the backend with a waiting
 * dialog until the reply comes. The two steps do not call each other, so the caller has to join
 * them.
 */
#include "client/people/ChatReports.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/DialogManager.h"

namespace zandrel {

namespace {

constexpr const char* REPORT_SPINNER = "report";

}  // namespace

void AskToReport(GameManager& hub, std::function<void()> onYes) {
    const SceneObject& texts = hub.object;
    hub.dialogManager->ShowTwoButton(
        Translate(texts, "Settings/Report/DialogTitle"), Translate(texts, "Settings/Report/MessageReportConfirmation"),
        Translate(texts, "Generic/Yes"), std::move(onYes), Translate(texts, "Generic/No"), {});
}

void ReportChatMessages(GameManager& hub, const std::vector<ChatMessage>& messages) {
    auto reported = DrovanBackendService::Json::array();
    // Path and key are enough to find a message, so its words are not sent along.
    for (const ChatMessage& message : messages)
        reported.push_back({{"chatPath", message.chatPath}, {"key", message.key}});
    hub.dialogManager->ShowContactingServerDialog(REPORT_SPINNER);
    hub.backendService->CallFunction("ReportChatMessage", {{"chatDatas", reported}}, [&hub](const DataWrapper& reply) {
        // Hidden before the outcome is looked at, so that an error does not leave the waiting
        // dialog open. It has to be the same name as was shown.
        hub.dialogManager->HideContactingServerDialog(REPORT_SPINNER);
        if (DrovanBackendService::IsError(reply)) {
            hub.dialogManager->ShowServerError("", DrovanBackendService::GetErrorMessage(reply), "");
            return;
        }
        hub.dialogManager->Tell("Settings/Report/ReportSubmitted", "Settings/Report/SubmitSuccessful");
    });
}

}  // namespace zandrel
