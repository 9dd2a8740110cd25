#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>

#include "accounts/BackendAnswer.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class FirebaseManager;
class ScrollView;
class Text;
class TextField;
class Toggle;
struct BackendFunction;
struct ClientServices;
struct FirebaseUserInfo;

/// Tries out the backend without the game: a button for each thing that an account can do, and for each function. It
/// stands on a canvas of its own.
class TestAppManager final : public Component {
public:
    explicit TestAppManager(ClientServices& clientServices);
    ~TestAppManager() override;

    // What the buttons do.

    void SignInAnonymouslyClick();
    void SignInWithEmailClick();
    void CreateWithEmailClick();
    void LinkEmailToAnonymousClick();
    void SendPasswordResetEmailClick();
    void SignOutClick();
    /// What is no JSON object is not sent.
    void SaveUserData();
    void LoadUserData();
    void CallFunction(const BackendFunction& function);

    // Laid out by `Build`.
    TextField* emailInputField = nullptr;
    TextField* passwordInputField = nullptr;
    TextField* userNameField = nullptr;
    TextField* otherInputField = nullptr;  // the free argument of some functions
    TextField* userDataInputField = nullptr;
    Toggle* emailSubscriberToggle = nullptr;
    Text* loggedInEmailAddressText = nullptr;
    Text* loggedInUserIDText = nullptr;
    Text* loggedInUserStatusText = nullptr;
    Text* firebaseStatusText = nullptr;
    Text* resultText = nullptr;
    Text* responseDataText = nullptr;

    void OnCreated() override;
    void OnFrame() override;

private:
    class Notices;

    void Build();
    void BuildForm();
    void BuildAccountButtons();
    void BuildFunctionButtons();
    void BuildReply();
    TextField& AddField(const char* name, float top);
    void AddActionButton(const Rectangle& place, std::string_view label, std::function<void()> action);

    void FinishInitialization();
    void HandleAuthStateChanged(const FirebaseUserInfo* user);
    void ShowUser(const FirebaseUserInfo* user) const;
    void Wait(std::string_view forWhat);
    void ShowReply(const DataWrapper& data);
    void ShowResult(const std::string& result);
    void Note(std::string_view line, const Color& color);
    FirebaseManagerFunctionCallback GenericFunctionCallback();
    FirebaseManagerFunctionCallback GenericAuthCallback();

    ClientServices& services;
    std::unique_ptr<Notices> notices;
    std::unique_ptr<FirebaseManager> firebaseManager;
    double latestStart = 0;  // of the backend; 0 once it is known
    std::string lastUserIDLoaded;
    std::string userName;  // of that account
    int question = 0;      // the latest one
    double askedAt = 0;
    Text* durationText = nullptr;
    SceneObject* log = nullptr;
    std::deque<SceneObject*> logLines;
    Subscription authChanges;
};

}  // namespace zandrel
