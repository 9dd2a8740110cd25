#pragma once

#include "core/Rounding.h"
#include "schema/Types.h"

namespace zandrel {

/// An item of a player's collection with its upgrade points; -1 means unknown.
struct InventoryItem {
    MetaID metaID = MetaID::UNINITIALIZED;
    float unspent = -1;
    float spent = -1;

    int GetSpentPoints() const { return RoundHalfToEven(spent); }
    int GetUnspentPoints() const { return RoundHalfToEven(unspent); }
};

}  // namespace zandrel
