#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/Signal.h"

namespace zandrel {

class DeepLinkManager;
class LoggerBase;
class ServerResponseHandler;

/// Values by which the backend lets some players try what others do not. They come with the account. Whoever tests the
/// game can open it with others, such as "?release-test&ab-config=rvb_royale:ROYALE_MODE,more_rewarded_ads:0".
class ABConfigManager {
public:
    ABConfigManager(ServerResponseHandler& serverResponses, const DeepLinkManager& links, LoggerBase& logger);

    bool IsLoaded() const { return values.has_value(); }
    /// The default stands for what the backend does not name, and for everything before it has spoken.
    std::string GetString(const std::string& key, const std::string& defaultValue) const;
    int GetInt(const std::string& key, int defaultValue) const;

    enum class ConfigSource { NONE = 0, DEFAULT = 1, OVERRIDE = 2, SERVER = 3 };
    ConfigSource GetSource(const std::string& key) const;
    /// Stands for this run, whatever the backend says.
    void SetOverrideString(const std::string& key, const std::string& value);

    /// Each time the values have come, or one of them was set.
    Signal<> Loaded;

private:
    void ReadOverrides(const std::string& pairs, LoggerBase& logger);

    std::optional<std::map<std::string, std::string>> values;
    std::map<std::string, std::string> overrides;
    Subscription changes;
};

}  // namespace zandrel
