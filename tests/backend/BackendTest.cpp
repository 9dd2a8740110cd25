/*
 * Starts backends in the test process and checks them mostly from outside, by HTTP requests to
 * whatever address they report. Backends given the same temporary folder find each other through
 * it, which is how the tests of sharing and taking over are set up. Replies and stream parts come
 * in through an Arrivals queue, so a test that waits for one has to keep calling Deliver; Asker
 * wraps this for plain requests. The last tests prepare the stored tables first, as damaged, old,
 * unwritable or too new, and then look at what opening them reports.
 */
#include <array>
#include <cerrno>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sqlite3.h>
#include <sys/socket.h>
#include <unistd.h>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "TestOffice.h"
#include "WaitUntil.h"
#include "backend/LocalBackend.h"
#include "backend/Request.h"
#include "backend/Store.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

// With port 0 and free ports allowed no test relies on a fixed port, so each one reads the real
// one back through Address().
BackendSettings SettingsFor(const std::filesystem::path& folder) {
    return {.folder = folder,
            .resources = std::filesystem::path(BUILD_FOLDER) / "data/Resources",
            .port = 0,
            .takesFreePorts = true};
}

// Turns the asynchronous client into a blocking call. The members are declared in the order they
// depend on each other: http refers to arrivals and arrivals to logger, so destruction in reverse
// order takes the client down first.
struct Asker {
    HttpReply Send(HttpRequest request) {
        std::optional<HttpReply> answer;
        http.Send(std::move(request), [&](const HttpReply& reply) { answer = reply; });
        WaitUntil([&] { return answer.has_value(); }, [&] { arrivals.Deliver(); });
        // If no reply came before WaitUntil gave up, this throws std::bad_optional_access, which
        // fails the test instead of returning an empty reply.
        return answer.value();
    }

    SharedRecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
};

// Every POST that should succeed carries this, since the same sign-in sent as text/plain is
// answered with 403.
const std::pair<std::string, std::string> JSON_BODY{"Content-Type", "application/json"};

TEST(BackendTest, OneServesAllOnThisMachine) {
    const TemporaryFolder folder;
    const SystemClock clock;
    SharedRecordingLogger logger;
    // Held by pointer so that it can be ended in the middle of the test, while second lives on.
    auto first = std::make_unique<LocalBackend>(SettingsFor(folder.Path()), clock, logger);
    LocalBackend second(SettingsFor(folder.Path()), clock, logger);
    EXPECT_TRUE(first->IsOwn());
    EXPECT_FALSE(second.IsOwn());
    EXPECT_EQ(first->Address(), second.Address());
    // Once the owner is gone, the next LocalBackend on this folder becomes the owner, although
    // second still exists and had only joined.
    first.reset();
    EXPECT_TRUE(LocalBackend(SettingsFor(folder.Path()), clock, logger).IsOwn()) << "whoever comes next takes over";
}

TEST(BackendTest, AGameFindsItOnAThread) {
    const TemporaryFolder folder;
    SharedRecordingLogger logger;
    const BackendThread backend(SettingsFor(folder.Path()), logger);
    // Nothing has to be delivered here: the state leaves LOOKING without any help from this
    // thread, so the second function is empty.
    ASSERT_TRUE(WaitUntil([&] { return backend.GetState() != BackendThread::State::LOOKING; }, [] {}));
    Asker asker;
    const HttpReply reply = asker.Send({.method = HttpMethod::POST,
                                        .url = backend.Address() + "/auth/signInAnonymously",
                                        .headers = {JSON_BODY},
                                        .body = "{}"});
    EXPECT_EQ(reply.status, 200) << reply.error;
    EXPECT_EQ(asker.Send({.url = backend.Address() + "/content/any/configuration.bytes?time=1"}).body,
              ReadFile(std::filesystem::path(BUILD_FOLDER) / "data/Resources/GameData/Configuration.bytes"));
}

