/*
 * Turns the running match into one packet for each registered actor and takes in the packets that
 * clients send. For each actor in turn a shared update is reset, filled with the states in view,
 * packed with queued events up to a size limit, written to a shared buffer and handed to the host.
 * These buffers hold one player's data at a time, so the steps cannot be reordered or interleaved
 * between players. Events are queued per player and leave with a later update, apart from
 * ready-made bytes, which go to the host at once.
 */
#include "simulation/replication/NetworkManager.h"

#include <algorithm>

#include "core/LoggerBase.h"
#include "protocol/ClientUpdate.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/LeaderBoardEvent.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/match/ZandrelServerHostInterface.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

constexpr std::size_t BUFFER_SIZE = 4096;
constexpr int LIMIT = static_cast<int>(NetworkManager::WORST_MAX_CASE_MESSAGE_SIZE);
/// How much of an update one turn may take, so that no kind of news holds up the others.
constexpr int RELIABLE_BUDGET = LIMIT * 4 / 10;
constexpr int STATE_BUDGET = LIMIT * 4 / 10;
// With a LIMIT of 1024 the shares are 409, 409 and 102 bytes, 920 in all for one turn. A share is
// checked before an entry is added, so the last entry may run past it.
constexpr int UNRELIABLE_BUDGET = LIMIT / 10;
// Several turns let one kind use what the others leave: without any states, reliable events may
// take 3 * 409 = 1227 bytes, more than an update holds, so they can fill it.
constexpr int TURNS = 3;
/// Events that wait for a player to confirm them. Nobody whose line works lets so many pile up.
constexpr std::size_t MOST_UNCONFIRMED = 10'000;

}  // namespace

NetworkManager::NetworkManager(ZandrelManager& manager)
    : zandrelManager(manager), serializationBuffer(ByteBuffer::Allocate(BUFFER_SIZE)) {}

NetworkManager::~NetworkManager() = default;

void NetworkManager::AddPlayer(int actorNumber) {
    // Step 0 lets the first update go out as soon as one fixed step has been counted.
    clientKSDictionary.Set(actorNumber, {zandrelManager.MillisecondsSinceLevelLoad(), 0});
}

void NetworkManager::WatchBot(PlayerComponent& bot, int clientVersion) {
    bot.isWatched = true;
    // Updates to the bot are written in this version, so it is set before the bot is registered.
    bot.clientSerializationVersion = clientVersion;
    AddPlayer(bot.actorNumber);
}

void NetworkManager::RemovePlayer(int actorNumber) {
    clientKSDictionary.Erase(actorNumber);
}

// Players have to be added again afterwards: without an entry they get no updates and their
// packets are ignored.
void NetworkManager::ResetState() {
    timeLastServerUpdateSent = 0;
    clientKSDictionary.Clear();
    objectsToAlwaysInformPlayers.clear();
}

void NetworkManager::CleanUp() {
    clientKSDictionary.Clear();
}

// --- Sending -------------------------------------------------------------------------------------------------------

void NetworkManager::SendUpdatesToPlayers() {
    WarnOfLongGaps();
    SharedGameManager& shared = *zandrelManager.sharedGameManager;
    for (auto& [actorNumber, knowledge] : clientKSDictionary) {
        const int now = zandrelManager.MillisecondsSinceLevelLoad();
        // Each actor gets one update per fixed step at most. A second call within the same step
        // ends here.
        if (knowledge.lastFixedTimeStep >= zandrelManager.fixedTimeSteps) {
            zandrelManager.Log().Warn(
                "NetworkManager tried to send an old update for actor: {0} lastUpdateTime: {1} currentTime: {2} "
                "cks.lastFixedTimeStep: {3} gamemanager.fixedTimeSteps: {4}",
                actorNumber, knowledge.lastUpdateTime, now, knowledge.lastFixedTimeStep, zandrelManager.fixedTimeSteps);
            continue;
        }
        // Noted before the update is built, so an attempt that ends early still counts for this
        // step.
        knowledge.lastUpdateTime = now;
        knowledge.lastFixedTimeStep = zandrelManager.fixedTimeSteps;
        const int leaderID = shared.sharedLeaderBoardManager->GetCurrentLeaderID();
        PlayerComponent* leader = leaderID != 0 ? zandrelManager.GetPlayerComponent(leaderID) : nullptr;
        Guard(zandrelManager.Log(), "NetworkManager SendUpdateForPlayer",
              [&] { SendUpdateForPlayer(actorNumber, leader); });
    }
}

