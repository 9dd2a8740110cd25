#pragma once

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class PoisonEdges;
class PoisonZone;

/// Shows where the poison stands. The rules know it, so that what is seen and what hurts are the same.
class ClientMapPoisonManager final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::LIGHTING;

    ClientMapPoisonManager();

    /// For a new map, in cells. The zone appears when its first shrink is announced.
    void Initialize(int width, int height);
    void Cleanup();
    /// Somebody has won: the zone stays where it is.
    void Stop() { isStopped = true; }

    /// Of the next safe area; far away while none is known.
    Vector2 GetMapPoisonCenter() const;
    /// As it is seen.
    const PoisonZone& Zone() const { return zone; }

    void OnFrame() override;

private:
    void LetEdgesSmoke(bool burns);

    PoisonZone& zone;
    PoisonEdges& edges;
    bool isAnnounced = false;
    bool isStopped = false;
    bool isShrinking = false;
};

}  // namespace zandrel
