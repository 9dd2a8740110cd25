/*
 * Gives an object its body in the client's physics world while the object is in use, and answers
 * the rules' questions about it. Spawning reads the object's physics component from the
 * configuration, picks a shape and puts the body into the world by way of ReplaceBody; despawning
 * takes it out again and ends the tracking in GameManager. Commands and steps move the body, and
 * SetTransformFromPhysicsBody then copies its place and angle to what is seen. The body can be
 * missing, so code that uses it tests for null first. Type questions are answered from the body's
 * filter bits, while team, owner and player answers come from the object's other parts.
 */
#include "client/objects/ClientPhysicsComponent.h"

#include <array>
#include <cmath>

#include "ComponentData.pb.h"

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/RotationUtil.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

// --- A life ---------------------------------------------------------------------------------------------------------

void ClientPhysicsComponent::OnCreated() {
    ObjectPart::OnCreated();
    if (!identity) Log().Error("Missing zandrelObjectComponent: {0}", object.name);
    // Objects are used repeatedly, so the body is made on spawning and not on creation. Without a
    // ScavenoRecyclableObject nothing is bound here, and there is no body until one of the
    // Set...Body methods is called directly.
    if (auto* uses = object.Find<ScavenoRecyclableObject>()) {
        uses->Bind(*this, object_order::PHYSICS, &ClientPhysicsComponent::OnSpawned, nullptr,
                   &ClientPhysicsComponent::OnDespawned);
    }
}

void ClientPhysicsComponent::OnSpawned() {
    // MakeBody can return without making a body, and then nothing else would overwrite these two
    // values. OnDespawned does not reset isObscuredByLighting, so without this line it would carry
    // over from the previous use.
    serverID = 0;
    isObscuredByLighting = false;
    if (!identity) return;
    // Has to be set before MakeBody, which reads it to tell bullets from other objects and to
    // choose between a solid and a passthrough square.
    objectType = identity->objectType;
    MakeBody();
    // Done even if no body was made, so the object can still be found by its server ID.
    gameManager.TrackObjectByCPC(identity->serverObjectID, *this);
}

void ClientPhysicsComponent::OnDespawned() {
    RemoveBody();
    // The identity's ID comes first because it is the one OnSpawned tracked the object under;
    // serverID is still 0 for an object that never got a body.
    const int id = identity ? identity->serverObjectID : serverID;
    // Erased only while the entry still points here. If another component is tracked under the
    // same ID by now, its entry has to stay.
    if (gameManager.GetPhysicsComponentByServerID(id) == this) gameManager.clientPhysicsComponents.Erase(id);
    serverID = 0;
    objectType = ObjectType::UNINITIALIZED;
}

void ClientPhysicsComponent::OnDestroyed() {
    // An object can be destroyed while in use. The body's userData and the tracking entry would
    // then point to a component that no longer exists. After an ordinary despawn the second call
    // finds no body to remove.
    OnDespawned();
}

