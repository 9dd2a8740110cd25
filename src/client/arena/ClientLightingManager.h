#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/scene/Vector2.h"
#include "rules/map/IPlatformLightingManager.h"

namespace zandrel {

/// What the player sees of the arena: darkens the ground out of sight, and decides for each object how far it shows.
class ClientLightingManager final : public ClientManagerBehaviour, public IPlatformLightingManager {
public:
    static constexpr int PRIORITY = frame_order::LIGHTING;

    void SetFogEnabled(int x, int y, bool enabled) override;
    void SetFogColor(int x, int y, const SharedColor& color) override;
    void InitializeLightingGrid(int width, int height) override;

    /// For a new map.
    void ChangeLightingGrid(int width, int height);
    void ClearFog();
    void EnsureFogSpawned(Vector2 position);
    float GetFogColorAtWorldPosition(Vector2 position) const;

    bool lightingEnabled = true;

    void OnFrame() override;
};

}  // namespace zandrel
