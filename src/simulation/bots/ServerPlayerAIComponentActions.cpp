// What a bot does with its abilities.

#include "ConfigData.pb.h"

#include "core/LoggerBase.h"
#include "core/Names.h"
#include "protocol/events/EmoteEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/PathManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/objects/ServerResourceBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

using UseResult = SharedAbilityHandler::UseAbilityReturnType;

namespace {

/// Degrees to each side.
float AimSpreadOf(AbilityType attack) {
    switch (attack) {
        case AbilityType::WARRIOR_MELEE:
        case AbilityType::ROGUE_DASH_ATTACK:
        case AbilityType::REAPER_MELEE:
        case AbilityType::SHIELD_MELEE:
        case AbilityType::DURGA_MELEE:
        case AbilityType::HOOKSHOT_MELEE:
            return 40;
        case AbilityType::BULLET_FIREBALL:
        case AbilityType::BULLET_SHAMAN:
        case AbilityType::BULLET_ICE_PRINCESS:
        case AbilityType::BULLET_CREEP_ICE_PRINCESS:
            return 30;
        default:
            return 25;
    }
}

/// Abilities that a bot has other occasions for, or none.
bool IsLeftOut(AbilityType ability) {
    // IsAbilityUseful turns these down before it looks at their statistics, so a weight configured
    // for one of them has no effect here.
    switch (ability) {
        case AbilityType::UNINITIALIZED:
        case AbilityType::MECHANIC_BUFF:
        case AbilityType::DISGUISE:
        case AbilityType::THUNDERCLAP:
        case AbilityType::PHASE:
        case AbilityType::CASTLE_FLOOR:
        case AbilityType::WALL:
        case AbilityType::UNBUILD:
            return true;
        default:
            return false;
    }
}

bool NeedsAim(AbilityType ability) {
    // These are aimed like an attack, with spread and lead, even if the game data does not list
    // them as needing precise aim.
    return ability == AbilityType::BULLET_ARROW_POISON || ability == AbilityType::BULLET_NINJA ||
           ability == AbilityType::BULLET_ARROW_SILENCE || ability == AbilityType::MULTI_SHOT;
}

}  // namespace

bool ServerPlayerAIComponent::Spend(AbilityType ability) {
    // Callers spend first and carry the ability out only on success. Anything but SUCCESS means
    // that it must not be used now.
    return Numbers().UseAbilityIfPossible(ability, true, false) == UseResult::SUCCESS;
}

void ServerPlayerAIComponent::Use(AbilityType ability, KessVec2 from, KessVec2 to, AbilityAction action) {
    UseAbilityEvent event;
    event.action = action;
    event.abilityType = ability;
    event.xStartPosition = from.x;
    event.yStartPosition = from.y;
    event.xDestination = to.x;
    event.yDestination = to.y;
    playerComponent->ExecuteUseAbilityEvent(event);
}

// --- The basic attack ----------------------------------------------------------------------------------------------

bool ServerPlayerAIComponent::HasValidTarget(bool requireAttackTarget) const {
    if (!targetPhysicsComponent || !targetPhysicsComponent->body) return false;
    const PhysicsComponent& target = *targetPhysicsComponent;
    if (target.gameObject->markedForDeletion) return false;
    // Without the stricter demand any target that still exists will do, also a tree or a rock,
    // which is what gathering needs.
    if (!requireAttackTarget) return true;
    if (!target.playerComponent) return target.IsAIOpponentType() || target.IsChestType();
    // A player in plain view is always a target. A hidden one is not, unless its disguise is
    // running and it moves.
    if (!target.isHidden) return true;
    // A disguise deceives nobody who sees it walk.
    const bool isDisguised =
        target.GetSharedAbilityHandler()->GetStatisticValueIfExists(StatisticType::DISGUISE_TIME_REMAINING, 0) > 0;
    return isDisguised && target.body->LinearVelocity().sqrMagnitude() > 0;
}

