/*
 * Runs the loader of remote content against a small HTTP server on this machine. Publish writes a
 * catalogue, its hash and the content into a map of paths, and Answer serves requests from that
 * map. The client side advances only while frames run, so waiting always means playing frames
 * until a condition holds. On top of this the tests check which catalogue is chosen when some are
 * missing, how catalogue paths are rewritten, and when a player on a phone is asked before a
 * download.
 */
#include <gtest/gtest.h>
#include <map>
#include <mutex>

#include "TemporaryFolder.h"
#include "TestServer.h"
#include "WaitUntil.h"
#include "client/app/AssetBundleManager.h"
#include "client/app/AssetLoader.h"
#include "core/Format.h"
#include "engine/TestScene.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"
#include "protocol/GameVersion.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

struct Phone : Device {
    bool IsMobile() const override { return true; }
    Reachability NetworkReachability() const override { return network; }
    // Not constant, so that a test can change the connection while the manager is running.
    Reachability network = Reachability::CARRIER_DATA_NETWORK;
};

/// A host of this machine with some content, and a client that wants it.
struct RemoteContentTest : testing::Test, TestScene {
    /// Puts the list of one version there, with files of these sizes.
    void Publish(int gameVersion, int bundlesVersion, const std::map<std::string, std::size_t>& sizes) {
        // Answer reads the same map for the server, so both take the lock.
        const std::lock_guard lock(mutex);
        const std::string folder = Format("/bundles/{}/Android/", gameVersion);
        std::string list;
        for (const auto& [address, size] : sizes) {
            // The content is the first letter of the address, repeated. Two addresses with the
            // same letter and size would therefore share one digest and one file.
            const std::string bytes(size, address[0]);
            const std::string digest = ToHex(Sha256(bytes));
            // Files are stored under their digest, which the catalogue gives both as the file name
            // and as the checksum.
            files[folder + digest] = bytes;
            list += Format(R"({0}"{1}": {{"file": "{2}", "bytes": {3}, "sha256": "{2}"}})", list.empty() ? "" : ", ",
                           address, digest, size);
        }
        const std::string text = "{\"files\": {" + list + "}}";
        const std::string path = Format("{}catalog_{}", folder, bundlesVersion);
        files[path + ".json"] = text;
        // The hash covers the exact text of the catalogue, so it has to be made from the finished
        // string.
        files[path + ".hash"] = ToHex(Sha256(text));
    }
    void Answer(int socket, const std::string& request) {
        const std::lock_guard lock(mutex);
        // The path stands between the first two spaces of the request: in "GET /a HTTP/1.1" it
        // starts at 4 and is 2 long.
        const std::size_t start = request.find(' ') + 1;
        const auto file = files.find(request.substr(start, request.find(' ', start) - start));
        if (file == files.end()) return TestServer::Write(socket, "HTTP/1.1 404 No\r\nContent-Length: 0\r\n\r\n");
        const std::string head = Format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", file->second.size());
        // A HEAD request gets the same Content-Length but no body, which lets a client learn the
        // size without the download.
        TestServer::Write(socket, request.starts_with("HEAD") ? head : head + file->second);
    }
    template <class Condition>
    bool FramesUntil(Condition condition) {
        // Plays one frame between checks; without frames, nothing that has arrived would be
        // handled.
        return WaitUntil(condition, [this] { Frames(1); });
    }
    void Open(int bundlesVersion) {
        loader.Open(content, http, server.Url());
        loader.InitAddressables(bundlesVersion);
        ASSERT_TRUE(FramesUntil([&] { return loader.AddressablesInit(); }));
    }

    std::mutex mutex;  // guards the files
    std::map<std::string, std::string> files;
    // Declared after the mutex and the files, so that it is destroyed before them and can't answer
    // from a map that is gone.
    const TestServer server{[this](int socket, const std::string& request) { Answer(socket, request); }};
    TemporaryFolder folder;
    HttpClient http{arrivals};
    Content content{arrivals, http, logger, folder.Path(), folder / "downloads"};
    AssetLoader& loader = scene.System<AssetLoader>();
    Phone phone;
    AssetBundleManager& bundles = scene.Create("bundles").Add<AssetBundleManager>(loader, content, phone);
};

