#pragma once

#include <functional>
#include <string>

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"

namespace zandrel {

class ElementGroup;

/// An offer with its price. A card that holds one thing needs half of the height.
class ShopItemBehavior final : public ClientManagerBehaviour {
public:
    enum class HeightType { HALF, FULL };
    static HeightType HeightOf(const ::Shop::ShopItemData& offer);

    ShopItemBehavior(const ::Shop::ShopItemData& offer, Vector2 size);

    /// Before it is bought, such as to close the dialog in which it stands.
    std::function<void()> chosen;

private:
    void BuildRays(Vector2 size);
    /// Returns how high it is.
    float BuildName(const ::Shop::ShopItemData& offer, Vector2 size);
    void BuildGoods(const ::Shop::ShopItemData& offer, Vector2 size, float nameHeight);
    std::string AddressOfPicture(const ::Shop::ShopItemData& offer) const;
    void BuildAmount(const ::Shop::ShopItemData& offer, float bottom);
    void BuildDailyLimit(const ::Shop::ShopItemData& offer, float bottom);
    void BuildInstantUpgrade(int level, float bottom);
    void BuildBundle(const ::Shop::ShopItemData& offer, Vector2 size);
    void BuildPrice(const ::Shop::ShopItemData& offer, Vector2 size);
    float BuildTimeLeft(const ::Shop::ShopItemData& offer, float nameHeight);
    void Purchase();
    void PurchaseByAdvert(const ::Shop::ShopItemData& offer);

    std::string shopItemID;
};

}  // namespace zandrel
