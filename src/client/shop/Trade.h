#pragma once

namespace zandrel {

class OffersManager;
class ShopManager;

/// Whom this room's managers are found by: `hub.trade->shopManager`.
struct Trade {
    OffersManager* offersManager = nullptr;
    ShopManager* shopManager = nullptr;
};

}  // namespace zandrel