TEST(BackendTest, AnotherGameTakesOver) {
    const TemporaryFolder folder;
    SharedRecordingLogger logger;
    auto first = std::make_unique<BackendThread>(SettingsFor(folder.Path()), logger);
    ASSERT_TRUE(WaitUntil([&] { return !first->Address().empty(); }, [] {}));
    const BackendThread second(SettingsFor(folder.Path()), logger);
    ASSERT_TRUE(WaitUntil([&] { return second.Address() == first->Address(); }, [] {}));
    Asker asker;
    // Asks second for its address on every call instead of storing it, because the address may
    // change once first is gone.
    const auto ask = [&](const std::string& operation, const Json& body) {
        return asker.Send({.method = HttpMethod::POST,
                           .url = second.Address() + "/auth/" + operation,
                           .headers = {JSON_BODY},
                           .body = body.dump()});
    };
    const Json session = Json::parse(ask("signInAnonymously", Json::object()).body);
    first.reset();
    HttpReply again;
    // Status 0 stands for a request that got no HTTP answer, as may happen between the end of
    // first and the takeover. Any real status ends the loop, even an error, and the assertion
    // below then judges it.
    WaitUntil(
        [&] {
            again = ask("refresh", {{"refreshToken", session["refreshToken"]}});
            return again.status != 0;
        },
        [] {});
    ASSERT_EQ(again.status, 200) << again.error;
    // The refresh token was issued while first was serving, so getting the same user back shows
    // that sessions outlive the backend that opened them.
    EXPECT_EQ(Json::parse(again.body)["user"], session["user"]) << "nobody is signed out by it";
}

TEST(BackendTest, ChangesReachWhoeverListens) {
    const SystemClock clock;
    SharedRecordingLogger logger;
    Backend backend(SettingsFor({}), clock, logger);
    Asker asker;
    const auto post = [&](const std::string& path, const Json& body, const std::string& token) {
        return asker.Send({.method = HttpMethod::POST,
                           .url = backend.Address() + path,
                           .headers = {JSON_BODY, {"Authorization", "Bearer " + token}},
                           .body = body.dump()});
    };
    const Json session = Json::parse(post("/auth/signInAnonymously", Json::object(), "").body);
    const std::string token = session["idToken"];
    const std::string activity = "connection_status/" + session["user"]["userID"].get<std::string>() + "/activity";
    EXPECT_EQ(asker.Send({.url = backend.Address() + "/database/events?client=one"}).status, 401);

    std::string heard;
    bool isOver = false;
    // This request stays open: onPart collects the text as it streams in, and the last callback
    // runs only when the whole reply is over, which makes isOver the sign of a closed stream.
    asker.http.Send({.url = backend.Address() + "/database/events?client=one",
                     .headers = {{"Authorization", "Bearer " + token}},
                     .onPart = [&](std::string_view part) { heard += part; }},
                    [&](const HttpReply&) { isOver = true; });
    // Searches all text so far, because one event may be split over several parts. An event heard
    // earlier would match at once, so each one expected below has to differ from those before it.
    const auto hears = [&](const std::string& event) {
        return WaitUntil([&] { return heard.find("data: " + event + "\n\n") != std::string::npos; },
                         [&] { asker.arrivals.Deliver(); });
    };
    ASSERT_TRUE(hears(R"({"event":"ready"})")) << heard;
    // Cuts off the last step of the path: connection_status/u1/activity becomes
    // connection_status/u1. Listening on the parent shows that a write to a child reaches it, with
    // the value wrapped as an object under "activity".
    const std::string status = activity.substr(0, activity.rfind('/'));
    EXPECT_EQ(post("/database/listen", {{"client", "one"}, {"id", 1}, {"path", status}}, token).status, 200);
    // A listener first hears the present value, which is null as nothing has been written yet.
    EXPECT_TRUE(hears(R"({"event":"value","id":1,"value":null})")) << heard;
    post("/database/set", {{"path", activity}, {"value", "StatusActivity/Lobby"}}, token);
    EXPECT_TRUE(hears(R"({"event":"value","id":1,"value":{"activity":"StatusActivity/Lobby"}})")) << heard;
    post("/auth/signOut", Json::object(), token);
    EXPECT_TRUE(WaitUntil([&] { return isOver; }, [&] { asker.arrivals.Deliver(); })) << "it ends with its session";
}

