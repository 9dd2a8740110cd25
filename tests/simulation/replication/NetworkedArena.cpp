/*
 * Joins test clients to a match over lines that can lose or delay packets. Play drives everything:
 * in each step the match runs, delayed packets that are due arrive, and then each client acts and
 * sends its update. Packets of both directions pass through Dispatch, which drops them, keeps them
 * for later or gives them to HandOver, and that passes them to the match or to the client.
 * DifferencesFor finally compares what a client believes with what the match holds.
 */
#include "simulation/replication/NetworkedArena.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <stdexcept>

#include "core/Format.h"
#include "protocol/events/DeleteAbilityEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessAABB.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

// A client already held under this number is replaced, together with all it knew.
TestClient& NetworkedArena::Connect(int actorNumber, ObjectType guardian, AbilityType ability, bool watchesOnly) {
    // The match speaks to a player as soon as it is let in.
    auto& client = clients[actorNumber] = std::make_unique<TestClient>(*this, actorNumber);
    const PlayerAdmission admission{.actorNumber = actorNumber,
                                    .nickName = "Player" + std::to_string(actorNumber),
                                    .clientGameVersion = CLIENT_VERSION,
                                    .forceSpectateMode = watchesOnly};
    if (!match->objectManager->CreatePlayerObject(admission,
                                                  {.selectedCharacter = guardian, .selectedAbility = ability})) {
        throw std::runtime_error("not let in: " + log.Text().substr(log.Text().rfind("WARN")));
    }
    return *client;
}

// Packets still on their way to this player stay in the queue; HandOver drops them when it no
// longer finds the client.
void NetworkedArena::Disconnect(int actorNumber) {
    match->objectManager->RemovePlayerObject(actorNumber, false);
    clients.erase(actorNumber);
}

void NetworkedArena::Play(double seconds) {
    constexpr double STEP = 0.05;
    // Adding a half rounds to the nearest step, so a quotient that comes out as 2.9999 still gives
    // 3. The loop also stops as soon as the match is over, so fewer seconds may pass than were
    // asked for.
    for (int steps = static_cast<int>(seconds / STEP + 0.5); steps > 0 && IsRunning(); --steps) {
        Run(STEP);
        HandOverWhatIsDue();
        for (const auto& [actorNumber, client] : clients) {
            // Called before the update is built, so what the client does here leaves in the same
            // step. It must not disconnect the client it is given, because that would erase the
            // entry this loop stands on.
            if (act) act(*client);
            const std::vector<std::uint8_t> bytes = client->BuildUpdate();
            if (!bytes.empty()) Dispatch(actorNumber, false, bytes);
        }
    }
}

// The last station before the match. BadLines overrides it to harm packets after the line has
// already decided about loss and delay.
void NetworkedArena::Deliver(int actorNumber, std::span<const std::uint8_t> bytes) {
    match->networkManager->OnRaiseEvent(actorNumber, bytes);
}

// Every receiver gets a packet of its own, so the same bytes can reach one player and be lost or
// late for another.
void NetworkedArena::BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) {
    for (const int actor : actors)
        Dispatch(actor, true, bytes);
}

void NetworkedArena::Dispatch(int actorNumber, bool isFromServer, std::span<const std::uint8_t> bytes) {
    // Packets are counted from 1 for each player and direction. The count goes up before the line
    // decides, so lost ones keep their numbers and a test can name, say, the third packet to
    // player 2.
    const Packet packet{actorNumber, isFromServer, ++numPackets[{actorNumber, isFromServer}]};
    // Without arrives nothing is lost, and without delay nothing waits.
    if (arrives && !arrives(packet)) return;
    const int steps = delay ? delay(packet) : 0;
    // A packet without delay is handed over within this very call and may overtake older ones that
    // still wait.
    if (steps == 0) return HandOver(packet, bytes);
    // The bytes are copied, since the sender's memory need not last until then. Sent at step 100
    // with a delay of 3, the packet is due at step 103.
    onTheirWay.push_back({match->fixedTimeSteps + steps, packet, {bytes.begin(), bytes.end()}});
}

void NetworkedArena::HandOver(const Packet& packet, std::span<const std::uint8_t> bytes) {
    if (!packet.isFromServer) return Deliver(packet.actorNumber, bytes);
    const auto client = clients.find(packet.actorNumber);
    if (client != clients.end()) client->second->Receive(bytes);
}

