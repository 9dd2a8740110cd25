#pragma once

#include <vector>

#include "protocol/events/AbilityInformation.h"

namespace zandrel {

/// A player's abilities, in inventory order. From a client: what it keeps after dropping one.
struct InventoryUpdateEvent {
    std::vector<AbilityInformation> inventoryAbilities;

    static void Describe(auto& fields, auto& event) { fields("inventoryAbilities", event.inventoryAbilities); }
};

}  // namespace zandrel
