#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class ClientPhysicsComponent;

/// No fight is hidden from the player by the picture of it: trees, walls, decorations and roofs let everybody shine
/// through who stands behind them and may be seen.
class Foreground final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::LIGHTING + 1;

    void OnFrame() override;

private:
    bool HidesSomebody(const ClientPhysicsComponent& thing) const;

    std::vector<Rectangle> fighters;  // what of the world they cover
    std::vector<const ClientPhysicsComponent*> things;
};

}  // namespace zandrel
