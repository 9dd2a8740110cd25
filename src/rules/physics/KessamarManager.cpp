/*
 * Connects game objects with the bodies of one physics world: it makes bodies, registers them by
 * server id, moves them and looks up the components near a point. Registering links both ways,
 * from the body to its component through userData and from the id to the body through
 * bodyServerIDs, and removal has to undo the second link. Movement by velocity runs a world step
 * first, then corrects what several walls did to the body, and for fast steps finally sweeps the
 * whole way. Lookups ask the world with one of the filters and return components instead of
 * bodies.
 */
#include "rules/physics/KessamarManager.h"

#include <array>
#include <cmath>
#include <limits>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessWorld.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

// Half of the density of 1 that the other shapes here get by default.
constexpr float WALKER_DENSITY = 0.5F;

constexpr float HALF = KessamarManager::squareWidth / 2;
// Runs clockwise from the upper right corner with y pointing up, as CreatePolygonBodySpace
// demands.
constexpr std::array<KessVec2, 4> UNIT_SQUARE{{{HALF, HALF}, {HALF, -HALF}, {-HALF, -HALF}, {-HALF, HALF}}};

/// By how much a dashing player may overlap what stops it.
constexpr float DASH_OVERLAP = 0.1F;

/// Nearer than this is the same place.
constexpr float TINY = 0.001F;

/// Each wall pushes as if it stood alone. Of walls side by side, two push a walker twice as far as it came, and it
/// would tremble before them; or one pushes it into the other, which pushes it back, and it would never get out. This
/// is what a step does about that.
class StepBesideWalls {
public:
    // Made after the world's step, with the position from before it. The wish is where the body
    // would be without walls: from (5, 3) with velocity (2, 0), the way is 0.1 long and the wish
    // is (5.1, 3).
    StepBesideWalls(KessWorld& steppedWorld, KessBody& steppedBody, KessVec2 from)
        : world(steppedWorld),
          body(steppedBody),
          way(steppedBody.LinearVelocity() * KessWorld::DELTA_TIME),
          wish(from + way) {}

    void Correct() {
        const bool wasPushed = KessVec2::Distance(body.Position(), wish) > TINY;
        // A middle inside a wall comes first, because a sweep that starts there can't tell how far
        // the wall is. Otherwise only a body that walls have moved off its wish, and that wanted
        // to move at all, is drawn back.
        if (!world.QueryPoint(Middle(), stopsBody).empty()) {
            LeaveWalls();
        } else if (wasPushed && way.sqrMagnitude() > 0) {
            GoBackToWall();
        }
    }

private:
    // The centre of the box, not the position: a circle may be made with an origin away from the
    // body's own.
    KessVec2 Middle() const { return body.AABB().Center(); }
    void Move(KessVec2 step) { body.Set(body.Position() + step, body.angle); }

    // Sweeps the body's circle from where the pushes left it towards its wish and stops at the
    // first wall. If a wall allows x = 5.06 on the way to 5.1 and two pushes of 0.04 led to 5.02,
    // the sweep meets the wall after 0.04 and the body ends at 5.06. Without a hit it stays where
    // it is.
    void GoBackToWall() {
        const KessVec2 middle = Middle();
        KessRayResult hit;
        // The difference between wish and position is added to the middle, so an origin off the
        // centre does not bend the direction.
        const KessRayCast back(middle, middle + wish - body.Position());
        // A gap below TINY is left alone, as closing it would only move the body to the same
        // place.
        if (world.CircleCast(back, body.GetRadius(), hit, stopsBody) && hit.distance > TINY) {
            Move(back.direction * hit.distance);
        }
    }

    /// To the nearest place with room for most of the body; walls push the rest out.
    void LeaveWalls() {
        // Thirty paces of 0.1 search up to 3 away, which is three cells.
        constexpr float PACE = 0.1F;
        constexpr int MOST_PACES = 30;
        constexpr KessVec2 DIRECTIONS[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        // Half the radius is enough room: a body of radius 0.4 asks for a free circle of 0.2, and
        // what still overlaps is left to the pushes of later steps.
        const float room = body.GetRadius() / 2;
        for (int pace = 1; pace <= MOST_PACES; ++pace) {
            // All four directions are tried at one distance before the next, so the shortest way
            // out wins, and upwards wins among equals. If none has room, the body is not moved.
            for (const KessVec2 direction : DIRECTIONS) {
                const KessVec2 step = direction * (PACE * static_cast<float>(pace));
                if (world.QueryCircle(Middle() + step, room, stopsBody).empty()) return Move(step);
            }
        }
    }

    // Accepts the same pairs as the world's own step, static bodies where both filters agree, so
    // that the correction sees exactly the walls that push.
    struct StopsBody {
        const KessBody& body;
        bool operator()(const KessBody& other) const {
            return other.IsStatic() && body.collisionFilter(other) && other.collisionFilter(body);
        }
    };

    KessWorld& world;
    KessBody& body;
    // Has to stay above wish, whose initial value is computed from it; members are set up in the
    // order of their declaration.
    const KessVec2 way;
    const KessVec2 wish;
    const StopsBody stopsBody{body};
};

}  // namespace

