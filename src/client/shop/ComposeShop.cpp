/*
 * Builds the client's shop for one hub: the managers go into the shared Trade, the lobby gets the
 * shop panel and its opener, and then the bundle prompt and the badge are made. ShopNews
 * subscribes to the OffersManager in its constructor, so that manager has to be in Trade first.
 */
#include <memory>
#include <string>
#include <vector>

#include "Configuration.pb.h"
#include "Shop.pb.h"

#include "accounts/UserStateManager.h"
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
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Its number at home: that something is free, or how much is new.
class ShopNews final : public ClientManager {
public:
    explicit ShopNews(GameManager& hub) : ClientManager(hub) {
        news.push_back(hub.newTagsManager->NewTagsChanged.Subscribe([this] { Refresh(); }));
        news.push_back(hub.trade->offersManager->NewOffersAvailable.Subscribe([this] { Refresh(); }));
        // Purchases change shopItemStates, which decides whether the free deal is still to be had.
        // A change with an empty path gets here through OffersManager, which raises
        // NewOffersAvailable for it.
        news.push_back(hub.userStateManager->Changed.Subscribe([this](const std::string& path) {
            if (path.starts_with("shopItemStates")) Refresh();
        }));
    }

private:
    void Refresh() const {
        const Trade& trade = *gameManager.trade;
        const bool isFree = trade.offersManager->HasFreeDeal();
        int count = 0;
        for (const auto& [id, offer] : Shared().configurationManager->Configuration().shopitemdatas()) {
            // An offer that the player may not have does not count, even when it has a new tag.
            if (gameManager.newTagsManager->HasNewTag(id) && trade.shopManager->CheckRestrictions(offer)) ++count;
        }
        // The free deal wins over the count: with it and 3 new offers the badge is "!", without it
        // "3", and with neither the text is empty.
        gameManager.lobbyUIManager->SetBadge(OverlayState::SHOP, isFree ? "!" : count > 0 ? std::to_string(count) : "");
    }

    std::vector<Subscription> news;
};

}  // namespace

void ComposeShop(GameManager& hub) {
    Trade& trade = *hub.trade;
    trade.shopManager = hub.Make<ShopManager>(hub);
    trade.offersManager = hub.Make<OffersManager>(hub);
    hub.lobbyUIManager->AddPanel({OverlayState::SHOP, ShopController::LOOK});
    hub.lobbyUIManager->AddOpener(OverlayState::SHOP, [&hub] {
        WithNickname(hub, [&hub] {
            hub.trade->shopManager->Source = "ShopButton";
            hub.trade->shopManager->LogStoreOpened("shop_button");
            hub.lobbyUIManager->PushUI(OverlayState::SHOP);
        });
    });
    hub.Make<LevelBundles>(hub);
    hub.Make<ShopNews>(hub);
}

}  // namespace zandrel
