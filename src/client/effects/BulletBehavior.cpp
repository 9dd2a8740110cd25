/*
 * Shows one projectile from its creation event to its end, in step with the server.
 * SetupBulletFromAbilityEvent sets look, aim and state; then OnFrame moves the object and its
 * picture, while OnFixedStep moves a physics body and may find a hit first. A normal end needs two
 * things in either order: the picture has gone its range, and the server's event has come.
 * ReachEnd and OnDeletionEventForBullet learn from bulletState whether the other was first, and
 * the second one calls BulletDestroyed. Objects are used again, so OnSpawned clears what a flight
 * leaves behind.
 */
#include "client/effects/BulletBehavior.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/app/SoundType.h"
#include "client/arena/TileMapManager.h"
#include "client/effects/BulletInfo.h"
#include "client/effects/DecalManager.h"
#include "client/effects/Direction.h"
#include "client/effects/PolishManager.h"
#include "client/effects/UnseenShooter.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/KessExtensions.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/ProjectileKinds.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// Under closed roofs, and behind what stands in front.
constexpr const char* AMONG_OTHERS = "Decorations";
// Heights of the picture above the object. What flies over walls sinks from the first to the
// second; the rest stays at the first.
constexpr float START_HEIGHT = 0.5F;
constexpr float TARGET_HEIGHT = 0.15F;

// These turn at a steady rate, so ShowInFlight does not point them along their arc.
bool Tumbles(ObjectType type) {
    return ProjectileKindOf(type).explodesLater || type == ObjectType::BULLET_CATAPULT_BALL ||
           type == ObjectType::BULLET_NINJA || type == ObjectType::BULLET_CREEP_NINJA ||
           type == ObjectType::BULLET_ROCK;
}

// Decides whether an explosion radius is looked up; with a radius of 0, ShowEnd shows a plain hit.
bool Explodes(ObjectType type) {
    return ProjectileKindOf(type).explodesLater || type == ObjectType::BULLET_CATAPULT_BALL ||
           type == ObjectType::BULLET_FIREBALL || type == ObjectType::CHAIN_LIGHTNING ||
           type == ObjectType::BULLET_ICE_PRINCESS || type == ObjectType::BULLET_CREEP_ICE_PRINCESS;
}

SoundType SoundOfLanding(ObjectType type) {
    switch (type) {
        case ObjectType::BULLET_LONG_SHOT:
            return SoundType::BULLET_LONG_SHOT_LAND;
        case ObjectType::BULLET_ROCK:
            return SoundType::BULLET_ROCK_LAND;
        case ObjectType::BULLET_ICE_PRINCESS:
            return SoundType::BULLET_ICE_PRINCESS_LAND;
        default:
            return SoundType::NONE;
    }
}

// The longer axis decides, and a tie goes to the vertical: (3, -2) is RIGHT, (2, -2) is DOWN.
AnimationDirection DirectionOf(Vector2 flight) {
    if (std::abs(flight.x) > std::abs(flight.y)) {
        return flight.x < 0 ? AnimationDirection::LEFT : AnimationDirection::RIGHT;
    }
    return flight.y < 0 ? AnimationDirection::DOWN : AnimationDirection::UP;
}

/// The last one that fits this wall and this flight, or else the first that fits everywhere; none may be left.
const DecalInfo* PickDecal(std::span<const DecalInfo> infos, ObjectType hit, Vector2 flight) {
    const bool isInWall = hit == ObjectType::STRONG_WALL;
    const DecalInfo* picked = nullptr;
    for (const DecalInfo& info : infos) {
        // Such a mark is left out where something other than a strong wall was hit.
        if (info.doNotSpawnOnHit && hit != ObjectType::UNINITIALIZED && !isInWall) continue;
        const bool isAnywhere = info.direction == AnimationDirection::NONE;
        // One with a direction replaces whatever was picked, but counts only in a strong wall. One
        // for everywhere is taken only while there is none, so it cannot push out a better one.
        if (isAnywhere ? !picked : isInWall && info.direction == DirectionOf(flight)) picked = &info;
    }
    return picked;
}

}  // namespace

