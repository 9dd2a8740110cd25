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
    SUCCESS = 15,
};

/// Lets the player sign in, register, or ask for a new password. It stays open until the backend has accepted what was
/// written, and says under each field what is wrong with it.
class LoginRegisterUI final : public DialogContent {
public:
    static const Template LOOK;

    LoginRegisterUIState GetState() const { return state; }
    void SetLoginRegisterUIState(LoginRegisterUIState newState);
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
    void OnUserNameChanged();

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
