/*
 * Walks through the account pages as a player would, by clicking, writing and reading words,
 * against a backend that runs within the test. Its answers need real time, so the tests wait for
 * words or states with Until and Appears, while Run alone serves for movements on the screen.
 * Pictures of the pages are taken on the way. Each test begins as a new guest and waits for the
 * user's data before it opens anything.
 */
#include "Journey.h"
#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/NicknamePanel.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/settings/ReportPlayerUI.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/DialogManager.h"

namespace zandrel {
namespace {

/// With a backend of its own, whose answers take the time they take.
struct AccountJourney : Journey {
    AccountJourney() {
        client.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    }

    template <class Condition>
    bool Until(Condition condition) {
        // Each round sleeps 5 real milliseconds, in which the backend can work, and then runs the
        // client for one frame, in which it can take up the answer.
        return WaitUntil(condition, [this] {
            usleep(5000);
            Run(1.0 / 60);
        });
    }
    bool Appears(std::string_view words) {
        return Until([&] { return Sees(words); });
    }
    // A failed ASSERT leaves just this function, not the test that called it, so later failures
    // may stem from here.
    void OpenAccountPage() {
        ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
        ShowSettingsDialog(*client.hub, SettingsUIState::Account);
        Run(0.5);
    }
    // Takes the page as it is and again on a small, wide screen. It ends at 1280 by 720, whatever
    // the size was before, and each change gets a moment to be laid out.
    void TakePictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        Run(0.1);
        TakePicture(name);
        SetScreen(1280, 720);
        Run(0.1);
    }

    // The chest has to be opened and put away to the end, since its dialogs would cover whatever
    // the test does next.
    void TakeTheGift() {
        ASSERT_TRUE(Appears("Thank you for registering. Here is a legendary chest."));
        Run(0.5);
        TakePictures("account-gift");
        Click("OK");
        Run(0.5);
        Click("Open");
        Run(2);
        Click("Skip");
        Run(1);
        Click("Next");
        Run(1);
        Click("Done");
        Run(0.5);
    }

    SharedRecordingLogger logger;
    const SystemClock clock;
    // Port 0 lets the system choose, so the address is known only once the backend is built; the
    // constructor's body, which asks for it, runs after that. The clock and the logger stand
    // before it because it is built with them.
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
};

TEST_F(AccountJourney, AGuestRegistersSignsOutAndComesBack) {
    OpenAccountPage();
    TakePictures("account-guest");
    Click("New account");
    Run(0.5);
    // The slider hasn't been touched yet, so the page must ask for it and not go on.
    Click("Next");
    Run(0.1);
    EXPECT_TRUE(Sees("Move the slider to your age."));
    TakePictures("account-age");
    SayHowOld();
    Click("Next");
    Run(0.5);
    Write("Your name", "Mira");
    // Has an @ but no dot behind it, and must be refused; the name written before it stays for the
    // next attempt.
    Write("Email address", "mira@court");
    Click("Create account");
    Run(0.2);
    EXPECT_TRUE(Sees("That is not an email address."));
    TakePictures("account-register");
    Write("Email address", "mira@court.example");
    Write("Password", "a long word");
    Click("Create account");
    TakeTheGift();

    OpenAccountPage();
    EXPECT_TRUE(Sees("Signed in as"));
    EXPECT_TRUE(Sees("Mira"));
    TakePictures("account-member");
    Click("Sign out");
    ASSERT_TRUE(Until([this] { return !client.hub->dialogManager->IsDialogShowing(); }));
    OpenAccountPage();
    EXPECT_TRUE(Sees("Playing as a guest"));
    Click("Sign in");
    Run(0.5);
    TakePictures("account-sign-in");
    Write("Email or name", "mira@court.example");
    // Tried first, so that the right password is also shown to work after a failure in the same
    // dialog.
    Write("Password", "another word");
    Press(Key::RETURN);
    ASSERT_TRUE(Appears("That password is wrong."));
    Run(0.5);
    TakePicture("account-wrong-password");
    Write("Password", "a long word");
    Press(Key::RETURN);
    ASSERT_TRUE(Until([this] { return !client.hub->dialogManager->IsDialogShowing(); }));
    OpenAccountPage();
    EXPECT_TRUE(Sees("Signed in as"));
}

TEST_F(AccountJourney, ANameThatIsTakenHasOthersBesideIt) {
    ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
    ShowNicknameDialog(*client.hub);
    Run(0.5);
    TakePicture("nickname");
    Write("Your name", "DemoMode");
    Click("Use this name");
    ASSERT_TRUE(Appears("Still free:"));
    Run(0.5);
    TakePictures("nickname-taken");
    // Choosing a free name only puts it forward; it takes a second click on the button to claim
    // it.
    Click("Player2");
    Click("Use this name");
    EXPECT_TRUE(Until([this] { return client.hub->backendService->GetUserName() == "Player2"; }));
    EXPECT_TRUE(Until([this] { return !client.hub->dialogManager->IsDialogShowing(); }));
}

TEST_F(AccountJourney, WhoHasANameSpeaksAndIsHeard) {
    ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
    // Sets the age directly, so that the dialogs needn't ask for it.
    client.hub->playerPrefsManager->prefs.SetInt(AgeSliderUI::KeyOfAge(*client.hub), 20);
    bool hasName = false;
    client.hub->backendService->SetUserName("Mira", [&](const DataWrapper&) { hasName = true; });
    ASSERT_TRUE(Until([&] { return hasName; }));
    int id = 100;
    // Players as they would be known from a match, without playing one. The names cover plain
    // letters, Cyrillic and underscores, and the backend knows none of their IDs.
    for (const char* name : {"Kofi", "Юлия", "xX_Doom_Xx"}) {
        SharedPlayerDataEvent player;
        player.userName = name;
        player.userID = std::string("id of ") + name;
        client.hub->metagameManager->SetSharedPlayerData(++id, player);
    }

    ShowSettingsDialog(*client.hub, SettingsUIState::Report);
    Run(0.5);
    // The ID must be the one made up in the loop above, or nobody in the list would be shown as
    // muted.
    client.hub->people->mutedPlayers->Set("id of Kofi", "Kofi", true);
    Run(0.2);
    TakePictures("settings-report");
    ShowReportDialog(*client.hub, "Kofi");
    Run(0.5);
    Click("Cheating");
    Run(0.3);
    TakePictures("report");
    Click("Send the report");
    ASSERT_TRUE(Appears("Nobody here has that name.")) << "there is no such account";
    // One press closes the answer, the next the report; the settings stay open for the pages that
    // follow.
    for (int dialog = 0; dialog < 2; ++dialog) {
        Press(Key::ESCAPE);
        Run(0.5);
    }
    Click("Social");
    Run(0.3);
    TakePictures("settings-social");
    Click("Feedback");
    Run(0.3);
    // Sent while still empty, which must be refused; a single answer is then enough.
    Click("Send");
    Run(0.1);
    EXPECT_TRUE(Sees("Choose an answer, or write a word."));
    Click("Yes");
    TakePictures("settings-feedback");
    Click("Send");
    EXPECT_TRUE(Appears("Thank you!"));
}

}  // namespace
}  // namespace zandrel
