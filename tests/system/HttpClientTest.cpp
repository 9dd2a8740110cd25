/*
 * Runs the HTTP client against servers on this machine whose answers are written byte by byte, to
 * see what it makes of good, broken, redirected, slow and streamed replies. The servers answer on
 * threads of their own, while the test's thread calls Deliver again and again until the expected
 * reply or part has come. What both sides touch is therefore atomic, or written before the reply
 * that the test waits for.
 */
#include <gtest/gtest.h>
#include <string>

#include "RecordingLogger.h"
#include "TestServer.h"
#include "TlsServer.h"
#include "WaitUntil.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

class HttpClientTest : public testing::Test {
protected:
    /// Frames, until the condition holds or the test has waited too long.
    template <class Condition>
    bool DeliverUntil(Condition condition) {
        return WaitUntil(condition, [this] { arrivals.Deliver(); });
    }

    // The invented error "never came" marks a reply that was still missing when the waiting ended,
    // so that a test can tell this from a failure that the client itself reports.
    HttpReply Fetch(HttpRequest request) {
        Pending<HttpReply> reply = http.Send(std::move(request));
        return DeliverUntil([&] { return reply.Done(); }) ? reply.Result() : HttpReply{.error = "never came"};
    }

    // The order matters: each of these is built with a reference to the one before it, and they
    // are destroyed in reverse, the client first.
    RecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
};

