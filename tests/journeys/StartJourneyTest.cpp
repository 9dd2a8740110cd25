/*
 * Starts the client against a server that does not answer, and follows the player from the notice
 * to a match offline. The fallback is replaced before the restart, so that "Play offline" turns
 * the services back to the local backend. In between, the notice is pictured on several screens.
 */
#include "Journey.h"
#include "client/startup/StartupManager.h"

namespace zandrel {
namespace {

using StartJourney = Journey;

TEST_F(StartJourney, WithoutTheServerThePlayerGoesOnAlone) {
    client.services.isBackendRemote = true;
    client.services.addresses = ServiceAddresses::OnOneServer("http://localhost:1", "zandrel-staging");
    auto& startup = client.scene.System<StartupManager>();
    startup.useLocalBackend = [this] {
        client.services.isBackendRemote = false;
        client.services.addresses = {};
    };
    startup.Restart(true);
    TakePicture("starting");
    Await("Play offline");
    TakePicture("no-server");
    SetScreen(844, 390);
    Run(0.2);
    TakePicture("no-server");
    SetScreen(667, 375);
    client.scene.screen.covered = {.left = 47, .right = 47, .bottom = 21};
    Run(0.2);
    TakePicture("no-server-above-a-bar");
    SetScreen(1280, 720);
    Run(0.2);
    Click("Play offline");
    ASSERT_TRUE(client.RunUntil([&] { return !startup.loadingScreenManager.IsShown(); }, 20));
    // Taken anew from the scene, as the restart may have left another one in charge than the
    // client knew.
    client.hub = &GameManager::Of(client.scene);
    Click("Play");
    Run(6);
    EXPECT_EQ(client.hub->gameState, GameState::OFFLINE_WAITING_FOR_PLAYERS);
}

}  // namespace
}  // namespace zandrel
