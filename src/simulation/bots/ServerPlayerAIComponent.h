#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "core/Ref.h"
#include "protocol/events/AbilityAction.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"
#include "simulation/bots/ServerAIType.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

class ObjectNetworkHandler;
class PathManager;
class PhysicsComponent;
class PlayerComponent;
class SharedAbilityHandler;
class SimpleRNG;

/// The mind of a bot. It thinks every half second and steers in every step, and acts only by the means that a human's
/// commands reach. Thinking, steering, goals, actions and attacks that are held have a source file each.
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
    void Awake() override;
    void OnSpawnOld() override;

    void InitServerAIType(ServerAIType type, SimpleRNG& generator);
    static ServerAIType GetRandomServerAIType(SimpleRNG& generator);
    static bool IsSmartBot(ServerAIType type) { return type > ServerAIType::DUMB_BOT; }
    /// Also true for what a changing bot is at the moment.
    bool IsAIType(ServerAIType type) const { return serverAIType == type || subType == type; }

    void ChangeAIState(AIState newState, KessVec2 destination);
    float GetTimeInCurrentState() const;
    void OnNumKillsIncreased();
    /// Reports what the bot is about to its host.
    void SetDebugState(bool enabled) { debugAI = enabled; }

private:
    // Shared by all
    bool IsSmart() const { return IsSmartBot(serverAIType); }
    float Now() const;
    int OwnID() const;
    KessVec2 Position() const;
    float SquaredSpeed() const;
    static constexpr float MOVING = 0.1F;  // from this squared speed on
    float SensingRange() const;
    SharedAbilityHandler& Numbers() const;
    bool IsInPoison(KessVec2 position) const;
    /// Uniform in (0, 1), from the generator that clients share.
    float Draw() const;
    float TimeSince(float moment) const { return Now() - moment; }

    // Thinking
    bool IsThinkStep() const;
    void Think();
    void Act();
    void DecideCurrentMovementAction();
    void DecideWithoutEnemy();
    void UpdateTargets();
    /// Nothing has driven the players of a royale together yet.
    bool IsTimeToGather() const;
    bool WantsToFight() const;
    void ChooseAmongTargetsInView();
    void ForgetDeadOpponent();
    void JudgeFight(bool isNewOpponent);
    /// The opponent is out of reach or behind a corner.
    bool IsFightInVain() const;
    bool CheckAndSetGoalChanged(PhysicsComponent& nextTarget);
    struct Needs {
        bool hasMaxWood = true;
        bool hasMaxStone = true;
        bool hasMaxGold = true;
        bool hasMaxAbilities = true;
    };
    Needs GetNeeds() const;
    bool IsGoalStillValid(const Needs& needs) const;
    void Wait(float seconds, KessVec2 destination);
    /// For developers who watch the bot.
    void ReportToHost(KessVec2 destination, int targetID, const PathManager* nodes = nullptr) const;
    float DrawWaitingTime() const { return 0.5F + 1.5F * Draw(); }
    bool CanUseDynamicDifficulty() const;
    float GetDashProbability() const;
    float GetDynamicDifficultyAngleVarianceMultiplier() const;
    void UpdateChangingTovvel();

    // Steering
    struct Approach {
        float ifNotVisible;
        float ifVisible;
        bool backOff = false;
    };
    float MySpeedStatistic() const;
    /// One step; true when there is nothing left to do: arrived, near enough, or stuck.
    bool MoveTowardsTargetPosition(KessVec2 target, const Approach& howClose);
    bool MoveIntoRange(KessVec2 target, float distance);
    bool MoveOutOfRange(KessVec2 target, float distance);
    bool FindWayTo(KessVec2 target, float distance);
    bool IsCloseEnough(float gap) const;
    void StepInDash(KessVec2 from);
    std::optional<KessVec2> TryGetAvoidTeammateOffset(KessVec2 currentPosition) const;
    bool TryKiteAroundPosition(KessVec2 target, float radius);
    bool HasStraightPathToPosition(KessVec2 from, KessVec2 to) const;
    bool TryDashTowardTargetPosition(KessVec2 target);
    bool TryPhaseShiftTowardPosition(KessVec2 target);
    void CheckAndRequestAttackWallForMovement();

    // Goals
    bool TryMoveTowardsOpponentAction();
    bool FleeFromDanger();
    bool FleeForHealth(KessVec2 opponentPosition);
    void ApproachOpponent(KessVec2 opponentPosition);
    bool TryBuildWallOnFlee(KessVec2 opponentPosition);
    bool TryMoveToCollectResourceOrAbilityAction();
    PhysicsComponent* FindPickup(const Needs& needs) const;
    bool IsWorthTaking(const PhysicsComponent& pickup, const Needs& needs) const;
    bool IsWorthTheWay(const PhysicsComponent& pickup) const;
    bool GoTowardsPoisonCenter();
    std::optional<KessVec2> TryGetNewDestinationInMiddle();
    std::optional<KessVec2> TryGetObjective();
    bool GoTowardsNearestTeamMate();
    void SelectSpawnDestination();
    KessVec2 ChooseSpawnAlone();
    KessVec2 ChooseSpawnOfItsOwn();
    std::optional<KessVec2> ChooseSpawnNearTarget();
    PhysicsComponent* FindNearestOpponent() const;

    // Actions
    void Use(AbilityType ability, KessVec2 from, KessVec2 to, AbilityAction action = AbilityAction::USE);
    /// Pays for the ability.
    bool Spend(AbilityType ability);
    bool HasValidTarget(bool requireAttackTarget) const;
    bool IsOutOfReach(KessVec2 opponentPosition) const;
    bool TryBasicAttackActionIfPossible();
    void Attack(AbilityType attack, KessVec2 target, KessVec2 targetVelocity);
    void StartDashAttack(KessVec2 from, KessVec2 to);
    KessVec2 GetSlightlyRandomizedAttackPoint(AbilityType attack, KessVec2 target, KessVec2 targetVelocity);
    bool TryUseAbilityActionIfPossible();
    AbilityType ChooseAbility();
    bool IsAbilityUseful(AbilityType ability) const;
    std::optional<KessVec2> FindValidBuildPositionTowardsTarget(KessVec2 target, ObjectType type) const;
    bool WouldCloseWay(KessVec2 cell, ObjectType type) const;
    bool TryUseBuildAbility(AbilityType ability, KessVec2 place);
    bool TryRepairOrBuffActionIfPossible();
    bool TryCollectResourceActionIfPossible();
    bool TryMoveAttackActionIfPossible();
    bool TryEmoteInWaitingArea();
    void StartEmote();
    void UpdateEmote();

    // Attacks that are held
    StatisticType GetStopwatchOfHeldAttack() const;
    float GetTimeOfHolding() const;
    bool IsHoldingAttack() const { return GetTimeOfHolding() > 0; }
    void BeginHolding(AbilityType attack);
    void LetGoIfWorthwhile();
    bool IsWorthLettingGo(AbilityType attack, float held) const;
    float GetReachOfHeldAttack(AbilityType attack, float held) const;

    PlayerComponent* playerComponent = nullptr;
    ObjectNetworkHandler* objectNetworkHandler = nullptr;
    PhysicsComponent* physicsComponent = nullptr;

    // Character
    ServerAIType serverAIType = ServerAIType::UNINITIALIZED;
    ServerAIType subType = ServerAIType::UNINITIALIZED;  // of one that changes
    float subTypeTime = 0;
    float fleeHealthThreshold = 0;

    // Moments are server time.
    AIState currentAIState = AIState::UNINITIALIZED;
    float lastStateChangeTime = 0;
    float waitStateDuration = 0;
    bool debugAI = false;

    // The goal
    Ref<PhysicsComponent> targetPhysicsComponent;
    float serverTimeGoalWasSet = 0;
    float distanceToTarget = std::numeric_limits<float>::max();
    bool targetIsVisible = false;
    Ref<PhysicsComponent> targetGoldmine;
    KessVec2 middleDestination;
    bool wasEverBesideTeammate = false;

    // Friend and foe
    Ref<PhysicsComponent> targetOpponent;
    int targetOpponentID = 0;
    Ref<PhysicsComponent> fleeFromObject;
    float lastOpponentVisibleTime = -std::numeric_limits<float>::infinity();
    KessVec2 lastKnownOpponentPosition;
    float lastFleeUpdateTime = 0;
    float opponentHealth = 0;
    float lastEffectTime = 0;  // when the fight last cost the opponent anything

    // Steps
    float lastMoveTime = 0;
    float lastPinnedTime = -std::numeric_limits<float>::infinity();
    bool hasKiteTarget = false;
    KessVec2 kitePosition;
    int dashCommandsRemaining = 0;
    float lastDashTime = 0;
    KessVec2 dashVelocity;
    float dashSpeed = 0;
    bool isRogueDashAttackActive = false;

    // Deeds
    bool attackedLastUpdate = false;
    float timeLastUsedAbility = 0;
    bool attackWallRequested = false;
    KessVec2 wallAttackPosition;
    MetaID emoteToSend = MetaID::UNINITIALIZED;
};

}  // namespace zandrel