TEST_F(HttpClientTest, RequestsArriveAsWrittenAndRepliesToo) {
    std::string seen;
    const TestServer server([&](int socket, const std::string& request) {
        seen = request;
        // The length of 5 is given because a plain literal would end at its zero byte. A HEAD
        // reply announces the same 5 bytes but sends none, and the client must not wait for them.
        const std::string body = request.starts_with("HEAD") ? "" : std::string("\0\xFFyes", 5);
        TestServer::Write(socket, "HTTP/1.1 201 Made\r\nContent-Length: 5\r\n\r\n" + body);
    });
    // Far more than the server reads in one go, so the body has to arrive whole over many reads.
    const std::string body = "{\"name\":\"\xC3\xA9\"}" + std::string(200'000, 'x');
    const HttpRequest post{.method = HttpMethod::POST,
                           .url = server.Url("/Function/FindRoom?a=b"),
                           .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer x"}},
                           .body = body};
    const HttpReply made = Fetch(post);
    EXPECT_EQ(made.status, 201);
    EXPECT_EQ(made.body, std::string("\0\xFFyes", 5));
    EXPECT_TRUE(seen.starts_with("POST /Function/FindRoom?a=b HTTP/1.1\r\n"));
    EXPECT_NE(seen.find("\r\nContent-Type: application/json\r\n"), std::string::npos);
    EXPECT_NE(seen.find("\r\nAuthorization: Bearer x\r\n"), std::string::npos);
    EXPECT_TRUE(seen.ends_with("\r\n\r\n" + body));

    // A POST without a body still has to state its length, or a server could not tell that nothing
    // follows.
    EXPECT_EQ(Fetch({.method = HttpMethod::POST, .url = server.Url()}).status, 201);
    EXPECT_NE(seen.find("Content-Length: 0\r\n"), std::string::npos);

    const HttpReply head = Fetch({.method = HttpMethod::HEAD, .url = server.Url()});
    EXPECT_TRUE(head.Succeeded());
    EXPECT_EQ(head.body, "");
    EXPECT_TRUE(seen.starts_with("HEAD / "));
}

TEST_F(HttpClientTest, WhatIsNotAWholeReplyHasNoStatus) {
    const TestServer server([&](int socket, const std::string& request) {
        if (request.starts_with("GET /missing")) {
            TestServer::Write(socket, "HTTP/1.1 404 No\r\nContent-Length: 4\r\n\r\nnone");
        } else if (request.starts_with("GET /broken")) {
            // Announces 9 bytes and sends 4; the connection closes when the answer returns, so the
            // reply is cut short.
            TestServer::Write(socket, "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");
        } else if (request.starts_with("GET /long")) {
            // Without a length the body ends where the connection does, so the client can find out
            // that it is too long only by counting what arrives.
            TestServer::Write(socket, "HTTP/1.1 200 OK\r\n\r\n" + std::string(5000, 'x'));
        } else if (request.starts_with("GET /moved")) {
            TestServer::Write(socket, "HTTP/1.1 301 Moved\r\nLocation: /missing\r\nContent-Length: 0\r\n\r\n");
        } else if (request.starts_with("GET /detour")) {
            // The redirect's own body is over the limit, though the page it leads to would fit.
            TestServer::Write(socket, "HTTP/1.1 302 Moved\r\nLocation: /missing\r\n\r\n" + std::string(5000, 'x'));
        } else if (request.starts_with("GET /circle")) {
            TestServer::Write(socket, "HTTP/1.1 302 Again\r\nLocation: /circle\r\nContent-Length: 0\r\n\r\n");
        } else if (request.starts_with("GET /away")) {
            TestServer::Write(socket, "HTTP/1.1 302 Away\r\nLocation: file:///etc/passwd\r\n\r\n");
        } else {
            // Holds the connection open without a word, so that the request's own time limit has
            // to end it.
            server.WaitForEnd();
        }
    });
    std::atomic<bool> isNeighbourAsked = false;
    const TestServer neighbour([&](int socket, const std::string&) {
        isNeighbourAsked = true;
        TestServer::Write(socket, "HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\nsecret");
    });
    // Leads to the same address but another port, which counts as a different server.
    const TestServer leading([&](int socket, const std::string&) {
        TestServer::Write(socket, "HTTP/1.1 302 There\r\nLocation: " + neighbour.Url() + "\r\n\r\n");
    });
    const HttpReply missing = Fetch({.url = server.Url("/missing")});
    // A 404 is still a whole reply: it keeps its status and body and merely does not count as a
    // success.
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.body, "none");
    EXPECT_FALSE(missing.Succeeded());
    EXPECT_EQ(Fetch({.url = server.Url("/moved")}).body, "none");

    // The second and third entries are fetched again by index below, so their places must not
    // change. Their limit of 4999 is one byte less than the 5000 that the server sends.
    const HttpRequest failing[] = {
        {.url = server.Url("/broken")},
        {.url = server.Url("/long"), .maxReplyBytes = 4999},
        {.url = server.Url("/detour"), .maxReplyBytes = 4999},
        {.url = server.Url("/away")},
        {.url = server.Url("/circle")},
        {.url = leading.Url()},
        {.url = server.Url("/never"), .timeLimitSeconds = 0.1},
        {.url = server.Url("/missing"), .headers = {{"X", "a\r\nAuthorization: Bearer stolen"}}},
        {.url = "http://127.0.0.1:1/"},
        {.url = "file:///etc/passwd"},
        {.url = ""},
    };
    for (const HttpRequest& request : failing) {
        const HttpReply reply = Fetch(request);
        EXPECT_EQ(reply.status, 0) << request.url;
        EXPECT_EQ(reply.body, "") << request.url;
        EXPECT_NE(reply.error, "") << request.url;
        EXPECT_NE(reply.error, "never came") << request.url;
    }
    EXPECT_EQ(Fetch(failing[1]).error, "The reply is too long");
    EXPECT_EQ(Fetch(failing[2]).error, "The reply is too long") << "also where nobody reads it";
    EXPECT_FALSE(isNeighbourAsked) << "it may be a page of the player's own network";
}

