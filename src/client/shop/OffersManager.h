#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "schema/Messages.h"

namespace Shop {
class ShopCategoryData_ShopItemPickerData;
}

namespace zandrel {

class DataWrapper;

/// What the shop has for this player today, shelf by shelf. The configuration holds the offers and how each shelf
/// chooses among them; what the backend has made for the player alone replaces the offer of the same id.
class OffersManager final : public ClientManager {
public:
    explicit OffersManager(GameManager& hub);
    ~OffersManager() override;

    /// With an empty id at the end of each shelf.
    const std::vector<std::string>& GetCategorizedActiveShopItems();
    bool IsActive(const std::string& shopItemID);
    /// None for an id that nobody knows. Valid until the next refresh.
    const ::Shop::ShopItemData* FindOffer(const std::string& shopItemID) const;

    /// The backend has made another one in its place.
    void ReplaceDeal(const DataWrapper& deal);
    /// They are chosen anew when somebody asks next.
    void Refresh();
    Signal<> NewOffersAvailable;

    /// Deals once a day, and the special offer once in its days.
    bool CanBeBoughtToday(const std::string& shopItemID) const;
    /// Also before the deals of the day are made, which happens when the player comes to see them.
    bool HasFreeDeal();
    /// ms since 1970; none for what is no special offer.
    std::optional<std::int64_t> GetEndOfSpecialOffer(const std::string& shopItemID) const;

    static const std::vector<std::string>& DailyDeals();
    /// The player has looked at the deals of today.
    void MarkDealsViewed() const;

private:
    using List = std::vector<std::string>;

    void RefreshShopItems();
    /// What it costs and gives, and nothing else of it.
    void TakeTrade(const ::Shop::ShopItemData& made);
    void Pick(const ::Shop::ShopCategoryData_ShopItemPickerData& picker, List& items);
    void PickDated(const List& candidates, List& items) const;
    void PickWindowOfToday(std::int64_t perDay, std::int64_t offset, List& items) const;
    void PickDailyDeals(List& items);
    template <class Condition>
    void RemoveIf(List& items, Condition condition) const;
    bool IsOwnedLook(const ::Shop::ShopItemData& offer) const;
    bool IsLookOfStranger(const ::Shop::ShopItemData& offer) const;
    bool IsSpecialOffer(const std::string& shopItemID) const;
    double GetSpecialOfferDays() const;
    bool IsDealNew(const std::string& id) const;
    void MarkNewDeals() const;

    List categorizedActiveShopItemIDs;
    std::map<std::string, std::unique_ptr<::Shop::ShopItemData>> personal;  // made for this player
    bool shouldRefresh = true;
    std::vector<Subscription> news;
};

}  // namespace zandrel
