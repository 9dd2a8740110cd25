/*
 * Shows a card in gold with the gift that comes with a first purchase, and takes it away once
 * something is bought for gems. IsOffered has to be true before one is made, because the
 * constructor reads the bonus offer and its first item without checking them.
 */
#include "client/shop/FirstPurchaseBonusInfo.h"

#include <string>

#include "Shop.pb.h"

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "core/Text.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// The number of purchases is a text property; when it is missing or no number it counts as 0. The
// offer must also exist in the configuration and give at least one item.
bool FirstPurchaseBonusInfo::IsOffered(GameManager& hub) {
    const auto& properties = hub.customMetricsManager->UserProperties();
    const auto purchases = properties.find("number_purchases");
    const bool hasBought = purchases != properties.end() && ParseNumber<int>(purchases->second).value_or(0) > 0;
    const auto* bonus = hub.sharedGameManager->configurationManager->GetShopItemData(BONUS);
    return !hasBought && bonus && !bonus->credittradeitems().empty();
}

FirstPurchaseBonusInfo::FirstPurchaseBonusInfo() {
    const auto& gift = Shared().configurationManager->GetShopItemData(BONUS)->credittradeitems(0);
    object.Add<Image>("interface/card").color = Hsv(style::GOLD, 0.75, 1);
    const auto addText = [this](float bottom, float height, const Color& color) -> Text& {
        Text& text = AddLabel(object, "", 20);
        text.outline = style::OUTLINE;
        text.color = color;
        text.style.smallestSize = 11;
        // Each label spans the card's width less 28 and grows upwards from its bottom: the name
        // takes the heights 60 to 136, the amount 15 to 60, so they meet without overlapping.
        text.rect.SetAnchors({0, 0}, {1, 0});
        text.rect.SetPivot({0.5F, 0});
        text.rect.SetSizeDelta({-28, height});
        text.rect.SetAnchoredPosition({0, bottom});
        return text;
    };
    addText(60, 76, WHITE).object.Add<LumoLocalizedText>("Shop/FirstPurchaseBonus/Name");
    addText(15, 45, style::MARK)
        .object.Add<LumoLocalizedText>("ChestEpic/MultipleName",
                                       TokenParameters{{"amount", std::to_string(gift.count())}});

    SceneObject& picture = object.Child("Gift");
    picture.Rect().Stretch(20, 138, 20, 16);
    picture.Add<MetaIDItem>(static_cast<MetaID>(gift.metaid()));
    picture.Add<MetaIDImage>();
    constexpr float SWAY = 1.05F;
    ScaleTo(picture, SWAY, 0.9F).SetEase(Ease::IN_OUT_SINE).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

void FirstPurchaseBonusInfo::OnCreated() {
    purchases = gameManager.trade->shopManager->PurchaseSucceeded.Subscribe([this](const auto& bought) {
        const auto& price = bought.debittradeitems();
        // Just the first item of the price is compared. A purchase without a price in trade items,
        // or in another currency, leaves the card where it is.
        if (!price.empty() && price[0].metaid() == MetaID::GEMS) object.SetActive(false);
    });
}

}  // namespace zandrel
