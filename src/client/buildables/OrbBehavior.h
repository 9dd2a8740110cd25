#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class ZandrelObjectComponent;

/// Circles its owner. Where it is follows from the time, so that it glides without any news. It betrays nobody who
/// hides.
class OrbBehavior final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    void OnSpawned();

    ZandrelObjectComponent* identity = nullptr;
    float angle = 0;         // radians, when it was made
    float creationTime = 0;  // of the server's clock
    float range = 0;
    float speed = 0;  // radians a second
    bool isAlone = false;
};

}  // namespace zandrel
