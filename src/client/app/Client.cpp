/*
 * Starts the client through the scene's StartupManager, restarts it through the hub's, and puts
 * off single steps by way of the scene's arrivals.
 */
#include "client/app/Client.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/startup/StartupManager.h"
#include "core/Arrivals.h"
#include "engine/scene/Scene.h"

namespace zandrel {

GameManager& StartClient(Scene& scene, ClientServices& services) {
    return scene.System<StartupManager>().StartNow(services);
}

void RestartClient(GameManager& hub) {
    hub.startupManager.Restart(false);
}

void InNextFrame(GameManager& hub, std::function<void()> step) {
    // The step may outlive the hub, so it is held by a Ref that is checked before the step runs.
    hub.scene.arrivals.Add([client = Ref(&hub), step = std::move(step)] {
        if (client) step();
    });
}

}  // namespace zandrel
