#pragma once

namespace zandrel {

class GameManager;
class RewardedAdManager;
class Scene;

/// Whom this room's manager is found by: `Adverts::Of(hub).rewardedAdManager`.
struct Adverts {
    explicit Adverts(Scene&) {}
    static Adverts& Of(GameManager& hub);

    RewardedAdManager* rewardedAdManager = nullptr;
};

}  // namespace zandrel
