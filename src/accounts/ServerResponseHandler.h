#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "core/Signal.h"
#include "schema/Types.h"

namespace ServerResponses {
class ServerResponses_ServerResponse;
}

namespace zandrel {

class DataWrapper;
class LoggerBase;
class UserStateManager;

/// Applies the changes that the backend attaches to its answers and messages. All values are absolute. Whoever keeps
/// one of them listens.
class ServerResponseHandler {
public:
    using Response = ::ServerResponses::ServerResponses_ServerResponse;
    using Texts = std::map<std::string, std::string>;

    ServerResponseHandler(UserStateManager& userState, LoggerBase& logger);

    /// Nothing when the message has no changes. A change that fails costs itself alone. `taken` may take one before
    /// the others hear of it.
    void HandleServerResponse(const DataWrapper& message, const std::function<bool(const Response&)>& taken = {});

    Signal<int, std::uint32_t> ConfigurationChanged;          // its version and hash
    Signal<MetaID, int, const std::string&> CurrencyChanged;  // the balance, and what changed it
    Signal<MetaID, int, int> ItemScrollsChanged;              // spent and unspent
    Signal<int, std::int64_t> MetaLevelReached;               // when
    Signal<const std::string&, bool> NewTagChanged;
    Signal<const Texts&> QuestsChanged;  // progress by quest
    Signal<int> SessionCounted;
    Signal<const Texts&> ABConfigChanged;
    Signal<const std::string&, const std::string&> UserPropertyChanged;

private:
    void Apply(const Response& response);

    UserStateManager& userState;
    LoggerBase& logger;
};

}  // namespace zandrel
