#pragma once

#include "client/player/ClientMovingObjectHandler.h"
#include "core/Ref.h"

namespace zandrel {

/// A creature, or the companion of a player.
class ClientAIHandler final : public ClientMovingObjectHandler {
public:
    /// Of what belongs to it besides its figure: its shadow, its marks.
    void SetVisible(bool isVisible);

protected:
    void OnAddedToScene() override;
    void OnDespawned() override;

private:
    Ref<PlayerHandler> ownerPlayerHandler;  // of a falcon
};

}  // namespace zandrel
