#pragma once

#include <cstdint>

#include "core/Ref.h"
#include "simulation/players/MovingObjectComponent.h"

namespace zandrel {

class IAIGenerator;
class KessBody;

/// A creature: a creep that walks to the crystals, or a companion that fights for its owner. It moves in every fixed
/// step and decides every half second.
class AIComponent : public MovingObjectComponent {
public:
    enum class AIState : int { GENERIC = 0, HUNTING = 1, ATTACKING = 2, RETURNING = 3 };

    /// Seconds that a creep lives.
    static constexpr float CREEP_SECONDS_TO_LIVE = 90;

    void OnSpawn() override;
    void OnDespawn() override;
    void FixedUpdate() override;
    void HalfSecondUpdate() override;
    void OnSpawnOld() override;
    void ResetValues() override;

    void SetAIState(AIState newState);
    /// True in the defense mode for a creature without an owner.
    bool WeAreACreep() const;
    bool IsSummonComplete() const;
    float GetCurrentHP() const;
    float GetMaxHP() const;
    /// The owner's command to attack what is nearest to the point, or to go there.
    void HomeOnEnemyClosestTo(KessVec2 targetPosition);

    void SetAIGenerator(IAIGenerator* newGenerator) { generator = newGenerator; }
    IAIGenerator* GetAIGenerator() const { return generator; }

    std::uint16_t ownerID = 0;

private:
    // Life
    void BecomeKind();
    void ForgetChase();

    // Decisions, every half second
    bool AgeAsCreep();
    void CheckForImpendingDoom();
    void ToggleCloak();
    void Hunt();
    void AttackWhatIsNear();
    bool AttackTheWay();
    void ReturnToOwner();

    // Targets
    KessBody* FindTarget();
    KessBody* FindNewPrey();
    KessBody* FindNearestOpponentToPositionInOurRange(KessVec2 position);
    static constexpr float REACH_OF_CREEPS = 5;  // squared
    KessBody* FindNearestMapTarget(float limit) const;
    KessVec2 NextPositionInDistanceGrid() const;

    // Movement, every fixed step
    bool IsHunting() const { return aiState == AIState::HUNTING || aiState == AIState::ATTACKING; }
    KessVec2 OwnPosition() const;
    void Drift();
    /// Keeps creatures from standing on one spot.
    KessVec2 GetSeparation() const;
    KessVec2 KeepApart(KessVec2 wayToOther, bool atAnyDistance) const;
    void CheckCommandVelocity(KessVec2 commandVelocity, KessVec2 vectorToTarget) const;
    /// False, and said once, for a place that no creature can have got to.
    bool IsInTheWorld();
    void FollowOwner(KessVec2 separation);
    void CircleOwner(KessVec2 ownerPosition, KessVec2 separation);
    void ArriveAtOwner();
    void VanishAsFalcon();
    void FlyTo(KessVec2 destination, KessVec2 separation);
    void WalkTo(KessVec2 destination, KessVec2 separation);

    Ref<ZandrelObject> ownerObject;
    float ownerMaxAttackCharge = 0;
    IAIGenerator* generator = nullptr;
    AIState aiState = AIState::GENERIC;
    float serverTimeOfLastStateChange = 0;
    float servertimeOfSpawn = 0;
    float summonTime = 0;
    float serverTimeOfLastVisibilityChange = 0;
    int halfSecondsAlive = 0;

    /// None while a point is hunted.
    Ref<PhysicsComponent> lockedTargetOpponent;
    KessVec2 lockedTargetPosition;
    /// Others choose different prey.
    Ref<KessBody> chasingOpponent;
    bool attackedLastUpdate = false;
    int attackCount = 0;

    float doNotMoveWithinDistance = 1;
    bool flyOverWalls = false;
    bool cantBeSilenced = false;
    bool loggedErrorForThisObject = false;
};

}  // namespace zandrel
