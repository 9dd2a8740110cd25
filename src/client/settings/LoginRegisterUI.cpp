/*
 * Runs one dialog for signing in, registering, moving an old account and asking for a new
 * password. SetLoginRegisterUIState is the centre: it stores the state, shows or hides the
 * spinner, and rebuilds the form for states that start one. Submit decides by the fields that
 * exist which request to send, and the reply sets a state of success or failure. Failure states
 * keep the form, so what was typed stays and the problem can be shown beside its field.
 * ShowLoginDialog opens the dialog and must give it a first state, since it has no form before
 * that.
 */
#include "client/settings/LoginRegisterUI.h"

#include <algorithm>
#include <utility>

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/BasicToggle.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/Text.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

using State = LoginRegisterUIState;

constexpr const char* LOGIN_SPINNER = "LoginRegister";
constexpr std::size_t FEWEST_PASSWORD_CHARACTERS = 6;
constexpr std::size_t FEWEST_OLD_PASSWORD_CHARACTERS = 3;
constexpr std::size_t FEWEST_NAME_CHARACTERS = 2;
constexpr int MOST_NAME_CHARACTERS = 18;
constexpr float WIDTH_OF_TWO = 928;  // fields side by side
constexpr float SMALL_BUTTON_HEIGHT = 58;

// Both the spinner and the lock in Submit depend on this. A new state that waits for the server
// has to be listed here, or the form could be sent twice.
bool IsAttempting(State state) {
    return state == State::LOGIN_ATTEMPTING || state == State::REGISTER_ATTEMPTING ||
           state == State::FORGOT_PASSWORD_ATTEMPTING || state == State::MIGRATION_ATTEMPTING;
}

bool IsStartOfLogin(State state) {
    return state == State::LOGIN_START || state == State::OLD_LOGIN_START;
}

// Covers the attempt and the failure as well as the start, so a second try after a failure is
// still treated as a migration.
bool IsMigrationState(State state) {
    return state == State::MIGRATION_START || state == State::MIGRATION_ATTEMPTING || state == State::MIGRATION_FAILED;
}

bool IsValidEmail(const std::string& text) {
    const std::size_t at = text.find('@');
    const std::size_t dot = text.rfind('.');
    return at != std::string::npos && at > 0 && dot != std::string::npos && at + 1 < dot && dot + 1 < text.size();
}

}  // namespace

const Template LoginRegisterUI::LOOK{"SignInDialog", [](SceneObject& content) {
                                         // Added before the column, because the width depends on
                                         // the screen and the screen manager is reached through
                                         // this component.
                                         auto& dialog = content.Add<LoginRegisterUI>();
                                         const bool isSmall = dialog.gameManager.screenManager->IsScreenSmall();
                                         AddDialogColumn(content, isSmall ? WIDTH_OF_TWO : style::FORM_WIDTH).spacing =
                                             10;
                                     }};

void LoginRegisterUI::LogEvent(const std::string& name) const {
    gameManager.customMetricsManager->LogEvent(name);
}

// --- States ----------------------------------------------------------------------------------------------------------

void LoginRegisterUI::SetLoginRegisterUIState(State newState) {
    // The new state is stored before a form is built, since BuildLogin and BuildRegister read it
    // to choose their fields.
    const State before = std::exchange(state, newState);
    const bool wasRegistering = before == State::REGISTER_START || before == State::REGISTER_FAILED;
    // Leaving the registration form in another way than by sending it counts as giving up. A
    // failed attempt comes from REGISTER_ATTEMPTING, so it is not counted.
    if (wasRegistering && newState != State::REGISTER_ATTEMPTING) LogEvent("authentication/create_account/cancel");
    WaitForServer(IsAttempting(newState));
    // The states of attempting, failing and having sent a mail build nothing, so the fields and
    // their notes survive them.
    if (IsStartOfLogin(newState)) BuildLogin();
    if (newState == State::REGISTER_START || newState == State::MIGRATION_START) BuildRegister();
    if (newState == State::FORGOT_PASSWORD_START) BuildForgotPassword();
    if (newState == State::SUCCESS) {
        gameManager.lobbyUIManager->PopAllUI();  // they show what somebody else has
        Close();
    }
    if (newState == State::ANONYMOUS_PLAY) Close();  // guests need no form
}

