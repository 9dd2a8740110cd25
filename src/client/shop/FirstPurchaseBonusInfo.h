#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells who has never bought anything what comes along with the first purchase for gems.
class FirstPurchaseBonusInfo final : public ClientManagerBehaviour {
public:
    static constexpr const char* BONUS = "ShopItemFirstPurchaseBonus";

    /// There is one, and the player can still have it.
    static bool IsOffered(GameManager& hub);

    FirstPurchaseBonusInfo();
    void OnCreated() override;

private:
    Subscription purchases;
};

}  // namespace zandrel
