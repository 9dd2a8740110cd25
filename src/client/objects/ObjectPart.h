#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class ClientMovingObjectHandler;
class ClientObjectNetworkHandler;
class ClientPhysicsComponent;
class GraphicsHandler;
class PlayerHandler;
class ZandrelObjectComponent;

/// Base of the components that make up one object of a match and work hand in hand.
class ObjectPart : public ClientManagerBehaviour {
public:
    void OnCreated() override;

protected:
    // None where the object has no such part.
    ClientMovingObjectHandler* clientMovingObjectHandler = nullptr;
    ClientObjectNetworkHandler* clientObjectNetworkHandler = nullptr;
    ClientPhysicsComponent* clientPhysicsComponent = nullptr;
    GraphicsHandler* graphicsHandler = nullptr;
    PlayerHandler* playerHandler = nullptr;
    ZandrelObjectComponent* identity = nullptr;
};

}  // namespace zandrel
