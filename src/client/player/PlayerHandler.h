#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "client/player/ClientMovingObjectHandler.h"
#include "client/player/PlayerMessageType.h"
#include "core/OrderedMap.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/PlayerState.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "schema/Types.h"

namespace zandrel {

class AutoAim;
class BuildPlacement;
class ClientAIHandler;
class IKessamarPhysicsComponent;
class SharedPlayerComponent;
enum class Haptic;
struct ChangePlayerStateEvent;
struct SharedPlayerDataEvent;
struct UseAbilityEvent;
namespace client {
class ServerNetworkHandler;
}

/// A player of the match, person or bot. Of the one who plays here it is also the controller, which turns wishes into
/// commands for the server; each concern has a source file of its own.
class PlayerHandler final : public ClientMovingObjectHandler {
public:
    enum class PlayerMode { NORMAL = 0, BUILDING = 1 };

    /// How far the player reaches to collect, repair and tap.
    static constexpr float maxCollectionDistance = 2;

    PlayerHandler();
    ~PlayerHandler() override;

    // --- Life -------------------------------------------------------------------------------------------------------

    void ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event);
    void ChangeGameStateAndMode(NetworkGameMode mode, NetworkGameState state);
    void SetFollowMode(PlayerState state);
    /// Only shows the match, and nobody sees the player.
    void SetDemoMode();
    void ResetStateForContinuedPlay(bool shouldResetAbilities) override;
    void HandleStatisticsChanged() override;
    void OnContinueButton(ObjectType desiredPlayerType);
    void PlayWinAnimation();
    bool IsPlayingWinAnimation() const;
    void SetFalconAI(ClientAIHandler* falcon);
    void RemoveLocalPlayer();

    /// A name, a skin, a tombstone: the server tells them after the player has appeared.
    void ShowPlayerData(const SharedPlayerDataEvent& data);

    bool IsSpectator() const;
    int ServerObjectID() const;
    ClientNetworkPositionHandler& PositionHandler() const { return *clientNetworkPositionHandler; }
    ClientObjectNetworkHandler& NetworkHandler() const { return *clientObjectNetworkHandler; }
    /// None where players have no bodies.
    ClientPhysicsComponent* PhysicsComponent() const { return clientPhysicsComponent; }
    SharedAbilityHandler& Abilities() const;
    using ClientMovingObjectHandler::Position;
    using ClientMovingObjectHandler::Type;

    /// Other moving objects that the last updates told of.
    OrderedMap<int, ClientNetworkPositionHandler*> trackedMovingObjects;

    std::unique_ptr<SharedPlayerComponent> sharedPlayerComponent;
    client::ServerNetworkHandler* serverNetworkHandler = nullptr;
    bool isLocalPlayer = false;
    /// Somebody whom this client moves besides the player: for trying things out.
    bool isOfflineDummyPlayer = false;
    int lastKillerID = 0;
    int numKills = 0;
    int numItemsBuilt = 0;
    MetaID tombstoneMetaID = MetaID::UNINITIALIZED;

    // --- The controller: abilities ----------------------------------------------------------------------------------

    /// The shot or the ability that is selected, or else the basic attack.
    void ShootOrUseAbilityTowardsLocation(Vector2 worldPosition, bool isAutoAim);
    void ReleaseShotIfChargingTowardsPosition(Vector2 worldPosition);
    void UseAbility(AbilityType ability);
    /// By a stick, whose length counts where the aim has to be precise. One of length 1 only says where to.
    void UseAbilityTowardsDirection(Vector2 direction);
    bool UseAbilityAtPlace(AbilityType ability, Vector2 place, bool showErrorText);
    bool StartNextShotMode(AbilityType ability);
    void CancelNextShotMode();
    void CancelShotAndBuild();
    /// When what was chosen to be used next is no longer held.
    void CancelWhatIsGone();
    void PlaceMark(MetaID mark);

    AbilityType GetBasicAttack() const;
    AbilityType GetCurrentAbility() const;
    /// What the next shot will be: the same, or something better that is ready.
    AbilityType ChooseShot() const;
    float GetRangeOfCurrentAbility() const;
    Vector2 LimitRangeOfTargetPosition(Vector2 target, AbilityType reference) const;
    bool CanUseCurrentAbility() const;
    bool HasEnoughStaminaForAbility(AbilityType ability) const;

    void ShowErrorText(PlayerMessageType message) const;
    void ShowErrorTextForResourcesLacking(AbilityType ability) const;

    /// `UNINITIALIZED`: the basic attack.
    AbilityType nextShotAbility = AbilityType::UNINITIALIZED;
    /// The last shot let a charged attack go.
    bool releasedChargedAttack = false;

    // --- Building ---------------------------------------------------------------------------------------------------

    /// Begun once more, it stays where it was.
    bool StartBuildMode(AbilityType ability);
    /// Builds or removes what the mode was for, unless it was cancelled.
    void EndBuildMode(bool cancelButtonHit);
    bool IsBuilding(AbilityType ability) const { return playerMode == PlayerMode::BUILDING && buildAbility == ability; }
    const BuildPlacement& Placement() const { return *buildPlacement; }

    PlayerMode playerMode = PlayerMode::NORMAL;
    AbilityType buildAbility = AbilityType::UNINITIALIZED;

    // --- Dashes -----------------------------------------------------------------------------------------------------

