#pragma once

#include "client/app/ClientManager.h"

namespace zandrel {

class GraphicsHandler;
class Particles;

/// Small lights over what is worth a walk, as long as a camera sees it.
class Sparkle final : public ClientManagerBehaviour {
public:
    /// An empty chest has none.
    bool shines = true;

    void OnCreated() override;
    void OnFrame() override;

private:
    void Show(bool isInView);

    GraphicsHandler* graphicsHandler = nullptr;
    Particles* lights = nullptr;
};

}  // namespace zandrel
