#include "Journey.h"

namespace zandrel {
namespace {

using ReadmeJourney = Journey;

// docs/testing.md tells how these pictures come into the README.
TEST_F(ReadmeJourney, ShowsTheGameToWhoFindsIt) {
    TakePicture("readme-home");
    Click("Play");
    Await("Watch", 300);
    Click("Watch");
    Run(13);
    TakePicture("readme-match");
}

}  // namespace
}  // namespace zandrel
