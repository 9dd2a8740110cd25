/*
 * Checks that packets which are cut, altered, replayed or made up neither stop a match nor steer
 * it. BadLines sits between the clients of a Brawl and the match: its Deliver records each packet,
 * harms those of players with even numbers and passes them on, while Intrude adds a guest who
 * sends inventions only. The first test plays whole matches this way and looks for numbers that
 * are not finite, for errors and for faults seen by the unharmed players. The later tests send
 * chosen events and compare the course of the match, or its state for the sender, with what it
 * should be.
 */
#include <array>
#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <sstream>

#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/MessageFiller.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/Brawl.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/MatchChecksum.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// A brawl in which the packets of some players are cut, changed, repeated and exchanged on their way, or made up.
class BadLines : public Brawl {
public:
    // Players with odd numbers keep good lines; they are the ones whose faults the first test
    // counts.
    static bool IsBad(int actorNumber) { return actorNumber % 2 == 0; }

    using Brawl::Brawl;

    /// Somebody comes again and again, says everything that it has saved up, and goes.
    void Intrude() {
        // An even number, but this makes no difference here: the guest's packets go straight to
        // Brawl::Deliver and are neither recorded nor damaged.
        constexpr int INTRUDER = 60;
        // Calls alternate between coming and going: a guest let in by one call is removed by the
        // next. The first test calls this once for each second played.
        if (match->GetPlayerComponent(INTRUDER)) return match->objectManager->RemovePlayerObject(INTRUDER, false);
        if (match->GameModeIsOver()) return;
        // When a stranger's number other than 60 is drawn, the packets below still name 60, so
        // they come from somebody who is not in the match. The casts turn plain numbers into
        // guardians and abilities without asking whether such a kind exists.
        match->objectManager->CreatePlayerObject(
            {.actorNumber = random.Chance(0.2F) ? random.Pick(STRANGERS) : INTRUDER,
             .nickName = "Player1",
             .clientGameVersion = CLIENT_VERSION,
             .forceSpectateMode = !match->sharedGameManager->CanPlayersDropIn()},
            {.selectedCharacter = random.Chance(0.2F) ? static_cast<ObjectType>(random.Int(0, 400)) : ObjectType::ROGUE,
             .selectedAbility = static_cast<AbilityType>(random.Int(0, 300)),
             .skinId = random.Int(-1, 300)});
        // A made-up packet holds at most 8 events, so steps of 8 keep the event numbers of two
        // packets apart. Packet 1 starts at 9; if it has three events they are 9, 10 and 11, and
        // packet 2 goes on at 17, which leaves a gap.
        for (std::uint32_t packet = 0; packet < 40; ++packet)
            Brawl::Deliver(INTRUDER, MakeUp(8 * packet));
    }

private:
    using Packet = std::vector<std::uint8_t>;

    // Works on a copy, because the span is read-only and its bytes belong to the caller.
    void Deliver(int actorNumber, std::span<const std::uint8_t> bytes) override {
        Packet packet(bytes.begin(), bytes.end());
        // Stored before any damage and for good players too, so that a replay can bring back a
        // sound packet of somebody else. The array is a ring: the packet after the 200th
        // overwrites the first. Slots not yet filled are empty packets, and a replay may pick one
        // of them.
        recorded[numRecorded++ % recorded.size()] = packet;
        const PlayerComponent* player = match->GetPlayerComponent(actorNumber);
        // The sender may have left the match while its packet travelled, and without a player
        // there is no last event number to go on from.
        if (IsBad(actorNumber) && player) {
            Damage(packet, player->serverNetworkHandler->lastAcknowledgedClientToServerIndex);
            // The extra copies go out ahead of the regular delivery below, so the match gets the
            // same packet twice, or once more under the name of a stranger.
            if (random.Chance(0.1F)) Brawl::Deliver(actorNumber, packet);
            if (random.Chance(0.1F)) Brawl::Deliver(random.Pick(STRANGERS), packet);
        }
        Brawl::Deliver(actorNumber, packet);
    }

