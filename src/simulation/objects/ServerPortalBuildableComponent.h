#pragma once

#include <vector>

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// One end of a pair: whoever walks into it comes out at the other.
class ServerPortalBuildableComponent : public ServerBuildableComponent {
public:
    void OnSpawnOld() override;
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }
    void SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent) override;

private:
    void OnPortalTrigger(PhysicsComponent& visitor);

    Ref<ServerPortalBuildableComponent> pairedPortal;
    /// They go through again once they have stepped out.
    std::vector<Ref<PhysicsComponent>> arrived;
};

}  // namespace zandrel
