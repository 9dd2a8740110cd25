#include "accounts/ABConfigManager.h"

#include "accounts/ServerResponseHandler.h"
#include "core/Text.h"

namespace zandrel {

ABConfigManager::ABConfigManager(ServerResponseHandler& serverResponses)
    : changes(serverResponses.ABConfigChanged.Subscribe([this](const ServerResponseHandler::Texts& received) {
          values = received;
          Loaded.Raise();
      })) {}

std::string ABConfigManager::GetString(const std::string& key, const std::string& defaultValue) const {
    if (!values) return defaultValue;
    const auto found = values->find(key);
    return found == values->end() ? defaultValue : found->second;
}

int ABConfigManager::GetInt(const std::string& key, int defaultValue) const {
    return ParseNumber<int>(GetString(key, "")).value_or(defaultValue);
}

}  // namespace zandrel
