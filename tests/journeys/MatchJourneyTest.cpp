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

}  // namespace
}  // namespace zandrel
