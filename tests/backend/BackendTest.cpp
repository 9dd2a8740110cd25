#include <gtest/gtest.h>

#include "RecordingLogger.h"
#include "TemporaryFolder.h"
#include "WaitUntil.h"
#include "backend/LocalBackend.h"
#include "backend/Request.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "system/net/HttpClient.h"

namespace zandrel {
namespace {

BackendSettings SettingsFor(const std::filesystem::path& folder) {
    return {.folder = folder,
            .resources = std::filesystem::path(BUILD_FOLDER) / "data/Resources",
            .port = 0,
            .takesFreePorts = true};
}

struct Asker {
    HttpReply Send(HttpRequest request) {
        std::optional<HttpReply> answer;
        http.Send(std::move(request), [&](const HttpReply& reply) { answer = reply; });
        WaitUntil([&] { return answer.has_value(); }, [&] { arrivals.Deliver(); });
        return answer.value();
    }

    RecordingLogger logger;
    Arrivals arrivals{logger};
    HttpClient http{arrivals};
};

const std::pair<std::string, std::string> JSON_BODY{"Content-Type", "application/json"};

TEST(BackendTest, OneServesAllOnThisMachine) {
    const TemporaryFolder folder;
    const SystemClock clock;
    RecordingLogger logger;
    auto first = std::make_unique<LocalBackend>(SettingsFor(folder.Path()), clock, logger);
    LocalBackend second(SettingsFor(folder.Path()), clock, logger);
    EXPECT_TRUE(first->IsOwn());
    EXPECT_FALSE(second.IsOwn());
    EXPECT_EQ(first->Address(), second.Address());
    first.reset();
    EXPECT_TRUE(LocalBackend(SettingsFor(folder.Path()), clock, logger).IsOwn()) << "whoever comes next takes over";
}

TEST(BackendTest, AGameFindsItOnAThread) {
    const TemporaryFolder folder;
    RecordingLogger logger;
    const BackendThread backend(SettingsFor(folder.Path()), logger);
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

TEST(BackendTest, WebPagesAreKeptOut) {
    const SystemClock clock;
    RecordingLogger logger;
    const Backend backend(SettingsFor({}), clock, logger);
    Asker asker;
    const std::vector<std::pair<std::string, std::string>> cases[] = {
        {JSON_BODY, {"Origin", "https://example.org"}},
        {JSON_BODY, {"Host", "rebound.example.org"}},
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
    RecordingLogger logger;
    const Backend backend(SettingsFor({}), clock, logger);
    BackendSettings settings = SettingsFor({});
    settings.port = static_cast<std::uint16_t>(std::stoi(backend.Address().substr(backend.Address().rfind(':') + 1)));
    settings.takesFreePorts = false;
    EXPECT_THROW(Backend(settings, clock, logger), std::runtime_error);
}

TEST(BackendTest, ADamagedFileIsPutAside) {
    const TemporaryFolder folder;
    folder.Write("tables", "this is no database, but somebody may want it back");
    const SystemClock clock;
    RecordingLogger logger;
    EXPECT_TRUE(LocalBackend(SettingsFor(folder.Path()), clock, logger).IsKept());
    EXPECT_EQ(ReadFile(folder / "tables.aside1"), "this is no database, but somebody may want it back");
}

}  // namespace
}  // namespace zandrel
