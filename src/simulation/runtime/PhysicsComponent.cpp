/*
 * Builds an object's body in the physics world from its definition and creation event, then keeps
 * the two in step. UseComponentData picks one of the Add methods, Awake puts the type's filter
 * bits on the body, FixedUpdate copies the body's place back into the object, and OnDespawn takes
 * the body away. The filter bits are shared state: the type queries read them and SetFlag changes
 * them. InformSensorTriggersIfNecessary compares the sensors found around the body with those
 * remembered in sensorDatas and so works out who was entered and who was left. The body can be
 * missing, and the queries have an answer for that case.
 */
#include "simulation/runtime/PhysicsComponent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "ComponentData.pb.h"

#include "core/LoggerBase.h"
#include "protocol/UpdateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/SensorComponent.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

PhysicsComponent::PhysicsComponent() = default;
PhysicsComponent::~PhysicsComponent() = default;

// --- The body ------------------------------------------------------------------------------------------------------

void PhysicsComponent::UseComponentData(const ::ComponentData::ComponentData& data) {
    using Definition = ::ComponentData::PhysicsComponentData;
    const CreateObjectEvent& event = *gameObject->creationEvent;
    const ObjectType type = gameObject->objectType;
    const KessVec2 start{event.xStartPosition, event.yStartPosition};
    KessVec2 velocity;
    if (Data().IsBulletType(type)) {
        // For a bullet the event's destination serves only to give a direction; the speed comes
        // from the definition further down.
        velocity = KessVec2{event.xDestination, event.yDestination} - start;
        if (std::isnan(velocity.x) || std::isnan(velocity.y)) {
            Log().Error("UseComponentData Bullet NaN vel {0} creationEvent {1} position {2} ", velocity.ToString(),
                        UpdateEvent(event).ToString(), start.ToString());
        }
    }

    const Definition& definition = data.physicscomponent();
    switch (definition.body_case()) {
        case Definition::kDynamicSquareTrigger:
            AddDynamicSquareTrigger(start, 0);
            break;
        case Definition::kSquareBody:
            // The same definition yields either a solid static square or a trigger, depending on
            // what the rules say about the object's type.
            if (Shared().ShouldSquareObjectHavePassthroughBody(type)) {
                AddDynamicSquareTrigger(start, 0);
            } else {
                AddSquareBody(start, 0);
            }
            break;
        case Definition::kRoundBody:
            AddRoundBody(start, 0, definition.roundbody().radius(), definition.roundbody().maxspeed(), 0);
            break;
        case Definition::kBulletBody: {
            const float speed = definition.bulletbody().maxspeed();
            // A start of (2, 3) and a destination of (5, 7) give (3, 4), which is normalized to
            // (0.6, 0.8) and at speed 10 becomes (6, 8). When no direction can be worked out and
            // the result is not a number, the bullet flies along the x axis at full speed.
            velocity = velocity.normalized() * speed;
            if (std::isnan(velocity.x) || std::isnan(velocity.y)) velocity = {speed, 0};
            AddBulletBody(start, definition.bulletbody().radius(), speed, 0);
            break;
        }
        case Definition::kRectangleBody:
            AddRectangleBody(start, {definition.rectanglebody().width(), definition.rectanglebody().height()}, 0);
            break;
        case Definition::BODY_NOT_SET:
            Log().Error("PhysicsComponent is missing physics body data. ObjectType: {0}", NameOf(type));
            break;
    }
    // This comes before the velocity is set, as SetLinearVelocity merely warns and returns when
    // there is no body.
    if (!body) Log().Error("PhysicsComponent UseComponentData failed to create body: {0}", NameOf(type));
    SetLinearVelocity(velocity);
}

// An object has at most one body, and one that is on its way out gets none. On refusal the Add
// methods leave the body pointer as it was, so a caller that wants another body has to call
// RemoveBody first.
bool PhysicsComponent::CheckCanAddBody() {
    if (body) {
        Log().Error("PhysicsComponent.set_body Setting body when a body already exists.");
        return false;
    }
    if (gameObject->markedForDeletion) {
        Log().Error("PhysicsComponent.set_body Setting body when a gameobject marked for deletion.");
        return false;
    }
    return true;
}

void PhysicsComponent::AddSquareBody(KessVec2 position, float rotation) {
    if (CheckCanAddBody()) body = Shared().kessamarManager->AddStaticSquareToWorld(position, rotation, *this);
}

