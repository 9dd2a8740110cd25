#pragma once

#include "client/objects/ObjectPart.h"
#include "engine/scene/Vector2.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class SpriteRenderer;
struct BulletInfo;
struct CreateObjectEvent;
struct DeleteAbilityEvent;

/// A projectile. Nobody tells where it is: it flies from the word that it was shot to the word that it ended, and
/// vanishes by itself where it must have hit.
class BulletBehavior final : public ObjectPart {
public:
    enum class BulletState {
        UNINITIALIZED = 0,
        SIMULATING = 1,
        PLAYING_OUT_DEATH_CLIENT_SIDE = 2,  // it has hit something here, and flies on unseen
        PLAYING_OUT_DEATH_SERVER_END_EVENT_RECEIVED = 3,
        DONE_CLIENT_SIDE_WAITING_FOR_END_EVENT = 4,
        DEAD = 5,
    };

    /// What flies over walls rises and falls: its height after so much of the way.
    struct Arc {
        static constexpr float MAX_HEIGHT = 2;

        explicit Arc(float range = 0);
        float HeightAt(float travelled) const { return a * travelled * travelled + b * travelled; }

        float a = 0;
        float b = 0;
    };

    void OnDeletionEventForBullet(const DeleteAbilityEvent& event);
    /// It ends there, with everything that can be seen and heard of that.
    void BulletDestroyed(KessVec2 position);
    bool IsBulletVisible() const;

    BulletState bulletState = BulletState::UNINITIALIZED;

    void OnCreated() override;
    void OnFrame() override;
    void OnFixedStep() override;

private:
    void OnSpawned();
    void OnAddedToScene();
    void OnDespawned();
    void SetupBulletFromAbilityEvent(const CreateObjectEvent& event);
    void TakeAim(const CreateObjectEvent& event);
    void SetRange();
    void WaitForServer();
    void CheckOwnerIsSeen();
    void Fly(float seconds);
    void ChooseLook(const CreateObjectEvent& event, float charge);
    void ShowOn(const char* layer);
    void ShowInFlight(float travelled);
    float Surge() const;
    void Land();
    void ShowTrail(float travelled, float degrees);
    void ReachEnd();
    void ShowEnd(Vector2 place);
    void LeaveMark(Vector2 place);
    /// What was hit, or else stands around there.
    ObjectType FindTypeHit(KessVec2 place) const;

    SpriteRenderer* spriteRenderer = nullptr;
    SpriteRenderer* trail = nullptr;
    const BulletInfo* info = nullptr;

    ObjectType objectType = ObjectType::UNINITIALIZED;
    Vector2 startPosition;
    Vector2 endPosition;
    Vector2 bulletVelocity;
    float desiredRange = 0;
    float explosionRadius = 0;
    float usedLifeTime = 0;
    float nextShedding = 0;  // of its lifetime
    ObjectType objectTypeHitByBullet = ObjectType::UNINITIALIZED;
    double waitingStateStartTime = 0;
    bool fliesOverWalls = false;
    bool piercesTargets = false;
    bool rotateWhileAlive = false;
    bool hasArc = false;
    bool hasLanded = false;
    int framesFlown = 0;
    Arc arc;
};

}  // namespace zandrel
