/*
 * Runs the same conversation over UDP and WebSocket against a small echo server on this machine,
 * and checks how the address of a game server becomes a URL. Nothing moves by itself: server and
 * connection have to be polled in turn until the awaited event has come. The connection is used
 * twice to show that it can be opened again after it was closed.
 */
#include <gtest/gtest.h>

#include "WaitUntil.h"
#include "client/connection/IConnection.h"
#include "client/connection/WebSocketConnection.h"
#include "system/net/UdpServer.h"
#include "system/net/WebSocketServer.h"

namespace zandrel {
namespace {

std::string TextOf(std::span<const std::uint8_t> bytes) {
    return {bytes.begin(), bytes.end()};
}

/// A server that sends back what it hears.
struct Echo {
    // Exactly one of the two servers is made, and the other pointer stays null, which is how
    // Address and Poll tell them apart. Port 0 lets the system pick a free port. The handlers hold
    // on to this object, so it must stay where it was made.
    explicit Echo(GameTransport transport) {
        if (transport == GameTransport::UDP) {
            udp = std::make_unique<UdpServer>(0, 4, Reach::THIS_MACHINE);
            udp->Received.Add([this](UdpServer::ClientId from, std::span<const std::uint8_t> bytes) {
                heard.push_back(TextOf(bytes));
                udp->Send(from, bytes);
            });
        } else {
            web = std::make_unique<WebSocketServer>(0, Reach::THIS_MACHINE);
            web->Received.Add([this](WebSocketServer::ClientId from, std::span<const std::uint8_t> bytes) {
                heard.push_back(TextOf(bytes));
                web->Send(from, bytes);
            });
        }
    }
    // Asks for the port that was really given, as 0 was only the request.
    std::string Address() const { return "localhost:" + std::to_string(udp ? udp->Port() : web->Port()); }
    void Poll() const { udp ? udp->Poll() : web->Poll(); }

    std::unique_ptr<UdpServer> udp;
    std::unique_ptr<WebSocketServer> web;
    std::vector<std::string> heard;
};

class ConnectionTest : public testing::TestWithParam<GameTransport> {};
INSTANTIATE_TEST_SUITE_P(Transports, ConnectionTest, testing::Values(GameTransport::UDP, GameTransport::WEB_SOCKET));

TEST_P(ConnectionTest, WhatWasSentTooEarlyGoesFirstAndTheEndHasAReason) {
    const Echo server(GetParam());
    const ServiceAddresses backend;
    const std::unique_ptr<IConnection> connection = IConnection::Make(GetParam(), backend);
    std::vector<std::string> answers;
    std::vector<std::string> ends;
    // Sent from within the handler, at the first moment the line is open. What was queued before
    // Connect must still go out ahead of it.
    connection->Connected.Add([&] { connection->SendReliably("second"); });
    connection->MessageReceived.Add([&](std::span<const std::uint8_t> bytes) { answers.push_back(TextOf(bytes)); });
    connection->Disconnected.Add([&](const std::string& reason) { ends.push_back(reason); });
    // Both ends are polled in each round; with only one of them the other would never answer.
    const auto until = [&](auto condition) {
        return WaitUntil(condition, [&] {
            server.Poll();
            connection->Poll();
        });
    };

    connection->SendReliably("first");
    connection->Connect(server.Address());
    // Two answers prove the way there and back, and the server's own list proves the order.
    ASSERT_TRUE(until([&] { return answers.size() == 2; }));
    EXPECT_EQ(server.heard, (std::vector<std::string>{"first", "second"}));

    // The connection counts as closed at once, but the event with the reason is awaited by
    // polling.
    connection->Disconnect("ServerUpdateTimeout");
    EXPECT_FALSE(connection->IsConnected());
    ASSERT_TRUE(until([&] { return ends.size() == 1; }));
    // The Connected handler sends again on this second connection; the list of what was heard has
    // already been compared by then.
    connection->Connect(server.Address());
    ASSERT_TRUE(until([&] { return connection->IsConnected(); }));
    connection->Disconnect();
    ASSERT_TRUE(until([&] { return ends.size() == 2; }));
    // Without a reason given, each transport reports one of its own.
    const char* own = GetParam() == GameTransport::UDP ? "DisconnectPeerCalled" : "Normal";
    EXPECT_EQ(ends, (std::vector<std::string>{"ServerUpdateTimeout", own}));
}

TEST(WebSocketConnectionTest, TheLineToAServerIsAsSafeAsTheOneToItsBackend) {
    // A backend with https leads to wss, one with http to ws. A port in the address is kept. If
    // there is none, ws gets 50001, while wss gets nothing added and so uses the standard port.
    // `localhost.example.org:81` shows that a name only beginning with localhost is not treated as
    // local.
    const struct {
        const char* backend;
        const char* address;
        const char* url;
    } cases[] = {
        {"http://localhost:5001", "localhost", "ws://localhost:50001"},
        {"http://localhost:5001", "localhost:4711", "ws://localhost:4711"},
        {"https://example.org", "play.example.org", "wss://play.example.org"},
        {"https://example.org", "localhost.example.org:81", "wss://localhost.example.org:81"},
        {"http://192.168.1.7:5001", "192.168.1.7", "ws://192.168.1.7:50001"},
        {"http://192.168.1.7:5001", "192.168.1.7:4711", "ws://192.168.1.7:4711"},
    };
    for (const auto& [backend, address, url] : cases)
        EXPECT_EQ(WebSocketConnection::UrlFor(address, backend), url);
}

}  // namespace
}  // namespace zandrel