void ClientPhysicsComponent::MakeBody() {
    using Definition = ::ComponentData::PhysicsComponentData;
    const ::ComponentData::ComponentData* component =
        identity->objectData ? ConfigurationManager::GetComponentData(*identity->objectData,
                                                                      ::ComponentData::ComponentData::kPhysicsComponent)
                             : nullptr;
    // An object without configuration data or without a physics component simply has no body; this
    // is not logged.
    if (!component) return;

    const int id = identity->serverObjectID;
    Vector2 position;
    Vector2 travel;
    float rotation = 0;
    if (const auto& event = identity->creationEvent) {
        position = {event->xStartPosition, event->yStartPosition};
        // A bullet has no rotation of its own in the event: it faces from its start to its
        // destination. From (2, 3) to (5, 7) the travel is (3, 4) and the rotation atan2(4, 3),
        // about 0.93 radians. Other objects carry a rotation enum, which is converted instead.
        if (Shared().gameData->IsBulletType(objectType)) {
            travel = Vector2{event->xDestination, event->yDestination} - position;
            rotation = std::atan2(travel.y, travel.x);
        } else {
            rotation = RotationUtil::ConvertRotationEnumToFloat(event->rotation);
        }
    }

    const Definition& definition = component->physicscomponent();
    // There is no default case, so a new kind of body in the definition needs a case here;
    // otherwise its objects would get no body and no log entry.
    switch (definition.body_case()) {
        case Definition::kDynamicSquareTrigger:
            return SetDynamicSquareTriggerBody(position, rotation, id, objectType);
        case Definition::kSquareBody:
            // The same configured square becomes a trigger for types that can be passed through,
            // and a static square for the rest.
            return Shared().ShouldSquareObjectHavePassthroughBody(objectType)
                       ? SetDynamicSquareTriggerBody(position, rotation, id, objectType)
                       : SetSquareBody(position, rotation, id, objectType);
        case Definition::kRoundBody:
            return SetCircleBody(position, rotation, id, objectType, definition.roundbody().radius(),
                                 definition.roundbody().maxspeed(), 0);
        case Definition::kBulletBody: {
            const float speed = definition.bulletbody().maxspeed();
            SetBulletBody(position, definition.bulletbody().radius(), speed, rotation, id, objectType);
            // Must follow SetBulletBody, since SetLinearVelocity does nothing without a body. The
            // travel is reduced to its direction first, so distance does not affect speed: a
            // travel of (3, 4) at speed 10 gives (6, 8).
            return SetLinearVelocity(ToKess(travel.Normalized() * speed));
        }
        case Definition::kRectangleBody:
            return SetRectangleBody(position, {definition.rectanglebody().width(), definition.rectanglebody().height()},
                                    rotation, id, objectType);
        case Definition::BODY_NOT_SET:
            Log().Error("PhysicsComponent is missing physics body data. ObjectType: {0}", NameOf(objectType));
    }
}

// --- The body -------------------------------------------------------------------------------------------------------

template <class Add>
void ClientPhysicsComponent::ReplaceBody(int newServerID, ObjectType newObjectType, const Add& add) {
    // The old body goes first, as `body` is the only pointer held to it and is overwritten below.
    RemoveBody();
    // ID and type are set before `add` hands this component to the physics, so that it already
    // answers with the new values there.
    serverID = newServerID;
    objectType = newObjectType;
    body = add(*Shared().kessamarManager);
    // The bits start again from the type's defaults, so whatever SetFlag changed on the old body
    // is lost and has to be set again by the caller.
    if (body) body->SetQueryFilterBits(Shared().gameData->GetFilterBits(objectType));
    isObscuredByLighting = Shared().gameData->IsObscuredByLightingType(objectType);
}

void ClientPhysicsComponent::SetDynamicSquareTriggerBody(Vector2 position, float rotation, int newServerID,
                                                         ObjectType newObjectType) {
    ReplaceBody(newServerID, newObjectType, [&](KessamarManager& physics) {
        return physics.AddDynamicSquareTriggerToWorld(ToKess(position), rotation, *this);
    });
}

void ClientPhysicsComponent::SetSquareBody(Vector2 position, float rotation, int newServerID,
                                           ObjectType newObjectType) {
    ReplaceBody(newServerID, newObjectType, [&](KessamarManager& physics) {
        return physics.AddStaticSquareToWorld(ToKess(position), rotation, *this);
    });
}

void ClientPhysicsComponent::SetCircleBody(Vector2 position, float rotation, int newServerID, ObjectType newObjectType,
                                           float radius, float maxSpeed, float height) {
    ReplaceBody(newServerID, newObjectType, [&](KessamarManager& physics) {
        KessBody* circle =
            physics.AddDynamicCircleToWorld(ToKess(position), rotation, *this, radius, maxSpeed, {0, height});
        // The filter is bound to the same manager that holds the body. Of the bodies made here,
        // only circles get one.
        if (circle) circle->collisionFilter = KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(physics);
        return circle;
    });
}

