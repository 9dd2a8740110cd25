#pragma once

#include <optional>

#include "rules/math/KessVec2.h"
#include "simulation/runtime/ServerManager.h"

namespace zandrel {

struct SetMapPoisonExtentsEvent;

/// The chest that falls into the first safe zone of a match.
class Airdrops : public ServerManager {
public:
    using ServerManager::ServerManager;

    void ResetState() { numAirdropsLeft = 1; }
    /// The airdrop is used up even when the zone has no free ground for it.
    void DropInto(const SetMapPoisonExtentsEvent& zone);

private:
    std::optional<KessVec2> FindAirdropPosition(const SetMapPoisonExtentsEvent& zone) const;
    bool IsAreaFree(KessVec2 position) const;
    bool IsLocationBlockedForAirdrop(KessVec2 position) const;

    int numAirdropsLeft = 1;
};

}  // namespace zandrel