    /// Once a frame for dashes that last as long as they are held.
    void SetIsDashing();
    void StartQuickOrLongDashIfPossible();
    float GetAndResetChargeTime() { return std::exchange(lastChargeTime, 0.F); }
    /// Bullets pass through a ghost, who begins by putting away what was chosen.
    void EnterGhostForm();
    void ExitGhostForm();

    bool usingDashAbility = false;

    // --- What lies about --------------------------------------------------------------------------------------------

    /// It can be repaired, or holds something to gather.
    bool IsUseful(const IKessamarPhysicsComponent& thing) const;
    /// True when the server was asked for it.
    bool CollectResourceFromObject(IKessamarPhysicsComponent& resource);
    bool RepairObject(IKessamarPhysicsComponent& building);
    std::vector<ClientPhysicsComponent*> FindBodiesHitByMeleeAttack(const UseAbilityEvent& event) const;

    // --- Aiming -----------------------------------------------------------------------------------------------------

    // Both build, repair or collect where there is something of the kind, and answer whether they shot instead. An
    // attack that is held goes on without a new press, and only builds what was chosen: nobody pays for more by holding
    // it.

    /// Marks the best target, and acts on it when asked to.
    bool AutoAimAction(bool execute, bool isPressed = true);
    bool OnTouchOrClickAtLocation(Vector2 worldPosition, bool isPressed = true);
    void OnAimStickUpdate(Vector2 direction);
    void OnAimStickComplete(Vector2 direction, bool isTap);
    /// Where whoever stands that wears the reticle.
    std::optional<Vector2> GetTargetPosition() const;

    Vector2 lastMoveVector;

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

protected:
    void OnSpawned() override;
    void OnAddedToScene() override;
    void OnDespawned() override;
    void AfterSpawn() override;
    void OnDeath() override;

private:
    using Answer = SharedAbilityHandler::UseAbilityReturnType;
    struct QueuedAbility {
        AbilityType abilityType;
        Vector2 target;
        bool autoAim;
    };
    struct Shot;

    void ForgetChoice();
    void Tell(const UpdateEvent& event) const;
    void PlayAbilitySound(AbilityType ability) const;
    void PlayErrorSound() const;
    void Vibrate(Haptic strength) const;
    bool IsAlive() const;
    bool IsWatched() const;

    // Life
    void SetLocalPlayer();
    Routine ShowArrival() const;
    void ShowInstruction() const;
    void ShowOwnStatistics();
    void RefreshSpecialGraphicsIfNecessary();
    void SetBulletPassThrough(bool passes);

    // Movement
    void ProcessInputsAndMovePlayer();
    void Act();
    void ShowDigging();
    void ResetDebugTarget();
    void UseDebugBehavior();

    // Dashes
    void SetDash(bool dashes);
    void EndDash();
    void CheckQuickDash();
    bool CanDigHere() const;
    void StartDigging();
    void StopDigging();
    void StartRogueDashAttackIfPossible(const UseAbilityEvent& event, Vector2 direction);
    bool CanPhase(AbilityType ability) const;

    // Abilities
    bool ThrowsHook(Vector2 target) const;
    bool BeginShot(Shot& shot);
    bool BeginOrReleaseCharge(Shot& shot);
    bool BeginOrReleaseBlock(Shot& shot);
    bool IsAttackReady(const Shot& shot);
    bool IsAttackHeld() const;
    bool SpendCost(const Shot& shot);
    void DelayNextAttack();
    void AnimateShot(const Shot& shot);
    void SendShot(Shot& shot);
    UseAbilityEvent CreateUseAbilityEvent(AbilityType ability, Vector2 from, Vector2 to) const;
    void Queue(const Shot& shot);
    void CheckAbilityQueue();
    void UpdateSelectedAbility(AbilityType ability);
    void ShowRefusal(AbilityType ability, Answer answer) const;
    /// Far enough to aim, where that is needed.
    bool IsStickDrawn(Vector2 direction) const;

    // What lies about
    void Unbuild(Vector2 place);
    void Build(AbilityType ability, Vector2 place);
    bool UseObject(IKessamarPhysicsComponent& thing);
    const SceneObject* FindBuildingSeenAt(Vector2 place) const;
    bool CanInteractWith(const IKessamarPhysicsComponent& thing) const;
    bool Interact(const UpdateEvent& event, ObjectType with);
    bool TellsCostFirst(const ClientPhysicsComponent& building, const std::vector<StatisticValue>& costs);
    bool UpgradeObject(const ClientPhysicsComponent& building, const std::vector<StatisticValue>& costs);
    void UpdateAbilityPickupMessages();

    std::unique_ptr<AutoAim> autoAim;
    std::unique_ptr<BuildPlacement> buildPlacement;
    std::deque<QueuedAbility> abilityQueue;
    float lastGoldStatReceived = 0;
    float lastChargeTime = 0;
    bool releasedShieldMaidenAttack = false;
    bool justStartedBlock = false;
    int lastDeletedServerObjectID = 0;
    bool isQuickDashing = false;
    Vector2 quickDashDirection;
    float wasDiggingFor = 0;

    // Of those who walk to and fro by themselves.
    float debugStartX = 0;
    float debugXTarget = 0;
    float debugMoveEndTime = 0;
};

}  // namespace zandrel
