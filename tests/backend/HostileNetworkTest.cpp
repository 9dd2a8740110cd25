#include <algorithm>
#include <arpa/inet.h>
#include <atomic>
#include <chrono>
#include <deque>
#include <enet/enet.h>
#include <functional>
#include <gtest/gtest.h>
#include <list>
#include <optional>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "Relay.h"
#include "Sanitizer.h"
#include "TestPlayer.h"
#include "backend/Backend.h"
#include "core/Clock.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "system/MemoryUse.h"
#include "system/OpenFiles.h"

namespace zandrel {
namespace {

using namespace std::chrono_literals;
using Moment = std::chrono::steady_clock;

constexpr const char* STRANGER = "127.0.0.2";  // no other program of this machine comes from there
constexpr const char* FRIEND = "127.0.0.200";

/// A machine can have any number of them.
std::string AddressOfStranger(int number) {
    return "127.0.1." + std::to_string(number + 1);
}

std::uint16_t PortOf(const Json& room) {
    const std::string place = room["address"];
    return static_cast<std::uint16_t>(std::stoi(place.substr(place.find(':') + 1)));
}

/// A connection from another address, over which anything can be sent.
class Line {
public:
    explicit Line(const std::string& backend, const std::string& from = STRANGER)
        : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        sockaddr_in own{};
        own.sin_family = AF_INET;
        inet_pton(AF_INET, from.c_str(), &own.sin_addr);
        bind(socket, reinterpret_cast<sockaddr*>(&own), sizeof own);
        sockaddr_in other{};
        other.sin_family = AF_INET;
        other.sin_port = htons(static_cast<std::uint16_t>(std::stoi(backend.substr(backend.rfind(':') + 1))));
        other.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        isOpen = connect(socket, reinterpret_cast<sockaddr*>(&other), sizeof other) == 0;
    }
    ~Line() { close(socket); }
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    /// False once the backend has hung up, or takes nothing for a second.
    bool Send(std::string_view bytes) {
        while (isOpen && !bytes.empty()) {
            pollfd ready{socket, POLLOUT, 0};
            const bool canSend = poll(&ready, 1, 1000) > 0 && (ready.revents & (POLLERR | POLLHUP)) == 0;
            const ssize_t sent = canSend ? send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
            isOpen = sent > 0;
            if (isOpen) bytes.remove_prefix(static_cast<std::size_t>(sent));
        }
        return isOpen;
    }
    /// All that comes within that time or until the backend hangs up.
    std::string Read(std::chrono::milliseconds longest = 2s) {
        std::string answer;
        const auto end = Moment::now() + longest;
        char bytes[65536];
        while (Moment::now() < end) {
            pollfd ready{socket, POLLIN, 0};
            if (poll(&ready, 1, 20) <= 0) continue;
            const ssize_t come = recv(socket, bytes, sizeof bytes, MSG_DONTWAIT);
            if (come <= 0) break;
            answer.append(bytes, static_cast<std::size_t>(come));
        }
        return answer;
    }

private:
    const int socket;
    bool isOpen = false;
};

/// What no client says. Its events are numbered on.
std::vector<std::uint8_t> FalseUpdate(int numEvents, std::uint32_t& lastEvent) {
    ClientUpdate update;
    for (int number = 0; number < numEvents; ++number) {
        UpdateEvent event = UseAbilityEvent{.abilityType = AbilityType::BULLET_FIRE, .metaLevel = 200};
        if (number % 2 == 0) event = InventoryUpdateEvent{};
        event.eventID = ++lastEvent;
        update.updateEvents.push_back(event);
    }
    std::vector<std::uint8_t> bytes(static_cast<std::size_t>(update.CalculateSize(GAME_VERSION)));
    ByteBuffer buffer = ByteBuffer::Wrap(bytes);
    update.WriteTo(buffer, GAME_VERSION);
    return bytes;
}

/// One message of a WebSocket client, of more than 125 bytes and less than 64 KB.
std::string Framed(std::string_view message) {
    std::string frame = "\x82\xFE";  // binary, whole, masked
    frame += static_cast<char>(message.size() >> 8U);
    frame += static_cast<char>(message.size());
    frame += std::string(4, '\0');  // the mask
    return frame.append(message);
}

/// A backend as friends use it.
struct RunningBackend : BackendCaller {
    RunningBackend() {
        address = backend.Address();
        stepping = std::thread([this] {
            while (!isOver) {
                backend.Step();
                std::this_thread::sleep_for(5ms);
            }
        });
    }
    ~RunningBackend() {
        isOver = true;
        stepping.join();
    }

    const SystemClock clock;
    Backend backend{{.resources = content, .port = 0, .takesFreePorts = true, .isForNetwork = true}, clock, logger};
    std::atomic<bool> isOver = false;
    std::thread stepping;
};

/// One of them plays a match there.
class HostileNetworkTest : public testing::Test, public RunningBackend {
protected:
    static void SetUpTestSuite() { AllowManyOpenFiles(); }

