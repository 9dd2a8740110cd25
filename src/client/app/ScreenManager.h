#pragma once

#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Camera;
class Canvas;
class RectTransform;

/// Fits the game to the screen: how much of the world the main camera shows, and where the interface may lie.
class ScreenManager final : public Component {
public:
    void OnCreated() override;
    void OnStarted() override;
    void OnFixedStep() override;

    /// Half of what can be seen around the player, in cells, without a margin at the edges: what lies outside needs no
    /// effects and no sound.
    Vector2 screenExtents{-2, -2};

    /// None: the first camera of the scene.
    Ref<Camera> mainCamera;
    /// Takes the canvas of the screens: everything is drawn larger on a small screen, and there are more units where
    /// the safe area takes some away.
    void SetMainCanvas(Canvas& canvas);
    /// Such as that of a phone, where letters and buttons need a larger share.
    bool IsScreenSmall() const;
    /// What the game fills of the window, in pixels: all of it, unless it is held upright.
    Rectangle PlayedArea() const;

    void SetCameraForScreen();
    /// Each step halves what the camera shows; negative ones double it.
    void SetZoomLevel(int level);
    /// Draws a cell larger by so many half steps.
    void ChangePixelsMultiplierOffset(int offset);

    /// Raised when the size is first known, too, with width and height in pixels.
    Signal<int, int> ScreenResolutionChangedEvent;
    int GetLastScreenWidth() const { return lastWidth; }
    int GetLastScreenHeight() const { return lastHeight; }
    /// True until the server has been told the size.
    bool GetResolutionMessageRequired() const { return resolutionMessageRequired; }
    void ResetResolutionMessageRequired() { resolutionMessageRequired = false; }

    Signal<> SafeAreaChangedEvent;
    void ApplySafeArea(RectTransform& rectangle) const;

    void ToggleFullscreen() { OnFullscreenToggleChanged(!IsFullscreen()); }
    void OnFullscreenToggleChanged(bool fullScreen);
    bool IsFullscreen() const;

    void PrintScreenInformation() const;

private:
    void TakeScreenSize();
    void RefreshSafeArea();
    void RefreshCameraZoom();
    void FitCanvas();
    void TakeMarginFromCovered();

    int lastWidth = 0;
    int lastHeight = 0;
    bool resolutionMessageRequired = false;
    Rectangle lastSafeArea;
    Vector2 anchorMin;
    Vector2 anchorMax{1, 1};
    Ref<Canvas> mainCanvas;
    int cameraZoomLevel = 0;
    int bestPixelsMultiplierOffset = 0;
    float calculatedOrthoSize = 1;
};

}  // namespace zandrel
