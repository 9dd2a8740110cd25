#pragma once

#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Canvas;
class Image;
class SceneObject;

/// The sticks under the player's thumbs. They wait in the lower corners and come to where a finger goes down.
class TactraInGameUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;

    /// Where the stick that aims waits; the abilities lie around it.
    SceneObject* aimCentre = nullptr;
    /// The one that walks.
    SceneObject& MoveStick() const;
    /// For films: the fingers are seen to use abilities, and no sticks.
    void SetAbilitiesOnlyMode(bool isOn) { showsSticks = !isOn; }

    void OnCreated() override;
    void OnFrame() override;

private:
    /// How far a knob can be drawn, in units of the canvas.
    static constexpr float REACH = 89;

    void Build();
    void ShowMoveStick();
    void ShowAimStick();
    void RefreshAimstickGraphics();
    void MeasureStick();
    Vector2 ToOwn(Vector2 screen) const;

    bool showsSticks = true;
    Canvas* canvas = nullptr;
    Image* joystickBottom = nullptr;
    Image* joystickTop = nullptr;
    Image* aimstickBottom = nullptr;
    Image* aimstickTop = nullptr;
    Image* autoAimStickBackground = nullptr;
    Image* autoAimStickOutline = nullptr;
    Image* aimStickIcon = nullptr;
    bool aimsByItself = false;
    Subscription wayChanges;
};

}  // namespace zandrel
