#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"

namespace zandrel {

class PlayerHandler;

/// An arrow with a crown to whoever leads, in modes where that shall be known.
class CrownLeaderManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    CrownLeaderManager();

    /// None while nobody leads, or nobody shall know.
    PlayerHandler* GetLeader() const;

    void OnFrame() override;

private:
    EdgeArrows arrows;
};

}  // namespace zandrel
