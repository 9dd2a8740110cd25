#pragma once

namespace zandrel {

class MatchEndRewardedAdChestManager;
class RewardedAdManager;

/// Whom this room's managers are found by: `hub.adverts->rewardedAdManager`.
struct Adverts {
    RewardedAdManager* rewardedAdManager = nullptr;
    MatchEndRewardedAdChestManager* matchEndRewardedAdChestManager = nullptr;
};

}  // namespace zandrel
