#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "protocol/MovementLimitedFlags.h"
#include "protocol/UpdateEvent.h"
#include "protocol/events/PlayerState.h"
#include "schema/Types.h"

namespace zandrel {

struct AbilityInformation;
struct ServerUpdate;

/// Applies what the server tells, one update in a frame: first its events, each of them once, then where everybody is.
class ClientNetworkManager final : public ClientManager {
public:
    explicit ClientNetworkManager(GameManager& hub);
    ~ClientNetworkManager() override;

    /// False when an update waits already; the server repeats what counts. None empties the place.
    bool SetNextServerUpdateToReceive(std::unique_ptr<ServerUpdate> update);
    /// Once a frame, after the connection has been asked for news.
    void Update();

    /// The player chooses where to start, and any further word of it is another choice.
    bool receivedFirstUpdateSpawnEventAfterModeChange = false;

    Signal<int> LeaderboardUpdatedEvent;  // with the number of players
    Signal<std::uint16_t> WinConditionTimerUpdatedEvent;
    Signal<std::string> ShowAdminTextEvent;
    Signal<std::uint16_t, std::uint16_t, AbilityType> PlayerKilledEvent;  // victim, killer, weapon
    Signal<const std::vector<AbilityInformation>&, ObjectType> UpdateStateFromInventoryEvent;
    Signal<PlayerState> LocalPlayerStateChangedEvent;
    Signal<AbilityType, int> SelectedAbilityMetaLevelChangedEvent;

    /// The server did not let the player go as far as it wanted.
    Signal<MovementLimitedFlags> MovementLimited;
    /// An event for somebody who shows it, such as a part of the HUD. Raised for every event that is applied, after the
    /// match itself has taken it in.
    Signal<const UpdateEvent&> EventApplied;

private:
    void ReceiveServerUpdate(const ServerUpdate& update);
    void ConsumeServerUpdate(const ServerUpdate& update);
    void ConsumeEvents(const ServerUpdate& update);
    bool HasLeftMatchOf(const ServerUpdate& update) const;
    void ConsumeObjectStates(const ServerUpdate& update);
    void WarnOfUnknownObject(int serverID) const;
    void TrackMovingObjects();
    void FollowSomebody(const ServerUpdate& update);
    void ConsumeUpdateEvent(const UpdateEvent& event);
    void Acknowledge(const UpdateEvent& event);
    void Apply(const UpdateEvent& event);

    // One for each kind of event.
    void Consume(const SetGameModeAndGameStateEvent& event);
    void Consume(const UseAbilityEvent& event);
    void Consume(const CreateObjectEvent& event);
    void Consume(const ApplyVelocityEvent& event, bool mandatory);
    void Consume(const LeaderBoardEvent& event);
    void Consume(const InteractionCompleteEvent& event);
    void Consume(const ChatEvent& event);
    void Consume(const zandrel::PlayerKilledEvent& event);
    void Consume(const WinConditionTimerEvent& event);
    void Consume(const SetMapPoisonExtentsEvent& event);
    void Consume(const InventoryUpdateEvent& event);
    void Consume(const ChangePlayerStateEvent& event);
    void Consume(const SharedPlayerDataEvent& event);
    void Consume(const UpdateStatusEffectEvent& event);
    void Consume(const MeasureTimeEvent& event);
    void PlayAttackAnimation(const UseAbilityEvent& event);

    std::unique_ptr<ServerUpdate> nextServerUpdate;
    bool stopProcessingUpdateEvents = false;
    std::unordered_set<int> movingObjectsInThisUpdate;
};

}  // namespace zandrel