// Who shoots in vain does not heal, and would stand in its refuge for the rest of the match.
bool ServerPlayerAIComponent::IsOutOfReach(KessVec2 opponentPosition) const {
    constexpr float SIZE_OF_TARGETS = 1;
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    // The distance is measured to the centre of the target, so its size is added: with a range of
    // 5, a target at 6 is still within reach.
    return KessVec2::Distance(opponentPosition, Position()) > Data().GetRangeLimitForAbility(attack) + SIZE_OF_TARGETS;
}

bool ServerPlayerAIComponent::TryBasicAttackActionIfPossible() {
    if (!HasValidTarget(true)) return false;
    // A dash attack under way takes up the whole thought, so no other ability cuts into it.
    if (isRogueDashAttackActive) return true;
    // False, not true, so that other actions remain possible while an attack is held. It is let go
    // by LetGoIfWorthwhile, which FixedUpdate calls.
    if (IsHoldingAttack()) return false;
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    // A smart bot that flees shoots only from a standstill and at what it can hit; otherwise it
    // keeps running.
    if (IsSmart() && currentAIState == AIState::FLEEING &&
        (SquaredSpeed() > MOVING || IsOutOfReach(targetPhysicsComponent->GetPosition()))) {
        return false;
    }
    // Every other call that gets this far is passed up, and the false lets Act try abilities,
    // gathering or repairs instead. Calls that ended above do not change the rhythm.
    attackedLastUpdate = !attackedLastUpdate;
    if (!attackedLastUpdate) return false;
    // An attack type with a stopwatch is held first and aimed when it is let go, whereas the
    // others are paid for and carried out at once.
    if (GetStopwatchOfHeldAttack() != StatisticType::UNINITIALIZED) {
        BeginHolding(attack);
    } else if (Spend(attack)) {
        Attack(attack, targetPhysicsComponent->GetPosition(), targetPhysicsComponent->body->LinearVelocity());
    }
    // Also true if the attack could not be paid for: the thought is spent on the opponent either
    // way.
    return true;
}

void ServerPlayerAIComponent::Attack(AbilityType attack, KessVec2 target, KessVec2 targetVelocity) {
    const KessVec2 from = gameObject->transform.position;
    const KessVec2 aim = GetSlightlyRandomizedAttackPoint(attack, target, targetVelocity);
    Use(attack, from, aim);
    // Comes after Use, since StartDashAttack reads how many dash commands the attack has left once
    // its event has been executed.
    if (Data().IsDashAttackAbility(attack)) StartDashAttack(from, aim);
}

void ServerPlayerAIComponent::StartDashAttack(KessVec2 from, KessVec2 to) {
    // If both points are the same there is no direction to normalize, so one is drawn from the
    // full circle.
    const KessVec2 direction = to == from ? KessMath::Polar(Draw() * KessMath::TWO_PI) : (to - from).normalized();
    dashCommandsRemaining = playerComponent->sharedPlayerComponent->numDashPlayerCommandsRemainingThisAttack;
    dashSpeed = Data().rogueAttackSpeed;
    dashVelocity = direction * dashSpeed;
    // With no commands to carry out the dash is not marked as active; the flag would otherwise
    // make TryBasicAttackActionIfPossible return early without striking.
    isRogueDashAttackActive = dashCommandsRemaining > 0;
    playerComponent->AddBodiesTouchedByDashAttackForAI();
}

