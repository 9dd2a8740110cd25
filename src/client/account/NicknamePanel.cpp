/*
 * Checks a nickname in two stages, first here and then at the server, and saves it or offers
 * others. Typing runs the local checks for a hint; submitting runs them again and asks Firebase.
 * OnValidateNicknameComplete then leads either to SetUserName, which closes the panel on success,
 * or to a request for suggestions. One spinner covers both requests, and `isValidating` covers the
 * first, so that it is answered only by the server or by the timeout.
 */
#include "client/account/NicknamePanel.h"

#include <algorithm>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "accounts/NoAnswer.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr const char* SPINNER = "NicknamePanel";
constexpr float SUGGESTION_HEIGHT = 52;

/// Letters of all scripts are fine.
bool HasSymbol(const std::string& name) {
    // The filter shortens a name that has something to remove, so a smaller size means a symbol.
    // Dots and underscores are looked for separately, so \"a_b\" is refused whatever the filter
    // does with them.
    return WordFilter::RemoveNonAlphaNumeric(name).size() < name.size() ||
           name.find_first_of("._") != std::string::npos;
}

}  // namespace

// Builds the panel and wires its field and button. The title and the row for suggestions start
// hidden until ShowSuggestions has names for them.
const Template NicknamePanel::LOOK{
    "NicknameDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH).spacing = 10;
        auto& dialog = content.Add<NicknamePanel>();
        dialog.nicknameInput = AddFormField(content, Translate(content, "LoginRegister/UserName"),
                                            Translate(content, "LoginRegister/Annotation/Username"));
        dialog.nicknameInput.input->Changed.Add([&dialog](const std::string&) { dialog.OnInputChanged(); });
        dialog.nicknameInput.input->Submitted.Add([&dialog](const std::string&) { dialog.OnSubmitButtonClicked(); });
        dialog.suggestionTitle = &AddDialogText(content);
        dialog.suggestionTitle->SetText(Translate(content, "NicknamePanel/StillFree"));
        dialog.suggestionTitle->color = style::FAINT_TEXT;
        dialog.suggestionTitle->object.SetActive(false);
        dialog.suggestedNicknameList = &content.Child("Suggestions");
        dialog.suggestedNicknameList->Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
        dialog.suggestedNicknameList->SetActive(false);
        AddDialogButtons(content, {{Translate(content, "NicknamePanel/TakeIt"), style::MAIN_BUTTON}})[0]
            ->SetClickCallback([&dialog] { dialog.OnSubmitButtonClicked(); });
    }};

void NicknamePanel::OnCreated() {
    GiveKeyboardTo(*nicknameInput.input);
}

void NicknamePanel::OnInputChanged() {
    const std::string written = nicknameInput.input->GetText();
    const std::string compact = WordFilter::RemoveWhitespace(written);
    // The field is corrected at once, so \"ab c\" becomes \"abc\". Returning here keeps the
    // message about spaces from being replaced by the result of the other checks.
    if (compact.size() < written.size()) {
        nicknameInput.input->SetText(compact);
        nicknameInput.ShowProblem(Translate(object, "NicknamePanel/Error/NoSpaces"));
        return;
    }
    // Someone who has typed one letter is not finished, so nothing is said about it yet.
    // FindProblem complains about the length only on submitting.
    const std::string problem = ToUtf16(written).size() < FEWEST_LETTERS ? "" : FindProblem(written);
    problem.empty() ? nicknameInput.ShowHint() : nicknameInput.ShowProblem(problem);
}

// Gives the first problem found, already translated. Lengths are counted in UTF-16 units, not
// bytes: \"é\" counts as one, while a character outside the basic plane counts as two. Names of 2
// to 18 units pass.
std::string NicknamePanel::FindProblem(const std::string& name) const {
    if (HasSymbol(name)) return Translate(object, "NicknamePanel/Error/NoSymbols");
    if (ToUtf16(name).size() < FEWEST_LETTERS) {
        return Translate(object, "NicknamePanel/Error/NicknameTooShort",
                         {{"minimumLength", std::to_string(FEWEST_LETTERS)}});
    }
    if (ToUtf16(name).size() > MOST_LETTERS) {
        return Translate(object, "NicknamePanel/Error/NicknameTooLong",
                         {{"maximumLength", std::to_string(MOST_LETTERS)}});
    }
    if (gameManager.people->wordFilter->ContainsSwears(name)) {
        return Translate(object, "NicknamePanel/Error/InappropriateNickname");
    }
    return "";
}

void NicknamePanel::OnSubmitButtonClicked() {
    // The Enter key and the button both lead here, so a second submit during a check is dropped.
    if (isValidating) return;
    const std::string name = nicknameInput.Written();
    if (const std::string problem = FindProblem(name); !problem.empty()) {
        nicknameInput.ShowProblem(problem);
        return;
    }
    isValidating = true;
    gameManager.dialogManager->ShowContactingServerDialog(SPINNER);
    // Started before the question is sent, so that the handle is there to be stopped when the
    // answer comes.
    Start(TimeoutValidation(), timeout);
    const auto answered = [this](const std::string& problem) {
        if (!isValidating) {  // it was given up
            Log().Warn(
                "OnValidateNicknameComplete: ValidateUserName() returned after timeout (panel already "
                "destroyed), result {0}",
                problem.empty() ? "True" : "False");
            return;
        }
        // Without this the timeout would later complete the same check a second time.
        timeout.Stop();
        OnValidateNicknameComplete(problem);
    };
    gameManager.firebaseManager->ValidateUserName(name, WhileOpen(answered));
}

