// Where a bot wants to go.

#include <algorithm>

#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/CreateObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/objects/ServerDroppedItemBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Flight from a danger ends once the bot is at least this far from it; FleeFromDanger also uses it
// as the distance for kiting round the danger.
constexpr float SAFE_DISTANCE = 2.5F;
// How close counts as having arrived at a refuge or a point in the middle; it is passed to
// MoveTowardsTargetPosition, whose true result means the bot is there.
constexpr float AT_A_PLACE = 0.3F;
/// Squared; the whole map.
constexpr float ANYWHERE = 9999;

KessVec2 PointAt(float radians) {
    return KessMath::Polar(radians);
}

}  // namespace

// --- Enemies -------------------------------------------------------------------------------------------------------

bool ServerPlayerAIComponent::TryMoveTowardsOpponentAction() {
    // Seconds for which a smart bot keeps hunting the last known position after losing sight of
    // its opponent.
    constexpr float OPPONENT_MEMORY_TIME = 15;
    // For this many seconds after the last flight update the bot goes on fleeing even if
    // FleeForHealth now declines, so it does not flip between running and attacking from one call
    // to the next.
    constexpr float TIME_OF_FLIGHT = 0.5F;
    // A bot already after loot keeps that goal while gold counts, and this is tested before
    // anything else, so neither a danger nor an opponent interrupts it here.
    const bool isCollectingGold = Shared().GoldIsAvailable() && targetPhysicsComponent &&
                                  targetPhysicsComponent->GetObjectType() == ObjectType::LOOT;
    if (isCollectingGold) return false;
    if (IsSmart() && fleeFromObject) return FleeFromDanger();

    KessVec2 opponentPosition = lastKnownOpponentPosition;
    // A visible opponent refreshes both the remembered place and the time, and becomes the common
    // target. Without one, a bot that is not smart gives up at once, while a smart one goes on
    // with the old position until the memory runs out.
    if (targetOpponent && targetOpponent->body) {
        opponentPosition = lastKnownOpponentPosition = targetOpponent->GetPosition();
        lastOpponentVisibleTime = Now();
        targetPhysicsComponent = targetOpponent;
    } else if (!IsSmart() || TimeSince(lastOpponentVisibleTime) > OPPONENT_MEMORY_TIME) {
        return false;
    }
    // Health comes before attack: ApproachOpponent would set the state to ATTACKING and so cut a
    // running flight short.
    if (FleeForHealth(opponentPosition)) return true;
    if (currentAIState == AIState::FLEEING && TimeSince(lastFleeUpdateTime) < TIME_OF_FLIGHT) return true;
    // A smart bot does not follow an opponent into the poison; the false result leaves the turn to
    // other goals.
    if (IsSmart() && IsInPoison(opponentPosition)) return false;
    ApproachOpponent(opponentPosition);
    return true;
}

// From a bomb that is about to go off.
bool ServerPlayerAIComponent::FleeFromDanger() {
    constexpr float SLOWING_DOWN = 1;  // who flees to a place stops a little before it
    // The caller must have checked that fleeFromObject is set, as it is read here without a test.
    const KessVec2 danger = fleeFromObject->GetPosition();
    const KessVec2 way = Position() - danger;
    if (way.magnitude() >= SAFE_DISTANCE) {
        // Dropping the object is what ends the flight; as long as it is set,
        // TryMoveTowardsOpponentAction keeps coming back here.
        fleeFromObject = nullptr;
        Wait(0.5F, Position());
        return true;
    }
    // A bot standing exactly on the danger has no direction away from it, so a random angle is
    // drawn instead of normalizing a zero vector.
    const KessVec2 away = way == KessVec2::ZERO ? PointAt(Draw() * KessMath::TWO_PI) : way.normalized();
    // With the danger at (0, 0) and the bot at (1, 0), away is (1, 0) and the refuge lies at (3.5,
    // 0), one beyond the safe distance.
    KessVec2 refuge = danger + away * (SAFE_DISTANCE + SLOWING_DOWN);
    if (HasStraightPathToPosition(Position(), refuge)) {
        MoveTowardsTargetPosition(refuge, {AT_A_PLACE, AT_A_PLACE});
    } else if (TryKiteAroundPosition(danger, SAFE_DISTANCE)) {
        // The detour has picked its own goal, so the state below must carry that one rather than
        // the unreachable refuge. If kiting fails too, the first refuge is kept.
        refuge = kitePosition;
    }
    lastFleeUpdateTime = Now();
    targetPhysicsComponent = fleeFromObject;
    ChangeAIState(AIState::FLEEING, refuge);
    return true;
}

