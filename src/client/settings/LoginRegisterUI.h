#pragma once

#include <functional>
#include <string>

#include "client/ui/DialogContent.h"
#include "client/ui/FormField.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class Toggle;

enum class LoginRegisterUIState {
    HIDDEN = 0,
    ANONYMOUS_PLAY = 1,
    LOGIN_START = 2,
    LOGIN_ATTEMPTING = 3,
    LOGIN_FAILED = 4,
    REGISTER_START = 5,
    REGISTER_ATTEMPTING = 6,
    REGISTER_FAILED = 7,
    FORGOT_PASSWORD_START = 8,
    FORGOT_PASSWORD_ATTEMPTING = 9,
    FORGOT_PASSWORD_SENT = 10,
    FORGOT_PASSWORD_FAILED = 11,
    MIGRATION_START = 12,  // with an account of the former service, as are the next two
    MIGRATION_ATTEMPTING = 13,
    MIGRATION_FAILED = 14,
    SUCCESS = 15,
    OLD_LOGIN_START = 16,  // its passwords may be shorter
};

/// Lets the player sign in, register, or ask for a new password. It stays open until the backend has accepted what was
/// written, and says under each field what is wrong with it.
class LoginRegisterUI final : public DialogContent {
public:
    static const Template LOOK;

    LoginRegisterUIState GetState() const { return state; }
    void SetLoginRegisterUIState(LoginRegisterUIState newState);
    /// The form for a new account, under the name that somebody had at the former service.
    void ShowMigration(const std::string& userName);
    void Submit();

    void OnClose(bool isCancel) override;
    /// With whether the player gave up.
    Signal<bool> onClosed;

private:
    // The three forms.
    void BuildLogin();
    void BuildRegister();
    void BuildForgotPassword();
    void BeginForm(const char* titleId);
    /// Below each other; on a small screen two stand side by side.
    FormField AddInput(const char* nameId, const char* hintId = nullptr);
    void AddSubmitButton(const char* textId);
    /// Beside it stands what the host does with an address, where it says so.
    void AddCreateButton();
    /// For the first field that is to be filled.
    void TakeKeyboard() const;
    void AddWayTo(LoginRegisterUIState other, const char* questionId, const char* buttonId);
    std::string WithoutRudeWords(const std::string& name) const;

    void LogEvent(const std::string& name) const;
    bool CheckFields() const;

    void TryLogin();
    void LogIn();
    void OnLoginFailed(const std::string& response);
    void TryRegistration();
    void OnRegistrationFailed(const std::string& message);
    void AskForNewPassword();
    void WaitForServer(bool waits);

    LoginRegisterUIState state = LoginRegisterUIState::HIDDEN;
    std::string formerName;
    FormField usernameInput;
    FormField emailInput;
    FormField passwordInput;
    Toggle* sendEmailsToggle = nullptr;
    SceneObject* row = nullptr;  // that still has a place
};

/// In place of the settings, and of one that is still open. For a new account the player is first asked for the age,
/// unless it is known.
void ShowLoginDialog(GameManager& hub, LoginRegisterUIState state);

}  // namespace zandrel
