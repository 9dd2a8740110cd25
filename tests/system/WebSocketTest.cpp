/*
 * Tests WebSocketServer with the program's own WebSocketClient and with Caller, a bare TCP
 * connection that can misbehave. As with any polled pair, both ends move on only while PollUntil
 * runs, and the fixture's listeners collect events and close codes as text. TlsServer stands in
 * for secure servers, trusted or not, and never speaks WebSocket itself.
 */
#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

#include "Environment.h"
#include "Letters.h"
#include "TemporaryFolder.h"
#include "TlsServer.h"
#include "WaitUntil.h"
#include "system/net/WebSocketClient.h"
#include "system/net/WebSocketServer.h"

namespace zandrel {
namespace {

constexpr const char* STRANGER = "127.0.0.2";  // no other program of this machine comes from there

/// A connection over which anything can be sent.
struct Caller {
    // The socket in line is already open here, because member initialisers run before the
    // constructor's body. Binding to a chosen loopback address decides whom the server sees as the
    // caller; the port stays zero and is picked by the system.
    Caller(const char* from, std::uint16_t port) {
        sockaddr_in own{};
        own.sin_family = AF_INET;
        inet_pton(AF_INET, from, &own.sin_addr);
        EXPECT_EQ(bind(line, reinterpret_cast<const sockaddr*>(&own), sizeof own), 0);
        sockaddr_in server{};
        server.sin_family = AF_INET;
        server.sin_port = htons(port);
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&server), sizeof server), 0);
    }
    ~Caller() { close(line); }
    Caller(const Caller&) = delete;
    Caller& operator=(const Caller&) = delete;

    // The header is either empty or a full line with its own line end, since the empty line that
    // closes the request follows directly.
    void AskForWebSocket(const std::string& header) const {
        const std::string request =
            "GET /match HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
            "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n" +
            header + "\r\n";
        // Without MSG_NOSIGNAL, a connection the server has already closed would end the whole
        // test program with SIGPIPE.
        send(line, request.data(), request.size(), MSG_NOSIGNAL);
    }

    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

class WebSocketTest : public testing::Test {
protected:
    template <class Condition>
    bool PollUntil(Condition condition) {
        return WaitUntil(condition, [this] {
            server.Poll();
            client.Poll();
        });
    }
    std::string Url() const { return "ws://localhost:" + std::to_string(server.Port()) + "/match"; }

    WebSocketServer server{0};
    WebSocketClient client;
    std::string atClient;
    std::string atServer;
    WebSocketServer::ClientId joined = 0;
    Subscription opened = client.Opened.Subscribe([this] { atClient += "opened "; });
    Subscription failed = client.Errored.Subscribe([this](const std::string&) { atClient += "error "; });
    Subscription closed = client.Closed.Subscribe([this](int code) { atClient += WebSocketCodeName(code); });
    Subscription join = server.Joined.Subscribe([this](auto id) { joined = id; });
    Subscription leave = server.Left.Subscribe([this](auto id, int code) {
        // Holds as long as the one who leaves is the latest who joined; a test in which an earlier
        // client leaves would fail here.
        EXPECT_EQ(id, joined);
        atServer += WebSocketCodeName(code);
    });
};