// Nobody likes an enemy who never misses.
KessVec2 ServerPlayerAIComponent::GetSlightlyRandomizedAttackPoint(AbilityType attack, KessVec2 target,
                                                                   KessVec2 targetVelocity) {
    constexpr float TOO_NEAR_TO_AIM = 0.001F;  // squared
    const KessVec2 own = Position();
    KessVec2 way = target - own;
    // Written as a negation so that a distance that is not a number is caught too. The target is
    // returned as it is, because a way of almost no length has no usable direction.
    if (!(way.sqrMagnitude() >= TOO_NEAR_TO_AIM)) {
        Log().Warn(
            "ServerPlayerAIComponent GetSlightlyRandomizedAttackPointToTargetPhysicsComponent too close to opponent: "
            "thisPosition {0}, opponent {1}",
            own.ToString(), target.ToString());
        return target;
    }
    float spread = AimSpreadOf(attack);
    if (Zandrel().serverTeamManager->TeamSize() >= 2) spread *= 0.5F;
    if (CanUseDynamicDifficulty()) {
        const float clumsiness = GetDynamicDifficultyAngleVarianceMultiplier();
        // The more players are gone, the more the bot aims ahead. With a quarter left the factor
        // is 0.25, so a target at (4, 0) from the bot with velocity (0, 2) is aimed at as if at
        // (4, 1.5). With everybody left it aims at where the target is.
        const KessVec2 wayAhead = way + targetVelocity * (1 - clumsiness);
        // A lead that ends on the bot itself would leave no direction, so the plain way is kept
        // then.
        if (wayAhead.sqrMagnitude() >= TOO_NEAR_TO_AIM) way = wayAhead;
        spread *= clumsiness;
    }
    // Maps 0 to 1 onto the spread on both sides. A spread of 30, halved in a team and halved again
    // by a factor of 0.5, is 7.5; a draw of 0.9 then turns the shot by 6 degrees.
    const float degrees = spread * 2 * (Zandrel().unsyncedRNG.Float() - 0.5F);
    const KessVec2 direction = KessVec2::Rotate(way, degrees * KessMath::DEG_TO_RAD).normalized();
    const float range = Data().GetRangeLimitForAbility(attack);
    const bool isPrecise = Data().DoesAbilityRequirePreciseAim(attack) && range > way.magnitude();
    // With a range of 8, a precise ability aimed at a target 5 away lands at 5, and any other
    // flies the full 8. Beyond the range both end at 8. The distance includes the lead.
    return own + direction * (isPrecise ? way.magnitude() : range);
}

// --- Other abilities -----------------------------------------------------------------------------------------------

bool ServerPlayerAIComponent::TryUseAbilityActionIfPossible() {
    constexpr float MIN_TIME_BETWEEN_ABILITY_USES = 1;
    // In defense mode a bot may go on without an enemy, so that it can build before one arrives.
    if (!HasValidTarget(true) && !Shared().IsDefenseMode()) return false;
    if (targetPhysicsComponent && targetPhysicsComponent->IsChestType()) return false;
    if (TimeSince(timeLastUsedAbility) < MIN_TIME_BETWEEN_ABILITY_USES) return false;
    // The chance grows as players drop out: with 80 percent left, about one try in five goes
    // through. Where dynamic difficulty does not apply, this limit does not either.
    if (CanUseDynamicDifficulty() && GetDashProbability() < Draw()) return false;
    const AbilityType ability = ChooseAbility();
    if (ability == AbilityType::UNINITIALIZED) return false;
    if (ability == AbilityType::TALL_GRASS || ability == AbilityType::PORTAL) return false;  // which help no bot

    const bool hasTarget = HasValidTarget(false);
    // Without a target the bot's own position stands in, and a building is then placed around the
    // bot itself.
    KessVec2 aim = hasTarget ? targetPhysicsComponent->GetPosition() : Position();
    const ObjectType created = Data().GetSpawnedObjectTypeFromAbility(ability);
    if (Data().IsBuiltObjectType(created)) {
        const auto place = FindValidBuildPositionTowardsTarget(aim, created);
        // The cell is searched before anything is paid. If there is none, false lets Act try
        // something else in the same thought.
        return place && TryUseBuildAbility(ability, *place);
    }
    if (hasTarget && (Data().DoesAbilityRequirePreciseAim(ability) || NeedsAim(ability))) {
        aim = GetSlightlyRandomizedAttackPoint(ability, aim, targetPhysicsComponent->body->LinearVelocity());
    }
    if (Spend(ability)) Use(ability, gameObject->transform.position, aim);
    // The pause starts even if the ability could not be paid for, and the thought counts as used.
    timeLastUsedAbility = Now();
    return true;
}