// Returns true if the bot spends this turn running from the opponent, and false if it is healthy
// enough or has nowhere to run, in which case the caller may attack. The threshold is a fraction
// of the start health for the bot's type and meta level: at 0.3 and a start health of 1000, flight
// begins below 300.
bool ServerPlayerAIComponent::FleeForHealth(KessVec2 opponentPosition) {
    const float fullHealth =
        Data().GetStartHealthForObjectType(gameObject->objectType, objectNetworkHandler->GetMetaLevel());
    if (Numbers().GetStatisticValueIfExists(StatisticType::HEALTH, 0) >= fleeHealthThreshold * fullHealth) return false;
    const KessVec2 way = opponentPosition - Position();
    // On the very same spot there is no direction to the opponent, so a fixed one stands in and
    // the refuge is still a real distance away.
    const KessVec2 direction = way == KessVec2::ZERO ? KessVec2{1, 0} : way.normalized();
    // One full sensing range in the direction opposite to the opponent, measured from the bot and
    // not from the opponent.
    const KessVec2 refuge = Position() - direction * SensingRange();
    // At the edge of the map it would stand still under fire; out of reach it recovers there.
    const bool isCaught = !Shared().gridManager->IsWithinBoundary(refuge) && !IsOutOfReach(opponentPosition);
    if (isCaught || IsInPoison(refuge)) return false;

    // Must be read before the state changes on the next line, or every flight would look like an
    // old one and the wall below would never be tried.
    const bool wasFleeing = currentAIState == AIState::FLEEING;
    ChangeAIState(AIState::FLEEING, refuge);
    lastFleeUpdateTime = Now();
    bool isHelped = false;
    // With a dash at hand the bot draws for it first, and tries the phase shift if the draw or the
    // dash fails. The wall belongs to the other branch and only to the first turn of a flight, so
    // it is not drawn for again on each update.
    if (CanUseDynamicDifficulty() && dashCommandsRemaining == 0) {
        isHelped = (GetDashProbability() > Draw() && TryDashTowardTargetPosition(refuge)) ||
                   TryPhaseShiftTowardPosition(refuge);
    } else if (!wasFleeing) {
        isHelped = TryBuildWallOnFlee(opponentPosition);
    }
    // The order matters: if a dash, phase shift or wall has helped, the short circuit means no
    // walk is ordered on top of it. Cornered is a bot that has reached its refuge and has not
    // moved for over a second; it then circles the opponent at sensing range.
    const bool isCornered =
        !isHelped && MoveTowardsTargetPosition(refuge, {AT_A_PLACE, AT_A_PLACE}) && TimeSince(lastMoveTime) > 1;
    if (isCornered) TryKiteAroundPosition(opponentPosition, SensingRange());
    return true;
}

// Tries to put a wall between the bot and its pursuer, in about half of the cases. The cheap
// refusals come first, so the search for a place runs only when the ability can really be used.
bool ServerPlayerAIComponent::TryBuildWallOnFlee(KessVec2 opponentPosition) {
    constexpr float PROBABILITY = 0.5F;
    if (Shared().useSimplifiedControls || Draw() > PROBABILITY) return false;
    if (Numbers().CanUseAbility(AbilityType::WALL) != SharedAbilityHandler::UseAbilityReturnType::SUCCESS) return false;
    const auto place = FindValidBuildPositionTowardsTarget(opponentPosition, ObjectType::WALL);
    return place && TryUseBuildAbility(AbilityType::WALL, *place);
}

