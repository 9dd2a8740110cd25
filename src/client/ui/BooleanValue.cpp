/*
 * Works out a combined yes or no from what the followed values hold now; BooleanOr without any is
 * false.
 */
#include "client/ui/BooleanValue.h"

#include <algorithm>

namespace zandrel {

bool BooleanAnd::Combine() const {
    return std::ranges::all_of(booleanValues, &BooleanValue::Value);
}

bool BooleanOr::Combine() const {
    return std::ranges::any_of(booleanValues, &BooleanValue::Value);
}

}  // namespace zandrel