void NetworkedArena::HandOverWhatIsDue() {
    const auto isDue = [this](const Travelling& one) { return one.due <= match->fixedTimeSteps; };
    // Those that must wait move to the front and the due ones to the back, both in the order of
    // sending. At step 5, packets due at 5, 9 and 4 leave the 9 in place and are handed over as 5,
    // then 4.
    const auto firstDue = std::stable_partition(onTheirWay.begin(), onTheirWay.end(), std::not_fn(isDue));
    // The due packets leave the queue before any is handed over. The match may answer at once, and
    // Dispatch would then add to onTheirWay while it was being walked through.
    const std::vector<Travelling> due(std::make_move_iterator(firstDue), std::make_move_iterator(onTheirWay.end()));
    onTheirWay.erase(firstDue, onTheirWay.end());
    for (const Travelling& one : due)
        HandOver(one.packet, one.bytes);
}

namespace {

/// These reach a player for certain; the others change all the time.
constexpr StatisticType LASTING[] = {StatisticType::HEALTH,
                                     StatisticType::WOOD,
                                     StatisticType::STONE,
                                     StatisticType::GOLD,
                                     StatisticType::TEAM_ID,
                                     StatisticType::TRAP_VISIBLE,
                                     StatisticType::TRAP_ACTIVE,
                                     StatisticType::POISON_TIME_REMAINING,
                                     StatisticType::SLOW_TIME_REMAINING,
                                     StatisticType::DISGUISE_TIME_REMAINING,
                                     StatisticType::VISIBLE_RECENTLY_TIMER};

/// Things also go between two updates.
bool IsOnItsWay(const PlayerComponent& player, std::uint16_t deletedID) {
    // A thing the match has already removed is no difference as long as its end still waits in
    // this queue for the player's acknowledgement. An impact ends a thing as well as a deletion
    // does.
    const auto& events = player.serverNetworkHandler->GetUnacknowledgedServerToClientUpdateEventList();
    return std::any_of(events.begin(), events.end(), [&](const UpdateEvent& event) {
        const auto* deletion = event.As<DeleteObjectEvent>();
        const auto* impact = event.As<DeleteAbilityEvent>();
        return (deletion && deletion->serverObjectID == deletedID) || (impact && impact->serverObjectID == deletedID);
    });
}

}  // namespace

std::string NetworkedArena::DifferencesFor(const TestClient& client) const {
    // The client's player must still be in the match, as the result is used without a check.
    const PlayerComponent& player = *match->GetPlayerComponent(client.actorNumber);
    const GameData& data = *match->sharedGameManager->gameData;
    const KessAABB view(player.physicsComponent->GetPosition(), player.playerAABBViewExtents);
    std::string text;
    const auto note = [&](int id, ObjectType type, const std::string& what) {
        text += Format("{0} {1}: {2}\n", id, NameOf(type), what);
    };
    // First direction: what the client knows but the match does not. The kind is compared too,
    // because a number may by now belong to another thing.
    for (const auto& [id, known] : client.objects) {
        const ZandrelObject* object = match->GetServerObject(id);
        if (object && object->objectType == known.type) continue;
        if (!IsOnItsWay(player, id)) note(id, known.type, "exists for the player only");
    }
    // Second direction: what the match has in the player's view, and whether the client knows it
    // and has it right. Things outside the view are passed over, even if the client still
    // remembers them.
    for (const auto& [id, object] : match->serverObjects) {
        const ObjectType type = object->objectType;
        const bool isInView = object->physics && object->physics->body && view.QueryPoint(object->transform.position);
        if (!isInView || !object->networkHandler || object->markedForDeletion || !data.ShouldUpdateStatistics(type)) {
            continue;
        }
        const KessVec2 place = object->physics->GetPosition();
        // The dead are not shown, nor what the grass hides.
        const PlayerComponent* other = object->player;
        if (other && !other->sharedPlayerComponent->IsAliveOrSpawningOrChoosingSpawnOrRespawning()) continue;
        if (match->sharedGameManager->IsPositionHiddenByGrassFromPlayer(place,
                                                                        player.physicsComponent->GetPosition())) {
            continue;
        }
        const auto known = client.objects.find(id);
        if (known == client.objects.end()) {
            note(id, type, "is unknown to the player");
            continue;
        }
        // Even the smallest distance counts, so callers should let everything come to rest first.
        // Things that do not move by kind are not compared here.
        if (data.IsMovingObjectType(type) && KessVec2::Distance(known->second.place, place) > 0) {
            note(id, type, "stands elsewhere");
        }
        for (const StatisticType statistic : LASTING) {
            // A statistic missing on either side counts as 0, so one that was never told is a
            // difference only if the match has another value for it.
            const float here = object->networkHandler->sharedAbilityHandler->GetStatisticValueIfExists(statistic, 0);
            const auto there = known->second.statistics.find(statistic);
            const float told = there == known->second.statistics.end() ? 0 : there->second;
            if (here != told) note(id, type, Format("{0} is {1}, not {2}", NameOf(statistic), here, told));
        }
    }
    // One line for each difference; an empty text means that client and match agree.
    return text;
}

}  // namespace zandrel
