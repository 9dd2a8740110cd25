/*
 * Keeps one body's motion and answers queries about where it is or was. Integrate changes
 * position, velocity and angle but not the shapes or the box; it takes ApplyPosition to carry the
 * new state over to them. Queries pick a state with StateAt, test its box and bring the probe into
 * body space, so the shapes need no past positions of their own. Reset restores the blank values
 * that Set and SetMass build on.
 */
#include "rules/physics/KessBody.h"

#include <cmath>
#include <stdexcept>

#include "rules/math/KessMath.h"
#include "rules/physics/KessWorld.h"

namespace zandrel {

bool KessBody::IsStatic() const {
    if (bodyType == KessBodyType::Invalid) throw std::logic_error("KessBody: the body is in no world");
    return bodyType == KessBodyType::Static;
}

void KessBody::Reset() {
    EndUse();
    history.Reset(0);
    // The facing (1, 0) set here and the angle 0 below belong together: Set computes the facing
    // anew only when the angle differs.
    currentState = {};
    userData = nullptr;
    world = nullptr;
    bodyType = KessBodyType::Invalid;
    collisionFilter = {};
    queryFilterBits = 0;
    angle = 0;
    force = biasVelocity = {};
    torque = biasRotation = 0;
    fixedRotation = true;
    damping = 1;
    mass = inertia = invMass = invInertia = 0;
    maxSpeed = -1;
    // Only the pointers go; the shapes are not deleted here.
    shapes.clear();
}

void KessBody::ApplyPosition() {
    KessAABB box = KessAABB::Empty();
    for (KessShape* shape : shapes) {
        shape->ApplyBodyPosition(currentState.position, currentState.facing);
        box = KessAABB::CreateMerged(box, shape->worldSpaceAABB);
    }
    currentState.aabb = box;
}

void KessBody::Set(KessVec2 position, float radians) {
    if (radians != angle) currentState.facing = KessMath::Polar(radians);
    angle = radians;
    currentState.position = position;
    ApplyPosition();
    // Comes after ApplyPosition, so that the new box is in place when the world is told.
    if (world) world->UpdateProxy(*this);
}

void KessBody::SetQueryFilterBits(std::uint16_t categories) {
    if (categories == queryFilterBits) return;
    queryFilterBits = categories;
    if (world) world->UpdateProxy(*this);
}

float KessBody::GetRadius() const {
    if (shapes.empty() || shapes.front()->Type() != KessShapeType::Circle) {
        throw std::logic_error("KessBody: the first shape is no circle");
    }
    return static_cast<const KessCircle*>(shapes.front())->radius;
}

void KessBody::SetBodySpaceOrigin(KessVec2 origin) {
    for (KessShape* shape : shapes) {
        if (shape->Type() == KessShapeType::Circle) static_cast<KessCircle*>(shape)->bodySpaceOrigin = origin;
    }
}

const HistoryRecord& KessBody::StateAt(int ticksBehind) const {
    if (ticksBehind < 0) throw std::out_of_range("ticksBehind");
    if (ticksBehind == 0 || history.Empty()) return currentState;
    bool found = false;
    // One tick behind is Get(0), the record stored last. As found is ignored, a state that is too
    // old is answered with the substitute. The reference points into the buffer, where a later
    // Store may overwrite it.
    return history.Get(ticksBehind - 1, found);
}

std::vector<KessAABB> KessBody::GetHistoryAABBs() const {
    std::vector<KessAABB> boxes;
    // This is the buffer's order, not that of age once it has wrapped round; the present box is
    // not included.
    for (const HistoryRecord& record : history.Records())
        boxes.push_back(record.aabb);
    return boxes;
}

bool KessBody::QueryPoint(KessVec2 point, int ticksBehind) const {
    const HistoryRecord& state = StateAt(ticksBehind);
    if (!state.aabb.QueryPoint(point)) return false;
    const KessVec2 local = KessMath::WorldToBodyPoint(state.position, state.facing, point);
    for (const KessShape* shape : shapes) {
        if (shape->ShapeQueryPoint(local)) return true;
    }
    return false;
}

bool KessBody::QueryCircle(KessVec2 origin, float radius, int ticksBehind) const {
    const HistoryRecord& state = StateAt(ticksBehind);
    if (!state.aabb.QueryCircleApprox(origin, radius)) return false;
    const KessVec2 local = KessMath::WorldToBodyPoint(state.position, state.facing, origin);
    for (const KessShape* shape : shapes) {
        if (shape->ShapeQueryCircle(local, radius)) return true;
    }
    return false;
}

bool KessBody::CircleCast(const KessRayCast& ray, float radius, KessRayResult& result, int ticksBehind) const {
    const HistoryRecord& state = StateAt(ticksBehind);
    if (!state.aabb.CircleCastApprox(ray, radius)) return false;
    // Turning keeps lengths, so distances along the ray hold in both spaces.
    const KessRayCast local(KessMath::WorldToBodyPoint(state.position, state.facing, ray.origin),
                            KessMath::InvRotate(ray.direction, state.facing), ray.distance);
    bool hit = false;
    for (const KessShape* shape : shapes) {
        hit |= shape->ShapeCircleCast(local, radius, result);
        if (result.IsContained()) return true;
    }
    // The result may still hold a nearer hit on another body, whose normal must not be turned by
    // this body's facing.
    if (hit && result.Body() == this) result.normal = KessMath::Rotate(result.normal, state.facing);
    return hit;
}

void KessBody::SetMass() {
    // Adds to the present values, so it needs the zeros of Reset and one call per life. Both sums
    // must be above 0 for the inverses.
    for (const KessShape* shape : shapes) {
        mass += shape->mass;
        inertia += shape->mass * shape->inertia;
    }
    invMass = 1 / mass;
    invInertia = 1 / inertia;
}

// Half of the force acts before the body moves, the other half after it.
void KessBody::Integrate(float deltaTime) {
    KessVec2& velocity = currentState.linVelocity;
    velocity = velocity * damping;
    // A NaN or infinite velocity would spoil the position for good, so the body stops instead.
    if (!std::isfinite(velocity.x) || !std::isfinite(velocity.y)) velocity = {};
    // A force of 10, invMass 0.5 and a step of 0.1 give 0.25 for each half: from speed 2 the body
    // moves at 2.25 and ends at 2.5.
    const KessVec2 halfKick = force * (invMass * deltaTime * 0.5F);
    velocity += halfKick;
    LimitSpeed();
    // The bias is a distance for this one step, so it is not scaled by time and the speed limit
    // does not touch it.
    currentState.position += velocity * deltaTime + biasVelocity;
    velocity += halfKick;
    LimitSpeed();  // also without a force: rounding may have left it a little above
    if (!fixedRotation) Turn(deltaTime);
    force = biasVelocity = {};
    torque = biasRotation = 0;
}

// A torque above 0 turns clockwise.
void KessBody::Turn(float deltaTime) {
    const float halfKick = torque * invInertia * deltaTime * 0.5F;
    currentState.angVelocity = currentState.angVelocity * damping - halfKick;
    // With torque 2, invInertia 1 and a step of 0.5, a body at rest turns by -0.25 and ends at an
    // angular velocity of -1.
    angle += biasRotation + currentState.angVelocity * deltaTime;
    currentState.facing = KessMath::Polar(angle);
    currentState.angVelocity -= halfKick;
}

void KessBody::LimitSpeed() {
    KessVec2& velocity = currentState.linVelocity;
    velocity += KessVec2{};  // makes 0 of -0: equal speeds have equal bits
    // Without the first check, the -1 for no limit would square to 1 and act as a limit of 1.
    if (HasMaxSpeed() && velocity.sqrMagnitude() > maxSpeed * maxSpeed) velocity = velocity.normalized() * maxSpeed;
}

}  // namespace zandrel
