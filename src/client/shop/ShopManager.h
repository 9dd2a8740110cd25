#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/app/ClientManager.h"
#include "client/shop/ShopUIModel.h"
#include "core/EventParameters.h"
#include "core/Signal.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class DataWrapper;

/// The one place where something is bought with coins or gems, whichever screen offers it. The backend decides; what it
/// has given is shown here as well.
class ShopManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    /// Whether it may be shown and bought now.
    bool CheckRestrictions(const ::Shop::ShopItemData& offer) const;
    /// ms since 1970, both included.
    struct TimeBounds {
        std::int64_t start = 0;
        std::int64_t end = 0;
    };
    /// Of an offer that is there for some days from when the player reaches a level.
    TimeBounds GetTimeBoundsForMetaLevelRestriction(const ::Shop::ShopItemData& offer) const;

    /// Asks the player first, unless told otherwise, and says what is short. What is bought is what stands there now,
    /// or nothing; for a season pass, that of the season that the player was shown: without one, the running one.
    void StartPurchase(const std::string& shopItemID, bool showConfirmation = true, std::string season = "");

    /// No answer has come, and the backend may have booked it all the same.
    void ShowUncertain(std::function<void()> closed = {}) const;

    /// Where the player came from, such as "ShopButton": for the statistics.
    std::string Source;
    void LogStoreOpened(const char* openedBy) const;
    EventParameters AddCostToEventParameters(EventParameters parameters, const ::Shop::ShopItemData& offer) const;

    Signal<const ::Shop::ShopItemData&> PurchaseStarted;  // the player has confirmed it
    Signal<const ::Shop::ShopItemData&> PurchaseSucceeded;
    Signal<const ::Shop::ShopItemData&, const std::string&> PurchaseFailed;  // with what the backend said

private:
    void Confirm(const ::Shop::ShopItemData& offer, const std::string& season);
    std::optional<ShopUIModel::Category> FindShelfWith(MetaID item) const;
    void ShowCannotAfford(MetaID currency);
    void Purchase(const ::Shop::ShopItemData& offer, const std::string& season);
    void OnPurchased(const DataWrapper& reply, const ::Shop::ShopItemData& offer, const EventParameters& cost);
    void ShowPurchased(const DataWrapper& reply, const ::Shop::ShopItemData& offer);
    void ShowError(const std::string& reason) const;
    void LogStore(const char* event, const EventParameters& parameters) const;
    EventParameters AddSourceAndBalances(EventParameters parameters) const;
    EventParameters StandardParameters(const ::Shop::ShopItemData& offer) const;
    std::string Text(const std::string& id) const;
};

}  // namespace zandrel
