/*
 * Builds the managers of the arena below one scene object and gives the hub pointers to them. Of
 * Foreground and NeededPictures no pointer is kept here: they live as components in the scene
 * alone.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/arena/ActiveMapManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/arena/Foreground.h"
#include "client/arena/NeededPictures.h"
#include "client/arena/TerrainManager.h"
#include "client/arena/TileMapManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeArena(GameManager& hub) {
    SceneObject& arena = hub.object.Child("Arena");
    hub.tileMapManager = &arena.Child("TileMaps").Add<TileMapManager>();
    hub.activeMapManager = &arena.Child("ActiveMap").Add<ActiveMapManager>();
    // Placed at once, the largest map would hold the picture for a fifth of a second.
    hub.useActiveMapManager = true;
    // Made through the hub and not as a child of the arena, unlike the others here.
    hub.terrainManager = hub.Make<TerrainManager>(hub);
    hub.clientLightingManager = &arena.Child("Lighting").Add<ClientLightingManager>();
    // One cell serves until a new map brings its size through ChangeLightingGrid.
    hub.clientLightingManager->InitializeLightingGrid(1, 1);
    hub.clientMapPoisonManager = &arena.Child("Poison").Add<ClientMapPoisonManager>();
    hub.cameraManager = &arena.Child("Camera").Add<ClientCameraManager>();
    arena.Child("Foreground").Add<Foreground>();
    arena.Child("Pictures").Add<NeededPictures>();
}

}  // namespace zandrel
