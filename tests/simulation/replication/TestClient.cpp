/*
 * Plays the part of one player's own program, with a picture of the world built only from the
 * room's properties, the map it places itself and the updates it hears. Receive takes in numbered
 * events in order and then the object states; Say queues the player's own events, and BuildUpdate
 * packs them with an acknowledgement until the server confirms them. The client's
 * SharedGameManager calls back into this class for log, clock, files and the objects of a map.
 * Breaches of the protocol are collected in faults, for the tests to read.
 */
#include "simulation/replication/TestClient.h"

#include "ObjectData.pb.h"

#include "core/Format.h"
#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/Events.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "schema/Names.h"
#include "simulation/Arena.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

// BuildUpdate adds events up to this many bytes; what does not fit waits for a later packet.
constexpr int LARGEST_PACKET = 1024;

}  // namespace

TestClient::TestClient(Arena& matchHost, int number) : actorNumber(number), host(matchHost) {
    // Built in the body, when host is already set, because the manager gets this object and may
    // call back for log, clock or configuration, all of which come from host.
    shared = std::make_unique<SharedGameManager>(*this);
    // The room tells everybody who enters.
    const SharedGameManager& room = *host.match->sharedGameManager;
    shared->SetRoomProperties(room.roomProperties);
    shared->stageId = room.stageId;
    shared->teamSize = room.teamSize;
}

TestClient::~TestClient() = default;

// --- Listening -----------------------------------------------------------------------------------------------------

void TestClient::Receive(std::span<const std::uint8_t> bytes) {
    // Too large an update is noted but still read, so the test goes on and shows what follows from
    // it.
    if (bytes.size() >= ServerUpdate::SIZE_LIMIT) faults.push_back(Format("an update of {0} bytes", bytes.size()));
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    const ServerUpdate update = ServerUpdate::ReadFrom(buffer, Arena::CLIENT_VERSION);
    // Drops a repeated update, or one overtaken by a newer one, as a whole. Its events are not
    // counted as heard, so they remain unacknowledged.
    if (update.serverTime <= lastServerTime) return;
    lastServerTime = update.serverTime;
    for (const UpdateEvent& event : update.updateEvents) {
        // Events with number 0 stand outside the count: they are consumed whenever they arrive and
        // do not enter the history.
        if (event.eventID != 0) {
            if (event.eventID <= lastServerEvent) continue;
            // After event 7, a repeated 7 is skipped and 8 is taken. A 9 is noted as a fault but
            // taken too, and the count goes on from there, so one gap gives one fault.
            if (event.eventID != lastServerEvent + 1) {
                faults.push_back(Format("event {0} after {1}", event.eventID, lastServerEvent));
            }
            lastServerEvent = event.eventID;
            history.push_back(event);
        }
        Consume(event);
        // What follows belongs to the new map and comes again once that is placed.
        const auto* change = event.As<SetGameModeAndGameStateEvent>();
        // The events left out do not raise lastServerEvent, so the next acknowledgement does not
        // cover them. An ending screen brings no new map, so there the loop goes on.
        if (change && change->networkGameState != NetworkGameState::ENDING_SCREEN) break;
    }
    ConsumeStates(update);
    // An event stays in the queue until the server's acknowledgement reaches its number: with 5
    // acknowledged, 5 goes and 6 stays to be sent again.
    std::erase_if(unacknowledged,
                  [&](const UpdateEvent& event) { return event.eventID <= update.ackClientToServerEventIndex; });
}

// Counts one update for each known object and then sets those with a state back to 0. A count of 0
// thus means the object was in the last update, and 2 that it was missing from the last two.
void TestClient::ConsumeStates(const ServerUpdate& update) {
    for (auto& [id, object] : objects)
        ++object.updatesWithoutState;
    for (const ObjectState& state : update.objectStates) {
        const auto known = objects.find(state.serverID);
        if (known == objects.end()) continue;  // its creation waits for room in an update
        known->second.place = {state.xPosition, state.yPosition};
        known->second.updatesWithoutState = 0;
    }
}

// Passes an event to the method for its type or handles it here if one line is enough. Types that
// are not named here have no effect on the client's picture.
void TestClient::Consume(const UpdateEvent& event) {
    if (const auto* creation = event.As<CreateObjectEvent>()) return Consume(*creation);
    if (const auto* statistics = event.As<StatisticsEvent>()) return Consume(*statistics);
    if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) return Consume(*change);
    if (const auto* board = event.As<LeaderBoardEvent>()) return Consume(*board);
    if (const auto* deletion = event.As<DeleteObjectEvent>()) {
        objects.erase(deletion->serverObjectID);
    } else if (const auto* impact = event.As<DeleteAbilityEvent>()) {
        objects.erase(impact->serverObjectID);
    } else if (const auto* change = event.As<ChangePlayerStateEvent>()) {
        playerStates[change->serverObjectID] = change->state;
    } else if (const auto* data = event.As<SharedPlayerDataEvent>()) {
        playerNames[data->serverObjectID] = data->chosenName;
    } else if (const auto* inventory = event.As<InventoryUpdateEvent>()) {
        abilities = inventory->inventoryAbilities;
    } else if (const auto* probe = event.As<MeasureTimeEvent>()) {
        // Returns a probe that carries sender 0. Say takes a copy and gives it a number of the
        // client's own, so the reply is repeated like other events until acknowledged.
        if (probe->senderObjectID == 0) Say(*probe);
    }
}

