/*
 * Looks up the sibling components once, when the part is created, and keeps the pointers for the
 * subclasses. A subclass that overrides OnCreated has to call this one before it uses them, or
 * they are still null.
 */
#include "client/objects/ObjectPart.h"

#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ObjectPart::OnCreated() {
    clientMovingObjectHandler = object.Find<ClientMovingObjectHandler>();
    clientObjectNetworkHandler = object.Find<ClientObjectNetworkHandler>();
    clientPhysicsComponent = object.Find<ClientPhysicsComponent>();
    graphicsHandler = object.Find<GraphicsHandler>();
    playerHandler = object.Find<PlayerHandler>();
    identity = object.Find<ZandrelObjectComponent>();
}

}  // namespace zandrel
