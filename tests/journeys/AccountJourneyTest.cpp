#include "Journey.h"
#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "accounts/DrovanBackendService.h"
#include "backend/Backend.h"
#include "client/account/NicknamePanel.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Slider.h"

namespace zandrel {
namespace {

/// With a backend of its own, whose answers take the time they take.
struct AccountJourney : Journey {
    AccountJourney() {
        client.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
    }

    template <class Condition>
    bool Until(Condition condition) {
        return WaitUntil(condition, [this] {
            usleep(5000);
            Run(1.0 / 60);
        });
    }
    bool Appears(std::string_view words) {
        return Until([&] { return Sees(words); });
    }
    void OpenAccountPage() {
        ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
        ShowSettingsDialog(*client.hub, SettingsUIState::Account);
        Run(0.5);
    }
    void TakePictures(const std::string& name) {
        TakePicture(name);
        SetScreen(844, 390);
        Run(0.1);
        TakePicture(name);
        SetScreen(1280, 720);
        Run(0.1);
    }
    /// The slider is drawn to about a third.
    void SayHowOld() {
        const auto* slider = client.hub->dialogManager->object.FindBelow<Slider>(SceneObject::Finding::ACTIVE);
        ASSERT_TRUE(slider);
        ClickAt(PlaceOf(slider->object));
        Run(0.1);
    }

    /// Waits until the player is done with the settings.
    void TakeTheGift() {
        Press(Key::ESCAPE);
        ASSERT_TRUE(Appears("Thank you for registering. Here is a legendary chest."));
        Run(0.5);
        TakePictures("account-gift");
        Click("OK");
        Run(0.5);
        Click("Open");
        Run(2);
        Click("Skip");
        Run(1);
        Click("Done");
        Run(0.5);
    }

    SharedRecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
};

TEST_F(AccountJourney, AGuestRegistersSignsOutAndComesBack) {
    OpenAccountPage();
    TakePictures("account-guest");
    Click("New account");
    Run(0.5);
    Click("Next");
    Run(0.1);
    EXPECT_TRUE(Sees("Move the slider to your age."));
    TakePictures("account-age");
    SayHowOld();
    Click("Next");
    Run(0.5);
    Write("Your name", "Mira");
    Write("Email address", "mira@court");
    Click("Create account");
    Run(0.2);
    EXPECT_TRUE(Sees("This is no email address."));
    TakePictures("account-register");
    Write("Email address", "mira@court.example");
    Write("Password", "a long word");
    Click("Create account");
    ASSERT_TRUE(Appears("Signed in as")) << client.logger.Text();
    EXPECT_TRUE(Appears("Mira"));
    Run(0.5);
    TakePictures("account-member");
    TakeTheGift();

    OpenAccountPage();
    Click("Sign out");
    ASSERT_TRUE(Appears("Playing as a guest"));
    ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
    Run(0.5);
    Click("Sign in");
    Run(0.5);
    TakePictures("account-sign-in");
    Write("E-mail or name", "mira@court.example");
    Write("Password", "another word");
    Press(Key::RETURN);
    ASSERT_TRUE(Appears("This is not the password."));
    Run(0.5);
    TakePicture("account-wrong-password");
    Write("Password", "a long word");
    Press(Key::RETURN);
    EXPECT_TRUE(Appears("Signed in as"));
}

TEST_F(AccountJourney, ANameThatIsTakenHasOthersBesideIt) {
    ASSERT_TRUE(Until([this] { return client.hub->backendService->IsUserDataLoaded(); }));
    ShowNicknameDialog(*client.hub);
    Run(0.5);
    TakePicture("nickname");
    Write("Your name", "DemoMode");
    Click("Take it");
    ASSERT_TRUE(Appears("Still free:"));
    Run(0.5);
    TakePictures("nickname-taken");
    Click("DemoMode2");
    Click("Take it");
    EXPECT_TRUE(Until([this] { return client.hub->backendService->GetUserName() == "DemoMode2"; }));
    EXPECT_TRUE(Until([this] { return !client.hub->dialogManager->IsDialogShowing(); }));
}

}  // namespace
}  // namespace zandrel
