#include "client/app/Client.h"

#include "client/app/GameManager.h"
#include "client/app/SortingLayers.h"
#include "client/lobby/StartScreen.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

GameManager& StartClient(Scene& scene, ClientServices& services) {
    SetSortingLayers(scene.layers);
    auto& hub = scene.Create("GameManager").Add<GameManager>(services);
    hub.uiManager->Layer(ScreenLayer::PANELS).Child("StartScreen").Add<StartScreen>();
    return hub;
}

void RestartClient(GameManager& hub) {
    hub.scene.arrivals.Add([&scene = hub.scene, &services = hub.services] {
        GameManager::Of(scene).object.DestroyNow();
        StartClient(scene, services);
    });
}

}  // namespace zandrel
