#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// An ability lying on the ground.
class ServerDroppedItemBuildableComponent : public ServerBuildableComponent {
public:
    /// Seconds during which who dropped the item cannot take it back.
    static constexpr float TIME_TO_PICKUP_AGAIN = 3.0F;

    void OnSpawnOld() override;
    void AfterSpawn() override;
    void HalfSecondUpdate() override;

    MetaID subItem = MetaID::UNINITIALIZED;
    std::uint16_t lastDroppedBy = 0;
    float lastDroppedAt = 0;

private:
    void OnDroppedItemSensorTrigger(PhysicsComponent& visitor);

    int itemTimer = 0;  // half seconds
};

}  // namespace zandrel
