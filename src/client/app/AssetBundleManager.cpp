/*
 * Measures what the registered addresses still have to download, asks the player on a phone
 * without a local network, and fetches everything after a yes. Measuring waits for the asset
 * loader and leads to ShowPrompt if anything is missing; agreement starts DownloadAll and
 * ShowProgress side by side. CanLoadRemoteAssetsChanged tells listeners to ask CanLoadRemoteAssets
 * again. The size of a type falls to 0 once it is fetched, while the total keeps its measured
 * value.
 */
#include "client/app/AssetBundleManager.h"

#include <fmt/ranges.h>
#include <utility>

#include "client/app/AssetLoader.h"
#include "client/app/LumoLocalization.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

constexpr double BYTES_PER_MEGABYTE = 1'000'000;
constexpr double SECONDS_BETWEEN_NEWS = 0.25;

}  // namespace

AssetBundleManager::AssetBundleManager(AssetLoader& assetLoader, Content& gameContent, const Device& ownDevice)
    : loader(assetLoader), content(gameContent), device(ownDevice), localization(scene.System<LumoLocalization>()) {}

void AssetBundleManager::AddAddress(AssetBundleType type, const std::string& address) {
    if (!address.empty()) downloadInfoMap[type].addresses.push_back(address);
}

bool AssetBundleManager::CanLoadRemoteAssets(AssetBundleType type) const {
    if (!device.IsMobile() || device.NetworkReachability() == Reachability::LOCAL_AREA_NETWORK) return true;
    // Until everything is measured, a phone without a local network gets a no, even for files it
    // already has.
    if (totalDownloadSize < 0) return false;
    if (hasPermissionToDownload) return true;
    const AddressableDownloadInfo* info = downloadInfoMap.Find(type);
    // No permission is needed where nothing is left to fetch. A type without addresses has no size
    // of its own and is judged by the total.
    return (info ? info->downloadSize : totalDownloadSize) == 0;
}

std::int64_t AssetBundleManager::DownloadSize(AssetBundleType type) const {
    const AddressableDownloadInfo* info = downloadInfoMap.Find(type);
    return info ? info->downloadSize : 0;
}

void AssetBundleManager::GetDownloadSizeForRemoteAssetsIfNecessary() {
    if (device.IsMobile() && totalDownloadSize < 0 && !measuring.Running()) Start(MeasureDownloadSize(), measuring);
}

Routine AssetBundleManager::MeasureDownloadSize() {
    co_await Until([this] { return loader.AddressablesInit(); });
    std::int64_t total = 0;
    for (const AssetBundleType type : Types()) {
        AddressableDownloadInfo& info = downloadInfoMap.At(type);
        const Pending<std::int64_t> size = content.DownloadSize(info.addresses);
        co_await size;
        if (size.Failed()) {
            scene.logger.Warn("GetDownloadSizeForRemoteAssets failed for AssetBundleType {0} (is there a typo?): {1}",
                              NameOf(type), fmt::join(info.addresses, ", "));
        }
        // A failed measurement counts as nothing to fetch, so it neither raises the total nor
        // keeps CanLoadRemoteAssets from saying yes for this type later.
        info.downloadSize = size.Succeeded() ? size.Result() : 0;
        total += info.downloadSize;
    }
    totalDownloadSize = total;
    scene.logger.Info("AssetBundleManager.GetDownloadSizeForRemoteAssets {0} bytes total", total);
    // With something to fetch, the signal is left to ShowPrompt, which raises it on a local
    // network or after the player agrees.
    total > 0 ? ShowPromptAndDownloadRemoteAssetsIfNecessary() : CanLoadRemoteAssetsChanged.Raise();
}

void AssetBundleManager::ShowPromptAndDownloadRemoteAssetsIfNecessary() {
    if (device.IsMobile() && !prompting.Running()) Start(ShowPrompt(), prompting);
}

Routine AssetBundleManager::ShowPrompt() {
    co_await Until([this] { return loader.AddressablesInit() && (!canAsk || canAsk()); });
    // Checked after the wait, since the phone may have reached a local network meanwhile; then
    // there is nothing to ask.
    if (totalDownloadSize <= 0 || device.NetworkReachability() == Reachability::LOCAL_AREA_NETWORK) {
        CanLoadRemoteAssetsChanged.Raise();
        co_return;
    }
    DownloadQuestion question;
    question.downloadSize =
        localization.CurrentCulture().Decimal(static_cast<double>(totalDownloadSize) / BYTES_PER_MEGABYTE, 1);
    question.onAgreed = [this] {
        // The permission comes before the signal, whose listeners may ask CanLoadRemoteAssets at
        // once. DownloadAll starts before ShowProgress, which ends when it sees no download
        // running.
        hasPermissionToDownload = true;
        Start(DownloadAll(), downloading);
        Start(ShowProgress());
        CanLoadRemoteAssetsChanged.Raise();
    };
    if (ask) ask(std::move(question));
}

Routine AssetBundleManager::DownloadAll() {
    for (const AssetBundleType type : Types()) {
        AddressableDownloadInfo& info = downloadInfoMap.At(type);
        if (info.downloadSize == 0) continue;
        const auto files =
            content.LoadAll<ContentFile>(info.addresses, [this](const std::string& address, const ContentFile&) {
                scene.logger.Warn("LoadAssetsAsync {0}", address);
            });
        co_await files;
        // After a failure the size stays, so a later agreement tries this type again and skips
        // those at 0.
        if (files.Succeeded()) info.downloadSize = 0;
    }
}

Routine AssetBundleManager::ShowProgress() {
    // Taken once at the start: AllAddresses leaves out types at size 0, and DownloadAll sets them
    // to 0 one by one.
    const std::vector<std::string> addresses = AllAddresses();
    while (true) {
        // Read before the measurement, so that one last report follows the end. With 10 MB in
        // total and 4 MB left, listeners hear 6 MB of 10.
        const bool isOver = !downloading.Running();
        const Pending<std::int64_t> left = content.DownloadSize(addresses);
        co_await left;
        if (left.Succeeded()) DownloadProgressEvent.Raise(totalDownloadSize - left.Result(), totalDownloadSize);
        if (isOver) co_return;
        co_await RealSeconds(SECONDS_BETWEEN_NEWS);
    }
}

// A routine keeps these and not its place in the map, which may go before the routine does.
std::vector<AssetBundleType> AssetBundleManager::Types() const {
    std::vector<AssetBundleType> types;
    for (const auto& [type, info] : downloadInfoMap)
        types.push_back(type);
    return types;
}

std::vector<std::string> AssetBundleManager::AllAddresses() const {
    std::vector<std::string> all;
    for (const auto& [type, info] : downloadInfoMap) {
        if (info.downloadSize > 0) all.insert(all.end(), info.addresses.begin(), info.addresses.end());
    }
    return all;
}

}  // namespace zandrel
