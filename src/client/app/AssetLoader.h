#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Pending.h"

namespace zandrel {

class Content;
class HttpClient;
class LoggerBase;
class Scene;
struct ContentLocation;

/// Opens what a host has for this version of the game beyond what came with it: `hub.assetLoader`. It
/// happens once in a run; a restart of the client changes nothing.
///
/// On the host, the content of game version 134 lies below "/bundles/134", and the list of its fifth version is
/// "/bundles/134/Android/catalog_5.json", with its SHA-256 in "catalog_5.hash".
class AssetLoader {
public:
    explicit AssetLoader(Scene& owner) : scene(owner) {}

    /// Without a host, what came with the game is all there is. Both services outlive this.
    void Open(Content& gameContent, HttpClient& httpClient, std::string hostAddress);

    /// Looks for the list of this version, then for those of the version before.
    void InitAddressables(int bundlesVersion);
    bool AddressablesInit() const { return addressablesInit; }
    /// At once, or as soon as the list is there or known to be missing.
    void CallAfterAddressablesInit(std::function<void()> action);

    const std::string& GetHttpURL() const { return httpURL; }
    const std::string& RemoteBaseUrl() const { return remoteBaseUrl; }
    /// -1 before one was chosen.
    int BundlesVersion() const { return usedBundlesVersion; }

    /// A path that ends in "catalog_3.json" or "catalog_3.hash", with the number of the version in use.
    std::string ReplaceCatalogVersionInPath(std::string_view path) const;

private:
    Routine Initialize();
    Routine CheckRemoteBaseURLExists();
    Pending<std::string> ReadText(const ContentLocation& location) const;
    void FinishInitialization();

    Scene& scene;
    Content* content = nullptr;
    HttpClient* http = nullptr;
    std::string httpURL;
    std::string remoteBaseUrl;
    int wantedBundlesVersion = -1;
    int usedBundlesVersion = -1;
    bool hasBegun = false;
    bool hasFoundList = false;
    bool addressablesInit = false;
    std::vector<std::function<void()>> actionsToCall;
};

}  // namespace zandrel
