/*
 * Looks for a list of content on the host, opens it, and then runs whatever waited for it. Open
 * must come first, as it sets the services that the routines use. InitAddressables starts
 * Initialize, which lets CheckRemoteBaseURLExists choose the address and the version and then has
 * `content` open the list, with hooks that lead back into this class. A missing list also ends in
 * FinishInitialization, so the actions queued by CallAfterAddressablesInit run in that case too.
 */
#include "client/app/AssetLoader.h"

#include <algorithm>
#include <utility>

#include "core/Files.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"
#include "protocol/GameVersion.h"

namespace zandrel {

namespace {

constexpr double PROBE_SECONDS = 5;
constexpr int BUNDLES_VERSION_WITHOUT_LIST = 10;

/// Where a list may lie, when the versions of game and content were not raised together.
struct Probe {
    int gameVersionsBack;
    int bundlesVersionsBack;
    const char* name;
    const char* found;
    const char* next;  // goes on with an address
};
// The order of the tries: for game version 134 and bundles version 5 these are 134 with 5, 133
// with 5, 134 with 4 and 133 with 4.
constexpr Probe PROBES[] = {
    {0, 0, "", "", " (did you forget to upload bundles?); retrying with previous gameVersion: "},
    {1, 0, "#2", "remoteCatalogURL(previous GameVersion) ", "; retrying with previous bundlesVersion: "},
    {0, 1, "#3", "remoteCatalogURL(previous bundlesVersion) ",
     "; retrying with previous bundlesVersion + previous GameVersion: "},
    {1, 1, "#4", "remoteCatalogURL(previous bundlesVersion + previous GameVersion) ", "; defaulting to "},
};

std::string CatalogUrl(const std::string& baseUrl, int bundlesVersion, const char* ending) {
    return Format("{0}/Android/catalog_{1}.{2}", baseUrl, bundlesVersion, ending);
}

}  // namespace

void AssetLoader::Open(Content& gameContent, HttpClient& httpClient, std::string hostAddress) {
    content = &gameContent;
    http = &httpClient;
    httpURL = std::move(hostAddress);
    // The paths built from this add their own slash. A host of nothing but slashes ends up empty
    // and counts as none.
    while (httpURL.ends_with('/'))
        httpURL.pop_back();
}

void AssetLoader::InitAddressables(int bundlesVersion) {
    if (hasBegun) {
        // Whatever is asked the second time, nothing starts again. The warning compares with the
        // version in use, which may be one below the version first asked for.
        if (hasFoundList && bundlesVersion != usedBundlesVersion) {
            scene.logger.Warn(
                "AssetLoader.InitAddressables already init to bundlesVersion {0} (cannot change to {1}), re-initializing "
                "addressables is not supported",
                usedBundlesVersion, bundlesVersion);
        }
        return;
    }
    hasBegun = true;
    wantedBundlesVersion = bundlesVersion;
    // There is nothing to look for, so this finishes within the call, and the queued actions run
    // before it returns.
    if (httpURL.empty() || bundlesVersion < 0) {
        usedBundlesVersion = BUNDLES_VERSION_WITHOUT_LIST;
        return FinishInitialization();
    }
    scene.Start(Initialize());
}

// It belongs to no object, so that a restart of the client does not break it off.
Routine AssetLoader::Initialize() {
    const RoutineHandle check = scene.Start(CheckRemoteBaseURLExists());
    // The check sets `remoteBaseUrl` and `usedBundlesVersion`, from which both addresses below are
    // built.
    co_await check;
    content->readText = [this](const ContentLocation& location) { return ReadText(location); };
    content->transformId = [this](const ContentLocation& location) { return ReplaceCatalogVersionInPath(location.id); };
    const ContentLocation hash{"RemoteHash", CatalogUrl(remoteBaseUrl, usedBundlesVersion, "hash")};
    const ContentLocation list{"RemoteCatalog", CatalogUrl(remoteBaseUrl, usedBundlesVersion, "json")};
    const Pending<bool> opening = content->OpenCatalogue(hash, list);
    co_await opening;
    // A failure is only logged; those who wait go on with what came with the game.
    if (opening.Failed()) scene.logger.Warn("AssetLoader there is no remote content: {0}", opening.Error());
    FinishInitialization();
}

Routine AssetLoader::CheckRemoteBaseURLExists() {
    constexpr const char* PLACE = "InitAddressables.CheckRemoteBaseURLExists";
    const auto baseUrlOf = [this](const Probe& probe) {
        return Format("{0}/bundles/{1}", httpURL, GAME_VERSION - probe.gameVersionsBack);
    };
    const auto urlOf = [&](const Probe& probe) {
        return CatalogUrl(baseUrlOf(probe), wantedBundlesVersion - probe.bundlesVersionsBack, "json");
    };
    // If all four tries fail, this address without a game version stays, and Initialize still
    // tries to open a list below it.
    remoteBaseUrl = httpURL + "/bundles";
    for (const Probe& probe : PROBES) {
        HttpRequest request;
        // HEAD tells whether the list is there without fetching it. A request that runs out of
        // time counts as a missing list, so the four tries wait about 20 seconds at the most.
        request.method = HttpMethod::HEAD;
        request.url = urlOf(probe);
        request.timeLimitSeconds = PROBE_SECONDS;
        const Pending<HttpReply> reply = http->Send(request);
        co_await reply;
        if (reply.Result().Succeeded()) {
            scene.logger.Info("{0}{1}: {2}{3} exists", PLACE, probe.name, probe.found, request.url);
            remoteBaseUrl = baseUrlOf(probe);
            usedBundlesVersion = wantedBundlesVersion - probe.bundlesVersionsBack;
            hasFoundList = true;
            co_return;
        }
        const bool isLast = &probe == std::end(PROBES) - 1;
        scene.logger.Warn("{0}{1}: {2} does not exist{3}{4}", PLACE, probe.name, request.url, probe.next,
                          isLast ? remoteBaseUrl : urlOf(*(&probe + 1)));
    }
    usedBundlesVersion = BUNDLES_VERSION_WITHOUT_LIST;
}

void AssetLoader::FinishInitialization() {
    // Set before the actions run, so that one which calls CallAfterAddressablesInit is served at
    // once and not queued in a list that is not emptied again.
    addressablesInit = true;
    for (const auto& action : std::exchange(actionsToCall, {}))
        Guard(scene.logger, "AssetLoader", action);
}

void AssetLoader::CallAfterAddressablesInit(std::function<void()> action) {
    if (addressablesInit) return action();
    actionsToCall.push_back(std::move(action));
}

std::string AssetLoader::ReplaceCatalogVersionInPath(std::string_view path) const {
    constexpr std::string_view NAME = "catalog_";
    const std::size_t name = path.rfind(NAME);
    const std::size_t point = path.rfind('.');
    if (name == std::string_view::npos || point == std::string_view::npos) return std::string(path);
    const std::size_t start = name + NAME.size();
    const std::string_view ending = path.substr(point);
    // At least one digit is needed: "catalog_.json" stays as it is. With version 4 in use,
    // "Android/catalog_5.json" becomes "Android/catalog_4.json", while "catalog_5.bin" is not
    // touched.
    const bool hasNumber = point > start && std::all_of(path.begin() + static_cast<std::ptrdiff_t>(start),
                                                        path.begin() + static_cast<std::ptrdiff_t>(point),
                                                        [](char digit) { return digit >= '0' && digit <= '9'; });
    if (!hasNumber || (ending != ".json" && ending != ".hash")) return std::string(path);
    return Format("{0}{1}{2}", path.substr(0, start), usedBundlesVersion, ending);
}

// A new list is noticed at once, whatever stands between the host and the player.
Pending<std::string> AssetLoader::ReadText(const ContentLocation& location) const {
    const Promise<std::string> promise(scene.arrivals);
    HttpRequest request;
    request.url = ReplaceCatalogVersionInPath(location.id);
    if (location.key.ends_with("RemoteHash")) {
        request.headers.emplace_back("Cache-Control", "max-age=0, no-cache, no-store");
        request.headers.emplace_back("Pragma", "no-cache");
    }
    // The reply may come after this returns, so the promise and the location are copied into the
    // lambda.
    http->Send(std::move(request), [promise, location](const HttpReply& reply) {
        if (reply.Succeeded()) return promise.Succeed(reply.body);
        promise.Fail(Format("Unable to load asset of type text from location {0}.", location.id));
    });
    return promise.Ask();
}

}  // namespace zandrel
