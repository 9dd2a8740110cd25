/*
 * Runs the Google sign-in behind a spinner and ends in either the caller's callback or an error
 * dialog. OAuth does the work and answers with a flag and a problem. The spinner goes first in
 * both cases.
 */
#include "client/account/GoogleAccount.h"

#include <utility>

#include "client/account/ProgramNews.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"
#include "engine/text/MarkedText.h"

namespace zandrel {

GoogleAccount::GoogleAccount()
    : oAuth(*gameManager.firebaseManager, *gameManager.customMetricsManager, gameManager.programNews.googleSignIn) {}

// `succeeded` must hold a function, since it is called without a check.
void GoogleAccount::SignIn(std::function<void()> succeeded) {
    constexpr const char* SPINNER = "oauth";
    gameManager.dialogManager->ShowContactingServerDialog(SPINNER);
    oAuth.GoogleSignIn([this, succeeded = std::move(succeeded)](bool isDone, const std::string& problem) {
        gameManager.dialogManager->HideContactingServerDialog(SPINNER);
        isDone ? succeeded() : ShowProblem(problem);
    });
}

void GoogleAccount::ShowProblem(const std::string& problem) {
    // A taken email address gets a text of its own. Any other problem is translated and quoted
    // below a general sentence, separated by an empty line.
    const std::string words = problem == OAuth::EMAIL_IN_USE
                                  ? Translate(object, "LoginRegister/Error/OAuthEmailTaken")
                                  : Translate(object, "LoginRegister/Error/CouldNotLogIn") + "\n\n" +
                                        MarkedText::Quote(Translate(object, problem, {}, problem.c_str()));
    gameManager.dialogManager->ShowOneButton(Translate(object, "Generic/Error"), words,
                                             Translate(object, "Generic/OK"));
}

}  // namespace zandrel
