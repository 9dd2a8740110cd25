/*
 * Watches a circle around the trap, where an opponent makes it visible, and a second radius,
 * within which it goes off. One sensor serves both: OnTrapInVisibleRange measures the distance and
 * calls Activate, which uses up a hit and hands the victim to TrapActivated. HalfSecondUpdate
 * later takes back both states.
 */
#include "simulation/objects/ServerHiddenTrapBuildableComponent.h"

#include "rules/abilities/SharedAbilityHandler.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"

namespace zandrel {

namespace {

// Half seconds
constexpr int TIME_TO_RESET = 6;
constexpr int TIME_VISIBLE = 6;

}  // namespace

void ServerHiddenTrapBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    halfTicksToReset = 0;
    visibilityTickCount = 0;
    trapActivatedWaitingReset = false;
    hitsRemaining = StartStatistic(StatisticType::TRAP_HITS_REMAINING);
    trapActivateRadius = StartStatistic(StatisticType::TRAP_ACTIVE_RADIUS);
    trapVisibleRadius = StartStatistic(StatisticType::TRAP_VISIBLE_RADIUS);
    Numbers().SetStatisticValue(StatisticType::TRAP_VISIBLE, 0);
    Numbers().SetStatisticValue(StatisticType::TRAP_ACTIVE, 0);
}

void ServerHiddenTrapBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    // The radius comes from ResetState, which has to have run by now.
    ListenToSensor(trapVisibleRadius, [this](PhysicsComponent& visitor, int) { OnTrapInVisibleRange(visitor); });
}

void ServerHiddenTrapBuildableComponent::OnTrapInVisibleRange(PhysicsComponent& visitor) {
    // Activate needs the handler, so a visitor without one is left out here.
    if (IsFriend(visitor) || visitor.GetObjectType() == ObjectType::WRAITH || !visitor.objectNetworkHandler) return;
    // An accepted visit starts the 6 updates again, while the statistic is written just when it
    // changes.
    visibilityTickCount = TIME_VISIBLE;
    if (Numbers().GetStatisticValueIfExists(StatisticType::TRAP_VISIBLE, 0) != 1) {
        Numbers().SetStatisticValue(StatisticType::TRAP_VISIBLE, 1);
    }
    const bool isOnTrap = KessVec2::Distance(visitor.GetPosition(), Position()) < trapActivateRadius;
    if (isOnTrap && !trapActivatedWaitingReset) Activate(*visitor.objectNetworkHandler);
}

void ServerHiddenTrapBuildableComponent::Activate(ObjectNetworkHandler& victim) {
    halfTicksToReset = TIME_TO_RESET;
    trapActivatedWaitingReset = true;
    Numbers().SetStatisticValue(StatisticType::TRAP_ACTIVE, 1);
    Numbers().SetStatisticValue(StatisticType::TRAP_HITS_REMAINING, --hitsRemaining);
    // Three hits count down 2, 1, 0; the third removes the trap, and TrapActivated still runs for
    // its victim afterwards.
    if (hitsRemaining == 0) RemoveBuildableObjectFromScene();
    TrapActivated(victim);
}

void ServerHiddenTrapBuildableComponent::HalfSecondUpdate() {
    // Six updates lower the count to 0 and the seventh clears the trap; visibility ends on its
    // sixth.
    if (halfTicksToReset > 0) {
        --halfTicksToReset;
    } else if (trapActivatedWaitingReset) {
        trapActivatedWaitingReset = false;
        Numbers().SetStatisticValue(StatisticType::TRAP_ACTIVE, 0);
    }
    if (visibilityTickCount > 0 && --visibilityTickCount == 0) {
        Numbers().SetStatisticValue(StatisticType::TRAP_VISIBLE, 0);
    }
}

}  // namespace zandrel