    HostileNetworkTest() {
        friendOfHost.wish.roomID = "us004711";
        friendOfHost.wish.properties.bots = true;
        friendOfHost.AskForRoom("CreateRoom");
        friendOfHost.AskForRoom();
        friendOfHost.Join();
        friendOfHost.wishToStart = true;
        heard = friendOfHost.udp.Received.Subscribe([this](auto) {
            const auto now = Moment::now();
            const auto gap = std::chrono::duration<double, std::milli>(now - std::exchange(lastUpdate, now)).count();
            if (gap > longestGap) longestGap = gap;
        });
        playing = std::thread([this] {
            while (!hasLeft) {
                friendOfHost.udp.Poll();
                if (friendOfHost.state == NetworkGameState::PLAYING) isPlaying = true;
                std::this_thread::sleep_for(2ms);
            }
        });
    }
    ~HostileNetworkTest() override {
        hasLeft = true;
        playing.join();
    }

    /// The others play on as if nothing happened. A machine that is busy with other things gets three chances.
    void Withstands(const std::string& name, const std::function<void()>& attack, long mostMegabytes = 100) {
        ASSERT_TRUE(WaitUntil([this] { return isPlaying.load(); }, [] {}));
        double gap = 0;
        for (int attempt = 0; attempt < 3; ++attempt) {
            const long before = ResidentKilobytes();
            std::this_thread::sleep_for(100ms);
            longestGap = 0;
            std::atomic<long> most = 0;
            std::atomic<bool> isDone = false;
            std::thread watching([&] {
                while (!isDone) {
                    most = std::max(most.load(), ResidentKilobytes());
                    std::this_thread::sleep_for(5ms);
                }
            });
            attack();
            std::this_thread::sleep_for(300ms);
            isDone = true;
            watching.join();
            gap = longestGap;
            const long megabytes = (most - before) / 1024;
            EXPECT_TRUE(KEEPS_FREED_MEMORY || megabytes < mostMegabytes) << name << " took " << megabytes << " MB";
            RecordProperty(name + ", ms between updates", std::to_string(gap));
            RecordProperty(name + ", MB", std::to_string(megabytes));
            if (gap <= 250) return;
        }
        EXPECT_LE(gap, 250) << name;
    }

    /// An answer to somebody at this address; without one the status is 0.
    Json Ask(const std::string& from, const std::string& path, const Json& body, const std::string& token = "") {
        const std::string text = body.dump();
        Line line(address, from);
        line.Send(
            Head("POST", path,
                 "Authorization: Bearer " + token + "\r\nContent-Length: " + std::to_string(text.size()) + "\r\n") +
            text);
        const std::string answer = line.Read(20s);
        const std::size_t end = answer.find("\r\n\r\n");
        if (end == std::string::npos) return {{"status", 0}};
        Json reply = Json::parse(answer.substr(end + 4));
        reply["status"] = std::stoi(answer.substr(answer.find(' ')));
        return reply;
    }

    /// The line of a stranger who plays a match, for whatever they send.
    std::unique_ptr<Line> JoinOverWebSocket() {
        TestPlayer guest(*this);
        guest.AskForRoom();
        auto line = std::make_unique<Line>(guest.room["address"]);
        const auto hears = [&](const char* words) {
            std::string answer;
            return WaitUntil([&] { return answer.find(words) != std::string::npos; },
                             [&] { answer += line->Read(10ms); });
        };
        line->Send(
            "GET / HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
            "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n");
        EXPECT_TRUE(hears("101 Switching Protocols"));
        line->Send(Framed(guest.RequestToJoin()));
        EXPECT_TRUE(hears("playerID"));
        std::this_thread::sleep_for(25ms);  // 40 a second may come from one address
        return line;
    }

    struct Visitor {
        std::string address;
        std::string token;
        std::string refreshToken;
        std::string uid;
    };
    /// A guest who may chat.
    Visitor SignInFrom(const std::string& from, const std::string& name = "") {
        const Json session = Ask(from, "/auth/signInAnonymously", Json::object());
        Visitor visitor{from, session["idToken"], session["refreshToken"], session["user"]["userID"]};
        const Json details = name.empty() ? Json{{"age", 30}} : Json{{"age", 30}, {"userName", name}};
        Ask(from, "/GameFunction/SaveUserData", {{"data", details}}, visitor.token);
        return visitor;
    }
    /// The id of the new team.
    std::string FormTeam(const std::vector<Visitor>& members) {
        std::string code;
        std::string id;
        for (const Visitor& member : members) {
            const Json data{{"allianceType", 0},
                            {"allianceName", code},
                            {"memberInformation", Json::object()},
                            {"lobby", Json::object()}};
            const std::string function = code.empty() ? "AllianceCreate" : "AllianceJoin";
            const Json team = Ask(member.address, "/GameFunction/" + function, {{"data", data}}, member.token);
            const Json& document = team["result"]["data"]["allianceDoc"];
            code = document["allianceName"];
            id = document["allianceId"];
        }
        return id;
    }