TEST_F(RemoteContentTest, ThePreviousVersionsStandInForAMissingOne) {
    // Version 12 is requested each time. The number of failures shows the order of the search:
    // this game version with 12, the previous game version with 12, then both again with 11. In
    // the last case all four are missing; the loader settles on 10 and has no content.
    const struct {
        int gameVersion;
        int bundlesVersion;
        int chosen;
        int failures;
    } cases[] = {{GAME_VERSION, 12, 12, 0},
                 {GAME_VERSION - 1, 12, 12, 1},
                 {GAME_VERSION, 11, 11, 2},
                 {GAME_VERSION - 1, 11, 11, 3},
                 {GAME_VERSION, 7, 10, 4}};
    for (const auto& [gameVersion, bundlesVersion, chosen, failures] : cases) {
        files.clear();
        logger.Clear();
        Publish(gameVersion, bundlesVersion, {{"Music/War", 100}});
        // Each case needs its own loader, since one that is initialised doesn't change its version
        // any more.
        TestScene other;
        HttpClient otherHttp(other.arrivals);
        Content otherContent(other.arrivals, otherHttp, other.logger, folder.Path(), folder / "other");
        // The cases share this folder, and a catalogue kept from the case before could hide a
        // missing one.
        otherContent.EmptyDownloads();
        auto& otherLoader = other.scene.System<AssetLoader>();
        otherLoader.Open(otherContent, otherHttp, server.Url());
        std::string order;
        otherLoader.CallAfterAddressablesInit([&] {
            order += "1";
            // The exception must not keep the next callback from running, which is why the order
            // has to reach "12".
            throw std::runtime_error("a broken screen");
        });
        otherLoader.CallAfterAddressablesInit([&] { order += "2"; });
        otherLoader.InitAddressables(12);
        ASSERT_TRUE(WaitUntil([&] { return order == "12"; }, [&] { other.Frames(1); }));
        EXPECT_EQ(otherLoader.BundlesVersion(), chosen);
        EXPECT_EQ(otherContent.Has("Music/War"), failures < 4);
        int missing = 0;
        // Each search starts one character after the last hit, so every message is counted once.
        for (std::size_t at = 0; (at = other.logger.Text().find("does not exist", at)) != std::string::npos; ++at)
            ++missing;
        EXPECT_EQ(missing, failures);
    }
}

TEST_F(RemoteContentTest, OnlyTheNumberOfAListIsReplaced) {
    Publish(GAME_VERSION, 7, {});
    Open(7);
    EXPECT_EQ(loader.ReplaceCatalogVersionInPath("x/catalog_123.hash"), "x/catalog_7.hash");
    // A path changes only if its last part is "catalog_", then digits, then the extension at the
    // very end. These lack the digits, the underscore or the right ending, or have the number in a
    // folder.
    for (const char* path : {"x/catalog_5.json.bak", "x/catalog.json", "x/catalog_.json", "catalog_1/a.json", ""})
        EXPECT_EQ(loader.ReplaceCatalogVersionInPath(path), path);
    // The loader already runs with 7, so another number is refused with a message.
    loader.InitAddressables(8);
    EXPECT_TRUE(logger.Contains("cannot change to 8"));
}

TEST_F(RemoteContentTest, APlayerOnThePhoneIsAskedOnceAndThenGetsEverything) {
    // Together 2,345,678 bytes. Divided by a million and cut to one decimal, that is the "2.3" in
    // the question.
    Publish(GAME_VERSION, 1, {{"Music/War", 2'000'000}, {"Guardians/Wizard", 345'678}});
    bundles.AddAddress(AssetBundleType::MUSIC, "Music/War");
    bundles.AddAddress(AssetBundleType::SPRITE, "Guardians/Wizard");
    bool isInLobby = false;
    std::vector<DownloadQuestion> questions;
    bundles.canAsk = [&] { return isInLobby; };
    bundles.ask = [&](DownloadQuestion question) { questions.push_back(std::move(question)); };
    int changes = 0;
    bundles.CanLoadRemoteAssetsChanged.Add([&] { ++changes; });
    std::vector<std::int64_t> progress;
    bundles.DownloadProgressEvent.Add([&](std::int64_t here, std::int64_t all) {
        EXPECT_EQ(all, 2'345'678);
        progress.push_back(here);
    });

    // Nobody has agreed yet, so the answer depends on the connection alone: no over carrier data,
    // yes over a local network.
    EXPECT_FALSE(bundles.CanLoadRemoteAssets(AssetBundleType::MUSIC));
    phone.network = Reachability::LOCAL_AREA_NETWORK;
    EXPECT_TRUE(bundles.CanLoadRemoteAssets(AssetBundleType::MUSIC));
    phone.network = Reachability::CARRIER_DATA_NETWORK;

    // Called before the catalogue is open; the request has to be remembered until the sizes are
    // known.
    bundles.GetDownloadSizeForRemoteAssetsIfNecessary();
    Open(1);
    // Enough frames for the question to come up, while canAsk still holds it back.
    Frames(20);
    EXPECT_TRUE(questions.empty()) << "not in a match";
    isInLobby = true;
    Frames(3);
    ASSERT_EQ(questions.size(), 1U);
    EXPECT_EQ(questions[0].downloadSize, "2.3");
    // An open question is no consent yet.
    EXPECT_FALSE(bundles.CanLoadRemoteAssets(AssetBundleType::MUSIC));

    questions[0].onAgreed();
    // Agreeing announces the change at once, without another frame.
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(bundles.CanLoadRemoteAssets(AssetBundleType::MUSIC));
    ASSERT_TRUE(FramesUntil([&] { return !progress.empty() && progress.back() == 2'345'678; }));
    // The number of bytes must never fall from one report to the next.
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));

    // Whoever has it all is never asked.
    auto& next = scene.Create("next").Add<AssetBundleManager>(loader, content, phone);
    next.AddAddress(AssetBundleType::MUSIC, "Music/War");
    // Uses the same function, so a second question would land in the same list and raise its size
    // above 1.
    next.ask = bundles.ask;
    next.GetDownloadSizeForRemoteAssetsIfNecessary();
    Frames(20);
    // The phone is still on carrier data; loading is allowed because nothing is left to download.
    EXPECT_TRUE(next.CanLoadRemoteAssets(AssetBundleType::MUSIC));
    EXPECT_EQ(questions.size(), 1U);
}

}  // namespace

}  // namespace zandrel