void ClientPhysicsComponent::SetBulletBody(Vector2 position, float radius, float speed, float rotation, int newServerID,
                                           ObjectType newObjectType) {
    ReplaceBody(newServerID, newObjectType, [&](KessamarManager& physics) {
        return physics.AddBulletToWorld(ToKess(position), radius, speed, rotation, *this);
    });
}

// The object's position is the middle of the rectangle's lower left cell.
void ClientPhysicsComponent::SetRectangleBody(Vector2 position, Vector2 size, float rotation, int newServerID,
                                              ObjectType newObjectType) {
    constexpr float HALF = KessamarManager::squareWidth / 2;
    // Corners are relative to the position, going from lower left up and around. With a
    // squareWidth of 1 and a size of 2 by 1 they are (-0.5, -0.5), (-0.5, 0.5), (1.5, 0.5) and
    // (1.5, -0.5).
    const std::array<KessVec2, 4> corners{
        {{-HALF, -HALF}, {-HALF, size.y - HALF}, {size.x - HALF, size.y - HALF}, {size.x - HALF, -HALF}}};
    ReplaceBody(newServerID, newObjectType, [&](KessamarManager& physics) {
        return physics.AddStaticRectangleToWorld(corners, ToKess(position), rotation, this);
    });
}

// When the whole world was cleaned up, the body may be another object's by now.
void ClientPhysicsComponent::RemoveBody() {
    // userData tells whether the body still belongs to this component; if not, only the pointer is
    // dropped.
    if (body && body->userData == this) Shared().kessamarManager->RemoveBody(body);
    body = nullptr;
}

bool ClientPhysicsComponent::GetFlag(std::uint16_t flag) const {
    // False without a body, so every Is...Type question below is also answered with false then. If
    // several bits are passed, one match is enough.
    return body && (body->QueryFilterBits() & flag) != 0;
}

void ClientPhysicsComponent::SetFlag(std::uint16_t flag, bool value) {
    if (!body) return;
    // The complement is computed as an int, hence the cast back to 16 bits. Bits 0110 with flag
    // 0010 leave 0100 as the others; true then gives 0110 again, false gives 0100.
    const std::uint16_t others = body->QueryFilterBits() & static_cast<std::uint16_t>(~flag);
    body->SetQueryFilterBits(value ? others | flag : others);
}

// --- Movement -------------------------------------------------------------------------------------------------------

void ClientPhysicsComponent::SetLinearVelocity(KessVec2 velocity) {
    if (body) body->SetLinearVelocity(velocity);
}

void ClientPhysicsComponent::SetHeight(float newHeight) {
    // Body and graphics are lifted independently, as either may be missing. The height belongs to
    // the current body: one made later starts from its own origin, which is why SetCircleBody
    // takes a height.
    if (body) body->SetBodySpaceOrigin({0, newHeight});
    if (graphicsHandler) graphicsHandler->SetHeight(newHeight);
}

void ClientPhysicsComponent::SetPositionAndRotation(KessVec2 position, float rotation) {
    if (body) body->Set(position, rotation);
}

void ClientPhysicsComponent::StepPhysicsBody() {
    if (body) Shared().kessamarManager->StepPhysicsBody(*body);
}

void ClientPhysicsComponent::ApplyCommand(const PlayerCommandEvent& command) {
    if (!body) return;
    // Moves this one body by the command's direction, which is passed on as it came, without being
    // normalized here.
    Shared().kessamarManager->StepPhysicsUsingVelocity(*body, {command.xDirection, command.yDirection}, true);
}

void ClientPhysicsComponent::SetTransformFromPhysicsBody() {
    constexpr float FAR = 0.5F;
    if (!body) return;
    const Vector2 position = ToEngine(body->Position());
    // Only reported: the loot is moved all the same. The distance is measured from the place shown
    // so far, so this has to come before SetPosition.
    if (objectType == ObjectType::LOOT && Distance(transform.Position().Flat(), position) > FAR) {
        Log().Warn(
            "ClientPhysicsComponent SetTransformFromPhysicsBody moving loot object with id: {0} to position: {1}, {2}",
            serverID, position.x, position.y);
    }
    transform.SetPosition(position);
    // The body's angle is in radians and the transform takes degrees: half of pi becomes 90.
    transform.SetRotation(body->angle * DEGREES_PER_RADIAN);
}

