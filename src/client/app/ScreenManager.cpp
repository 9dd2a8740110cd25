#include "client/app/ScreenManager.h"

#include <cmath>

#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void ScreenManager::OnCreated() {
    RefreshSafeArea();
}

// By now all who want to hear of the size are there.
void ScreenManager::OnStarted() {
    TakeScreenSize();
}

void ScreenManager::OnFixedStep() {
    if (scene.screen.width != lastWidth || scene.screen.height != lastHeight) TakeScreenSize();
    RefreshSafeArea();
}

void ScreenManager::TakeScreenSize() {
    lastWidth = scene.screen.width;
    lastHeight = scene.screen.height;
    resolutionMessageRequired = true;
    SetCameraForScreen();
    FitCanvas();
    ScreenResolutionChangedEvent.Raise(lastWidth, lastHeight);
}

void ScreenManager::SetCameraForScreen() {
    constexpr float MAX_PLAYER_SPEED = 4;
    constexpr float MARGIN = 2;
    if (lastWidth <= 0 || lastHeight <= 0) return;  // a window that is being made or hidden
    // A player sees as much of the arena here as on a phone.
    const auto screen = SharedGameManager::CalculateScreenInformation(
        static_cast<std::uint32_t>(lastWidth), static_cast<std::uint32_t>(lastHeight),
        static_cast<float>(bestPixelsMultiplierOffset), MAX_PLAYER_SPEED, PlatformType::ANDROID);
    calculatedOrthoSize = screen.orthographicSize;
    screenExtents = {screen.queryExtent.x - MARGIN, screen.queryExtent.y - MARGIN};
    RefreshCameraZoom();
}

void ScreenManager::RefreshCameraZoom() {
    if (!mainCamera) {
        Camera* found = scene.MainCamera();
        if (!found) return;
        mainCamera = Ref<Camera>(found);
    }
    mainCamera->halfHeight = std::ldexp(calculatedOrthoSize, -cameraZoomLevel);
}

void ScreenManager::SetZoomLevel(int level) {
    cameraZoomLevel = level;
    RefreshCameraZoom();
}

void ScreenManager::ChangePixelsMultiplierOffset(int offset) {
    bestPixelsMultiplierOffset = offset;
    SetCameraForScreen();
}

void ScreenManager::RefreshSafeArea() {
    const Rectangle area = scene.screen.SafeArea();
    const Vector2 size = scene.screen.Size();
    if (area == lastSafeArea || size.x <= 0 || size.y <= 0) return;
    lastSafeArea = area;
    anchorMin = area.Min() / size;
    anchorMax = area.Max() / size;
    FitCanvas();
    SafeAreaChangedEvent.Raise();
}

void ScreenManager::SetMainCanvas(Canvas& canvas) {
    mainCanvas = Ref<Canvas>(&canvas);
    FitCanvas();
}

bool ScreenManager::IsScreenSmall() const {
    constexpr float USUAL_PIXELS_PER_INCH = 96;
    constexpr float SMALL = 480;
    return scene.screen.Size().y * USUAL_PIXELS_PER_INCH / scene.screen.pixelsPerInch < SMALL;
}

void ScreenManager::FitCanvas() {
    const float share = anchorMax.y - anchorMin.y;
    if (!mainCanvas || share <= 0) return;
    const bool isSmall = IsScreenSmall();
    mainCanvas->fit = isSmall ? Canvas::Fit::MATCH : Canvas::Fit::EXPAND;
    mainCanvas->match = 1;  // the width follows the glass
    mainCanvas->referenceSize = isSmall ? Vector2{1200, 554} : Vector2{1280, 720};
    mainCanvas->referenceSize.y /= share;
}

void ScreenManager::ApplySafeArea(RectTransform& rectangle) const {
    rectangle.SetAnchors(anchorMin, anchorMax);
}

void ScreenManager::OnFullscreenToggleChanged(bool fullScreen) {
    scene.screen.fullScreen = fullScreen;
}

bool ScreenManager::IsFullscreen() const {
    return scene.screen.fullScreen;
}

void ScreenManager::PrintScreenInformation() const {
    scene.logger.Warn("ScreenManager PrintScreenInformation width: {0}, height: {1}, pixels per inch: {2}", lastWidth,
                      lastHeight, scene.screen.pixelsPerInch);
    if (!mainCanvas) return;
    scene.logger.Warn(
        "ScreenManager PrintScreenCanvasScalerInformation : reference size {0} × {1}, match {2}, scale {3}",
        mainCanvas->referenceSize.x, mainCanvas->referenceSize.y, mainCanvas->match, mainCanvas->ScaleFactor());
}

}  // namespace zandrel
