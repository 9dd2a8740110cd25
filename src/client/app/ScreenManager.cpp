#include "client/app/ScreenManager.h"

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Style.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// The least units that the screens are laid out for.
constexpr Vector2 USUAL{1280, 720};
constexpr Vector2 NARROWEST_PHONE{985, 554};
/// Width by height of an old square screen. Whatever is narrower shows the game small and whole, with nothing above and
/// below it.
constexpr float SQUAREST = 1.25F;
constexpr float POINTS_PER_INCH = 96;
/// In points. Smaller letters strain the eyes.
constexpr float SMALLEST_TEXT = 12;
/// In units of the canvas: where the whole game is small, its letters are, too.
constexpr float SMALLEST_ON_PHONES = style::TEXT_SIZE;

}  // namespace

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
    RefreshSafeArea();
    ScreenResolutionChangedEvent.Raise(lastWidth, lastHeight);
}

void ScreenManager::SetCameraForScreen() {
    constexpr float MAX_PLAYER_SPEED = 4;
    constexpr float MARGIN = 2;
    if (lastWidth <= 0 || lastHeight <= 0) return;  // a window that is being made or hidden
    const Vector2 played = PlayedArea().Size();
    // A player sees as much of the arena here as on a phone.
    const auto screen = SharedGameManager::CalculateScreenInformation(
        static_cast<std::uint32_t>(played.x), static_cast<std::uint32_t>(played.y),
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
    mainCamera->SetPixelArea(PlayedArea());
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
    const Rectangle played = PlayedArea();
    const Rectangle area = scene.screen.SafeArea().Overlap(played);
    if (area == lastSafeArea || played.Empty()) return;
    lastSafeArea = area;
    anchorMin = (area.Min() - played.Min()) / played.Size();
    anchorMax = (area.Max() - played.Min()) / played.Size();
    FitCanvas();
    TakeMarginFromCovered();
    SafeAreaChangedEvent.Raise();
}

/// What a camera covers at a side is as good as the margin that every screen leaves there.
void ScreenManager::TakeMarginFromCovered() {
    if (!mainCanvas) return;
    const float margin = style::MARGIN * mainCanvas->ScaleFactor() / PlayedArea().width;
    anchorMin.x = std::max(0.0F, anchorMin.x - margin);
    anchorMax.x = std::min(1.0F, anchorMax.x + margin);
}

void ScreenManager::SetMainCanvas(Canvas& canvas) {
    mainCanvas = Ref<Canvas>(&canvas);
    lastSafeArea = {};
    RefreshSafeArea();
}

bool ScreenManager::IsScreenSmall() const {
    constexpr float SMALL = 480;
    const Vector2 window = scene.screen.Size();
    const float height = std::min(window.y, window.x / SQUAREST);
    return height * POINTS_PER_INCH / scene.screen.pixelsPerInch < SMALL;
}

Rectangle ScreenManager::PlayedArea() const {
    const Vector2 window = scene.screen.Size();
    const float squarest = IsScreenSmall() ? NARROWEST_PHONE.x / NARROWEST_PHONE.y : SQUAREST;
    const float height = std::min(window.y, std::ceil(window.x / squarest));
    return {0, std::floor((window.y - height) / 2), window.x, height};
}

void ScreenManager::FitCanvas() {
    const float share = anchorMax.y - anchorMin.y;
    if (!mainCanvas || share <= 0) return;
    mainCanvas->fit = Canvas::Fit::EXPAND;
    mainCanvas->referenceSize = IsScreenSmall() ? NARROWEST_PHONE : USUAL;
    mainCanvas->referenceSize.y /= share;
    const float pointsOfUnit = mainCanvas->ScaleFactor() * POINTS_PER_INCH / scene.screen.pixelsPerInch;
    mainCanvas->SetSmallestText(std::min(SMALLEST_TEXT / pointsOfUnit, SMALLEST_ON_PHONES));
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
    const Rectangle canvas = mainCanvas->object.Rect().Area();
    scene.logger.Warn("ScreenManager PrintScreenCanvasInformation : size {0} × {1}, z {2}", canvas.width, canvas.height,
                      mainCanvas->transform.Position().z);
    if (mainCamera) {
        scene.logger.Warn("ScreenManager PrintScreenInformation Camera z: {0}", mainCamera->transform.Position().z);
    }
}

}  // namespace zandrel