// Closes in until the opponent is within range of the bot's attack, by dash or phase shift if the
// way is long and on foot otherwise. Once there, a smart bot that has stood still for over a
// second circles instead of offering a fixed target.
void ServerPlayerAIComponent::ApproachOpponent(KessVec2 opponentPosition) {
    constexpr float WORTH_A_DASH = 3;
    constexpr float RANGE_OF_DASH_ATTACK = 0.75F;
    constexpr float MIN_DISTANCE_TO_OPPONENT = 0.5F;
    constexpr float SHOOTING_RANGE = 2;
    const AbilityType attack = Data().GetAttackAbilityForOwner(gameObject->objectType);
    // A dash attack carries the attacker forward, so its reach counts as 0.75 more than the limit
    // of the ability.
    const float range =
        Data().GetRangeLimitForAbility(attack) + (Data().IsDashAttackAbility(attack) ? RANGE_OF_DASH_ATTACK : 0);
    ChangeAIState(AIState::ATTACKING, opponentPosition);

    // The way still to go until the opponent is half a unit inside the range. With a range of 4
    // and an opponent 8 away this is 8 - 3.5 = 4.5, which is more than 3 and so worth a dash.
    const float missing = KessVec2::Distance(opponentPosition, Position()) - (range - 0.5F);
    if (CanUseDynamicDifficulty() && missing > WORTH_A_DASH && dashCommandsRemaining == 0) {
        // A successful dash or phase shift is the whole move for this turn; returning keeps a walk
        // from being ordered as well.
        if (GetDashProbability() > Draw() && TryDashTowardTargetPosition(opponentPosition)) return;
        if (TryPhaseShiftTowardPosition(opponentPosition)) return;
    }
    const bool isInVain = IsFightInVain();
    // The lower bound keeps short attacks from asking for a tiny or negative distance: a range of
    // 0.8 would give 0.3 and is raised to 0.5. A fight in vain ignores the range and goes right up
    // to the opponent.
    const float distance = isInVain ? MIN_DISTANCE_TO_OPPONENT : std::max(range - 0.5F, MIN_DISTANCE_TO_OPPONENT);
    const bool isThere =
        MoveTowardsTargetPosition(opponentPosition, {distance, distance, !isInVain && range > SHOOTING_RANGE});
    if (isThere && IsSmart() && TimeSince(lastMoveTime) > 1) TryKiteAroundPosition(opponentPosition, distance);
}

// --- Things to take ------------------------------------------------------------------------------------------------

ServerPlayerAIComponent::Needs ServerPlayerAIComponent::GetNeeds() const {
    // Counts as full also if resources cannot be collected at all or the resource has no limit
    // entry, so the bot never sets out for something it has no use for.
    const auto isFull = [this](StatisticType resource) {
        const float* limit = Data().playerMaxResourceStats.Find(resource);
        return !Data().CanCollectResources() || !limit || Numbers().GetStatisticValueIfExists(resource, 0) >= *limit;
    };
    // Gold has no upper limit here: it is wanted whenever the match uses gold or power orbs, and
    // otherwise reported as full.
    return {.hasMaxWood = isFull(StatisticType::WOOD),
            .hasMaxStone = isFull(StatisticType::STONE),
            .hasMaxGold = !Shared().GoldIsAvailable() && !Shared().UsePowerOrbs(),
            .hasMaxAbilities = Numbers().HasMaxAbilities()};
}

// Keeps walking to the present pickup while it is still valid and looks for another only on a
// think step, since FindPickup queries the physics world. Returns false if nothing is needed,
// found or worth the way, which leaves the turn to other goals.
bool ServerPlayerAIComponent::TryMoveToCollectResourceOrAbilityAction() {
    constexpr float AT_AN_ITEM = 0.1F;
    constexpr float AT_ANYTHING_ELSE = 0.7F;
    const Needs needs = GetNeeds();
    if (needs.hasMaxAbilities && needs.hasMaxGold && needs.hasMaxStone && needs.hasMaxWood) return false;
    PhysicsComponent* pickup = IsGoalStillValid(needs) ? targetPhysicsComponent.Get() : nullptr;
    if (!pickup) {
        if (!IsThinkStep()) return false;
        pickup = FindPickup(needs);
    }
    if (!pickup || !IsWorthTheWay(*pickup)) return false;

    const KessVec2 place = pickup->GetPosition();
    const bool isNew = CheckAndSetGoalChanged(*pickup);
    targetPhysicsComponent = pickup;
    if (isNew || currentAIState != AIState::GETTING_STUFF) ChangeAIState(AIState::GETTING_STUFF, place);
    // Dropped items have to be walked onto, while trees, rocks and chests are approached only to
    // within 0.7.
    const float distance = pickup->IsDroppedItemType() ? AT_AN_ITEM : AT_ANYTHING_ELSE;
    const bool isThere = MoveTowardsTargetPosition(place, {distance, distance});
    CheckAndRequestAttackWallForMovement();
    // A chest takes a few blows.
    if (isThere && !pickup->IsChestType()) Wait(DrawWaitingTime(), place);
    return true;
}

