#pragma once

#include <cstdint>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

/// Lightning that leaps from one to the next.
class ChainLightningHandler final : public ClientManagerBehaviour {
public:
    static constexpr float LIFETIME_IN_SECONDS = 1;
    static constexpr float DELAY_PER_HIT = 0.15F;
    static constexpr float LIFETIME_PER_HIT = 0.4F;

    struct InputSettings {
        Vector2 targetPosition;
        Vector2 casterPosition;
        std::vector<std::uint16_t> affectedObjectIDs;  // in the order in which it struck them
    };
    void Initialize(InputSettings newSettings);

private:
    Routine PlaceHits();
    /// A ball of light, and a bolt to there from where it came.
    void PlaceHit(Vector2 position, Vector2 parentPosition) const;

    InputSettings settings;
};

}  // namespace zandrel
