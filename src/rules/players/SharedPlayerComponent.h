/*
 * Declares the state of one player in a match as public fields, together with the methods that
 * change it and the const queries that judge it. The inline queries decide from playerState or
 * from their argument alone, so they hold for client and server alike. Callers can write the
 * fields directly, so nothing here forces a change of state to go through the methods. The
 * lighting manager is owned by the component, while the game manager is only referred to.
 */
#pragma once

#include <memory>
#include <vector>

#include "protocol/events/PlayerState.h"
#include "rules/configuration/TerrainType.h"
#include "rules/math/KessVec2.h"
#include "rules/players/SharedPlayerData.h"
#include "schema/Types.h"

namespace zandrel {

// Forward declarations are enough, as this header uses these types only through references,
// pointers and the unique_ptr below.
class IKessamarPhysicsComponent;
class IPlatformLightingManager;
class KessBody;
class SharedGameManager;
class SharedLightingManager;
struct ChangePlayerStateEvent;

/// What client and server both know of a player: whether it lives, its dash, its account and, where it is shown, its
/// view of the map.
class SharedPlayerComponent {
public:
    SharedPlayerComponent(SharedGameManager& shared, IPlatformLightingManager* platformLighting, bool needsLighting);
    // Declared here and defined where SharedLightingManager is complete, because the unique_ptr
    // can't delete a type that is only forward declared.
    ~SharedPlayerComponent();

    void SetRequiresLighting(bool needsLighting);
    void ResetLighting();
    void CalculateLighting(KessVec2 playerPosition, int range);
    void SetServerObjectIDAndTeamID(int id, int team);
    void ResetState();
    void ResetStateForContinuedPlay();
    void ChangeGameModeAndState(PlayerState newPlayerState);
    void SetChoosingSpawnMode();
    void SetSpawningMode();
    void ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event);

    void ResetNumDashAttackPlayerCommands(AbilityType ability, float chargeTime);
    int GetNumDashAttackPlayerCommands(AbilityType ability, float chargeTime) const;
    void UpdateBodiesTouchedByRogueDashAttack(ObjectType attackerType, KessBody& attacker,
                                              std::vector<KessBody*>& bodies);

    bool FindPhaseTarget(KessVec2& target, KessVec2 position, KessVec2 direction, bool checkOptions) const;
    bool CanPhaseToGridPosition(KessVec2 gridPoint) const;
    /// One cell in that direction.
    bool CanWalkTo(KessVec2 position, KessVec2 direction) const;
    // Water is the one terrain refused. A newly added terrain type counts as walkable until it is
    // named here.
    bool CanWalkOverTerrain(TerrainType terrain) const { return terrain != TerrainType::WATER; }
    bool CanWalkOverObject(ObjectType type) const;
    int GetMetaLevelForOwnedAbility(AbilityType ability) const;
    bool IsObjectOwnedByPlayerOrTeam(const IKessamarPhysicsComponent& object) const;

    /// Who falls from the sky may already strike and dash.
    bool MayUseAbility(AbilityType ability, ObjectType character) const;
    bool IsAliveOrSpawnOrRespawn() const;
    // Movement follows this check exactly: a state that is added to IsAliveOrSpawnOrRespawn also
    // lets the player move.
    bool DoesStateAllowMovement() const { return IsAliveOrSpawnOrRespawn(); }
    bool IsAliveOrSpawningOrChoosingSpawnOrRespawning() const;
    bool IsSpectator() const { return playerState == PlayerState::SPECTATING; }
    bool DoesStateReceiveUpdates(bool includeDemoOrFollowMode) const;

    PlayerState playerState = PlayerState::UNINITIALIZED;
    float timeWhenWillSpawn = 0;  // server time
    int numDashPlayerCommandsRemainingThisAttack = 0;
    int numDashPlayerCommandsExecuted = 0;
    float dashAttackChargeTime = 0;
    int serverObjectID = 0;
    int teamID = 65535;
    SharedPlayerData sharedPlayerData;
    bool requiresLighting = false;
    KessVec2 lastSafePosition;
    /// Made when lighting is first needed.
    std::unique_ptr<SharedLightingManager> sharedLightingManager;

private:
    // Being a reference, it must outlive the component, and it keeps the component from being
    // assigned.
    SharedGameManager& sharedGameManager;
    IPlatformLightingManager* platformLightingManager;
};

}  // namespace zandrel
