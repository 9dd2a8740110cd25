/*
 * Holds one player's life state, spawn time, dash counters and optional light, and answers what
 * that player may do, enter or own. A change of mode first resets and only then sets the new
 * state, because the reset turns states outside the living ones into ALIVE. Questions about where
 * the player can go all end in one test of a single grid point, which looks at bounds, terrain and
 * the object there. Settings, grid and physics come from the shared game manager, which must
 * outlive this component.
 */
#include "rules/players/SharedPlayerComponent.h"

#include <array>
#include <cmath>

#include "AbilityData.pb.h"

#include "core/LoggerBase.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/IKessamarPhysicsComponent.h"
#include "rules/physics/KessBody.h"
#include "rules/physics/KessWorld.h"
#include "rules/physics/KessamarManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

/// The warm light that a player carries.
constexpr SharedColor PLAYER_LIGHT{28.0F / 255, 24.0F / 255, 0, 1};

// Gives 1, -1 or, for zero, 0.
float SignOf(float value) {
    return static_cast<float>((value > 0) - (value < 0));
}

/// Where else a jump that ended badly may end, in the order of the tries.
std::array<KessVec2, 2> AlternativesTo(KessVec2 target, KessVec2 start) {
    // The side steps run across the main direction. A jump by (3, 1) to (5, 5) tries (5, 6) and
    // then (5, 4); a diagonal one by (2, 2) falls back by one on a single axis, to (4, 5) and then
    // (5, 4).
    const KessVec2 way = target - start;
    const float across = std::abs(way.x);
    const float along = std::abs(way.y);
    if (across > along) return {target + KessVec2{0, 1}, target - KessVec2{0, 1}};
    if (across < along) return {target + KessVec2{1, 0}, target - KessVec2{1, 0}};
    return {target - KessVec2{SignOf(way.x), 0}, target - KessVec2{0, SignOf(way.y)}};
}

}  // namespace

SharedPlayerComponent::SharedPlayerComponent(SharedGameManager& shared, IPlatformLightingManager* platformLighting,
                                             bool needsLighting)
    : sharedGameManager(shared), platformLightingManager(platformLighting) {
    // With lighting wanted, this already dereferences the shared manager's gridManager, which must
    // therefore exist before such a player is built.
    SetRequiresLighting(needsLighting);
}

SharedPlayerComponent::~SharedPlayerComponent() = default;

void SharedPlayerComponent::SetRequiresLighting(bool needsLighting) {
    requiresLighting = needsLighting;
    // Turning the light off only clears the flag. The lighting manager is kept for a later return,
    // and hasPlayersWithLighting stays set.
    if (!needsLighting) return;
    sharedGameManager.hasPlayersWithLighting = true;
    // Repeated calls keep the manager that is there, together with its state.
    if (sharedLightingManager) return;
    sharedLightingManager = std::make_unique<SharedLightingManager>(sharedGameManager, *sharedGameManager.gridManager,
                                                                    platformLightingManager);
}

void SharedPlayerComponent::ResetLighting() {
    // Comes first because it creates the lighting manager if there is none yet, which the next
    // line needs.
    SetRequiresLighting(true);
    sharedLightingManager->ResetState(true);
}

void SharedPlayerComponent::CalculateLighting(KessVec2 playerPosition, int range) {
    // Needs a lighting manager, so lighting must have been required at least once before. The
    // clearing has to precede the new light, or it would wipe it out.
    sharedLightingManager->ClearGrid(playerPosition, range);
    sharedLightingManager->AddShadowLight(playerPosition, range, PLAYER_LIGHT);
}

void SharedPlayerComponent::SetServerObjectIDAndTeamID(int id, int team) {
    serverObjectID = id;
    teamID = team;
}

// --- Life states ---------------------------------------------------------------------------------------------------

void SharedPlayerComponent::ResetState() {
    ResetStateForContinuedPlay();
    // Cleared for spectators too, although the call above leaves their state and counters alone.
    sharedPlayerData = {};
}

void SharedPlayerComponent::ResetStateForContinuedPlay() {
    if (IsSpectator()) {
        sharedGameManager.Log().Warn("SharedPC.ResetValuesForContinuedPlay ignore for spectator {0}, gameState {1}",
                                     serverObjectID, NameOf(sharedGameManager.currentGameState));
        return;
    }
    // A player who is spawning or respawning stays so; whoever is in another state becomes ALIVE.
    if (!IsAliveOrSpawnOrRespawn()) playerState = PlayerState::ALIVE;
    numDashPlayerCommandsRemainingThisAttack = 0;
    numDashPlayerCommandsExecuted = 0;
}

