#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class ClientObjectNetworkHandler;
class GraphicsHandler;
class ZandrelObjectComponent;

/// What stands in the world and does not walk. Kinds that do more derive from it.
class BuildableBehavior : public ClientManagerBehaviour {
public:
    /// Its statistics or effects have changed.
    virtual void StatisticsChanged();
    void PlayRepairedAnimation();
    /// Somebody has gathered from it, collected or repaired it.
    virtual void OnInteractionComplete(int byServerID, bool byLocalPlayer);
    /// Only for what shoots.
    virtual void PlayAttackAnimation(Vector2 /*direction*/) {}
    /// The server has taken it away. True when it shows its own end, and then leaves by itself.
    virtual bool EndByItself() { return false; }

    void OnCreated() override;

protected:
    virtual void OnSpawned();
    virtual void OnAddedToScene();
    virtual void OnDespawned();
    virtual void ResetState();

    ClientObjectNetworkHandler* clientObjectNetworkHandler = nullptr;
    GraphicsHandler* graphicsHandler = nullptr;
    ZandrelObjectComponent* identity = nullptr;
    float lastHealth = 1;
    float maxHealth = 1;
};

}  // namespace zandrel
