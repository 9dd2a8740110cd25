#pragma once

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"

namespace zandrel {

/// The poison, where the safe area will be next, and the way there for who isn't in it.
class ZoneOnMap final : public ClientManager, public MapLayer {
public:
    using ClientManager::ClientManager;

    void DrawOn(const MapPen& map) const override;

private:
    void DrawNextArea(const MapPen& map) const;
    void DrawWayToSafety(const MapPen& map) const;
};

}  // namespace zandrel
