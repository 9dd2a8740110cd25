// How a bot thinks.

#include "simulation/bots/ServerPlayerAIComponent.h"

#include "core/Names.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr int STEPS_BETWEEN_THOUGHTS = 10;
constexpr float SECONDS_OF_A_CHARACTER = 60;
// After this many seconds IsGoalStillValid gives a goal up even if nothing else is wrong with it,
// so a bot does not pursue what it cannot reach for the rest of the match.
constexpr float GOAL_PERSISTENCE_TIME = 10;
constexpr float EMOTE_STATE_DURATION = 2;
constexpr float FIRST_WAIT = 2;

/// The share of its health below which a bot flees.
float FleeThresholdOf(ServerAIType type) {
    switch (type) {
        case ServerAIType::SCAREDY_CAT:
            return 0.75F;
        case ServerAIType::MEDIUM_RUK:
            return 0.4F;
        default:
            // Covers DUMB_BOT and KAMIKAZE, and CHANGING_TOVVEL until its sub type is drawn: no
            // share of health lies below 0.
            return 0;
    }
}

ServerAIType DrawSubType(SimpleRNG& generator) {
    // Draws from the numbers 2 to 4 and so relies on the order of the enum. A type inserted
    // between SCAREDY_CAT and KAMIKAZE would be drawn as well.
    return static_cast<ServerAIType>(generator.GetIntFromInclusiveRange(static_cast<int>(ServerAIType::SCAREDY_CAT),
                                                                        static_cast<int>(ServerAIType::KAMIKAZE)));
}

}  // namespace

// --- A life --------------------------------------------------------------------------------------------------------

void ServerPlayerAIComponent::Awake() {
    playerComponent = gameObject->GetComponent<PlayerComponent>();
    objectNetworkHandler = gameObject->GetComponent<ObjectNetworkHandler>();
    physicsComponent = gameObject->GetComponent<PhysicsComponent>();
}

void ServerPlayerAIComponent::OnSpawnOld() {
    timeLastUsedAbility = Now();
    // Both Think and DecideCurrentMovementAction hold still while the state is WAIT and younger
    // than this, so a new bot neither acts nor walks for its first two seconds.
    Wait(FIRST_WAIT, {});
}

// A character that is used again starts without a mind.
void ServerPlayerAIComponent::OnDespawn() {
    gameObject->RemoveComponent<ServerPlayerAIComponent>();
}

void ServerPlayerAIComponent::InitServerAIType(ServerAIType type, SimpleRNG& generator) {
    serverAIType = type;
    // Cleared first, or IsAIType would go on answering true for a sub type that no longer applies.
    subType = ServerAIType::UNINITIALIZED;
    fleeHealthThreshold = FleeThresholdOf(type);
    if (type != ServerAIType::CHANGING_TOVVEL) return;
    subTypeTime = Now();
    subType = DrawSubType(generator);
    // Replaces the 0 that the changing type itself gave. If MEDIUM_RUK is drawn, the bot flees
    // below 0.4 of its health, while serverAIType stays CHANGING_TOVVEL and keeps it smart.
    fleeHealthThreshold = FleeThresholdOf(subType);
}

ServerAIType ServerPlayerAIComponent::GetRandomServerAIType(SimpleRNG& generator) {
    return static_cast<ServerAIType>(generator.GetIntFromInclusiveRange(
        static_cast<int>(ServerAIType::DUMB_BOT), static_cast<int>(ServerAIType::CHANGING_TOVVEL)));
}

void ServerPlayerAIComponent::UpdateChangingTovvel() {
    if (serverAIType != ServerAIType::CHANGING_TOVVEL || TimeSince(subTypeTime) < SECONDS_OF_A_CHARACTER) return;
    // Starts the next sixty seconds too, because InitServerAIType sets subTypeTime anew. The draw
    // may give the same sub type again.
    InitServerAIType(serverAIType, Shared().simpleRNG);
}

