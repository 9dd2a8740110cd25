#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "accounts/FirebaseAnalyticsManager.h"
#include "accounts/HttpCalls.h"
#include "core/EventParameters.h"
#include "core/Signal.h"

namespace zandrel {

class Clock;
class DeepLinkManager;
class LoggerBase;
struct ServiceAddresses;

/// Tells the backend what happens in the client, several events at once. They wait in memory until somebody is signed
/// in and the player's country is known. It outlives every client, and what waits with it.
class CustomMetricsManager {
public:
    using Json = nlohmann::ordered_json;

    struct Device {
        std::string model;
        std::string operatingSystem;
        std::string gameVersion;
        bool isFirstLoad = false;  // the game has never been opened here before
    };

    CustomMetricsManager(HttpClient& http, const ServiceAddresses& addresses, const Clock& clock, LoggerBase& logger,
                         Device device);

    /// Forwarded, the service for analytics hears of it, too. The same event is not recorded again within
    /// `debounceMilliseconds`.
    void LogEvent(const std::string& eventName, const EventParameters& parameters = {}, bool forwardToFirebase = false,
                  int debounceMilliseconds = 0);
    /// Something went wrong in the game itself.
    void ReportError(const std::string& message, const std::string& stackTrace);
    /// For developers: events are dated then, in seconds since 1970.
    void SetOverrideNow(std::int64_t seconds) { overrideNow = seconds * 1000; }
    /// Forced, also when there are few: the game may end any moment.
    void AttemptSendEvents(bool force);

    /// The client that makes the events; none between two of them.
    struct Client {
        std::function<bool()> isSignedIn;
        std::function<bool()> isAccountLoaded;
        std::function<void(const Json& events)> send;
        /// Which part of the interface is shown.
        std::function<std::string()> uiState;
    };
    void SetClient(std::optional<Client> newClient);

    // --- What the backend tells about the player ---------------------------------------------------------------------

    /// How often the player has come; -1 while it is not known.
    int SessionCount() const { return sessionCount; }
    void SetSessionCount(int count);
    Signal<int, int> SessionCountChanged;  // the old and the new one
    const std::map<std::string, std::string>& UserProperties() const { return userProperties; }
    void SetUserProperty(const std::string& name, const std::string& property) { userProperties[name] = property; }

    FirebaseAnalyticsManager analytics;
    /// With "log-metrics" in one of them, each event is written to the log.
    const DeepLinkManager* links = nullptr;

private:
    void Forward(const std::string& eventName, const Json& parameters);
    void Print(const Json& event) const;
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

    std::optional<Client> client;
    std::int64_t clientTime;  // when it was made
    std::optional<std::int64_t> overrideNow;
    int sessionCount = -1;
    std::map<std::string, std::string> userProperties;
    std::vector<Json> queue;
    std::map<std::string, std::int64_t> lastLogged;  // of those that are debounced
    std::optional<std::string> country;              // empty: it could not be found
    bool isFindingCountry = false;
};

}  // namespace zandrel
