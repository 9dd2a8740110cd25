#pragma once

#include <functional>

#include "client/ui/DialogContent.h"
#include "schema/Messages.h"

namespace zandrel {

/// Asks once more before something is bought.
class PurchaseConfirmationDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    /// `closed` is called at every end, after `confirmed` if it was.
    void Initialize(const ::Shop::ShopItemData& offer, std::function<void()> confirmed, std::function<void()> closed);
    void Confirm();
    void OnClose(bool isCancel) override;

    SceneObject* goods = nullptr;
    SceneObject* price = nullptr;

private:
    std::function<void()> purchaseConfirmed;
    std::function<void()> purchaseClosed;
};

/// Shows what was bought, unless it comes in a chest.
class PurchasedDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void Initialize(const ::Shop::ShopItemData& offer) const;

    SceneObject* goods = nullptr;
};

}  // namespace zandrel
