#pragma once

#include "protocol/events/StatusEffectInformation.h"
#include "simulation/objects/ServerBuildableComponent.h"

namespace zandrel {

class KessBody;

/// Gives friends around it a status effect, once a second, until it has faded. A shield maiden who blocks is one too.
class ServerTotemBuildableComponent : public ServerBuildableComponent {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;
    void ResetState() override;
    void HalfSecondUpdate() override;
    float HitForDamage(int /*attackerID*/, float damage) override { return LoseHealthAndGoAtZero(damage); }

private:
    bool IsShieldMaiden() const { return Type() == ObjectType::SHIELD_MAIDEN; }
    bool HoldsShield() const;
    bool Fade();
    bool FireEffectIfPossible();
    bool CanHelp(const KessBody& body) const;

    bool attackedLastUpdate = false;
    float lifetime = 0;  // seconds from full health
    StatusEffectInformation statusEffect;
    float aoeRadius = 0;
};

}  // namespace zandrel