bool ServerPlayerAIComponent::IsAbilityUseful(AbilityType ability) const {
    if (IsLeftOut(ability) || ability == Data().GetAttackAbilityForOwner(gameObject->objectType)) return false;
    // An ability without start statistics is refused here, which is what allows ChooseAbility to
    // look its weight up without a check.
    const GameData::Statistics* statistics = Data().abilityStartStats.Find(ability);
    if (!statistics || Data().IsDashVariantAbilityType(ability)) return false;
    const auto configured = [&](StatisticType statistic) {
        const float* value = statistics->Find(statistic);
        // A value that is not configured reads as 0: without a weight an ability is never chosen,
        // and without a range it fails for a target at any distance.
        return value ? *value : 0;
    };
    if (configured(StatisticType::AI_USE_WEIGHT) <= 0) return false;
    // distanceToTarget starts as the largest float, so until a distance has been measured,
    // abilities of ordinary range are out.
    if (configured(StatisticType::AI_USE_RANGE) < distanceToTarget) return false;
    if (configured(StatisticType::AI_REQUIRE_VISIBILITY) != 0 && !targetIsVisible) return false;
    const ObjectType created = Data().GetSpawnedObjectTypeFromAbility(ability);
    const int limit = Data().GetOwnedLimitForType(created);
    // A limit of 0 means that the number is not limited, and such an ability needs something to
    // attack. One with a limit needs no target and is wanted until the bot owns that many: with a
    // limit of 2 and one owned, one more.
    const bool isWanted =
        limit == 0 ? HasValidTarget(true) : playerComponent->GetNumberOfOwnedObjectsByType(created) < limit;
    return isWanted && Numbers().CanUseAbility(ability) == UseResult::SUCCESS;
}

AbilityType ServerPlayerAIComponent::ChooseAbility() {
    const auto weightOf = [this](AbilityType ability) {
        return *Data().abilityStartStats.At(ability).Find(StatisticType::AI_USE_WEIGHT);
    };
    std::vector<AbilityType> useful;
    float total = 0;
    for (const AbilityInformation& held : Numbers().currentAbilities) {
        if (!IsAbilityUseful(held.abilityType)) continue;
        useful.push_back(held.abilityType);
        total += weightOf(held.abilityType);
    }
    if (useful.empty()) return AbilityType::UNINITIALIZED;
    float threshold = total * Draw();
    // Each ability is drawn in proportion to its weight. With weights 1 and 3 and a draw of 0.5
    // the threshold is 2; the first lowers it to 1, the second to -2, and so the second is chosen.
    // A draw of 0.2 gives 0.8 and chooses the first.
    for (const AbilityType ability : useful) {
        threshold -= weightOf(ability);
        if (threshold <= 0) return ability;
    }
    // Rounding can leave the threshold just above 0 after the last weight.
    return useful.back();
}

// --- Buildings -----------------------------------------------------------------------------------------------------

