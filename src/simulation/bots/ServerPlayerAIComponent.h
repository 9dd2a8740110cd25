#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "core/Ref.h"
#include "schema/Types.h"
#include "simulation/bots/ServerAIType.h"
#include "simulation/physics/KessVec2.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class SimpleRNG;

/// The mind of a bot. It decides where to go and what to do, and acts only by the means that a human's commands reach.
/// Thinking, steering, goals and actions have a source file each.
class ServerPlayerAIComponent : public IOComponent {
public:
    enum class AIState : std::uint8_t {
        UNINITIALIZED,
        GETTING_STUFF,
        FLEEING,
        ATTACKING,
        GOING_TO_MIDDLE,
        GOING_TO_TEAMMATE,
        WIN,
        EMOTE,
        WAIT,
    };

    void OnDespawn() override;
    void FixedUpdate() override;
    void HalfSecondUpdate() override;
    void Awake() override;
    void OnSpawnOld() override;

    void InitServerAIType(ServerAIType type, SimpleRNG& generator);
    static ServerAIType GetRandomServerAIType(SimpleRNG& generator);
    static bool IsSmartBot(ServerAIType type) { return type > ServerAIType::DUMB_BOT; }
    bool IsAIType(ServerAIType type) const;

    void ChangeAIState(AIState newState, KessVec2 destination);
    AIState GetAIState() const { return currentAIState; }
    float GetTimeInCurrentState() const;
    void OnNumKillsIncreased();

private:
    static constexpr float MIN_TIME_BETWEEN_ABILITY_USES = 1.0F;
    static constexpr float OPPONENT_MEMORY_TIME = 15.0F;
    static constexpr float EMOTE_WAITING_AREA_PROBABILITY = 0.05F;
    static constexpr float EMOTE_ON_KILL_PROBABILITY = 0.2F;
    static constexpr float EMOTE_START_DELAY = 1.0F;
    static constexpr float EMOTE_STATE_DURATION = 2.0F;
    static constexpr float BUILD_WALL_ON_FLEE_PROBABILITY = 0.5F;
    static constexpr float REPAIR_DISTANCE = 2.0F;
    static constexpr float MIN_WAIT_TIME = 0.5F;
    static constexpr float MAX_WAIT_TIME = 2.0F;
    static constexpr float REACTION_TIME = 0.5F;
    static constexpr float MIN_MOVE_SPEED = 1.0F;
    static constexpr float MIN_DISTANCE_TO_OPPONENT = 0.5F;
    static constexpr float MIN_DISTANCE_TO_TEAMMATE = 1.0F;

    // Thinking
    void UpdateParamsForAIType(ServerAIType type);
    void UpdateChangingTovvel();
    bool CheckAndSetGoalChanged(PhysicsComponent* nextTarget);
    bool IsGoalStillValid(bool hasMaxAbilities, bool hasMaxStone, bool hasMaxWood, bool hasMaxGold);
    bool CanUseDynamicDifficulty() const;
    float GetDashProbability() const;
    float GetAbilityProbability() const;
    float GetDynamicDifficultyAngleVarianceMultiplier() const;

    // Steering
    float MySpeedStatistic() const;
    bool MoveTowardsTargetPosition(KessVec2 targetPosition, float howCloseToGetIfNotVisible,
                                   float howCloseToGetIfVisible, bool backOffFromTarget);
    bool TryGetAvoidTeammateOffset(KessVec2 currentPosition, KessVec2& offset) const;
    bool TryKiteAroundPosition(KessVec2 targetPosition, float radius);
    bool HasStraightPathToPosition(KessVec2 currentPosition, KessVec2 targetPosition);
    bool TryDashTowardTargetPosition(KessVec2 targetPosition);
    bool TryPhaseShiftTowardPosition(KessVec2 targetPosition);
    bool CheckAndRequestAttackWallForMovement();

    // Goals
    bool TryMoveTowardsOpponentAction();
    bool TryBuildWallOnFlee(KessVec2 opponentPosition);
    bool TryMoveToCollectResourceOrAbilityAction();
    KessBody* FindClosestKessBodyToMe(KessBody& ownBody, const std::vector<KessBody*>& bodies, bool hasMaxWood,
                                      bool hasMaxStone, bool hasMaxGold, bool hasMaxAbilities) const;
    bool GoTowardsPoisonCenter();
    bool TryGetNewDestinationInMiddle(KessVec2& destination);
    bool GoTowardsNearestTeamMate();
    void SelectSpawnDestination();

    // Actions
    bool HasValidTarget(bool requireAttackTarget) const;
    bool TryBasicAttackActionIfPossible();
    KessVec2 GetSlightlyRandomizedAttackPointToTargetPhysicsComponent(AbilityType attackAbility,
                                                                      KessVec2 targetPosition, KessVec2 targetVelocity);
    bool TryUseAbilityActionIfPossible();
    bool FindValidBuildPositionTowardsTarget(KessVec2 target, ObjectType type, KessVec2& chosenBuildLocation) const;
    bool TryUseBuildAbility(AbilityType abilityToUse, KessVec2 targetLocation);
    bool TryRepairOrBuffActionIfPossible();
    bool TryCollectResourceActionIfPossible();
    bool TryMoveAttackActionIfPossible();
    bool TryEmoteInWaitingArea();
    MetaID GetRandomEmoteToSend();
    void UpdateEmote();

    ServerAIType serverAIType = ServerAIType::UNINITIALIZED;
    ServerAIType subType = ServerAIType::UNINITIALIZED;
    float subTypeTime = 0;
    float fleeHealthThreshold = 0;
    PlayerComponent* playerComponent = nullptr;
    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    PhysicsComponent* physicsComponent = nullptr;
    bool attackedLastUpdate = false;
    float timeLastUsedAbility = 0;
    bool wasEverBesideTeammate = false;
    AIState currentAIState = AIState::UNINITIALIZED;
    float maxWood = 0;
    float maxStone = 0;
    bool targetIsVisible = false;
    Ref<PhysicsComponent> targetPhysicsComponent;
    float distanceToTarget = std::numeric_limits<float>::max();
    bool goalPersistenceEnabled = true;
    float goalPersistenceTime = 10;
    float serverTimeGoalWasSet = 0;
    bool attackWallRequested = false;
    KessVec2 wallAttackPosition;
    int dashCommandsRemaining = 0;
    float lastDashTime = 0;
    KessVec2 dashVelocity;
    float dashSpeed = 0;
    bool isRogueDashAttackActive = false;
    Ref<PhysicsComponent> fleeFromObject;
    Ref<PhysicsComponent> targetOpponent;
    int targetOpponentID = 0;
    Ref<PhysicsComponent> targetGoldmine;
    float lastOpponentVisibleTime = 0;
    KessVec2 lastKnownOpponentPosition;
    bool hasKiteTarget = false;
    KessVec2 kitePosition;
    float lastStateChangeTime = 0;
    float lastFleeUpdateTime = 0;
    float lastMoveTime = 0;
    KessVec2 middleDestination;
    MetaID emoteToSend = MetaID::UNINITIALIZED;
    float waitStateDuration = 0;
};

}  // namespace zandrel
