#include "Journey.h"

namespace zandrel {
namespace {

using ReadmeJourney = Journey;

// docs/testing.md tells how these pictures come into the README.
TEST_F(ReadmeJourney, ShowsTheGameToWhoFindsIt) {
    TakePicture("readme-home");
    Click("Play");
    Await("Watch", 300);
    Run(2);
    Click("Watch");
    Run(16.84);  // until two of them meet
    TakePicture("readme-match");
}

}  // namespace
}  // namespace zandrel
