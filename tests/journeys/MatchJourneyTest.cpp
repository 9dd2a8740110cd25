#include "Journey.h"

namespace zandrel {
namespace {

struct MatchJourney : Journey {};

TEST_F(MatchJourney, ANewPlayerWalksAmongBots) {
    TakePicture("start");
    Click("Play");
    Run(5);
    TakePicture("waiting");
    Hold(Key::RIGHT, 2);
    TakePicture("walked");
    Run(70);
    TakePicture("playing");
    SetScreen(844, 390);
    TakePicture("playing");
}

TEST_F(MatchJourney, WhoIsOutGoesBackAndPlaysAgain) {
    Click("Play");
    Await("Lobby", 300);
    TakePicture("out");
    Await("The match is over", 300);
    TakePicture("over");
    Click("Play");
    Run(5);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
    EXPECT_FALSE(Sees("Play"));
}

}  // namespace
}  // namespace zandrel
