#pragma once

#include <string>

#include "client/ui/DialogContent.h"

namespace zandrel {

class BasicButton;
class Text;
class TextField;

/// Asks for what an account needs: an address and a password, and for a new one a name. It stays open until the backend
/// has accepted them, and says what is wrong.
class LoginRegisterUI final : public DialogContent {
public:
    static const Template SIGN_IN;
    static const Template REGISTER;

    void Submit();

    // Laid out by the templates.

    TextField* nameInput = nullptr;  // none for who has an account
    TextField* emailInput = nullptr;
    TextField* passwordInput = nullptr;
    Text* message = nullptr;
    BasicButton* submitButton = nullptr;

private:
    void ShowProblem(const std::string& text);
    void HandleAnswer(const std::string& problem);
    void SignIn();
    void Register();
};

void ShowSignInDialog(GameManager& hub);
void ShowRegisterDialog(GameManager& hub);

}  // namespace zandrel