// The parabola is 0 at both ends and MAX_HEIGHT halfway: for a range of 8, a is -MAX_HEIGHT / 16
// and b is MAX_HEIGHT / 2, which at 4 gives -1 + 2 = 1 times MAX_HEIGHT. A range of 0 gives a flat
// one, without dividing by zero.
BulletBehavior::Arc::Arc(float range)
    : a(range > 0 ? -4 * MAX_HEIGHT / (range * range) : 0), b(range > 0 ? 4 * MAX_HEIGHT / range : 0) {}

// --- A life ---------------------------------------------------------------------------------------------------------

void BulletBehavior::OnCreated() {
    ObjectPart::OnCreated();
    spriteRenderer = object.FindChild("Picture")->Find<SpriteRenderer>();
    trail = object.FindChild("Trail")->Find<SpriteRenderer>();
    object.Find<ScavenoRecyclableObject>()->Bind(*this, object_order::BEHAVIOUR, &BulletBehavior::OnSpawned,
                                                 &BulletBehavior::OnAddedToScene, &BulletBehavior::OnDespawned);
}

// A field that a flight changes and that the setup does not write has to be reset here, or the
// next projectile in this object inherits it.
void BulletBehavior::OnSpawned() {
    bulletState = BulletState::UNINITIALIZED;
    rotateWhileAlive = piercesTargets = fliesOverWalls = hasArc = hasLanded = false;
    framesFlown = 0;
    usedLifeTime = explosionRadius = nextShedding = 0;
    objectTypeHitByBullet = ObjectType::UNINITIALIZED;
    graphicsHandler->ResetState();
    gameManager.objectManager->AddNonPlayerObject(object);
}

void BulletBehavior::OnAddedToScene() {
    // Without the event the state stays UNINITIALIZED, and neither OnFrame nor OnFixedStep moves
    // the bullet.
    if (identity->creationEvent) SetupBulletFromAbilityEvent(*identity->creationEvent);
}

void BulletBehavior::OnDespawned() {
    StopRoutines();
    graphicsHandler->DisableGraphics();
}

// ChooseLook has to come before TakeAim, which already draws the first moment and reads info for
// it. The state comes last, as it is what sets the flight going.
void BulletBehavior::SetupBulletFromAbilityEvent(const CreateObjectEvent& event) {
    constexpr Color RED{1, 0, 0, 1};
    const GameData& data = *Shared().gameData;
    objectType = event.objectType;
    fliesOverWalls = data.IsFlyingBullet(objectType);
    rotateWhileAlive = Tumbles(objectType);
    float charge = 0;
    if (PlayerHandler* owner = gameManager.GetPlayer(event.ownerID); owner && data.IsChargeableBullet(objectType)) {
        const float chargeTime = owner->GetAndResetChargeTime();
        // The first second counts for nothing: with a maxTimeForCharge of 2, 1 second gives 0, 2
        // give 0.5, and 3 or more give 1. Without an owner the charge stays 0.
        if (chargeTime > 0) charge = std::clamp((chargeTime - 1) / data.maxTimeForCharge, 0.0F, 1.0F);
    }
    piercesTargets = objectType == ObjectType::BULLET_SHAMAN || objectType == ObjectType::BULLET_TRIDENT ||
                     (objectType == ObjectType::BULLET_ROCK && charge >= 1);
    if (Explodes(objectType)) {
        explosionRadius = data.GetStartStatisticForObjectType(objectType, StatisticType::AOE_RADIUS, true);
    }
    ChooseLook(event, charge);
    if (ProjectileKindOf(objectType).explodesLater) graphicsHandler->FlashColor(RED, 20, 0.5F);
    ShowOn(fliesOverWalls ? "Fog" : AMONG_OTHERS);
    TakeAim(event);
    bulletState = BulletState::SIMULATING;
}