    // Applies one kind of damage at most. The draws that end in the default branch leave the
    // packet whole, so that a bad line still carries enough true play to keep its player active.
    void Damage(Packet& packet, std::uint32_t lastEvent) {
        switch (random.Int(0, 8)) {
            case 0:
                // The new length can be anything from nothing up to the whole packet, so a cut may
                // fall in the middle of a number.
                packet.resize(static_cast<std::size_t>(random.Int(0, static_cast<int>(packet.size()))));
                return;
            case 1:
                // Needs at least one byte to pick from. This holds because Play sends no empty
                // update.
                for (int changes = random.Int(1, 6); changes > 0; --changes)
                    random.Pick(packet) = static_cast<std::uint8_t>(random.Bits());
                return;
            case 2:
                return WriteOddNumber(packet);
            case 3:
                // The pick comes from all recorded players, so old events may return or another
                // player's events may arrive under this sender's number.
                packet = random.Pick(recorded);
                return;
            case 4:
                // The numbers continue from the last event that the server acknowledged for this
                // player, so the inventions stand where its next true events would.
                packet = MakeUp(lastEvent);
                return;
            default:
                return;
        }
    }

    void WriteOddNumber(Packet& packet) {
        const std::uint32_t number = random.Pick(ODD_NUMBERS);
        // The place is not aligned to any field. It may also lie so close to the end that only
        // part of the number fits, or at the very end, where nothing is written.
        const auto place = static_cast<std::size_t>(random.Int(0, static_cast<int>(packet.size())));
        // Lowest byte first: 0x7FC00000 becomes 00 00 C0 7F. In a packet of 10 bytes with place 8,
        // only the first two of these are written.
        for (std::size_t byte = 0; byte < sizeof number && place + byte < packet.size(); ++byte)
            packet[place + byte] = static_cast<std::uint8_t>(number >> (8 * byte));
    }

    /// Events of every kind, with numbers that somebody might try.
    Packet MakeUp(std::uint32_t lastEvent) {
        // Supplies each number the filler asks for. Small ranges often hit players, kinds and
        // things that exist, which gets an event past the first checks; wholly random bits alone
        // would seldom do so.
        MessageFiller filler([this]() -> std::uint32_t {
            switch (random.Int(0, 4)) {
                case 0:
                    return static_cast<std::uint32_t>(random.Int(0, 12));  // players
                case 1:
                    return static_cast<std::uint32_t>(random.Int(0, 200));  // kinds
                case 2:
                    return static_cast<std::uint32_t>(random.Int(10001, 12000));  // things
                default:
                    return static_cast<std::uint32_t>(random.Bits());
            }
        });
        ClientUpdate update;
        for (int events = random.Int(1, 8); events > 0; --events) {
            update.updateEvents.push_back(filler.MakeEvent(random.Pick(MessageFiller::EventTypes())));
            // Numbers rise without gaps within the packet: with a lastEvent of 16 the first event
            // is 17. The parameter is a copy, so the caller's count does not move.
            update.updateEvents.back().eventID = ++lastEvent;
        }
        ByteBuffer buffer = ByteBuffer::Allocate(65536);
        update.WriteTo(buffer, CLIENT_VERSION);
        return buffer.GetBytes();
    }

    // Includes the intruder's own 60 as well as numbers below any real player, and 70000, which
    // does not fit into sixteen bits.
    static constexpr std::array STRANGERS{-1, 0, 60, 9001, 10001, 70000};
    /// Not a number, the infinite ones, the largest floats, and the ends of whole numbers.
    static constexpr std::array<std::uint32_t, 8> ODD_NUMBERS{0x7FC00000, 0x7F800000, 0xFF800000, 0x7F7FFFFF,
                                                              0xFF7FFFFF, 0xFFFFFFFF, 0x80000000, 0};
    std::array<Packet, 200> recorded;
    std::size_t numRecorded = 0;
};

// A single value that is not a number spreads through every sum it enters, so places and
// statistics are searched after each second, close to the moment it got in. Things without a
// network handler have only their place checked.
void ExpectEverythingIsFinite(const ZandrelManager& match) {
    for (const auto& [id, object] : match.serverObjects) {
        const KessVec2 place = object->transform.position;
        EXPECT_TRUE(std::isfinite(place.x) && std::isfinite(place.y)) << id;
        if (!object->networkHandler) continue;
        const StatisticMap& statistics = object->networkHandler->sharedAbilityHandler->currentStatistics;
        for (std::size_t i = 0; i < statistics.Size(); ++i)
            EXPECT_TRUE(std::isfinite(statistics.Get(statistics.At(i), 0))) << id << " " << statistics.At(i);
    }
}

