#include "client/app/Client.h"

#include "client/app/GameManager.h"
#include "client/app/SortingLayers.h"
#include "engine/scene/Scene.h"

namespace zandrel {

GameManager& StartClient(Scene& scene, ClientServices& services) {
    SetSortingLayers(scene.layers);
    return scene.Create("GameManager").Add<GameManager>(services);
}

}  // namespace zandrel