void SharedPlayerComponent::ChangeGameModeAndState(PlayerState newPlayerState) {
    if (requiresLighting) sharedLightingManager->ResetState(true);
    // Must run before the new state is set: afterwards it would turn CHOOSING_SPAWN, for one,
    // straight into ALIVE. For a spectator it does nothing, yet the switch below still changes the
    // state.
    ResetStateForContinuedPlay();
    switch (newPlayerState) {
        case PlayerState::SPAWNING:
            return SetSpawningMode();
        case PlayerState::CHOOSING_SPAWN:
            return SetChoosingSpawnMode();
        default:
            playerState = newPlayerState;
    }
}

void SharedPlayerComponent::SetChoosingSpawnMode() {
    playerState = PlayerState::CHOOSING_SPAWN;
    // Counted from the start of the mode and not from now. With a start at 100 and a wait of 5 the
    // time is 105, even if this is called at 103.
    timeWhenWillSpawn = sharedGameManager.modeStartTime + sharedGameManager.gameData->playerTimeUntilSpawn;
}

void SharedPlayerComponent::SetSpawningMode() {
    playerState = PlayerState::SPAWNING;
    timeWhenWillSpawn = sharedGameManager.modeStartTime + sharedGameManager.gameData->playerTimeSpawning;
}

void SharedPlayerComponent::ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event) {
    // Takes state and time just as the event gives them; the dash counters are not reset on this
    // way.
    playerState = event.state;
    timeWhenWillSpawn = event.serverTimeForChange;
}

bool SharedPlayerComponent::MayUseAbility(AbilityType ability, ObjectType character) const {
    if (playerState == PlayerState::ALIVE) return true;
    // While spawning or respawning a player is limited to the character's basic attack and dash
    // variants; in the remaining states nothing may be used.
    if (playerState != PlayerState::SPAWNING && playerState != PlayerState::RESPAWNING) return false;
    const GameData& data = *sharedGameManager.gameData;
    return data.isBasicAttack(ability, character) || data.IsDashVariantAbilityType(ability);
}

bool SharedPlayerComponent::IsAliveOrSpawnOrRespawn() const {
    return playerState == PlayerState::ALIVE || playerState == PlayerState::SPAWNING ||
           playerState == PlayerState::RESPAWNING;
}

bool SharedPlayerComponent::IsAliveOrSpawningOrChoosingSpawnOrRespawning() const {
    return IsAliveOrSpawnOrRespawn() || playerState == PlayerState::CHOOSING_SPAWN;
}

bool SharedPlayerComponent::DoesStateReceiveUpdates(bool includeDemoOrFollowMode) const {
    if (IsAliveOrSpawnOrRespawn()) return true;
    // The flag only adds states; the living ones above get updates without it.
    return includeDemoOrFollowMode &&
           (playerState == PlayerState::FOLLOW_PLAYER || playerState == PlayerState::DEMO_MODE || IsSpectator());
}

// --- Dash attacks --------------------------------------------------------------------------------------------------

void SharedPlayerComponent::ResetNumDashAttackPlayerCommands(AbilityType ability, float chargeTime) {
    // The charge time is kept beside the count that was worked out from it, so both describe the
    // same attack.
    dashAttackChargeTime = chargeTime;
    numDashPlayerCommandsRemainingThisAttack = GetNumDashAttackPlayerCommands(ability, chargeTime);
}

int SharedPlayerComponent::GetNumDashAttackPlayerCommands(AbilityType ability, float chargeTime) const {
    for (const auto& effect : sharedGameManager.configurationManager->GetAbilityData(ability).useeffects()) {
        // The first effect with a dash attack decides, and later ones are not looked at. An
        // ability without any gives 0.
        if (!effect.has_dashattack()) continue;
        const auto& attack = effect.dashattack();
        // Without a charge, or without a maximum to charge towards, the plain number holds.
        if (chargeTime <= 0 || attack.maxdashcommands() <= 0) return attack.dashcommands();
        // The cast drops the fraction, so 7.9 commands become 7.
        return static_cast<int>(sharedGameManager.gameData->AdjustForCharge(
            static_cast<float>(attack.dashcommands()), static_cast<float>(attack.maxdashcommands()), chargeTime));
    }
    return 0;
}

