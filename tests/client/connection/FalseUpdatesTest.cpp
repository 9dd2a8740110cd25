/*
 * Feeds a playing client with updates full of random numbers and damaged bytes, and expects it to
 * keep running without a frame that takes too long. One class makes the updates from a seed, and
 * the test hands one over every third frame, leaves the match and starts the next with the same
 * client. A failure can be repeated with the same seed.
 */
#include <chrono>
#include <gtest/gtest.h>

#include "client/TestClient.h"
#include "client/connection/ClientNetworkManager.h"
#include "core/Random.h"
#include "protocol/ByteBuffer.h"
#include "protocol/GameVersion.h"
#include "protocol/MessageFiller.h"
#include "protocol/ServerUpdate.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

/// What a host could send whose program was changed: events of every kind with numbers that fit and such that do not.
class HostileHost {
public:
    explicit HostileHost(std::uint64_t seed) : random(seed) {}

    // Takes the last event the client acknowledged, so that numbered events continue from there:
    // after 41 come 42, 43 and so on. Others get 0 instead, which does not use up a number.
    std::unique_ptr<ServerUpdate> MakeUpdate(std::uint32_t lastEvent, float serverTime) {
        auto update = std::make_unique<ServerUpdate>(MessageFiller([this] { return Number(); }).Make<ServerUpdate>());
        update->serverTime = serverTime;
        for (UpdateEvent& event : update->updateEvents)
            event.eventID = random.Int(0, 2) == 0 ? 0 : ++lastEvent;
        // Some updates also have their bytes damaged; the rest go out as they were filled.
        return random.Int(0, 3) == 0 ? Damage(*update) : std::move(update);
    }

private:
    // Small numbers are the most frequent because they often fit a real ID or enum value. The rest
    // go past the range of 16 bits or, by doubling, over nearly the whole range of 32 bits.
    std::uint32_t Number() {
        const int kind = random.Int(0, 20);
        if (kind < 14) return static_cast<std::uint32_t>(random.Int(0, 60));
        if (kind < 18) return static_cast<std::uint32_t>(random.Int(0, 70'000));
        return static_cast<std::uint32_t>(random.Int(0, 0x7FFFFFFF)) * 2;
    }

    /// As it is after some bytes of it were changed; numbers without end are among what comes of that.
    std::unique_ptr<ServerUpdate> Damage(const ServerUpdate& update) {
        // The buffer has exactly the size the update reports for this version, so each changed
        // byte belongs to the message.
        std::vector<std::uint8_t> bytes(static_cast<std::size_t>(update.CalculateSize(GAME_VERSION)));
        ByteBuffer out = ByteBuffer::Wrap(bytes);
        update.WriteTo(out, GAME_VERSION);
        // 0xFF is preferred because several in a row make extreme values, such as a float that is
        // not a number.
        for (int changes = random.Int(1, 5); changes > 0; --changes)
            bytes[static_cast<std::size_t>(random.Int(0, static_cast<int>(bytes.size())))] =
                static_cast<std::uint8_t>(random.Int(0, 2) == 0 ? 0xFF : random.Int(0, 256));
        try {
            ByteBuffer in = ByteBuffer::Wrap(bytes);
            return std::make_unique<ServerUpdate>(ServerUpdate::ReadFrom(in, GAME_VERSION));
        } catch (const std::exception&) {
            // Bytes that can no longer be read would never reach the game as an update, so the
            // undamaged one is sent instead.
            return std::make_unique<ServerUpdate>(update);
        }
    }

    Random random;
};

// Others with --gtest_shuffle.
TEST(FalseUpdatesTest, WhateverAHostSendsTheGameGoesOn) {
    constexpr int MATCHES = 4;
    constexpr int FRAMES = 600;
    const auto seed = static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed());
    HostileHost host(seed);
    double longest = 0;
    TestClient client;
    for (int match = 0; match < MATCHES; ++match) {
        ASSERT_TRUE(client.Play()) << "match " << match;
        for (int frame = 0; frame < FRAMES; ++frame) {
            ClientNetworkManager& network = *client.hub->networkManager;
            // Comes to 200 updates in the 600 frames of a match. The frames between let the client
            // work with what it was given.
            if (frame % 3 == 0) {
                network.SetNextServerUpdateToReceive(host.MakeUpdate(client.hub->lastAcknowledgedServerToClientIndex,
                                                                     client.hub->sharedGameManager->GetServerTime()));
            }
            // Only the frame itself is timed, not the making of the update.
            const auto start = std::chrono::steady_clock::now();
            client.Frames(1, 1.0 / 60);
            longest =
                std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        // Leaves the match and lets the client settle before the next Play, so that remains of one
        // match would show up in the following one.
        client.hub->LeaveGame();
        client.Run(2);
    }
    EXPECT_LT(longest, 2) << "seconds of one frame";
}

}  // namespace
}  // namespace zandrel
