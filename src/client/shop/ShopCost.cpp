/*
 * Adds one row to a button and fills it from the left: a film if an advert has to be watched, then
 * either the word for free or the currency and its amount. Each call adds another row, so a button
 * gets it once.
 */
#include "client/shop/ShopCost.h"

#include "Shop.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/shop/Goods.h"
#include "client/ui/ItemPictures.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void AddShopCost(SceneObject& button, const ::Shop::ShopItemData& offer) {
    constexpr float SIZE = 27;
    constexpr float ICON = 36;
    GameManager& hub = GameManager::Of(button.scene);
    SceneObject& cost = button.Child("Cost");
    cost.Rect().Stretch(10, 6, 10, 0);
    cost.Add<RowLayout>(6).spread = LayoutAlign::MIDDLE;
    // Independent of the price: an offer can show the film and be free as well.
    if (!offer.rewardedadid().empty()) {
        SceneObject& film = AddRectangle(cost, "Film", {ICON, ICON});
        film.Add<LayoutSize>(ICON, ICON);
        film.Add<Image>("icons/film").catchesPointer = false;
    }
    // Has to stay ahead of the lines below, which read the first debit without asking whether
    // there is one. Further debits are not shown.
    if (IsFree(offer)) {
        Text& free = AddTitle(cost, "", SIZE);
        free.style.smallestSize = SIZE / 2;
        free.object.Add<LumoLocalizedText>("Shop/Free");
        return;
    }
    const auto currency = static_cast<MetaID>(offer.debittradeitems(0).metaid());
    SceneObject& icon = AddRectangle(cost, "Currency", {ICON, ICON});
    icon.Add<LayoutSize>(ICON, ICON);
    icon.Add<Image>(LookOfItem(button.scene.sprites, *hub.sharedGameManager->configurationManager, currency).name)
        .catchesPointer = false;
    AddTitle(cost, hub.stringFormatManager->FormatInt(static_cast<int>(offer.debittradeitems(0).count())), SIZE);
}

}  // namespace zandrel
