#include "client/app/Client.h"

#include "client/app/GameManager.h"
#include "client/startup/StartupManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

GameManager& StartClient(Scene& scene, ClientServices& services) {
    return scene.System<StartupManager>().StartNow(services);
}

void RestartClient(GameManager& hub) {
    hub.startupManager.Restart(false);
}

}  // namespace zandrel
