/*
 * Drives a plain screen for trying out accounts and backend functions by hand. OnCreated builds it
 * and makes the FirebaseManager, but initialization waits in OnFrame until an address for the
 * functions is known or the time is up. Each request first calls Wait, which counts up the
 * question number, and then passes a callback that remembers this number, so that late replies can
 * be told apart. Changes of the signed-in user arrive separately through HandleAuthStateChanged,
 * which refreshes the user's lines and loads the data of a new user.
 */
#include "client/developer/TestAppManager.h"

#include <cstdlib>

#include "accounts/FirebaseManager.h"
#include "accounts/IAccountNotices.h"
#include "client/app/ClientServices.h"
#include "client/app/LumoLocalization.h"
#include "client/developer/BackendFunctions.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

using Json = DataWrapper::Json;

// Also serves as a mark: the account callbacks and HandleAuthStateChanged compare the result text
// with it to see whether an answer is still awaited.
constexpr const char* WAITING = "Waiting...";
constexpr Color GOOD = Hsv(style::GREEN, 0.5, 1);
constexpr Color BAD = Hsv(style::RED, 0.5, 1);

std::string FromEnvironment(const char* name) {
    const char* value = std::getenv(name);
    // getenv gives null for a variable that is not set, and a string must not be made from null.
    return value ? value : "";
}

}  // namespace

/// There are no dialogs here.
class TestAppManager::Notices final : public IAccountNotices {
public:
    explicit Notices(TestAppManager& owner) : app(owner) {}

    std::string Text(const char* id) const override { return Translate(app.object, id); }
    void ShowServerError(const DataWrapper& reply) override { app.ShowReply(reply); }
    void ShowLoadError(std::function<void()> /*again*/) override { app.Note("the account cannot be read", BAD); }
    void ShowSignedOut(const FirebaseUserInfo& /*user*/) override { app.Note("the session has ended", BAD); }
    // Nobody can be asked here, so the answer is no, given at once and before this call returns.
    void AskWhetherHostMoved(std::function<void(bool)> answered) override { answered(false); }
    void CheckInternetAndCreatePopup() override {}

private:
    TestAppManager& app;
};

// Notices only stores the reference, so it may be made while this object is still under
// construction.
TestAppManager::TestAppManager(ClientServices& clientServices)
    : services(clientServices), notices(std::make_unique<Notices>(*this)) {
    scene.System<LumoLocalization>().Open(services.resources, services.device);
}

// Defaulted here, where Notices is a complete type, as deleting it through a unique_ptr requires.
TestAppManager::~TestAppManager() = default;

void TestAppManager::OnCreated() {
    constexpr double LONGEST_SEARCH = 6;  // for the backend of this machine
    // Has to come first, since the status text below is used right away.
    Build();
    firebaseStatusText->SetText("Initializing...");
    // A value above 0 means that the start is still pending; OnFrame goes by that. Real time is
    // used for the limit.
    latestStart = scene.time.realNow + LONGEST_SEARCH;
    firebaseManager =
        std::make_unique<FirebaseManager>(FirebaseManager::Surroundings{.arrivals = scene.arrivals,
                                                                        .http = services.http,
                                                                        .clock = scene.clock,
                                                                        .logger = scene.logger,
                                                                        .addresses = services.addresses,
                                                                        .notices = *notices,
                                                                        .folder = services.profileFolder});
    authChanges = firebaseManager->OnAuthStateChanged.Subscribe(
        [this](const FirebaseUserInfo* user) { HandleAuthStateChanged(user); });
}

void TestAppManager::OnFrame() {
    if (latestStart > 0) FinishInitialization();
}

