#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "engine/scene/Scene.h"

namespace zandrel {

Trade& Trade::Of(GameManager& hub) {
    return hub.scene.System<Trade>();
}

void ComposeShop(GameManager& hub) {
    Trade::Of(hub).shopManager = hub.Make<ShopManager>(hub);
}

}  // namespace zandrel