// --- What all of it asks -------------------------------------------------------------------------------------------

float ServerPlayerAIComponent::Now() const {
    return Zandrel().serverTime;
}

int ServerPlayerAIComponent::OwnID() const {
    return gameObject->serverObjectID;
}

KessVec2 ServerPlayerAIComponent::Position() const {
    return physicsComponent->GetPosition();
}

float ServerPlayerAIComponent::SquaredSpeed() const {
    // Squared, as is MOVING, with which it is compared: 0.1 there means a speed of about 0.32.
    return physicsComponent->body->LinearVelocity().sqrMagnitude();
}

float ServerPlayerAIComponent::SensingRange() const {
    return Data().GetStartStatisticForObjectType(gameObject->objectType, StatisticType::SENSING_RANGE);
}

SharedAbilityHandler& ServerPlayerAIComponent::Numbers() const {
    return *objectNetworkHandler->sharedAbilityHandler;
}

bool ServerPlayerAIComponent::IsInPoison(KessVec2 position) const {
    return Shared().mapPoisonManager->IsInPoisonArea(position);
}

float ServerPlayerAIComponent::Draw() const {
    return static_cast<float>(Shared().simpleRNG.GetUniform());
}

// --- States --------------------------------------------------------------------------------------------------------

void ServerPlayerAIComponent::ChangeAIState(AIState newState, KessVec2 destination) {
    // Asking for the state that is already set leaves its clock running, so steering may call this
    // in every step. It also means that a new wait during a wait changes the duration but still
    // counts from the start of the first one.
    if (newState != currentAIState) {
        hasKiteTarget = false;
        lastStateChangeTime = Now();
    }
    currentAIState = newState;
    // Reported even if the state is the same, since the destination or the target may have
    // changed. An ID of -1 stands for no target.
    ReportToHost(destination, targetPhysicsComponent ? targetPhysicsComponent->GetServerID() : -1);
}

void ServerPlayerAIComponent::ReportToHost(KessVec2 destination, int targetID, const PathManager* nodes) const {
    if (!debugAI) return;
    Zandrel().host.SetAIDebugInformation({.aiPlayerID = OwnID(),
                                          .currentState = std::string(NameOf(currentAIState)),
                                          .destination = destination,
                                          .targetID = targetID,
                                          .pathPlan = playerComponent->GetPath(),
                                          .nodes = nodes});
}

float ServerPlayerAIComponent::GetTimeInCurrentState() const {
    return TimeSince(lastStateChangeTime);
}

void ServerPlayerAIComponent::Wait(float seconds, KessVec2 destination) {
    waitStateDuration = seconds;
    ChangeAIState(AIState::WAIT, destination);
}

// --- Thinking ------------------------------------------------------------------------------------------------------

// Bots take turns, so that no step has to do all the thinking.
bool ServerPlayerAIComponent::IsThinkStep() const {
    // The ID shifts the turn: bot 7 thinks in steps 3, 13 and 23, bot 8 in steps 2, 12 and 22.
    // Bots whose IDs differ by a multiple of ten share a step.
    return (Zandrel().fixedTimeSteps + OwnID()) % STEPS_BETWEEN_THOUGHTS == 0;
}

void ServerPlayerAIComponent::FixedUpdate() {
    if (!playerComponent || !physicsComponent || !physicsComponent->body) return;
    // Thinking comes before the check for movement, because Think also serves a player who is
    // still choosing where to spawn.
    if (IsThinkStep()) Think();
    if (!playerComponent->sharedPlayerComponent->DoesStateAllowMovement()) return;
    // Asked in every step and not only when thinking, so that a held attack can be let go at the
    // right moment instead of up to nine steps late.
    LetGoIfWorthwhile();
    const KessVec2 from = Position();
    DecideCurrentMovementAction();
    // Or others would aim at where it seems to run.
    const bool isStanding = Position() == from && playerComponent->pushTime <= 0;
    // The bot itself depends on this as well: while it flees, TryBasicAttackActionIfPossible lets
    // it attack only if SquaredSpeed is not above MOVING. A bot that is being pushed keeps its
    // velocity.
    if (isStanding) physicsComponent->SetLinearVelocity({});
}