void SharedPlayerComponent::UpdateBodiesTouchedByRogueDashAttack(ObjectType attackerType, KessBody& attacker,
                                                                 std::vector<KessBody*>& bodies) {
    // Every attacker other than a RAMMER is given the radius of the rogue's dash.
    const AbilityType attack =
        attackerType == ObjectType::RAMMER ? AbilityType::RAM_CHARGE : AbilityType::ROGUE_DASH_ATTACK;
    const float radius = sharedGameManager.gameData->GetAOERadiusForAbility(attack);
    const KessamarManager& physics = *sharedGameManager.kessamarManager;
    // The melee filter leaves out the attacker itself and its teammates but lets fair game such as
    // walls through.
    const auto canBeStruck = [&](const KessBody& body) { return physics.PlayerMeleeAttackFilterDual(&attacker, body); };
    for (KessBody* body : physics.world->QueryCircle(attacker.Position(), radius, canBeStruck)) {
        if (body->userData) {
            // Bodies are appended and the list is not cleared, so a list used for several steps
            // can hold the same body more than once.
            bodies.push_back(body);
        } else {
            // The filter refuses bodies without userData, so this branch only speaks up if that
            // rule is ever changed.
            sharedGameManager.Log().Warn(
                "SharedPlayerComponent query circle dual let a null physics component through somehow.");
        }
    }
}

// --- Where and what ------------------------------------------------------------------------------------------------

bool SharedPlayerComponent::FindPhaseTarget(KessVec2& target, KessVec2 position, KessVec2 direction,
                                            bool checkOptions) const {
    const GridManager& grids = *sharedGameManager.gridManager;
    const KessVec2 wanted =
        grids.SnapPointToGrid(position + direction * sharedGameManager.gameData->roguePhaseDistance);
    // Cleared first, so after a failed search the target is the zero vector and not the caller's
    // old value.
    target = {};
    if (CanPhaseToGridPosition(wanted)) {
        target = wanted;
        return true;
    }
    if (!checkOptions) return false;
    // The start is snapped like the wanted point, so the comparison of the two axes works on grid
    // points and not on where within a cell the player stands.
    for (const KessVec2 alternative : AlternativesTo(wanted, grids.SnapPointToGrid(position))) {
        if (!CanPhaseToGridPosition(alternative)) continue;
        target = alternative;
        return true;
    }
    return false;
}

bool SharedPlayerComponent::CanPhaseToGridPosition(KessVec2 gridPoint) const {
    const GridManager& grids = *sharedGameManager.gridManager;
    // Bounds come first because the reads below are meant for points within the grid.
    if (!grids.terrainGrid.IsWithinGrid(gridPoint)) return false;
    // The terrain type sits in the low byte and the mask drops the higher bits: 0x0305 is read as
    // type 5.
    if (!CanWalkOverTerrain(static_cast<TerrainType>(grids.terrainGrid.Get(gridPoint) & 0xFFU))) return false;
    const std::uint16_t objectID = grids.GetValueAtPosition(gridPoint);
    // Id 0 means that nothing stands there, which spares looking up a type.
    return objectID == 0 || CanWalkOverObject(sharedGameManager.ObjectTypeForServerID(objectID));
}

bool SharedPlayerComponent::CanWalkTo(KessVec2 position, KessVec2 direction) const {
    // Tests the end of the step alone; what lies between is not looked at, so direction should be
    // a short step.
    return CanPhaseToGridPosition(sharedGameManager.gridManager->SnapPointToGrid(position + direction));
}

bool SharedPlayerComponent::CanWalkOverObject(ObjectType type) const {
    return !sharedGameManager.gameData->IsPathObstacleType(type);
}

int SharedPlayerComponent::GetMetaLevelForOwnedAbility(AbilityType ability) const {
    // An empty inventory counts as level 1 without asking for upgrade points.
    if (sharedPlayerData.metagameInventory.empty()) return 1;
    const MetaID id = sharedGameManager.configurationManager->GetMetaID(ability);
    return sharedGameManager.gameData->GetLevelFromSpentUpgradePoints(sharedPlayerData.GetUpgradePointsForMetaID(id));
}

bool SharedPlayerComponent::IsObjectOwnedByPlayerOrTeam(const IKessamarPhysicsComponent& object) const {
    // Ownership is tested before the team, so a player without one still owns its things.
    if (object.GetOwnerServerID() == serverObjectID) return true;
    // The first half keeps two sides that both have NO_TEAM_ID from passing as one team.
    return object.GetTeamID() != SharedGameManager::NO_TEAM_ID && object.GetTeamID() == teamID;
}

}  // namespace zandrel
