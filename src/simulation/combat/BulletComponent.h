/*
 * Declares the component that carries one projectile on the server, from spawn through flight to a
 * hit, a return or removal. The overridden hooks are the entry points for the runtime, and the
 * private methods split up what happens during and at the end of the flight. The handler, body,
 * owner id and creation event are public, while the flight's own progress stays private.
 */
#pragma once

#include <cstdint>
#include <unordered_set>

#include "core/Ref.h"
#include "core/Routine.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/configuration/ProjectileKinds.h"
#include "rules/math/KessVec2.h"
#include "simulation/combat/ServerDamageManager.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;

/// A projectile in flight: arrows, hooks, tridents, bombs.
class BulletComponent : public IOComponent {
public:
    void OnSpawn() override;
    void OnAddedToScene() override;
    void OnDespawn() override;
    void FixedUpdate() override;
    void Awake() override;
    void OnSpawnOld() override;

    void ReturnBullet(PhysicsComponent* hooked);
    void DeleteBullet(KessVec2 position);

    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    PhysicsComponent* physicsComponent = nullptr;
    std::uint16_t bulletOwnerID = 0;
    CreateObjectEvent creationEvent;

private:
    void SetBulletStats();
    void DragHooked(KessVec2 movement);
    bool IsFlightOver(bool isStopped) const;
    Hit MakeHit(float change) const;
    void HitBody(KessBody& hit);
    void AffectVictim(ObjectNetworkHandler& victim);
    bool Pierce(KessVec2 previous);
    // Asking also records the id: the first call with 7 returns true, and later ones return false
    // while the set still holds it. Call it once per body and keep the answer.
    bool FirstTimeCheckingAgainst(int id) { return bodiesCheckedAgainst.insert(id).second; }
    void EndFlight();
    void Explode();
    void ArriveAtShooter();
    Routine BurnFuse();

    float bulletRange = 0;
    float bulletDamage = 0;  // negative
    float bulletChargeTime = 0;
    ProjectileKind kind;
    bool bulletFliesOverWalls = false;
    bool isReturning = false;
    Ref<PhysicsComponent> pcHooked;
    std::unordered_set<int> bodiesCheckedAgainst;
    int framesSinceShot = 0;
    bool maximumRangeReached = false;
    KessVec2 startPosition;
    float desiredDistance = 0;
};

}  // namespace zandrel
