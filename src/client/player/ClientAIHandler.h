#pragma once

#include "client/player/ClientMovingObjectHandler.h"

namespace zandrel {

/// A creature, or the companion of a player.
class ClientAIHandler final : public ClientMovingObjectHandler {
public:
    void SetVisible(bool isVisible);

protected:
    void OnAddedToScene() override;
    void OnDespawned() override;

private:
    Ref<Component> ownerPlayerHandler;  // of a falcon
};

}  // namespace zandrel
