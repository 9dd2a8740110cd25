#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/draw/Cell.h"
#include "engine/scene/Vector2.h"
#include "rules/map/IPlatformLightingManager.h"

namespace zandrel {

class ClientPhysicsComponent;
class Fog;
class GraphicsHandler;
class PlayerHandler;

/// What the player sees of the arena: darkens the ground out of sight, and decides for each object how far it shows.
class ClientLightingManager final : public ClientManagerBehaviour, public IPlatformLightingManager {
public:
    static constexpr int PRIORITY = frame_order::LIGHTING;

    ClientLightingManager();

    void SetFogEnabled(int x, int y, bool enabled) override;
    /// Ignored where no fog is.
    void SetFogColor(int x, int y, const SharedColor& color) override;
    void InitializeLightingGrid(int width, int height) override;

    /// For a new map.
    void ChangeLightingGrid(int width, int height);
    void ClearFog();
    /// The cell lies in the dark until the player has seen it.
    void EnsureFogSpawned(Vector2 position);
    /// How bright things are that stand there, from 0 to 1.
    float GetFogColorAtWorldPosition(Vector2 position) const;

    /// Also of what lies beyond the screen.
    void UpdateVisibilityForAllBodies();

    bool lightingEnabled = true;

    void OnFrame() override;

private:
    struct Sight;

    bool IsOutside(int x, int y, const char* operation);
    const PlayerHandler* FindViewer() const;
    bool TeamHasPoisonSight(const PlayerHandler& viewer) const;
    void UpdateVisibility(const PlayerHandler& viewer, const auto& bodies);
    void UpdateVisibilityForBody(const PlayerHandler& viewer, ClientPhysicsComponent& seen, bool hasPoisonSight);
    Sight Judge(const PlayerHandler& viewer, ClientPhysicsComponent& seen, bool hasPoisonSight) const;
    void JudgePlayer(const PlayerHandler& viewer, const ClientPhysicsComponent& seen, bool hasPoisonSight,
                     Sight& sight) const;
    void Show(const PlayerHandler& viewer, const ClientPhysicsComponent& seen, const Sight& sight) const;
    void ApplyFogColorToGraphicsHandler(GraphicsHandler& graphics) const;
    Cell CellAt(int x, int y) const;

    Fog& fog;
    std::vector<bool> fogEnabledPositions;  // by array position, row by row
    int gridWidth = 0;
    int gridHeight = 0;
    double lastWarning = -1;  // of a place outside the grid, scene time
    bool needsReset = false;  // the map is new, or the viewer was choosing where to start
};

}  // namespace zandrel
