#pragma once

#include <optional>
#include <string>

#include "core/Pending.h"

namespace zandrel {

class Scene;
struct ClientServices;

/// The rules of the game, as the backend has them now: `hub.configurationDownloadManager`. What came once
/// serves every client that is made afterwards.
class ConfigurationDownloadManager {
public:
    explicit ConfigurationDownloadManager(Scene& owner) : scene(owner) {}

    enum class ConfigurationSource { RESOURCE, DOWNLOAD };
    /// Of the rules that were wanted last: from the first attempt on `DOWNLOAD`, also when it fails.
    ConfigurationSource Source() const { return source; }
    /// None until they have come: then those hold that came with the game.
    const std::optional<std::string>& ConfigurationBytes() const { return configurationBytes; }

    /// What cannot be read or played has not come either, and leaves what was there. The error is the id of a text.
    Pending<bool> Download(const ClientServices& services);
    /// The last ones that came are for another version of the game.
    bool WereRefused() const { return wereRefused; }
    /// Whether a client can be made with the rules that are there: a file of the game's own may be damaged.
    bool CanPlay(const ClientServices& services) const;
    /// Back to the rules that came with the game.
    void Forget() {
        configurationBytes.reset();
        wereRefused = false;
        source = ConfigurationSource::RESOURCE;
    }

private:
    Scene& scene;
    std::optional<std::string> configurationBytes;
    ConfigurationSource source = ConfigurationSource::RESOURCE;
    bool wereRefused = false;
};

}  // namespace zandrel