/// The first error that is not about a packet or a number in it; none when all is well.
std::string FirstErrorOfTheMatch(const std::string& log) {
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);) {
        const auto isAbout = [&](const char* part) { return line.find(part) != std::string::npos; };
        // The match is expected to complain about packets it cannot read, so errors with these
        // words are passed over. Lines that do not begin with ERROR are ignored altogether.
        const bool isAboutPacket =
            isAbout("receiving ClientUpdate") || isAbout("ConsumeClientUpdate") || isAbout("overflowexception");
        if (line.starts_with("ERROR") && !isAboutPacket) return line;
    }
    // The test compares the result with an empty string, so a quiet log must give exactly that.
    return {};
}

TEST(DamagedPacketTest, OthersPlayOnToTheEnd) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD,
                                       NetworkRoomMode::RVB, NetworkRoomMode::DEFENSE}) {
        SCOPED_TRACE(static_cast<int>(mode));
        constexpr int LONGEST_MATCH = 900;  // seconds
        BadLines arena(mode == NetworkRoomMode::DEFENSE ? 4 : 8, mode);
        // The match has to reach its end by itself. The limit only keeps a match that hangs from
        // running forever, and then the check after the loop fails.
        for (int seconds = 0; arena.IsRunning() && seconds < LONGEST_MATCH; ++seconds) {
            arena.Play(1);
            ExpectEverythingIsFinite(*arena.match);
            // The second just played may have ended the match, so this is asked again.
            if (arena.IsRunning()) arena.Intrude();
        }
        EXPECT_FALSE(arena.IsRunning());
        EXPECT_EQ(FirstErrorOfTheMatch(arena.log.Text()), "");
        for (const auto& [id, client] : arena.clients) {
            if (BadLines::IsBad(id)) continue;
            // The message is built only when the check fails, so front() is never called on an
            // empty list.
            EXPECT_TRUE(client->faults.empty()) << "for player " << id << ": " << client->faults.front();
        }
    }
}

constexpr float NAN_VALUE = std::numeric_limits<float>::quiet_NaN();

// The events that name this wall are written before any match exists, so its number has to be
// known in advance. CourseAfter checks that the wall really gets it.
constexpr std::uint16_t WALL_OF_ANOTHER = 10153;  // the first thing after the trees of the map

/// Players near each other, a wall of the second, and what the first one sends. Gives the course of the match.
std::uint32_t CourseAfter(std::vector<UpdateEvent> events, bool isDead) {
    // Each call builds a fresh match and takes the same steps, so two results differ only through
    // the events sent or through isDead.
    Arena arena;
    arena.Start();
    for (const int id : {1, 2, 3})
        arena.Join(id);
    arena.ChangeTo(NetworkGameMode::ROYALE_MODE);
    // Players 1, 2 and 3 land at x = 0, 1 and 2, so a shot along x from the first has somebody to
    // hit.
    for (const auto& [id, player] : arena.match->playerComponents)
        arena.Land(id, {static_cast<float>(id % 10) - 1, 0});
    PlayerComponent& player = *arena.match->GetPlayerComponent(1);
    const auto* wall = arena.match->objectManager->CreateObject(ObjectType::WALL, 2, 0, {0, 1}, 1);
    EXPECT_EQ(wall->serverObjectID, WALL_OF_ANOTHER);
    if (isDead) arena.match->KillPlayer(player, nullptr, true, AbilityType::UNINITIALIZED);
    // A second passes between the death and the events, and the check below makes sure that the
    // sender is already out, or still alive, when they arrive.
    arena.Run(1);
    EXPECT_EQ(player.sharedPlayerComponent->playerState, isDead ? PlayerState::FOLLOW_PLAYER : PlayerState::ALIVE);
    // No events means the undisturbed course with which the others are compared.
    if (!events.empty()) arena.Send(1, std::move(events));
    MatchChecksum checksum;
    for (int second = 0; second < 5; ++second) {
        arena.Run(1);
        // The state is added after each of the five seconds, not only at the end, so that a
        // passing change counts as well.
        checksum.Add(*arena.match);
    }
    return checksum.Value();
}