void BulletBehavior::ShowOn(const char* layer) {
    spriteRenderer->SetLayer(layer);
    trail->SetLayer(layer);
}

void BulletBehavior::ChooseLook(const CreateObjectEvent& event, float charge) {
    info = &FindBulletInfo(objectType);
    const int skin = gameManager.metagameManager->GetSkinIDForPlayer(event.ownerID);
    const bool isReturning =
        StatisticValueTools::GetStatisticValueByType(event.statistics, StatisticType::LIFETIME) == -1;
    // A picture for the charge goes before that of the skin.
    const SpritePtr charged = FindChargeFrame(scene.sprites, objectType, charge);
    spriteRenderer->sprite =
        charged ? charged : FindBulletSprite(scene.sprites, objectType, skin, identity->IsFriendly(), isReturning);
    Color trailColor = info->trailColor;
    if (objectType == ObjectType::BULLET_SHAMAN) {
        const PolishManager& polish = *gameManager.polishManager;
        trailColor = identity->IsFriendly() ? polish.friendlyColor : polish.enemyColor;
        graphicsHandler->SetBaseColor(trailColor);
    }
    trail->color = trailColor;
    trail->object.SetActive(
        gameManager.performanceManager->IsInGameFeatureEnabled(InGameFeature::BULLET_PARTICLE_TRAILS));
}

void BulletBehavior::TakeAim(const CreateObjectEvent& event) {
    constexpr float USUAL_SPEED = 10;
    constexpr float SHORTEST_FLIGHT = 0.1F;
    startPosition = {event.xStartPosition, event.yStartPosition};
    endPosition = {event.xDestination, event.yDestination};
    // No comparison with NaN is true, so the flight would never reach its range. With the start as
    // its end, the range is 0 and the first frame reaches it.
    if (std::isnan(endPosition.x) || std::isnan(endPosition.y)) {
        Log().Error("BulletBehavior SetupBulletFromAbilityEvent but bad endPosition: isNaN is true. creationEvent: {0}",
                    UpdateEvent(event).ToString());
        endPosition = startPosition;
    }
    transform.SetPosition(startPosition);
    transform.SetRotation(0);
    SetRange();
    const float configured = Shared().gameData->GetStartStatisticForObjectType(objectType, StatisticType::SPEED, true);
    // A negative speed from the rules is replaced by the usual one; 0 is kept.
    const float speed = configured < 0 ? USUAL_SPEED : configured;
    const Vector2 way = endPosition - startPosition;
    bulletVelocity = way.Normalized() * speed;
    // An arc needs more than 0.1 seconds in the air: 5 units at speed 10 take 0.5 and get one, 0.8
    // units take 0.08 and stay flat. The test of the speed comes first and keeps 0 out of the
    // division.
    hasArc = fliesOverWalls && speed > 1 && desiredRange / speed > SHORTEST_FLIGHT;
    arc = Arc(hasArc ? desiredRange : 0);
    // What neither tumbles nor has an arc keeps this angle, since ShowInFlight turns only the
    // others.
    spriteRenderer->transform.SetLocalRotation(AngleOf(way));
    ShowInFlight(0);
}

// Called again when the server tells the true end, which makes a flight under way shorter or
// longer.
void BulletBehavior::SetRange() {
    desiredRange = Distance(startPosition, endPosition);
}

// While it waits for the server, only what explodes later still shows; the rest seems gone
// already.
bool BulletBehavior::IsBulletVisible() const {
    if (bulletState == BulletState::DEAD) return false;
    return bulletState != BulletState::DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT ||
           ProjectileKindOf(objectType).explodesLater;
}

// --- Flight ---------------------------------------------------------------------------------------------------------

void BulletBehavior::OnFrame() {
    if (bulletState == BulletState::DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT) return WaitForServer();
    if (bulletState == BulletState::UNINITIALIZED || bulletState == BulletState::DEAD) return;
    constexpr int FIRST_WITH_OWNER_LIT = 2;
    // Equal, not greater, so the owner is checked once per flight.
    if (++framesFlown == FIRST_WITH_OWNER_LIT) CheckOwnerIsSeen();
    Fly(scene.time.delta);
}

