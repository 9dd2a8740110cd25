/*
 * Clicks through a screen of backend functions against a backend that runs within the test. The
 * fixture points the client's services at that backend and builds the screen by hand, and
 * ClickAndWait follows each request until the result text has changed. A guest signs in, loads
 * data and is refused a reset.
 */
#include "Journey.h"
#include "SharedRecordingLogger.h"
#include "WaitUntil.h"
#include "backend/Backend.h"
#include "client/developer/TestAppManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// A developer asks the backend without the game, which lies below.
struct BackendJourney : Journey {
    BackendJourney() {
        client.services.addresses = ServiceAddresses::OnOneServer(backend.Address(), "zandrel-staging");
        auto& screen = client.scene.Create("Screen").Add<Canvas>();
        screen.SetLayer("Interface");
        screen.SetOrder(100);
        app = &screen.object.Child("Functions").Add<TestAppManager>(client.services);
    }
    void ClickAndWait(const char* button) {
        Click(button);
        EXPECT_TRUE(WaitUntil([this] { return app->resultText->GetText() != "Waiting..."; },
                              [this] {
                                  // Real time has to pass for the backend to answer, while the
                                  // client advances by one frame to take the answer in.
                                  usleep(5000);
                                  Run(1.0 / 60);
                              }));
    }

    // The backend is built from the logger and the clock, so both stand before it: members are
    // built in this order and destroyed in reverse.
    SharedRecordingLogger logger;
    const SystemClock clock;
    Backend backend{{.resources = BUILD_FOLDER "/data/Resources", .port = 0, .takesFreePorts = true}, clock, logger};
    TestAppManager* app = nullptr;
};

TEST_F(BackendJourney, AGuestTriesOutFunctions) {
    Run(0.5);
    ClickAndWait("Guest");
    ClickAndWait("Load data");
    TakePicture("backend-account");
    ClickAndWait("ResetUser");
    EXPECT_EQ(app->resultText->GetText(), "ERROR") << "not even with a password is this for everybody";
    TakePicture("backend-refusal");
}

}  // namespace
}  // namespace zandrel
