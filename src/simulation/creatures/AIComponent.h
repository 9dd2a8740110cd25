#pragma once

#include <cstdint>

#include "core/Ref.h"
#include "simulation/players/MovingObjectComponent.h"

namespace zandrel {

class IAIGenerator;
class KessBody;

/// A creature: a creep that walks to the crystals, or a companion that fights for its owner.
class AIComponent : public MovingObjectComponent {
public:
    enum class AIState : int { GENERIC = 0, HUNTING = 1, ATTACKING = 2, RETURNING = 3 };

    static constexpr float OVERSHOOT_FACTOR = 4.0F;
    static constexpr float OWNER_RANGE = 8.05F;
    static constexpr float DESPAWN_FALCON_TIME = 5.0F;
    static constexpr float AIR_ELEMENTAL_HIDDEN_TIME = 10.0F;
    static constexpr float AIR_ELEMENTAL_VISIBLE_TIME = 1.0F;
    static constexpr float CREEP_SECONDS_TO_LIVE = 90;

    void OnSpawn() override;
    void OnDespawn() override;
    void FixedUpdate() override;
    void HalfSecondUpdate() override;
    void OnSpawnOld() override;
    void ResetValues() override;

    void SetAIState(AIState newState);
    AIState GetAIState() const { return aiState; }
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
    KessBody* FindNearestOpponentToPositionInOurRange(KessVec2 position);
    KessBody* FindNearestMapTarget(float limit);
    KessVec2 NextPositionInDistanceGrid() const;
    void CheckForImpendingDoom();
    KessVec2 CheckCommandVelocity(KessVec2 commandVelocity, KessVec2 vectorToTarget);
    static bool IsValidPosition(KessVec2 position);

    Ref<ZandrelObject> ownerObject;
    IAIGenerator* generator = nullptr;
    bool attackedLastUpdate = false;
    bool loggedErrorForThisObject = false;
    float servertimeOfSpawn = 0;
    float serverTimeOfLastVisibilityChange = 0;
    float summonTime = 0;
    Ref<PhysicsComponent> lockedTargetOpponent;
    KessVec2 lockedTargetPosition;
    float doNotMoveWithinDistance = 1;
    bool flyOverWalls = false;
    float ownerMaxAttackCharge = 0;
    Ref<KessBody> chasingOpponent;
    bool cantBeSilenced = false;
    AIState aiState = AIState::GENERIC;
    float serverTimeOfLastStateChange = 0;
    int attackCount = 0;
    int halfSecondsAlive = 0;
};

}  // namespace zandrel
