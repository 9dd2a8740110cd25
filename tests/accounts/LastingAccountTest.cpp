/*
 * Plays one account over several evenings, each with a new Backend and a new TestPlayer, and
 * checks who the player is afterwards. What lasts between evenings lies in two subfolders of one
 * temporary folder, one for the backend and one for the player, so naming the same subfolder again
 * means coming back. Play runs a whole evening through Start and Arrive, while longer tests call
 * these two themselves to swap the backend under a living player. Start leaves the port it got in
 * a member, which tests hand back to reuse an address. Three guards make files unwritable or
 * locked for as long as they are in scope.
 */
#include <atomic>
#include <csignal>
#include <gtest/gtest.h>
#include <linux/capability.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <utility>

#include "SharedRecordingLogger.h"
#include "TemporaryFolder.h"
#include "TestServer.h"
#include "accounts/TestPlayer.h"
#include "backend/Backend.h"
#include "backend/Store.h"
#include "core/Files.h"

namespace zandrel {
namespace {

constexpr double DAY = 86400;
// Milliseconds since 1970 in UTC: 20,454 days of 86,400,000 each.
constexpr std::int64_t TODAY = 1'767'225'600'000;  // 2026-01-01

/// No file can grow while it lasts.
struct FullDisk {
    // The signal has to be ignored before the limit is set, because SIGXFSZ ends the process by
    // default. Once ignored, a write that would grow a file just fails with an error. The limit
    // holds for the whole process, so backend and player are both struck by it.
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit goes down to 0. The hard one stays, since a process without
        // privileges could not raise it again in the destructor.
        const rlimit none{0, before.rlim_max};
        former = std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &none);
    }
    // Goes backwards: the limit is lifted while the signal is still ignored, so no write in
    // between can end the process.
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, former);
    }
    rlimit before{};
    void (*former)(int) = nullptr;
};

/// Another program has the tables to itself.
struct LockedTables {
    // BEGIN EXCLUSIVE alone would still let others read a database in WAL mode. The exclusive
    // locking mode, set before the first access, shuts out readers too.
    explicit LockedTables(const std::filesystem::path& file) {
        sqlite3_open(file.c_str(), &database);
        sqlite3_exec(database, "PRAGMA locking_mode=EXCLUSIVE; BEGIN EXCLUSIVE", nullptr, nullptr, nullptr);
    }
    // Closing rolls back the open transaction and gives up the lock, so the file is left as it
    // was.
    ~LockedTables() { sqlite3_close(database); }
    sqlite3* database = nullptr;
};

/// Nothing in it can be written while it lasts, not even by root.
struct ReadOnlyFolder {
    // Mode bits do not stop root, who passes them by the capability CAP_DAC_OVERRIDE, so this is
    // taken away as well. It leaves only the effective set: as it stays in the permitted one, the
    // destructor can take it back. Files in subfolders keep their modes.
    explicit ReadOnlyFolder(const std::filesystem::path& folder) : path(folder) {
        for (const auto& file : std::filesystem::directory_iterator(path))
            std::filesystem::permissions(file, std::filesystem::perms{0444});
        std::filesystem::permissions(path, std::filesystem::perms{0555});
        EXPECT_EQ(syscall(SYS_capget, &thisThread, before), 0);
        // Version 3 of this interface splits 64 capabilities into two structures of 32 bits, hence
        // two elements. CAP_DAC_OVERRIDE has a low number and so lies in the first.
        __user_cap_data_struct lower[] = {before[0], before[1]};
        lower[0].effective &= ~(1U << CAP_DAC_OVERRIDE);
        EXPECT_EQ(syscall(SYS_capset, &thisThread, lower), 0);
    }
    // The files may stay at 0444: deleting them takes write permission on the folder, which it
    // gets back here, so that the temporary folder can be cleared.
    ~ReadOnlyFolder() {
        EXPECT_EQ(syscall(SYS_capset, &thisThread, before), 0);
        std::filesystem::permissions(path, std::filesystem::perms::owner_all);
    }
    const std::filesystem::path path;
    // The 0 stands for the calling thread. Threads that run already keep their capabilities, those
    // started later inherit the reduced ones.
    __user_cap_header_struct thisThread{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct before[2]{};
};

/// Evenings of one player, between which anything may happen.
struct LastingAccountTest : testing::Test {
    // Both names are subfolders of the test's folder. With port 0 the backend finds a port itself.
    // A host elsewhere is one whose owner key the player does not have.
    struct Evening {
        std::int64_t date = TODAY;
        std::string data = "data";
        std::string player = "player";
        std::uint16_t port = 0;
        bool isHostElsewhere = false;
    };
    /// Who played, and what is remembered of them.
    struct Guest {
        // Compared as a whole, so one EXPECT_EQ checks the id, the flag of an earlier evening, the
        // questions asked this evening and whether the backend keeps its data.
        std::string id;
        bool isRemembered = false;
        int numQuestions = 0;
        bool isKept = true;