void NetworkManager::WarnOfLongGaps() {
    constexpr float LONG_GAP = 0.2F;
    constexpr int GAPS_PER_WARNING = 20;
    const float gap = zandrelManager.serverTime - timeLastServerUpdateSent;
    timeLastServerUpdateSent = zandrelManager.serverTime;
    // Short gaps do not reset the count, so the long ones need not follow each other.
    if (gap <= LONG_GAP) return;
    totalLongFrameTime += gap;
    // The first 19 long gaps are only summed up. Twenty gaps of 0.3 give a sum of 6 and one
    // warning with an average of 0.3, after which both counters start from zero.
    if (++countLongFrameTimes < GAPS_PER_WARNING) return;
    zandrelManager.Log().Warn(
        "NetworkManager large time since last update was sent. frameCount: {0} countLongFrameTimes {1} "
        "avg(timeSinceLastServerUpdateSent): {2:.4f}",
        zandrelManager.frameCount, countLongFrameTimes, totalLongFrameTime / static_cast<float>(countLongFrameTimes));
    totalLongFrameTime = 0;
    countLongFrameTimes = 0;
}

// Builds, packs and sends one update. When the player is unknown or its view cannot be filled,
// nothing is sent and its queued events stay where they are, the unreliable ones included.
void NetworkManager::SendUpdateForPlayer(int actorNumber, PlayerComponent* leader) {
    PlayerComponent* player = zandrelManager.GetPlayerComponent(actorNumber);
    if (!player) return;
    SharedGameManager& shared = *zandrelManager.sharedGameManager;
    ServerUpdate& update = reusableServerUpdate;
    update.Reset();
    update.serverTime = zandrelManager.serverTime;
    update.serverToClientRTT =
        shared.sharedMeasureTimeManager->GetAverageTimeForID(static_cast<std::uint16_t>(actorNumber));
    reusableObjectStatesToSend.clear();
    // On the ending screen the player gets its own state alone. In the remaining game states the
    // update carries events but no object states.
    if (shared.IsPlayingOrWaiting()) {
        if (!FillObjectStatesAndInformPlayerOfEvents(*player, leader)) return;
    } else if (shared.currentGameState == NetworkGameState::ENDING_SCREEN) {
        AddCandidate(player->objectNetworkHandler, static_cast<std::uint16_t>(actorNumber));
    }

    ServerNetworkHandler& queues = *player->serverNetworkHandler;
    if (queues.GetUnacknowledgedServerToClientUpdateEventList().size() > MOST_UNCONFIRMED &&
        !zandrelManager.settings.offlineMode) {
        // The return ends this update as well, so the player's queues are not touched after the
        // disconnect.
        return zandrelManager.objectManager->DisconnectPlayer(static_cast<std::uint16_t>(actorNumber),
                                                              "Confirms nothing any more");
    }
    // These fields are set before the packing, because the packer takes its starting size from the
    // update as it stands.
    update.lastIndex = player->lastConsumedCommandIndex;
    update.ackClientToServerEventIndex = queues.lastAcknowledgedClientToServerIndex;
    PrioritizeServerUpdateInformation(queues, player->clientSerializationVersion);
    serializationBuffer.Clear();  // an update that could not be written leaves a part of it
    update.WriteTo(serializationBuffer, player->clientSerializationVersion);
    // Unreliable events get one chance: those that found no room in this update are thrown away
    // with the ones that were sent.
    queues.ClearUnreliableUpdateEventList();
    const std::span<const int> receiver(&actorNumber, 1);
    zandrelManager.host.BroadcastEvent(receiver, serializationBuffer.Written());
}