void LoginRegisterUI::ShowMigration(const std::string& userName) {
    LogEvent("action/sign_in_dialog_shown");
    // Has to be set before the state, because the change of state builds the form at once and that
    // reads the former name.
    formerName = userName;
    SetLoginRegisterUIState(State::MIGRATION_START);
}

void LoginRegisterUI::WaitForServer(bool waits) {
    DialogManager& dialogs = *gameManager.dialogManager;
    waits ? dialogs.ShowContactingServerDialog(LOGIN_SPINNER) : dialogs.HideContactingServerDialog(LOGIN_SPINNER);
}

void LoginRegisterUI::OnClose(bool isCancel) {
    // A failed login still counts as signing in, so closing the dialog after a wrong password is
    // logged as a cancel too.
    const bool wasSigningIn = IsStartOfLogin(state) || state == State::LOGIN_FAILED;
    if (isCancel && wasSigningIn) LogEvent("action/sign_in_dialog_cancel");
    // Closing during an attempt does not change the state, so the spinner has to be hidden here as
    // well.
    WaitForServer(false);
    onClosed.Raise(isCancel);
}

// --- Forms -----------------------------------------------------------------------------------------------------------

void LoginRegisterUI::BeginForm(const char* titleId) {
    object.DestroyChildren();
    // The row and the fields belonged to the children that were just destroyed. Emptying them
    // keeps AddInput from adding to a lost row, and lets Submit and CheckFields tell by the empty
    // fields which form is open.
    row = nullptr;
    usernameInput = emailInput = passwordInput = {};
    if (dialogFrame) dialogFrame->SetTitle(Translate(object, titleId));
}

FormField LoginRegisterUI::AddInput(const char* nameId, const char* hintId) {
    SceneObject* parent = &object;
    if (gameManager.screenManager->IsScreenSmall()) {
        // On small screens a row takes two elements. With three fields, name and email share the
        // first row, and the password opens a second one.
        const bool isFull = !row || row->NumChildren() == 2;
        if (isFull) {
            row = &object.Child("Row");
            row->Add<RowLayout>(style::MARGIN).align = LayoutAlign::FILL;
        }
        parent = row;
    }
    FormField field = AddFormField(*parent, Translate(object, nameId), hintId ? Translate(object, hintId) : "");
    // The enter key sends the form as the button does, so Submit may be called from either and
    // does its own checks.
    field.input->Submitted.Add([this](const std::string&) { Submit(); });
    return field;
}

void LoginRegisterUI::AddSubmitButton(const char* textId) {
    AddDialogButtons(object, {{Translate(object, textId), style::MAIN_BUTTON}})[0]->SetClickCallback(
        [this] { Submit(); });
}

void LoginRegisterUI::AddCreateButton() {
    // The button for the privacy page appears only if the configuration has an address for it. The
    // address is copied into the callback, as the variable does not outlive this method.
    const std::string page = gameManager.abConfigManager->GetString("privacy_page", "");
    if (page.empty()) return AddSubmitButton("LoginRegister/Button/CreateAccount");
    const std::string privacy = Translate(object, "LoginRegister/Button/Privacy");
    const std::string create = Translate(object, "LoginRegister/Button/CreateAccount");
    const auto buttons = AddDialogButtons(object, {{privacy}, {create, style::MAIN_BUTTON}});
    buttons[0]->SetClickCallback([this, page] { gameManager.services.device.OpenWebAddress(page); });
    buttons[1]->SetClickCallback([this] { Submit(); });
}

void LoginRegisterUI::AddWayTo(State other, const char* questionId, const char* buttonId) {
    SceneObject& line = object.Child("OtherWay");
    line.Add<RowLayout>(style::GAP).spread = LayoutAlign::FILL;
    AddLabel(line, Translate(object, questionId)).color = style::FAINT_TEXT;
    BasicButton& button = AddBasicButton(line, Translate(object, buttonId));
    button.object.Add<LayoutSize>(style::BUTTON_SIZE.x, SMALL_BUTTON_HEIGHT);
    // The click replaces the whole form, this line included, because the other state is one that
    // builds its own.
    button.SetClickCallback([this, other] { SetLoginRegisterUIState(other); });
}

