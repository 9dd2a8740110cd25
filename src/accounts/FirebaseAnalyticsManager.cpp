/*
 * Collects event parameters and passes them on with the next event, if a service is set. All
 * events share one list of pending parameters, so whatever is set and not cleared leaves with
 * whichever event comes first.
 */
#include "accounts/FirebaseAnalyticsManager.h"

namespace zandrel {

void FirebaseAnalyticsManager::SetEventParameter(const std::string& name, EventParameters::Value value) {
    eventParameters.emplace_back(name, std::move(value));
}

void FirebaseAnalyticsManager::SendEventWithParameters(const std::string& eventName) {
    // Empties the list even without a service, so that nothing piles up.
    const IAnalyticsService::Parameters parameters = std::exchange(eventParameters, {});
    if (service) service->LogEvent(eventName, parameters);
}

void FirebaseAnalyticsManager::SetUserProperty(const std::string& name, const std::string& property) const {
    if (service) service->SetUserProperty(name, property);
}

void FirebaseAnalyticsManager::SendVirtualCurrencyEvent(const std::string& sourceName, const std::string& currencyName,
                                                        int currencyDelta) {
    // Leaves before any parameter is set; otherwise they would go out with an unrelated event.
    if (sourceName.empty() || currencyDelta == 0) return;
    SetEventParameter("item_name", sourceName);
    SetEventParameter("virtual_currency_name", currencyName);
    SetEventParameter("value", static_cast<double>(currencyDelta));
    // The sign picks the event but stays in the value: -50 is sent as spending with value -50.
    SendEventWithParameters(currencyDelta < 0 ? "spend_virtual_currency" : "earn_virtual_currency");
}

}  // namespace zandrel