        bool operator==(const Guest&) const = default;
    };

    // An existing data folder is used again with all that is in it, which is what makes a second
    // evening a return.
    std::unique_ptr<Backend> Start(const Evening& evening, const Clock& clock) {
        std::filesystem::create_directories(folder / evening.data);
        auto backend = std::make_unique<Backend>(BackendSettings{.folder = folder / evening.data,
                                                                 .resources = resources,
                                                                 .port = evening.port,
                                                                 .takesFreePorts = true,
                                                                 .ownerKey = "owner"},
                                                 clock, logger);
        port = static_cast<std::uint16_t>(std::stoi(backend->Address().substr(backend->Address().rfind(':') + 1)));
        backend->Step();  // tidies up
        return backend;
    }

    // The key and the belief are set before signing in, because the question whether the host has
    // moved may come up during it. The key equals the one that Start gives to the backend.
    std::unique_ptr<TestPlayer> Arrive(const Backend& backend, const Evening& evening) {
        auto player = std::make_unique<TestPlayer>(backend.Address(), folder / evening.player);
        if (!evening.isHostElsewhere) player->addresses.ownerKey = "owner";
        player->believesInMoves = believesInMoves;
        player->SignIn();
        return player;
    }

    // The flag is read before it is set, so a first evening reports false and a later one with the
    // same account true. At the end the player goes first, then the backend, then the clock.
    Guest Play(const Evening& evening) {
        const ManualClock clock(evening.date);
        const auto backend = Start(evening, clock);
        const auto player = Arrive(*backend, evening);
        const Guest guest{player->service.GetPlayerID(), player->service.userAccountData.IsFlagSet("wasHere"),
                          player->numQuestions, backend->IsKept()};
        player->service.userAccountData.SetFlag("wasHere");
        bool isSaved = false;
        player->service.SavePlayerData([&] { isSaved = true; });
        // The evening must not end before the save is confirmed, or the next one might miss the
        // flag.
        EXPECT_TRUE(player->Until([&] { return isSaved; }));
        return guest;
    }

