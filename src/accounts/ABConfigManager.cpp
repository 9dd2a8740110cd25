/*
 * Answers questions for configuration values from three layers: overrides first, then what the
 * server sent, then the caller's default. Server values arrive through a subscription, overrides
 * through the link that opened the game or SetOverrideString, and both raise Loaded.
 */
#include "accounts/ABConfigManager.h"

#include "accounts/DeepLinkManager.h"
#include "accounts/ServerResponseHandler.h"
#include "core/LoggerBase.h"
#include "core/Text.h"

namespace zandrel {

ABConfigManager::ABConfigManager(ServerResponseHandler& serverResponses, const DeepLinkManager& links,
                                 LoggerBase& logger)
    : changes(serverResponses.ABConfigChanged.Subscribe([this](const ServerResponseHandler::Texts& received) {
          // The whole set is replaced, so a key that the new one lacks falls back to its default.
          // Overrides stay.
          values = received;
          Loaded.Raise();
      })) {
    // Overrides raise Loaded from within the constructor, before anybody can have subscribed;
    // later listeners have to ask for the values themselves.
    const auto wanted = links.Parameters().find("ab-config");
    const bool isTest = links.Parameters().contains("release-test");
    if (isTest && wanted != links.Parameters().end()) ReadOverrides(wanted->second.value_or(""), logger);
}

void ABConfigManager::ReadOverrides(const std::string& pairs, LoggerBase& logger) {
    for (const std::string_view pair : Split(pairs, ',')) {
        const auto words = Split(pair, ':');
        // "a:1" is a pair; "a" and "a:1:2" are logged and skipped, and the pairs after them still
        // count.
        if (words.size() == 2) {
            logger.Info("ABConfigManager() setting override pair: {0}={1}", words[0], words[1]);
            SetOverrideString(std::string(words[0]), std::string(words[1]));
        } else {
            logger.Error("ABConfigManager() Invalid abconfig deeplink value: {0}", pair);
        }
    }
}

void ABConfigManager::SetOverrideString(const std::string& key, const std::string& value) {
    overrides[key] = value;
    Loaded.Raise();
}

ABConfigManager::ConfigSource ABConfigManager::GetSource(const std::string& key) const {
    if (overrides.contains(key)) return ConfigSource::OVERRIDE;
    return values && values->contains(key) ? ConfigSource::SERVER : ConfigSource::DEFAULT;
}

std::string ABConfigManager::GetString(const std::string& key, const std::string& defaultValue) const {
    if (const auto changed = overrides.find(key); changed != overrides.end()) return changed->second;
    if (!values) return defaultValue;
    const auto found = values->find(key);
    return found == values->end() ? defaultValue : found->second;
}

int ABConfigManager::GetInt(const std::string& key, int defaultValue) const {
    // Text that is no number gives the default too, even where an override supplied it.
    return ParseNumber<int>(GetString(key, "")).value_or(defaultValue);
}

}  // namespace zandrel
