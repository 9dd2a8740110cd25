/*
 * Remembers when its place last came onto the screen, so that HappensNow can hold back until the
 * place has been in view for a while.
 */
#include "client/buildables/PlaceWatcher.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/arena/ClientCameraManager.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scene.h"

namespace zandrel {

bool PlaceWatcher::HappensNow() const {
    constexpr double UNTIL_EVERYTHING_IS_TOLD = 0.5;
    return isOnScreen && scene.time.now - arrival > UNTIL_EVERYTHING_IS_TOLD;
}

void PlaceWatcher::OnLateFrame() {
    const Camera* camera = gameManager.cameraManager->mainCamera;
    const bool isSeen = camera && camera->WorldArea().Contains(transform.Position().Flat());
    // While out of view, arrival moves along with the clock, and it stops at the first frame in
    // view. Seen from 10.0 on, HappensNow turns true after 10.5.
    if (!std::exchange(isOnScreen, isSeen)) arrival = scene.time.now;
}

}  // namespace zandrel
