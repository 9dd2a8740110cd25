#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "accounts/HttpCalls.h"
#include "core/EventParameters.h"

namespace zandrel {

class Clock;
class LoggerBase;
struct ServiceAddresses;

/// Tells the backend what happens in the client, several events at once. They wait in memory until somebody is signed
/// in and the player's country is known.
class CustomMetricsManager {
public:
    using Json = nlohmann::ordered_json;

    struct Device {
        std::string model;
        std::string operatingSystem;
        std::string gameVersion;
    };

    CustomMetricsManager(HttpClient& http, const ServiceAddresses& addresses, const Clock& clock, LoggerBase& logger,
                         Device device);

    /// The same event is not recorded again within `debounceMilliseconds`.
    void LogEvent(const std::string& eventName, const EventParameters& parameters = {}, int debounceMilliseconds = 0);
    /// Forced, also when there are few: the game may end any moment.
    void AttemptSendEvents(bool force);

    /// How events leave; none while the backend cannot take them.
    std::function<void(const Json& events)> send;
    std::function<bool()> canSend;
    /// Which part of the interface is shown; none before there is one.
    std::function<std::string()> uiState;

private:
    void FindCountry();
    void TakeCountry(const HttpReply& reply);
    Json Context(const std::string& eventName, const EventParameters& parameters, std::int64_t now) const;

    HttpCalls calls;
    const ServiceAddresses& addresses;
    const Clock& clock;
    LoggerBase& logger;
    Device device;
    const std::int64_t startTime;
    const std::string loadingId;

    std::vector<Json> queue;
    std::map<std::string, std::int64_t> lastLogged;  // of those that are debounced
    std::optional<std::string> country;              // empty: it could not be found
    bool isFindingCountry = false;
};

}  // namespace zandrel
