#pragma once

#include <cstdint>
#include <vector>

#include "core/Ref.h"
#include "rules/math/KessAABB.h"
#include "rules/math/KessVec2.h"
#include "rules/physics/HistoryBuffer.h"
#include "rules/physics/KessBodyFilter.h"
#include "rules/physics/KessShape.h"

namespace zandrel {

class IKessamarPhysicsComponent;
class KessWorld;

enum class KessBodyType : int { Static = 0, Dynamic = 1, Invalid = 2 };

/// A thing in the physics world. Bodies are pooled: keep a `Ref` to one beyond the current call.
class KessBody : public Referable {
public:
    KessVec2 Position() const { return currentState.position; }
    KessVec2 Facing() const { return currentState.facing; }
    KessVec2 LinearVelocity() const { return currentState.linVelocity; }
    void SetLinearVelocity(KessVec2 velocity) { currentState.linVelocity = velocity; }
    float AngularVelocity() const { return currentState.angVelocity; }
    void SetAngularVelocity(float radiansPerSecond) { currentState.angVelocity = radiansPerSecond; }
    /// Acts during the next step.
    void AddForce(KessVec2 more) { force += more; }
    const KessAABB& AABB() const { return currentState.aabb; }
    /// Throws for a body that is in no world.
    bool IsStatic() const;
    bool IsInWorld() const { return world != nullptr; }
    bool CanCollide(const KessBody& other) const {
        return &other != this && !(IsStatic() && other.IsStatic()) && collisionFilter(other);
    }

    /// Puts the body there at once; its velocity stays.
    void Set(KessVec2 position, float radians);
    /// In units per second; -1: no limit.
    void SetMaxSpeed(float speed) { maxSpeed = speed; }
    float MaxSpeed() const { return maxSpeed; }
    bool HasMaxSpeed() const { return maxSpeed != -1; }
    /// Of the first shape, which must be a circle.
    float GetRadius() const;
    /// Moves the circles within the body; they follow at its next move.
    void SetBodySpaceOrigin(KessVec2 origin);
    /// The categories of `PhysicsMaskBits`.
    std::uint16_t QueryFilterBits() const { return queryFilterBits; }
    void SetQueryFilterBits(std::uint16_t categories);
    const std::vector<KessShape*>& GetShapes() const { return shapes; }

    // Tests against the body as it was so many steps ago.
    bool QueryPoint(KessVec2 point, int ticksBehind = 0) const;
    bool QueryCircle(KessVec2 origin, float radius, int ticksBehind = 0) const;
    bool CircleCast(const KessRayCast& ray, float radius, KessRayResult& result, int ticksBehind = 0) const;
    /// The present state when none was kept.
    const HistoryRecord& StateAt(int ticksBehind) const;
    std::vector<KessAABB> GetHistoryAABBs() const;

    KessBodyType bodyType = KessBodyType::Invalid;
    /// Who the body belongs to; boundary walls have none.
    IKessamarPhysicsComponent* userData = nullptr;
    KessBodyFilter collisionFilter;
    float angle = 0;  // radians

    // What moves a body beside its velocity; the next step uses it up.
    KessVec2 force;
    float torque = 0;
    KessVec2 biasVelocity;   // units
    float biasRotation = 0;  // radians

    bool fixedRotation = true;
    float damping = 1;  // factor on the velocity at each step
    // Static bodies have none.
    float mass = 0;
    float inertia = 0;
    float invMass = 0;
    float invInertia = 0;

private:
    friend class KessWorld;
    friend class Broadphase;

    void Reset();
    void ApplyPosition();
    void SetMass();
    void Integrate(float deltaTime);
    void Turn(float deltaTime);
    void LimitSpeed();

    KessWorld* world = nullptr;
    int index = -1;    // in the world's list
    int place = -1;    // among the moving bodies
    int proxyId = -1;  // in its broad phase
    std::uint16_t queryFilterBits = 0;
    HistoryRecord currentState;
    std::vector<KessShape*> shapes;
    HistoryBuffer history;
    float maxSpeed = -1;
};

}  // namespace zandrel
