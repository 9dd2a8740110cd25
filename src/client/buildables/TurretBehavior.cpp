#include "client/buildables/TurretBehavior.h"

#include <cmath>

#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "engine/animation/Tweens.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "schema/ObjectKinds.h"

namespace zandrel {

// Until somebody comes, it looks towards the middle of the arena.
void TurretBehavior::OnSpawned() {
    BuildableBehavior::OnSpawned();
    LookTowards(Position() * -1);
}

void TurretBehavior::OnFixedStep() {
    const float range = Statistic(StatisticType::SENSING_RANGE);
    if (range <= 0 || !clientPhysicsComponent || !clientPhysicsComponent->body) return;
    const KessBody* opponent = Shared().FindNearestOpponentToPositionInRange(
        *clientPhysicsComponent, range, &KessamarManager::ClientOpponentBodyFilterDual);
    if (opponent) LookTowards(ToEngine(opponent->Position()) - Position());
}

/// What is two cells wide would step aside: its picture turns about the middle of its own cell.
void TurretBehavior::LookTowards(Vector2 direction) {
    if (graphicsHandler) graphicsHandler->SetFlipX(direction.x < 0 && CellsCovered(Type()).width == 1);
}

void TurretBehavior::PlayAttackAnimation(Vector2 direction) {
    constexpr float RECOIL = 0.12F;
    constexpr float SECONDS = 0.3F;
    if (!spriteRenderer || !object.IsActiveInHierarchy()) return;
    KillTweens(object);
    transform.SetLocalScale(1);
    PunchScale(object, {std::abs(direction.x) * -RECOIL, std::abs(direction.y) * -RECOIL}, SECONDS, 2);
}

}  // namespace zandrel
