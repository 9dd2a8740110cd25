/*
 * Loads content from a folder of resources and from a small web server, and checks what arrives,
 * when, and with which error. Load gives back a Pending at once; its result comes in only while
 * Arrivals delivers, so the tests drive that themselves. A catalogue names the files of a host
 * with size and hash, and what was fetched is kept in a downloads folder. Several tests open a
 * second Content on the same folder to stand for the next run of the program.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <string>

#include "RecordingLogger.h"
#include "TemporaryFolder.h"
#include "TestServer.h"
#include "WaitUntil.h"
#include "engine/content/Content.h"
#include "engine/content/ContentCatalogue.h"
#include "system/Secure.h"

namespace zandrel {
namespace {

// The least that Load needs of a type read from files: the kind of file it is read from and a Read
// that makes it. An empty file makes Read throw, which stands for damaged content.
struct Tune {
    static constexpr ContentKind KIND = ContentKind::SOUND;
    static std::shared_ptr<const Tune> Read(const ContentFile& file) {
        const std::string bytes = file.Bytes();
        if (bytes.empty()) throw std::runtime_error("no notes");
        return std::make_shared<const Tune>(Tune{bytes});
    }
    std::string notes;
};
using LoadedTune = Pending<std::shared_ptr<const Tune>>;

// Lobby exists as sound and as data under one address, while Broken is there but cannot be read.
// The length given for Configuration keeps its leading null byte.
struct Resources : TemporaryFolder {
    Resources() {
        Write("GameData/Configuration.bytes", std::string("\0\x01", 2));
        Write("GameData/empty.txt", "");
        Write("Music/Lobby.ogg", "do re mi");
        Write("Music/Broken.ogg", "");
        Write("Music/Lobby.json", "{}");
    }
};

class ContentTest : public testing::Test {
protected:
    template <class Condition>
    bool DeliverUntil(Condition condition) {
        // Delivers between the looks at the condition; waiting alone would bring nothing in.
        return WaitUntil(condition, [this] { arrivals.Deliver(); });
    }
    template <class T>
    const Pending<T>& Await(const Pending<T>& pending) {
        EXPECT_TRUE(DeliverUntil([&] { return pending.Done(); }));
        return pending;
    }

    Resources resources;
    TemporaryFolder machine;
    RecordingLogger logger;
    // Stands above the http client and the content, which are both built with it and so are
    // destroyed before it.
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
    Content content{arrivals, http, logger, resources.Path(), machine / "downloads"};
};

TEST_F(ContentTest, MissingEmptyAndWrongKindAreDifferentAnswers) {
    const ContentFile* configuration = content.Find("GameData/Configuration");
    ASSERT_TRUE(configuration);
    EXPECT_EQ(configuration->Bytes(), std::string("\0\x01", 2));
    EXPECT_EQ(content.Find("GameData/empty")->Bytes(), "");
    EXPECT_EQ(content.Find("Music/Lobby")->kind, ContentKind::DATA);
    EXPECT_EQ(content.Find("Music/Lobby", ContentKind::SOUND)->kind, ContentKind::SOUND);
    // When the kind asked for is missing, the file that is there comes back instead, so the caller
    // has to look at its kind.
    EXPECT_EQ(content.Find("GameData/Configuration", ContentKind::SOUND)->kind, ContentKind::DATA);
    // An address is matched exactly as it is written: other case, doubled or leading slashes,
    // dots, backslashes, a folder and an added extension all find nothing.
    for (const char* name : {"", "GameData", "GameData/Other", "gamedata/configuration", "GameData//Configuration",
                             "/GameData/Configuration", "GameData/Configuration/", "Music/../GameData/Configuration",
                             "./GameData/Configuration", "GameData\\Configuration", "C:GameData/Configuration",
                             "../../../../etc/passwd", "/etc/passwd", "GameData/Configuration.bytes"}) {
        EXPECT_FALSE(content.Find(name)) << name;
        EXPECT_FALSE(content.Has(name)) << name;
    }
}

TEST_F(ContentTest, LoadsInTheBackgroundSharesAndLetsGo) {
    LoadedTune first = content.Load<Tune>("Music/Lobby");
    LoadedTune released = content.Load<Tune>("Music/Lobby");
    int arrived = 0;
    released.OnDone([&] { ++arrived; });
    EXPECT_FALSE(first.Done());
    released.Release();
    EXPECT_EQ(Await(first).Result()->notes, "do re mi");
    // One more delivery, so that a callback of the released request would have had its chance to
    // run.
    arrivals.Deliver();
    EXPECT_EQ(arrived, 0);

    LoadedTune second = content.Load<Tune>("Music/Lobby");
    EXPECT_FALSE(second.Done());  // never inside the call, even when it is at hand
    arrivals.Deliver();
    EXPECT_EQ(second.Result(), first.Result());

    // A weak pointer watches the tune without keeping it alive.
    const std::weak_ptr<const Tune> tune = first.Result();
    content.ReleaseUnused();
    first.Release();
    content.ReleaseUnused();
    // The second request still holds the tune, so it is not unused.
    EXPECT_FALSE(tune.expired());
    second.Release();
    EXPECT_FALSE(tune.expired());  // kept for the next one who asks
    content.ReleaseUnused();
    EXPECT_TRUE(tune.expired());
}

TEST_F(ContentTest, FailuresSayWhatIsWrong) {
    content.Provide("Made/Tune", std::make_shared<const Tune>(Tune{"fa"}));
    EXPECT_EQ(Await(content.Load<Tune>("Made/Tune")).Result()->notes, "fa");
    // Absent, unreadable and of another kind are three different errors, and each names the
    // address. The text of what Read threw is passed on in the second.
    const struct {
        const char* address;
        const char* error;
    } cases[] = {
        {"Music/None", "There is no content at \"Music/None\""},
        {"Music/Broken", "\"Music/Broken\" is damaged: no notes"},
        {"GameData/Configuration", "\"GameData/Configuration\" is of another kind: data"},
    };
    for (const auto& [address, error] : cases)
        EXPECT_EQ(Await(content.Load<Tune>(address)).Error(), error);
    // What was provided from code has no file behind it, so it cannot be had as one.
    EXPECT_TRUE(Await(content.Load<ContentFile>("Made/Tune")).Failed());
    struct Dance {};  // no file holds one
    const auto dance = std::make_shared<const Dance>();
    content.Provide("Made/Dance", dance);
    EXPECT_EQ(Await(content.Load<Dance>("Made/Dance")).Result(), dance);
    EXPECT_EQ(Await(content.Load<Dance>("Music/Lobby")).Error(), "There is no content at \"Music/Lobby\"");

    std::string each;
    const auto note = [&](const std::string& address, const Tune&) { each += address + ' '; };
    const auto all = content.LoadAll<Tune>({"Music/Lobby", "Made/Tune", "Music/Lobby"}, note);
    // The repeated address counts once, and the results stand in the order in which the addresses
    // were first named.
    EXPECT_EQ(Await(all).Result().size(), 2U);
    EXPECT_EQ(all.Result()[0]->notes, "do re mi");
    // Only the length is compared, because the order in which the single tunes arrive is left
    // open.
    EXPECT_EQ(each.size(), std::string("Music/Lobby Made/Tune ").size());
    // One missing address makes the whole request fail, with the error of that address.
    EXPECT_EQ(Await(content.LoadAll<Tune>({"Music/None", "Music/Lobby"})).Error(), cases[0].error);
    EXPECT_TRUE(Await(content.LoadAll<Tune>({})).Succeeded());
}

TEST_F(ContentTest, WithoutAThreadEveryRunTakesTheSameFrames) {
    // Loading at once takes a fixed number of deliveries, so the test counts them instead of
    // waiting: not done after the first, done after the second.
    Content sameEveryTime(arrivals, http, logger, resources.Path(), machine / "downloads", Content::Loading::AT_ONCE);
    const LoadedTune tune = sameEveryTime.Load<Tune>("Music/Lobby");
    arrivals.Deliver();
    EXPECT_FALSE(tune.Done());
    arrivals.Deliver();
    EXPECT_TRUE(tune.Succeeded());
}

TEST_F(ContentTest, FetchesFromAHostOnceAndOnlyWhatTheCatalogueNames) {
    const std::string song(100'000, 's');
    // One entry of the catalogue, with the size and hash of the bytes given. What the host really
    // sends may differ, as it does for the forged song.
    const auto entry = [](const std::string& file, const std::string& bytes) {
        return "{\"file\": \"" + file + "\", \"bytes\": " + std::to_string(bytes.size()) + ", \"sha256\": \"" +
               ToHex(Sha256(bytes)) + "\"}";
    };
    const std::string catalogue = "{\"files\": {\"Music/War\": " + entry("music/war.ogg", song) +
                                  ", \"Music/Forged\": " + entry("music/forged.ogg", "what it was") + "}}";
    std::atomic<int> requests = 0;
    const TestServer server([&](int socket, const std::string& request) {
        ++requests;
        const auto reply = [&](const std::string& body) {
            TestServer::Write(socket,
                              "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
        };
        if (request.starts_with("GET /bundles/catalog_7.hash ")) return reply(ToHex(Sha256(catalogue)) + "\n");
        if (request.starts_with("GET /bundles/catalog_7.json ")) return reply(catalogue);
        if (request.starts_with("GET /bundles/music/war.ogg ")) return reply(song);
        // As long as "what it was", 11 bytes, so the size fits and only the hash can tell them
        // apart.
        if (request.starts_with("GET /bundles/music/forged.ogg ")) return reply("what it is!");
        TestServer::Write(socket, "HTTP/1.1 404 No\r\nContent-Length: 0\r\n\r\n");
    });
    const auto open = [&](Content& opened) {
        opened.transformId = [&](const ContentLocation& location) {
            const std::size_t number = location.id.find("catalog_1");
            // The 9 is the length of "catalog_1". Everything up to its end gives way to the
            // server's address with "catalog_7", and the rest, ".hash" or ".json", is kept. An id
            // without it stays as it is.
            return number == std::string::npos ? location.id
                                               : server.Url("/bundles/catalog_7") + location.id.substr(number + 9);
        };
        return opened.OpenCatalogue({"RemoteHash", "any/catalog_1.hash"}, {"Remote", "any/catalog_1.json"});
    };
    // What older versions needed has taken all the room that there is.
    const std::filesystem::path old = machine / "downloads" / (std::string(64, 'a') + ".ogg");
    std::filesystem::create_directories(old.parent_path());
    // Creates the file and closes it at the end of the statement, as resize_file needs one that
    // exists. It is then stretched to 2 GiB.
    std::ofstream(old) << "";
    std::filesystem::resize_file(old, 2ULL << 30U);  // the disk stores none of it

    EXPECT_FALSE(content.Has("Music/War"));
    ASSERT_TRUE(Await(open(content)).Succeeded());
    EXPECT_TRUE(content.Has("Music/War"));
    // The song counts once although it is named twice, and Lobby is in the resources, so nothing
    // has to be fetched for it.
    EXPECT_EQ(Await(content.DownloadSize({"Music/War", "Music/Lobby", "Music/War"})).Result(), 100'000);
    EXPECT_EQ(Await(content.DownloadSize({"Music/Wra"})).Error(), "There is no content at \"Music/Wra\"");

    const LoadedTune one = content.Load<Tune>("Music/War");
    const LoadedTune two = content.Load<Tune>("Music/War");
    EXPECT_EQ(Await(one).Result()->notes, song);
    EXPECT_EQ(Await(two).Result(), one.Result());
    // The hash, the catalogue and one song: the two requests for it shared a download.
    EXPECT_EQ(requests, 3);
    EXPECT_EQ(Await(content.DownloadSize({"Music/War"})).Result(), 0);
    EXPECT_EQ(Await(content.Load<Tune>("Music/Forged")).Error(),
              "\"Music/Forged\" cannot be fetched: the host has another file there");

    // The next run, with the host gone.
    requests = 0;
    Content next(arrivals, http, logger, resources.Path(), machine / "downloads");
    // No host answers there, so the catalogue and the song have to come from the downloads folder.
    next.transformId = [](const ContentLocation&) { return "http://127.0.0.1:1/catalog_7.json"; };
    EXPECT_TRUE(Await(next.OpenCatalogue({"RemoteHash", ""}, {"Remote", ""})).Succeeded());
    EXPECT_EQ(Await(next.Load<Tune>("Music/War")).Result()->notes, song);
    EXPECT_EQ(requests, 0);
    const auto files = next.LoadAll<ContentFile>({"Music/War", "GameData/Configuration"});  // of whatever kind
    EXPECT_EQ(Await(files).Result()[0]->Bytes(), song);
    next.EmptyDownloads();
    EXPECT_TRUE(Await(next.Load<Tune>("Music/War")).Failed());
    // The open catalogue still knows the song, which has to be fetched in full again. Opening the
    // catalogue anew fails, since its stored copy went with the rest.
    EXPECT_EQ(Await(next.DownloadSize({"Music/War"})).Result(), 100'000);
    EXPECT_TRUE(Await(next.OpenCatalogue({"RemoteHash", ""}, {"Remote", ""})).Failed());
}

TEST_F(ContentTest, NoCatalogueFillsTheDisk) {
    // Builds a catalogue with entries of one size under the names "0", "1" and so on, and only
    // parses it; nothing is fetched.
    const auto parse = [](std::int64_t bytes, int numFiles) {
        std::string files;
        for (int number = 0; number < numFiles; ++number) {
            files += (number == 0 ? "" : ",") + ("\"" + std::to_string(number)) + R"(": {"file": "a.ogg", "bytes": )" +
                     std::to_string(bytes) + R"(, "sha256": ")" + std::string(64, 'a') + "\"}";
        }
        ContentCatalogue::Parse("{\"files\": {" + files + "}}", "http://host/list.json");
    };
    // Ten files of 50 MB make 500 MB and pass. A single one of 1 TB is refused, and so are a
    // thousand of 50 MB, although each alone would be accepted.
    EXPECT_NO_THROW(parse(50'000'000, 10));
    EXPECT_THROW(parse(1'000'000'000'000, 1), std::runtime_error);
    EXPECT_THROW(parse(50'000'000, 1000), std::runtime_error);
}

TEST_F(ContentTest, ADownloadThatBreaksOffGoesOnFromThereInTheNextRun) {
    const std::string song(100'000, 's');
    const std::string notes = song + "and the end";
    const std::string catalogue =
        "{\"files\": {\"Music/War\": {\"file\": \"war.ogg\", \"bytes\": " + std::to_string(notes.size()) +
        ", \"sha256\": \"" + ToHex(Sha256(notes)) + "\"}}}";
    // A host may send just the missing part or ignore the request for a range and send everything;
    // both have to end with the same notes.
    for (const bool hostCanGoOn : {true, false}) {
        std::atomic<int> downloads = 0;
        std::string range;
        const TestServer server([&](int socket, const std::string& request) {
            // The length is given apart from the body, so that a reply can promise more than it
            // sends.
            const auto reply = [&](const std::string& status, std::size_t length, const std::string& body) {
                TestServer::Write(
                    socket, "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n" + body);
            };
            if (request.starts_with("GET /list.hash ")) return reply("200 OK", 64, ToHex(Sha256(catalogue)));
            if (request.starts_with("GET /list.json ")) return reply("200 OK", catalogue.size(), catalogue);
            // Only requests for the song get this far and are counted. The first is promised
            // 100,011 bytes and gets 100,000.
            if (++downloads == 1) return reply("200 OK", notes.size(), song);  // and the line is gone
            const std::size_t start = request.find("Range: ");
            if (start != std::string::npos) range = request.substr(start, request.find('\r', start) - start);
            if (!hostCanGoOn) return reply("200 OK", notes.size(), notes);
            reply("206 Partial Content", notes.size() - song.size(), notes.substr(song.size()));
        });
        // A folder for each host, or the second would find the song already there.
        const std::filesystem::path folder = machine / (hostCanGoOn ? "one" : "other");
        const auto load = [&](bool succeeds, std::int64_t left) {
            // A new Content for each call, so that only the folder carries anything over from the
            // run before.
            Content run(arrivals, http, logger, resources.Path(), folder);
            // In a lambda this leaves only the lambda, and works because it returns nothing.
            ASSERT_TRUE(
                Await(run.OpenCatalogue({"", server.Url("/list.hash")}, {"", server.Url("/list.json")})).Result());
            const LoadedTune tune = run.Load<Tune>("Music/War");
            EXPECT_EQ(Await(tune).Succeeded(), succeeds) << tune.Error();
            if (tune.Succeeded()) {
                EXPECT_EQ(tune.Result()->notes, notes);
            }
            EXPECT_EQ(Await(run.DownloadSize({"Music/War"})).Result(), left);
        };
        // The first run fails but keeps its 100,000 bytes, so 11 are left to fetch. The second
        // asks for what follows them and is complete.
        load(false, 11);
        load(true, 0);
        EXPECT_EQ(range, "Range: bytes=100000-");
    }
}

}  // namespace
}  // namespace zandrel
