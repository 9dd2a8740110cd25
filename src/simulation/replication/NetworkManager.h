#pragma once

#include <cstddef>
#include <cstdint>
#include <exception>
#include <functional>
#include <set>
#include <span>
#include <vector>

#include "core/OrderedMap.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ServerUpdate.h"
#include "protocol/UpdateEvent.h"
#include "rules/math/KessVec2.h"
#include "schema/Types.h"

namespace zandrel {

class KessBody;
class ObjectNetworkHandler;
class PhysicsComponent;
class PlayerComponent;
class ServerNetworkHandler;
class ZandrelManager;
struct CreateObjectEvent;
struct MeasureTimeEvent;

/// Tells every connected player what happens. After each fixed step it writes one update of less than 1024 bytes for
/// each human player: the objects in view and as many of the player's events as fit, the oldest reliable ones first.
class NetworkManager {
public:
    static constexpr std::size_t WORST_MAX_CASE_MESSAGE_SIZE = 1024;

    explicit NetworkManager(ZandrelManager& manager);
    ~NetworkManager();

    void AddPlayer(int actorNumber);
    void RemovePlayer(int actorNumber);
    /// From now on the host is sent what the bot sees, as if it were a person's.
    void WatchBot(PlayerComponent& bot, int clientVersion);
    void ResetState();
    void CleanUp();

    void SendUpdatesToPlayers();
    /// Takes the bytes of a `ClientUpdate`. Whatever is wrong with them costs that player its packet at most.
    void OnRaiseEvent(int actorNumber, std::span<const std::uint8_t> bytes);

    /// The event is copied once and shared by all receivers.
    void SendEventToAllPlayers(const UpdateEvent& event);
    void SendReliableEventToPlayersWithinViewOfPosition(const UpdateEvent& event, KessVec2 position);
    void SendUnreliableEventToPlayersWithinViewOfPosition(const UpdateEvent& event, KessVec2 position);
    void SendMeasureTimeEvent(const MeasureTimeEvent& event, int actorNumber);
    /// An update that is written already.
    void SendMeasureTimeEvent(std::span<const std::uint8_t> bytes, int actorNumber);
    void SendAllLeaderBoardScoresToPlayers();
    void ChangeAIStateWin(std::uint16_t winnerID);
    /// Every player is told of the object wherever it is.
    void RegisterObjectAlwaysInformPlayers(const CreateObjectEvent& event);
    /// The objects of the next map get the same ids again.
    void ForgetObjects() { objectsToAlwaysInformPlayers.clear(); }
    bool IsAlwaysInformedOf(std::uint16_t serverObjectID) const;

    /// The states of all players, wherever they are, and nothing else.
    ServerUpdate BuildServerUpdateIncludingOnlyPlayers(int actorNumber) const;
    /// Adds the states of bodies whose type is wanted, but for the player's own.
    static void AddObjectStatesAndInformPlayerOfTypes(std::vector<ObjectState>& states,
                                                      std::span<KessBody* const> bodies,
                                                      const std::function<bool(ObjectType)>& isWanted, int actorNumber);
    bool ProcessObjectType(ObjectType type) const { return objectTypesToProcess.contains(type); }

private:
    struct ClientKnowledgeState {
        std::int32_t lastUpdateTime = 0;
        std::int64_t lastFixedTimeStep = 0;
        std::int64_t nextReportStep = 0;  // until then nothing more is said of updates that cannot be read
    };
    struct View;

    void ReportBadUpdate(int actorNumber, const std::exception& error);
    void WarnOfLongGaps();
    void SendUpdateForPlayer(int actorNumber, PlayerComponent* leader);
    void PrioritizeServerUpdateInformation(ServerNetworkHandler& queues, int version);
    static void PutWaitingStatesInFront(std::vector<ObjectState>& states, std::size_t from,
                                        const std::vector<std::uint16_t>& waiting);
    void DropEventThatNeverFits(ServerNetworkHandler& queues, int size, int version);

    // The player's view
    bool FillObjectStatesAndInformPlayerOfEvents(PlayerComponent& player, PlayerComponent* leader);
    PlayerComponent& ChooseFollowedPlayer(PlayerComponent& player);
    /// Nobody watches the dead while others live.
    void ReportWatchingTheDead(const PlayerComponent& player, const PlayerComponent& followed) const;
    bool HasPoisonSight(const ObjectNetworkHandler& handler) const;
    /// How many bodies there are in the player's view, seen or not.
    std::size_t CollectVisibleBodies(const View& view);
    bool IsMereScenery(const PhysicsComponent& physics) const;
    bool IsPlayerOutOfPlay(const View& view, const PhysicsComponent& physics) const;
    bool IsBodyVisible(const View& view, const PhysicsComponent& physics) const;
    void CollectTeammates(const View& view);
    void AddCandidate(ObjectNetworkHandler* handler, std::uint16_t playerID);
    void AddObjectsAlwaysInformed(std::uint16_t playerID);
    void AddVisibleObjects(const View& view);

    ZandrelManager& zandrelManager;
    OrderedMap<int, ClientKnowledgeState> clientKSDictionary;
    std::vector<std::uint16_t> objectsToAlwaysInformPlayers;
    std::set<ObjectType> objectTypesToProcess;
    float timeLastServerUpdateSent = 0;
    float totalLongFrameTime = 0;
    int countLongFrameTimes = 0;

    // Refilled for each player in turn, so that a step allocates nothing.
    ServerUpdate reusableServerUpdate;
    std::vector<ObjectState> reusableObjectStatesToSend;
    std::vector<KessBody*> reusableVisibleBodies;
    ByteBuffer serializationBuffer;
};

}  // namespace zandrel