void LoginRegisterUI::TakeKeyboard() const {
    // Goes through the fields in the order in which they are laid out and skips missing and
    // read-only ones. With a fixed user name the keyboard therefore goes to the email, or to the
    // password if no email is asked for.
    for (const FormField* field : {&usernameInput, &emailInput, &passwordInput}) {
        if (field->input && !field->input->readOnly) return GiveKeyboardTo(*field->input);
    }
}

void LoginRegisterUI::BuildLogin() {
    BeginForm("Settings/Account/SignIn");
    const bool isOld = state == State::OLD_LOGIN_START;
    emailInput = AddInput(isOld ? "LoginRegister/UserName" : "LoginRegister/Annotation/EmailOrUsername");
    passwordInput = AddInput("LoginRegister/Password");
    // The first field keeps its plain content, since it takes a user name as well as an address.
    passwordInput.input->content = TextField::Content::PASSWORD;
    AddSubmitButton("LoginRegister/Button/Login");
    TakeKeyboard();
    // A new password arrives by mail, so there is no way to that form when mail cannot be sent.
    if (gameManager.firebaseManager->CanSendMail())
        AddWayTo(State::FORGOT_PASSWORD_START, "LoginRegister/ForgotPassword", "LoginRegister/Button/NewPassword");
    if (!isOld) AddWayTo(State::REGISTER_START, "LoginRegister/NoAccountYet", "LoginRegister/Button/Register");
}

void LoginRegisterUI::BuildRegister() {
    const PlayerPrefs& prefs = gameManager.playerPrefsManager->prefs;
    // The age decides which fields are shown and which request is sent, so it must be known before
    // the form is begun. ShowLoginDialog asks too, but a player can also get here from the login
    // form or by a migration.
    if (!prefs.HasKey(AgeSliderUI::KeyOfAge(gameManager))) {
        // With an answer the method starts again, and it gets past the test above only if the age
        // has been stored by then. Without one the dialog closes as cancelled.
        const auto answered = [this](std::optional<int> age) { age ? BuildRegister() : Close(true); };
        ShowAgeDialog(gameManager, WhileOpen(answered));
        return;
    }
    const bool isChild = IsUnder13(gameManager);
    const bool hasMail = gameManager.firebaseManager->CanSendMail();
    BeginForm("Settings/Account/New");
    usernameInput = AddInput("LoginRegister/UserName", isChild ? "LoginRegister/Annotation/UsernameUnder13"
                                                               : "LoginRegister/Annotation/Username");
    usernameInput.input->content = TextField::Content::LETTERS_AND_DIGITS;
    usernameInput.input->limit = MOST_NAME_CHARACTERS;
    usernameInput.input->Changed.Add([this](const std::string& written) {
        const std::string clean = WithoutRudeWords(written);
        // Written back only when the filter changed something. Without that comparison, setting
        // the text from its own change handler could go on and on.
        if (clean != written) usernameInput.input->SetText(clean);
    });
    const std::string name =
        IsMigrationState(state) ? WithoutRudeWords(formerName) : gameManager.backendService->GetUserName();
    usernameInput.input->SetText(name);
    // A name that the player already has is fixed. In a migration that holds only if the filter
    // left it as it was: a former name that lost characters has to stay open for editing, as the
    // player may want another one.
    const bool isKept = !IsMigrationState(state) || name == formerName;
    // An empty name is left open, since the player must be able to type one.
    usernameInput.input->readOnly = isKept && !usernameInput.input->GetText().empty();
    if (!isChild || hasMail) {  // nobody else needs to know the parents'
        emailInput = AddInput(isChild ? "LoginRegister/ParentsEmail" : "LoginRegister/Email",
                              isChild ? "LoginRegister/Annotation/EmailUnder13" : "LoginRegister/Annotation/Email");
        emailInput.input->content = TextField::Content::EMAIL;
    }
    passwordInput = AddInput("LoginRegister/Password", "LoginRegister/Annotation/Password");
    passwordInput.input->content = TextField::Content::PASSWORD;
    // The old toggle went away with the previous form, and a child or a server without mail gets
    // no new one. TryRegistration takes null as no.
    sendEmailsToggle = nullptr;
    if (!isChild && hasMail)
        sendEmailsToggle = &AddBasicToggle(row ? *row : object, Translate(object, "LoginRegister/SendEmails"));
    AddCreateButton();
    TakeKeyboard();
    if (!IsMigrationState(state))
        AddWayTo(State::LOGIN_START, "LoginRegister/HasAccount", "LoginRegister/Button/Login");
}

