#pragma once

#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "engine/draw/Sprite.h"
#include "schema/Types.h"

namespace zandrel {

class SpriteRenderer;

/// Marks for a while where a player was.
class TombstoneBehavior final : public ClientManagerBehaviour {
public:
    static constexpr float SECONDS_TO_STAND = 20;

    /// The usual one for none, for what is no tombstone, and for one that has no picture.
    void Initialize(MetaID tombstone);

    void OnCreated() override;

private:
    void OnDespawned();
    /// With what grows around it there.
    SpritePtr FindUsualPicture() const;
    bool IsInGrass() const;
    Routine Stand(float fullAlpha);

    SpriteRenderer* spriteRenderer = nullptr;
};

}  // namespace zandrel