namespace {

/// Fills an update up to its limit.
class Packer {
public:
    // The size is calculated once and then only added to. Whatever is put into the update without
    // going through the packer would be missing from it.
    Packer(ServerUpdate& target, int clientVersion)
        : update(target), version(clientVersion), size(target.CalculateSize(clientVersion)) {}

    bool IsFull() const { return full; }
    int Size() const { return size; }

    /// False when the event does not fit.
    bool AddEvent(const UpdateEvent& event, int eventSize) {
        // The total has to stay below LIMIT: at a size of 1000 an event of 23 bytes still fits and
        // one of 24 does not. A refused event ends the packing of events, so that no later one
        // overtakes it.
        if (size + eventSize >= LIMIT) {
            full = true;
            return false;
        }
        update.updateEvents.push_back(event);
        size += eventSize;
        return true;
    }

    /// Goes on in the queue where the last turn ended.
    template <class Queue>
    void AddEvents(const Queue& queue, std::size_t& next, int budget) {
        // With a budget of 409 and events of 200 bytes, three are added, as the sum before the
        // third is 400. The position moves on only past events that were added.
        for (int added = 0; !full && next < queue.size() && added < budget; ++next) {
            const int eventSize = queue[next].CalculateSize(version);
            if (!AddEvent(queue[next], eventSize)) return;
            added += eventSize;
        }
    }

    bool HasRoomForState() const { return size + ObjectState::SIZE < LIMIT; }
    // Does not check for room; callers ask HasRoomForState first, except for the very first state.
    void AddState(const ObjectState& state) {
        update.objectStates.push_back(state);
        size += ObjectState::SIZE;
        // Once less than the size of one more state is left, events are no longer tried either.
        full = full || ObjectState::SIZE + size > LIMIT;
    }

private:
    ServerUpdate& update;
    const int version;
    int size;
    bool full = false;
};

}  // namespace

// The player's own state goes first. Then events and states take turns; states that find no room go first next time.
void NetworkManager::PrioritizeServerUpdateInformation(ServerNetworkHandler& queues, int version) {
    // Has to come after the other fields of the update are filled, since its size is measured
    // here.
    Packer packer(reusableServerUpdate, version);
    std::vector<ObjectState>& states = reusableObjectStatesToSend;
    std::size_t firstUnsent = 0;
    if (!states.empty()) packer.AddState(states[firstUnsent++]);
    // Starts behind the state that was just added, which keeps its place at the front.
    PutWaitingStatesInFront(states, firstUnsent, queues.prioritizedUnsentObjectStateIDs);

    // Each update begins again at the oldest event still in the list. Packing does not remove
    // reliable events, so they are repeated until they leave the list.
    std::size_t nextReliable = 0;
    std::size_t nextUnreliable = 0;
    for (int turn = 0; turn < TURNS && !packer.IsFull(); ++turn) {
        if (!queues.GetUnacknowledgedServerToClientUpdateEventList().empty())
            DropEventThatNeverFits(queues, packer.Size(), version);
        packer.AddEvents(queues.GetUnacknowledgedServerToClientUpdateEventList(), nextReliable, RELIABLE_BUDGET);
        // Asks for room and not whether the packer is full: an event that was too big may leave
        // enough space for a state.
        for (int added = 0; firstUnsent < states.size() && added < STATE_BUDGET && packer.HasRoomForState();
             added += ObjectState::SIZE) {
            packer.AddState(states[firstUnsent++]);
        }
        packer.AddEvents(queues.GetUnreliableUpdateEventList(), nextUnreliable, UNRELIABLE_BUDGET);
    }
    // Cleared only now, because the sorting above still needed the ids. Just the ids are kept, in
    // their present order; the states are gathered afresh for the next update, and an id that is
    // no longer among them has no effect.
    queues.prioritizedUnsentObjectStateIDs.clear();
    for (; firstUnsent < states.size(); ++firstUnsent) {
        queues.prioritizedUnsentObjectStateIDs.push_back(states[firstUnsent].serverID);
    }
}

