#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"

namespace zandrel {

class ElementGroup;
class MapView;
class SceneObject;

/// The surroundings of the player, in a corner of the screen, or a button that brings the map back.
class SmallMap final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    bool IsShownInFilms() const override { return false; }
    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();

    MapView* view = nullptr;
    SceneObject* frame = nullptr;
    ElementGroup* visibility = nullptr;  // of the frame
    SceneObject* button = nullptr;
    Subscription sizeChanges;
};

}  // namespace zandrel