// First the character, a pending emote and the targets are brought up to date, then at most one
// action follows. The updates come before the check for waiting, so that a bot knows its opponent
// as soon as the wait is over.
void ServerPlayerAIComponent::Think() {
    constexpr float CHANCE_OF_NEW_SPAWN = 0.25F;
    constexpr float CHANCE_OF_MISSING_A_CHEST = 0.1F;
    constexpr float CHANCE_OF_MISSING = 0.5F;
    const SharedPlayerComponent& player = *playerComponent->sharedPlayerComponent;
    if (!player.IsAliveOrSpawningOrChoosingSpawnOrRespawning()) return;
    // One number serves both the choice of a spawn and the chance to act. It comes from
    // unsyncedRNG and so does not advance simpleRNG, from which Draw takes its numbers.
    const float chance = Zandrel().unsyncedRNG.Float();
    if (player.playerState == PlayerState::CHOOSING_SPAWN) {
        if (chance < CHANCE_OF_NEW_SPAWN) SelectSpawnDestination();
        return;
    }
    // WIN ends all thinking and, in DecideCurrentMovementAction, all steering.
    if (currentAIState == AIState::WIN) return;
    UpdateChangingTovvel();
    UpdateEmote();
    // Kept before UpdateTargets overwrites it. An opponent that was lost for a single thought
    // counts as new when it is found again.
    const Ref<PhysicsComponent> oldOpponent = targetOpponent;
    UpdateTargets();
    const bool sawSomebodyNew = targetOpponent && !(targetOpponent == oldOpponent);
    JudgeFight(sawSomebodyNew);
    if (IsSmart() && sawSomebodyNew && TryEmoteInWaitingArea()) return;
    if (currentAIState == AIState::WAIT && GetTimeInCurrentState() < waitStateDuration) return;
    const bool isAtChest = targetPhysicsComponent && targetPhysicsComponent->IsChestType();
    // A bot acts in about nine of ten thoughts at a chest and in every second one elsewhere. As
    // the basic attack also skips every other call, it strikes an opponent in about one of four
    // thoughts at best.
    if (chance >= (isAtChest ? CHANCE_OF_MISSING_A_CHEST : CHANCE_OF_MISSING)) Act();
}

// The order is the priority, and the first action that reports success ends the thought. The basic
// attack reports false in every other call that gets as far as striking, which gives the actions
// after it their turn.
void ServerPlayerAIComponent::Act() {
    if (TryBasicAttackActionIfPossible()) {
        // Fighting goes before clearing the way. A wall that steering asked for earlier is
        // forgotten, and steering has to ask again if it still blocks the bot.
        attackWallRequested = false;
        return;
    }
    if (TryUseAbilityActionIfPossible() || TryCollectResourceActionIfPossible() || TryMoveAttackActionIfPossible()) {
        return;
    }
    TryRepairOrBuffActionIfPossible();
}