void NetworkManager::PutWaitingStatesInFront(std::vector<ObjectState>& states, std::size_t from,
                                             const std::vector<std::uint16_t>& waiting) {
    if (waiting.empty()) return;
    const auto placeOf = [&](const ObjectState& state) {
        // A state that did not wait gets the place waiting.size(), behind all that did.
        return std::find(waiting.begin(), waiting.end(), state.serverID) - waiting.begin();
    };
    // Has to be stable, so that states which did not wait keep their order. With 7 and 3 waiting,
    // the states 5, 3, 9, 7 get the places 2, 1, 2, 0 and end up as 7, 3, 5, 9.
    std::stable_sort(states.begin() + static_cast<std::ptrdiff_t>(from), states.end(),
                     [&](const ObjectState& a, const ObjectState& b) { return placeOf(a) < placeOf(b); });
}

// Such an event would hold up all later ones for good.
void NetworkManager::DropEventThatNeverFits(ServerNetworkHandler& queues, int size, int version) {
    const UpdateEvent& oldest = queues.GetUnacknowledgedServerToClientUpdateEventList().front();
    // Judged only while the update holds no event and at most one state, which is as empty as it
    // gets; otherwise the event may still fit next time. The comparison has to match the one in
    // AddEvent: at a size of 60, an event of 963 bytes stays and one of 964 is dropped.
    if (size + oldest.CalculateSize(version) < LIMIT || !reusableServerUpdate.updateEvents.empty() ||
        reusableServerUpdate.objectStates.size() > 1) {
        return;
    }
    zandrelManager.Log().Error("NetworkManager: an event of {0} bytes fits no update and is dropped: {1}",
                               oldest.CalculateSize(version), oldest.ToString());
    // Comes after the logging, which still reads the event through a reference. Removing the front
    // does not upset the caller's position in the queue, which is still 0 while no event has been
    // added.
    queues.RemoveReliableEvent(0);
}

// --- Events --------------------------------------------------------------------------------------------------------

void NetworkManager::SendEventToAllPlayers(const UpdateEvent& event) {
    // Goes through all player components, not just the actors registered for updates.
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        player->serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(event);
    }
}

// Who is in view is decided at this moment. A player who comes near later does not get the event.
void NetworkManager::SendReliableEventToPlayersWithinViewOfPosition(const UpdateEvent& event, KessVec2 position) {
    for (const ObjectNetworkHandler* viewer :
         zandrelManager.FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(position, true)) {
        viewer->playerComponent->serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(event);
    }
}

// Chooses its receivers like the reliable variant, but the event is gone after the receiver's next
// written update, whether it found room or not.
void NetworkManager::SendUnreliableEventToPlayersWithinViewOfPosition(const UpdateEvent& event, KessVec2 position) {
    for (const ObjectNetworkHandler* viewer :
         zandrelManager.FindAllLiveDemoAndFollowPlayersWithinViewOfPosition(position, true)) {
        viewer->playerComponent->serverNetworkHandler->AddServerToClientUnreliableEvent(event);
    }
}

void NetworkManager::SendMeasureTimeEvent(const MeasureTimeEvent& event, int actorNumber) {
    if (const PlayerComponent* player = zandrelManager.GetPlayerComponent(actorNumber)) {
        player->serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(event);
    }
}

void NetworkManager::SendMeasureTimeEvent(std::span<const std::uint8_t> bytes, int actorNumber) {
    // Goes to the host at once, past the queues and the packing, so the bytes have to be complete.
    zandrelManager.host.BroadcastEvent({&actorNumber, 1}, bytes);
}

