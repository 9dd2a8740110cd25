#include "client/settings/LoginRegisterUI.h"

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

std::string Translate(const SceneObject& object, const std::string& id) {
    return object.scene.System<LumoLocalization>().GetTranslationText(id);
}

TextField& AddInput(LoginRegisterUI& dialog, const char* id, TextField::Content content, std::size_t limit) {
    TextField& field = AddTextField(dialog.object, Translate(dialog.object, id));
    field.content = content;
    field.limit = limit;
    field.Submitted.Add([&dialog](const std::string&) { dialog.Submit(); });
    return field;
}

void Build(SceneObject& content, bool isNew) {
    AddDialogColumn(content, style::FORM_WIDTH);
    auto& dialog = content.Add<LoginRegisterUI>();
    if (isNew) {
        dialog.nameInput = &AddInput(dialog, "LoginRegister/UserName", TextField::Content::LETTERS_AND_DIGITS, 18);
    }
    dialog.emailInput = &AddInput(dialog, "LoginRegister/Email", TextField::Content::EMAIL, 254);
    dialog.passwordInput = &AddInput(dialog, "LoginRegister/Password", TextField::Content::PASSWORD, 128);
    // Its room is always kept, so that nothing jumps.
    dialog.message = &AddDialogText(content);
    dialog.message->SetText(Translate(content, isNew ? "LoginRegister/NewHint" : "LoginRegister/SignInHint"));
    dialog.message->color = style::FAINT_TEXT;
    dialog.submitButton = AddDialogButtons(
        content,
        {{Translate(content, isNew ? "Settings/Account/New" : "Settings/Account/SignIn"), style::MAIN_BUTTON}})[0];
    dialog.submitButton->SetClickCallback([&dialog] { dialog.Submit(); });
}

/// The sentences that servers answer, as players of all languages read them.
std::string ReadableProblem(const SceneObject& object, const std::string& problem) {
    static constexpr std::pair<const char*, const char*> KNOWN[] = {
        {"already in use", "LoginRegister/Error/EmailTaken"},
        {"EmailTaken", "LoginRegister/Error/EmailTaken"},
        {"Unrecognized", "LoginRegister/Error/UnknownEmail"},
        {"Invalid password", "LoginRegister/Error/WrongPassword"},
        {"badly formed", "LoginRegister/Error/InvalidEmail"},
        {"EmailNotAllowed", "LoginRegister/Error/InvalidEmail"},
        {"too short", "LoginRegister/Error/ShortPassword"},
        {"encrypted connection", "LoginRegister/Error/NoPasswordsHere"},
    };
    for (const auto& [part, id] : KNOWN) {
        if (problem.find(part) != std::string::npos) return Translate(object, id);
    }
    return problem.starts_with("Backend/") ? Translate(object, problem) : problem;
}

}  // namespace

const Template LoginRegisterUI::SIGN_IN{"SignInDialog", [](SceneObject& content) { Build(content, false); }};
const Template LoginRegisterUI::REGISTER{"RegisterDialog", [](SceneObject& content) { Build(content, true); }};

void LoginRegisterUI::Submit() {
    if (!submitButton->button.interactable) return;  // the answer is on its way
    if (nameInput && nameInput->GetText().size() < 2) {
        ShowProblem(Translate(object, "LoginRegister/Error/MustProvideUsername"));
        return;
    }
    if (emailInput->GetText().find('@') == std::string::npos) {
        ShowProblem(Translate(object, "LoginRegister/Error/InvalidEmail"));
        return;
    }
    submitButton->button.interactable = false;
    if (nameInput) {
        Register();
    } else {
        SignIn();
    }
}

void LoginRegisterUI::SignIn() {
    const std::function<void(const std::string&)> answered = [this](const std::string& problem) {
        HandleAnswer(problem);
    };
    gameManager.backendService->SignInWithEmail(emailInput->GetText(), passwordInput->GetText(), WhileOpen(answered));
}

void LoginRegisterUI::Register() {
    const std::function<void(const std::string&, const std::string&)> answered =
        [this](const std::string&, const std::string& problem) { HandleAnswer(problem); };
    gameManager.backendService->RegisterPlayerWithUserNameAndPassword(
        passwordInput->GetText(), emailInput->GetText(), {.userName = nameInput->GetText()}, WhileOpen(answered));
}

void LoginRegisterUI::HandleAnswer(const std::string& problem) {
    submitButton->button.interactable = true;
    if (problem.empty()) {
        Close();
    } else {
        ShowProblem(ReadableProblem(object, problem));
    }
}

void LoginRegisterUI::ShowProblem(const std::string& text) {
    message->SetText(text);
    message->color = Hsv(style::RED, 0.5, 1);
}

void ShowSignInDialog(GameManager& hub) {
    hub.dialogManager->ShowFramed<LoginRegisterUI>(LoginRegisterUI::SIGN_IN,
                                                   Translate(hub.object, "Settings/Account/SignIn"));
}

void ShowRegisterDialog(GameManager& hub) {
    hub.dialogManager->ShowFramed<LoginRegisterUI>(LoginRegisterUI::REGISTER,
                                                   Translate(hub.object, "Settings/Account/New"));
}

}  // namespace zandrel