// A building that parts the free cells around it may wall its builder in, who cannot strike it down.
bool ServerPlayerAIComponent::WouldCloseWay(KessVec2 cell, ObjectType type) const {
    if (!Data().IsPathObstacleType(type)) return false;
    // The eight neighbours in order around the cell. Each must touch the next, because the gaps
    // are counted by walking along them.
    constexpr KessVec2 RING[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    const auto isFree = [&](KessVec2 step) {
        const Node* node = Shared().pathManager->TryGetNode(cell + step);
        // A cell without a node, as beyond the edge of the map, counts as blocked.
        return node && !node->isBlocked;
    };
    int numGaps = 0;
    // Starts from the last neighbour, so that the ring is closed and a gap that spans its
    // beginning is counted once.
    bool wasFree = isFree(RING[7]);
    for (const KessVec2 step : RING) {
        const bool isFreeHere = isFree(step);
        // Counts the changes from blocked to free. With only the east and west cells blocked there
        // are two gaps, and a building would part north from south. A single blocked neighbour
        // gives one gap, and all free or all blocked give none.
        numGaps += isFreeHere && !wasFree ? 1 : 0;
        wasFree = isFreeHere;
    }
    return numGaps > 1;
}

// Not the cell that is nearest to the target but the one it replaced, which leaves the bot a way out.
std::optional<KessVec2> ServerPlayerAIComponent::FindValidBuildPositionTowardsTarget(KessVec2 target,
                                                                                     ObjectType type) const {
    const KessVec2 own = Shared().gridManager->SnapPointToGrid(gameObject->transform.position);
    KessVec2 best = own;
    KessVec2 previous = own;
    float smallest = std::numeric_limits<float>::max();
    for (const float x : {-1.0F, 0.0F, 1.0F}) {
        for (const float y : {-1.0F, 0.0F, 1.0F}) {
            const KessVec2 cell = own + KessVec2{x, y};
            const float squared = KessVec2::SqrDistance(cell, target);
            const bool isInReach =
                KessVec2::SqrDistance(cell, gameObject->transform.position) <= Data().maxBuildDistanceSquared;
            // The bot's own cell is never built on. Of equally near cells the first one found
            // stays.
            if (cell == own || squared >= smallest || !isInReach) continue;
            if (!Shared().IsValidBuildPosition(cell, type) || WouldCloseWay(cell, type)) continue;
            smallest = squared;
            // Remembers the cell that is being replaced, so the result depends on the order of the
            // loops. With the bot at (0, 0), the target at (5, 0) and all cells allowed, the best
            // goes by way of (0, -1) and (1, -1) to (1, 0), and (1, -1) is returned.
            previous = best;
            best = cell;
        }
    }
    // If the first cell that fits was never replaced, there is no former one and that cell is
    // used. Nothing is returned if no cell fits.
    if (previous != own) return previous;
    return best != own ? std::optional(best) : std::nullopt;
}

bool ServerPlayerAIComponent::TryUseBuildAbility(AbilityType ability, KessVec2 place) {
    const auto answer = Numbers().UseAbilityIfPossible(ability, true, false);
    // IsAbilityUseful has found the ability usable earlier in the same thought, which is why a
    // refusal here is worth a warning.
    if (answer != UseResult::SUCCESS) {
        Log().Warn(
            "ServerPlayerAIComponent TryUseBuildAbility could not create buildable: should not happen. uart: {0}",
            NameOf(answer));
        return false;
    }
    Use(ability, place, place);
    return true;
}

bool ServerPlayerAIComponent::TryRepairOrBuffActionIfPossible() {
    constexpr float REPAIR_DISTANCE = 2;
    constexpr float WORTH_REPAIRING = 0.75F;
    if (!IsSmart()) return false;
    auto* found =
        Shared().kessamarManager->GetPhysicsComponentofRepairableOrResourceNearPoint(Position(), REPAIR_DISTANCE);
    auto* building = static_cast<PhysicsComponent*>(found);
    // The search also returns resources, so the type has to be checked, and only what belongs to
    // the bot or its team is repaired.
    if (!building || !building->IsRepairableType() || !building->objectNetworkHandler ||
        !playerComponent->sharedPlayerComponent->IsObjectOwnedByPlayerOrTeam(*building)) {
        return false;
    }
    // A mechanic uses its buff whatever the health of the building, and never goes on to the
    // ordinary repair.
    if (gameObject->objectType == ObjectType::MECHANIC) {
        if (!Spend(AbilityType::MECHANIC_BUFF)) return false;
        Use(AbilityType::MECHANIC_BUFF, Position(), building->GetPosition());
        return true;
    }
    ObjectNetworkHandler& handler = *building->objectNetworkHandler;
    const float fullHealth = Data().GetStartHealthForObjectType(building->GetObjectType(), handler.GetMetaLevel());
    const float health = handler.sharedAbilityHandler->GetStatisticValueIfExists(StatisticType::HEALTH, 0);
    // With a full health of 100 a building is repaired at 75 but not at 76. The payment is the
    // last condition, so a building in good state costs nothing.
    if (health > fullHealth * WORTH_REPAIRING || !Spend(AbilityType::INTERACT)) return false;
    playerComponent->RepairObjectIfNecessaryAndPossible(*building->gameObject, handler);
    return true;
}

// --- Resources and walls in the way --------------------------------------------------------------------------------

bool ServerPlayerAIComponent::TryCollectResourceActionIfPossible() {
    constexpr float REACH = 1.3F;
    if (!HasValidTarget(false) || !targetPhysicsComponent->IsResourceType()) return false;
    if (KessVec2::Distance(targetPhysicsComponent->GetPosition(), gameObject->transform.position) >= REACH)
        return false;
    // Paid only after type and distance have passed, so that a resource out of reach costs
    // nothing.
    if (!targetPhysicsComponent->objectNetworkHandler || !Spend(AbilityType::INTERACT)) return false;
    auto* resource = targetPhysicsComponent->gameObject->GetComponent<ServerResourceBuildableComponent>();
    if (resource) resource->GatherFor(*playerComponent);
    return true;
}

bool ServerPlayerAIComponent::TryMoveAttackActionIfPossible() {
    if (!attackWallRequested) return false;
    // The request holds for one attempt, whatever comes of it. Steering must ask again if the wall
    // is still in the way.
    attackWallRequested = false;
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    // Shifting through goes before striking, and the attack is paid for only if the shift did not
    // happen.
    if (!TryPhaseShiftTowardPosition(wallAttackPosition) && Spend(attack)) {
        Use(attack, gameObject->transform.position, wallAttackPosition);
    }
    return true;
}

// --- Emotes --------------------------------------------------------------------------------------------------------

void ServerPlayerAIComponent::StartEmote() {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const ConfigurationManager::Entries emotes =
        configuration.GetGuardianAndDefaultEmotes(configuration.GetMetaID(gameObject->objectType));
    if (emotes.empty()) return;
    // Only noted here. UpdateEmote sends it in a later thought, while the state keeps the bot
    // standing.
    emoteToSend = static_cast<MetaID>(Shared().simpleRNG.GetElementFromList(emotes)->metaid());
    ChangeAIState(AIState::EMOTE, Position());
}

void ServerPlayerAIComponent::OnNumKillsIncreased() {
    constexpr float PROBABILITY = 0.2F;
    // A bot that runs for its life does not stop to cheer, and an emote that is under way is not
    // replaced.
    if (!IsSmart() || currentAIState == AIState::FLEEING || currentAIState == AIState::EMOTE) return;
    if (Draw() < PROBABILITY) StartEmote();
}

bool ServerPlayerAIComponent::TryEmoteInWaitingArea() {
    constexpr float PROBABILITY = 0.05F;
    // The state is checked first, so outside the waiting area no number is taken from the shared
    // generator. Inside, about one new face in twenty gets an emote.
    if (Shared().currentGameState != NetworkGameState::WAITING_FOR_PLAYERS || Draw() > PROBABILITY) return false;
    StartEmote();
    return true;
}

void ServerPlayerAIComponent::UpdateEmote() {
    constexpr float START_DELAY = 1;
    // The delay counts from the last change of state. If the bot leaves EMOTE before it is over,
    // the emote is kept and follows a second into the new state.
    if (emoteToSend == MetaID::UNINITIALIZED || GetTimeInCurrentState() < START_DELAY) return;
    playerComponent->ProcessEmoteEvent(EmoteEvent{gameObject->serverObjectID, static_cast<std::uint16_t>(emoteToSend)});
    // Cleared after sending, or the emote would be repeated in every following thought.
    emoteToSend = MetaID::UNINITIALIZED;
}

}  // namespace zandrel
