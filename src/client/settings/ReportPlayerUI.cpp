/*
 * Shows the dialog in which a player reports another, and sends the report to the backend. The
 * template lays out the fields and leaves pointers to them in the dialog object, from which Submit
 * reads them. A report on the player's own name is turned down before anything is sent. Otherwise
 * a waiting dialog is shown until the reply comes, which closes the form if the report was taken
 * and leaves it open, with all that was written, if not.
 */
#include "client/settings/ReportPlayerUI.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "client/ui/FormField.h"
#include "core/Ref.h"
#include "core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr const char* REPORT_SPINNER = "ReportPlayer";
constexpr float WIDTH = 820;

struct ReportCategory {
    const char* identifier;  // for the backend
    const char* locID;
    const char* icon;
};
// The position in this table is also the number of the choice: Submit uses what ChoiceButtons
// returns as an index here. The third button gives 2 and so "name". AddCategories therefore has to
// add them in this order and leave none out.
constexpr ReportCategory CATEGORIES[] = {
    {"insult", "Settings/Report/Insult", "icons/chat"},  {"cheating", "Settings/Report/Cheating", "icons/skull"},
    {"name", "Settings/Report/Name", "icons/account"},   {"teaming", "Settings/Report/Teaming", "icons/link"},
    {"left", "Settings/Report/LeftTeam", "icons/leave"}, {"other", "Settings/Report/Other", "icons/help"},
};
// Sent when the player has chosen no category.
constexpr const char* FALLBACK_CATEGORY = "other";
constexpr std::size_t IN_A_ROW = 3;

void AddCategories(SceneObject& content, ChoiceButtons& choices) {
    SceneObject* row = nullptr;
    for (std::size_t number = 0; number < std::size(CATEGORIES); ++number) {
        // Six categories, three in a row: a new row begins at 0 and at 3. As 0 always begins one,
        // `row` is set before it is first used.
        if (number % IN_A_ROW == 0) {
            row = &content.Child("Categories");
            row->Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
        }
        choices.AddChoice(*row, Translate(content, CATEGORIES[number].locID), CATEGORIES[number].icon);
    }
}

}  // namespace

const Template ReportPlayerUI::LOOK{
    "ReportDialog", [](SceneObject& content) {
        auto& column = AddDialogColumn(content, WIDTH);
        column.spacing = 10;
        column.padding = {28, 10, 28, 12};
        auto& dialog = content.Add<ReportPlayerUI>();
        dialog.nameInput = AddFormField(content, Translate(content, "Settings/Report/Who"),
                                        Translate(content, "Settings/Report/Explanation"))
                               .input;
        dialog.categories = &content.Add<ChoiceButtons>();
        AddCategories(content, *dialog.categories);
        dialog.reportInput = &AddLargeTextField(content, "Settings/Report/InYourWords");
        // The buttons come back in the order in which they are listed, so 0 cancels and 1 sends.
        const auto buttons = AddDialogButtons(
            content,
            {{Translate(content, "Generic/Cancel")}, {Translate(content, "Settings/Report/Send"), style::MAIN_BUTTON}});
        buttons[0]->SetClickCallback([&dialog] { dialog.Close(true); });
        buttons[1]->SetClickCallback([&dialog] { dialog.Submit(); });
    }};

void ReportPlayerUI::LockPlayerName(const std::string& playerName) {
    nameInput->SetText(playerName);
    nameInput->readOnly = true;
}

void ReportPlayerUI::Submit() {
    const std::string name = nameInput->GetText();
    const std::string& ownName = gameManager.backendService->GetUserName();
    // Case is folded on both sides, so "ANNA" is still the player called "Anna". Somebody without
    // a name skips the check, since an empty field would otherwise count as their own name.
    if (!ownName.empty() && FoldCase(name) == FoldCase(ownName))
        return gameManager.dialogManager->Tell("Generic/Error", "Settings/Report/CannotReportSelf");
    const auto category = categories->Chosen();
    DrovanBackendService::Json report{{"userName", name},
                                      {"text", reportInput->GetText()},
                                      {"category", category ? CATEGORIES[*category].identifier : FALLBACK_CATEGORY}};
    const std::string& match = gameManager.metagameManager->previousMatchRoomID;
    // Without a previous match the key is left out altogether and not sent empty.
    if (!match.empty()) report["photonGameID"] = match;
    gameManager.dialogManager->ShowContactingServerDialog(REPORT_SPINNER);
    // The player may have closed the form before the reply comes. The waiting dialog is hidden in
    // either case, under the same name with which it was shown, while the form is told only if it
    // still exists.
    const auto answered = [&hub = gameManager, self = Ref<ReportPlayerUI>(this)](const DataWrapper& reply) {
        hub.dialogManager->HideContactingServerDialog(REPORT_SPINNER);
        if (self) self->OnReportSubmissionComplete(reply);
    };
    gameManager.backendService->CallFunction("ReportPlayer", report, answered);
}

void ReportPlayerUI::OnReportSubmissionComplete(const DataWrapper& reply) {
    const bool isTaken = DrovanBackendService::IsSuccess(reply);
    const std::string message = reply.GetStringOrDefault("message", "").value_or("");
    // A reply without a message of its own gets the general description of an error.
    const std::string problem = message.empty() ? "Generic/ErrorDescription" : message;
    // After a failure the form stays, so that the player can send it again without writing
    // everything anew.
    if (isTaken) Close();
    gameManager.dialogManager->Tell(isTaken ? "Settings/Report/ReportSubmitted" : "Generic/Error",
                                    isTaken ? "Settings/Report/SubmitSuccessful" : problem);
}

void ShowReportDialog(GameManager& hub, const std::string& playerName) {
    auto& dialog = hub.dialogManager->ShowFramed<ReportPlayerUI>(Translate(hub.object, "Settings/Report/DialogTitle"));
    // The name field is set by the template, so it can be locked only once ShowFramed has made the
    // dialog.
    if (!playerName.empty()) dialog.LockPlayerName(playerName);
}

}  // namespace zandrel
