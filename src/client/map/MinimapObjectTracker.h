#pragma once

#include <optional>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"
#include "core/Signal.h"
#include "engine/draw/Sprite.h"
#include "schema/Types.h"

namespace zandrel {

class ClientObjectNetworkHandler;
class GraphicsHandler;
class SceneObject;
class ZandrelObjectComponent;

/// Marks on maps whom and what the player sees: others, things to take, towers. And for a moment, where something goes
/// on.
class MinimapObjectTracker final : public ClientManager, public MapLayer {
public:
    explicit MinimapObjectTracker(GameManager& hub);

    /// A ring that grows and fades.
    void AddPingOnLocation(Vector2 place, const Color& color);
    void ResetState();

    void DrawOn(const MapPen& map) const override;

private:
    struct Icon {
        const Sprite* picture;
        float height;
        std::optional<Color> color;  // none: that of friend or foe
        bool moves = true;           // or stays where it appeared
        Vector2 offset;
        bool isPerson = false;
    };
    struct Tracked {
        const SceneObject* object;
        const GraphicsHandler* graphics;
        const ClientObjectNetworkHandler* network;
        const ZandrelObjectComponent* identity;
        Icon icon;
        Vector2 place;  // where it appeared
    };
    struct Ping {
        Vector2 place;
        Color color;
        double start;  // scene time
    };

    void TrackGameObject(SceneObject& object, ObjectType type);
    void StopTrackingGameObject(const SceneObject& object);
    std::optional<Icon> IconOf(ObjectType type, const ClientObjectNetworkHandler& thing) const;
    bool IsOutside(Vector2 place) const;
    /// Of what lies farther away nobody asks whether the player sees it.
    bool IsNear(Vector2 place) const;
    void DrawObject(const MapPen& map, const Tracked& tracked) const;
    void DrawPing(const MapPen& map, const Ping& ping) const;

    SpritePtr dot;
    SpritePtr thing;
    SpritePtr crystal;
    SpritePtr ring;
    std::vector<Tracked> objects;
    std::vector<Ping> pings;
    Subscription trackingStarted;
    Subscription trackingStopped;
    Subscription towerAttacked;
};

}  // namespace zandrel