/// Without rude words, and with nothing but letters and digits.
std::string LoginRegisterUI::WithoutRudeWords(const std::string& name) const {
    // Uses the same limit of 18 as the field, so a longer former name is dealt with here and not
    // left to the field.
    return gameManager.people->wordFilter->FilterText(name, true, true, MOST_NAME_CHARACTERS, "");
}

void LoginRegisterUI::BuildForgotPassword() {
    // Read before BeginForm, which destroys the field. An address typed for the login is thus
    // carried over to this form.
    const std::string written = emailInput.input ? emailInput.Written() : "";
    BeginForm("LoginRegister/Button/NewPassword");
    emailInput = AddInput("LoginRegister/Email", "LoginRegister/Annotation/NewPassword");
    emailInput.input->content = TextField::Content::EMAIL;
    emailInput.input->SetText(written);
    AddSubmitButton("LoginRegister/Button/Send");
    TakeKeyboard();
    AddWayTo(State::LOGIN_START, "LoginRegister/Remembered", "LoginRegister/Button/Login");
}

/// Every field at once, so that nobody has to try again and again.
bool LoginRegisterUI::CheckFields() const {
    // Shows the hint again for a right field, so that a problem from an earlier try does not stay.
    // The event is optional: the length of the name is not logged.
    const auto check = [this](const FormField& field, bool isRight, const std::string& problem, const char* event) {
        isRight ? field.ShowHint() : field.ShowProblem(problem);
        if (!isRight && event) LogEvent(std::string("authentication/create_account/") + event);
        return isRight;
    };
    const std::size_t fewest =
        state == State::OLD_LOGIN_START ? FEWEST_OLD_PASSWORD_CHARACTERS : FEWEST_PASSWORD_CHARACTERS;
    const auto atLeast = [this](std::size_t count) {
        return Translate(object, "LoginRegister/Error/MinimumLength", {{"minimumLength", std::to_string(count)}});
    };
    // Lengths are counted in UTF-16 units and not in bytes. Three letters "é" are six bytes in
    // UTF-8 but three units, so they do not pass for a password of six. A form without a name
    // field passes this test.
    const bool hasName =
        !usernameInput.input || check(usernameInput, ToUtf16(usernameInput.Written()).size() >= FEWEST_NAME_CHARACTERS,
                                      atLeast(FEWEST_NAME_CHARACTERS), nullptr);
    // Checked only when registering. In the login form the same field may hold a user name, which
    // would fail as an address.
    const bool hasEmail = !usernameInput.input || !emailInput.input ||
                          check(emailInput, IsValidEmail(emailInput.Written()),
                                Translate(object, "LoginRegister/Error/InvalidEmail"), "email_invalid");
    const bool hasPassword = check(passwordInput, ToUtf16(passwordInput.input->GetText()).size() >= fewest,
                                   atLeast(fewest), "password_invalid");
    // The three results were worked out above on their own lines. Putting the checks directly into
    // this expression would stop at the first problem and hide the others.
    return hasName && hasEmail && hasPassword;
}

void LoginRegisterUI::Submit() {
    // The enter key can still reach the form while a request is on its way, so a second one is
    // stopped here.
    if (IsAttempting(state)) return;
    // The form for a new password is the one without a password field, and a name field tells
    // registration from login.
    if (!passwordInput.input) {
        AskForNewPassword();
    } else if (CheckFields()) {
        usernameInput.input ? TryRegistration() : TryLogin();
    }
}

// --- Signing in ------------------------------------------------------------------------------------------------------

/// Whoever has earned something as a guest is asked first.
void LoginRegisterUI::TryLogin() {
    // Signing in to another account leaves the guest's progress behind. A registered player, or a
    // guest with no experience points, has nothing to lose and is signed in without a question.
    const bool hasProgress = !gameManager.backendService->IsAuthenticatedWithRegisteredAccount() &&
                             gameManager.metagameManager->GetMetaXP() > 0;
    if (!hasProgress) {
        LogIn();
        return;
    }
    const auto confirmed = [this] { LogIn(); };
    gameManager.dialogManager->ShowTwoButton(Translate(object, "LoginRegister/SignInLoseProgress/Title"),
                                             Translate(object, "LoginRegister/SignInLoseProgress/Message"),
                                             Translate(object, "LoginRegister/Button/Login"), WhileOpen(confirmed),
                                             Translate(object, "Generic/Cancel"), {});
}