// Returns the nearest pickup in the bot's view box that IsWorthTaking accepts, or null. Distances
// stay squared, as only their order matters. The distance is compared before the needs, so the
// longer check is spared for bodies that could not win anyway; of two equally near ones the first
// is kept.
PhysicsComponent* ServerPlayerAIComponent::FindPickup(const Needs& needs) const {
    constexpr float FARTHEST = 10000;  // squared
    KessamarManager& physics = *Shared().kessamarManager;
    KessAABB view;
    view.SetCenterExtents(Position(), Data().aiAABBViewExtents);
    PhysicsComponent* nearest = nullptr;
    float nearestSquared = FARTHEST;
    const auto canBeTaken = [&](const KessBody& body) { return physics.ResourceChestAndDroppedItemFilter(body); };
    for (const KessBody* body : physics.world->QueryAABB(view, canBeTaken)) {
        PhysicsComponent* pickup = PhysicsComponent::Of(body);
        const float squared = KessVec2::SqrDistance(body->Position(), Position());
        if (!pickup || squared >= nearestSquared || !IsWorthTaking(*pickup, needs)) continue;
        nearestSquared = squared;
        nearest = pickup;
    }
    return nearest;
}

// Decides by need alone, not by distance. Loot, rocks and trees each answer to one resource;
// whatever is left is treated as a source of abilities, either a dropped item or a chest.
bool ServerPlayerAIComponent::IsWorthTaking(const PhysicsComponent& pickup, const Needs& needs) const {
    const ObjectType type = pickup.GetObjectType();
    // The bot's own body, objects about to be deleted and anything in the poison are ruled out
    // before the type matters.
    if (&pickup == physicsComponent || pickup.gameObject->markedForDeletion || IsInPoison(pickup.GetPosition())) {
        return false;
    }
    if (type == ObjectType::LOOT) return !needs.hasMaxGold;
    if (type == ObjectType::ROCK) return !needs.hasMaxStone;
    if (type == ObjectType::TREE) return !needs.hasMaxWood;
    if (needs.hasMaxAbilities || !Shared().ShouldAIPlayersPickUpAbilities()) return false;
    const auto* item = pickup.gameObject->GetComponent<ServerDroppedItemBuildableComponent>();
    // Without an item component it can only be a chest, and one with no health left has nothing
    // more to give.
    if (!item) {
        const SharedAbilityHandler* chest = pickup.GetSharedAbilityHandler();
        return chest && chest->GetStatisticValueIfExists(StatisticType::HEALTH, 0) > 0;
    }
    const AbilityType ability = Shared().configurationManager->GetAbilityType(item->subItem);
    // A new ability is always welcome. One already held is taken only if a duplicate raises its
    // level and that level is still below the maximum.
    if (!Numbers().DoesHaveAbility(ability, 0)) return true;
    // What is used up does not rise, and nobody can carry it twice.
    return Shared().ShouldDuplicateAbilityLevelUpExistingAbility() && !Data().IsConsumableAbility(ability) &&
           Numbers().GetMetaLevelForAbility(ability) < Data().maxInBattleUpgradeLevel;
}