void PhysicsComponent::AddDynamicSquareTrigger(KessVec2 position, float rotation) {
    if (CheckCanAddBody()) body = Shared().kessamarManager->AddDynamicSquareTriggerToWorld(position, rotation, *this);
}

void PhysicsComponent::AddRoundBody(KessVec2 position, float rotation, float radius, float maxSpeed, float height) {
    if (!CheckCanAddBody()) return;
    body = Shared().kessamarManager->AddDynamicCircleToWorld(position, rotation, *this, radius, maxSpeed, {0, height});
    // Kept so that MoveAsUsual can put the speed back after something has changed it on the body.
    // The other Add methods don't record one.
    usualMaxSpeed = maxSpeed;
    if (body) MoveAsUsual();
}

void PhysicsComponent::AddBulletBody(KessVec2 position, float radius, float maxSpeed, float rotation) {
    if (CheckCanAddBody()) {
        body = Shared().kessamarManager->AddBulletToWorld(position, radius, maxSpeed, rotation, *this);
    }
}

// The object's position is the centre of the rectangle's lower left cell.
void PhysicsComponent::AddRectangleBody(KessVec2 position, KessVec2 size, float rotation) {
    if (!CheckCanAddBody()) return;
    constexpr float HALF = KessamarManager::squareWidth / 2;
    // The corners are relative to the position and run from the lower left one by way of the upper
    // left. With a square width of 1, a size of 3 by 2 reaches from (-0.5, -0.5) to (2.5, 1.5).
    const std::array<KessVec2, 4> corners{
        {{-HALF, -HALF}, {-HALF, size.y - HALF}, {size.x - HALF, size.y - HALF}, {size.x - HALF, -HALF}}};
    body = Shared().kessamarManager->AddStaticRectangleToWorld(corners, position, rotation, this);
}

void PhysicsComponent::RemoveBody() {
    // The clean-up of the world may have destroyed it already, and another object may have got it since.
    if (body && body->userData == this) Shared().kessamarManager->RemoveBody(body);
    // Cleared even when the body was no longer this object's, so that the null checks elsewhere
    // hold.
    body = nullptr;
}

// Goes back to the filter bits of the type, which drops whatever SetFlag has changed, and then to
// the usual top speed and collision filter. The hidden state ends too, even without a body.
void PhysicsComponent::RestoreBody() {
    CalculateFilterParameters();
    if (body) MoveAsUsual();
}

// Needs a body; both callers check for one.
void PhysicsComponent::MoveAsUsual() {
    body->SetMaxSpeed(usualMaxSpeed);
    body->collisionFilter = KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(*Shared().kessamarManager);
}

// Replaces the whole set of bits rather than adding to it, so changes made through SetFlag are
// lost here.
void PhysicsComponent::CalculateFilterParameters() {
    if (body) body->SetQueryFilterBits(Data().GetFilterBits(gameObject->objectType) | PhysicsMaskBits::NEWSWORTHY);
    isHidden = false;
}

// One shared bit is enough when several categories are passed: asking for 0110 is true for a body
// with 0100. Without a body the answer is false.
bool PhysicsComponent::GetFlag(std::uint16_t categories) const {
    return body && (body->QueryFilterBits() & categories) != 0;
}

void PhysicsComponent::SetFlag(std::uint16_t category, bool value) {
    if (!body) return;
    // The category is taken out first and put back only for true, so the other bits survive. From
    // 0101, category 0100 with false leaves 0001.
    const std::uint16_t others = body->QueryFilterBits() & static_cast<std::uint16_t>(~category);
    body->SetQueryFilterBits(value ? others | category : others);
}

// --- A life --------------------------------------------------------------------------------------------------------

void PhysicsComponent::Awake() {
    playerComponent = gameObject->player;
    sensorComponent = gameObject->sensor;
    // The bits go onto the body itself, so UseComponentData must have made it by now; otherwise
    // the type queries would go on without the bits of the object's type.
    CalculateFilterParameters();
}

void PhysicsComponent::OnSpawnOld() {
    objectNetworkHandler = gameObject->networkHandler;
}

void PhysicsComponent::OnAddedToScene() {
    IOComponent::OnAddedToScene();
    objectNetworkHandler = gameObject->networkHandler;
}

void PhysicsComponent::OnDespawn() {
    // The body goes before the sensors are told, so those who listen for the departure get a
    // visitor whose type queries all answer false. They can still rely on its id and object type.
    RemoveBody();
    beingChasedBy = nullptr;
    LeaveSensors();
}