void NetworkManager::SendAllLeaderBoardScoresToPlayers() {
    constexpr int ALL_SCORES = -1;
    const SharedGameManager& shared = *zandrelManager.sharedGameManager;
    const auto event = shared.sharedLeaderBoardManager->GenerateServerToClientLeaderBoardEvent(ALL_SCORES);
    if (!event) return;
    SendEventToAllPlayers(*event);
    // Only with one player left, in a running match whose scores are ranks, is a winner looked
    // for.
    if (event->numPlayers != 1 || !shared.ShouldScoresBePlayerRankOnDeath() ||
        shared.currentGameState != NetworkGameState::PLAYING) {
        return;
    }
    const std::vector<LeaderBoardScore> scores = shared.sharedLeaderBoardManager->GetSortedScores();
    // A score is a rank here, so the winner is the one whose score is 1.
    const bool isWon = !scores.empty() && scores.front().score == 1;
    ChangeAIStateWin(isWon ? scores.front().playerID : std::uint16_t{0});
}

void NetworkManager::ChangeAIStateWin(std::uint16_t winnerID) {
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (!player->objectNetworkHandler || player->objectNetworkHandler->ownerID != winnerID) continue;
        if (auto* bot = player->gameObject->GetComponent<ServerPlayerAIComponent>()) {
            bot->ChangeAIState(ServerPlayerAIComponent::AIState::WIN, player->gameObject->transform.position);
        }
        // Ends at the first match, bot or not. A winner without an AI component is left as it is.
        return;
    }
}

void NetworkManager::RegisterObjectAlwaysInformPlayers(const CreateObjectEvent& event) {
    // Objects from the map template are not announced by an event, but they are registered all the
    // same and so go through the view of each player.
    if (!event.isFromMapTemplate) SendEventToAllPlayers(event);
    objectsToAlwaysInformPlayers.push_back(event.serverObjectID);
}

bool NetworkManager::IsAlwaysInformedOf(std::uint16_t serverObjectID) const {
    return std::find(objectsToAlwaysInformPlayers.begin(), objectsToAlwaysInformPlayers.end(), serverObjectID) !=
           objectsToAlwaysInformPlayers.end();
}

// --- Receiving -----------------------------------------------------------------------------------------------------

void NetworkManager::OnRaiseEvent(int actorNumber, std::span<const std::uint8_t> bytes) {
    // Packets from actors that were never added, or are already removed, are dropped without a
    // word.
    if (!clientKSDictionary.Contains(actorNumber)) return;
    PlayerComponent* player = zandrelManager.GetPlayerComponent(actorNumber);
    if (!player) {
        zandrelManager.Log().Warn("NetworkManager null playercomponent for actornumber: {0}", actorNumber);
        return;
    }
    try {
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        // The whole packet is read before the player consumes it, so bytes that cannot be read
        // change nothing about the player. Errors thrown while consuming end up in the same
        // report.
        player->ConsumeClientUpdate(ClientUpdate::ReadFrom(buffer, player->clientSerializationVersion));
    } catch (const std::exception& error) {
        ReportBadUpdate(actorNumber, error);
    }
}

// Once a second for each player, or a broken client would fill the log.
void NetworkManager::ReportBadUpdate(int actorNumber, const std::exception& error) {
    constexpr std::int64_t STEPS_BETWEEN_REPORTS = 20;
    ClientKnowledgeState* knowledge = clientKSDictionary.Find(actorNumber);
    if (!knowledge || zandrelManager.fixedTimeSteps < knowledge->nextReportStep) return;
    // After a report at step 100 the next one is possible at step 120; bad updates in between are
    // dropped silently.
    knowledge->nextReportStep = zandrelManager.fixedTimeSteps + STEPS_BETWEEN_REPORTS;
    zandrelManager.Log().Error("NetworkManager Exception receiving ClientUpdate: Exception: {0}", error.what());
}

}  // namespace zandrel