void TestAppManager::FinishInitialization() {
    const bool isFound = !services.addresses.functions.empty();
    // An address found after 2 seconds starts the client on the next frame. Without one, the
    // frames pass here until the 6 seconds are over.
    if (!isFound && scene.time.realNow < latestStart) return;
    // Cleared before the rest, so that the start is made once, whether it succeeds or not.
    latestStart = 0;
    if (isFound) firebaseManager->InitializeFirebase();
    // Read in both cases: an empty project is how a failed or skipped start shows itself.
    const std::string& project = firebaseManager->ProjectID();
    firebaseStatusText->SetText(project.empty() ? "Could not initialize" : project);
}

// --- Accounts --------------------------------------------------------------------------------------------------------

void TestAppManager::SignInAnonymouslyClick() {
    // Wait has to come before the callback is made, here and in the requests below. The callback
    // copies the question number, and with the older one its own reply would pass for a late one.
    Wait("sign in as a guest");
    firebaseManager->SignInAnonymously("", GenericAuthCallback());
}

void TestAppManager::SignInWithEmailClick() {
    Wait("sign in");
    firebaseManager->SignInWithEmail(emailInputField->GetText(), passwordInputField->GetText(), GenericAuthCallback());
}

void TestAppManager::CreateWithEmailClick() {
    Wait("create an account");
    firebaseManager->CreateUserWithEmail(
        emailInputField->GetText(), passwordInputField->GetText(),
        {.userName = userNameField->GetText(), .isEmailSubscriber = emailSubscriberToggle->IsOn()},
        GenericAuthCallback());
}

void TestAppManager::LinkEmailToAnonymousClick() {
    Wait("link the e-mail");
    firebaseManager->LinkEmailToAnonymousAccountWithValidation(
        emailInputField->GetText(), passwordInputField->GetText(),
        {.userName = userNameField->GetText(), .isEmailSubscriber = emailSubscriberToggle->IsOn()},
        GenericAuthCallback());
}

void TestAppManager::SendPasswordResetEmailClick() {
    Wait("send a new password");
    firebaseManager->SendPasswordResetEmail(emailInputField->GetText(), GenericAuthCallback());
}

void TestAppManager::SignOutClick() {
    Wait("sign out");
    // No callback is given here. The waiting text is cleared by HandleAuthStateChanged when the
    // change of user arrives.
    firebaseManager->LogOut();
}

void TestAppManager::SaveUserData() {
    // With exceptions turned off, broken text gives a discarded value. That is no object either,
    // so the one check below catches both bad syntax and valid JSON such as a list.
    const Json data = Json::parse(userDataInputField->GetText(), nullptr, false);
    // Returns before Wait, so a refused input neither counts as a question nor disturbs the result
    // on show.
    if (!data.is_object()) return Note("the user data are no JSON object", BAD);
    Wait("SaveUserData");
    for (const auto& [key, value] : data.items())
        scene.logger.Info("Saving {0} {1}", key, value.dump());
    firebaseManager->CallFunction("SaveUserData", data, GenericFunctionCallback());
}

void TestAppManager::LoadUserData() {
    Wait("LoadUserData");
    responseDataText->SetText("...");
    firebaseManager->CallFunction(
        "LoadUserData", {},
        [this, show = GenericFunctionCallback()](const std::string& result, const DataWrapper& data) {
            // The common callback shows the reply first. Then the name is taken from the same
            // data, empty if it is missing, and the user's lines are written again with it.
            show(result, data);
            userName = data.GetStringOrDefault("userName", "").value_or("");
            ShowUser(firebaseManager->LoggedInUser());
        });
}

void TestAppManager::HandleAuthStateChanged(const FirebaseUserInfo* user) {
    scene.logger.Info("HandleAuthStateChanged, before: {0}", loggedInUserIDText->GetText());
    // Only the waiting mark is cleared; a result that is already shown stays.
    if (resultText->GetText() == WAITING) resultText->SetText("");
    const std::string userID = user ? user->userID : "";
    // Stores the new ID and compares the one before it. Going from "" to "a1" counts as another
    // user, while a second notice for "a1" does not and so causes no second load. Signing out
    // counts as a change to "".
    const bool isOther = std::exchange(lastUserIDLoaded, userID) != userID;
    if (isOther) userName.clear();
    ShowUser(user);
    // The name was cleared for the new user and returns with this reply. Loading also raises the
    // question number, so a sign-in that reports success later does not overwrite its result.
    if (user && isOther) LoadUserData();
}

