#include <arpa/inet.h>
#include <chrono>
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <string>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

#include "Letters.h"
#include "WaitUntil.h"
#include "system/net/UdpClient.h"
#include "system/net/UdpServer.h"

namespace zandrel {
namespace {

/// Lies between one client and the server, and can be cut.
class Cable {
public:
    explicit Cable(std::uint16_t serverPort) : socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
        server.sin_family = AF_INET;
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        sockaddr_in own = server;
        server.sin_port = htons(serverPort);
        socklen_t size = sizeof own;
        bind(socket, reinterpret_cast<sockaddr*>(&own), size);
        getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
        port = ntohs(own.sin_port);
    }
    ~Cable() { close(socket); }
    Cable(const Cable&) = delete;
    Cable& operator=(const Cable&) = delete;

    void Carry() {
        char bytes[2048];
        sockaddr_in sender{};
        socklen_t size = sizeof sender;
        for (ssize_t length = 0; (length = recvfrom(socket, bytes, sizeof bytes, MSG_DONTWAIT,
                                                    reinterpret_cast<sockaddr*>(&sender), &size)) >= 0;) {
            const bool isFromServer = sender.sin_port == server.sin_port;
            if (!isFromServer) client = sender;
            const sockaddr_in& receiver = isFromServer ? client : server;
            if (isCut) continue;
            sendto(socket, bytes, static_cast<std::size_t>(length), 0, reinterpret_cast<const sockaddr*>(&receiver),
                   sizeof receiver);
        }
    }

    std::uint16_t port = 0;
    bool isCut = false;

private:
    int socket;
    sockaddr_in server{};
    sockaddr_in client{};
};

class UdpTest : public testing::Test {
protected:
    template <class Condition>
    bool PollUntil(Condition condition) {
        return WaitUntil(condition, [this] {
            server.Poll();
            client.Poll();
        });
    }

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
    EXPECT_EQ(trace, "");
    ASSERT_TRUE(PollUntil([&] { return client.IsConnected() && joined != 0; }));

    const std::string largest(MAX_DATAGRAM_BYTES, 'm');
    EXPECT_TRUE(client.Send(Bytes(largest)));
    EXPECT_FALSE(client.Send(Bytes(largest + "x")));
    EXPECT_TRUE(client.SendReliably(Bytes(largest + "x")));
    EXPECT_TRUE(PollUntil([&] { return atServer.size() == 2; }));
    EXPECT_EQ(atServer, (std::vector{largest, largest + "x"}));

    for (int count = 0; count < 100; ++count)
        EXPECT_TRUE(server.Send(joined, Bytes(std::to_string(count))));
    EXPECT_FALSE(server.Send(joined, Bytes(largest + "x")));
    EXPECT_FALSE(server.Send(joined + 1, Bytes("nobody")));
    server.Flush();
    EXPECT_TRUE(PollUntil([&] { return atClient.size() == 100; })) << atClient.size();
}

TEST_F(UdpTest, EveryEndHasItsReason) {
    std::string left;
    const Subscription leave = server.Left.Subscribe([&](auto, UdpEnd end) { left += NameOf(end); });
    const auto gone = [&] { return server.NumClients() == 0 && trace.size() > std::string("connected ").size(); };

    client.Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(PollUntil([&] { return client.IsConnected() && server.NumClients() == 1; }));
    UdpClient second;
    std::string refused;
    const Subscription refusal = second.Disconnected.Subscribe([&](UdpEnd end) { refused = NameOf(end); });
    second.Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(PollUntil([&] {
        second.Poll();
        return !refused.empty();
    }));
    EXPECT_EQ(refused, "ConnectionRejected");

    client.Disconnect();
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

TEST_F(UdpTest, ALineMayBeDeadForSeconds) {
    Cable cable(server.Port());
    std::string left;
    const Subscription leave = server.Left.Subscribe([&](auto, UdpEnd end) { left = NameOf(end); });
    constexpr enet_uint32 STEP = 10;  // milliseconds, which pass at once
    const auto play = [&](double seconds) {
        for (int step = 0; step < seconds * 1000 / STEP; ++step) {
            enet_time_set(enet_time_get() + STEP);
            server.Poll();
            cable.Carry();
            client.Poll();
            cable.Carry();
        }
    };
    client.Connect("127.0.0.1", cable.port);
    ASSERT_TRUE(PollUntil([&] {
        cable.Carry();
        return client.IsConnected() && server.NumClients() == 1;
    }));
    for (const double seconds : {4, 8, 4, 9}) {
        play(7.3);
        cable.isCut = true;
        play(seconds);
        cable.isCut = false;
        play(10);
        EXPECT_EQ(trace + left, "connected ") << "after " << seconds << " seconds";
    }
    enet_time_set(enet_time_get() + 40'000);
    play(10);
    EXPECT_EQ(trace + left, "connected ") << "after both have slept";
    cable.isCut = true;
    play(20);
    EXPECT_EQ(trace + left, "connected TimeoutTimeout");
}

TEST_F(UdpTest, AFloodKeepsNobodyOut) {
    const int stranger = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    inet_pton(AF_INET, "127.0.0.2", &place.sin_addr);
    ASSERT_EQ(bind(stranger, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(server.Port());
    ASSERT_EQ(connect(stranger, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
    client.Connect("127.0.0.1", server.Port());
    const auto fillAllBuffers = [&] {
        for (int number = 0; number < 10'000; ++number)
            send(stranger, "nonsense", 8, MSG_DONTWAIT);
    };
    EXPECT_TRUE(WaitUntil([&] { return client.IsConnected(); },
                          [&] {
                              fillAllBuffers();
                              client.Poll();
                              server.Poll();
                          }));
    EXPECT_EQ(trace, "connected ");
    close(stranger);
}

TEST_F(UdpTest, AListenerMayDestroyTheConnection) {
    const Subscription join = server.Joined.Subscribe([&](UdpServer::ClientId id) {
        server.SendReliably(id, Bytes("one"));
        server.SendReliably(id, Bytes("two"));
    });
    auto passing = std::make_unique<UdpClient>();
    std::string heard;
    passing->Received.Add([&](std::span<const std::uint8_t> bytes) {
        heard += Text(bytes);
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
    for (char bytes[100]; recv(listener, bytes, sizeof bytes, 0) > 0;)
        ++attempts;
    EXPECT_EQ(attempts, 3);
    close(listener);
}

}  // namespace
}  // namespace zandrel
