#pragma once

#include <memory>

#include "client/app/ClientManager.h"
#include "client/map/MapView.h"

namespace zandrel {

class Camera;
class Landmarks;
class SceneObject;
class Texture;

/// The whole arena from high above, as a map shows it. The picture is taken once and then costs nothing. As a whole
/// that would take several frames, so each frame takes a few rows.
class ArenaPicture final : public ClientManagerBehaviour, public MapLayer {
public:
    ArenaPicture();

    /// Of what stands there when the next frames are drawn.
    void Take();
    /// Until the next one is taken there is none.
    void Forget();
    /// False while frames still take parts of it.
    bool IsWhole() const { return !isWanted && !landmarks; }
    /// What it shows, the edge around the map included.
    const Rectangle& Area() const { return area; }

    void DrawOn(const MapPen& map) const override;
    void OnFrame() override;

private:
    void Begin();
    /// Of the texture, from below, and as many as one frame takes.
    void TakeRowsFrom(int row);
    void End();

    SceneObject& studio;  // with all that is only there while it is being taken
    Camera& camera;
    std::shared_ptr<Texture> fine;
    std::shared_ptr<Texture> coarse;  // for small maps, on which the other picture of a small arena looks grainy
    bool isWanted = false;
    Landmarks* landmarks = nullptr;  // while it is being taken
    Rectangle area;
};

}  // namespace zandrel