void LoginRegisterUI::LogIn() {
    SetLoginRegisterUIState(State::LOGIN_ATTEMPTING);
    const std::string written = emailInput.Written();
    const bool isName = written.find('@') == std::string::npos || written.find('.') == std::string::npos;
    const auto answered = [this](const std::string& problem) {
        problem.empty() ? SetLoginRegisterUIState(State::SUCCESS) : OnLoginFailed(problem);
    };
    gameManager.backendService->SignInWithEmail(isName ? FirebaseManager::GetGeneratedEmail(written) : written,
                                                passwordInput.input->GetText(), WhileOpen(answered));
}

void LoginRegisterUI::OnLoginFailed(const std::string& response) {
    // Comes first because it hides the spinner. It builds no form, so the fields that get the
    // problem below still exist.
    SetLoginRegisterUIState(State::LOGIN_FAILED);
    // Compared without regard to case, so "Invalid" in a reply matches "invalid". The first match
    // wins, so an unrecognized account is reported at the email even if the reply also has the
    // word invalid.
    const std::string text = FoldCase(response);
    const auto contains = [&text](const char* word) { return text.find(word) != std::string::npos; };
    if (contains("unrecognized") || contains("deleted")) {
        emailInput.ShowProblem(Translate(object, "LoginRegister/Error/EmailNotFound"));
    } else if (contains("invalid")) {
        passwordInput.ShowProblem(Translate(object, "LoginRegister/Error/IncorrectPassword"));
    } else if (contains("encrypted")) {
        passwordInput.ShowProblem(Translate(object, "LoginRegister/Error/NoPasswordsHere"));
    } else if (contains("replace account")) {
        emailInput.ShowProblem(Translate(object, "LoginRegister/Error/CouldNotLogIn"));
    } else {
        // A reply that begins with "Backend/" is the id of a text and is translated; another one
        // is shown as it came. The test uses the original reply, since folding the case would
        // spoil the id.
        emailInput.ShowProblem(response.starts_with("Backend/") ? Translate(object, response) : response);
    }
}

// --- Registering -----------------------------------------------------------------------------------------------------

void LoginRegisterUI::TryRegistration() {
    // Staying among the migration states lets OnRegistrationFailed tell later which kind of
    // attempt it was.
    SetLoginRegisterUIState(IsMigrationState(state) ? State::MIGRATION_ATTEMPTING : State::REGISTER_ATTEMPTING);
    const auto answered = [this](const std::string&, const std::string& problem) {
        problem.empty() ? SetLoginRegisterUIState(State::SUCCESS) : OnRegistrationFailed(problem);
    };
    // The address is passed to the backend on its own and left empty here. The age can be read
    // without a test, because BuildRegister shows no form until it is stored.
    const FirebaseManager::PostRegistrationInfo info{
        .userName = usernameInput.Written(),
        .email = {},
        .isEmailSubscriber = sendEmailsToggle && sendEmailsToggle->IsOn(),
        .age = gameManager.playerPrefsManager->prefs.GetInt(AgeSliderUI::KeyOfAge(gameManager))};
    const std::string password = passwordInput.input->GetText();
    // The form has no email field for a child when mail cannot be sent, so its absence is normal
    // and gives an empty address.
    const std::string email = emailInput.input ? emailInput.Written() : "";
    DrovanBackendService& backend = *gameManager.backendService;
    if (IsUnder13(gameManager)) {
        backend.RegisterUnder13PlayerWithUserNameAndPassword(password, email, info, WhileOpen(answered));
    } else {
        backend.RegisterPlayerWithUserNameAndPassword(password, email, info, WhileOpen(answered));
    }
}

