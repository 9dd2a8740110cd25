#pragma once

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"

namespace zandrel {

class Camera;
class Landmarks;
class SceneObject;

/// The whole arena from high above, as a map shows it. The picture is taken once and then costs nothing. That takes
/// about as long as a frame for each size, so one comes after the other.
class ArenaPicture final : public ClientManagerBehaviour, public MapLayer {
public:
    ArenaPicture();

    /// Of what stands there when the next frames are drawn.
    void Take();
    /// What it shows, the edge around the map included.
    const Rectangle& Area() const { return area; }

    void DrawOn(const MapPen& map) const override;
    void OnFrame() override;

private:
    Camera& AddCamera() const;
    void Begin();

    SceneObject& studio;  // with all that is only there while it is being taken
    Camera& fine;
    Camera& coarse;  // for small maps, on which the other picture of a small arena looks grainy
    bool isWanted = false;
    Landmarks* landmarks = nullptr;  // while it is being taken
    Rectangle area;
};

}  // namespace zandrel