// Enters a new object with its starting statistics. An object already known by this id and type
// stays as it is, so a second creation does not undo later changes; another type under the same id
// is a fault, and the old entry is kept.
void TestClient::Consume(const CreateObjectEvent& event) {
    const auto known = objects.find(event.serverObjectID);
    if (known != objects.end()) {
        if (known->second.type == event.objectType) return;
        faults.push_back(Format("object {0} is {1} here and {2} there", event.serverObjectID,
                                NameOf(known->second.type), NameOf(event.objectType)));
        return;
    }
    // Reached only if the client has no object of its own at the moment, so a repeated creation
    // does not restart the counts. What was queued for the former character is dropped.
    if (event.serverObjectID == actorNumber) {
        // A new character counts anew.
        unacknowledged.clear();
        // Say raises the number before using it, so the next event gets exactly FIRST_OWN_EVENT,
        // and the next command likewise gets 1.
        lastOwnEvent = FIRST_OWN_EVENT - 1;
        lastCommand = 0;
    }
    KnownObject& object = objects[event.serverObjectID];
    object = {event.objectType, event.ownerID, event.teamID, {event.xStartPosition, event.yStartPosition}, 0, {}};
    for (const StatisticValue& statistic : event.statistics)
        object.statistics[statistic.statisticType] = statistic.value;
}

// Overwrites the statistics that are named, adds those the object did not have, and leaves the
// others alone. News of an unknown object is dropped, so that no entry without type or owner comes
// into being.
void TestClient::Consume(const StatisticsEvent& event) {
    const auto known = objects.find(event.serverObjectID);
    if (known == objects.end()) return;
    for (const StatisticValue& statistic : event.statistics)
        known->second.statistics[statistic.statisticType] = statistic.value;
}

// The board names players by id, so their team is looked up among the known objects; a player
// whose creation has not arrived counts as having no team.
void TestClient::Consume(const LeaderBoardEvent& event) {
    shared->sharedLeaderBoardManager->ConsumeLeaderBoardUpdate(
        event, shared->ShouldScoresBePlayerRankOnDeath(), [this](std::uint16_t playerID) {
            const auto known = objects.find(playerID);
            return known == objects.end() ? SharedGameManager::NO_TEAM_ID : known->second.teamID;
        });
}

// Follows the server into a new phase. Waiting and playing each bring a map, which the client
// builds from the seed and number of players in the event; the checksum then tells whether it came
// out like the server's.
void TestClient::Consume(const SetGameModeAndGameStateEvent& event) {
    using State = NetworkGameState;
    // Must be worked out before the state is changed below. A second announcement of waiting keeps
    // the map that is already there.
    const bool isSecondWait =
        shared->currentGameState == State::WAITING_FOR_PLAYERS && event.networkGameState == State::WAITING_FOR_PLAYERS;
    const bool hasMap =
        event.networkGameState == State::WAITING_FOR_PLAYERS || event.networkGameState == State::PLAYING;
    if (hasMap && !isSecondWait) {
        // The things of the old map would otherwise linger beside the new ones. Players outlast
        // the change and get their starting statistics again further down.
        std::erase_if(objects,
                      [this](const auto& object) { return !shared->gameData->IsPlayerType(object.second.type); });
        shared->InitializeWorldStateIfNecessary(host.match->networkRoomMode, event.networkGameMode,
                                                event.networkGameState, false, false);
    }
    shared->ChangeGameModeAndGameState(event.networkGameMode, event.networkGameState, event.startTime, event.endTime);
    if (!hasMap || isSecondWait) return;
    for (auto& [id, player] : objects)
        StartAnew(player);
    shared->InitializeItemBags();
    // The seed comes before the choice of the map, which could otherwise differ from the server's.
    shared->SetSeedForModeChange(event.randomSeed);
    shared->ChooseAndPlaceCastleTemplate(event.numPlayers);
    ++numMaps;
    if (shared->templateAndServerIDCRC != event.templateCRC) faults.push_back("the map is not the server's");
}

