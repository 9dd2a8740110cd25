#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class GraphicsHandler;

/// Lets the player see through what would hide them: it grows fainter while they stand close to it, or somebody else
/// behind it.
class FadeWithDistanceHandler final : public ClientManagerBehaviour {
public:
    static constexpr float SQUARED_DISTANCE_TO_FADE_OUT = 3;
    static constexpr float FULL_FADE_OUT_ALPHA = 0.5F;

    bool hidesSomebody = false;

    void OnCreated() override;
    void OnFrame() override;

private:
    void ResetState();

    GraphicsHandler* graphicsHandler = nullptr;
    float currentAlpha = 1;
};

}  // namespace zandrel
