/*
 * Links two portals of one owner and moves visitors between them. SetOwnerID makes the pair, and
 * the sensor from OnSpawnOld starts each passage. The arrived list of the destination keeps a
 * visitor from being sent straight back, until HalfSecondUpdate finds that it has left. ResetState
 * drops the pair, so it must not run after SetOwnerID.
 */
#include "simulation/objects/ServerPortalBuildableComponent.h"

#include <algorithm>

#include "protocol/events/InteractionCompleteEvent.h"
#include "rules/configuration/GameData.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr float EXIT_RADIUS = 0.6F;

}  // namespace

void ServerPortalBuildableComponent::ResetState() {
    ServerBuildableComponent::ResetState();
    arrived.clear();
    pairedPortal = nullptr;
}

void ServerPortalBuildableComponent::OnSpawnOld() {
    ServerBuildableComponent::OnSpawnOld();
    ListenToSensor(EXIT_RADIUS, [this](PhysicsComponent& visitor, int) { OnPortalTrigger(visitor); });
}

void ServerPortalBuildableComponent::SetOwnerID(std::uint16_t newID, PlayerComponent* ownerPlayerComponent) {
    ServerBuildableComponent::SetOwnerID(newID, ownerPlayerComponent);
    const std::vector<ZandrelObject*>* owned = ownerPC ? ownerPC->GetOwnedObjects(ObjectType::PORTAL) : nullptr;
    if (!owned) return;
    for (auto place = owned->rbegin(); place != owned->rend(); ++place) {
        auto* other = (*place)->GetComponent<ServerPortalBuildableComponent>();
        if (!other || other == this || (*place)->markedForDeletion) continue;
        // Both ends are linked here, so the portal placed earlier starts to work too.
        pairedPortal = other;
        other->pairedPortal = this;
        return;
    }
}

void ServerPortalBuildableComponent::OnPortalTrigger(PhysicsComponent& visitor) {
    if (!pairedPortal || pairedPortal->gameObject->markedForDeletion) return;
    // Arriving puts a visitor inside this portal's own sensor; without the list it would bounce
    // between the two ends.
    const bool hasJustArrived = std::find(arrived.begin(), arrived.end(), &visitor) != arrived.end();
    if (hasJustArrived || !Data().IsMovingObjectType(visitor.GetObjectType())) return;

    const KessVec2 exit = pairedPortal->Position();
    if (auto* mover = visitor.gameObject->GetComponent<MovingObjectComponent>()) {
        visitor.SetTransform(exit, 0);
        visitor.SetLinearVelocity({});
        if (visitor.playerComponent) mover->didServerControlPositionSinceLastUpdate = true;
        // The entry goes into the other portal's list, since that is where the visitor now stands.
        pairedPortal->arrived.emplace_back(&visitor);
    }
    NetworkManager& network = *Zandrel().networkManager;
    const std::uint16_t id = visitor.gameObject->serverObjectID;
    // One event for each end, as players who see the entrance need not see the exit.
    network.SendUnreliableEventToPlayersWithinViewOfPosition(InteractionCompleteEvent{id, gameObject->serverObjectID},
                                                             Position());
    network.SendUnreliableEventToPlayersWithinViewOfPosition(
        InteractionCompleteEvent{id, pairedPortal->gameObject->serverObjectID}, exit);
}

void ServerPortalBuildableComponent::HalfSecondUpdate() {
    std::erase_if(arrived, [this](const Ref<PhysicsComponent>& visitor) {
        // Visitors that are gone or have lost their body are dropped before their distance is
        // asked for. One exactly 0.6 away still counts as inside.
        return !visitor || !visitor->body || KessVec2::Distance(visitor->GetPosition(), Position()) > EXIT_RADIUS;
    });
}

}  // namespace zandrel