TEST_F(HttpClientTest, ManyRequestsRunAtOnceAndReleasedOnesNeverAnswer) {
    std::atomic<int> asked = 0;
    std::atomic<bool> answering = false;
    // Every request is held here until the test sets the flag, so none can finish while the
    // running ones are counted.
    const TestServer server([&](int socket, const std::string&) {
        ++asked;
        while (!answering)
            usleep(100);
        TestServer::Write(socket, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });
    int answered = 0;
    int released = 0;
    std::vector<Pending<HttpReply>> given(10);
    for (Pending<HttpReply>& reply : given) {
        reply = http.Send({.url = server.Url()});
        reply.OnDone([&] { ++released; });
    }
    for (int count = 0; count < 30; ++count) {
        http.Send({.url = server.Url()}, [&](const HttpReply& reply) {
            ++answered;
            // The count goes up before the throw, so all 30 are counted although each callback
            // fails. The exception must end up in the log and not keep the other replies from
            // being delivered.
            if (reply.status == 200) throw std::runtime_error("a caller's fault");
        });
    }
    // Forty requests have been sent, the 10 kept and these 30, and 8 are expected to reach the
    // server while none is answered.
    EXPECT_TRUE(DeliverUntil([&] { return asked == 8; })) << "the others wait for those";
    EXPECT_EQ(answered, 0);
    // Released while the server still holds its answers, so no reply can have come before.
    given.clear();
    answering = true;
    EXPECT_TRUE(DeliverUntil([&] { return answered == 30; }));
    // One more round, so that a late reply to a released request would still show in the count.
    arrivals.Deliver();
    EXPECT_EQ(released, 0);
    EXPECT_TRUE(logger.Contains("a caller's fault"));
}

TEST_F(HttpClientTest, WhatWasPostedIsNotRepeatedWhenTheLineCloses) {
    std::atomic<int> asked = 0;
    const TestServer server([&](int socket, const std::string&) {
        // A connection after the first gets no answer. The first purchase makes the count 1 and
        // the second makes it 2, over the kept line or a new one; a repeat would make it 3.
        if (++asked > 1) return;
        TestServer::Write(socket, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        if (!server.ReadMessage(socket).empty()) ++asked;  // over the line that was kept
    });
    const HttpRequest purchase{.method = HttpMethod::POST, .url = server.Url(), .body = "{}"};
    EXPECT_EQ(Fetch(purchase).status, 200);
    EXPECT_EQ(Fetch(purchase).status, 0);
    EXPECT_EQ(asked, 2);
}

TEST_F(HttpClientTest, AStreamArrivesInPartsUntilItIsReleased) {
    // The server sends an event only after the one before it has been taken: event 0 goes out at
    // once, and event 1 waits until its arrival has raised this to 2. A client that saved up the
    // stream until its end would get no further than the first.
    std::atomic<int> wanted = 1;
    const TestServer server([&](int socket, const std::string&) {
        TestServer::Write(socket, "HTTP/1.1 200 OK\r\n\r\n");
        for (int sent = 0; sent < 3; ++sent) {
            while (sent >= wanted)
                usleep(100);
            TestServer::Write(socket, "event " + std::to_string(sent) + "\n");
        }
        server.WaitForEnd();
    });
    std::string stream;
    const auto take = [&](std::string_view part) {
        stream += part;
        ++wanted;
    };
    // Each event is 8 bytes and the three make 24, so the limit of 10 must not be applied to the
    // sum of the parts. The reply is declared last and so released first, while the string and the
    // server it uses still exist.
    Pending<HttpReply> reply = http.Send({.url = server.Url(), .maxReplyBytes = 10, .onPart = take});
    EXPECT_TRUE(DeliverUntil([&] { return stream == "event 0\nevent 1\nevent 2\n"; })) << stream;
    EXPECT_FALSE(reply.Done());
}

TEST_F(HttpClientTest, AServerThatNobodyVouchesForIsNotAsked) {
    const TlsServer server;
    const HttpReply reply = Fetch({.url = "https://localhost:" + std::to_string(server.Port())});
    EXPECT_EQ(reply.status, 0);
    EXPECT_NE(reply.error.find("certificate"), std::string::npos) << reply.error;
    // The certificate has to be refused before the request is sent, not after.
    EXPECT_FALSE(server.WasAsked());
}

}  // namespace
}  // namespace zandrel
