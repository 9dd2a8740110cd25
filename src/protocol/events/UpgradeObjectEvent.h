#pragma once

#include <cstdint>

namespace zandrel {

/// A client wants to upgrade or repair a building.
struct UpgradeObjectEvent {
    std::uint16_t serverObjectID = 0;

    static void Describe(auto& fields, auto& event) { fields("serverObjectID", event.serverObjectID); }
};

}  // namespace zandrel
