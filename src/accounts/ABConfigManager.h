#pragma once

#include <map>
#include <optional>
#include <string>

#include "core/Signal.h"

namespace zandrel {

class ServerResponseHandler;

/// Values by which the backend lets some players try what others do not. They come with the account.
class ABConfigManager {
public:
    explicit ABConfigManager(ServerResponseHandler& serverResponses);

    bool IsLoaded() const { return values.has_value(); }
    /// The default stands for what the backend does not name, and for everything before it has spoken.
    std::string GetString(const std::string& key, const std::string& defaultValue) const;
    int GetInt(const std::string& key, int defaultValue) const;

    /// Each time the values have come.
    Signal<> Loaded;

private:
    std::optional<std::map<std::string, std::string>> values;
    Subscription changes;
};

}  // namespace zandrel