void BulletBehavior::CheckOwnerIsSeen() {
    const PlayerHandler* owner = gameManager.GetPlayer(identity->ownerID);
    if (!owner) return;
    const std::string shot =
        Format("bulletType {0}, bulletStartPos ({1}, {2})", NameOf(objectType), startPosition.x, startPosition.y);
    const auto unseen = DescribeUnseenShooter(gameManager, *owner, shot);
    if (unseen) Log().Error("Owner of bullet is not visible (invisible hacker?): {0}", *unseen);
}

void BulletBehavior::WaitForServer() {
    constexpr double LONGEST_WAIT = 2;
    // Ends the bullet when the server has been silent for 2 seconds after the arrival. Nothing is
    // logged while the game changes its state or on the ending screen; after the end of the mode
    // it is a warning, otherwise an error.
    if (scene.time.now - waitingStateStartTime <= LONGEST_WAIT) return;
    const SharedGameManager& shared = Shared();
    if (!gameManager.changingState && gameManager.gameState != GameState::ENDING_SCREEN) {
        const bool isOver = shared.modeEndTime > 0 && shared.GetServerTime() > shared.modeEndTime;
        const std::string text = "BulletBehavior.Update timed out in DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT state";
        const std::string state(NameOf(gameManager.gameState));
        if (isOver) {
            Log().Warn("{0}, mode is ended, gameState {1}, bulletType {2}", text, state, NameOf(objectType));
        } else {
            const PlayerHandler* own = gameManager.localPlayer;
            const PlayerState ownState = own ? own->sharedPlayerComponent->playerState : PlayerState::UNINITIALIZED;
            Log().Error("{0}, gameState {1}, playerState {2}, bulletType {3}, serverTime {4}, gameEndTime {5}", text,
                        state, NameOf(ownState), NameOf(objectType), shared.GetServerTime(), shared.modeEndTime);
        }
    }
    BulletDestroyed(ToKess(endPosition));
}

void BulletBehavior::Fly(float seconds) {
    constexpr float MAX_LIFE_TIME_SECONDS = 10;
    usedLifeTime += seconds;
    // A last limit, whether or not the server has spoken.
    if (usedLifeTime > MAX_LIFE_TIME_SECONDS) return BulletDestroyed(ToKess(endPosition));
    const Vector2 position = transform.Position().Flat() + bulletVelocity * seconds;
    transform.SetPosition(position);
    const float travelled = Distance(startPosition, position);
    ShowInFlight(travelled);
    constexpr float NEAR_GROUND = 0.2F;
    // With a range of 5, it lands once more than 4.8 are behind it.
    if (fliesOverWalls && desiredRange - travelled < NEAR_GROUND) Land();
    // The range of 0 needs its own test: a bullet that does not move never gets beyond it.
    if (travelled > desiredRange || desiredRange == 0) ReachEnd();
}

// Its shadow, if it had one, would be where the object is; the picture flies above.
void BulletBehavior::ShowInFlight(float travelled) {
    constexpr float DEGREES_PER_SECOND = -300;
    const float share = desiredRange > 0 ? std::clamp(travelled / desiredRange, 0.0F, 1.0F) : 0;
    const float height = hasArc ? std::max(0.0F, arc.HeightAt(share * desiredRange)) / Arc::MAX_HEIGHT : 0;
    // Halfway this is 0.5 - 0.35 * 0.5 = 0.325, to which an arc adds its full height of 1.
    const float lift = fliesOverWalls ? START_HEIGHT + (TARGET_HEIGHT - START_HEIGHT) * share : START_HEIGHT;
    Transform& picture = spriteRenderer->transform;
    // Where the picture stood a frame ago, seen from the object's new place. The difference to now
    // is thus the picture's way over ground and height together, which gives its angle on the arc.
    // It has to be read before SetLocalPosition.
    const Vector2 before = picture.LocalPosition().Flat() - bulletVelocity * scene.time.delta;
    const Vector2 now{0, lift + height};
    picture.SetLocalPosition(now);
    // Twice as large at the top of the arc; Surge stretches only the length.
    picture.SetLocalScale(Vector2{Surge(), 1} * (1 + height));
    const float flight = hasArc && travelled > 0 ? AngleOf(now - before) : AngleOf(bulletVelocity);
    if (rotateWhileAlive) {
        picture.SetLocalRotation(DEGREES_PER_SECOND * usedLifeTime);
    } else if (hasArc && travelled > 0) {
        picture.SetLocalRotation(flight);
    }
    if (trail->object.IsActive()) ShowTrail(travelled, flight);
}