// The world is made with a history length of 0, and the queries in this class ask only about the
// present.
KessamarManager::KessamarManager(SharedGameManager& shared)
    : world(std::make_unique<KessWorld>()), sharedGameManager(shared) {}

// Defined here because the header only declares KessWorld, and destroying the unique_ptr needs the
// complete type.
KessamarManager::~KessamarManager() = default;

// Without a component the body gets neither userData nor an id, so GetBodyByServerID can't find it
// and the caller must keep the pointer to remove it alone.
KessBody* KessamarManager::AddStaticRectangleToWorld(std::span<const KessVec2> vertices, KessVec2 position,
                                                     float radians, IKessamarPhysicsComponent* component) {
    KessShape* shape = &world->CreatePolygonBodySpace(vertices);
    KessBody& body = world->CreateStaticBody(position, radians, {&shape, 1});
    return component ? Register(body, *component) : &body;
}

KessBody* KessamarManager::AddStaticSquareToWorld(KessVec2 position, float radians,
                                                  IKessamarPhysicsComponent& component) {
    return AddStaticRectangleToWorld(UNIT_SQUARE, position, radians, &component);
}

KessBody* KessamarManager::AddDynamicSquareTriggerToWorld(KessVec2 position, float radians,
                                                          IKessamarPhysicsComponent& component) {
    // Asked before the shape and the body are made, so a refusal leaves nothing behind in the
    // world. The same holds for circles and bullets.
    if (IsIDTaken("AddDynamicSquareTriggerToWorld trying to add square", component, true)) return nullptr;
    KessShape* shape = &world->CreatePolygonBodySpace(UNIT_SQUARE);
    return Register(world->CreateDynamicBody(position, radians, {&shape, 1}), component);
}

KessBody* KessamarManager::AddDynamicCircleToWorld(KessVec2 position, float radians,
                                                   IKessamarPhysicsComponent& component, float radius, float maxSpeed,
                                                   KessVec2 bodySpaceOrigin) {
    if (IsIDTaken("AddDynamicCircleToWorld trying to add circle", component)) return nullptr;
    KessShape* shape = &world->CreateCircleBodySpace(bodySpaceOrigin, radius, WALKER_DENSITY);
    KessBody* body = Register(world->CreateDynamicBody(position, radians, {&shape, 1}), component);
    body->SetMaxSpeed(maxSpeed);
    return body;
}

KessBody* KessamarManager::AddBulletToWorld(KessVec2 position, float radius, float maxSpeed, float radians,
                                            IKessamarPhysicsComponent& component) {
    if (IsIDTaken("AddBulletToWorld trying to add bullet", component)) return nullptr;
    KessShape* shape = &world->CreateCircleBodySpace({}, radius);
    KessBody* body = Register(world->CreateDynamicBody(position, radians, {&shape, 1}), component);
    body->collisionFilter = KessBodyFilter::FilterAll();
    body->SetMaxSpeed(maxSpeed);
    return body;
}

// The body keeps a plain pointer to the component, which must live as long as the body is
// registered, since RemoveBody and CleanUp still ask it for its id. An entry that already exists
// for the id is replaced.
KessBody* KessamarManager::Register(KessBody& body, IKessamarPhysicsComponent& component) {
    body.userData = &component;
    body.SetQueryFilterBits(PhysicsMaskBits::NEWSWORTHY);
    bodyServerIDs[component.GetServerID()] = &body;
    return &body;
}

