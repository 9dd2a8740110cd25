#pragma once

#include <cstdint>

#include "schema/Types.h"
#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

class PhysicsComponent;

/// An ability lying on the ground.
class ServerDroppedItemBuildableComponent : public ServerBuildableComponent {
public:
    /// Seconds during which who dropped the item cannot take it back.
    static constexpr float TIME_TO_PICKUP_AGAIN = 3.0F;

    void OnSpawnOld() override;
    void AfterSpawn() override;
    void OnDespawn() override;
    void HalfSecondUpdate() override;

    void OnDroppedItemSensorTrigger(PhysicsComponent& triggeringPC, int count);

    MetaID subItem = MetaID::UNINITIALIZED;
    std::uint16_t lastDroppedBy = 0;
    float lastDroppedAt = 0;

private:
    static constexpr int itemDurationInSeconds = 60;

    int itemTimer = 0;
    bool itemAlreadyInteracted = false;
};

}  // namespace zandrel
