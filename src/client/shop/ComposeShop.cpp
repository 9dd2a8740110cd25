#include <memory>

#include "client/account/NicknameFirst.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/shop/LevelBundles.h"
#include "client/shop/OffersManager.h"
#include "client/shop/ShopController.h"
#include "client/shop/ShopManager.h"
#include "client/shop/Trade.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

/// Its number at home: what is new, or that something is free.
class ShopNews final : public ClientManager {
public:
    explicit ShopNews(GameManager& hub) : ClientManager(hub) {
        tags = hub.newTagsManager->NewTagsChanged.Subscribe([this] { Refresh(); });
        offers = Trade::Of(hub).offersManager->NewOffersAvailable.Subscribe([this] { Refresh(); });
    }

private:
    void Refresh() const {
        int count = 0;
        for (const std::string& id : OffersManager::DailyDeals())
            count += gameManager.newTagsManager->HasNewTag(id) ? 1 : 0;
        gameManager.lobbyUIManager->SetBadge(OverlayState::SHOP, count > 0 ? std::to_string(count) : "");
    }

    Subscription tags;
    Subscription offers;
};

}  // namespace

Trade& Trade::Of(GameManager& hub) {
    return hub.scene.System<Trade>();
}

void ComposeShop(GameManager& hub) {
    Trade& trade = Trade::Of(hub);
    trade.shopManager = hub.Make<ShopManager>(hub);
    trade.offersManager = hub.Make<OffersManager>(hub);
    hub.lobbyUIManager->AddPanel({OverlayState::SHOP, ShopController::LOOK});
    hub.lobbyUIManager->AddOpener(OverlayState::SHOP, [&hub] {
        WithNickname(hub, [&hub] {
            Trade::Of(hub).shopManager->Source = "ShopButton";
            Trade::Of(hub).shopManager->LogStoreOpened("shop_button");
            hub.lobbyUIManager->PushUI(OverlayState::SHOP);
        });
    });
    hub.lobbyUIManager->prompts.Offer(LobbyPrompt::META_LEVEL_BUNDLE,
                                      [&hub] { return StartCheckForMetaLevelBundle(hub); });
    hub.Make<ShopNews>(hub);
}

}  // namespace zandrel