TEST(BackendTest, ManyGamesOnOneMachineHearNews) {
    constexpr int GAMES = 70;
    constexpr int OF_ONE_USER = 4;
    const SystemClock clock;
    SharedRecordingLogger logger;
    const Backend backend(SettingsFor({}), clock, logger);
    Asker asker;
    const HttpRequest signIn{.method = HttpMethod::POST,
                             .url = backend.Address() + "/auth/signInAnonymously",
                             .headers = {JSON_BODY},
                             .body = "{}"};
    std::string token;
    int numReady = 0;
    std::array<HttpClient, 2> clients{HttpClient(asker.arrivals), HttpClient(asker.arrivals)};
    std::vector<Pending<HttpReply>> open;
    for (int number = 0; number < GAMES; ++number) {
        // A new user signs in at 0, 4, 8 and so on up to 68, which makes 18 users for 70 streams,
        // the last with only two.
        if (number % OF_ONE_USER == 0) token = Json::parse(asker.Send(signIn).body)["idToken"];
        // Even numbers go to one client and odd ones to the other, 35 streams each.
        HttpClient& client = clients.at(number % 2);
        open.push_back(client.Send({.url = backend.Address() + "/database/events?client=" + std::to_string(number),
                                    .headers = {{"Authorization", "Bearer " + token}},
                                    .onPart = [&](std::string_view) { ++numReady; }}));
    }
    // Counts parts over all streams and not streams, hence at least GAMES rather than exactly.
    EXPECT_TRUE(WaitUntil([&] { return numReady >= GAMES; }, [&] { asker.arrivals.Deliver(); })) << numReady;
    // A plain request must still be answered while the streams are held open.
    EXPECT_EQ(asker.Send(signIn).status, 200);
}

/// Whoever finds no place in the queue is heard a second later.
TEST(BackendTest, ManyCanCallAtTheSameMoment) {
    const TemporaryFolder folder;
    const SystemClock clock;
    SharedRecordingLogger logger;
    const LocalBackend backend(SettingsFor(folder.Path()), clock, logger);
    const std::string address = backend.Address();
    sockaddr_in place{.sin_family = AF_INET,
                      .sin_port = htons(static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1)))),
                      .sin_addr = {htonl(INADDR_LOOPBACK)},
                      .sin_zero = {}};
    std::vector<pollfd> callers(40);
    for (pollfd& caller : callers) {
        // Non-blocking, so connect returns at once and all 40 calls are under way together. A
        // socket turns writable when its connection is made.
        caller = {.fd = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0), .events = POLLOUT, .revents = 0};
        connect(caller.fd, reinterpret_cast<sockaddr*>(&place), sizeof place);
    }
    // Long enough for a local connection, but well below the second after which a dropped call is
    // tried again, so a caller who found no place still shows as not connected.
    usleep(300'000);
    // A timeout of 0 takes a snapshot without giving late callers more time.
    poll(callers.data(), callers.size(), 0);
    for (const pollfd& caller : callers) {
        EXPECT_TRUE(caller.revents & POLLOUT);
        close(caller.fd);
    }
}

TEST(BackendTest, WebPagesAreKeptOut) {
    const SystemClock clock;
    SharedRecordingLogger logger;
    const Backend backend(SettingsFor({}), clock, logger);
    Asker asker;
    // The first three differ from an accepted sign-in by one header only, so the refusal must come
    // from that header. The third host begins like a loopback address but is a name, so comparing
    // the beginning is not enough. Browsers let a page send text/plain to another origin without
    // asking first, which is why the last is refused too.
    const std::vector<std::pair<std::string, std::string>> cases[] = {
        {JSON_BODY, {"Origin", "https://example.org"}},
        {JSON_BODY, {"Host", "rebound.example.org"}},
        {JSON_BODY, {"Host", "127.evil.example"}},
        {{"Content-Type", "text/plain"}},
    };
    for (const auto& headers : cases) {
        const HttpReply reply = asker.Send({.method = HttpMethod::POST,
                                            .url = backend.Address() + "/auth/signInAnonymously",
                                            .headers = headers,
                                            .body = "{}"});
        EXPECT_EQ(reply.status, 403) << headers.back().second;
    }
}

TEST(BackendTest, ABusyPortIsNotShared) {
    const SystemClock clock;
    SharedRecordingLogger logger;
    const Backend backend(SettingsFor({}), clock, logger);
    BackendSettings settings = SettingsFor({});
    // Takes the very port the running backend listens on. With takesFreePorts off there is no
    // other to move to, so the constructor has to throw.
    settings.port = static_cast<std::uint16_t>(std::stoi(backend.Address().substr(backend.Address().rfind(':') + 1)));
    settings.takesFreePorts = false;
    EXPECT_THROW(Backend(settings, clock, logger), std::runtime_error);
}