// --- Answers about the object ---------------------------------------------------------------------------------------

KessVec2 ClientPhysicsComponent::GetPosition() const {
    if (body) return body->Position();
    Log().Error("ClientPhysicsComponent GetPosition() called but body is null");
    return {};
}

float ClientPhysicsComponent::GetRotation() const {
    if (body) return body->angle;
    Log().Error("ClientPhysicsComponent GetRotation() called but body is null");
    return 0;
}

float ClientPhysicsComponent::GetLastSimulationTime() const {
    // The interface requires an answer, so the client logs the call and gives its smoothed server
    // time, not a time belonging to this body.
    Log().Error(
        "ClientPhysicsComponent GetLastSImulationTime() is being called, but is only used for Server building "
        "Updates.");
    return gameManager.smoothLocalServerTime;
}

bool ClientPhysicsComponent::IsPlayerType() const {
    return GetFlag(PhysicsMaskBits::PLAYER);
}
bool ClientPhysicsComponent::IsBulletType() const {
    return GetFlag(PhysicsMaskBits::BULLET);
}
bool ClientPhysicsComponent::IsTerrainTileType() const {
    return GetFlag(PhysicsMaskBits::TERRAIN);
}
bool ClientPhysicsComponent::IsBulletObstacleType() const {
    return GetFlag(PhysicsMaskBits::BULLET_OBSTACLE);
}
bool ClientPhysicsComponent::IsBulletPassThroughType() const {
    return GetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH);
}
bool ClientPhysicsComponent::IsRepairableType() const {
    return GetFlag(PhysicsMaskBits::REPAIRABLE);
}
bool ClientPhysicsComponent::IsAIOpponentType() const {
    return GetFlag(PhysicsMaskBits::AI_OPPONENT);
}
bool ClientPhysicsComponent::IsInGameChestType() const {
    return GetFlag(PhysicsMaskBits::CHEST);
}

int ClientPhysicsComponent::GetTeamID() const {
    // Read from the network handler, while GetOwnerTeamID reads the identity's own teamID. The two
    // are separate fields and need not agree at every moment.
    if (clientObjectNetworkHandler) return clientObjectNetworkHandler->teamID;
    Log().Warn("ClientPhysicsComponent GetTeamID, clientObjectNetworkHandler is null");
    return -1;
}

int ClientPhysicsComponent::GetOwnerTeamID() const {
    return identity ? identity->teamID : -1;
}

int ClientPhysicsComponent::GetOwnerServerID() const {
    if (clientObjectNetworkHandler) return clientObjectNetworkHandler->ownerID;
    Log().Warn("ClientPhysicsComponent GetOwnerServerID, clientObjectNetworkHandler is null");
    return -1;
}

int ClientPhysicsComponent::GetOwnerID() const {
    // The fallback here is 0, unlike the -1 of GetOwnerServerID, so callers cannot test both for
    // the same value.
    return identity ? identity->ownerID : 0;
}

PlayerState ClientPhysicsComponent::GetPlayerState() const {
    // IsPlayerType needs a body, so even a player's object reports UNINITIALIZED while it has
    // none.
    const bool isPlayer = playerHandler && playerHandler->sharedPlayerComponent && IsPlayerType();
    return isPlayer ? playerHandler->sharedPlayerComponent->playerState : PlayerState::UNINITIALIZED;
}

SharedAbilityHandler* ClientPhysicsComponent::GetSharedAbilityHandler() const {
    // The network handler keeps ownership. The result is null as well while no ability handler has
    // been needed yet, so callers have to test it.
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->sharedAbilityHandler.get() : nullptr;
}

}  // namespace zandrel
