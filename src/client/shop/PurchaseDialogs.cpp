#include "client/shop/PurchaseDialogs.h"

#include <string>
#include <utility>

#include "Shop.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/shop/ShopCost.h"
#include "client/shop/ShopItemBehavior.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "engine/scene/Template.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Vector2 CARD{180, 200};

/// A place for cards in a row.
SceneObject& AddGoods(SceneObject& content) {
    SceneObject& row = content.Child("Goods");
    row.Add<LayoutSize>(std::nullopt, CARD.y + 12);
    row.Add<RowLayout>(style::GAP).spread = LayoutAlign::MIDDLE;
    return row;
}

void ShowGoods(SceneObject& row, const ::Shop::ShopItemData& offer) {
    const GameManager& hub = GameManager::Of(row.scene);
    const int level = GetInstantUpgradeLevel(hub, offer);
    for (const auto& item : offer.credittradeitems()) {
        const ItemCard card = AddItemCard(row, static_cast<MetaID>(item.metaid()), CARD);
        if (item.count() < 2) continue;
        const auto& entry = hub.sharedGameManager->configurationManager->GetConfigData(item.metaid());
        const std::string count = hub.stringFormatManager->FormatInt(static_cast<int>(item.count()));
        card.SetAmount(!IsAbilityOrCharacter(entry) ? "×" + count
                       : level > 0 ? Translate(row, "Shop/InstantUpgrade", {{"level", std::to_string(level)}})
                                   : Translate(row, "Shop/Scrolls", {{"count", count}}));
    }
}

}  // namespace

const Template PurchaseConfirmationDialogContent::LOOK{
    "PurchaseConfirmation", [](SceneObject& content) {
        auto& dialog = content.Add<PurchaseConfirmationDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        dialog.goods = &AddGoods(content);
        const auto buttons =
            AddDialogButtons(content, {{Translate(content, "Generic/Cancel")}, {"", style::MAIN_BUTTON}});
        buttons[0]->SetClickCallback([&dialog] { dialog.Close(true); });
        buttons[1]->SetClickCallback([&dialog] { dialog.Confirm(); });
        dialog.price = &buttons[1]->object;
    }};

void PurchaseConfirmationDialogContent::Initialize(const ::Shop::ShopItemData& offer, std::function<void()> confirmed,
                                                   std::function<void()> closed) {
    purchaseConfirmed = std::move(confirmed);
    purchaseClosed = std::move(closed);
    ShowGoods(*goods, offer);
    AddShopCost(*price, offer);
}

void PurchaseConfirmationDialogContent::Confirm() {
    if (purchaseConfirmed) purchaseConfirmed();
    Close();
}

void PurchaseConfirmationDialogContent::OnClose(bool /*isCancel*/) {
    if (purchaseClosed) purchaseClosed();
}

const Template PurchasedDialogContent::LOOK{
    "Purchased", [](SceneObject& content) {
        auto& dialog = content.Add<PurchasedDialogContent>();
        AddDialogColumn(content, style::FORM_WIDTH);
        dialog.goods = &AddGoods(content);
        AddDialogButtons(content, {{Translate(content, "Generic/OK"), style::MAIN_BUTTON}})[0]->SetClickCallback(
            [&dialog] { dialog.Close(); });
    }};

void PurchasedDialogContent::Initialize(const ::Shop::ShopItemData& offer) const {
    ShowGoods(*goods, offer);
}

}  // namespace zandrel
