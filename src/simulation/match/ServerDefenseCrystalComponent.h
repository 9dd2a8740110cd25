#pragma once

#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

/// What the players defend. A creep that reaches it is doomed, and takes a part of it along.
class ServerDefenseCrystalComponent : public ServerBuildableComponent {
public:
    void HalfSecondUpdate() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }

private:
    /// What a creature of that kind and level does in a second.
    float CalcDPS(ObjectType type, int metaLevel) const;
};

}  // namespace zandrel
