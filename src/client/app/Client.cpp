#include "client/app/Client.h"

#include "client/app/GameManager.h"
#include "client/app/SortingLayers.h"
#include "core/Arrivals.h"
#include "engine/scene/Scene.h"

namespace zandrel {

GameManager& StartClient(Scene& scene, ClientServices& services) {
    SetSortingLayers(scene.layers);
    return scene.Create("GameManager").Add<GameManager>(services);
}

void RestartClient(GameManager& hub) {
    hub.scene.arrivals.Add([&scene = hub.scene, &services = hub.services] {
        GameManager::Of(scene).object.DestroyNow();
        StartClient(scene, services);
    });
}

}  // namespace zandrel
