#pragma once

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "engine/scene/Vector2.h"
#include "protocol/events/CreateObjectEvent.h"

namespace zandrel {

/// Tells a client of an object that stands there, as a server would.
inline SceneObject& AddObject(GameManager& hub, Vector2 place, CreateObjectEvent event) {
    event.xStartPosition = event.xDestination = place.x;
    event.yStartPosition = event.yDestination = place.y;
    event.metaLevel = 1;
    hub.objectManager->CreateObjectFromEvent(event);
    return *hub.allGameObjects.At(event.serverObjectID).Get();
}

}  // namespace zandrel