// Applied to a goal already chosen as well as to a new one, so a bot turns away from an ability
// when the situation in its team changes.
bool ServerPlayerAIComponent::IsWorthTheWay(const PhysicsComponent& pickup) const {
    constexpr float WAY_WITH_FRIENDS = 2.5F;
    constexpr float AGE_OF_LOOT = 2;
    if (pickup.GetObjectType() == ObjectType::LOOT) {
        // Loot has to lie for two seconds before a bot goes for it; distance and teammates play no
        // part.
        return TimeSince(pickup.gameObject->creationEvent->startSimulationTime) >= AGE_OF_LOOT;
    }
    const ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    // Abilities are left to the people of the team.
    const bool isWithPeople = teams.TeamSize() >= 2 && teams.CountOfLiveHumanTeammates(*playerComponent) > 0;
    return !isWithPeople || KessVec2::Distance(pickup.GetPosition(), Position()) <= WAY_WITH_FRIENDS;
}

// --- Places --------------------------------------------------------------------------------------------------------

bool ServerPlayerAIComponent::GoTowardsPoisonCenter() {
    constexpr float AT_CRYSTAL = 2;
    // The destination is drawn once, on entering the state, and kept in middleDestination; drawing
    // on each call would make the bot wander. If no valid one is found the state stays as it was,
    // so the next call draws again.
    if (currentAIState != AIState::GOING_TO_MIDDLE) {
        const auto destination = TryGetNewDestinationInMiddle();
        if (!destination) return false;
        middleDestination = *destination;
        ChangeAIState(AIState::GOING_TO_MIDDLE, middleDestination);
    }
    // The shift is added to the stored destination, so it lasts and adds up over calls while
    // teammates are too near.
    if (const auto offset = TryGetAvoidTeammateOffset(Position())) middleDestination += *offset;
    const float distance = Shared().IsDefenseMode() ? AT_CRYSTAL : AT_A_PLACE;
    const KessVec2 from = Position();
    // False therefore means either that there is no destination or that the bot is still on its
    // way.
    if (!MoveTowardsTargetPosition(middleDestination, {distance, distance})) return false;
    // If the bot is there without having moved, its own place becomes the destination, so it holds
    // that spot rather than edging towards the old point.
    if (Position() == from) middleDestination = from;
    // Only defense mode, with its distance of 2, leaves room to circle the destination; elsewhere
    // the bot simply waits there.
    const bool canStepAside = distance > AT_A_PLACE && TimeSince(lastMoveTime) > 0.5F;
    if (!canStepAside || !TryKiteAroundPosition(middleDestination, distance)) {
        Wait(DrawWaitingTime(), middleDestination);
    }
    return true;
}

// Prefers a point in the next safe zone, then the objective of the mode, then a random cell of the
// map. Drawn points must be free to build on, and nullopt asks the caller to try again later; an
// objective is returned without that test.
std::optional<KessVec2> ServerPlayerAIComponent::TryGetNewDestinationInMiddle() {
    KessVec2 destination;
    Random& generator = Zandrel().unsyncedRNG;
    if (const auto& next = Shared().mapPoisonManager->GetNextSafeBounds()) {
        // Offsets are whole units from the center: a half size of 7.8 by 5.2 is cut to 7 and 5,
        // which keeps the point inside the zone.
        const int x = static_cast<int>(next->halfSize.x);
        const int y = static_cast<int>(next->halfSize.y);
        destination =
            next->center + KessVec2{static_cast<float>(generator.Int(-x, x)), static_cast<float>(generator.Int(-y, y))};
    } else if (const auto objective = TryGetObjective()) {
        return objective;
    } else {
        const GameGrid& cells = Shared().gridManager->currentGrid;
        const int x = generator.Int(0, cells.Width());
        const int y = generator.Int(0, cells.Height());
        destination = cells.GetWorldPositionFromArrayPosition({x, y});
    }
    return Shared().IsValidBuildPosition(destination, ObjectType::WALL) ? std::optional(destination) : std::nullopt;
}

