#include <array>
#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <sstream>

#include "protocol/ByteBuffer.h"
#include "protocol/ClientUpdate.h"
#include "protocol/MessageFiller.h"
#include "simulation/combat/SharedAbilityHandler.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/Brawl.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/rules/SharedGameManager.h"
#include "simulation/runtime/MatchChecksum.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {
namespace {

/// A brawl in which the packets of some players are cut, changed, repeated and exchanged on their way, or made up.
class BadLines : public Brawl {
public:
    static bool IsBad(int actorNumber) { return actorNumber % 2 == 0; }

    using Brawl::Brawl;

private:
    using Packet = std::vector<std::uint8_t>;

    void Deliver(int actorNumber, std::span<const std::uint8_t> bytes) override {
        Packet packet(bytes.begin(), bytes.end());
        recorded[numRecorded++ % recorded.size()] = packet;
        const PlayerComponent* player = match->GetPlayerComponent(actorNumber);
        if (IsBad(actorNumber) && player) {
            Damage(packet, player->serverNetworkHandler->lastAcknowledgedClientToServerIndex);
            if (random.Chance(0.1F)) Brawl::Deliver(actorNumber, packet);
            if (random.Chance(0.1F)) Brawl::Deliver(random.Pick(STRANGERS), packet);
        }
        Brawl::Deliver(actorNumber, packet);
    }

    void Damage(Packet& packet, std::uint32_t lastEvent) {
        switch (random.Int(0, 8)) {
            case 0:
                packet.resize(static_cast<std::size_t>(random.Int(0, static_cast<int>(packet.size()))));
                return;
            case 1:
                for (int changes = random.Int(1, 6); changes > 0; --changes)
                    random.Pick(packet) = static_cast<std::uint8_t>(random.Bits());
                return;
            case 2:
                return WriteOddNumber(packet);
            case 3:
                packet = random.Pick(recorded);
                return;
            case 4:
                packet = MakeUp(lastEvent);
                return;
            default:
                return;
        }
    }

    void WriteOddNumber(Packet& packet) {
        const std::uint32_t number = random.Pick(ODD_NUMBERS);
        const auto place = static_cast<std::size_t>(random.Int(0, static_cast<int>(packet.size())));
        for (std::size_t byte = 0; byte < sizeof number && place + byte < packet.size(); ++byte)
            packet[place + byte] = static_cast<std::uint8_t>(number >> (8 * byte));
    }

    /// Events of every kind, with numbers that somebody might try.
    Packet MakeUp(std::uint32_t lastEvent) {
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
            update.updateEvents.back().eventID = ++lastEvent;
        }
        ByteBuffer buffer = ByteBuffer::Allocate(65536);
        update.WriteTo(buffer, CLIENT_VERSION);
        return buffer.GetBytes();
    }

    static constexpr std::array STRANGERS{-1, 0, 60, 9001, 10001, 70000};
    /// Not a number, the infinite ones, the largest floats, and the ends of whole numbers.
    static constexpr std::array<std::uint32_t, 8> ODD_NUMBERS{0x7FC00000, 0x7F800000, 0xFF800000, 0x7F7FFFFF,
                                                              0xFF7FFFFF, 0xFFFFFFFF, 0x80000000, 0};
    std::array<Packet, 200> recorded;
    std::size_t numRecorded = 0;
};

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

/// The first error that is not about what a player sent; none when all is well.
std::string FirstErrorOfTheMatch(const std::string& log) {
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);) {
        const auto isAbout = [&](const char* part) { return line.find(part) != std::string::npos; };
        if (line.starts_with("ERROR") && !isAbout("receiving ClientUpdate") && !isAbout("ConsumeClientUpdate"))
            return line;
    }
    return {};
}

TEST(DamagedPacketTest, OthersPlayOnToTheEnd) {
    for (const NetworkRoomMode mode : {NetworkRoomMode::ROYALE_MODE, NetworkRoomMode::HOLD_THE_GOLD,
                                       NetworkRoomMode::RVB, NetworkRoomMode::DEFENSE}) {
        SCOPED_TRACE(static_cast<int>(mode));
        constexpr int LONGEST_MATCH = 900;  // seconds
        const int seed = getenv("SEED") ? atoi(getenv("SEED")) : 1;
        BadLines arena(mode == NetworkRoomMode::DEFENSE ? 4 : 8, mode, seed);
        for (int seconds = 0; arena.IsRunning() && seconds < LONGEST_MATCH; ++seconds) {
            arena.Play(1);
            ExpectEverythingIsFinite(*arena.match);
        }
        EXPECT_FALSE(arena.IsRunning());
        EXPECT_EQ(FirstErrorOfTheMatch(arena.log.Text()), "");
        for (const auto& [id, client] : arena.clients) {
            if (BadLines::IsBad(id)) continue;
            EXPECT_TRUE(client->faults.empty()) << "for player " << id << ": " << client->faults.front();
        }
    }
}

}  // namespace
}  // namespace zandrel