void ServerPlayerAIComponent::DecideCurrentMovementAction() {
    constexpr float FIRST_STEPS_TO_MIDDLE = 0.5F;
    constexpr float AT_KITE_POINT = 0.3F;
    if (playerComponent->pushTime > 0 || currentAIState == AIState::WIN) return;
    const float timeInState = GetTimeInCurrentState();
    if (currentAIState == AIState::WAIT && timeInState < waitStateDuration) return;
    if (currentAIState == AIState::EMOTE && timeInState < EMOTE_STATE_DURATION) return;

    const bool hasJustLeft = currentAIState == AIState::GOING_TO_MIDDLE && timeInState < FIRST_STEPS_TO_MIDDLE;
    // Getting out of the poison goes before enemies and goals. The first half second on the way to
    // the middle counts too, or a bot that has just stepped over the edge could turn back in the
    // next step. Bots that are not smart skip this branch.
    if (IsSmart() && (hasJustLeft || IsInPoison(Position()))) {
        GoTowardsPoisonCenter();
    } else if (hasKiteTarget) {
        // The same distance is given for a visible and a hidden point. The call also returns true
        // if the bot is stuck, so that an unreachable point is dropped and normal steering
        // resumes.
        if (MoveTowardsTargetPosition(kitePosition, {AT_KITE_POINT, AT_KITE_POINT})) hasKiteTarget = false;
    } else if (!TryMoveTowardsOpponentAction() && !TryMoveToCollectResourceOrAbilityAction()) {
        // Both attempts before this steer by themselves when they succeed, so this is reached only
        // if neither an opponent nor a pickup gave the bot a direction.
        DecideWithoutEnemy();
    }
}

void ServerPlayerAIComponent::DecideWithoutEnemy() {
    // Without this, Act would go on aiming at the last goal, because HasValidTarget looks at this
    // field.
    targetPhysicsComponent = nullptr;
    const bool isTeamGame =
        Zandrel().serverTeamManager->TeamSize() >= 2 && !Shared().HasRedAndBlueTeams() && !Shared().IsDefenseMode();
    if (isTeamGame && targetGoldmine) {
        // As long as a goldmine is set, it goes before the team mates. It is dropped once there is
        // nothing left to do on the way.
        if (GoTowardsPoisonCenter()) targetGoldmine = nullptr;
        return;
    }
    if (!isTeamGame || !GoTowardsNearestTeamMate()) GoTowardsPoisonCenter();
}

// --- Friend and foe ------------------------------------------------------------------------------------------------

PhysicsComponent* ServerPlayerAIComponent::FindNearestOpponent() const {
    const KessBody* nearest = Shared().FindNearestOpponentToPositionInRange(*physicsComponent, SensingRange(),
                                                                            &KessamarManager::OpponentBodyFilterDual,
                                                                            std::nullopt, DecoyPriority::AVOID);
    return PhysicsComponent::Of(nearest);
}

void ServerPlayerAIComponent::UpdateTargets() {
    if (!IsSmart()) {
        targetOpponent = FindNearestOpponent();
        if (!WantsToFight()) targetOpponent = nullptr;
        return;
    }
    // While the danger exists, neither it nor the opponent is chosen anew, so the bot does not
    // waver between two things to run from. A mine that has gone off is marked for deletion, and
    // the next thought looks around again.
    const bool isInDanger = fleeFromObject && !fleeFromObject->gameObject->markedForDeletion;
    if (!isInDanger) ChooseAmongTargetsInView();
    if (!WantsToFight()) targetOpponent = nullptr;
    // The ID outlasts the reference: when no opponent is left, it still tells ForgetDeadOpponent
    // whom the bot was fighting.
    const int oldID = targetOpponentID;
    if (targetOpponent) {
        targetOpponentID = targetOpponent->GetServerID();
    } else if (targetOpponentID > 0) {
        ForgetDeadOpponent();
    }
    // The kite point was chosen around the former opponent and means nothing for another one.
    if (targetOpponentID != oldID) hasKiteTarget = false;
}

bool ServerPlayerAIComponent::IsTimeToGather() const {
    if (Shared().currentGameState != NetworkGameState::PLAYING || !Shared().ShouldMapPoisonBeActive()) return false;
    const MapPoisonManager& zone = *Shared().mapPoisonManager;
    const bool isWholeMapSafe =
        2 * zone.GetSafeBounds().halfSize.x >= static_cast<float>(Shared().gridManager->GetGridWidth());
    // The safe area has to span the map: with a grid 100 wide, a half size of 50 passes and one of
    // 40 does not. A switch time of 0 counts as still to come.
    return isWholeMapSafe && (zone.GetTimeForSwitch() == 0 || Now() < zone.GetTimeForSwitch());
}