// Logs an error and returns true when the id has a body with a component. A body without userData
// does not count as taking the id. The game state is put into words only for callers that want it.
bool KessamarManager::IsIDTaken(const char* operation, const IKessamarPhysicsComponent& component,
                                bool tellsState) const {
    const KessBody* present = GetBodyByServerID(component.GetServerID());
    if (!present || !present->userData) return false;
    const std::string state =
        tellsState ? Format(" currentGameState: {0} gameMode: {1}", NameOf(sharedGameManager.currentGameState),
                            NameOf(sharedGameManager.currentGameMode))
                   : "";
    sharedGameManager.Log().Error("{0} with ID {1} when there's already a {2} there.{3}", operation,
                                  component.GetServerID(), NameOf(present->userData->GetObjectType()), state);
    return true;
}

KessBody* KessamarManager::GetBodyByServerID(int serverID) const {
    const auto body = bodyServerIDs.find(serverID);
    return body == bodyServerIDs.end() ? nullptr : body->second;
}

void KessamarManager::RemoveBody(KessBody* body) {
    if (!body) return;
    // The entry goes only if it still leads to this body. If id 7 was registered for one body and
    // then for another, removing the first leaves 7 with the second. This must happen before
    // DestroyBody, while userData can still be read.
    if (body->userData && GetBodyByServerID(body->userData->GetServerID()) == body) {
        bodyServerIDs.erase(body->userData->GetServerID());
    }
    world->DestroyBody(*body);
}

void KessamarManager::CleanUp() {
    // A copy, because DestroyBody shortens and reorders the world's own list during the loop.
    const std::vector<KessBody*> left = world->Bodies();
    for (KessBody* body : left) {
        if (const IKessamarPhysicsComponent* owner = body->userData) {
            sharedGameManager.Log().Warn("KessamarManager CleanUp destroying body with id: {0} and objecttype: {1}",
                                         owner->GetServerID(), NameOf(owner->GetObjectType()));
        }
        world->DestroyBody(*body);
    }
    if (!left.empty()) {
        sharedGameManager.Log().Error(
            "KessamarManager CleanUp called. There were world.Bodies.Count remaining bodies: {0} object pooling bug "
            "likely to occur.",
            left.size());
    }
    // The loop destroys bodies without RemoveBody, so the ids are dropped here together; they
    // would otherwise lead to bodies that are gone.
    bodyServerIDs.clear();
}

void KessamarManager::ResetWorldState() {
    CleanUp();
}

KessVec2 KessamarManager::StepPhysicsUsingVelocity(KessBody& body, KessVec2 velocity, bool collisionsEnabled) {
    if (std::isnan(velocity.x) || std::isnan(velocity.y)) {
        sharedGameManager.Log().Error("KessamarManager StepPhysicsUsingVelocity ot: {0}, LinearVelocity: {1}",
                                      body.userData ? NameOf(body.userData->GetObjectType()) : "none",
                                      velocity.ToString());
    }
    // Taken before the step, because both the wall correction and the dash check need the starting
    // point.
    const KessVec2 from = body.Position();
    body.SetLinearVelocity(velocity);
    world->Update(body, collisionsEnabled);
    if (collisionsEnabled) StepBesideWalls(*world, body, from).Correct();
    // Hard pushes make steps that are longer than a wall is thick.
    constexpr float SPEED_THROUGH_WALLS = 18;
    // At speed 18 a step covers 18 * 0.05 = 0.9, almost a whole cell. Squares are compared to save
    // the root: (15, 10) gives 325, which is above 324, and is checked.
    if (collisionsEnabled && velocity.sqrMagnitude() > SPEED_THROUGH_WALLS * SPEED_THROUGH_WALLS) {
        DashCollisionCheck(body, from, body.Position());
    }
    return body.Position();
}

// Here the world's own pushes are the only answer to walls; the corrections of the velocity step
// are not applied.
KessVec2 KessamarManager::StepPhysicsUsingForce(KessBody& body, KessVec2 force, bool collisionsEnabled) {
    body.AddForce(force);
    world->Update(body, collisionsEnabled);
    return body.Position();
}

void KessamarManager::StepPhysicsBody(KessBody& body) {
    world->Update(body);
}

// Steps the bullet first and then sweeps its circle over the way it came, so things between the
// two positions are found as well. With an owner in the world the filter can compare the owner
// with what is hit; without one, BulletOnlyFilter decides alone.
KessBody* KessamarManager::StepBulletDual(KessBody& body, int ownerID) {
    const KessBody* owner = GetBodyByServerID(ownerID);
    const KessVec2 start = body.Position();
    StepPhysicsBody(body);
    const KessRayCast way(start, body.Position());
    KessRayResult hit;
    const auto stopsBullet = [&](const KessBody& other) {
        return owner ? OwnerAndTeamBodyFilterDual(owner, other) : BulletOnlyFilter(other);
    };
    return world->CircleCast(way, body.GetRadius(), hit, stopsBullet) ? hit.Body() : nullptr;
}