TEST_F(WebSocketTest, MessagesOfAnyLengthTravelWholeAndInOrder) {
    const Environment proxy("http_proxy", "http://127.0.0.1:9");  // nobody answers there, and nobody has to
    std::vector<std::string> up;
    std::vector<std::string> down;
    const Subscription received = server.Received.Subscribe([&](auto id, std::span<const std::uint8_t> bytes) {
        up.push_back(Text(bytes));
        // The server sends everything back, so one round checks both directions and their order.
        server.Send(id, bytes);
    });
    const Subscription answered = client.Received.Subscribe([&](auto bytes) { down.push_back(Text(bytes)); });
    client.Open(Url());
    EXPECT_FALSE(client.Send(Bytes("early")));
    ASSERT_TRUE(PollUntil([&] { return client.IsOpen(); }));
    // No bytes at all, bytes that are not text, a long message and a short one right behind it.
    const std::vector<std::string> sent = {"", std::string("\0\xFF", 2), std::string(60'000, 'l'), "last"};
    for (const std::string& message : sent)
        EXPECT_TRUE(client.Send(Bytes(message)));
    EXPECT_TRUE(PollUntil([&] { return down.size() == sent.size(); }));
    EXPECT_EQ(up, sent);
    EXPECT_EQ(down, sent);

    // The server's limit lies between the 60,000 bytes that passed above and these 70,000. Both
    // ends must learn the same reason.
    client.Send(Bytes(std::string(70'000, 'x')));
    EXPECT_TRUE(PollUntil([&] { return !atServer.empty() && atClient != "opened "; }));
    EXPECT_EQ(atClient, "opened TooBig");
    EXPECT_EQ(atServer, "TooBig");
}

TEST_F(WebSocketTest, EveryEndHasItsCode) {
    const auto bothKnow = [&] { return !atServer.empty() && atClient.size() > std::string("opened ").size(); };
    client.Open(Url());
    ASSERT_TRUE(PollUntil([&] { return client.IsOpen(); }));
    client.Close();
    EXPECT_FALSE(client.IsOpen());
    // Closing from this side is reported by a later Poll as well, never inside the call.
    EXPECT_EQ(atClient, "opened ");
    EXPECT_TRUE(PollUntil(bothKnow));
    EXPECT_EQ(atClient + "|" + atServer, "opened Normal|Normal");

    atClient.clear();
    atServer.clear();
    std::string last;
    const Subscription received = client.Received.Subscribe([&](auto bytes) { last = Text(bytes); });
    client.Open(Url());
    ASSERT_TRUE(PollUntil([&] { return client.IsOpen(); }));
    // Sent just before the disconnection, this must still reach the client ahead of the close.
    server.Send(joined, Bytes("farewell"));
    server.Disconnect(joined, WS_AWAY);
    EXPECT_TRUE(PollUntil(bothKnow));
    EXPECT_EQ(last, "farewell");
    EXPECT_EQ(atClient + "|" + atServer, "opened Away|Away");
    EXPECT_EQ(server.NumClients(), 0U);
}

TEST_F(WebSocketTest, WebPagesAreKeptOut) {
    const auto answerTo = [this](const std::string& header) {
        const Caller caller("127.0.0.1", server.Port());
        caller.AskForWebSocket(header);
        char answer[256] = {};
        // While nothing has come, recv gives -1 and polling goes on. A closed connection gives 0
        // and leaves the answer empty, which also counts as not being let in. The last byte of the
        // buffer stays zero, so the answer can be read as a string.
        PollUntil([&] { return recv(caller.line, answer, sizeof answer - 1, MSG_DONTWAIT) >= 0; });
        return std::string(answer).substr(0, 12);
    };
    EXPECT_EQ(answerTo(""), "HTTP/1.1 101");
    EXPECT_NE(answerTo("Origin: https://example.org\r\n"), "HTTP/1.1 101");
}

TEST_F(WebSocketTest, OneAddressLeavesConnectionsForOthers) {
    std::vector<std::unique_ptr<Caller>> callers;
    for (int number = 0; number < 100; ++number) {
        callers.push_back(std::make_unique<Caller>(STRANGER, server.Port()));
        server.Poll();
    }
    // An open connection has nothing to read yet and reports EAGAIN; a closed one gives 0 or
    // another error. None of these callers has sent a request, so the 40 that remain of 100 are
    // bare connections, not joined clients.
    const auto isOpen = [](const auto& caller) {
        char byte = 0;
        return recv(caller->line, &byte, 1, MSG_DONTWAIT) < 0 && errno == EAGAIN;
    };
    EXPECT_TRUE(PollUntil([&] { return std::ranges::count_if(callers, isOpen) == 40; }));
    client.Open(Url());
    EXPECT_TRUE(PollUntil([&] { return client.IsOpen(); }));
    // This hangs up all of them, and the rounds below give the server time to notice.
    callers.clear();
    for (int round = 0; round < 100; ++round)
        server.Poll();
    const Caller later(STRANGER, server.Port());
    later.AskForWebSocket("");
    // The two are the fixture's client and the later caller, who comes from the address that had
    // used up its share.
    EXPECT_TRUE(PollUntil([&] { return server.NumClients() == 2; })) << "those who hung up count no more";
}

TEST_F(WebSocketTest, WhoTakesNothingIsNotKept) {
    const Caller caller(STRANGER, server.Port());
    caller.AskForWebSocket("");
    ASSERT_TRUE(PollUntil([&] { return server.NumClients() == 1; }));
    // That is 3.6 million bytes for a caller who never reads, so data may still be waiting when
    // the server disconnects. It must let go of the client even though no answer to the close will
    // ever come.
    for (int number = 0; number < 60; ++number)
        server.Send(joined, Bytes(std::string(60'000, 'x')));
    server.Disconnect(joined);
    EXPECT_TRUE(PollUntil([&] { return server.NumClients() == 0; }));
}

TEST_F(WebSocketTest, AListenerMayDestroyTheSocket) {
    // The first address opens and the second fails. A failure is otherwise followed by Closed, so
    // hearing a single event shows that nothing more is reported once the listener has destroyed
    // the client.
    for (const std::string& url : {Url(), std::string("no address")}) {
        auto passing = std::make_unique<WebSocketClient>();
        std::string heard;
        const auto leave = [&](const char* event) {
            heard += event;
            passing.reset();
        };
        passing->Opened.Add([&] { leave("opened"); });
        passing->Errored.Add([&](const std::string&) { leave("error"); });
        passing->Closed.Add([&](int) { leave("closed"); });
        passing->Open(url);
        EXPECT_TRUE(PollUntil([&] {
            if (passing) passing->Poll();
            return !passing;
        }));
        EXPECT_EQ(heard, url == Url() ? "opened" : "error");
    }
}

TEST_F(WebSocketTest, AttemptsThatCannotSucceedEndAsAbnormal) {
    const TlsServer untrusted;
    // Four ways to fail: a port where no server is expected, a scheme that is not WebSocket, no
    // address at all, and a certificate nobody vouches for.
    for (const std::string& url : {std::string("ws://127.0.0.1:1"), std::string("https://127.0.0.1/"), std::string("x"),
                                   "wss://localhost:" + std::to_string(untrusted.Port())}) {
        atClient.clear();
        client.Open(url);
        // Even an address that is plainly wrong is not reported inside Open.
        EXPECT_EQ(atClient, "");
        EXPECT_TRUE(PollUntil([&] { return atClient.ends_with("Abnormal"); })) << url;
        EXPECT_EQ(atClient, "error Abnormal") << url;
    }
    // The client has to break off during the handshake, before any byte of its request is sent.
    EXPECT_FALSE(untrusted.WasAsked());
}

TEST_F(WebSocketTest, ATrustedServerIsTrustedByItsOwnNameOnly) {
    const TlsServer secure;
    const TemporaryFolder folder;
    secure.SaveCertificate(folder / "trusted.pem");
    // OpenSSL takes its trusted certificates from the file named here, so the self-made one now
    // vouches for itself. It has to be set before the client opens.
    const Environment trusted("SSL_CERT_FILE", folder / "trusted.pem");
    // The order matters, because WasAsked never goes back to false: the address, which the
    // certificate does not name, must come first. Both attempts end alike for the client, so only
    // that flag tells a refused name from a server that was asked and then hung up.
    for (const std::string host : {"127.0.0.1", "localhost"}) {
        atClient.clear();
        client.Open("wss://" + host + ":" + std::to_string(secure.Port()));
        EXPECT_TRUE(PollUntil([&] { return atClient == "error Abnormal"; })) << atClient;  // it knows no WebSockets
        EXPECT_EQ(secure.WasAsked(), host == "localhost");
    }
}

}  // namespace
}  // namespace zandrel