// What the mode is about.
std::optional<KessVec2> ServerPlayerAIComponent::TryGetObjective() {
    const KessVec2 own = Position();
    const std::uint16_t team = objectNetworkHandler->teamID;
    const KessBody* objective = nullptr;
    if (Shared().IsDefenseMode()) {
        objective = Zandrel().FindNearestMapCrystal(own, ANYWHERE, 0);
    } else if (Shared().HasRedAndBlueTeams()) {
        // Smart bots go for the weakest tower wherever it stands, the others for the nearest.
        objective = IsSmart() ? Zandrel().FindMainTowerWithLowestHealth(ObjectType::MAIN_TOWER, team)
                              : Zandrel().FindNearestMainTower(own, ANYWHERE, team);
    } else if (Shared().ShouldScoresBeGoldCarried()) {
        objective = Zandrel().FindNearestBodyWithObjectType(own, ANYWHERE, ObjectType::GOLDMINE, 0);
        if (!objective || !objective->userData) return std::nullopt;
        // The mine is remembered as well as its position, so this lookup also changes the bot's
        // state.
        targetGoldmine = PhysicsComponent::Of(objective);
        const float x = Zandrel().unsyncedRNG.Float();
        const float y = Zandrel().unsyncedRNG.Float();
        // The random shift keeps several bots from heading for exactly the same point of one mine.
        return objective->Position() + KessVec2{x, y};
    }
    return objective ? std::optional(objective->Position()) : std::nullopt;
}

// Returns true while the bot is walking to a teammate or has just arrived. A human is followed
// again and again, but another bot only until this one has once been beside a teammate, so that
// bots do not keep trailing each other.
bool ServerPlayerAIComponent::GoTowardsNearestTeamMate() {
    constexpr float BESIDE = 1;
    const PlayerComponent* teammate = Zandrel().serverTeamManager->GetNearestAliveTeammate(*playerComponent);
    if (!teammate || (teammate->isServerAIPlayer && wasEverBesideTeammate)) return false;
    const KessVec2 place = teammate->physicsComponent->GetPosition();
    if (!MoveTowardsTargetPosition(place, {BESIDE, BESIDE})) {
        ChangeAIState(AIState::GOING_TO_TEAMMATE, place);
        return true;
    }
    wasEverBesideTeammate = true;
    // A bot that was beside its teammate anyway did not come for that purpose, so it does not wait
    // and other goals get their turn.
    if (currentAIState != AIState::GOING_TO_TEAMMATE) return false;
    Wait(DrawWaitingTime(), place);
    return true;
}

// --- Where to enter the match --------------------------------------------------------------------------------------

void ServerPlayerAIComponent::SelectSpawnDestination() {
    constexpr float TOO_NEAR = 4;
    // A spawn point is chosen only while the bot is at rest.
    if (SquaredSpeed() > MOVING) return;
    const KessVec2 own = Position();
    const std::uint16_t teamID = objectNetworkHandler->teamID;
    const auto* team =
        teamID == SharedGameManager::NO_TEAM_ID ? nullptr : Zandrel().serverTeamManager->GetPlayersOnTeam(teamID);
    KessVec2 chosen = own;
    // In a team the bot goes to its nearest member, so that the team enters together; only a bot
    // without teammates weighs the other choices.
    if (team && team->size() >= 2) {
        float nearestSquared = std::numeric_limits<float>::max();
        for (const PlayerComponent* member : *team) {
            const KessVec2 place = member->physicsComponent->GetPosition();
            const float squared = KessVec2::SqrDistance(place, own);
            if (member == playerComponent || squared >= nearestSquared) continue;
            nearestSquared = squared;
            chosen = place;
        }
    } else {
        chosen = ChooseSpawnAlone();
    }
    // A choice less than 4 away, including the bot's own place when nothing better was found, is
    // replaced by a point exactly 4 away in a random direction between 0 and 180 degrees.
    if (KessVec2::Distance(chosen, own) < TOO_NEAR) {
        const int degrees = Shared().simpleRNG.GetIntFromInclusiveRange(0, 180);
        chosen = own + PointAt(static_cast<float>(degrees) * KessMath::DEG_TO_RAD) * TOO_NEAR;
    }
    // The choice is handed in as the same kind of event a player's choice arrives in, so it passes
    // through the player component rather than setting the position directly.
    playerComponent->ConsumeChangePlayerStateEventFromPlayer(
        ChangePlayerStateEvent{.serverObjectID = gameObject->serverObjectID,
                               .state = PlayerState::CHOOSING_SPAWN,
                               .xPosition = chosen.x,
                               .yPosition = chosen.y});
}

