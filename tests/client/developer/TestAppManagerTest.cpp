/*
 * Checks the developers' screen that calls backend functions by hand. The first test builds
 * payloads directly from the table of functions. The others run the screen on a client's services:
 * they fill its fields, call its click handlers and wait until its status and result texts change.
 * Since answers come later, each step has to wait for the one before, above all for the sign-in.
 */
#include <gtest/gtest.h>

#include "accounts/FirebaseUserInfo.h"
#include "client/Friends.h"
#include "client/developer/BackendFunctions.h"
#include "client/developer/TestAppManager.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {
namespace {

// Looks a function up by its exact label, asterisk included. An unknown label throws, so a renamed
// function fails the test by name. The result refers into the table itself, which must outlive the
// call.
const BackendFunction& Find(std::string_view label) {
    for (const BackendFunction& function : AllBackendFunctions()) {
        if (function.label == label) return function;
    }
    throw std::out_of_range(std::string(label));
}

TEST(BackendFunctionsTest, PayloadsHoldTheCallerAndTheFreeArgument) {
    // The payloads are compared as dumped text, so the order of the keys counts too.
    const FirebaseUserInfo user{.userID = "me", .userName = "Mira"};
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"UpgradeObject*", "", "{}"},
        {"UpgradeObject*", "8", R"({"ObjectType":8})"},
        {"ClaimInboxItem*", "x\"y", R"({"itemID":"x\"y"})"},
        {"AdminUpdate AllItems", "", R"({"password":"grant","userID":"me"})"},
        {"AdminCopyUser*", "you", R"({"userIDTo":"me","userIDFrom":"you","password":"admin"})"},
        {"GetZaroLeaderboardRanks", "", R"({"characterID":8})"},
    };
    for (const auto& [label, other, payload] : cases)
        EXPECT_EQ(Find(label).payload({user, other, "admin", "grant"}).dump(), payload) << label;
    EXPECT_EQ(AllBackendFunctions().size(), 19U);
}

/// In the scene of a client, whose services it shares.
struct TestAppManagerTest : testing::Test, Friends {
    template <class Condition>
    bool Becomes(Condition condition) {
        return Until(condition, 30);
    }
    std::string Result() const { return app.resultText->GetText(); }
    std::string Reply() const { return app.responseDataText->GetText(); }

    Friend machine{*this};
    // Needs the scene and the services of the machine, which must therefore be declared before it.
    TestAppManager& app =
        machine.scene.Create("Screen").Add<Canvas>().object.Child("Functions").Add<TestAppManager>(machine.services);
};

TEST_F(TestAppManagerTest, WhoComesAndGoesIsShownAndFunctionsAnswer) {
    ASSERT_TRUE(Becomes([&] { return app.firebaseStatusText->GetText() != "Initializing..."; }));
    app.SignInAnonymouslyClick();
    ASSERT_TRUE(Becomes([&] { return app.loggedInUserStatusText->GetText() == "Anonymous"; }));
    EXPECT_EQ(app.firebaseStatusText->GetText(), "zandrel-staging");
    ASSERT_TRUE(Becomes([&] { return Result() == "success"; })) << Reply();

    app.CallFunction(Find("RequestOpenChest"));
    // The call itself sets this text, before any answer. A wait that follows can thus not be
    // satisfied by the result of an earlier call.
    EXPECT_EQ(Result(), "Waiting...");
    // Either outcome will do here; only an answer is required.
    ASSERT_TRUE(Becomes([&] { return Result() != "Waiting..."; }));
    app.CallFunction(Find("SetProfileSettings"));
    ASSERT_TRUE(Becomes([&] { return Result() == "success"; })) << Reply();

    app.emailInputField->SetText("mira@example.org");
    app.passwordInputField->SetText("of-this-test-only");
    app.userNameField->SetText("MiraOfTest");
    app.LinkEmailToAnonymousClick();
    ASSERT_TRUE(Becomes([&] { return app.loggedInUserStatusText->GetText() == "Unverified"; })) << Result() << Reply();
    // The address has 16 characters; whatever the text adds after it is ignored.
    EXPECT_EQ(app.loggedInEmailAddressText->GetText().substr(0, 16), "mira@example.org");

    app.passwordInputField->SetText("wrong");
    app.SignInWithEmailClick();
    EXPECT_TRUE(Becomes([&] { return Result() == "ERROR"; }));
    // The password was used for linking, but must not turn up in the log.
    EXPECT_EQ(machine.logger.Text().find("of-this-test-only"), std::string::npos);
}

TEST_F(TestAppManagerTest, OnlyTheLatestQuestionIsAnswered) {
    app.SignInAnonymouslyClick();
    ASSERT_TRUE(Becomes([&] { return Result() == "success"; })) << Reply();
    app.LoadUserData();
    // Asked at once, while the user data are still on their way. The ERROR below must belong to
    // this call.
    app.CallFunction(Find("PurchaseItem*"));
    ASSERT_TRUE(Becomes([&] { return Result() != "Waiting..."; }));
    EXPECT_EQ(Result(), "ERROR") << Reply();
}

TEST_F(TestAppManagerTest, UserDataThatAreNoObjectAreNotSent) {
    // Nothing, an array, a broken object and a bare number: the array and the number are valid
    // JSON and must be refused all the same.
    for (const char* text : {"", "[1]", "{\"newsVersion\": ", "7"}) {
        app.userDataInputField->SetText(text);
        app.SaveUserData();
        // A request that had started would read "Waiting..." here, as it does for the object
        // below.
        EXPECT_EQ(Result(), "") << text;
    }
    app.userDataInputField->SetText("{\"newsVersion\": 2}");
    app.SaveUserData();
    EXPECT_EQ(Result(), "Waiting...");
}

}  // namespace
}  // namespace zandrel
