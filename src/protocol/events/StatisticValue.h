#pragma once

#include "schema/Types.h"

namespace zandrel {

/// One statistic of an object and its current value.
struct StatisticValue {
    StatisticType statisticType = StatisticType::UNINITIALIZED;
    float value = 0;

    static void Describe(auto& fields, auto& record) {
        fields("statisticType", record.statisticType);
        fields("value", record.value);
    }
};

}  // namespace zandrel
