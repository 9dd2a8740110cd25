#pragma once

namespace zandrel {

class GameManager;
class RewardChecks;
class Scene;

/// Whom this room's managers are found by: `Rewards::Of(hub).rewardChecks`.
struct Rewards {
    explicit Rewards(Scene&) {}
    static Rewards& Of(GameManager& hub);

    RewardChecks* rewardChecks = nullptr;
};

}  // namespace zandrel
