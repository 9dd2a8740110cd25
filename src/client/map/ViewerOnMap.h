#pragma once

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

/// Where the player is, or whom the player watches, and how much of the arena the screen shows.
class ViewerOnMap final : public ClientManager, public MapLayer {
public:
    explicit ViewerOnMap(GameManager& hub);

    void DrawOn(const MapPen& map) const override;

private:
    SpritePtr marker;
};

}  // namespace zandrel
