/*
 * Plays UdpServer and UdpClient against each other on the loopback. Nothing runs in the background
 * here: the tests poll both ends by hand, and listeners write what happens into strings that are
 * compared at the end. Long silences are tested by moving ENet's clock instead of waiting, with a
 * Relay in between that can cut the line.
 */
#include <arpa/inet.h>
#include <chrono>
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <list>
#include <string>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

#include "Letters.h"
#include "Relay.h"
#include "WaitUntil.h"
#include "system/net/UdpClient.h"
#include "system/net/UdpServer.h"

namespace zandrel {
namespace {

// The subscriptions are declared last and therefore destroyed first, before the trace they write
// to and the client they listen to.
class UdpTest : public testing::Test {
protected:
    template <class Condition>
    bool PollUntil(Condition condition) {
        return WaitUntil(condition, [this] {
            server.Poll();
            client.Poll();
        });
    }

    // Port 0 lets the system choose a free port, which is why the tests ask for Port(). There is
    // one place for a client, which the tests of refusals and of silent strangers rely on.
    UdpServer server{0, 1};
    UdpClient client;
    std::string trace;
    Subscription connected = client.Connected.Subscribe([this] { trace += "connected "; });
    Subscription disconnected = client.Disconnected.Subscribe([this](UdpEnd end) { trace += NameOf(end); });
};

TEST_F(UdpTest, MessagesTravelWholeAndOnlyAsOneDatagram) {
    UdpServer::ClientId joined = 0;
    std::vector<std::string> atServer;
    std::vector<std::string> atClient;
    const Subscription join = server.Joined.Subscribe([&](UdpServer::ClientId id) { joined = id; });
    const Subscription up = server.Received.Subscribe([&](UdpServer::ClientId id, std::span<const std::uint8_t> bytes) {
        EXPECT_EQ(id, joined);
        atServer.push_back(Text(bytes));
    });
    const Subscription down = client.Received.Subscribe([&](auto bytes) { atClient.push_back(Text(bytes)); });
    EXPECT_FALSE(client.Send(Bytes("early")));

    client.Connect("localhost", server.Port());
    // Connecting reports nothing inside the call; events come with polling.
    EXPECT_EQ(trace, "");
    ASSERT_TRUE(PollUntil([&] { return client.IsConnected() && joined != 0; }));

    // The limit itself still fits: a message of exactly that size may go as one datagram, one byte
    // more is refused by Send but accepted by SendReliably. The server therefore hears two
    // messages, not three.
    const std::string largest(MAX_DATAGRAM_BYTES, 'm');
    EXPECT_TRUE(client.Send(Bytes(largest)));
    EXPECT_FALSE(client.Send(Bytes(largest + "x")));
    EXPECT_TRUE(client.SendReliably(Bytes(largest + "x")));
    EXPECT_TRUE(PollUntil([&] { return atServer.size() == 2; }));
    EXPECT_EQ(atServer, (std::vector{largest, largest + "x"}));

    for (int count = 0; count < 100; ++count)
        EXPECT_TRUE(server.Send(joined, Bytes(std::to_string(count))));
    EXPECT_FALSE(server.Send(joined, Bytes(largest + "x")));
    // Only one client has joined, so the next number belongs to nobody.
    EXPECT_FALSE(server.Send(joined + 1, Bytes("nobody")));
    server.Flush();
    EXPECT_TRUE(PollUntil([&] { return atClient.size() == 100; })) << atClient.size();
}

TEST_F(UdpTest, EveryEndHasItsReason) {
    std::string left;
    const Subscription leave = server.Left.Subscribe([&](auto, UdpEnd end) { left += NameOf(end); });
    // Waits for both sides, as the server may be empty before the client has heard of its end, or
    // the other way round.
    const auto gone = [&] { return server.NumClients() == 0 && trace.size() > std::string("connected ").size(); };

    client.Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(PollUntil([&] { return client.IsConnected() && server.NumClients() == 1; }));
    UdpClient second;
    std::string refused;
    const Subscription refusal = second.Disconnected.Subscribe([&](UdpEnd end) { refused = NameOf(end); });
    second.Connect("127.0.0.1", server.Port());
    // The only place is taken by the first client. PollUntil knows just the fixture's two ends, so
    // the second client has to be polled here.
    EXPECT_TRUE(PollUntil([&] {
        second.Poll();
        return !refused.empty();
    }));
    EXPECT_EQ(refused, "ConnectionRejected");

    client.Disconnect();
    // The state changes at once, but the event waits for the next Poll.
    EXPECT_FALSE(client.IsConnected());
    EXPECT_EQ(trace, "connected ");  // never inside the call
    client.Poll();
    EXPECT_EQ(trace, "connected DisconnectPeerCalled");
    EXPECT_TRUE(PollUntil(gone));
    EXPECT_EQ(left, "RemoteConnectionClose");

    trace.clear();
    left.clear();
    std::string last;
    const Subscription down = client.Received.Subscribe([&](auto bytes) { last = Text(bytes); });
    // The farewell and the disconnection are issued in one go from inside the event; the message
    // must still arrive before the end does.
    const Subscription join = server.Joined.Subscribe([&](UdpServer::ClientId id) {
        server.SendReliably(id, Bytes("configurationVersion 7"));
        server.Disconnect(id);
    });
    client.Connect("127.0.0.1", server.Port());  // the same object again
    EXPECT_TRUE(PollUntil(gone));
    EXPECT_EQ(last, "configurationVersion 7");
    EXPECT_EQ(trace, "connected RemoteConnectionClose");
    EXPECT_EQ(left, "DisconnectPeerCalled");
}

TEST_F(UdpTest, WhoIsSentAwayAndNeverAnswersTakesNoPlace) {
    UdpServer::ClientId joined = 0;
    const Subscription join = server.Joined.Subscribe([&](UdpServer::ClientId id) { joined = id; });
    // Each stranger is polled until it has joined and never again, so it cannot confirm that it
    // was sent away. The list keeps all fifty alive, as a destroyed client would tell the server
    // that it leaves. With a single place, the next one gets in only if that place is free at
    // once.
    std::list<UdpClient> silent(50);
    for (UdpClient& stranger : silent) {
        joined = 0;
        stranger.Connect("127.0.0.1", server.Port());
        ASSERT_TRUE(WaitUntil([&] { return joined != 0; },
                              [&] {
                                  server.Poll();
                                  stranger.Poll();
                              }));
        server.Disconnect(joined);
    }
    joined = 0;
    client.Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(PollUntil([&] { return joined != 0; }));
}

TEST_F(UdpTest, AServerHearsWhenAProgramEnds) {
    std::string left;
    const Subscription leave = server.Left.Subscribe([&](auto, UdpEnd end) { left = NameOf(end); });
    auto passing = std::make_unique<UdpClient>();
    passing->Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(PollUntil([&] {
        passing->Poll();
        return passing->IsConnected() && server.NumClients() == 1;
    }));
    // Destroying the client without Disconnect must still tell the server, which hears a regular
    // close and not a timeout.
    passing.reset();
    EXPECT_TRUE(PollUntil([&] { return !left.empty(); }));
    EXPECT_EQ(left, "RemoteConnectionClose");
}

TEST_F(UdpTest, ALineMayBeDeadForSeconds) {
    Relay relay(server.Port());
    std::string left;
    const Subscription leave = server.Left.Subscribe([&](auto, UdpEnd end) { left = NameOf(end); });
    constexpr enet_uint32 STEP = 10;  // milliseconds, which pass at once
    const auto play = [&](double seconds) {
        // Every step moves the clock, which both ends share, by 10 milliseconds: play(7.3) is 730
        // steps and takes hardly any real time. The relay is polled after each end, so what either
        // sends is passed on within the same step.
        for (int step = 0; step < seconds * 1000 / STEP; ++step) {
            enet_time_set(enet_time_get() + STEP);
            server.Poll();
            relay.Poll();
            client.Poll();
            relay.Poll();
        }
    };
    client.Connect("127.0.0.1", relay.Port());
    ASSERT_TRUE(PollUntil([&] {
        relay.Poll();
        return client.IsConnected() && server.NumClients() == 1;
    }));
    // Each cut is followed by ten seconds of a working line. The connection is the same
    // throughout, so a later cut also shows whether an earlier one has left traces.
    for (const double seconds : {4, 8, 4, 9}) {
        play(7.3);
        relay.isCut = true;
        play(seconds);
        relay.isCut = false;
        play(10);
        EXPECT_EQ(trace + left, "connected ") << "after " << seconds << " seconds";
    }
    // The clock jumps 40 seconds with no poll in between, twice as long as the cut that ends the
    // connection below. Neither end may take its own pause for silence of the other.
    enet_time_set(enet_time_get() + 40'000);
    play(10);
    EXPECT_EQ(trace + left, "connected ") << "after both have slept";
    relay.isCut = true;
    play(20);
    // One "Timeout" comes from the client's trace and one from the server's side.
    EXPECT_EQ(trace + left, "connected TimeoutTimeout");
}

TEST_F(UdpTest, AFloodKeepsNobodyOut) {
    const int stranger = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    inet_pton(AF_INET, "127.0.0.2", &place.sin_addr);
    // The flood comes from another address than the client, which connects over 127.0.0.1.
    ASSERT_EQ(bind(stranger, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(server.Port());
    // For a datagram socket this only fixes the destination, so that send needs no address.
    ASSERT_EQ(connect(stranger, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
    client.Connect("127.0.0.1", server.Port());
    const auto fillAllBuffers = [&] {
        for (int number = 0; number < 10'000; ++number)
            send(stranger, "nonsense", 8, MSG_DONTWAIT);
    };
    EXPECT_TRUE(WaitUntil([&] { return client.IsConnected(); },
                          [&] {
                              // The flood is renewed before the polls of every round, so the
                              // client's packets always have to compete with it.
                              fillAllBuffers();
                              client.Poll();
                              server.Poll();
                          }));
    EXPECT_EQ(trace, "connected ");
    close(stranger);
}

TEST_F(UdpTest, AListenerMayDestroyTheConnection) {
    // Two messages, so that another may be waiting when the first one's listener destroys the
    // client.
    const Subscription join = server.Joined.Subscribe([&](UdpServer::ClientId id) {
        server.SendReliably(id, Bytes("one"));
        server.SendReliably(id, Bytes("two"));
    });
    auto passing = std::make_unique<UdpClient>();
    std::string heard;
    passing->Received.Add([&](std::span<const std::uint8_t> bytes) {
        heard += Text(bytes);
        // This must stay the last statement: the client is destroyed in the middle of its own
        // Poll, and its listeners go with it. Hearing only "one" shows that Poll stops there.
        passing.reset();
    });
    passing->Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(PollUntil([&] {
        if (passing) passing->Poll();
        return !passing;
    }));
    EXPECT_EQ(heard, "one");
}

TEST_F(UdpTest, AnAttemptThatNobodyAnswersFailsWithinSeconds) {
    client.Connect("no..such host", server.Port());
    EXPECT_TRUE(PollUntil([&] { return !trace.empty(); }));
    EXPECT_EQ(trace, "UnknownHost");

    trace.clear();
    // Somebody who hears and keeps silent.
    const int listener = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    // The port is left at zero, so bind picks a free one and getsockname below reads it back.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);

    const auto start = std::chrono::steady_clock::now();
    client.Connect("127.0.0.1", ntohs(address.sin_port));
    EXPECT_TRUE(PollUntil([&] { return !trace.empty(); }));
    EXPECT_EQ(trace, "ConnectionFailed");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
    int attempts = 0;
    // The socket does not block: the loop takes what has queued up and ends with -1 once nothing
    // is left. Each datagram counts as one attempt to connect.
    for (char bytes[100]; recv(listener, bytes, sizeof bytes, 0) > 0;)
        ++attempts;
    EXPECT_EQ(attempts, 3);
    close(listener);
}

}  // namespace
}  // namespace zandrel
