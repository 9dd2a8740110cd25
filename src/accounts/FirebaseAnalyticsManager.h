#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "core/EventParameters.h"

namespace zandrel {

/// A service that counts what players do, where the machine has one.
class IAnalyticsService {
public:
    using Parameters = std::vector<std::pair<std::string, EventParameters::Value>>;

    virtual ~IAnalyticsService() = default;
    virtual void LogEvent(const std::string& name, const Parameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};

/// The door to that service. Parameters are collected first and leave with the event that is sent next.
class FirebaseAnalyticsManager {
public:
    /// None: whatever is reported goes nowhere.
    IAnalyticsService* service = nullptr;

    void SetEventParameter(const std::string& name, EventParameters::Value value);
    void ClearEventParameters() { eventParameters.clear(); }
    void SendEventWithParameters(const std::string& eventName);
    void SetUserProperty(const std::string& name, const std::string& property) const;
    /// Nothing for a change without a source.
    void SendVirtualCurrencyEvent(const std::string& sourceName, const std::string& currencyName, int currencyDelta);

private:
    IAnalyticsService::Parameters eventParameters;
};

}  // namespace zandrel