// Whoever has just landed looks for abilities first, and fights only whom it runs into, or who hurts it from nearby.
bool ServerPlayerAIComponent::WantsToFight() const {
    constexpr float IN_THE_WAY = 1;
    constexpr float NEARBY = 2.5F;
    // Without an opponent the answer is true as well, which is harmless, since the callers only
    // clear the opponent on false.
    if (!targetOpponent || !IsTimeToGather()) return true;
    const float fullHealth =
        Data().GetStartHealthForObjectType(gameObject->objectType, objectNetworkHandler->GetMetaLevel());
    const bool isWounded = Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0) < fullHealth;
    // At a distance of 2 a bot with full health ignores the opponent, while a wounded one fights
    // it.
    return KessVec2::Distance(targetOpponent->GetPosition(), Position()) < (isWounded ? NEARBY : IN_THE_WAY);
}

void ServerPlayerAIComponent::ForgetDeadOpponent() {
    const PlayerComponent* lost = Zandrel().GetPlayerComponent(targetOpponentID);
    if (!lost || lost->sharedPlayerComponent->playerState != PlayerState::ALIVE) {
        // Makes the time since the last sighting infinite, so that nobody looks for the dead. For
        // an opponent who is alive but out of sight, the moment of the last sighting stays.
        lastOpponentVisibleTime = -std::numeric_limits<float>::infinity();
    }
    targetOpponentID = 0;
}

void ServerPlayerAIComponent::JudgeFight(bool isNewOpponent) {
    if (!targetOpponent) return;
    const SharedAbilityHandler* numbers = targetOpponent->GetSharedAbilityHandler();
    const float health = numbers ? numbers->GetStatisticValueIfExists(StatisticType::HEALTH, 0) : 0;
    // Only a loss of health renews the moment. If the opponent goes from 80 to 90 by healing, the
    // fight still counts as without effect, but a later fall from 90 to 85 counts, because the
    // health is noted in each call. After four seconds without a loss IsFightInVain returns true.
    if (isNewOpponent || health < opponentHealth) lastEffectTime = Now();
    opponentHealth = health;
}

bool ServerPlayerAIComponent::IsFightInVain() const {
    constexpr float PATIENCE = 4;
    return TimeSince(lastEffectTime) > PATIENCE;
}

// The nearest enemy to fight, and the nearest thing to run from. A tower counts as nearer than it is.
void ServerPlayerAIComponent::ChooseAmongTargetsInView() {
    constexpr float TOWER_ATTRACTION = 0.25F;
    targetOpponent = nullptr;
    fleeFromObject = nullptr;
    float nearestOpponent = std::numeric_limits<float>::max();
    float nearestDanger = std::numeric_limits<float>::max();
    const KessVec2 own = Position();
    for (KessBody* body : Shared().FindSmartAITargetsInViewOfPosition(own, physicsComponent->body)) {
        PhysicsComponent* seen = PhysicsComponent::Of(body);
        if (!seen || seen == physicsComponent) continue;
        const ObjectType type = seen->GetObjectType();
        float distance = KessVec2::Distance(body->Position(), own);
        // Uses the true distance, before a tower's is shortened, so that a tower is attractive but
        // not seen from farther away.
        if (type == ObjectType::DECOY || distance > SensingRange()) continue;
        const SharedAbilityHandler* numbers = seen->GetSharedAbilityHandler();
        const auto statistic = [&](StatisticType which) {
            return numbers ? numbers->GetStatisticValueIfExists(which, 0) : 0;
        };
        if (Data().IsAIOpponentType(type)) {
            if (Shared().IsPositionHiddenByGrassFromPlayer(body->Position(), own)) continue;
            if (type == ObjectType::MAIN_TOWER) {
                // A tower without health is passed over, or its shortened distance would hold the
                // bot at a ruin.
                if (statistic(StatisticType::HEALTH) <= 0) continue;
                // A tower 12 away counts as 3 and wins over a player at 4.
                distance *= TOWER_ATTRACTION;
            }
            if (distance >= nearestOpponent) continue;
            nearestOpponent = distance;
            targetOpponent = seen;
        } else {
            const bool isBomb = type == ObjectType::HIDDEN_MINE || type == ObjectType::EXPLODING_BARREL;
            // Mines and barrels are a danger only while they count down. Whatever else the search
            // returns that is no opponent type is always one.
            if (isBomb && statistic(StatisticType::COUNTING_DOWN) <= 0) continue;
            if (distance >= nearestDanger) continue;
            nearestDanger = distance;
            fleeFromObject = seen;
        }
    }
}