    /// A friend signs in, chats and wants to play again and again while a stranger does this; then it is told to end.
    /// Each of them waits less than half a second, or than so many.
    Visitor LetsFriendsIn(const std::string& name, const std::function<void(const std::atomic<bool>& isOver)>& attack,
                          double mostSeconds = 0.5) {
        const Visitor visitor = SignInFrom(FRIEND, "Frida" + std::to_string(++numVisitors));
        const std::string chat = "chat/Team/" + FormTeam({visitor});
        std::atomic<bool> isOver = false;
        std::jthread attacking([&] { attack(isOver); });
        std::this_thread::sleep_for(1s);
        const struct {
            const char* name;
            std::string path;
            Json body;
        } wishes[] = {
            {"sign-in", "/auth/refresh", {{"refreshToken", visitor.refreshToken}}},
            {"chat", "/database/push", {{"path", chat}, {"value", {{"message", "Hi"}, {"messageType", "Text"}}}}},
            {"Play",
             "/Function/FindRoom",
             {{"appVersion", GAME_VERSION}, {"properties", {{"mode", 1}, {"teamSize", 1}}}}},
        };
        for (const auto& [wish, path, body] : wishes) {
            std::vector<double> seconds;
            for (int time = 0; time < 5; ++time) {
                const auto start = Moment::now();
                const Json reply = Ask(FRIEND, path, body, visitor.token);
                seconds.push_back(std::chrono::duration<double>(Moment::now() - start).count());
                EXPECT_EQ(reply["status"], 200) << name << ", " << wish << reply;
                std::this_thread::sleep_for(100ms);
            }
            std::ranges::sort(seconds);
            RecordProperty(name + ", s until " + wish,
                           std::to_string(seconds[2]) + " to " + std::to_string(seconds[4]));
            EXPECT_LT(seconds[2], mostSeconds) << name << ", " << wish;  // a busy machine may take longer once
        }
        isOver = true;
        return visitor;
    }

    using Knocker = std::unique_ptr<ENetHost, decltype(&enet_host_destroy)>;
    /// Strangers ask the game server for a connection.
    std::vector<Knocker> Knock(int numStrangers, int numAddresses) const {
        std::vector<Knocker> knockers;
        ENetAddress other{};
        enet_address_set_host_ip(&other, "127.0.0.1");
        other.port = PortOf(friendOfHost.room);
        for (int number = 0; number < numStrangers; ++number) {
            ENetAddress own{};
            enet_address_set_host_ip(&own, AddressOfStranger(number % numAddresses).c_str());
            Knocker& knocker = knockers.emplace_back(enet_host_create(&own, 1, 1, 0, 0), &enet_host_destroy);
            enet_host_connect(knocker.get(), &other, 1, 0);
            enet_host_flush(knocker.get());
        }
        return knockers;
    }
    /// Whom the server answers says so, and nothing more.
    static void ComeIn(const std::vector<Knocker>& knockers) {
        for (const auto end = Moment::now() + 50ms; Moment::now() < end;) {
            for (const Knocker& knocker : knockers) {
                ENetEvent event{};
                const bool isIn = knocker->connectedPeers > 0;
                if (!isIn && enet_host_service(knocker.get(), &event, 0) > 0) enet_host_flush(knocker.get());
            }
        }
    }
    void LetsInOneMore() {
        TestPlayer late(*this);
        late.AskForRoom();
        late.Join();
        EXPECT_TRUE(WaitUntil([&] { return late.numUpdates > 0; }, [&] { late.udp.Poll(); }));
    }

    /// Plays from another address.
    struct Guest : TestPlayer {
        Guest(BackendCaller& caller, const std::string& from, int appVersion) : TestPlayer(caller) {
            wish.appVersion = appVersion;
            AskForRoom();
            relay.emplace(PortOf(room), from);
            room["address"] = "localhost:" + std::to_string(relay->Port());
            Join();
        }
        bool IsOut() const { return isGone || (response && !response->error.empty()); }

        std::optional<Relay> relay;
    };
    using Crowd = std::list<Guest>;
    template <class Condition>
    static bool PlayUntil(Crowd& crowd, Condition condition) {
        return WaitUntil([&] { return std::ranges::all_of(crowd, condition); },
                         [&] {
                             for (Guest& guest : crowd) {
                                 guest.relay->Poll();
                                 guest.udp.Poll();
                             }
                         });
    }
    /// They come at the same moment. Gives how many of them are refused.
    std::size_t Bring(Crowd& crowd, int numGuests, const std::string& from, bool areAlone) {
        for (int number = 0; number < numGuests; ++number)
            crowd.emplace_back(*this, from, areAlone ? ++numAlone : GAME_VERSION);  // others find another match
        EXPECT_TRUE(PlayUntil(crowd, [](const Guest& guest) { return guest.IsOut() || guest.numUpdates > 0; }));
        return crowd.remove_if(std::mem_fn(&Guest::IsOut));
    }

    std::string Head(const std::string& method, const std::string& path, const std::string& headers) const {
        return method + " " + path + " HTTP/1.1\r\nHost: localhost\r\nContent-Type: application/json\r\n" + headers +
               "\r\n";
    }

