#pragma once

#include <cstdint>

#include "schema/Types.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;

/// The attacks of creatures and turrets.
class ServerAIAttackManager : public ServerManager {
public:
    using ServerManager::ServerManager;

    /// Attacks the nearest opponent in sensing range; true when there was one.
    bool AttackIfPossible(ObjectNetworkHandler& attacker, PhysicsComponent& physics, std::uint16_t ownerID,
                          ObjectType ownerType, AbilityType attackAbility);
    bool AttackTargetIfPossible(ObjectNetworkHandler& attacker, PhysicsComponent& physics, std::uint16_t ownerID,
                                ObjectType ownerType, AbilityType attackAbility, KessBody& attackedBody);
};

}  // namespace zandrel
