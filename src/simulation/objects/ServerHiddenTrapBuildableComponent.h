#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// Opponents see it only from near, and set it off from nearer still.
class ServerHiddenTrapBuildableComponent : public ServerBuildableComponent {
public:
    void ResetState() override;
    void OnSpawnOld() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }

protected:
    /// What the kind does to its victim.
    virtual void TrapActivated(ObjectNetworkHandler& victim) = 0;

private:
    void OnTrapInVisibleRange(PhysicsComponent& visitor);
    void Activate(ObjectNetworkHandler& victim);

    int halfTicksToReset = 0;
    int visibilityTickCount = 0;
    bool trapActivatedWaitingReset = false;
    float trapActivateRadius = 0;
    float trapVisibleRadius = 0;
    float hitsRemaining = 0;
};

}  // namespace zandrel