/// Beside the field that it is about.
void LoginRegisterUI::OnRegistrationFailed(const std::string& message) {
    SetLoginRegisterUIState(IsMigrationState(state) ? State::MIGRATION_FAILED : State::REGISTER_FAILED);
    const std::string text = FoldCase(message);
    const auto contains = [&text](const char* word) { return text.find(word) != std::string::npos; };
    // Says only that something is in use. The two tests below decide whether that is the address
    // or the name.
    const bool isTaken = contains("taken") || contains("already in use");
    // Children sign in with an address that is made of their names.
    const bool isAboutEmail = contains("email") && !IsUnder13(gameManager) && emailInput.input;
    // The email has precedence. "Email already in use" goes to the email field for an adult, but
    // for a child, or without such a field, it counts as a taken name.
    const bool isAboutName = !isAboutEmail && (isTaken || contains("username"));
    if (isAboutName) {
        usernameInput.ShowProblem(Translate(object, "LoginRegister/Error/UsernameUnavailable"));
        LogEvent("authentication/create_account/user_name_taken");
    } else if (isAboutEmail) {
        emailInput.ShowProblem(
            Translate(object, isTaken ? "LoginRegister/Error/EmailUnavailable" : "LoginRegister/Error/InvalidEmail"));
        if (isTaken) LogEvent("authentication/create_account/email_taken");
    } else if (contains("encrypted")) {
        passwordInput.ShowProblem(Translate(object, "LoginRegister/Error/NoPasswordsHere"));
    } else {
        // Problems that fit no field are shown at the name, which a registration form has in each
        // of its variants.
        usernameInput.ShowProblem(message.starts_with("Backend/") ? Translate(object, message) : message);
    }
}

// --- A new password --------------------------------------------------------------------------------------------------

void LoginRegisterUI::AskForNewPassword() {
    // Unlike the login, this needs a real address, because a mail has to arrive there. A user name
    // is refused before anything is sent.
    if (!IsValidEmail(emailInput.Written())) {
        emailInput.ShowProblem(Translate(object, "LoginRegister/Error/InvalidEmail"));
        return;
    }
    SetLoginRegisterUIState(State::FORGOT_PASSWORD_ATTEMPTING);
    const auto answered = [this](const DataWrapper& reply) {
        const bool isSent = DrovanBackendService::IsSuccess(reply);
        // Neither state builds a form, so the answer can be written below the same field, and the
        // player may send again.
        SetLoginRegisterUIState(isSent ? State::FORGOT_PASSWORD_SENT : State::FORGOT_PASSWORD_FAILED);
        if (isSent) {
            // Clears an earlier problem first. The text and the colour set after it then replace
            // the hint with the good news.
            emailInput.ShowHint();
            emailInput.note->SetText(Translate(object, "LoginRegister/ResetPasswordEmailSent"));
            emailInput.note->color = Hsv(style::GREEN, 0.5, 1);
        } else {
            emailInput.ShowProblem(Translate(object, DrovanBackendService::GetErrorMessage(reply)));
        }
    };
    gameManager.backendService->CallFunction("ResetPassword", {{"unhashedEmail", emailInput.Written()}},
                                             WhileOpen(answered));
}

// --- Opening ---------------------------------------------------------------------------------------------------------

namespace {

template <class Content>
void CloseEach(const GameManager& hub) {
    // Searches below the dialog manager, so it finds dialogs that lie under others as well as the
    // one on top.
    for (Content* content : hub.dialogManager->object.FindAllBelow<Content>())
        content->Close();
}

}  // namespace

void ShowLoginDialog(GameManager& hub, State state) {
    const PlayerPrefs& prefs = hub.playerPrefsManager->prefs;
    // Asked before the dialog is opened, so a player who gives no age sees no empty form and keeps
    // the dialogs that are open.
    if (state == State::REGISTER_START && !prefs.HasKey(AgeSliderUI::KeyOfAge(hub))) {
        ShowAgeDialog(hub, [&hub, state](std::optional<int> age) {
            // Starts over with the same state. The test above lets the second call through only
            // when the age has been stored by then.
            if (age) ShowLoginDialog(hub, state);
        });
        return;
    }
    // Must come before the new dialog is shown, or the search would find that one and close it
    // too. At most one form for signing in is meant to be open.
    CloseEach<LoginRegisterUI>(hub);
    auto& dialog = hub.dialogManager->ShowFramed<LoginRegisterUI>("", true, {}, false);
    CloseEach<SettingsUI>(hub);
    if (IsStartOfLogin(state)) hub.customMetricsManager->LogEvent("action/sign_in_dialog_shown");
    // Builds the first form and sets its title, so it has to follow ShowFramed. A migration goes
    // through ShowMigration instead, which sets the former name first.
    dialog.SetLoginRegisterUIState(state);
}

}  // namespace zandrel
