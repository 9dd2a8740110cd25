/*
 * Runs a whole match in memory for tests by playing the part of its host. The match registers a
 * timer callback, and `Run` advances a clock by hand and calls it, so no real time passes. What
 * the match broadcasts is decoded and kept per player, and unless switched off, acknowledged after
 * each tick as clients would do. `Start` or `ChangeTo` sets the match going, players join through
 * `Admit`, and `Send` passes their events in as bytes.
 */
#include "simulation/Arena.h"

#include <algorithm>
#include <stdexcept>

#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

Arena::Arena(const ::Configuration::Configuration& configuration) : Surroundings(configuration) {
    // Built in the body, when the base classes and the other members exist, because the match
    // receives this object as its host.
    match = std::make_unique<ZandrelManager>(*this, ZandrelManagerSettings{"test", false});
}

// Defined here because the header merely declares `ZandrelManager`, and deleting it through the
// smart pointer needs the full type.
Arena::~Arena() = default;

RoomProperties Arena::PrivateRoom(NetworkRoomMode mode, int teamSize) {
    RoomProperties properties;
    properties.mode = mode;
    // Narrowed to a byte, so team sizes must lie within 0 to 255.
    properties.teamSize = static_cast<std::uint8_t>(teamSize);
    properties.privateRoom = true;
    return properties;
}

void Arena::Start(const RoomProperties& properties) {
    match->Initialize("room", 0);
    match->StartGame(properties);
}

void Arena::ChangeTo(NetworkGameMode mode, NetworkGameState state) {
    // Passes the number of players present at this moment, so let players join first if they are
    // to be counted.
    match->ChangeGameModeAndGameStateImmediately(mode, state, static_cast<int>(match->playerComponents.Size()), false);
}

bool Arena::Admit(PlayerAdmission admission, ObjectType guardian) {
    // Overwrites the name and version that the caller may have set in the admission.
    admission.nickName = "Player" + std::to_string(admission.actorNumber);
    admission.clientGameVersion = CLIENT_VERSION;
    PlayerLoadout loadout;
    loadout.selectedCharacter = guardian;
    return match->objectManager->CreatePlayerObject(admission, loadout);
}

PlayerComponent& Arena::Join(int actorNumber, ObjectType guardian, const std::string& userID) {
    if (!Admit({.actorNumber = actorNumber, .userID = userID}, guardian)) throw std::runtime_error("not let in");
    return *match->GetPlayerComponent(actorNumber);
}

PlayerComponent& Arena::JoinAt(KessVec2 position, int actorNumber, ObjectType guardian) {
    Join(actorNumber, guardian);
    return Land(actorNumber, position);
}

PlayerComponent& Arena::Land(int actorNumber, KessVec2 position) {
    // The player must have joined already: the lookup is followed without a check.
    PlayerComponent& player = *match->GetPlayerComponent(actorNumber);
    player.sharedPlayerComponent->playerState = PlayerState::ALIVE;
    // Both the physics body and the object's own transform are moved, so they agree before the
    // next tick.
    player.gameObject->physics->SetTransform(position, 0);
    player.gameObject->transform.position = position;
    return player;
}

void Arena::Run(double seconds) {
    // Adding one half rounds to the nearest tick. For 0.29 seconds the product is slightly below
    // 29, and a plain cast would run 28 ticks.
    for (int tenMilliseconds = static_cast<int>(seconds * 100 + 0.5); tenMilliseconds > 0; --tenMilliseconds) {
        clock.Advance(0.01);
        // `StopTimer` empties `tick`, so calling it directly could destroy the function while it
        // runs; the copy outlives the call. After a stop the remaining rounds still advance the
        // clock.
        const std::function<void()> callback = tick;  // which may stop the timer
        if (callback) callback();
        if (playersAnswer) AcknowledgeUpdates();
    }
}

// Looks at the state before running and then every 0.1 seconds. A match already in the state gives
// 0, and one that enters it after 0.25 seconds gives about 0.3. A match that stops meanwhile
// throws at once instead of using up the limit.
double Arena::RunUntil(NetworkGameState state, double limit) {
    double seconds = 0;
    for (; CurrentState() != state; seconds += 0.1) {
        if (!IsRunning() || seconds >= limit) throw std::runtime_error("the match does not enter the state");
        Run(0.1);
    }
    return seconds;
}

NetworkGameState Arena::CurrentState() const {
    return match->sharedGameManager->currentGameState;
}

void Arena::AcknowledgeUpdates() {
    for (const auto& [actorNumber, newest] : newestReceived) {
        const PlayerComponent* player = match->GetPlayerComponent(actorNumber);
        // Players who have left since the broadcast are skipped.
        if (player && newest != 0) {
            player->serverNetworkHandler->AcknowledgeServerToClientUpdateEventsUpToIndex(newest);
        }
    }
    // Emptied so that an update is acknowledged once; `received` keeps the whole history for the
    // tests.
    newestReceived.clear();
}

void Arena::Send(int actorNumber, std::vector<UpdateEvent> events) {
    ClientUpdate update;
    // Numbers count per player and start at 1, since a missing map entry begins at 0 and is raised
    // before use.
    for (UpdateEvent& event : events)
        event.eventID = ++lastEventID[actorNumber];
    update.updateEvents = std::move(events);
    if (const PlayerComponent* player = match->GetPlayerComponent(actorNumber)) {
        // Repeats what the player has already acknowledged, so sending events does not confirm
        // newer updates by accident. This keeps `playersAnswer` meaningful when it is off.
        update.ackServerToClientEventIndex = player->serverNetworkHandler->lastAcknowledgedServerToClientIndex;
    }
    ByteBuffer buffer = ByteBuffer::Allocate(4096);
    update.WriteTo(buffer, CLIENT_VERSION);
    // The update goes through its byte form, so tests exercise the match's decoding as well.
    match->networkManager->OnRaiseEvent(actorNumber, buffer.Written());
}

const std::vector<ServerUpdate>& Arena::UpdatesOf(int actorNumber) const {
    // Lives as long as the program, so the returned reference stays valid for a player who was
    // sent nothing.
    static const std::vector<ServerUpdate> none;
    const auto updates = received.find(actorNumber);
    return updates == received.end() ? none : updates->second;
}

std::vector<ZandrelObject*> Arena::All(ObjectType type) const {
    std::vector<ZandrelObject*> found;
    for (const auto& [id, object] : match->serverObjects) {
        // Objects marked for deletion are still in the map but count as gone.
        if (object->objectType == type && !object->markedForDeletion) found.push_back(object);
    }
    return found;
}

// Holds a single callback: a second timer would replace the first. The period is ignored, because
// `Run` ticks every 10 ms regardless.
int Arena::CreateTimer(std::function<void()> callback, int) {
    tick = std::move(callback);
    return 1;
}

void Arena::StopTimer(int) {
    // An empty callback is also what `IsRunning` takes as the end of the match.
    tick = nullptr;
}

void Arena::BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) {
    for (const int actor : actors) {
        // Wrapped anew for each player, so that every decoding starts at the first byte.
        ByteBuffer buffer = ByteBuffer::Wrap(bytes);
        received[actor].push_back(ServerUpdate::ReadFrom(buffer, CLIENT_VERSION));
        for (const UpdateEvent& event : received[actor].back().updateEvents)
            newestReceived[actor] = std::max(newestReceived[actor], event.eventID);
    }
}

}  // namespace zandrel
