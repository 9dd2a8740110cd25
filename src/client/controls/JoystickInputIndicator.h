#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

class SpriteRenderer;

/// Shows at the player's feet which way they go, and whether they dash.
class JoystickInputIndicator final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    void OnCreated() override;
    void OnFrame() override;

private:
    SpriteRenderer* indicatorSpriteRenderer = nullptr;
    SpritePtr defaultSprite;
    SpritePtr dashSprite;
};

}  // namespace zandrel
