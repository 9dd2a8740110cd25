#pragma once

namespace zandrel {

class RewardChecks;

/// Whom this room's managers are found by: `hub.rewards->rewardChecks`.
struct Rewards {
    RewardChecks* rewardChecks = nullptr;
};

}  // namespace zandrel
