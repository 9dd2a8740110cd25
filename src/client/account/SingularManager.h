#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/EventParameters.h"
#include "core/Signal.h"

namespace zandrel {

/// A service that learns which advert has brought a player, where the machine has one (`ClientServices::attribution`).
class IAttributionService {
public:
    using Attributes = std::vector<std::pair<std::string, EventParameters::Value>>;

    virtual ~IAttributionService() = default;
    /// From now on events are sent, in the name of that player.
    virtual void Start(const std::string& playerID) = 0;
    /// Whether it has to keep to itself what it learns.
    virtual void LimitDataSharing(bool isLimited) = 0;
    virtual void LogEvent(const std::string& name, const Attributes& attributes) = 0;
};

/// Tells that service how far players come: `hub.singularManager`. Without one, everything goes nowhere.
class SingularManager final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    /// Nothing is shared about children. While no age is known, the service decides.
    void UpdateTrackingForAge() const;
    void LogCompleteTutorialEvent(bool success) const;
    void LogMatchesPlayed(int matchesPlayed) const;
    void LogViewItem(const std::string& itemID, const std::string& itemType, double price,
                     const std::string& currencyName) const;

private:
    void LogEvent(const std::string& name, const IAttributionService::Attributes& attributes) const;

    Subscription userData;
};

}  // namespace zandrel
