/*
 * Shows who is signed in and offers what fits: a retry without a backend, ways to register or sign
 * in for a guest, sign-out and deletion for a member. Build() makes the whole page from the
 * current state of the backend and runs again when the signed-in state or the name changes, so no
 * part is updated in place. Signing out and retrying share one waiting routine, which takes their
 * spinner down after a while; the answer itself comes through the signals.
 */
#include "client/settings/AccountPanelUI.h"

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/GoogleAccount.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/settings/SettingsPages.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "core/LoggerBase.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "system/net/HttpClient.h"

namespace zandrel {

namespace {

constexpr const char* SIGN_OUT_SPINNER = "SignOut";
constexpr const char* SIGN_IN_SPINNER = "SignIn";
constexpr float BUTTON_HEIGHT = 71;
constexpr float PLAYER_WIDTH = 250;
constexpr float FIGURE_SIZE = 200;

BasicButton& AddTallButton(SceneObject& column, const std::string& text, const Color& color = style::BUTTON) {
    BasicButton& button = AddBasicButton(column, text, color);
    button.object.Add<LayoutSize>(std::nullopt, BUTTON_HEIGHT);
    return button;
}

Text& AddStartLabel(SceneObject& column, const std::string& text) {
    Text& label = AddLabel(column, text);
    label.style.align = TextAlign::START;
    label.color = style::FAINT_TEXT;
    return label;
}

}  // namespace

void AccountPanelUI::OnCreated() {
    DrovanBackendService& backend = *gameManager.backendService;
    gameManager.customMetricsManager->LogEvent("ui/account_view");
    authChanges = backend.onAuthStateChanged.Subscribe([this] {
        // The sign-in spinner ends here. The one for signing out stays up until the next account's
        // details arrive or its time is over.
        gameManager.dialogManager->HideContactingServerDialog(SIGN_IN_SPINNER);
        Build();
    });
    nameChanges = backend.onUserNameChanged.Subscribe([this](const std::string&) { Build(); });
    Build();
}

void AccountPanelUI::OnDestroyed() {
    // Either may still be up when the page goes, and the signals that would end it are heard by
    // this page.
    for (const char* spinner : {SIGN_OUT_SPINNER, SIGN_IN_SPINNER})
        gameManager.dialogManager->HideContactingServerDialog(spinner);
}

void AccountPanelUI::CloseSettings() const {
    if (auto* settings = object.FindInParents<SettingsUI>()) settings->Close();
}

// Three cases, asked in this order: without authentication for the metagame there is only the
// retry button, even if isSignedIn is true; then the member; then the guest.
void AccountPanelUI::Build() {
    const bool isSignedIn = gameManager.backendService->IsAuthenticatedWithRegisteredAccount();
    Log().Warn("Showing account panel, isSignedIn {0}", isSignedIn ? "True" : "False");
    // The old content goes first, and the pointer is set anew before the parts are built, as
    // BuildGuest() and BuildMember() add the player to it.
    if (content) content->Destroy();
    content = &object.Child("Content");
    content->Rect().Stretch();
    auto& row = content->Add<RowLayout>(style::MARGIN);
    row.padding = {28, 24, 20, 20};
    row.align = LayoutAlign::FILL;
    SceneObject& column = content->Child("Words");
    // Asks for no width of its own and grows into what the player's 250 and the margins leave.
    column.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
    column.Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
    if (!gameManager.backendService->IsAuthenticatedForMeta()) {
        AddStartLabel(column, Translate(object, "Settings/Account/NoBackend"));
        AddTallButton(column, Translate(object, "Loading/Retry")).SetClickCallback([this] { OnRetryClicked(); });
    } else if (isSignedIn) {
        BuildMember(column);
    } else {
        BuildGuest(column);
    }
}

void AccountPanelUI::BuildPlayer(SceneObject& place, const std::string& words) {
    auto& column = place.Add<ColumnLayout>(style::GAP);
    column.align = LayoutAlign::MIDDLE;
    column.spread = LayoutAlign::MIDDLE;
    place.Add<LayoutSize>(PLAYER_WIDTH, std::nullopt);
    AddRectangle(place, "Guardian", {FIGURE_SIZE, FIGURE_SIZE}).Add<FigureImage>(DrawingOfOwnGuardian(gameManager));
    SceneObject& pill = AddRectangle(place, "Pill", {PLAYER_WIDTH, 52});
    pill.Add<Image>("interface/pill").color = style::WELL;
    Text& text = AddLabel(pill, words);
    text.style.smallestSize = 17;
    text.rect.Stretch(14, 2, 14, 2);
}

void AccountPanelUI::BuildGuest(SceneObject& column) {
    AddTitle(column, Translate(object, "Settings/Account/Keep"), style::BUTTON_TEXT_SIZE).style.align =
        TextAlign::START;
    AddStartLabel(column, Translate(object, "Settings/Account/KeepExplanation"));
    // Passwords are asked for only where KeepsSecrets() accepts the address of the authentication
    // service; otherwise a line of text stands in place of both buttons. Google's button below
    // does not depend on this.
    if (KeepsSecrets(gameManager.services.addresses.authentication)) {
        AddTallButton(column, Translate(object, "Settings/Account/New"), style::MAIN_BUTTON).SetClickCallback([this] {
            ShowLoginDialog(gameManager, LoginRegisterUIState::REGISTER_START);
        });
        AddTallButton(column, Translate(object, "Settings/Account/SignIn")).SetClickCallback([this] {
            ShowLoginDialog(gameManager, LoginRegisterUIState::LOGIN_START);
        });
    } else {
        AddLabel(column, Translate(object, "LoginRegister/Error/NoPasswordsHere")).style.align = TextAlign::START;
    }
    auto& google = *gameManager.googleAccount;
    if (google.IsOffered()) {
        AddTallButton(column, Translate(object, "LoginRegister/Button/Google")).SetClickCallback([this, &google] {
            google.SignIn(WhileOpen([this] { CloseSettings(); }));
        });
    }
    AddStartLabel(column, Translate(object, "LoginRegister/NewHint"));
    BuildPlayer(content->Child("Player"), Translate(object, "Settings/Account/Guest"));
}

// Needs a registered account that is signed in, as the user's address is read straight away;
// Build() has asked for that.
void AccountPanelUI::BuildMember(SceneObject& column) {
    AddStartLabel(column, Translate(object, "Settings/Account/SignedInAs"));
    const std::string& email = gameManager.firebaseManager->LoggedInUser()->email;
    const std::string& name = gameManager.backendService->GetUserName();
    // What a player wrote: in plain letters.
    Text& title = AddLabel(column, name.empty() ? email : name, style::TITLE_SIZE);
    title.style.align = TextAlign::START;
    title.style.smallestSize = style::TEXT_SIZE;
    // Who has no address of their own has one that nobody needs to see.
    if (!email.ends_with(FirebaseManager::GetGeneratedEmail(""))) AddStartLabel(column, email);
    AddTallButton(column, Translate(object, "Settings/Account/SignOut")).SetClickCallback([this] {
        OnSignOutClicked();
    });
    // At the lower end, where a second tap answers no question.
    column.Child("Space").Add<LayoutSize>(std::nullopt, 0).heightGrowth = 1;
    AddTallButton(column, Translate(object, "Settings/Account/Delete"), style::DANGER).SetClickCallback([this] {
        AskBeforeDeleting();
    });
    BuildPlayer(content->Child("Player"), Translate(object, "Settings/Account/Safe"));
}

/// Whoever comes next is asked anew, and nothing can be done before somebody is there.
void AccountPanelUI::OnSignOutClicked() {
    gameManager.playerPrefsManager->prefs.DeleteKey(AgeSliderUI::KeyOfAge(gameManager));
    // Listens before LogOut() is called, so that an answer that comes quickly is not missed. The
    // next account's details are the sign that somebody new is there.
    signOut = gameManager.backendService->onAccountDetailsReceived.Subscribe([this](const DataWrapper&) {
        gameManager.lobbyUIManager->PopAllUI();  // they show what somebody else has
        gameManager.dialogManager->HideContactingServerDialog(SIGN_OUT_SPINNER);
        CloseSettings();
    });
    // After 15 seconds only the spinner goes. The subscription stays, so a later answer still
    // closes the other pages and the settings while this page exists.
    WaitForSomebody(SIGN_OUT_SPINNER, 15);
    gameManager.backendService->LogOut();
}

void AccountPanelUI::OnRetryClicked() {
    // Shown under the sign-in name because the handler in OnCreated() takes that one down on the
    // next change of state; otherwise it goes after 5 seconds.
    WaitForSomebody(SIGN_IN_SPINNER, 5);
    gameManager.firebaseManager->TryNow();
}

/// Without an answer the player can go on as well: somebody is signed in as soon as there is one.
void AccountPanelUI::WaitForSomebody(const char* spinner, double patience) {
    gameManager.dialogManager->ShowContactingServerDialog(spinner);
    // Ends an earlier wait, which would hide the new spinner too soon: after a retry at 0 and
    // another at 3 seconds, the first would take it down at 5 instead of 8.
    waiting.Stop();
    Start(StopWaiting(spinner, patience), waiting);
}

// The pointer is kept across the wait, so the name has to live on; both callers pass constants.
Routine AccountPanelUI::StopWaiting(const char* spinner, double patience) {
    co_await Seconds(patience);
    gameManager.dialogManager->HideContactingServerDialog(spinner);
}

void AccountPanelUI::AskBeforeDeleting() {
    // The answer may come when this page is gone, so the callback holds on to the GameManager and
    // not to the page. Cancelling has an empty callback.
    gameManager.dialogManager->ShowTwoButton(
        Translate(object, "Settings/Account/DeleteTitle"), Translate(object, "Settings/Account/DeleteQuestion"),
        Translate(object, "Settings/Account/Delete"),
        [&hub = gameManager] {
            hub.playerPrefsManager->prefs.DeleteKey(AgeSliderUI::KeyOfAge(hub));  // whoever comes next is asked
            hub.firebaseManager->DeleteUser({});
        },
        Translate(object, "Generic/Cancel"), {});
}

void BuildAccountPage(SceneObject& page) {
    page.Add<AccountPanelUI>();
}

}  // namespace zandrel
