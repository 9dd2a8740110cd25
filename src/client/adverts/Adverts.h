#pragma once

namespace zandrel {

class RewardedAdManager;

/// Whom this room's manager is found by: `hub.adverts->rewardedAdManager`.
struct Adverts {
    RewardedAdManager* rewardedAdManager = nullptr;
};

}  // namespace zandrel
