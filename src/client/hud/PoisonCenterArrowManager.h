#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"

namespace zandrel {

/// An arrow to the middle of the safe zone, for players who have no map before them.
class PoisonCenterArrowManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    PoisonCenterArrowManager();

    void OnFrame() override;

private:
    bool IsNeeded() const;

    EdgeArrows arrows;
};

}  // namespace zandrel