void PhysicsComponent::FixedUpdate() {
    // The copy goes one way, from body to object. A transform written straight into the object is
    // overwritten at the next pass, so moves have to go through SetTransform.
    if (body) gameObject->transform = {body->Position(), body->angle};
}

void PhysicsComponent::HalfSecondUpdate() {}

// --- Sensors -------------------------------------------------------------------------------------------------------

void PhysicsComponent::LeaveSensors() {
    // The list is emptied before anyone is told. A listener that causes a second call finds
    // nothing left, so no sensor hears of the same departure twice, and the loop runs over a copy
    // that nobody else can change.
    const std::vector<SensorData> left = std::exchange(sensorDatas, {});
    for (const SensorData& data : left) {
        if (data.sensor) data.sensor->SensorUntriggered(*this);
    }
}

bool PhysicsComponent::TouchesGround() const {
    return !playerComponent || playerComponent->sharedPlayerComponent->IsAliveOrSpawnOrRespawn();
}

void PhysicsComponent::InformSensorTriggersIfNecessary() {
    if (gameObject->markedForDeletion) return;
    if (!body) {
        Log().Warn(
            "PhysicsComponent InformSensorTriggersIfNecessary() Called on object with null kessBody. objectType: {0} "
            "id: {1}",
            NameOf(gameObject->objectType), gameObject->serverObjectID);
        return;
    }
    KessamarManager& physics = *Shared().kessamarManager;
    const auto reachesMe = [&](const KessBody& other) { return physics.SensorBodyFilterDual(body, other); };
    // The box only gathers candidates around the body; the filter then decides which of the
    // sensors really reach it.
    const KessBodyList found = physics.world->QueryAABB(KessAABB(body->Position(), Data().sensorTriggerExtents),
                                                        reachesMe, PhysicsMaskBits::SENSOR);

    // Every remembered sensor counts as left until the search finds it again. A visitor that no
    // longer touches the ground confirms none of them, and so leaves them all.
    for (SensorData& data : sensorDatas)
        data.inSensor = false;
    for (const KessBody* sensorBody : found) {
        const PhysicsComponent* owner = PhysicsComponent::Of(sensorBody);
        SensorComponent* sensor = owner ? owner->sensorComponent : nullptr;
        // The one before may have killed the visitor.
        if (!sensor || owner->gameObject->markedForDeletion || !TouchesGround()) continue;
        // Such a sensor is told at each check and is not remembered, so it never hears of a
        // departure.
        if (!sensor->allowUntrigger) {
            sensor->SensorTriggered(*this);
            continue;
        }
        const auto known = std::find_if(sensorDatas.begin(), sensorDatas.end(),
                                        [&](const SensorData& data) { return data.sensor == sensor; });
        if (known != sensorDatas.end()) {
            known->inSensor = true;
        } else {
            // Remembered before it is told, so that a listener that makes the visitor leave its
            // sensors finds this one in the list as well.
            sensorDatas.push_back({sensor, true});
            sensor->SensorTriggered(*this);
        }
    }
    // Goes by index and reads the size anew each time, since a listener may change the list. After
    // an erase the index stays, because the next entry has moved into the gap: with A inside, B
    // gone and C inside, B is erased at 1 and C is then looked at in the same place.
    for (std::size_t i = 0; i < sensorDatas.size();) {
        if (sensorDatas[i].inSensor) {
            ++i;
            continue;
        }
        // The reference is copied out and the entry erased before the call, so nothing here points
        // into the list while listeners run.
        const Ref<SensorComponent> sensor = sensorDatas[i].sensor;
        sensorDatas.erase(sensorDatas.begin() + static_cast<std::ptrdiff_t>(i));
        if (sensor) sensor->SensorUntriggered(*this);
    }
}

// --- Answers about the object --------------------------------------------------------------------------------------

void PhysicsComponent::SetTransform(KessVec2 position, float rotation) {
    // Moves the body alone; the object's own transform follows in FixedUpdate.
    if (body) body->Set(position, rotation);
}

void PhysicsComponent::SetLinearVelocity(KessVec2 velocity) {
    if (!body) {
        Log().Warn("PhysicsComponent SetLinearVelocity body is null ");
        return;
    }
    if (std::isnan(velocity.x) || std::isnan(velocity.y)) {
        Log().Error("PhysicsComponent SetLinearVelocity set LinearVelocity to: {0}", velocity.ToString());
    }
    body->SetLinearVelocity(velocity);
}

