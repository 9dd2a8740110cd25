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
    void BuildGoods(const ::Shop::ShopItemData& offer, Vector2 size);
    void BuildInstantUpgrade(int level);
    void BuildBundle(const ::Shop::ShopItemData& offer, Vector2 size);
    void BuildPrice(const ::Shop::ShopItemData& offer, Vector2 size);
    void BuildTimeLeft(const ::Shop::ShopItemData& offer);
    void Purchase();
    void PurchaseByAdvert(const ::Shop::ShopItemData& offer);

    std::string shopItemID;
};

/// The level that somebody or something in a bundle has from the start; 0 when it is the usual one.
int GetInstantUpgradeLevel(const GameManager& hub, const ::Shop::ShopItemData& offer);

}  // namespace zandrel
