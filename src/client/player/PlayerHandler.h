#pragma once

#include <deque>
#include <memory>

#include "client/player/ClientMovingObjectHandler.h"
#include "core/OrderedMap.h"
#include "engine/scene/Vector3.h"
#include "protocol/events/PlayerState.h"
#include "schema/Types.h"

namespace zandrel {

class ClientAIHandler;
class SharedPlayerComponent;
enum class SoundType : int;
struct ChangePlayerStateEvent;
struct SharedPlayerDataEvent;
namespace client {
class ServerNetworkHandler;
}

/// A player of the match, person or bot. Of the one who plays here it is also the controller, which turns wishes into
/// commands for the server; each concern has a source file of its own.
class PlayerHandler final : public ClientMovingObjectHandler {
public:
    enum class PlayerMode { NORMAL = 0, BUILDING = 1 };

    PlayerHandler();
    ~PlayerHandler() override;

    // --- Life -------------------------------------------------------------------------------------------------------

    void ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event);
    void ChangeGameStateAndMode(NetworkGameMode mode, NetworkGameState state);
    void SetFollowMode(PlayerState state);
    void SetDemoMode();
    void ResetStateForContinuedPlay(bool shouldResetAbilities) override;
    void HandleStatisticsChanged() override;
    void OnContinueButton(ObjectType desiredPlayerType);
    void PlayWinAnimation();
    void SetFalconAI(ClientAIHandler* falcon);
    void RemoveLocalPlayer();

    /// A name, a skin, a tombstone: the server tells them after the player has appeared.
    void ShowPlayerData(const SharedPlayerDataEvent& data);

    bool IsSpectator() const;
    int ServerObjectID() const;
    ClientNetworkPositionHandler& PositionHandler() const { return *clientNetworkPositionHandler; }
    ClientObjectNetworkHandler& NetworkHandler() const { return *clientObjectNetworkHandler; }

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

    // --- The controller ---------------------------------------------------------------------------------------------

    PlayerMode playerMode = PlayerMode::NORMAL;
    AbilityType buildAbility = AbilityType::UNINITIALIZED;
    /// `UNINITIALIZED`: the basic attack.
    AbilityType nextShotAbility = AbilityType::UNINITIALIZED;
    bool usingDashAbility = false;
    /// The last shot let a charged attack go.
    bool releasedChargedAttack = false;
    Vector2 lastMoveVector;

    void ShootOrUseAbilityTowardsLocation(Vector2 worldPosition, bool isAutoAim);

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
    void SetLocalPlayer();
    void ProcessInputsAndMovePlayer();
};

}  // namespace zandrel
