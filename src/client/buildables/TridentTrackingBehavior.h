#pragma once

#include "client/objects/BuildableBehavior.h"

namespace zandrel {

class Particles;

/// A trident on the ground, which glitters for the one to whom it belongs.
class TridentTrackingBehavior final : public BuildableBehavior {
public:
    void OnInteractionComplete(int byServerID, bool byLocalPlayer) override;

    void OnCreated() override;

protected:
    void OnSpawned() override;

private:
    Particles* ownersParticles = nullptr;
};

}  // namespace zandrel
