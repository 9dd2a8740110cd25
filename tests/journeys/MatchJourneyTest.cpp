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

TEST_F(MatchJourney, WhoIsOutWatchesTheEndAndPlaysAgain) {
    Click("Play");
    Await("Watch", 300);
    Run(1);
    TakePicture("out");
    Click("Watch");
    Run(3);
    TakePicture("watching");
    Await("The match is over", 300);
    TakePicture("over");
    Click("Play");
    Run(5);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
    EXPECT_FALSE(Sees("Play"));
}

TEST_F(MatchJourney, EscapeAsksBeforeItLeaves) {
    Click("Play");
    Run(5);
    Press(Key::ESCAPE);
    Press(Key::ESCAPE);
    Run(0.5);
    EXPECT_FALSE(Sees("Leaving already?"));
    Press(Key::ESCAPE);
    Run(0.5);
    TakePicture("leaving");
    Click("Lobby");
    Run(0.5);
    EXPECT_TRUE(Sees("Play"));
    EXPECT_EQ(client.hub->gameState, GameState::LOBBY);
}

}  // namespace
}  // namespace zandrel