TEST(DamagedPacketTest, WhatAPlayerHasNoRightToChangesNothing) {
    const struct {
        const char* name;
        UpdateEvent event;
        bool isDead = false;
    } cases[] = {
        {"an aim that is no place",
         UseAbilityEvent{.abilityType = AbilityType::BULLET_FIRE, .xDestination = NAN_VALUE}},
        {"an ability of others", UseAbilityEvent{.abilityType = AbilityType::WARRIOR_MELEE, .xDestination = 1}},
        {"the end of a cast", UseAbilityEvent{.abilityType = AbilityType::BULLET_FIRE, .action = AbilityAction::END}},
        {"levels and uses",
         InventoryUpdateEvent{{{AbilityType::BULLET_FIRE, 10, 200}, {AbilityType::INTERACT, 10, 9}}}},
        {"health", StatisticsEvent{1, {{StatisticType::HEALTH, 9999}, {StatisticType::GOLD, 500}}}},
        {"a choice that is no number", StatisticsEvent{1, {{StatisticType::SELECTED_ABILITY, NAN_VALUE}}}},
        {"another's wall removed", DeleteObjectEvent{WALL_OF_ANOTHER}},
        {"another's wall improved", UpgradeObjectEvent{WALL_OF_ANOTHER}},
        {"another player removed", DeleteObjectEvent{2}},
        {"the end of the match", SetGameModeAndGameStateEvent{.networkGameState = NetworkGameState::ENDING_SCREEN}},
        {"an administrator's word", ChatEvent{.serverObjectID = 1, .freeChatMessage = "/WinGame"}},
        {"a screen without height", SetClientResolutionEvent{.width = 65535, .height = 0}},
        {"a new life while alive", ContinuePlayEvent{ObjectType::WARRIOR}},
        {"a new life when it is out", ContinuePlayEvent{ObjectType::WARRIOR}, true},
        {"a shot by the dead", UseAbilityEvent{.abilityType = AbilityType::BULLET_FIRE, .xDestination = 1}, true},
    };
    // The dead need a course of their own, since the death by itself already makes the match
    // differ from the living one.
    const std::uint32_t living = CourseAfter({}, false);
    const std::uint32_t dead = CourseAfter({}, true);
    // The counterproof: a permitted shot must change the checksum, or equal checksums below would
    // prove nothing. The last case sends the same event from a dead player and expects no effect.
    EXPECT_NE(CourseAfter({UseAbilityEvent{.abilityType = AbilityType::BULLET_FIRE, .xDestination = 1}}, false),
              living);
    for (const auto& example : cases)
        EXPECT_EQ(CourseAfter({example.event}, example.isDead), example.isDead ? dead : living) << example.name;
}

// Whatever was claimed to have been said or heard, the next true packet counts.
TEST(DamagedPacketTest, AbsurdNumbersDoNotLockTheirSenderOut) {
    // Sixteen below the point where 32 bits start again at zero, so a server that simply believed
    // it would take every later true number for an old one.
    constexpr std::uint32_t ABSURD = 0xFFFFFFF0;
    NetworkedArena arena;
    arena.Start();
    arena.log.Clear();
    TestClient& client = arena.Connect(1);
    arena.Play(10);
    ClientUpdate update;
    update.ackServerToClientEventIndex = ABSURD;
    // The first event has the number that is due next and hides the absurd one in its command; the
    // second is absurd in its own event number. Together with the acknowledgement above, three
    // counters are tried.
    update.updateEvents.emplace_back(PlayerCommandEvent{.index = ABSURD}, client.LastEvent() + 1);
    update.updateEvents.emplace_back(PlayerCommandEvent{.index = ABSURD}, ABSURD);
    ByteBuffer buffer = ByteBuffer::Allocate(1000);
    update.WriteTo(buffer, Arena::CLIENT_VERSION);
    // Goes past the client, which knows nothing of this update and continues with its own true
    // numbers.
    arena.match->networkManager->OnRaiseEvent(1, buffer.Written());

    const KessVec2 before = client.Place();
    // Towards x = 0, away from the nearer side of the map, so that its edge does not shorten the
    // walk.
    const float inwards = before.x > 0 ? -1 : 1;
    arena.act = [inwards](TestClient& walker) { walker.Walk({inwards, 0}); };
    arena.Play(2);
    // Two seconds at a speed of 1 give a distance of 2. A player whose commands were no longer
    // accepted would still stand at its old place.
    EXPECT_NEAR(KessVec2::Distance(client.Place(), before), 2, 0.2);
    // Standing still for half a second lets the last places arrive, because DifferencesFor accepts
    // no distance at all.
    arena.act = {};
    arena.Play(0.5);
    EXPECT_EQ(arena.DifferencesFor(client), "");
    EXPECT_TRUE(client.faults.empty()) << client.faults.front();
}

}  // namespace
}  // namespace zandrel