TEST(BackendTest, ADamagedFileIsPutAside) {
    const TemporaryFolder folder;
    folder.Write("tables", "this is no database, but somebody may want it back");
    const SystemClock clock;
    SharedRecordingLogger logger;
    EXPECT_TRUE(LocalBackend(SettingsFor(folder.Path()), clock, logger).IsKept());
    // The old bytes must survive unchanged under the new name, while a fresh store takes the place
    // of the damaged one.
    EXPECT_EQ(ReadFile(folder / "tables.aside1"), "this is no database, but somebody may want it back");
    EXPECT_TRUE(logger.Contains("tables.aside1")) << "or nobody finds it";
}

TEST(BackendTest, TeamsAlliancesAndGuestsOfAnOlderBackendGoOn) {
    const TemporaryFolder folder;
    sqlite3* older = nullptr;
    sqlite3_open((folder / "tables").c_str(), &older);
    // The path is relative, so the test has to run from the folder that contains tests.
    EXPECT_EQ(sqlite3_exec(older, ReadFile("tests/backend/OldTables.sql").c_str(), nullptr, nullptr, nullptr),
              SQLITE_OK);
    // Closed before TestOffice opens the same file, so that it meets finished tables and no second
    // connection.
    sqlite3_close(older);
    TestOffice backend(folder / "tables");
    EXPECT_TRUE(backend.office.store.IsKept()) << backend.office.store.Problem();
    EXPECT_EQ(backend.office.teams.MembersWith("bo"), std::vector<std::string>{"alva"});
    EXPECT_EQ(backend.office.accounts.FindByName("part-timewiz7"), "bo");
    const std::string token = backend.NewUser();
    backend.Call("SaveUserData", {{"userName", "Cleo"}, {"age", 20}}, token);
    const Json twin{{"allianceType", 2}, {"allianceName", "OwIs"}};
    EXPECT_EQ(backend.Call("AllianceCreate", twin, token)["error"]["message"], "Backend/NameTaken") << "a capital I";
}

TEST(BackendTest, AFullDiskIsNamed) {
    // Static, because the function below has to convert to a plain function pointer and so cannot
    // capture anything.
    static sqlite3_vfs& usual = *sqlite3_vfs_find(nullptr);
    sqlite3_vfs full = usual;
    full.zName = "full";
    full.xOpen = [](sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* used) {
        // Only the write-ahead log fails to open; the database file itself opens as usual. SQLite
        // asks xGetLastError for the cause after an SQLITE_IOERR, and so gets ENOSPC.
        return (flags & SQLITE_OPEN_WAL) != 0 ? SQLITE_IOERR : usual.xOpen(&usual, name, file, flags, used);
    };
    full.xGetLastError = [](sqlite3_vfs*, int, char*) { return ENOSPC; };
    // The 1 makes it the default, so Store uses it without being told.
    sqlite3_vfs_register(&full, 1);
    const TemporaryFolder folder;
    SharedRecordingLogger logger;
    const std::string problem = Store(logger, folder / "tables").Problem();
    // SQLite keeps a pointer to full, so it must be taken out before full goes out of scope. The
    // temporary Store has already closed its database by then.
    sqlite3_vfs_unregister(&full);
    EXPECT_NE(problem.find("the disk is full"), std::string::npos) << problem;
}

TEST(BackendTest, AHostEndsRatherThanForgetWhatFriendsWin) {
    const TemporaryFolder folder;
    const SystemClock clock;
    SharedRecordingLogger logger;
    Store(logger, folder / "tables").Run("PRAGMA user_version=1000");  // a newer backend has written them
    BackendSettings settings = SettingsFor(folder.Path());
    // Without mustKeep the backend starts all the same and only reports that nothing is kept.
    EXPECT_FALSE(Backend(settings, clock, logger).IsKept()) << "a game goes on";
    settings.mustKeep = true;
    // Caught by hand rather than with EXPECT_THROW, so that the message can be checked for the
    // version found in the file.
    try {
        const Backend host(settings, clock, logger);
        ADD_FAILURE() << "it would begin";
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find("version 1000"), std::string::npos) << error.what();
    }
}

}  // namespace
}  // namespace zandrel
