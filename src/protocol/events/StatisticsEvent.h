#pragma once

#include <cstdint>
#include <vector>

#include "protocol/events/StatisticValue.h"

namespace zandrel {

/// New values of an object's statistics. From a client: the ability it selected.
struct StatisticsEvent {
    std::uint16_t serverObjectID = 0;
    std::vector<StatisticValue> statistics;

    static void Describe(auto& fields, auto& event) {
        fields("serverObjectID", event.serverObjectID);
        fields("statistics", event.statistics);
    }
};

}  // namespace zandrel
