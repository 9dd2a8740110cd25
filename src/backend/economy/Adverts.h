#pragma once

#include <string>

#include "backend/economy/Treasury.h"

namespace zandrel {

/// Adverts that a player has watched for a reward. The configuration says how often a day each may be, and whether
/// there are any.
class Adverts {
public:
    explicit Adverts(const Treasury::Surroundings& surroundings);

    /// Refused when there are none, or when it has been watched often enough today. Each brings a point.
    void Watch(const std::string& advertID);
    /// The chest for which the points are collected.
    void PayPointsForChest();

private:
    Json& State();

    Treasury::Surroundings around;
    const ::GlobalData::RewardedAdValues& values;
};

}  // namespace zandrel