bool KessamarManager::DashCollisionCheck(KessBody& playerBody, KessVec2 previousPosition, KessVec2 newPosition) {
    const KessRayCast way(previousPosition, newPosition);
    KessRayResult hit;
    // The player's own body is left out, as the sweep starts inside it.
    const auto stopsDash = [&](const KessBody& body) { return &body != &playerBody && DashCollisionFilter(body); };
    // The sweep uses a smaller circle, so the body stops a little inside the obstacle: with radius
    // 0.4 a circle of 0.3 touches first, and the body then overlaps by 0.1. Without a hit the body
    // is not touched.
    if (!world->CircleCast(way, playerBody.GetRadius() - DASH_OVERLAP, hit, stopsDash)) return false;
    playerBody.Set(hit.ComputePoint(way), 0);
    return true;
}

bool KessamarManager::IsWayFree(KessVec2 from, KessVec2 to) const {
    // The radius of the swept circle, which makes the line of sight slightly thick.
    constexpr float THIN = 0.05F;
    KessRayResult hit;
    return !world->CircleCast(KessRayCast(from, to), THIN, hit,
                              [this](const KessBody& body) { return ShotObstacleFilter(body); });
}

void KessamarManager::FixedUpdate() {
    world->Update();
}

std::size_t KessamarManager::Count() const {
    return world->Bodies().size();
}

IKessamarPhysicsComponent* KessamarManager::GetPhysicsComponentofRepairableOrResourceOrChestAtPoint(KessVec2 point) {
    const KessBodyList found =
        world->QueryPoint(point, [this](const KessBody& body) { return ResourceAndRepairableOnlyFilter(body); });
    // The world lists static bodies before moving ones, so a static body wins when several cover
    // the point.
    return found.empty() ? nullptr : found[0]->userData;
}

std::vector<IKessamarPhysicsComponent*> KessamarManager::GetPhysicsComponentsOfChestsNearPoint(KessVec2 point,
                                                                                               float radius) {
    std::vector<IKessamarPhysicsComponent*> chests;
    // The loop keeps the returned list alive, and its buffer goes back to the world when the loop
    // ends.
    for (const KessBody* body :
         world->QueryCircle(point, radius, [this](const KessBody& other) { return ChestOnlyFilter(other); })) {
        chests.push_back(body->userData);
    }
    return chests;
}

IKessamarPhysicsComponent* KessamarManager::GetPhysicsComponentofRepairableOrResourceNearPoint(KessVec2 point,
                                                                                               float radius) {
    return GetPhysicsComponentOfFilteredObjectNearPoint(
        point, radius, [this](const KessBody& body) { return ResourceAndRepairableOnlyFilter(body); });
}

IKessamarPhysicsComponent* KessamarManager::GetPhysicsComponentOfBreakableDecorationNearPoint(KessVec2 point,
                                                                                              float radius) {
    return GetPhysicsComponentOfFilteredObjectNearPoint(
        point, radius, [this](const KessBody& body) { return DecorationBreakableOnlyFilter(body); });
}

IKessamarPhysicsComponent* KessamarManager::GetPhysicsComponentOfWallNearPoint(KessVec2 point, float radius) {
    return GetPhysicsComponentOfFilteredObjectNearPoint(point, radius,
                                                        [this](const KessBody& body) { return WallOnlyFilter(body); });
}

// Distance is measured to a body's position, not to its edge, so a large body that reaches into
// the circle may lose to a small one whose position is closer. Gives null when the filter keeps
// nothing.
IKessamarPhysicsComponent* KessamarManager::GetPhysicsComponentOfFilteredObjectNearPoint(KessVec2 point, float radius,
                                                                                         const KessBodyFilter& filter) {
    IKessamarPhysicsComponent* nearest = nullptr;
    float nearestSquared = std::numeric_limits<float>::max();
    for (const KessBody* body : world->QueryCircle(point, radius, filter)) {
        const float squared = KessVec2::SqrDistance(point, body->Position());
        // Of equally near bodies the first found stays: squared distances of 4, 2.25 and 2.25 give
        // the second body.
        if (squared >= nearestSquared) continue;
        nearestSquared = squared;
        nearest = body->userData;
    }
    return nearest;
}

}  // namespace zandrel