    int numVisitors = 0;
    int numAlone = 0;
    TestPlayer friendOfHost{*this};
    std::atomic<bool> hasLeft = false;
    std::atomic<bool> isPlaying = false;
    std::atomic<double> longestGap = 0;
    Moment::time_point lastUpdate = Moment::now();
    Subscription heard;
    std::thread playing;
};

TEST_F(HostileNetworkTest, ARequestStaysSmall) {
    const std::string filler(1U << 20U, 'x');
    const struct {
        const char* name;
        std::string head;
        std::string repeated;
    } cases[] = {
        {"chunks", Head("POST", "/auth/signInAnonymously", "Transfer-Encoding: chunked\r\n"),
         "100000\r\n" + filler + "\r\n"},
        {"no length", Head("POST", "/auth/signInAnonymously", ""), filler},
        {"too long", Head("POST", "/auth/signInAnonymously", "Content-Length: 2000000000\r\n"), filler},
        {"endless headers", "GET /health HTTP/1.1\r\n", "X: " + std::string(4000, 'x') + "\r\n"},
        {"endless first line", "GET /", filler},
    };
    for (const auto& [name, head, repeated] : cases) {
        Withstands(name, [&, &head = head, &repeated = repeated] {
            Line line(address);
            line.Send(head);
            for (std::size_t sent = 0; sent < (600U << 20U) && line.Send(repeated);)
                sent += repeated.size();
        });
    }
}

TEST_F(HostileNetworkTest, NoRequestIsLargerThanItLooks) {
    std::string ranges = "Range: bytes=0-";
    for (int number = 0; number < 1000; ++number)
        ranges += ",0-";
    const std::string get = Head("GET", "/content/release/configuration.bytes", ranges + "\r\n");
    const std::string packed =
        Head("POST", "/auth/signInAnonymously", "Content-Encoding: gzip\r\nContent-Length: 2\r\n") + "{}";
    Withstands("ranges", [&] {
        for (const std::string& request : {get, packed}) {
            Line line(address);
            line.Send(request);
            const std::string answer = line.Read();
            EXPECT_TRUE(answer.starts_with("HTTP/1.1 403")) << answer.substr(0, 100);
            EXPECT_LT(answer.size(), 200'000U);
        }
    });
}

TEST_F(HostileNetworkTest, LongHeadsKeepNoMemory) {
    constexpr long WHILE_ALL_ARE_READ = 300;  // megabytes
    constexpr long AFTERWARDS = 60;
    const long before = ResidentKilobytes();
    const std::string heads[] = {Head("POST", "/" + std::string(8000, 'x'), "Content-Length: 0\r\n"),
                                 Head("GET", "/health", "Range: bytes=" + std::string(8000, '1') + "-\r\n")};
    for (const std::string& head : heads) {
        const auto attack = [&] {
            std::vector<std::unique_ptr<Line>> lines;  // each has a thread by the time it asks
            for (int number = 0; number < 45; ++number)
                lines.push_back(std::make_unique<Line>(address));
            std::this_thread::sleep_for(300ms);
            for (const auto& line : lines)
                line->Send(head);
            for (const auto& line : lines)
                EXPECT_TRUE(line->Read().starts_with("HTTP/1.1 4"));
        };
        Withstands(head.substr(0, 3), attack, WHILE_ALL_ARE_READ);
        const auto isGivenBack = [&] { return ResidentKilobytes() - before < AFTERWARDS * 1024; };
        EXPECT_TRUE(KEEPS_FREED_MEMORY || WaitUntil(isGivenBack, [] {}))
            << "keeps " << (ResidentKilobytes() - before) / 1024 << " MB";
    }
}

TEST_F(HostileNetworkTest, LargeRequestsTakeNeitherMemoryNorCores) {
    std::string values = R"({"data":{"a":[)";
    while (values.size() < 250'000)
        values += R"({"a":{}},)";
    values.back() = ']';
    values += "}}";
    const std::string request =
        Head("POST", "/GameFunction/LoadUserData", "Content-Length: " + std::to_string(values.size()) + "\r\n") +
        values;
    Withstands("large requests", [&] {
        std::atomic<int> numAnswers = 0;
        const auto end = Moment::now() + 2s;
        std::vector<std::jthread> callers;
        for (int number = 0; number < 40; ++number) {
            callers.emplace_back([&] {
                while (Moment::now() < end) {
                    Line line(address);
                    line.Send(request);
                    numAnswers += line.Read().empty() ? 0 : 1;
                }
            });
        }
        callers.clear();
        EXPECT_GT(numAnswers, 40);
    });
}

TEST_F(HostileNetworkTest, SlowCallersKeepNobodyWaiting) {
    Withstands("slow callers", [&] {
        std::vector<std::unique_ptr<Line>> lines;
        for (int number = 0; number < 700; ++number) {
            lines.push_back(std::make_unique<Line>(address));
            lines.back()->Send("G");
        }
        const auto start = Moment::now();
        EXPECT_EQ(Post("/auth/signInAnonymously", Json::object())["status"], 200);
        EXPECT_LT(Moment::now() - start, 1s);
        int numHeard = 0;
        for (const auto& line : lines)
            numHeard += line->Send("E") ? 1 : 0;
        EXPECT_LE(numHeard, 200) << "of one address, and most of them wait";
        std::this_thread::sleep_for(5s);
        for (const auto& line : lines) {
            line->Send("T");
            EXPECT_FALSE(line->Send(" ")) << "a request has five seconds";
        }
    });
}

TEST_F(HostileNetworkTest, NobodyIsKeptOutByKnocking) {
    for (const int numAddresses : {1, 6}) {
        Withstands("knocks from " + std::to_string(numAddresses), [&] {
            const std::vector<Knocker> knockers = Knock(600, numAddresses);  // and they never answer
            std::this_thread::sleep_for(200ms);
            LetsInOneMore();
        });
    }
}

TEST_F(HostileNetworkTest, NobodyIsKeptOutByWhoComesInAndFallsSilent) {
    for (const int numAddresses : {6, 40}) {  // most are sent away at once, or hardly anybody
        Withstands("silent ones from " + std::to_string(numAddresses), [&] {
            std::vector<std::vector<Knocker>> silent;
            for (int group = 0; group < 10; ++group)
                ComeIn(silent.emplace_back(Knock(60, numAddresses)));
            LetsInOneMore();
        });
    }
}

TEST_F(HostileNetworkTest, FalseUpdatesSlowNobodyDown) {
    TestPlayer cheat(*this);
    cheat.wish.roomID = "us004711";
    cheat.AskForRoom();
    cheat.Join(Transport::WEB);
    ASSERT_TRUE(WaitUntil([&] { return cheat.numUpdates > 0; }, [&] { cheat.web.Poll(); }));
    const std::size_t logged = logger.Text().size();
    std::uint32_t lastEvent = 0;
    for (const int numEvents : {50, 2000}) {
        Withstands(std::to_string(numEvents) + " events", [&] {
            for (int step = 0; step < 200; ++step) {
                cheat.web.Send(FalseUpdate(numEvents, lastEvent));
                cheat.web.Poll();
                std::this_thread::sleep_for(10ms);
            }
        });
    }
    EXPECT_LT(logger.Text().size() - logged, 20'000U);
}

TEST_F(HostileNetworkTest, LongUpdatesOfManyGuestsMakeNoMatchJerk) {
    std::uint32_t lastEvent = 0;
    const std::vector<std::uint8_t> update = FalseUpdate(2000, lastEvent);
    const std::string message = Framed({reinterpret_cast<const char*>(update.data()), update.size()});
    Withstands("long updates", [&] {
        std::vector<std::unique_ptr<Line>> guests;
        for (int number = 0; number < 36; ++number)
            guests.push_back(JoinOverWebSocket());
        const auto end = Moment::now() + 2s;
        std::vector<std::jthread> senders;
        for (const auto& guest : guests) {
            senders.emplace_back([&] {
                while (Moment::now() < end && guest->Send(message))
                    std::this_thread::sleep_for(10ms);
            });
        }
    });
}

TEST_F(HostileNetworkTest, WhoOpensMatchesAndLeavesThemTakesLittleMemory) {
    TestPlayer guest(*this);
    Withstands("deserted matches", [&] {
        for (int number = 0; number < 80; ++number) {
            guest.wish.appVersion = number;  // others are not let into the same match
            guest.AskForRoom();
            guest.Join();
            ASSERT_TRUE(WaitUntil([&] { return guest.numUpdates > 0; }, [&] { guest.udp.Poll(); }));
            guest.udp.Disconnect();
        }
    });
}

TEST_F(HostileNetworkTest, HoweverManyMatchesStrangersBeginFriendsBeginTheirsAndNoneEnds) {
    Crowd crowd;
    std::size_t numRefused = 0;
    for (int address = 0; address < 5; ++address)
        numRefused += Bring(crowd, 39, AddressOfStranger(address), true);
    EXPECT_GT(numRefused, 0U);
    EXPECT_EQ(Bring(crowd, 6, FRIEND, true), 0U);
    for (Guest& guest : crowd)
        guest.numUpdates = 0;
    EXPECT_TRUE(PlayUntil(crowd, [](const Guest& guest) { return guest.numUpdates > 20; }));
    EXPECT_FALSE(friendOfHost.isGone);
}

TEST_F(HostileNetworkTest, HoweverManyPlayFromFewAddressesFriendsFindAPlace) {
    Crowd crowd;
    for (int address = 0; address < 13; ++address)
        Bring(crowd, 39, AddressOfStranger(address), false);
    EXPECT_EQ(Bring(crowd, 6, FRIEND, false), 0U);
}

TEST_F(HostileNetworkTest, ListenersStopNoMatch) {
    struct Account {
        std::string token;
        std::string uid;
    };
    std::vector<Account> accounts;
    std::vector<std::unique_ptr<Line>> streams;
    for (int number = 0; number < 4; ++number) {
        const Json session = Post("/auth/signInAnonymously", Json::object());
        accounts.push_back({session["idToken"], session["user"]["userID"]});
        for (int client = 0; client < 4; ++client) {
            streams.push_back(std::make_unique<Line>(address));
            streams.back()->Send(Head("GET", "/database/events?client=" + std::to_string(client),
                                      "Authorization: Bearer " + accounts.back().token + "\r\n"));
            EXPECT_NE(streams.back()->Read(100ms).find("ready"), std::string::npos);
        }
    }
    const auto post = [&](const std::string& path, const Json& body, const std::string& token) {
        Line line(address);
        const std::string text = body.dump();
        line.Send(
            Head("POST", path,
                 "Authorization: Bearer " + token + "\r\nContent-Length: " + std::to_string(text.size()) + "\r\n") +
            text);
        return line.Read();
    };
    Json known = Json::array();
    for (int number = 0; number < 500; ++number)
        known.push_back(std::string(480, 'k') + std::to_string(number));
    Withstands("listeners", [&] {
        for (int id = 0; id < 300; ++id) {
            for (const Account& account : accounts) {
                const Json body{{"client", std::to_string(id % 4)},
                                {"id", id},
                                {"path", "chat/Team/" + std::to_string(id)},
                                {"kind", "children"},
                                {"limit", 500},
                                {"known", known}};
                post("/database/listen", body, account.token);
            }
        }
    });
    Withstands("writes", [&] {
        Json children = Json::object();
        for (int number = 0; number < 200; ++number)
            children[std::to_string(number)] = nullptr;
        for (int round = 0; round < 50; ++round) {
            for (const Account& account : accounts)
                post("/database/update", {{"path", "messages/" + account.uid}, {"children", children}}, account.token);
        }
    });
}

TEST_F(HostileNetworkTest, ListenersLetFriendsIn) {
    std::vector<Visitor> guests;
    for (int number = 0; number < 4; ++number)
        guests.push_back(SignInFrom(STRANGER, "Guest" + std::string(1, static_cast<char>('A' + number))));
    const std::string chat = "chat/Team/" + FormTeam(guests);
    std::vector<std::unique_ptr<Line>> streams;
    for (const Visitor& guest : guests) {
        for (int client = 0; client < 4; ++client) {
            streams.push_back(std::make_unique<Line>(address));
            streams.back()->Send(Head("GET", "/database/events?client=" + std::to_string(client),
                                      "Authorization: Bearer " + guest.token + "\r\n"));
            EXPECT_NE(streams.back()->Read(100ms).find("ready"), std::string::npos);
        }
    }
    LetsFriendsIn("listeners", [&](const std::atomic<bool>& isOver) {
        for (int id = 0; id < 300 && !isOver; ++id) {
            for (const Visitor& guest : guests) {
                const Json question{{"client", std::to_string(id % 4)},
                                    {"id", id},
                                    {"path", chat},
                                    {"kind", id % 8 < 4 ? "value" : "children"},
                                    {"limit", 500}};
                Ask(STRANGER, "/database/listen", question, guest.token);
            }
        }
        const Json words{{"message", "hi"}, {"messageType", "Text"}};
        while (!isOver) {
            for (const Visitor& guest : guests)
                Ask(STRANGER, "/database/push", {{"path", chat}, {"value", words}}, guest.token);
        }
    });
}

TEST_F(HostileNetworkTest, AFullInboxIsReadAtOnce) {
    constexpr int FRIENDS = 18;
    const Visitor reader = SignInFrom(STRANGER, "Reader");
    const auto call = [&](const Visitor& guest, const char* function, Json data) {
        data["allianceType"] = 1;
        return Ask(STRANGER, std::string("/GameFunction/") + function, {{"data", data}}, guest.token);
    };
    std::vector<Visitor> friends;
    for (int number = 0; number < FRIENDS; ++number) {
        friends.push_back(SignInFrom(STRANGER, "Friend" + std::string(1, static_cast<char>('A' + number))));
        Json flags = Json::array();
        for (int flag = 0; flag < 500; ++flag)
            flags.push_back(std::to_string(flag) + std::string(60, 'x'));
        call(friends.back(), "SaveUserData", {{"flags", flags}, {"newTags", flags}, {"mutedPlayerIds", flags}});
        call(friends.back(), "AllianceInvite", {{"playerName", "Reader"}});
        call(reader, "FriendsAdd", {{"friendPlayerId", friends.back().uid}});
    }
    for (int round = 0; round < 200 / FRIENDS; ++round) {
        for (const Visitor& one : friends) {
            call(one, "FriendsRemove", {{"friendPlayerId", reader.uid}});
            call(one, "AllianceInvite", {{"playerName", "Reader"}});
            call(reader, "FriendsAdd", {{"friendPlayerId", one.uid}});
        }
    }
    Line stream(address);
    stream.Send(Head("GET", "/database/events?client=1", "Authorization: Bearer " + reader.token + "\r\n"));
    EXPECT_NE(stream.Read(100ms).find("ready"), std::string::npos);
    const Json question{{"client", "1"}, {"id", 1}, {"path", "messages/" + reader.uid}, {"kind", "value"}};
    const auto start = Moment::now();
    EXPECT_EQ(Ask(STRANGER, "/database/listen", question, reader.token)["status"], 200);
    const std::chrono::duration<double> seconds = Moment::now() - start;
    RecordProperty("s until the inbox is read", std::to_string(seconds.count()));
    EXPECT_LT(seconds.count(), 0.5);
}

TEST_F(HostileNetworkTest, WhoAsksForMuchLetsFriendsIn) {
    const struct {
        const char* name;
        int numAddresses;
        std::size_t numMuted;
    } cases[] = {{"guests who have muted one player 500 times", 4, 500}, {"readers of 240 addresses", 240, 0}};
    for (const auto& [name, numAddresses, numMuted] : cases) {
        std::vector<Visitor> guests;
        for (int number = 0; number < numAddresses; ++number) {
            guests.push_back(SignInFrom(AddressOfStranger(number)));
            const Json muted(numMuted, guests.front().uid);
            Ask(guests.back().address, "/GameFunction/SaveUserData", {{"data", {{"mutedPlayerIds", muted}}}},
                guests.back().token);
        }
        LetsFriendsIn(name, [&](const std::atomic<bool>& isOver) {
            std::atomic<std::size_t> next = 0;
            std::vector<std::jthread> callers;
            for (int caller = 0; caller < 16; ++caller) {
                callers.emplace_back([&] {
                    while (!isOver) {
                        const Visitor& guest = guests[next++ % guests.size()];
                        Ask(guest.address, "/GameFunction/LoadUserData", {{"data", Json::object()}}, guest.token);
                    }
                });
            }
        });
    }
}

TEST_F(HostileNetworkTest, TeamsAndRoomsOfManyStrangersLetFriendsIn) {
    constexpr int ADDRESSES = 250;
    std::atomic<int> next = 0;
    const auto makeTeamsAndRooms = [&](const std::atomic<bool>& isOver) {
        while (!isOver) {
            const int number = next++;
            const Visitor guest = SignInFrom(AddressOfStranger(number % ADDRESSES));
            FormTeam({guest});
            const Json wish{{"appVersion", number}, {"properties", {{"mode", 1}, {"teamSize", 1}}}};
            Ask(guest.address, "/Function/FindRoom", wish, guest.token);
            Line(address, guest.address)
                .Send(Head("GET", "/database/events?client=1", "Authorization: Bearer " + guest.token + "\r\n"));
        }
    };
    const auto attack = [&](const std::atomic<bool>& isOver) {
        std::vector<std::jthread> callers;
        for (int caller = 0; caller < 16; ++caller)
            callers.emplace_back([&] { makeTeamsAndRooms(isOver); });
    };
    LetsFriendsIn("teams and rooms of 250 addresses", attack, 0.1);
    RecordProperty("teams", next);
}

TEST_F(HostileNetworkTest, TwentyFriendsBehindOneAddressPlayTogether) {
    struct Neighbour {
        Visitor visitor;
        std::unique_ptr<Line> news;
        std::unique_ptr<TestPlayer> player;
        std::unique_ptr<Relay> relay;
    };
    constexpr const char* CODE = "us004712";
    std::vector<Neighbour> friends(20);
    const auto ask = [&](Neighbour& one, const char* function) {
        one.player->room = Ask(STRANGER, std::string("/Function/") + function, Json::parse(ToJson(one.player->wish)),
                               one.visitor.token);
        return one.player->room["status"];
    };
    for (Neighbour& one : friends) {
        one.visitor = SignInFrom(STRANGER);
        one.news = std::make_unique<Line>(address);
        one.news->Send(Head("GET", "/database/events?client=1", "Authorization: Bearer " + one.visitor.token + "\r\n"));
        one.player = std::make_unique<TestPlayer>(*this);
        one.player->wish.roomID = CODE;
        one.player->wish.properties.privateRoom = true;
        if (&one == &friends.front()) ask(one, "CreateRoom");
        ASSERT_EQ(ask(one, "GetRoomData"), 200) << one.player->room;
        ASSERT_EQ(ask(one, "FindRoom"), 200) << one.player->room;
        one.relay = std::make_unique<Relay>(PortOf(one.player->room), STRANGER);
        one.player->room["address"] = "localhost:" + std::to_string(one.relay->Port());
    }
    for (Neighbour& one : friends) {
        EXPECT_NE(one.news->Read(20ms).find("ready"), std::string::npos) << "hears no news";
        one.player->Join();
    }
    // After a match all of them come home at the same moment.
    const std::string question = R"({"data":{}})";
    std::vector<std::unique_ptr<Line>> questions;
    for (int number = 0; number < 7; ++number) {
        for (const Neighbour& one : friends) {
            questions.push_back(std::make_unique<Line>(address));
            questions.back()->Send(Head("POST", "/GameFunction/LoadUserData",
                                        "Authorization: Bearer " + one.visitor.token +
                                            "\r\nContent-Length: " + std::to_string(question.size()) + "\r\n") +
                                   question);
        }
    }
    EXPECT_TRUE(
        std::ranges::all_of(questions, [](const auto& asked) { return asked->Read().starts_with("HTTP/1.1 200"); }));

    friends.front().player->wishToStart = true;
    const auto arePlaying = [&] {
        return std::ranges::all_of(friends, [](const Neighbour& one) {
            return one.player->numUpdates > 0 && one.player->state == NetworkGameState::PLAYING;
        });
    };
    EXPECT_TRUE(WaitUntil(arePlaying, [&] {
        for (Neighbour& one : friends) {
            one.relay->Poll();
            one.player->udp.Poll();
        }
    }));
}

TEST_F(HostileNetworkTest, FortyFriendsBehindOneAddressStartAtTheSameMoment) {
    const std::vector<Knocker> friends = Knock(40, 1);
    for (const auto end = Moment::now() + 500ms; Moment::now() < end;) {
        for (const Knocker& one : friends) {
            ENetEvent event{};
            enet_host_service(one.get(), &event, 0);
        }
    }
    EXPECT_TRUE(std::ranges::all_of(friends, [](const Knocker& one) { return one->connectedPeers == 1; }));
}

TEST_F(HostileNetworkTest, SignsOfLifeWaitForNoOtherRequests) {
    constexpr int ADDRESSES = 250;
    const Visitor visitor = SignInFrom(FRIEND);
    const std::string signedIn = "Authorization: Bearer " + visitor.token + "\r\n";
    Line news(address, FRIEND);
    news.Send(Head("GET", "/database/events?client=1", signedIn));
    EXPECT_NE(news.Read(100ms).find("ready"), std::string::npos);
    std::atomic<bool> isOver = false;
    std::vector<std::jthread> callers;
    for (int number = 0; number < ADDRESSES; ++number) {
        callers.emplace_back([&, number] {
            const Visitor guest = SignInFrom(AddressOfStranger(number));
            while (!isOver)
                Ask(guest.address, "/GameFunction/LoadUserData", {{"data", Json::object()}}, guest.token);
        });
    }
    std::this_thread::sleep_for(2s);
    double seconds = 100;
    for (int attempt = 0; attempt < 3; ++attempt) {  // a busy machine may take longer once
        const auto start = Moment::now();
        std::vector<std::unique_ptr<Line>> signs;  // as twenty friends behind one address give them
        for (int number = 0; number < 20; ++number) {
            signs.push_back(std::make_unique<Line>(address, FRIEND));
            signs.back()->Send(Head("POST", "/database/here", signedIn + "Content-Length: 14\r\n") +
                               R"({"client":"1"})");
        }
        for (const auto& sign : signs)
            EXPECT_TRUE(sign->Read(20s).starts_with("HTTP/1.1 200"));
        seconds = std::min(seconds, std::chrono::duration<double>(Moment::now() - start).count());
    }
    isOver = true;
    RecordProperty("s until 20 signs of life are taken", std::to_string(seconds));
    EXPECT_LT(seconds, 0.5);
}

TEST_F(HostileNetworkTest, SlowCallersOfManyAddressesLetFriendsIn) {
    LetsFriendsIn("slow callers of 40 addresses", [&](const std::atomic<bool>& isOver) {
        std::deque<std::unique_ptr<Line>> lines;
        while (!isOver) {
            for (int number = 0; number < 40 && !isOver; ++number) {
                lines.push_back(std::make_unique<Line>(address, AddressOfStranger(number)));
                lines.back()->Send("G");
                if (lines.size() > 2000) lines.pop_front();
            }
        }
    });
}

TEST_F(HostileNetworkTest, AFriendWhoComesHomeFindsAPlaceAmongTheListeners) {
    const auto listen = [&](const Visitor& listener, int client) {
        auto line = std::make_unique<Line>(address, listener.address);
        line->Send(Head("GET", "/database/events?client=" + std::to_string(client),
                        "Authorization: Bearer " + listener.token + "\r\n"));
        return line;
    };
    std::vector<std::unique_ptr<Line>> lines;
    const Visitor visitor = LetsFriendsIn("streams of 40 addresses", [&](const std::atomic<bool>& isOver) {
        for (int number = 0; number < 40 && !isOver; ++number) {
            for (int account = 0; account < 4; ++account) {
                const Json session = Ask(AddressOfStranger(number), "/auth/signInAnonymously", Json::object());
                const Visitor guest{AddressOfStranger(number), session["idToken"], "", ""};
                for (int client = 0; client < 4; ++client)
                    lines.push_back(listen(guest, client));
            }
        }
    });
    EXPECT_NE(listen(visitor, 0)->Read(500ms).find("ready"), std::string::npos);
}

TEST_F(HostileNetworkTest, NobodyFillsTheLogOrWritesOverIt) {
    const Visitor guest = SignInFrom(STRANGER);
    const std::string function = "/GameFunction/%1B%5B2J%C2%9B2J" + std::string(8000, 'x');
    const std::size_t before = logger.Text().size();
    for (int time = 0; time < 50; ++time)
        EXPECT_EQ(Ask(STRANGER, function, {{"data", Json::object()}}, guest.token)["status"], 200);
    const std::string written = logger.Text().substr(before);
    EXPECT_LT(written.size(), 20'000U);
    EXPECT_EQ(written.find_first_of("\x1B\xC2"), std::string::npos);
}

}  // namespace
}  // namespace zandrel
