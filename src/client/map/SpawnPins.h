#pragma once

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"
#include "core/OrderedMap.h"
#include "core/Signal.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

struct ChangePlayerStateEvent;

/// Who will start where: a pin for each player, which wanders to every new choice, and a flag where the local player
/// wants to go.
class SpawnPins final : public ClientManager, public MapLayer {
public:
    explicit SpawnPins(GameManager& hub);

    /// The server has let a player choose that place.
    void TrackSpawnPosition(const ChangePlayerStateEvent& event);
    /// The player has left.
    void Remove(int playerID) { pins.Erase(playerID); }
    void Clear();
    /// Answers a tap on the map: with a ring, or with a cross where nobody can start.
    void ShowTap(Vector2 place, bool isAccepted);

    void DrawOn(const MapPen& map) const override;

private:
    struct Pin {
        SpritePtr head;
        Color color;
        bool isOwn = false;
        Vector2 from;
        Vector2 to;
        double start = 0;  // scene time
        float seconds = 0;
        double born = 0;

        Vector2 PlaceAt(double now) const;
    };
    struct Tap {
        Vector2 place;
        bool isAccepted = false;
        double start = -1000;
    };

    Pin MakePin(int playerID) const;
    Color ColorOf(int playerID) const;
    void DrawWay(const MapPen& map, const Pin& own) const;
    void DrawPin(const MapPen& map, const Pin& pin) const;
    void DrawTap(const MapPen& map) const;
    double Now() const;

    SpritePtr pinPicture;
    SpritePtr flag;
    SpritePtr ring;
    SpritePtr cross;
    OrderedMap<int, Pin> pins;  // by the players' ids
    Tap tap;
};

}  // namespace zandrel