int PhysicsComponent::GetServerID() const {
    return gameObject->serverObjectID;
}
ObjectType PhysicsComponent::GetObjectType() const {
    return gameObject->objectType;
}
KessVec2 PhysicsComponent::GetPosition() const {
    return body ? body->Position() : KessVec2{};
}
float PhysicsComponent::GetRotation() const {
    return body ? body->angle : 0;
}

float PhysicsComponent::GetLastSimulationTime() const {
    return playerComponent && IsPlayerType() ? playerComponent->lastConsumedSimulationTime : 0;
}

// This and the queries below go by the bits on the body, not by the object type, so SetFlag
// changes their answers and an object without a body is none of these.
bool PhysicsComponent::IsPlayerType() const {
    return GetFlag(PhysicsMaskBits::PLAYER);
}
bool PhysicsComponent::IsBulletType() const {
    return GetFlag(PhysicsMaskBits::BULLET);
}
bool PhysicsComponent::IsTerrainTileType() const {
    return GetFlag(PhysicsMaskBits::TERRAIN);
}
bool PhysicsComponent::IsBulletObstacleType() const {
    return GetFlag(PhysicsMaskBits::BULLET_OBSTACLE);
}
bool PhysicsComponent::IsBulletPassThroughType() const {
    return GetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH);
}
bool PhysicsComponent::IsRepairableType() const {
    return GetFlag(PhysicsMaskBits::REPAIRABLE);
}
bool PhysicsComponent::IsAIOpponentType() const {
    return GetFlag(PhysicsMaskBits::AI_OPPONENT);
}
bool PhysicsComponent::IsInGameChestType() const {
    return GetFlag(PhysicsMaskBits::CHEST);
}
bool PhysicsComponent::IsDamageableType() const {
    return GetFlag(PhysicsMaskBits::DAMAGEABLE);
}
bool PhysicsComponent::IsMeleeDamageableType() const {
    return GetFlag(PhysicsMaskBits::MELEE_DAMAGEABLE);
}
bool PhysicsComponent::IsAIObjectType() const {
    return GetFlag(PhysicsMaskBits::AI_OBJECT);
}
bool PhysicsComponent::IsDroppedItemType() const {
    return GetFlag(PhysicsMaskBits::DROPPED_ITEM);
}
bool PhysicsComponent::IsResourceType() const {
    return GetFlag(PhysicsMaskBits::RESOURCE);
}

int PhysicsComponent::GetTeamID() const {
    return objectNetworkHandler ? objectNetworkHandler->teamID : SharedGameManager::NO_TEAM_ID;
}

// Names the owner only while it has a body in the world, whereas GetOwnerID gives the stored id
// regardless. For an owner 12 whose body is gone, this returns -1 and GetOwnerID still returns 12.
int PhysicsComponent::GetOwnerServerID() const {
    if (!objectNetworkHandler) return -1;
    const int ownerID = objectNetworkHandler->ownerID;
    return Shared().kessamarManager->GetBodyByServerID(ownerID) ? ownerID : -1;
}

int PhysicsComponent::GetOwnerID() const {
    return objectNetworkHandler ? objectNetworkHandler->ownerID : -1;
}

// The team is read from the owner's own component, found through its body, so it is -1 once that
// body is gone.
int PhysicsComponent::GetOwnerTeamID() const {
    if (!objectNetworkHandler) return -1;
    const KessBody* owner = Shared().kessamarManager->GetBodyByServerID(objectNetworkHandler->ownerID);
    return owner && owner->userData ? owner->userData->GetTeamID() : -1;
}

PlayerState PhysicsComponent::GetPlayerState() const {
    return playerComponent && IsPlayerType() ? playerComponent->sharedPlayerComponent->playerState
                                             : PlayerState::UNINITIALIZED;
}

float PhysicsComponent::GetSensorRadius() const {
    return sensorComponent ? sensorComponent->sensorRadius : 0;
}

// False when nothing chases the object and also when the hunter asking is the one that does, so a
// hunter doesn't give up its own prey.
bool PhysicsComponent::IsChasedByAnotherThan(const KessBody* hunter) const {
    return beingChasedBy && !(beingChasedBy == hunter);
}

SharedAbilityHandler* PhysicsComponent::GetSharedAbilityHandler() const {
    return objectNetworkHandler ? objectNetworkHandler->sharedAbilityHandler.get() : nullptr;
}

}  // namespace zandrel