/// How much of its length has left the hand.
float BulletBehavior::Surge() const {
    constexpr float SECONDS = 0.25F;
    constexpr float SHORTEST = 0.3F;
    // After 0.125 seconds this is 0.3 + 0.7 * 0.5 = 0.65 of the length; it is whole from 0.25 on.
    return info->surges ? std::min(1.0F, SHORTEST + (1 - SHORTEST) * usedLifeTime / SECONDS) : 1;
}

// What comes down lies among the others again, and wobbles.
void BulletBehavior::Land() {
    // Fly calls this in every frame near the end, but it may wobble only once.
    if (std::exchange(hasLanded, true)) return;
    ShowOn(AMONG_OTHERS);
    PunchScale(object, {0.4F, 0.4F}, 0.3F, 5, 0.1F);
}

// It shows as far as the projectile itself does.
void BulletBehavior::ShowTrail(float travelled, float degrees) {
    constexpr float LONGEST = 2.2F;
    constexpr float WIDTH_FACTOR = 1.6F;  // it is pointed at its end
    constexpr float SECONDS_BETWEEN_SPARKS = 0.04F;
    trail->SetEnabled(spriteRenderer->IsEnabled());
    trail->color.a = info->trailColor.a * spriteRenderer->color.a;
    // No longer than the way flown, so that it does not reach back behind the start.
    trail->size = Vector2{std::min(travelled, LONGEST), info->trailWidth * WIDTH_FACTOR};
    trail->transform.SetLocalPosition(spriteRenderer->transform.LocalPosition());
    trail->transform.SetLocalRotation(degrees);
    if (!info->sheds || usedLifeTime < nextShedding || trail->color.a <= 0 || !trail->IsEnabled()) return;
    // Counted from now, so a long frame costs sparks and is not made up with several at once.
    nextShedding = usedLifeTime + SECONDS_BETWEEN_SPARKS;
    gameManager.polishManager->SpawnBulletParticles(trail->transform.Position(), trail->color);
}

void BulletBehavior::ReachEnd() {
    // The server has spoken already. Otherwise the state and the time set below start the wait in
    // WaitForServer.
    if (bulletState == BulletState::PLAYING_OUT_DEATH_SERVER_END_EVENT_RECEIVED) {
        return BulletDestroyed(ToKess(endPosition));
    }
    bulletState = BulletState::DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT;
    waitingStateStartTime = scene.time.now;
    // IsBulletVisible reads the state, so this has to follow its change.
    if (!IsBulletVisible()) graphicsHandler->DisableGraphics();
}

// The same test as the server's, a moment earlier.
void BulletBehavior::OnFixedStep() {
    KessBody* body = clientPhysicsComponent->body;
    if (bulletState != BulletState::SIMULATING || !body) return;
    KessamarManager& physics = *Shared().kessamarManager;
    // No hit is looked for here, so the end of these comes from their range and the server.
    if (piercesTargets || fliesOverWalls) return physics.StepPhysicsBody(*body);
    const KessBody* hit = physics.StepBulletDual(*body, identity->ownerID);
    if (!hit) return;
    if (const auto* target = static_cast<const ClientPhysicsComponent*>(hit->userData)) {
        objectTypeHitByBullet = target->objectType;
    }
    // The flight now ends where the body was stopped, though the picture is hidden at once. With
    // the new state, this method does nothing more for this flight.
    desiredRange = Distance(startPosition, ToEngine(body->Position()));
    bulletState = BulletState::PLAYING_OUT_DEATH_CLIENT_SIDE;
    graphicsHandler->DisableGraphics();
}