    const TemporaryFolder folder;
    const std::filesystem::path resources = std::filesystem::path(BUILD_FOLDER) / "data/Resources";
    SharedRecordingLogger logger;
    std::uint16_t port = 0;  // of the last evening
    bool believesInMoves = true;
};

TEST_F(LastingAccountTest, NoClockEndsAGuest) {
    const Guest first = Play({});
    EXPECT_FALSE(first.isRemembered);
    const Guest again{first.id, true, 0, true};
    constexpr std::int64_t DAY_MS = 86'400'000;
    // The days count from TODAY and not from the evening before. The clock thus jumps by +100,
    // -465, +465, +365, -364 and +3899 days, and neither a long absence nor a clock set back may
    // cost the account.
    for (const int days : {100, -365, 100, 465, 101, 4000})
        EXPECT_EQ(Play({.date = TODAY + days * DAY_MS}), again) << days;
}

TEST_F(LastingAccountTest, AFileThatCannotBeUsedStaysAndIsReadAllTheSame) {
    const Guest first = Play({});
    const Guest unkept{first.id, true, 0, false};
    {
        const ManualClock clock(TODAY);
        std::unique_ptr<Backend> backend;
        {
            // The disk is full only while the backend starts and tidies up. It is over before the
            // player arrives, whose own files would otherwise be hit too, but the backend still
            // reports that it keeps nothing.
            const FullDisk disk;
            backend = Start({}, clock);
        }
        EXPECT_FALSE(backend->IsKept());
        const auto player = Arrive(*backend, {});
        EXPECT_EQ(player->service.GetPlayerID(), first.id);
        EXPECT_TRUE(player->service.userAccountData.IsFlagSet("wasHere"));
    }
    {
        const LockedTables lock(folder / "data/tables");
        EXPECT_EQ(Play({}), unkept);
    }
    // Once the obstacle is gone, the next evening is kept again, with the same file: none was put
    // aside in its place.
    EXPECT_EQ(Play({}), (Guest{first.id, true, 0, true})) << logger.Text();
    EXPECT_FALSE(std::filesystem::exists(folder / "data/tables.aside1"));
}

TEST_F(LastingAccountTest, SettingsAreReadFromAFullDisk) {
    // This temporary object ends with the statement, before the disk is full.
    Settings(logger, folder / "settings").SetText("guestName", "Mira");
    const FullDisk disk;
    Settings settings(logger, folder / "settings");
    // This value cannot get into the file any more, but that must not cost the name read from it.
    settings.SetInt("volume", 1);
    EXPECT_EQ(settings.GetText("guestName"), "Mira");
}

TEST_F(LastingAccountTest, WhatWasKeptIsReadInAFolderThatCannotBeWritten) {
    // Both % and ? have a meaning in a URI, so a path put into one unescaped would lead to another
    // file.
    Settings(logger, folder / "100%?").SetText("guestName", "Mira");
    // The store is closed at the end of this line, while its folder can still be written. The
    // table is there already, as a new store makes it.
    Store(logger, folder / "tables").Run("INSERT INTO facts VALUES ('guestName', 'Mira')");
    const ReadOnlyFolder home(folder.Path());
    EXPECT_EQ(Settings(logger, folder / "100%?").GetText("guestName"), "Mira");
    Store store(logger, folder / "tables");
    EXPECT_FALSE(store.IsKept());
    EXPECT_EQ(store.Run("SELECT value FROM facts WHERE name = 'guestName'").at(0).Text(0), "Mira");
}

TEST_F(LastingAccountTest, HostsAreToldApartByWhoTheyAre) {
    const Guest here = Play({.data = "one", .isHostElsewhere = true});
    const std::uint16_t address = port;
    // Same port, other data: an address alone does not make a host, so the player must become
    // somebody new here and still find both accounts afterwards.
    const Guest there = Play({.data = "two", .port = address, .isHostElsewhere = true});
    EXPECT_NE(there.id, here.id) << "two hosts at one address";
    EXPECT_EQ(Play({.data = "one", .port = address, .isHostElsewhere = true}), (Guest{here.id, true, 0, true}));
    EXPECT_EQ(Play({.data = "two", .port = address, .isHostElsewhere = true}), (Guest{there.id, true, 0, true}));

    // With a free port the known host turns up at a new address. The player is asked once, says
    // yes and keeps the account.
    EXPECT_EQ(Play({.data = "one", .isHostElsewhere = true}), (Guest{here.id, true, 1, true})) << "it has moved";
    // The argument is read before Play overwrites the member, so this is the address of the
    // evening before. It has been remembered, hence no second question.
    EXPECT_EQ(Play({.data = "one", .port = port, .isHostElsewhere = true}), (Guest{here.id, true, 0, true}));
    believesInMoves = false;
    const Guest stranger = Play({.data = "one", .isHostElsewhere = true});
    EXPECT_NE(stranger.id, here.id) << "anybody could say that";
    EXPECT_EQ(Play({.data = "one", .port = port, .isHostElsewhere = true}), (Guest{stranger.id, true, 0, true}));
    // The refusal has not harmed the first account, which is still found at its old address.
    EXPECT_EQ(Play({.data = "one", .port = address, .isHostElsewhere = true}), (Guest{here.id, true, 0, true}));
}

TEST_F(LastingAccountTest, WhoTakesOverTheAddressWhileSomebodyPlaysGetsNoKeyOfTheOtherHost) {
    const ManualClock clock(TODAY);
    for (const char* profile : {"player", ""}) {  // also of who keeps nothing
        auto backend = Start({.data = "one"}, clock);
        TestPlayer player(backend->Address(), *profile ? folder / profile : "");
        player.SignIn();
        const std::string first = player.service.GetPlayerID();
        // Only what is logged from here on is searched below.
        const std::size_t before = logger.Text().size();
        const auto comesTo = [&](const char* data, const std::function<bool(const std::string&)>& isRight) {
            // The old backend must be gone before the new one can have its port. The player lives
            // on and has to notice the change by itself.
            backend.reset();
            backend = Start({.data = data, .port = port}, clock);
            return player.Until([&] { return isRight(player.service.GetPlayerID()); });
        };
        EXPECT_TRUE(comesTo("two", [&](const std::string& id) { return !id.empty() && id != first; }));
        EXPECT_EQ(logger.Text().find("refused \"/auth", before), std::string::npos) << "an unknown key was shown";
        EXPECT_TRUE(comesTo("one", [&](const std::string& id) { return id == first; }));
    }
}

TEST_F(LastingAccountTest, WhatAnswersForAHostThatIsAwaySignsNobodyOut) {
    const ManualClock clock(TODAY);
    auto backend = Start({}, clock);
    TestPlayer player(backend->Address(), folder / "player");
    player.SignIn();
    const std::string first = player.service.GetPlayerID();
    backend.reset();
    std::atomic<int> numGreetings = 0;
    {
        // Answers every request with 404 on the port of the absent backend. The inner scope ends
        // it before the real backend needs that port again.
        const TestServer proxy(
            [&numGreetings](int socket, const std::string& request) {
                TestServer::Write(socket, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
                if (request.find("/health") != std::string::npos) ++numGreetings;
            },
            TestServer::Reading::WHOLE_REQUEST, port);
        // A second greeting shows that the client has dealt with the first 404 and keeps trying.
        ASSERT_TRUE(player.Until([&] { return numGreetings > 1; }));
    }
    backend = Start({.port = port}, clock);
    bool isAsked = false;
    bool isLoaded = false;
    EXPECT_TRUE(player.Until([&] {
        // Keeps a single request under way. A failed reply sets both flags to false, so the next
        // look asks again, and a success sets both to true and ends the wait.
        if (!std::exchange(isAsked, true)) {
            player.service.LoadUserData(
                [&](const DataWrapper& reply) { isAsked = isLoaded = DrovanBackendService::IsSuccess(reply); });
        }
        return isLoaded;
    }));
    EXPECT_EQ(player.service.GetPlayerID(), first);
}

TEST_F(LastingAccountTest, TheOldestKeyThatIsKnownCounts) {
    const Guest first = Play({});
    // Copied before the deletion, so the copy still knows the first key while the original forgets
    // it.
    std::filesystem::copy(folder / "data", folder / "copy", std::filesystem::copy_options::recursive);
    sqlite3* tables = nullptr;  // of a backend that has lost its memory for a while
    sqlite3_open((folder / "data/tables").c_str(), &tables);
    sqlite3_exec(tables, "DELETE FROM sessions; DELETE FROM signIns", nullptr, nullptr, nullptr);
    sqlite3_close(tables);
    const Guest meanwhile = Play({});
    EXPECT_NE(meanwhile.id, first.id);
    // The player now holds two keys. The older one is unknown here, so the newer one counts, and
    // with the copy it is the other way round.
    EXPECT_EQ(Play({}).id, meanwhile.id);
    EXPECT_EQ(Play({.data = "copy"}), (Guest{first.id, true, 0, true}));
}

TEST_F(LastingAccountTest, TheBackendOfThisMachineKnowsWhoLivedHere) {
    const Guest first = Play({});
    const std::filesystem::path file = FilesBelow(folder / "player", ".json").at(0);
    Settings settings{logger};
    for (const bool isDamaged : {true, false}) {
        // Begins with a file cut off in the middle, then does without one. The cast drops the bool
        // of remove, as both branches must be void.
        isDamaged ? WriteFile(file, "{\"addr") : void(std::filesystem::remove(file));
        const ManualClock clock(TODAY);
        const auto backend = Start({}, clock);
        TestPlayer player(backend->Address(), folder / "player");
        player.addresses.ownerKey = "owner";
        // The id left in the settings is enough for an account only together with the right owner
        // key.
        player.settings.SetText("AnonymousUserIDStore", first.id);
        player.SignIn();
        EXPECT_EQ(player.service.GetPlayerID(), first.id) << isDamaged;

        // Nobody else gets in by that: ids are no secrets.
        TestPlayer other(backend->Address(), folder / "other");
        other.addresses.ownerKey = "guessed";
        other.settings.SetText("AnonymousUserIDStore", first.id);
        other.SignIn();
        EXPECT_NE(other.service.GetPlayerID(), first.id);
    }
    // Still there after the second round, which removed just the file that had taken its place.
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged1"));
}

TEST_F(LastingAccountTest, KeysFromBeforeHostsHadIdsAreTakenOver) {
    const ManualClock clock(TODAY);
    const auto backend = Start({}, clock);
    for (const bool isElsewhere : {false, true}) {
        const std::string name = isElsewhere ? "elsewhere" : "here";
        const Evening evening{.player = name, .isHostElsewhere = isElsewhere};
        const std::string id = Arrive(*backend, evening)->service.GetPlayerID();
        const std::filesystem::path file = FilesBelow(folder / name, ".json").at(0);
        // Builds the older layout from a key that is valid now: the first account of the new file
        // becomes a session.json of its own.
        const nlohmann::json key = nlohmann::json::parse(ReadFile(file)).at("accounts").at(0);
        std::filesystem::remove_all(folder / name);
        const std::string at = "at-http---localhost-" + std::to_string(port);
        const std::filesystem::path former = folder / name / (isElsewhere ? at : ".") / "session.json";
        WriteFile(former, key.dump());
        // The first arrival takes the key over, the second must manage with what the first has
        // stored.
        for (int evenings = 0; evenings < 2; ++evenings)
            EXPECT_EQ(Arrive(*backend, evening)->service.GetPlayerID(), id) << name;
        EXPECT_FALSE(std::filesystem::exists(former)) << "it is with its host now";
    }
}

TEST_F(LastingAccountTest, TwoWindowsAreOnePlayer) {
    const ManualClock clock(TODAY);
    const auto backend = Start({}, clock);
    const auto left = Arrive(*backend, {});
    const auto right = Arrive(*backend, {});
    const std::string first = left->service.GetPlayerID();
    EXPECT_EQ(right->service.GetPlayerID(), first);
    left->service.LogOut();
    const auto bothAreSomebodyElse = [&] {
        // Until delivers only what arrives for the left player, so the right one is served by
        // hand.
        right->arrivals.Deliver();
        right->service.LoadUserData({});  // notices that the session has ended
        const std::string now = left->service.GetPlayerID();
        return !now.empty() && now != first && now == right->service.GetPlayerID();
    };
    EXPECT_TRUE(left->Until(bothAreSomebodyElse)) << left->service.GetPlayerID() << right->service.GetPlayerID();
    EXPECT_EQ(Arrive(*backend, {})->service.GetPlayerID(), left->service.GetPlayerID());
}

}  // namespace
}  // namespace zandrel
