/*
 * Frames what the camera shows and then marks the watched player. Both are read anew at each
 * drawing; only the marker's picture is kept.
 */
#include "client/map/ViewerOnMap.h"

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "client/player/PlayerHandler.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

ViewerOnMap::ViewerOnMap(GameManager& hub) : ClientManager(hub), marker(hub.scene.sprites.Find("map/viewer")) {}

void ViewerOnMap::DrawOn(const MapPen& map) const {
    constexpr Color VIEW = Color::Hex(0xFFF4E0, 0.8F);
    constexpr float SIZE = 18;
    map.Frame(gameManager.cameraManager->mainCamera->WorldArea(), 1.5F, VIEW);
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    // When nobody is being watched, the frame stands alone.
    if (watched) map.Mark(watched->object.transform.Position().Flat(), *marker, SIZE);
}

}  // namespace zandrel
