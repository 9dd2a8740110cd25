#pragma once

#include <cstdint>

#include "client/app/AssetBundleManager.h"
#include "client/app/ClientManager.h"

namespace zandrel {

class ProgressBar;
class Text;

/// Asks on a phone whether more content may be fetched, and shows how far that is.
class ContentDownloadUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void Build();
    void Ask(const DownloadQuestion& question) const;
    void ShowProgress(std::int64_t here, std::int64_t all) const;

    SceneObject* progress = nullptr;
    ProgressBar* bar = nullptr;
    Text* line = nullptr;
    Subscription news;
};

}  // namespace zandrel
