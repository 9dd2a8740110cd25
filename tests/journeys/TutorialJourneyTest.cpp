#include "Journey.h"
#include "client/tutorial/TutorialManager.h"

namespace zandrel {
namespace {

/// Somebody's first match. They do what the guardian says, and nothing else.
struct TutorialJourney : Journey {
    void Begin() {
        TutorialManager::Of(*client.hub).PlayTutorial(TutorialManager::Of(*client.hub).GetFirstTutorialID());
        Await("You fall from the sky, as in every match.");
        Run(1);
    }
};

TEST_F(TutorialJourney, TheFirstStepsAreTakenWithKeysAndMouse) {
    Begin();
    TakePicture("tutorial-land");
    Await("Walk into the light!");
    Run(1);
    TakePicture("tutorial-walk");
    for (int step = 0; step < 10 && Sees("Walk into the light!"); ++step)
        Hold(Key::D, 0.5);
    Await("The light goes out soon. Dash into it!", 5);
    Run(1);
    TakePicture("tutorial-dash");
    Click("Skip");
    Await("Play", 5);
    EXPECT_FALSE(TutorialManager::Of(*client.hub).IsTutorialActive());
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

TEST_F(TutorialJourney, AFingerShowsWhatToDoOnAPhone) {
    SetScreen(844, 390);
    TouchAndDraw({400, 200}, {400, 200});
    LiftFinger({400, 200});
    Begin();
    TakePicture("tutorial-hold");
    Await("Walk into the light!");
    Run(2.6);
    TakePicture("tutorial-walk");
    client.hub->LeaveGame();
    Run(0.5);
    EXPECT_FALSE(TutorialManager::Of(*client.hub).IsTutorialActive());
}

}  // namespace
}  // namespace zandrel