// Sets the starting statistics for the type and leaves other values of the object untouched. Types
// without statistics are passed over.
void TestClient::StartAnew(KnownObject& object) const {
    if (!shared->gameData->UsesStatistics(object.type)) return;
    for (const StatisticValue& statistic : shared->gameData->GetAllStartStatsForObjectType(object.type))
        object.statistics[statistic.statisticType] = statistic.value;
}

// Called back while a map is placed. The ids come from the client's own counter, so they match the
// server's only if both create the same things in the same order; then later events about a wall
// or chest find it here.
std::uint16_t TestClient::CreateServerBuildableObject(CreateObjectEvent& event) {
    event.serverObjectID = shared->GetNewServerObjectID();
    KnownObject& object = objects[event.serverObjectID];
    object = {event.objectType, event.ownerID, event.teamID, {event.xStartPosition, event.yStartPosition}, 0, {}};
    StartAnew(object);
    // A door's sensor has an id of its own.
    for (int children = shared->configurationManager->GetObjectData(event.objectType).childobjecttypes_size();
         children > 0; --children) {
        // The id is used up without an entry. If a door gets 10, its one child takes 11 and the
        // next thing on the map 12; without this all later ids would be off.
        shared->GetNewServerObjectID();
    }
    return event.serverObjectID;
}

// --- Speaking ------------------------------------------------------------------------------------------------------

void TestClient::Say(UpdateEvent event) {
    // Numbers follow the order of the calls. The event goes out with the next BuildUpdate that has
    // room for it.
    event.eventID = ++lastOwnEvent;
    unacknowledged.push_back(std::move(event));
}

// Writes the next packet, or returns no bytes if no event waits and the last server event has
// already been acknowledged. Queued events are copied and not removed, so each call repeats them
// until Receive finds them confirmed.
std::vector<std::uint8_t> TestClient::BuildUpdate() {
    if (unacknowledged.empty() && lastAcknowledgement >= lastServerEvent) return {};
    ClientUpdate update;
    for (const UpdateEvent& event : unacknowledged) {
        if (update.CalculateSize(Arena::CLIENT_VERSION) + event.CalculateSize(Arena::CLIENT_VERSION) > LARGEST_PACKET) {
            // Stops at the first event that does not fit instead of trying smaller ones behind it,
            // so the numbers in a packet have no gaps. Two chat messages of 512 letters, for
            // instance, do not fit together.
            break;
        }
        update.updateEvents.push_back(event);
    }
    update.ackServerToClientEventIndex = lastAcknowledgement = lastServerEvent;
    ByteBuffer buffer = ByteBuffer::Allocate(2 * LARGEST_PACKET);
    update.WriteTo(buffer, Arena::CLIENT_VERSION);
    return buffer.GetBytes();
}

// Queues one command for 50 ms of walking, so a speed of 3 makes a way of 0.15. Commands have a
// count of their own beside the event numbers, and carry the time of the last update taken.
void TestClient::Walk(KessVec2 velocity) {
    Say(PlayerCommandEvent{.durationMS = 50,
                           .xDirection = velocity.x,
                           .yDirection = velocity.y,
                           .index = ++lastCommand,
                           .simulationTime = lastServerTime});
}

void TestClient::Use(AbilityType ability, KessVec2 start, KessVec2 destination) {
    Say(UseAbilityEvent{.serverObjectID = static_cast<std::uint16_t>(actorNumber),
                        .abilityType = ability,
                        .xStartPosition = start.x,
                        .yStartPosition = start.y,
                        .xDestination = destination.x,
                        .yDestination = destination.y});
}

// The place the server last told of, not a forecast from commands under way. Without an object of
// its own, as before the first creation arrives, the client gets a default vector.
KessVec2 TestClient::Place() const {
    const auto self = objects.find(static_cast<std::uint16_t>(actorNumber));
    return self == objects.end() ? KessVec2() : self->second.place;
}

// --- What the program has of its own -------------------------------------------------------------------------------

LoggerBase& TestClient::Log() const {
    // The client writes into the host's log, so its errors are found by the tests that search the
    // arena's log.
    return host.log;
}
const Clock& TestClient::GetClock() const {
    // Client and match share one clock, so start and end times in events mean the same to both.
    return host.clock;
}
std::unique_ptr<CastleTemplate> TestClient::LoadCastleTemplate(const std::string& name) {
    // Maps come from the host as well, so a map that a test replaces there is replaced for the
    // client too.
    return host.LoadCastleTemplate(name);
}
std::optional<std::string> TestClient::LoadResourceTextFile(const std::string& assetPath) {
    return host.LoadResourceTextFile(assetPath);
}
std::optional<std::string> TestClient::GetConfigurationBytes() {
    // Both sides read the same configuration; different values would give other starting
    // statistics or another map.
    return host.configurationBytes;
}

}  // namespace zandrel