// The bot's type and the mode pick one branch. A branch that finds nothing falls through to the
// end, where the nearest pickup decides, or the bot's own place if there is none.
KessVec2 ServerPlayerAIComponent::ChooseSpawnAlone() {
    const KessVec2 own = Position();
    if (IsAIType(ServerAIType::SCAREDY_CAT)) {
        if (const PhysicsComponent* opponent = FindNearestOpponent()) {
            return own + (own - opponent->GetPosition()) * SensingRange();
        }
    } else if (Shared().ShouldMapPoisonBeActive()) {
        return ChooseSpawnOfItsOwn();
    } else if (IsAIType(ServerAIType::KAMIKAZE) ||
               (IsAIType(ServerAIType::MEDIUM_RUK) && Zandrel().unsyncedRNG.Chance(0.5F))) {
        if (const auto place = ChooseSpawnNearTarget()) return *place;
    } else if (Zandrel().isBotMatch) {
        for (const auto& [actorNumber, player] : Zandrel().playerComponents) {
            // The first human found settles it: either the bot moves off from that player or the
            // loop ends.
            if (player->isServerAIPlayer) continue;
            const KessVec2 way = own - player->physicsComponent->GetPosition();
            if (way == KessVec2::ZERO || way.magnitude() >= SensingRange()) break;
            // With a sensing range of 8 and the human 3 away, the bot lands 8 further off in the
            // same direction, 11 from the human.
            return own + way.normalized() * SensingRange();
        }
    }
    const Needs onlyAbilities{.hasMaxAbilities = Numbers().HasMaxAbilities()};
    const PhysicsComponent* pickup = FindPickup(onlyAbilities);
    return pickup ? pickup->GetPosition() : own;
}

// The zone drives the players of a royale together soon enough; at first each has a part of the map to itself.
KessVec2 ServerPlayerAIComponent::ChooseSpawnOfItsOwn() {
    constexpr int TRIES = 12;
    const GameGrid& cells = Shared().gridManager->currentGrid;
    Random& generator = Zandrel().unsyncedRNG;
    // Measures the squared distance from a place to the nearest spawn point chosen by anyone else:
    // others 3 and 5 away give 9. With no other players it is the largest float, which no draw can
    // beat, so the present choice stands.
    const auto roomAround = [this](KessVec2 place) {
        float nearestSquared = std::numeric_limits<float>::max();
        for (const auto& [actorNumber, other] : Zandrel().playerComponents) {
            if (other == playerComponent) continue;
            nearestSquared = std::min(nearestSquared, KessVec2::SqrDistance(place, other->targetSpawnPosition));
        }
        return nearestSquared;
    };
    // The search starts from the spawn point already set, so the bot changes it only for a place
    // with strictly more room.
    KessVec2 best = playerComponent->targetSpawnPosition;
    float mostRoom = roomAround(best);
    for (int tried = 0; tried < TRIES; ++tried) {
        const int x = generator.Int(0, cells.Width());
        const int y = generator.Int(0, cells.Height());
        const KessVec2 place = cells.GetWorldPositionFromArrayPosition({x, y});
        // A place where the bot cannot spawn gets no room at all, and as mostRoom is never
        // negative it can never win.
        const float room = playerComponent->CanSpawnAt(place) ? roomAround(place) : 0;
        if (room <= mostRoom) continue;
        mostRoom = room;
        best = place;
    }
    return best;
}

// Takes the present target, else the nearest opponent, else any other player at random. The pick
// is stored in targetPhysicsComponent and so remains the bot's target afterwards; nullopt comes
// back only if there is nobody else.
std::optional<KessVec2> ServerPlayerAIComponent::ChooseSpawnNearTarget() {
    if (!targetPhysicsComponent) targetPhysicsComponent = FindNearestOpponent();
    if (!targetPhysicsComponent) {
        std::vector<PhysicsComponent*> others;
        for (const auto& [actorNumber, player] : Zandrel().playerComponents) {
            if (player != playerComponent) others.push_back(player->physicsComponent);
        }
        if (!others.empty()) targetPhysicsComponent = Zandrel().unsyncedRNG.Pick(others);
    }
    return targetPhysicsComponent ? std::optional(targetPhysicsComponent->GetPosition()) : std::nullopt;
}

}  // namespace zandrel
