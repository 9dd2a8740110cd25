/*
 * Throws the victim into the cell next to the trap, on the side given by the trap's rotation, and
 * then damages it. Victims that cannot be moved are neither pushed nor hurt.
 */
#include "simulation/objects/ServerPushTrapBuildableComponent.h"

#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/GameData.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/players/MovingObjectComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

/// To the middle of the neighbouring cell.
KessVec2 WayOf(RotationEnum rotation) {
    // These are offsets between cells, not unit vectors: the diagonal {1, 1} is about 1.41 long.
    switch (rotation) {
        case RotationEnum::ZERO:
            return {1, 0};
        case RotationEnum::PI_1_4:
            return {1, 1};
        case RotationEnum::PI_1_2:
            return {0, 1};
        case RotationEnum::PI_3_4:
            return {-1, 1};
        case RotationEnum::PI:
            return {-1, 0};
        case RotationEnum::MINUS_PI_1_4:
            return {1, -1};
        case RotationEnum::MINUS_PI_1_2:
            return {0, -1};
        case RotationEnum::MINUS_PI_3_4:
            return {-1, -1};
    }
    // Reached only by a value outside the cases above, which then counts as ZERO.
    return {1, 0};
}

}  // namespace

void ServerPushTrapBuildableComponent::TrapActivated(ObjectNetworkHandler& victim) {
    auto* mover = victim.gameObject->GetComponent<MovingObjectComponent>();
    PhysicsComponent* body = victim.physicsComponent;
    if (!mover || !body || !body->body || !Data().IsMovingObjectType(victim.gameObject->objectType)) return;
    const KessVec2 target = Position() + WayOf(gameObject->creationEvent->rotation);
    constexpr float ONE_STEP = ZandrelManager::PHYSICS_FIXED_UPDATE_TIME;
    // The target is measured from the trap, so the victim's own position does not shift it.
    // Dividing the way by one step gives the speed that covers it in that step: from 5.4 to 6 with
    // a step of 0.05 would be 0.6 * 20 = 12.
    mover->HandlePushOverTime((target - body->GetPosition()) * (1 / ONE_STEP), ONE_STEP);
    Zandrel().damageManager->DoDamageIfNecessary(*body->body, {.attacker = physicsComponent->body,
                                                               .ownerID = ownerID,
                                                               .changeInHealth = -StartStatistic(StatisticType::DAMAGE),
                                                               .metaLevel = objectNetworkHandler->GetMetaLevel()});
}

}  // namespace zandrel
