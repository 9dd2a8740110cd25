#pragma once

namespace zandrel {

class GameManager;
class OffersManager;
class Scene;
class ShopManager;

/// Whom this room's managers are found by: `Trade::Of(hub).shopManager`.
struct Trade {
    explicit Trade(Scene&) {}
    static Trade& Of(GameManager& hub);

    OffersManager* offersManager = nullptr;
    ShopManager* shopManager = nullptr;
};

}  // namespace zandrel