// --- The end --------------------------------------------------------------------------------------------------------

void BulletBehavior::OnDeletionEventForBullet(const DeleteAbilityEvent& event) {
    endPosition = {event.xEndPosition, event.yEndPosition};
    SetRange();
    const bool hasArrived = bulletState == BulletState::DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT;
    const bool isFlying =
        bulletState == BulletState::SIMULATING || bulletState == BulletState::PLAYING_OUT_DEATH_CLIENT_SIDE;
    // A bullet that is dead, not set up or already told gets only the new end.
    if (!hasArrived && !isFlying) return;
    const SoundType sound = SoundOfLanding(objectType);
    // The sound comes at once, even when the picture has yet to arrive.
    if (sound != SoundType::NONE) gameManager.audioManager->PlaySound(sound, endPosition);
    if (hasArrived) return BulletDestroyed(ToKess(endPosition));
    // ReachEnd finishes it once the picture has gone the new range.
    bulletState = BulletState::PLAYING_OUT_DEATH_SERVER_END_EVENT_RECEIVED;
}

void BulletBehavior::BulletDestroyed(KessVec2 position) {
    if (bulletState == BulletState::DEAD) {
        Log().Warn("BulletBehavior BulletDestroyed, but this bullet is already dead.");
        return;
    }
    // Set before the effects and the removal, so that a second call ends at the warning above.
    bulletState = BulletState::DEAD;
    const Vector2 place = ToEngine(position);
    // Unseen, the bullet goes without a trace, but it is removed all the same.
    const bool isSeen =
        graphicsHandler->IsCurrentlyVisibleForLocalPlayer() && !gameManager.tileMapManager->IsUnderClosedRoof(place);
    if (isSeen) ShowEnd(place);
    gameManager.objectManager->RemoveNonPlayerObject(identity->serverObjectID);
}

void BulletBehavior::ShowEnd(Vector2 place) {
    if (explosionRadius > 0) {
        gameManager.objectManager->Exploded.Raise(place, objectType, explosionRadius);
    } else {
        gameManager.polishManager->SpawnHit(place + Vector2{0, TARGET_HEIGHT}, info->trailColor);
    }
    if (ProjectileKindOf(objectType).explodesLater) gameManager.audioManager->PlaySound(SoundType::EXPLOSION, place);
    LeaveMark(place);
}

void BulletBehavior::LeaveMark(Vector2 place) {
    if (info->decalInfos.empty()) return;
    const DecalInfo* mark = PickDecal(info->decalInfos, FindTypeHit(ToKess(place)), bulletVelocity);
    if (!mark) return;
    const bool flips = mark->canFlipX && bulletVelocity.x < 0;
    gameManager.decalManager->SpawnNewDecal(mark->sprite, place, flips, info->decalLifeTime, mark->alpha);
}

ObjectType BulletBehavior::FindTypeHit(KessVec2 place) const {
    constexpr float HALF_SIDE = 1;
    // What OnFixedStep hit comes first. Bullets that pierce or fly over walls have no such hit, so
    // for them the first damageable body in a square of 2 by 2 around the end is taken.
    if (objectTypeHitByBullet != ObjectType::UNINITIALIZED) return objectTypeHitByBullet;
    KessamarManager& physics = *Shared().kessamarManager;
    const auto damageable = [&physics](const KessBody& body) { return physics.DamageableBodyFilter(body); };
    for (const KessBody* body : physics.world->QueryAABB({place, HALF_SIDE}, damageable)) {
        if (const auto* thing = static_cast<const ClientPhysicsComponent*>(body->userData)) return thing->objectType;
    }
    return ObjectType::UNINITIALIZED;
}

}  // namespace zandrel