/// A server that says nothing to the question may still take the name.
Routine NicknamePanel::TimeoutValidation() {
    constexpr double UNTIL_TOLD = 10;
    // Counted from the message on, so the check is given up 15 seconds after it began.
    constexpr double UNTIL_GIVEN_UP = 5;
    co_await Seconds(UNTIL_TOLD);
    nicknameInput.ShowProblem(Translate(object, "NicknamePanel/Error/ServerNotResponding"));
    co_await Seconds(UNTIL_GIVEN_UP);
    Log().Warn("NicknamePanel timed out waiting for backend validation");
    // No problem counts as a valid name here, so the name goes on to SetUserName, whose reply
    // decides. This also clears `isValidating`, by which an answer that comes later is recognised
    // and dropped.
    OnValidateNicknameComplete("");
}

// The spinner stays up here, since both branches send another request and hide it when that is
// answered.
void NicknamePanel::OnValidateNicknameComplete(const std::string& problem) {
    isValidating = false;
    const std::string name = nicknameInput.Written();
    problem.empty() ? HandleValidUsername(name) : HandleInvalidUsername(name, problem);
}

void NicknamePanel::HandleValidUsername(const std::string& userName) {
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    // The age may have been given before there was a name, so the one stored on this device is
    // sent along.
    if (prefs.HasKey(AgeSliderUI::KeyOfAge(gameManager))) {
        gameManager.firebaseManager->SetUserAge(prefs.GetInt(AgeSliderUI::KeyOfAge(gameManager)), {});
    }
    const auto answered = [this](const DataWrapper& reply) {
        gameManager.dialogManager->HideContactingServerDialog(SPINNER);
        if (DrovanBackendService::IsSuccess(reply)) {
            Close();
            return;
        }
        const std::string reason = DrovanBackendService::GetErrorMessage(reply);
        gameManager.dialogManager->ShowOneButton(
            Translate(object, "LoginRegister/Dialog/ErrorSavingUsernameTitle"),
            Translate(object, "LoginRegister/Dialog/ErrorSavingUsernameMessage") + "\n" +
                (reason.starts_with("Backend/") ? Translate(object, reason) : reason),
            Translate(object, "Generic/OK"));
    };
    gameManager.backendService->SetUserName(userName, WhileOpen(answered));
}

// The problem is shown only when the reply with suggestions is there. If that request got no
// answer, the player reads this instead of the problem with the name.
void NicknamePanel::HandleInvalidUsername(const std::string& userName, const std::string& problem) {
    const auto answered = [this, problem](const DataWrapper& reply) {
        gameManager.dialogManager->HideContactingServerDialog(SPINNER);
        const std::string reason = DrovanBackendService::GetErrorMessage(reply);
        nicknameInput.ShowProblem(Translate(object, reason == NO_ANSWER ? NO_ANSWER : problem));
        if (DrovanBackendService::IsSuccess(reply)) {
            // A reply without the list, or with one that cannot be read, gives no names, which
            // hides the row.
            const bool hasNames = reply.ContainsKey("suggestedUserNames");
            ShowSuggestions(hasNames ? reply.GetStringList("suggestedUserNames").value_or(std::vector<std::string>())
                                     : std::vector<std::string>());
        } else {
            Log().Error("Could not retrieve suggested usernames. {0}", reason);
        }
    };
    gameManager.backendService->CallFunction("SuggestUserName", {{"userName", userName}}, WhileOpen(answered));
}

// Takes the names by value, since it sorts them.
void NicknamePanel::ShowSuggestions(std::vector<std::string> names) {
    std::sort(names.begin(), names.end());
    // Names offered for an earlier try must go before the new ones are added.
    suggestedNicknameList->DestroyChildren();
    for (const std::string& name : names) {
        BasicButton& button = AddBasicButton(*suggestedNicknameList, "");
        button.label.display = false;  // it has letters that titles may lack
        button.label.outline = style::OUTLINE;
        button.label.style.size = style::TEXT_SIZE;
        button.SetText(name);
        button.object.Add<LayoutSize>(0, SUGGESTION_HEIGHT).widthGrowth = 1;
        // A tap only fills the field; the name still has to be submitted and checked. The button
        // keeps its own copy, as the loop's list is gone by then.
        button.SetClickCallback([this, name] { nicknameInput.input->SetText(name); });
    }
    suggestionTitle->object.SetActive(!names.empty());
    suggestedNicknameList->SetActive(!names.empty());
}

// The panel can be closed while a request is under way, and the spinner must not outlast it.
void NicknamePanel::OnClose(bool /*isCancel*/) {
    gameManager.dialogManager->HideContactingServerDialog(SPINNER);
}

void ShowNicknameDialog(GameManager& hub, std::function<void()> closed) {
    // An open panel is not doubled: the new caller is answered at once and does not wait for that
    // panel.
    if (hub.dialogManager->object.FindBelow<NicknamePanel>(SceneObject::Finding::ACTIVE)) {
        if (closed) closed();
        return;
    }
    std::function<void(NicknamePanel&)> callback;
    // An empty function must not be wrapped, since calling it would throw.
    if (closed) callback = [closed = std::move(closed)](NicknamePanel&) { closed(); };
    auto& panel = hub.dialogManager->ShowFramed<NicknamePanel>(Translate(hub.object, "NicknamePanel/PickANickname"),
                                                               false, std::move(callback));
    panel.dialogFrame->closeable->canCancel = true;  // without a button that asks for it
}

}  // namespace zandrel
