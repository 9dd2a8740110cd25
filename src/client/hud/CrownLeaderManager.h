#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "client/hud/EdgeArrows.h"

namespace zandrel {

class PlayerHandler;

/// A crown for whoever leads, and an arrow there, in modes where that shall be known.
class CrownLeaderManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    CrownLeaderManager();

    /// None while nobody leads, or nobody shall know.
    PlayerHandler* GetLeader() const;

    void OnFrame() override;

private:
    /// Over the head of that player, and no other.
    void Crown(int playerID);

    EdgeArrows arrows;
    int crownedID = 0;
};

}  // namespace zandrel
