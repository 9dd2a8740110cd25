#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/OrderedMap.h"
#include "core/Pending.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class AssetLoader;
class Content;
class Device;
class LumoLocalization;

enum class AssetBundleType { UNINITIALIZED = 0, ANIMATION_PREFAB = 1, SPRITE = 2, SOUND_EFFECTS = 3, MUSIC = 4 };

/// Whether the player agrees to a download, in ids of texts.
struct DownloadQuestion {
    std::string title = "Lobby/Dialog/DownloadSizeTitle";
    std::string message = "Lobby/Dialog/DownloadSizeMessage";
    std::string downloadSize;  // the token of the message: megabytes
    std::string agree = "Lobby/Dialog/Download";
    std::string refuse = "Generic/NotNow";
    std::function<void()> onAgreed;
};

/// Decides when content may be fetched. On a phone without a local network, the player is asked first, once in the life
/// of this; whoever agrees gets everything in the background. What breaks off goes on the next time.
class AssetBundleManager final : public Component {
public:
    AssetBundleManager(AssetLoader& assetLoader, Content& gameContent, const Device& ownDevice);

    /// Whoever shows something from a host says so before it is measured.
    void AddAddress(AssetBundleType type, const std::string& address);

    bool CanLoadRemoteAssets(AssetBundleType type) const;
    /// What is still to be fetched of that kind, in bytes.
    std::int64_t DownloadSize(AssetBundleType type) const;
    /// Raised when more may be loaded than before.
    Signal<> CanLoadRemoteAssetsChanged;
    /// While everything is fetched: bytes that are here, and all.
    Signal<std::int64_t, std::int64_t> DownloadProgressEvent;

    void GetDownloadSizeForRemoteAssetsIfNecessary();
    void ShowPromptAndDownloadRemoteAssetsIfNecessary();

    /// True while the player is in the lobby and nothing else wants an answer.
    std::function<bool()> canAsk;
    /// None: the player is not asked, and nothing is fetched.
    std::function<void(DownloadQuestion)> ask;

private:
    struct AddressableDownloadInfo {
        std::vector<std::string> addresses;
        std::int64_t downloadSize = 0;
    };

    Routine MeasureDownloadSize();
    Routine ShowPrompt();
    Routine DownloadAll();
    Routine ShowProgress();
    std::vector<AssetBundleType> Types() const;
    std::vector<std::string> AllAddresses() const;

    AssetLoader& loader;
    Content& content;
    const Device& device;
    LumoLocalization& localization;
    OrderedMap<AssetBundleType, AddressableDownloadInfo> downloadInfoMap;
    std::int64_t totalDownloadSize = -1;  // not measured yet
    bool hasPermissionToDownload = false;
    RoutineHandle measuring;
    RoutineHandle prompting;
    RoutineHandle downloading;
};

}  // namespace zandrel