void TestAppManager::ShowUser(const FirebaseUserInfo* user) const {
    if (user) {
        loggedInEmailAddressText->SetText(Format("{0} ({1})", user->email, userName));
        loggedInUserIDText->SetText(user->userID);
        const char* registered = user->isEmailVerified ? "Verified" : "Unverified";
        loggedInUserStatusText->SetText(user->isAnonymous ? "Anonymous" : registered);
    } else {
        loggedInEmailAddressText->SetText("Logged Out");
        loggedInUserIDText->SetText("");
        loggedInUserStatusText->SetText("");
    }
}

// --- Functions -------------------------------------------------------------------------------------------------------

void TestAppManager::CallFunction(const BackendFunction& function) {
    Wait(function.label);
    const FirebaseUserInfo* signedIn = firebaseManager->LoggedInUser();
    // A copy, because the name is filled in from here. With nobody signed in, the function gets a
    // blank user.
    FirebaseUserInfo user = signedIn ? *signedIn : FirebaseUserInfo();
    user.userName = userName;
    Json payload;
    // A function without a payload builder is called with a null JSON value.
    if (function.payload) {
        payload = function.payload({user, otherInputField->GetText(), FromEnvironment("ZANDREL_ADMIN_PASSWORD"),
                                    FromEnvironment("ZANDREL_GRANT_PASSWORD")});
    }
    if (function.isRaw) {
        // Raw calls take finished text. Invalid UTF-8, which may come from the input field, is
        // replaced while writing, where the default would throw.
        firebaseManager->CallHTTPFunction(function.name, payload.dump(-1, ' ', false, Json::error_handler_t::replace),
                                          GenericFunctionCallback());
    } else {
        firebaseManager->CallFunction(function.name, std::move(payload), GenericFunctionCallback());
    }
}

/// A reply that comes after the next question is only noted.
FirebaseManagerFunctionCallback TestAppManager::GenericFunctionCallback() {
    return [this, asked = question](const std::string& result, const DataWrapper& data) {
        // If question 3 is followed by question 4, the reply to 3 finds 3 != 4 and leaves the
        // result and its duration alone.
        if (asked != question) return Note("an earlier question: " + result, style::FAINT_TEXT);
        ShowReply(data);
        ShowResult(result);
    };
}

/// Who comes and goes is shown elsewhere.
FirebaseManagerFunctionCallback TestAppManager::GenericAuthCallback() {
    return [this, asked = question](const std::string& result, const DataWrapper& data) {
        const bool isError = result == RESULT_ERROR;
        if (isError) {
            scene.logger.Error("TestAppManager {0}", data.AsJSONString());
            ShowReply(data);
        }
        // Errors are shown even when they come late. A success is shown only if no newer question
        // was asked and the waiting text still stands, since the change of user may have cleared
        // it already.
        if (isError || (asked == question && resultText->GetText() == WAITING)) ShowResult(result);
    };
}

void TestAppManager::Wait(std::string_view forWhat) {
    // From here on, callbacks made earlier no longer match, which turns their replies into late
    // ones.
    ++question;
    askedAt = scene.time.realNow;
    resultText->SetText(WAITING);
    resultText->color = style::FAINT_TEXT;
    durationText->SetText("");
    Note(forWhat, style::TEXT);
}

void TestAppManager::ShowResult(const std::string& result) {
    const Color color = result == RESULT_ERROR ? BAD : GOOD;
    resultText->SetText(result);
    resultText->color = color;
    // Counted in real seconds since the latest Wait: 0.25 becomes "250 ms".
    durationText->SetText(Format("{0:.0f} ms", (scene.time.realNow - askedAt) * 1000));
    Note(result, color);
}

}  // namespace zandrel