// --- Goals that last -----------------------------------------------------------------------------------------------

bool ServerPlayerAIComponent::CheckAndSetGoalChanged(PhysicsComponent& nextTarget) {
    // Only restarts the clock and tells whether the goal differs; setting targetPhysicsComponent
    // is left to the caller. For the same goal the old time stays, so choosing it again does not
    // prolong its ten seconds.
    if (targetPhysicsComponent == &nextTarget) return false;
    serverTimeGoalWasSet = Now();
    return true;
}

bool ServerPlayerAIComponent::IsGoalStillValid(const Needs& needs) const {
    if (!targetPhysicsComponent || TimeSince(serverTimeGoalWasSet) > GOAL_PERSISTENCE_TIME) return false;
    const PhysicsComponent& goal = *targetPhysicsComponent;
    if (goal.gameObject->markedForDeletion || !goal.gameObject->isAddedToScene || IsInPoison(goal.GetPosition())) {
        return false;
    }
    const ObjectType type = goal.GetObjectType();
    if (type == ObjectType::TREE && needs.hasMaxWood) return false;
    if (type == ObjectType::ROCK && needs.hasMaxStone) return false;
    if (type == ObjectType::LOOT && needs.hasMaxGold) return false;
    const bool isChest = Data().IsInGameChest(type);  // also once it is open, when its body is none of a chest any more
    // Trees, rocks, loot and the like need no look at their health; for them the checks above are
    // enough.
    if (!isChest && !goal.IsAIOpponentType()) return true;
    const bool isBroken = goal.GetSharedAbilityHandler()->GetStatisticValueIfExists(StatisticType::HEALTH, 0) <= 0;
    // An unbroken chest also stops being a goal once the bot has all the abilities it can hold. An
    // opponent stays one until its health is gone.
    return !isBroken && !(isChest && needs.hasMaxAbilities);
}

// --- Dynamic difficulty: the fewer are left, the better the rest ---------------------------------------------------

bool ServerPlayerAIComponent::CanUseDynamicDifficulty() const {
    return IsSmart() && Shared().ShouldMapPoisonBeActive() && !Shared().IsInTraining();
}

float ServerPlayerAIComponent::GetDashProbability() const {
    // Nobody uses this chance at the start, when all are left; with a quarter left it is 0.75.
    // TryUseAbilityActionIfPossible takes it as the chance to use an ability at all.
    return 1 - Zandrel().GetPercentOfPlayersRemaining();
}

float ServerPlayerAIComponent::GetDynamicDifficultyAngleVarianceMultiplier() const {
    const float remaining = Zandrel().GetPercentOfPlayersRemaining();
    // The limits belong to the lower step: of 20 players, 16 left give 1, 15 give 0.75, 10 give
    // 0.5 and 5 give 0.25. A smaller factor narrows the spread and makes the bot lead its target
    // more.
    if (remaining > 0.75F) return 1;
    if (remaining > 0.5F) return 0.75F;
    return remaining > 0.25F ? 0.5F : 0.25F;
}

}  // namespace zandrel
